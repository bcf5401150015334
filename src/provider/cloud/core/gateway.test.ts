/*
 * Checks how calls reach the server and how their failures come back, as an admin on the fixture's
 * small cloud. `refuse` makes a call fail with a chosen error, while `lose` lets only the answer
 * go missing. Much turns on the operation id: a repeat of an unanswered write must carry the same
 * one, and any other write a new one.
 */
import { expect, test, vi } from 'vitest';
import { smallCloud } from '../../../../test/fixtures/cloud-page';
import { unchecked } from '../../../../test/fixtures/unchecked';
import type { CloudOperations } from './operations';

async function asAdmin() {
  const cloud = await smallCloud();
  const page = await cloud.signedIn('demo-admin');
  const sent = () => cloud.asked.filter(({ kind }) => kind === 'call').map(({ input }) => input);
  // Calls without an id add nothing to the list, so reads do not disturb the counts below.
  return { cloud, ...page, sent, opIds: () => sent().flatMap((input) => input?.opId ?? []) };
}

test('users read the server’s words alone, none of the client’s, and its code and details stay', async () => {
  const { cloud, data } = await asAdmin();
  cloud.refuse('call', 'certList', {
    code: 'failed-precondition',
    message: 'Lớp [A] đã đầy.',
    details: { reason: 'full' },
  });
  await expect(data.listCertificatesPage()).rejects.toMatchObject({
    code: 'functions/failed-precondition',
    message: 'Lớp [A] đã đầy.',
    details: { reason: 'full' },
  });
  cloud.lose('call', 'certList');
  // The server said nothing here, so the message is empty rather than the client library's own
  // words.
  await expect(data.listCertificatesPage()).rejects.toMatchObject({
    code: 'functions/internal',
    message: '',
  });
  // `unchecked` gets the unknown name past the types, so that the check at run time is what
  // refuses it.
  await expect(unchecked(data).callReadOp('dropEverything', {})).rejects.toThrow(
    'danh sách tin cậy: dropEverything',
  );
});

test('a write whose answer was lost is sent again under its id, whatever was called meanwhile, and stored once', async () => {
  const { cloud, data, opIds } = await asAdmin();
  const person = { kind: 'hv', name: 'Đặng Én' } as const;
  cloud.lose('call', 'peopleUpsert');
  await expect(data.createPerson(person)).rejects.toHaveProperty('code', 'functions/internal');
  // Neither a read nor a write with an id of its own may push out the id that still waits for the
  // person.
  await data.certHistory('cert-a');
  await data.setClassCapacity('WAY-01', 9, { opId: 'mine' });
  expect(await data.createPerson(person)).toMatchObject({ idempotent: true });
  // The answer before this released the id, so the same input now counts as a new write.
  expect(await data.createPerson(person)).toMatchObject({ idempotent: false });
  // Four ids went out: the lost try, "mine", the repeat and the last write. Three are distinct,
  // because the repeat reused the first, and no id is left waiting.
  expect([opIds().length, new Set(opIds()).size, cloud.list('people').length, data._pendingOp]).toEqual([
    4,
    3,
    4,
    null,
  ]);
});

type Write = (data: CloudOperations, id: string) => Promise<unknown>;

// One write goes through its own method and the other straight through `callTrustedOp`, so both
// ways in are held to the rule.
test.each<readonly [string, Write]>([
  ['familyLinkRevoke', (data, uid) => data.familyLinkRevoke(`demo-ph_${uid}`)],
  ['authLock', (data, uid) => data.callTrustedOp('authLock', { uid })],
])('%s for somebody else never takes the waiting id', async (name, write) => {
  const { cloud, data, opIds } = await asAdmin();
  // All three calls fail, so an id is still waiting when the third one names somebody else.
  cloud.refuse('call', name, { times: 3, code: 'unavailable' });
  for (const uid of ['demo-hv-a', 'demo-hv-a', 'demo-hv-b']) await write(data, uid).catch(() => {});
  const [first, retry, other] = opIds();
  expect([retry === first, other === first]).toEqual([true, false]);
});

test('an id that the server knows from another write is dropped', async () => {
  const { cloud, data, opIds } = await asAdmin();
  // Sending this id again could only meet the same refusal, so the second call must bring a new
  // one though its input is equal.
  cloud.refuse('call', 'setClassCapacity', { code: 'already-exists' });
  await data.setClassCapacity('WAY-01', 9).catch(() => {});
  await data.setClassCapacity('WAY-01', 9);
  expect(new Set(opIds()).size).toBe(2);
});

test('what is left out is not sent as null, and a person is named apart from an account', async () => {
  const { data, sent } = await asAdmin();
  await data.peopleUpsert({ peopleId: 'pe-dung', name: 'Vũ Thu Dung', phone: undefined, opId: 'mine' });
  await data.unenrollStudent('WAY-01', 'person:pe-dung');
  // `toEqual` overlooks keys that are undefined but fails on null, so a `phone` sent as null would
  // show here. The second call was given no id, so any text will do.
  expect(sent()).toEqual([
    { peopleId: 'pe-dung', name: 'Vũ Thu Dung', opId: 'mine' },
    { classId: 'WAY-01', personId: 'pe-dung', status: 'withdrawn', opId: expect.any(String) },
  ]);
});

test('operations reach each other through the provider’s table of the moment', async () => {
  const { provider, data } = await asAdmin();
  const closed = vi.fn(() => Promise.reject(new Error('closed')));
  // `data` is still the table from before the replacement. Its `listCertificates` fails only
  // because it looks up the page read, and that one `callReadOp`, in the provider's new table.
  provider.data = { ...data, callReadOp: closed, listMaterialsPage: closed };
  await expect(data.listCertificates()).rejects.toThrow('closed');
  await expect(data.materials()).rejects.toThrow('closed');
  // With those calls closed the summary still opens: the class count is null, and the 4 students
  // are counted from enrolments.
  expect(await data.adminOps()).toMatchObject({
    classCount: null,
    studentCount: 4,
    studentCountSource: 'enrollments',
  });
});
