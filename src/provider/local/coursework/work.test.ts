/*
 * Checks the coursework reads against a fixture core made for a given user: figures over several
 * versions of one submission, the two shapes of the version list, and progress with and without a
 * stored record.
 */
import { expect, test } from 'vitest';
import { fixtureCore, fixtureNow } from '../../../../test/fixtures/local-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import { workReads } from './work';

/**
 * Months count from 0, so 8 is September: `day(17)` is 01:00 UTC on 17 September 2026.
 */
const day = (date: number) => Date.UTC(2026, 8, date, 1);

test('how often and when a learner handed in', async () => {
  const core = fixtureCore('demo-gv');
  // This version has no `submittedAtMs`, so it must raise `versionCount` and `untimed` but leave
  // the first and last times alone.
  core.write('submissionVersions', 'a-letter_demo-hv-a_v0', {
    assignmentId: 'a-letter',
    classId: 'WAY-01',
    studentUid: 'demo-hv-a',
    version: 0,
  });
  // Three rows go in, the current one and two earlier versions. `versionCount` leaves out the
  // current one and gives 2, and two of the three have a time, so `untimed` is 1.
  expect(await workReads(core).listSubmissionStats({ classId: 'WAY-01' })).toEqual([
    {
      id: 'a-letter_demo-hv-a',
      assignmentId: 'a-letter',
      classId: 'WAY-01',
      studentUid: 'demo-hv-a',
      parentVersion: 2,
      latestVersion: 2,
      versionCount: 2,
      firstSubmittedAtMs: day(17),
      lastSubmittedAtMs: day(18),
      untimed: 1,
      aggVersion: 1,
    },
  ]);
});

test('earlier versions come as a page, or all at once', async () => {
  const data = workReads(fixtureCore('demo-hv-a'));
  const [submission] = await data.listSubmissions({});
  expect(await unchecked(data).listSubmissionVersions({ ...submission }, {})).toMatchObject({
    rows: [{ version: 1 }],
    total: 1,
  });
  // With `all` the answer is a bare array, without `rows` and `total`.
  expect(await unchecked(data).listSubmissionVersions({ ...submission }, { all: true })).toMatchObject([
    { version: 1 },
  ]);
});

test('progress is made up until there is a record', async () => {
  const core = fixtureCore('demo-hv-b');
  const data = workReads(core);
  const classes = ['WAY-01', 'KID-01'];
  const madeUp = { uid: 'demo-hv-b', done: 5, total: 32, classes, updatedAtMs: fixtureNow };
  expect(await data.progressOf('demo-hv-b')).toEqual(madeUp);
  // Once a record exists it replaces the made-up 5 of 32 figures.
  core.write('progress', 'demo-hv-b', { done: 9, total: 36 });
  expect(await data.progressOf('demo-hv-b')).toMatchObject({ done: 9, total: 36 });
  await expect(data.progressOf('demo-hv-a')).rejects.toThrow('Không có quyền.');
});
