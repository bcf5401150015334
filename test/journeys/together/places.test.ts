/*
 * Changes rooms and campuses on the settings page while another administrator writes to them or
 * the line fails. The two room tests describe their edit and leave the steps to the shared
 * helpers. The campus test times a failing list read by itself, between the save and its answer.
 */
import { test } from 'vitest';
import { newCloud, open } from '../../support/cloud';
import { press, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { expectOneRecord } from '../../support/portal/lost-answer';
import { expectStoredAsShown } from '../../support/portal/together';

test('two administrators change one room', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  const [room] = cloud.list('rooms');
  await expectStoredAsShown(cloud, page, {
    async open() {
      await open(page, 'adminSettings');
      await page.getByRole('tab', { name: 'Phòng' }).click();
      await press(page.locator('li', { hasText: String(room?.name) }).first(), 'Sửa');
    },
    record: `rooms/${room?.id}`,
    theirs: { capacity: 31 },
    field: 'oe-cat-name',
    mine: ['Phòng Cầu Vồng', { name: 'Phòng Cầu Vồng' }],
    clash: [{ name: 'Phòng Mặt Trời' }, 'Tên: “Phòng Mặt Trời”'],
    save: () => press(dialogOf(page), 'Lưu thay đổi'),
  });
});

test('a room whose answer was lost is corrected, not made twice', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminSettings' });
  await page.getByRole('tab', { name: 'Phòng' }).click();
  await press(page, 'Thêm phòng');
  await page.locator('#oe-cat-campus').selectOption({ index: 1 });
  await page.locator('#oe-cat-code').fill('P909');
  // If the store tidies such a number or the doubled space below, the difference must not pass for
  // a colleague's change.
  await page.locator('#oe-cat-capacity').fill('020');
  await page.locator('#oe-cat-legacy').fill('Phòng  Sao; Sảnh Sao');
  await expectOneRecord(cloud, page, {
    field: 'oe-cat-name',
    typed: ['Phòng Cầu Vòng', 'Phòng Cầu Vồng'],
    save: () => press(dialogOf(page), 'Thêm phòng'),
    lost: ['call', 'catalogSave'],
    // Looks by code, since the name is corrected between the attempts.
    made: () => cloud.list('rooms').flatMap(({ code, name }) => (code === 'P909' ? [name] : [])),
  });
});

test('a campus that is renamed again, though its list could not be read in between, was changed by nobody else', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminSettings' });
  const [campus] = cloud.list('campuses');
  const rename = async (from: unknown, to: string) => {
    await press(page.locator('li', { hasText: String(from) }), 'Sửa');
    await page.locator('#oe-cat-name').fill(to);
    const slow = cloud.delay('call', 'catalogSave');
    await press(dialogOf(page), 'Lưu thay đổi');
    // The save is under way but still held back here. Refusing the list only now leaves earlier
    // reads alone and hits the one that follows the save.
    await slow.reached;
    const unread = cloud.refuse('read', 'campuses', { times: Number.POSITIVE_INFINITY });
    slow.stop();
    await shown(page, `Đã lưu cơ sở ${to}.`);
    await shown(page, /^Không tải được danh mục/);
    unread.stop();
  };
  await rename(campus?.name, 'Cơ sở Sông Hồng');
  // The row is found by the name just saved. This save has to succeed at the first press, so the
  // page must know that name as its own work and not a colleague's.
  await rename('Cơ sở Sông Hồng', 'Cơ sở Hồ Tây');
});
