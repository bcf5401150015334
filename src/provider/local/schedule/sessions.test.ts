/*
 * Runs the session reads on a fixture core opened for a named user, since the results depend on
 * that user's rights. The expected counts and ids come from the fixture's rows, so a change to
 * those can break these tests.
 */
import { expect, test } from 'vitest';
import { fixtureCore } from '../../../../test/fixtures/local-provider';
import { sessionReads } from './sessions';

const ids = (rows: readonly { readonly id: string }[]) => rows.map((row) => row.id);

// An empty bound or class list sets no limit, and the same day at both ends still finds that day's
// session.
test.each([
  ['every one of the own classes', '', '', [], 6],
  ['from a day on', '2026-09-25', '', [], 3],
  ['one day', '2026-09-22', '2026-09-22', ['WAY-01'], 1],
  ["another teacher's class", '', '', ['KID-01'], 0],
])('sessions: %s', async (_, from, to, classIds, count) => {
  const { listSessionsRange } = sessionReads(fixtureCore('demo-gv'));
  expect(await listSessionsRange(from, to, classIds)).toHaveLength(count);
});

test('a session of a class that the user is not in is none', async () => {
  // The administrator finds the same id, so the null comes from the missing right and not from a
  // missing row.
  expect(await sessionReads(fixtureCore('demo-gv')).sessionById('k-old')).toBeNull();
  expect(await sessionReads(fixtureCore('demo-admin')).sessionById('k-old')).toMatchObject({ startMin: 510 });
});

test('corrections belong to one learner in one session, a make-up apart from its number', async () => {
  const core = fixtureCore('demo-gv');
  const rows = [
    'WAY-01_4_demo-hv-a',
    'WAY-01_4_mmakeup1_demo-hv-a',
    'WAY-01_4_demo-hv-b',
    'WAY-01_1_demo-hv-a',
  ];
  // The four keys differ in session number, make-up part or learner, so a looser match would
  // return more than one.
  for (const attendanceId of rows) {
    core.write('attendanceEdits', `edit-${attendanceId}`, { attendanceId, classId: 'WAY-01' });
  }
  const { listAttendanceEdits, listAttendance } = sessionReads(core);
  const edits = async (context: object) => ids(await listAttendanceEdits('WAY-01', 4, 'demo-hv-a', context));
  expect(await edits({})).toEqual(['edit-WAY-01_4_demo-hv-a']);
  expect(await edits({ makeupSid: 'makeup1' })).toEqual(['edit-WAY-01_4_mmakeup1_demo-hv-a']);
  const ofSession = { classId: 'WAY-01', sessionNo: 1 };
  expect(ids(await listAttendance(ofSession))).toEqual(['WAY-01_1_demo-hv-a', 'WAY-01_1_demo-hv-b']);
});
