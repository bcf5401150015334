/*
 * Checks that the only active administrator can be neither demoted nor locked, that other edits of
 * that account still go through, and that the demotion works once a second administrator exists.
 */
import { expect, test } from 'vitest';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';

test('the last administrator stays one', async () => {
  const { data } = offlineCentre();
  const last = { message: 'Không khóa hoặc hạ quản trị viên cuối cùng' };
  await expect(data.setRole('demo-admin', 'gv')).rejects.toMatchObject(last);
  await expect(data.adminUpdateUser('demo-admin', { active: false })).rejects.toMatchObject(last);
  await data.adminUpdateUser('demo-admin', { phone: '0900000000' });
  await data.setRole('demo-gv', 'admin');
  expect(await data.setRole('demo-admin', 'gv')).toMatchObject({ role: 'gv' });
});
