import { expect, test } from 'vitest';
import { classListRows, filterClasses } from './classes';

const classes = [
  {
    code: 'KA01',
    programId: 'P01',
    programName: 'Khóa A',
    staffUids: ['gv1', 'gv2'],
    studentUids: ['x', 'y'],
  },
  { id: 'KB01', status: 'moved', capacity: 0, room: 'Phòng Đỏ' },
];
const accounts = [{ uid: 'gv1', name: 'Lê An' }];

test('class rows', () => {
  expect(classListRows(classes, accounts)).toEqual([
    {
      code: 'KA01',
      id: 'KA01',
      programId: 'P01',
      programName: 'Khóa A',
      name: 'Khóa A',
      sched: '',
      room: '',
      capacity: null,
      staffUids: ['gv1', 'gv2'],
      staffNames: 'Lê An, Đang tải tên giáo viên…',
      seats: 2,
      status: 'open',
      state: 'Đang mở (trạng thái cũ)',
    },
    {
      code: 'KB01',
      id: 'KB01',
      programId: '',
      programName: '',
      name: 'KB01',
      sched: '',
      room: 'Phòng Đỏ',
      capacity: null,
      staffUids: [],
      staffNames: '',
      seats: 0,
      status: 'moved',
      state: 'Chưa xác định',
    },
  ]);
});

const enrolments = [
  { classId: 'KA01', status: 'active' },
  { classId: 'KA01', status: 'withdrawn' },
];
test.each([
  ['the class record', undefined, undefined, [2, 0]],
  ['an empty list of enrolments', [], undefined, [0, 0]],
  ['enrolments', enrolments, undefined, [1, 0]],
  ["the server's figures", enrolments, { KB01: 7 }, [0, 7]],
])('seats are counted from %s', (_, given, seats, expected) => {
  expect(classListRows(classes, accounts, given, seats).map((row) => row.seats)).toEqual(expected);
});

test.each([
  [{ q: ' phong do ' }, ['KB01']],
  [{ q: 'le an' }, ['KA01']],
  [{ q: '', status: 'open' }, ['KA01']],
  [{ q: 'k', programId: 'P01' }, ['KA01']],
  [{}, ['KA01', 'KB01']],
])('classes found by %j', (filter, codes) => {
  const rows = classListRows(classes, accounts);
  expect(filterClasses(rows, filter).map((row) => row.code)).toEqual(codes);
});
