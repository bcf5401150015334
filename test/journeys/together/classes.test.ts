import { test } from 'vitest';
import { newCloud, open } from '../../support/cloud';
import { expectBothStand } from '../../support/portal/together';

test('two administrators change one class', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  await expectBothStand(cloud, page, {
    async open() {
      await open(page, 'adminClasses');
      await page.locator('#oe-class-edit-A1-07').click();
    },
    record: 'classes/A1-07',
    theirs: { room: 'Sảnh', roomId: '', campusId: '', campusLabel: '', status: 'paused' },
    field: 'oe-class-sched',
    mine: ['Thứ 3, 6 · 18:00', { sched: 'Thứ 3, 6 · 18:00' }],
    clash: [{ sched: 'Chủ nhật' }, 'Lịch học: “Chủ nhật”'],
    save: () => page.locator('#oe-class-save').click(),
  });
});
