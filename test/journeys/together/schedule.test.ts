import { expect, test } from 'vitest';
import { addDays, startOfWeek, todayVn } from '../../../src/rules/schedule';
import { newCloud, open } from '../../support/cloud';
import { dialogOf } from '../../support/portal';
import { expectStoredAsShown } from '../../support/portal/together';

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
