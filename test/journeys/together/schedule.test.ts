import { expect, test } from 'vitest';
import { addDays, startOfWeek, todayVn } from '../../../src/rules/schedule';
import { newCloud, open } from '../../support/cloud';
import { shown } from '../../support/page';
import { dialogOf, fill } from '../../support/portal';
import { expectStoredAsShown, news } from '../../support/portal/together';

const monday = addDays(startOfWeek(todayVn()), 7);

test('one moves a lesson to another day, the other changes its end', async () => {
  const cloud = await newCloud();
  const lesson = { classId: 'A3-90', date: monday, startMin: 360, endMin: 420, slot: '06:00–07:00' };
  cloud.set('sessions/early', { ...lesson, status: 'scheduled', room: 'Sảnh', staffUid: 'gv-3' });
  const { page } = await cloud.signIn('demo-admin');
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
  expect(await dialogOf(page).count()).toBe(0);
});

test('a new lesson whose answer was lost, its typed room, its cancelling and its make-up are compared with what a colleague has done', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminSchedule' });
  const dialog = dialogOf(page);
  const save = () => page.locator('#oe-sess-save').click();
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
  const theirs = { roomId: room?.id, room: room?.name, campusId: room?.campusId };
  cloud.update(path, theirs);
  await fill(page, 'sess', { end: '07:15' });
  await save();
  await shown(dialog, `Phòng: “${room?.name}”`);
  expect(made()).toMatchObject([{ ...theirs, endMin: 420 }]);
  await save();
  await dialog.waitFor({ state: 'detached' });
  expect(made()).toMatchObject([{ room: 'Sảnh', roomId: '', endMin: 435 }]);

  await page.locator(`#oe-room-sess-${made()[0]?.id}`).click();
  await page.locator('#oe-sess-cancel-open').click();
  cloud.update(path, { staffUid: 'gv-6' });
  const cancel = dialog.getByRole('button', { name: 'Hủy buổi này' });
  await cancel.click();
  await shown(dialog, news);
  await shown(dialog, `Giáo viên: “${cloud.get('users/gv-6')?.name}”`);
  expect(made()).toMatchObject([{ status: 'scheduled' }]);
  await cancel.click();
  await dialog.waitFor({ state: 'detached' });
  expect(made()).toMatchObject([{ status: 'cancelled' }]);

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
  expect(makeups()).toMatchObject([{ staffUid: 'gv-6' }]);
});
