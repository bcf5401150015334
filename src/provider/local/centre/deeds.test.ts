import { expect, test } from 'vitest';
import type { Unread } from '../../../common/record';
import { classroom, deedOf, office } from './deeds';

const lesson = { classId: 'A', sessionNo: 3 };
const mark = { ...lesson, studentUid: 'hv', status: 'present' };
const grade = { classId: 'A', studentUid: 'hv', score: 4, comment: 'Chưa đạt', status: 'published' };
const roll = { classId: 'A', result: 'Buổi 3' };

test.each<[string, string, Unread | undefined, Unread, Unread | null]>([
  [
    'the first mark of a roll',
    'attendance',
    undefined,
    { ...mark, sessionId: 'makeup' },
    { action: 'attendanceSave', ...roll, sessionId: 'makeup' },
  ],
  ['a further mark of the same roll', 'attendance', undefined, mark, null],
  [
    'a corrected mark',
    'attendance',
    mark,
    { ...mark, status: 'late' },
    { action: 'attendanceEdit', ...roll, studentUid: 'hv' },
  ],
  [
    'a grade, without its score and words',
    'grades',
    undefined,
    grade,
    { action: 'gradePublish', classId: 'A', studentUid: 'hv' },
  ],
  [
    'a grade that is changed after its publication',
    'grades',
    grade,
    { ...grade, score: 9 },
    { action: 'gradeSave', classId: 'A', studentUid: 'hv' },
  ],
  ['a write that is sent again', 'grades', grade, { ...grade, updatedAtMs: 2 }, null],
  [
    'a parent who turns to another child',
    'users',
    { role: 'ph' },
    { role: 'ph', selectedStudentUid: 'hv' },
    null,
  ],
  ['a class that only gains a learner', 'classes', { studentUids: [] }, { studentUids: ['hv'] }, null],
  [
    'a published material that is archived',
    'materials',
    { status: 'published' },
    { status: 'draft', archived: true },
    { action: 'materialArchive', materialId: 'id' },
  ],
])('%s', (_, collection, before, after, expected) => {
  const others = () => [{ ...lesson, studentUid: 'another' }];
  expect(deedOf({ ...office, ...classroom }, { collection, id: 'id', before, after, others })).toEqual(
    expected,
  );
});
