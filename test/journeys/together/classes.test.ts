import { expect, test } from 'vitest';
import { newCloud, open } from '../../support/cloud';
import { press, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { expectStoredAsShown } from '../../support/portal/together';

test('two administrators change one class', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  await expectStoredAsShown(cloud, page, {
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

test('a new class whose answer was lost keeps its code, and takes the other corrections', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminClasses' });
  const dialog = dialogOf(page);
  const always = { times: Number.POSITIVE_INFINITY };
  await press(page, 'Tạo lớp mới');
  await page.locator('#oe-class-code').fill('MOI-02');
  await page.locator('#oe-class-program').selectOption('P16');
  await page.locator('#oe-class-capacity').fill('12');
  const lost = [cloud.lose('write', 'classes', always), cloud.lose('read', 'classes', always)];
  await page.locator('#oe-class-save').click();
  await shown(dialog, /chưa rõ đã lưu hay chưa/);
  for (const trouble of lost) trouble.stop();

  await page.locator('#oe-class-code').fill('MOI-03');
  await page.locator('#oe-class-save').click();
  await shown(dialog, /^Lớp MOI-02 đã được tạo từ lần bấm trước/);
  await page.locator('#oe-class-code').fill('MOI-02');
  await page.locator('#oe-class-sched').fill('Thứ 3');
  await page.locator('#oe-class-save').click();
  await dialog.waitFor({ state: 'detached' });
  const made = cloud.list('classes').filter(({ id }) => id.startsWith('MOI'));
  expect(made).toMatchObject([{ id: 'MOI-02', sched: 'Thứ 3', capacity: 12 }]);
});

test('a class whose seats got no answer, and which a colleague then changes, is stored as its form shows it', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminClasses' });
  const [dialog, save] = [dialogOf(page), page.locator('#oe-class-save')];
  await press(page, 'Tạo lớp mới');
  const typed = { code: 'MOI-04', sched: 'Thứ 3', room: 'Sảnh A', capacity: '12' };
  for (const [field, value] of Object.entries(typed)) await page.locator(`#oe-class-${field}`).fill(value);
  await page.locator('#oe-class-program').selectOption('P16');
  const lost = cloud.lose('call', 'setClassCapacity', { times: Number.POSITIVE_INFINITY });
  await save.click();
  await shown(dialog, /chưa rõ sức chứa đã lưu hay chưa/);
  lost.stop();

  const [room] = cloud.list('rooms');
  const theirs = { capacity: 20, sched: 'Chủ nhật', room: room?.name, roomId: room?.id };
  cloud.update('classes/MOI-04', theirs);
  await save.click();
  await shown(dialog, 'Sức chứa: “20”');
  await shown(dialog, `Phòng học: “${room?.name}”`);
  expect(cloud.get('classes/MOI-04')).toMatchObject(theirs);
  await save.click();
  await dialog.waitFor({ state: 'detached' });
  expect(cloud.get('classes/MOI-04')).toMatchObject({ ...typed, capacity: 12, roomId: '' });
});
