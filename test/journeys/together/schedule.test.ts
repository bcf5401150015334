/*
 * Plans, moves, cancels and makes up lessons on the schedule page while a colleague changes the
 * same lessons in the store or an answer is lost. Most checks follow one pattern: the first press
 * after a foreign change shows that change and writes nothing, and the second press carries out
 * what the user wants. Lessons are looked up afresh in the store for each check, so duplicates
 * show as extra entries. All dates are counted from today, so the tests do not depend on the day
 * they run.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { dayFirst } from '../../../src/common/words';
import { addDays, dayLabel, startOfWeek, todayVn } from '../../../src/rules/schedule';
import { newCloud, open } from '../../support/cloud';
import { button, shown } from '../../support/page';
import { dialogOf, fill } from '../../support/portal';
import { mark } from '../../support/portal/teaching';
import { expectStoredAsShown, news } from '../../support/portal/together';

/**
 * The Monday of next week, so one press of 'Tuần sau' reaches it from any day. On Wednesday
 * 2030-01-09 the week starts on 2030-01-07 and this gives 2030-01-14.
 */
const monday = addDays(startOfWeek(todayVn()), 7);

test('one moves a lesson to another day, the other changes its end', async () => {
  const cloud = await newCloud();
  // Times are minutes since midnight: 360 is 06:00 and 420 is 07:00. The slot repeats them as text
  // and has to agree with them.
  const lesson = { classId: 'A3-90', date: monday, startMin: 360, endMin: 420, slot: '06:00–07:00' };
  cloud.set('sessions/early', { ...lesson, status: 'scheduled', room: 'Sảnh', staffUid: 'gv-3' });
  const { page } = await cloud.signIn('demo-admin');
  // The colleague's move to Tuesday and the new end do not collide, so both can stand. Typed 07:15
  // is stored as 435, and the clashing 450 is 07:30.
  await expectStoredAsShown(cloud, page, {
    async open() {
      await open(page, 'adminSchedule');
      await page.getByRole('button', { name: 'Tuần sau', exact: true }).click();
      await page.locator('#oe-room-sess-early').click();
      await page.locator('#oe-sess-edit-open').click();
    },
    record: 'sessions/early',
    theirs: { date: addDays(monday, 1) },
    field: 'oe-sess-end',
    mine: ['07:15', { endMin: 435 }],
    clash: [{ endMin: 450, slot: '06:00–07:30' }, 'Kết thúc: “07:30”'],
    save: () => page.locator('#oe-sess-save').click(),
  });
  // count() does not wait, so the dialog must already be closed when the helper returns.
  expect(await dialogOf(page).count()).toBe(0);
});

test('a new lesson whose answer was lost, its typed room, its cancelling and its make-up are compared with what a colleague has done', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminSchedule' });
  const dialog = dialogOf(page);
  const save = () => page.locator('#oe-sess-save').click();
  // The id is unknown while the answer is lost, so class and date identify the lesson.
  // toMatchObject also compares the length of arrays, so the checks below fail if a second lesson
  // exists.
  const made = () =>
    cloud.list('sessions').filter(({ classId, date }) => classId === 'A3-90' && date === monday);
  await page.getByRole('button', { name: 'Tuần sau', exact: true }).click();
  await page.locator('#oe-open-session').click();
  await fill(page, 'sess', { class: 'A3-90', date: monday, start: '06:00', end: '07:00', room: 'Sảnh' });
  const lost = cloud.lose('call', 'sessionCreate', { times: Number.POSITIVE_INFINITY });
  await save();
  await shown(dialog, /chưa rõ buổi học đã lưu hay chưa/);
  lost.stop();

  const [room] = cloud.list('rooms');
  const path = `sessions/${made()[0]?.id}`;
  // The colleague replaces the typed room 'Sảnh' with one from the catalogue, which brings an id
  // and a campus along.
  const theirs = { roomId: room?.id, room: room?.name, campusId: room?.campusId };
  cloud.update(path, theirs);
  await fill(page, 'sess', { end: '07:15' });
  await save();
  await shown(dialog, `Phòng: “${room?.name}”`);
  // The first press has written nothing: the room is the colleague's and the end is still 420, not
  // the typed 435.
  expect(made()).toMatchObject([{ ...theirs, endMin: 420 }]);
  await save();
  await dialog.waitFor({ state: 'detached' });
  // Once the news has been shown, the user's version wins. A typed room has no catalogue entry, so
  // roomId becomes empty again.
  expect(made()).toMatchObject([{ room: 'Sảnh', roomId: '', endMin: 435 }]);

  await page.locator(`#oe-room-sess-${made()[0]?.id}`).click();
  await page.locator('#oe-sess-cancel-open').click();
  // Changed after the form was opened, so the cancelling is based on a teacher who is no longer
  // the right one.
  cloud.update(path, { staffUid: 'gv-6' });
  const cancel = dialog.getByRole('button', { name: 'Hủy buổi này' });
  await cancel.click();
  await shown(dialog, news);
  await shown(dialog, `Giáo viên: “${cloud.get('users/gv-6')?.name}”`);
  expect(made()).toMatchObject([{ status: 'scheduled' }]);
  await cancel.click();
  await dialog.waitFor({ state: 'detached' });
  expect(made()).toMatchObject([{ status: 'cancelled' }]);

  // A make-up names the lesson it replaces by its bare id, while `path` has the collection in
  // front.
  const makeups = () => cloud.list('sessions').filter(({ makeupOf }) => path === `sessions/${makeupOf}`);
  await page.locator(`#oe-room-sess-${made()[0]?.id}`).click();
  await page.locator('#oe-sess-makeup').click();
  await fill(page, 'mk', { no: '5', date: addDays(monday, 1) });
  const makeUp = page.locator('#oe-mk-save');
  const unheard = cloud.lose('call', 'sessionMakeup', { times: Number.POSITIVE_INFINITY });
  await makeUp.click();
  await shown(dialog, /chưa rõ buổi học đã lưu hay chưa/);
  unheard.stop();
  cloud.update(`sessions/${makeups()[0]?.id}`, { staffUid: 'gv-3' });
  await makeUp.click();
  await shown(dialog, `Giáo viên: “${cloud.get('users/gv-3')?.name}”`);
  expect(makeups()).toMatchObject([{ staffUid: 'gv-3' }]);
  await makeUp.click();
  await dialog.waitFor({ state: 'detached' });
  // gv-6 is the teacher whom the cancelled lesson got above. The second press puts the make-up
  // back to that from the colleague's gv-3.
  expect(makeups()).toMatchObject([{ staffUid: 'gv-6' }]);
});

test('two plan a class’s weeks, and each lesson gets a number of its own; the dialog shows what is stored', async () => {
  const cloud = await newCloud();
  // Builds the same text as a row of the dialog, so that both lists can be compared directly.
  // Dates sort correctly as text because the year comes first. Only lessons that start before 480,
  // which is 08:00, are taken.
  const stored = (weekday: string) =>
    cloud
      .list('sessions')
      .filter(({ classId, startMin }) => classId === 'A3-90' && Number(startMin) < 480)
      .sort((a, b) => String(a.date).localeCompare(String(b.date)))
      .map(({ date, slot, contentSessionNo: no }) => `${dayLabel(String(date))} · ${slot} · Buổi ${no}`)
      .filter((line) => line.startsWith(weekday));
  // Each call signs in anew and returns actions bound to its own page, so two plans act as two
  // administrators.
  const plan = async (weekday: string) => {
    const { page } = await cloud.signIn('demo-admin', { at: 'adminSchedule' });
    const dialog = dialogOf(page);
    const preview = async (values: object) => {
      await fill(page, 'ser', values);
      await page.locator('#oe-ser-preview').click();
      await shown(dialog, /Không thấy học viên nào|ngày có học viên trùng giờ/);
    };
    const create = async () => {
      await page.locator('#oe-ser-create').click();
      await shown(dialog, /^Đã tạo \/ xác nhận/);
    };
    // A row's first line is the lesson and its second the state. Further lines are dropped.
    const rows = async () => {
      const texts = await dialog.locator('[data-date]').allInnerTexts();
      return texts.map((row) => row.split('\n').slice(0, 2));
    };
    await page.locator('#oe-open-series').click();
    await button(dialog, weekday).click();
    await preview({ class: 'A3-90', from: monday, count: '3', start: '06:00', end: '07:00', no: '1' });
    return { preview, create, rows };
  };
  const tuesdays = await plan('T3');
  // Both previews have to be done before either plan is created, so that both count on the numbers
  // 1 to 3.
  const thursdays = await plan('T5');
  await tuesdays.create();
  expect(await tuesdays.rows()).toEqual(stored('Thứ ba').map((line) => [line, 'Đã tạo']));

  const taken = [1, 2, 3].map((no) => `Nội dung buổi ${no} đã gắn cho buổi khác của lớp.`);
  const states = async () => (await thursdays.rows()).map(([, state]) => state);
  await thursdays.create();
  // All three numbers went to the Tuesdays, so each Thursday gives its reason and none is stored.
  expect([await states(), stored('Thứ năm')]).toEqual([taken.map((reason) => `Chưa tạo: ${reason}`), []]);
  // A fresh preview gives the same reasons before anything is tried, hence without 'Chưa tạo'.
  await thursdays.preview({ count: '3' });
  expect(await states()).toEqual(taken);
  await thursdays.preview({ no: '4' });
  await thursdays.create();
  expect(stored('Thứ năm')).toEqual(
    [4, 5, 6].map((no) => expect.stringMatching(`06:00–07:00 · Buổi ${no}$`)),
  );

  // Asks for other hours and number 1 on Thursdays that already have lessons. The rows must repeat
  // what is stored, whatever the form asked for.
  await thursdays.preview({ start: '05:00', end: '05:45', no: '1' });
  await thursdays.create();
  expect(await thursdays.rows()).toEqual(stored('Thứ năm').map((line) => [line, 'Đã tạo']));
});

test('a lesson that is called off and held at another time keeps the records of both', async () => {
  const cloud = await newCloud();
  const date = addDays(todayVn(), -1);
  const lesson = {
    classId: 'WAY-01',
    date,
    startMin: 360,
    endMin: 420,
    slot: '06:00–07:00',
    staffUid: 'demo-gv',
  };
  const marked = { classId: 'WAY-01', sessionNo: 22, studentUid: 'demo-hv-a', status: 'present' };
  cloud.set('sessions/early', { ...lesson, status: 'scheduled', contentSessionNo: 22 });
  cloud.set('attendance/WAY-01_22_demo-hv-a', { ...marked, sessionId: 'early' });
  // On a Monday yesterday belongs to the week before, so the page has to go back one week. The
  // reload drops what the page held from earlier steps.
  const toYesterday = async (visited: Page) => {
    await visited.reload();
    await open(visited, 'adminSchedule');
    if (date < startOfWeek(todayVn())) await button(visited, 'Tuần trước').click();
  };
  const { page } = await cloud.signIn('demo-admin');
  const dialog = dialogOf(page);
  const closed = () => dialog.waitFor({ state: 'detached' });
  const callOff = async (id: unknown) => {
    await page.locator(`#oe-room-sess-${id}`).click();
    await page.locator('#oe-sess-cancel-open').click();
    await page.locator('#oe-sess-cancel-confirm').click();
    await closed();
  };
  await toYesterday(page);
  await callOff('early');
  await page.locator('#oe-open-session').click();
  await fill(page, 'sess', { class: 'WAY-01', date, start: '07:00', end: '08:00' });
  await page.locator('#oe-sess-save').click();
  await closed();

  await page.reload();
  await open(page, 'adminHome');
  const unlogged = page.locator('[data-work=noLog]');
  await unlogged.locator('li').first().waitFor();
  // all() does not wait for anything, so the first row has to be there before the buttons are
  // collected.
  for (const more of await button(unlogged, 'Tải thêm').all()) await more.click();
  await button(unlogged.locator('li', { hasText: /WAY-01.+07:00–08:00/ }), 'Ghi nhật ký').click();
  await fill(page, 'logc', { no: '22' });
  await page.locator('#oe-logc-save').click();
  // Number 22 already has a roll under the lesson that was called off. An unconnected lesson may
  // not take that number, and the message names the way out.
  await shown(
    dialog,
    `Buổi 22 ngày ${dayFirst(date)} đã nghỉ nhưng có điểm danh hoặc nhật ký. Hủy buổi này, rồi tạo buổi bù từ buổi đã nghỉ.`,
  );
  await page.keyboard.press('Escape');
  await button(dialog, 'Đóng và bỏ').click();
  await closed();

  await toYesterday(page);
  // The replacement starts at 420, which is 07:00. It is called off before the make-up takes the
  // same hour.
  await callOff(cloud.list('sessions').find((row) => row.date === date && row.startMin === 420)?.id);
  await page.locator('#oe-room-sess-early').click();
  await page.locator('#oe-sess-makeup').click();
  await shown(dialog, /^Buổi nghỉ đã gắn nội dung buổi 22/);
  await fill(page, 'mk', { date, start: '07:00', end: '08:00' });
  await page.locator('#oe-mk-save').click();
  await closed();

  const { page: teacher } = await cloud.signIn('demo-gv');
  await toYesterday(teacher);
  const makeup = cloud.list('sessions').find(({ makeupOf }) => makeupOf === 'early');
  await teacher.locator(`#oe-room-sess-${makeup?.id}`).click();
  await button(dialogOf(teacher), 'Ghi nhận buổi bù').click();
  await teacher.locator('#oe-gv-tab-attend').click();
  await mark(teacher, 0, 'Vắng').click();
  await button(teacher, 'Lưu điểm danh (1)').click();
  await shown(teacher, 'Đã lưu điểm danh 1 học viên.');
  const rolls = cloud.list('attendance').filter(({ sessionNo }) => sessionNo === 22);
  // Both rolls belong to number 22 and the same learner. The make-up's roll must not overwrite the
  // earlier one, and sessionId tells them apart.
  expect(rolls.map(({ sessionId, status }) => [sessionId, status])).toEqual([
    ['early', 'present'],
    [makeup?.id, 'absent'],
  ]);
});
