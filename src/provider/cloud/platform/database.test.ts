import { describe, expect, test } from 'vitest';
import { smallCloud } from '../../../../test/fixtures/cloud-page';
import { isUnsure } from '../../../common/outcome';
import type { CloudOperations } from '../core/operations';

const classId = 'WAY-01';
const grade = { assignmentId: 'a-letter', studentUid: 'demo-hv-a', version: 2, score: 9 };

describe('a transaction whose answer is lost recognises its own result', () => {
  test.each<readonly [string, string, (data: CloudOperations) => Promise<unknown>]>([
    ['createClass', 'classes', (data) => data.createClass({ code: ' ab-12 ', programId: 'P16' })],
    [
      'updateClass',
      'classes',
      (data) => data.updateClass({ code: classId, programId: 'P16', sched: 'Thứ ba' }),
    ],
    ['setRole', 'users', (data) => data.setRole('hv-chi', 'ph')],
    [
      'saveSiteContent',
      'siteContent',
      (data) => data.saveSiteContent({ type: 'facts', key: 'contact', data: {} }),
    ],
    [
      'a first attendance',
      'attendance',
      (data) => data.saveAttendance(classId, 3, 'demo-hv-a', { status: 'late' }),
    ],
    [
      'a changed attendance',
      'attendance',
      (data) => data.saveAttendance(classId, 1, 'demo-hv-a', { status: 'late' }),
    ],
    ['saveGrade', 'grades', (data) => data.saveGrade(grade, true)],
  ])('%s', async (_, collection, write) => {
    const cloud = await smallCloud();
    const { data } = await cloud.signedIn('demo-admin');
    const lost = cloud.lose('write', collection);
    const writing = write(data);
    await lost.reached;
    const afterFirst = cloud.list(collection);
    const entries = cloud.list('auditLog');
    await writing;
    // Each write stamps the server's time, so a second one would show.
    expect([cloud.list(collection), cloud.list('auditLog')]).toEqual([afterFirst, entries]);
  });
});

test('a write without a connection fails, and does not land over what is written later', async () => {
  const cloud = await smallCloud();
  const { data } = await cloud.signedIn('demo-admin');
  cloud.disconnect();
  const error = await data.revokeFamilyLink('demo-ph', 'demo-hv-a').catch((reason: unknown) => reason);
  expect(isUnsure(error)).toBe(true);
  cloud.reconnect();
  await data.revokeFamilyLink('demo-ph', 'demo-hv-b');
  expect(cloud.audited('familyLinkStatus')).toMatchObject([{ linkId: 'demo-ph_demo-hv-b' }]);
});

test('an id cannot lead to another record', async () => {
  const { data } = await (await smallCloud()).signedIn('demo-admin');
  await expect(data.getCurriculum('x/plans/y')).rejects.toHaveProperty('code', 'invalid-argument');
});

test('lists of ids are cut to what the database takes', async () => {
  const { data } = await (await smallCloud()).signedIn('demo-admin');
  const many = [...Array.from({ length: 30 }, (_, index) => `C-${index}`), classId];
  expect(await data.classSeatsFor(many)).toEqual({ [classId]: 3 });
  expect((await data.classSessionSummary(many)).agg).toMatchObject([{ classId, refs: 2 }]);
});
