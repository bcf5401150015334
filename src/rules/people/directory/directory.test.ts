import { expect, test } from 'vitest';
import { directoryRows } from './directory';
import { parentsOf } from './family';
import { classesOfStudent } from './learners';
import { filterDirectory } from './table';

test('a learner has one row for each class, current once any enrolment in it is', () => {
  const enrolments = [
    { uid: 'hv1', classId: 'B', status: 'withdrawn', done: 4 },
    { uid: 'hv1', classId: 'A', status: 'moved' },
    { personId: 'hv1', classId: 'B', status: 'active', done: 1 },
    { uid: 'hv2', classId: 'C', status: 'active' },
  ];
  const empty = { sched: '', room: '', size: null, seats: null, done: null, logged: null };
  expect(classesOfStudent(enrolments, [{ code: 'B', programName: 'Khóa B', capacity: 12 }], 'hv1')).toEqual([
    { ...empty, code: 'A', programName: '', status: 'moved', myDone: null, current: false, known: false },
    {
      ...empty,
      code: 'B',
      programName: 'Khóa B',
      size: 12,
      seats: 0,
      status: 'withdrawn',
      myDone: 4,
      current: true,
      known: true,
    },
  ]);
  expect(classesOfStudent(enrolments, [], '')).toEqual([]);
});

const accounts = [
  { uid: 'ph1', role: 'ph', name: 'Bình', active: true },
  { uid: 'hv1', role: 'hv', name: 'Ánh', studentCode: 'HV-1' },
  { uid: 'cm-7', role: 'hv', name: 'Dũng' },
];
const people = [
  { id: 'p1', kind: 'hv', name: 'Ánh', authUid: 'hv1' },
  { id: 'p2', kind: 'hv', name: 'Chi', authUid: 'elsewhere' },
  { id: 'p3', kind: 'hv', name: 'Ánh', archived: true },
  { id: 'p4', kind: 'ph', name: 'An' },
];
const links = [
  { parentUid: 'ph1', studentUid: 'hv1', status: 'active' },
  { parentUid: 'ph1', studentUid: 'hv1', status: 'active' },
  { parentUid: 'ph1', studentUid: 'cm-7', status: 'pending' },
  { parentUid: 'ph1', studentUid: 'hv9', status: 'ended' },
  { parentUid: 'ph1', studentUid: 'hv8', status: 'revoked' },
  { parentUid: '', studentUid: '', status: 'active' },
];

test('the learners: accounts first, then records whose account is not listed', () => {
  const enrolments = [{ personId: 'p2', classId: 'A', status: 'active' }];
  const rows = directoryRows('hv', accounts, people, enrolments, [], links);
  expect(rows.map((row) => [row.rowId, row.code, row.classLabel, row.activeState])).toEqual([
    ['u:hv1', 'HV-1', '', 'unknown'],
    ['p:p3', 'p3', '', 'archived'],
    ['p:p2', 'p2', 'A', 'unlinked'],
    ['u:cm-7', 'cm-7', '', 'unknown'],
  ]);
  const shown = (filter: object) => filterDirectory(rows, filter).map((row) => row.rowId);
  expect(shown({ active: 'archived', classId: 'A' })).toEqual(['p:p3']);
  expect(shown({ classId: 'A' })).toEqual(['p:p2']);
  expect(shown({ active: 'unknown' })).toEqual(['u:hv1', 'u:cm-7']);
});

test('the parents: a child counts once, a proposed or revoked link not at all', () => {
  const rows = directoryRows('ph', accounts, people, [], [], links);
  expect(rows).toMatchObject([
    { rowId: 'p:p4', accountLabel: 'Chưa có tài khoản', childCount: 0, pendingCount: 0, classes: [] },
    {
      rowId: 'u:ph1',
      accountLabel: 'Tài khoản phụ huynh',
      children: [{ uid: 'hv1', name: 'Ánh', code: 'HV-1', known: true }],
      childCount: 1,
      pendingCount: 1,
    },
  ]);
  expect(parentsOf(links, [], 'hv1')).toEqual([{ uid: 'ph1', name: '', email: '', known: false }]);
});
