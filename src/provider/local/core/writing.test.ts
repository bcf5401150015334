/*
 * Checks the guards around offline writes in turn: the role at the start, the same user at the
 * end, and a store that stays whole when the device is full. The store's text is taken once and
 * compared last, so no refused write in between may leave a trace.
 */
import { expect, test } from 'vitest';
import { signInFixture } from '../../../../test/fixtures/local-provider';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';
import { unchecked } from '../../../../test/fixtures/unchecked';

test('only an administrator who is still signed in writes, and a full device loses nothing', async () => {
  const { core, data } = offlineCentre('demo-gv');
  const before = core.store.text();
  const role = { code: 'demo-only', message: 'Vai demo hiện tại không có quyền thao tác này.' };
  await expect(data.updatePerson('pe-dung', { name: 'X' })).rejects.toMatchObject(role);
  await expect(unchecked(data).createClass({ code: 'WAY-01' })).rejects.toMatchObject(role);
  await expect(data.setRole('demo-admin', 'gv')).rejects.toMatchObject(role);
  await expect(unchecked(data).saveSiteContent({ title: 'X' })).rejects.toMatchObject(role);

  signInFixture(core, 'demo-admin');
  // Not awaited on purpose: the user changes while this write is under way, and even an
  // administrator's write is then refused as stale.
  const late = data.updatePerson('pe-dung', { name: 'X' });
  signInFixture(core, 'demo-gv');
  await expect(late).rejects.toMatchObject({ code: 'stale', message: 'Tài khoản vừa đổi — thử lại.' });

  signInFixture(core, 'demo-admin');
  Object.assign(core.environment, { full: true });
  await expect(unchecked(data).createPerson({ name: 'X' })).rejects.toMatchObject({
    code: 'demo-storage-failed',
  });
  expect(core.store.text()).toBe(before);
});
