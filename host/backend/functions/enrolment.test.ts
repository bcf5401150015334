import { expect, it } from 'vitest';
import { cloudCentre, refusalOf } from '../../../test/fixtures/cloud-centre';

it.each([
  ['enrollStudent', { classId: 'KA-03', studentUid: 'hv-01' }, 'Lớp đã đủ chỗ.'],
  ['enrollStudent', { classId: 'THRE-02', studentUid: 'hv-01' }, 'Lớp đã tạm dừng'],
  ['enrollStudent', { classId: 'WAY-01', studentUid: 'gv-1' }, 'Học viên không hợp lệ'],
  ['enrollStudent', { classId: 'WAY-01', personId: 'cm-hv-015' }, 'Hồ sơ đã lưu trữ'],
  ['transferStudent', { fromClassId: 'WAY-01', toClassId: 'KA-03', studentUid: 'hv-01' }, 'Lớp đã đủ chỗ.'],
  ['unenrollStudent', { classId: 'WAY-01', studentUid: 'hv-11' }, 'Không có ghi danh để rút.'],
  ['setClassCapacity', { classId: 'WAY-01', capacity: '11' }, 'dưới số đang học (12)'],
] as const)('%s of %o is refused and writes nothing', async (name, input, reason) => {
  const { admin, changes } = cloudCentre();
  const paths = changes();
  await expect(admin(name, input)).rejects.toThrow(reason);
  expect(paths).toEqual([]);
});

it('gives the last seat to one of two who ask at once, as the preview has said', async () => {
  const { admin, documents } = cloudCentre();
  await admin('setClassCapacity', { classId: 'KA-03', capacity: 11 });
  const keys = ['hv-22', 'gv-1', 'person:cm-hv-005', 'person:cm-hv-006'];
  const { rows } = await admin('enrollPreview', { classId: 'KA-03', keys });
  expect(rows.map(({ status }) => status)).toEqual(['already', 'blocked', 'ok', 'full']);

  const both = ['cm-hv-005', 'cm-hv-006'].map((personId) =>
    admin('enrollStudent', { classId: 'KA-03', personId }),
  );
  expect((await Promise.allSettled(both)).map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  expect(documents.get('aggClassSeats/KA-03')?.active).toBe(11);
});

it('reserves a seat and restores the same enrolment', async () => {
  const { admin, documents } = cloudCentre();
  const learner = { classId: 'WAY-01', studentUid: 'hv-01' };
  await admin('unenrollStudent', { ...learner, status: 'reserved' });
  expect(documents.get('classes/WAY-01')?.studentUids).not.toContain('hv-01');
  expect((await admin('classRosterPage', { ...learner, part: 'history' })).rows).toMatchObject([
    { key: 'hv-01', status: 'reserved', endedAt: '2026-09-21' },
  ]);
  expect(await admin('enrollStudent', learner)).toMatchObject({ id: 'WAY-01_hv-01' });
  expect(documents.get('classes/WAY-01')?.studentUids).toContain('hv-01');
});

it('warns of a clash until exactly that clash is confirmed', async () => {
  const { admin, changes } = cloudCentre();
  const input = { opId: 'e1', classId: 'A2-05', studentUid: 'hv-57' };
  const paths = changes();
  const { details } = await refusalOf(admin('enrollStudent', input));
  expect(details).toMatchObject({
    clash: true,
    kind: 'enroll',
    name: 'Vũ Hoàng Sơn',
    total: 13,
    complete: true,
  });
  expect(paths).toEqual([]);
  const { rows } = await admin('enrollPreview', { classId: 'A2-05', keys: ['hv-57'] });
  expect(rows[0]?.ack).toBe(details.ack);

  await admin('sessionCancel', { sessionId: 'b502s10' });
  const again = await refusalOf(admin('enrollStudent', { ...input, ackClash: details.ack }));
  expect(again.details.total).toBe(12);
  expect(await admin('enrollStudent', { ...input, ackClash: again.details.ack })).toMatchObject({
    status: 'active',
  });
});

it('does not count the class that a transfer leaves as a clash', async () => {
  const { admin, documents } = cloudCentre();
  const { rows } = await admin('enrollPreview', { classId: 'A2-05', keys: ['hv-57'], fromClassId: 'B5-02' });
  expect(rows).toMatchObject([{ status: 'ok', ack: '' }]);
  await admin('transferStudent', { fromClassId: 'B5-02', toClassId: 'A2-05', studentUid: 'hv-57' });
  expect(documents.get('enrollments/B5-02_hv-57')?.status).toBe('moved');
  expect(documents.get('users/hv-57')?.classes).toEqual(['A2-05']);
  expect(['B5-02', 'A2-05'].map((id) => documents.get(`aggClassSeats/${id}`)?.active)).toEqual([5, 7]);
});
