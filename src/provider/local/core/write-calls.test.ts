/*
 * Checks that a trusted call ends in the core's table of operations, and that a name without a
 * handler is refused by a message that names it.
 */
import { expect, test } from 'vitest';
import { fixtureCore } from '../../../../test/fixtures/local-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import { offlineProvider } from '../provider';

test('trusted calls reach the operations of the same table, and no other name does anything', async () => {
  const core = fixtureCore('demo-admin');
  const { data } = offlineProvider(core);
  // Replaced after the provider was built: the call must look the operation up when it runs.
  core.operations.peopleUpsert = async ({ name }) => ({ peopleId: 'replaced', name });
  expect(await data.callTrustedOp('peopleUpsert', { kind: 'hv', name: 'An' })).toEqual({
    peopleId: 'replaced',
    name: 'An',
  });
  core.operations.sessionCancel = async ({ sessionId }) => ({ ok: true, id: sessionId });
  expect(await data.callTrustedOp('sessionCancel', { sessionId: 's-next' })).toEqual({
    ok: true,
    id: 's-next',
  });
  // 'constructor' is inherited by every plain object, so only an own-property check refuses it.
  for (const name of ['staffRestore', 'dropAll', 'constructor']) {
    await expect(unchecked(data).callTrustedOp(name)).rejects.toMatchObject({
      code: 'demo-only',
      message: `Thao tác ${name} chưa mô phỏng; không gửi lên hệ thống thật.`,
    });
  }
});
