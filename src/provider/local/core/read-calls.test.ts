import { expect, test } from 'vitest';
import { fixtureCore } from '../../../../test/fixtures/local-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import { demoProgramTotal } from '../materials/program';
import { offlineProvider } from '../provider';

const call = (uid: string, name: string, payload = {}) =>
  unchecked(offlineProvider(fixtureCore(uid)).data).callReadOp(name, payload);

test.each([
  ['A1 - 36 buổi', 36],
  ['WAY (48BUỔI)', 48],
  ['Kids 12 buổi', 24],
  ['Kids', 24],
])('%j has %i sessions', (name, sessions) => {
  expect(demoProgramTotal(name)).toBe(sessions);
});

test('a learner reads the programme of the own class, with what is published', async () => {
  const answer = await call('demo-hv-a', 'learnerCatalog', { classId: 'WAY-01' });
  expect(answer).toMatchObject({
    scope: 'learner',
    classId: 'WAY-01',
    programId: 'P16',
    program: { id: 'P16', level: 'WAY', totals: { sessions: 36, core: 36, test: 0 }, demo: true },
  });
  const { sessions } = Object(answer).program;
  expect(sessions).toHaveLength(36);
  expect(sessions[0].materials).toEqual([
    {
      sourceId: 'm-greetings',
      title: 'Chào hỏi',
      kind: 'worksheet',
      hasLocalFile: true,
      availability: 'local_file',
      action: 'local_imported',
      relation: 'direct',
      lmsId: 'm-greetings',
    },
  ]);
  expect(sessions[5]).toMatchObject({
    id: 'P16_demo_6',
    no: '6',
    unit: 'DEMO · Buổi 6 · Vocabulary practice',
  });
});

test('staff read a programme that they teach', async () => {
  expect(await call('demo-gv', 'staffCatalog', { programId: 'P16' })).toMatchObject({ scope: 'staff' });
  expect(await call('demo-admin', 'staffCatalog', { programId: 'P01' })).toMatchObject({
    program: { name: 'P01', level: 'A1', totals: { sessions: 24 } },
  });
  expect(await call('demo-gv', 'staffCatalogAux', { part: 'pilots' })).toMatchObject({
    ok: true,
    part: 'pilots',
  });
  expect(await call('demo-gv', 'staffSummary')).toMatchObject({
    classes: [{ id: 'WAY-01' }],
    logs: [{ id: 'WAY-01_1' }],
  });
});

test.each([
  ['demo-hv-a', 'learnerCatalog', { classId: 'KID-01' }, 'Không có quyền lớp demo.'],
  ['demo-admin', 'learnerCatalog', { classId: 'NO-1' }, 'Không có quyền lớp demo.'],
  ['demo-hv-a', 'staffCatalog', { programId: 'P16' }, 'Không có quyền nội dung giáo viên demo.'],
  ['demo-gv', 'staffCatalog', { programId: 'P04' }, 'Không có lớp demo thuộc khóa này.'],
  ['demo-ph', 'staffCatalogAux', {}, 'Không có quyền.'],
  ['', 'sessionStandardRead', {}, 'Chọn tài khoản demo trước.'],
  ['demo-gv', 'gvMyClasses', {}, 'Phần gvMyClasses chưa mô phỏng trong demo.'],
])('%s is refused %s %j', async (uid, name, payload, message) => {
  await expect(call(uid, name, payload)).rejects.toMatchObject({ code: 'demo-only', message });
});
