import { describe, expect, test } from 'vitest';
import {
  attendRowsForChild,
  childChips,
  classSide,
  dueWorkItems,
  learnerMatsForChild,
  linksState,
  pickChildUid,
  remoteChildAction,
  reportBundle,
} from './index';

const links = [
  { studentUid: 'gone', status: 'ended' },
  { studentUid: '', status: 'active' },
  { studentUid: 'u1', status: 'active' },
  { studentUid: 'u2', status: 'active', childName: ' Trần Minh  an ' },
  { studentUid: 'u2', status: 'active', childName: 'khác' },
];

describe('the child on screen', () => {
  test.each([
    ['', '', { action: 'keep' }],
    ['', 'u1', { action: 'clear' }],
    ['u1', 'u1', { action: 'keep' }],
    ['gone', 'gone', { action: 'clear' }],
    ['gone', '', { action: 'keep' }],
    ['u2', 'u1', { action: 'load', uid: 'u2' }],
  ])('chosen elsewhere: %j, here: %j', (remote, local, action) => {
    expect(remoteChildAction(remote, local, links)).toEqual(action);
  });

  test('one chip for each child of an active link, never showing a uid', () => {
    expect(childChips(links, 'u2')).toEqual([
      { uid: 'u1', name: 'Đang tải tên', initials: 'TT', selected: false },
      { uid: 'u2', name: ' Trần Minh  an ', initials: 'MA', selected: true },
    ]);
  });

  test('a saved child whose link has ended gives way to the first active one', () => {
    expect(['u2', 'gone', null].map((saved) => pickChildUid(links, saved))).toEqual(['u2', 'u1', 'u1']);
    expect([null, links.slice(0, 2), links].map(linksState)).toEqual(['loading', 'empty', 'ready']);
  });
});

describe('homework to hand in', () => {
  const due = new Date(2025, 8, 5, 19, 30).getTime();
  const assignment = { id: 'a', status: 'published', classId: 'K1', dueAtMs: due };

  test.each([
    ['due this very moment', due, 'Hạn 05.09 19:30', 'open'],
    ['a second late', due + 1000, 'Quá hạn · 05.09 19:30', 'overdue'],
  ])('%s', (_name, now, dueText, tone) => {
    expect(dueWorkItems({ studentUid: 'u1', now, assignments: [assignment] })).toEqual([
      {
        id: 'a',
        title: 'Bài tập',
        classId: 'K1',
        dueAtMs: due,
        dueText,
        tone,
        submitted: false,
        sessionNo: null,
        maxScore: null,
        hasMaterial: false,
        instructions: '',
      },
    ]);
  });

  test.each([
    ['handed in', { status: 'submitted' }, 0],
    ['an old row without a status', { version: 1 }, 0],
    ['a draft at any version', { status: 'draft', version: 3 }, 1],
    ['neither status nor version', { version: 0 }, 1],
    ['of another learner', { status: 'submitted', studentUid: 'u2' }, 1],
  ])('%s', (_name, submission, left) => {
    const submissions = [{ assignmentId: 'a', studentUid: 'u1', ...submission }];
    expect(dueWorkItems({ studentUid: 'u1', assignments: [assignment], submissions })).toHaveLength(left);
  });
});

describe('the schedule line of a class', () => {
  const session = { classId: 'K1', date: '2025-09-04', slot: '18:00–19:30' };
  const later = { classId: 'K1', date: '2025-09-14', slot: '' };
  test.each([
    ['sessions not loaded', null, 0, 'Lịch từng buổi xem ở mục Lịch học'],
    ['none to come', [], 0, 'Chưa có buổi sắp tới trong lịch đã tải — xem tiếp ở mục Lịch học'],
    ['a minute before its end', [later, session], 1169, 'Buổi tới: T5 4/9 · 18:00–19:30'],
    ['at its end', [later, session], 1170, 'Buổi tới: CN 14/9'],
    ['time of day unknown', [later, session], null, 'Buổi tới: T5 4/9 · 18:00–19:30'],
    ['cancelled', [later, { ...session, status: 'cancelled' }], 0, 'Buổi tới: CN 14/9'],
  ])('%s', (_name, sessions, nowMin, schedLabel) => {
    const [line] = classSide([{ code: 'K1', programId: 'P01', sched: ' ' }], sessions, '2025-09-04', nowMin);
    const rest = { code: 'K1', program: 'P01', sched: '', hasSched: false, room: '' };
    expect(line).toEqual({ ...rest, schedLabel });
  });
});

describe('attendance', () => {
  const row = { classId: 'K1', sessionNo: 6, studentUid: 'u1', status: 'present' };
  const rows = [
    { ...row, id: 'K1_6_u1', status: 'absent' },
    { ...row, id: 'K1_6_mX9_u1' },
    { ...row, id: 'K1_7_u1', sessionNo: 7, status: 'excused' },
  ];
  test.each([
    ['by the ids', null, ['Buổi 6 · buổi đã nghỉ (không tính)', 'Buổi 6 · học bù'], [false, true]],
    [
      'by the sessions',
      { K1_6_u1: 'pending', K1_6_mX9_u1: 'mkCancelled' },
      ['Buổi 6 · buổi đã nghỉ — chờ học bù (không tính)', 'Buổi 6 · buổi bù đã hủy (không tính)'],
      [false, false],
    ],
  ])('tells a missed session from its make-up %s', (_name, states, sessions, counted) => {
    const shown = attendRowsForChild(rows, 'u1', states);
    expect(shown.map((line) => line.session)).toEqual(sessions);
    expect(shown.map((line) => line.counted)).toEqual(counted);
  });
});

test('a personal file without a review: only the review is said to be missing', () => {
  const file = { status: 'published', visibility: 'personal', studentUid: 'u1' };
  expect(reportBundle([{ studentUid: 'u1', status: 'draft' }], [file], 'u1')).toEqual({
    structured: [],
    files: [file],
    hasStructured: false,
    hasFiles: true,
    empty: false,
    hideEmptyCard: false,
    structuredEmptyNote: 'Giáo viên chưa viết nhận xét kỳ học.',
    emptyNote: '',
  });
});

test('materials open to the child', () => {
  const material = { status: 'published', visibility: 'enrolled', kind: 'slide' };
  const materials = [
    { ...material, id: 'class' },
    { ...material, id: 'own', visibility: 'personal', studentUid: 'u1' },
    { ...material, id: 'of another', visibility: 'personal', studentUid: 'u2' },
    { ...material, id: 'teacher', visibility: 'teacher' },
    { ...material, id: 'template', isTemplate: true },
    { ...material, id: 'staff', kind: 'answerKey' },
    { ...material, id: 'draft', status: 'draft' },
  ];
  const shown = learnerMatsForChild(materials, 'u1', (kind) => kind === 'answerKey');
  expect(shown.map(({ id }) => id)).toEqual(['class', 'own']);
});
