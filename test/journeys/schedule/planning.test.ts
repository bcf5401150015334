/** The office's work on the timetable, against the local backend, with answers lost and clicks doubled. */
import { expect, test } from 'vitest';
import { addDays, startOfWeek, todayVn } from '../../../src/rules/schedule';
import { type Cloud, newCloud } from '../../support/cloud';
import { button, expectSound, shown } from '../../support/page';
import { dialogOf, fill } from '../../support/portal';

const monday = addDays(startOfWeek(todayVn()), 7);
const day = (after: number) => addDays(monday, after);

/** At six in the morning the demo centre has no session, so only this one can be in the way. It shares a learner with A3-90. */
async function office() {
  const cloud = await newCloud();
  const early = { date: monday, startMin: 360, endMin: 420, slot: '06:00–07:00', status: 'scheduled' };
  cloud.set('sessions/early', { ...early, classId: 'KA-90', room: 'Sảnh', staffUid: '' });
  const visit = await cloud.signIn('demo-admin', { at: 'adminSchedule' });
  await button(visit.page, 'Tuần sau').click();
  await visit.page.locator('#oe-room-sess-early').waitFor();
  return { cloud, ...visit };
}

const stored = (cloud: Cloud) =>
  cloud
    .list('sessions')
    .filter(({ classId }) => classId === 'A3-90')
    .map(({ date, slot, status, contentSessionNo = '-' }) => `${date} ${slot} ${status} ${contentSessionNo}`)
    .sort();

test('a session is created past a learner’s clash, moved, cancelled and made up, each exactly once', async () => {
  const { cloud, page, errors } = await office();
  const dialog = dialogOf(page);
  const cards = page.locator('.week-table').getByRole('button', { name: /A3-90/ });

  await page.locator('#oe-open-session').click();
  await fill(page, 'sess', { class: 'a3-90', date: monday, start: '06:00', end: '06:14' });
  await page.locator('#oe-sess-save').click();
  await shown(dialog, 'Buổi học phải dài ít nhất 15 phút.');
  await fill(page, 'sess', { end: '07:00' });
  await button(dialog, /Phòng 301/).click();
  await expectSound(page);
  await page.locator('#oe-sess-save').dblclick();
  await shown(dialog, /trùng lớp KA-90 06:00–07:00/);
  expect([stored(cloud), cloud.count('call', 'sessionCreate')]).toEqual([[], 1]);
  await button(dialog, 'Hủy').click();
  expect(await page.locator('#oe-sess-end').inputValue()).toBe('07:00');
  await page.locator('#oe-sess-save').click();
  await button(dialog, 'Vẫn tiếp tục').waitFor();

  cloud.lose('call', 'sessionCreate');
  await button(dialog, 'Vẫn tiếp tục').click();
  await shown(dialog, /Mất kết nối nên chưa rõ buổi học đã lưu hay chưa/);
  expect(await page.locator('#oe-sess-date').inputValue()).toBe(monday);
  await page.locator('#oe-sess-save').click();
  await shown(page, `Đã tạo buổi học A3-90 ngày ${monday}.`);
  expect(stored(cloud)).toEqual([`${monday} 06:00–07:00 scheduled -`]);

  await cards.press('Enter');
  await shown(dialog, /^Tạo buổi · \d{4}-/);
  await expectSound(page);
  await page.locator('#oe-sess-edit-open').press('Enter');
  await fill(page, 'sess', { date: day(1) });
  await page.locator('#oe-sess-save').press('Enter');
  await shown(dialog, 'Chọn giáo viên dạy buổi này.');
  await page.locator('#oe-sess-staff').selectOption('gv-3');
  await page.locator('#oe-sess-save').press('Enter');
  await shown(page, 'Đã cập nhật buổi học.');

  await button(page, /^Thứ ba.+A3-90/).click();
  await page.locator('#oe-sess-cancel-open').click();
  await fill(page, 'sess', { reason: 'Mất điện' });
  await expectSound(page);
  await page.locator('#oe-sess-cancel-confirm').dblclick();
  await button(page, /A3-90.+Nghỉ · chưa bù/).click();
  await shown(dialog, 'Mất điện');

  await page.locator('#oe-sess-makeup').click();
  await page.locator('#oe-mk-no').waitFor();
  await page.locator('#oe-mk-save').click();
  await shown(dialog, /Chọn số buổi nội dung của buổi nghỉ/);
  await fill(page, 'mk', { no: '5', date: day(8) });
  await expectSound(page);
  cloud.lose('call', 'sessionMakeup');
  await page.locator('#oe-mk-save').click();
  await shown(dialog, /Mất kết nối/);
  await page.locator('#oe-mk-save').dblclick();
  await shown(page, `Đã tạo buổi bù A3-90 ngày ${day(8)} (nội dung buổi 5).`);
  expect(stored(cloud)).toEqual([`${day(1)} 06:00–07:00 cancelled 5`, `${day(8)} 06:00–07:00 scheduled 5`]);

  await button(page, /A3-90.+đã có buổi bù/).click();
  await shown(dialog, 'đã tạo (ngoài khoảng đang xem)');
  await page.locator('#oe-sess-linked').click();
  await shown(dialog, /^buổi nghỉ Thứ ba/);
  await page.keyboard.press('Escape');
  await page.locator('.week-open:focus').waitFor();
  expect(errors).toEqual([]);
});

test('a month is laid out as a series and then moved by a week; retries write nothing twice', async () => {
  const { cloud, page, errors } = await office();
  const dialog = dialogOf(page);

  await page.locator('#oe-open-series').click();
  await button(dialog, 'T2').click();
  await fill(page, 'ser', {
    class: 'a3-90',
    from: monday,
    count: '5',
    start: '06:00',
    end: '07:00',
    no: '45',
  });
  await button(dialog, /Phòng 201/).click();
  await page.locator('#oe-ser-preview').click();
  await shown(dialog, 'Buổi nội dung 49 vượt mục lục của khóa (tối đa 48).');
  await fill(page, 'ser', { no: '1' });
  await page.locator('#oe-ser-preview').click();
  await shown(dialog, /Cảnh báo học viên: .+ — trùng lớp KA-90 06:00–07:00/);
  await button(dialog.locator(`[data-date="${day(28)}"]`), 'Bỏ ngày này').click();
  await page.locator('#oe-ser-create').click();
  await shown(dialog, /1 ngày có học viên trùng giờ với lớp khác — xem cảnh báo/);
  await page.locator('#oe-ser-ack').check();
  await expectSound(page);
  cloud.lose('call', 'sessionCreate');
  await page.locator('#oe-ser-create').dblclick();
  await shown(dialog, /^Đã tạo \/ xác nhận 3\/4 buổi. 1 buổi chưa rõ đã tạo hay chưa/);
  await button(dialog, 'Tạo tiếp').click();
  await shown(dialog, 'Đã có (không tạo lại)');
  await shown(dialog, 'Đã tạo / xác nhận 4/4 buổi.');
  const weekly = (first: number) =>
    [0, 1, 2, 3].map((week) => `${day(first + 7 * week)} 06:00–07:00 scheduled ${week + 1}`);
  expect([stored(cloud), cloud.count('call', 'sessionCreate')]).toEqual([weekly(0), 5]);
  await page.keyboard.press('Escape');

  await page.locator('#oe-open-bulkmove').click();
  await fill(page, 'bm', { class: 'a3-90', shift: '6' });
  await page.locator('#oe-bm-list').click();
  await dialog.getByRole('checkbox').first().waitFor();
  await page.locator('#oe-bm-all').click();
  await page.locator('#oe-bm-preview').click();
  await page.locator('#oe-bm-totals').waitFor();
  await fill(page, 'bm', { shift: '7' });
  await page.locator('#oe-bm-stale').waitFor();
  await page.locator('#oe-bm-staffmode').selectOption('set');
  await page.locator('#oe-bm-staff-q').fill('Trần Quốc');
  await page.locator('#oe-bm-staff').selectOption('gv-3');
  await page.locator('#oe-bm-roommode').selectOption('set');
  await button(dialog, /Phòng 301/).click();
  await page.locator('#oe-bm-preview').click();
  await shown(dialog, /^Xem trước 4 buổi · được phép 4/);
  await expectSound(page);

  const slow = cloud.delay('call', 'sessionMove');
  await page.locator('#oe-bm-run').dblclick();
  await slow.reached;
  await page.locator('#oe-bm-stop').click();
  slow.stop();
  await shown(dialog, /^Đã dời 1\/4 .+ 3 chưa thực hiện — lô CHƯA hoàn tất/);
  // The first of the three is moved although its answer never comes, so the other two find their places free.
  cloud.lose('call', 'sessionMove');
  await page.locator('#oe-bm-retry').click();
  await shown(dialog, /^Đã dời 3\/4 .+ 1 lỗi/);
  await page.locator('#oe-bm-retry').dblclick();
  await shown(dialog, 'Đã dời (đã có)');
  await shown(dialog, /Tất cả buổi đã chọn đã dời/);
  expect([stored(cloud), cloud.count('call', 'sessionMove')]).toEqual([weekly(7), 5]);
  const handedOver = { classId: 'A3-90', staffUid: 'gv-3', roomId: 'cg-301', room: 'Phòng 301' };
  expect(cloud.list('sessions')).toContainEqual(expect.objectContaining(handedOver));
  expect(errors).toEqual([]);
});

test('a session that was moved without an answer is not moved again by the next preview', async () => {
  const { cloud, page } = await office();
  const dialog = dialogOf(page);
  const hours = { startMin: 300, endMin: 345, slot: '05:00–05:45', status: 'scheduled' };
  for (const after of [0, 1, 2])
    cloud.set(`sessions/dawn${after}`, {
      ...hours,
      date: day(after),
      classId: 'A3-90',
      room: '',
      staffUid: '',
    });

  await page.locator('#oe-open-bulkmove').click();
  await fill(page, 'bm', { class: 'a3-90', shift: '7' });
  await page.locator('#oe-bm-list').click();
  await dialog.getByRole('checkbox').first().waitFor();
  await page.locator('#oe-bm-all').click();
  await page.locator('#oe-bm-preview').click();
  cloud.refuse('call', 'sessionMove');
  cloud.lose('call', 'sessionMove');
  await page.locator('#oe-bm-run').click();
  await shown(dialog, /^Đã dời 1\/3 .+ 2 lỗi/);
  await page.locator('#oe-bm-preview').click();
  await shown(dialog, /^Xem trước 1 buổi .+ đã dời trước đó trong lô 2/);
  await page.locator('#oe-bm-run').click();
  await shown(dialog, /^Đã dời 3\/3/);
  expect(stored(cloud)).toEqual([7, 8, 9].map((after) => `${day(after)} 05:00–05:45 scheduled -`));
});
