import type { ClassRecord, ClassStatus, ProgramId, User } from '../src/records';
import type { RoomId } from './places';

/**
 * When a class meets. Its days are counted from today, so that the week of the demo looks the same whatever day it is
 * built on: some class meets on every day, and WAY-01, the class of all demo accounts, always has a session today.
 */
export interface Course {
  readonly days: readonly number[];
  readonly shift: 'early' | 'late';
  readonly minutes: number;
  readonly fromWeek: number;
  /** How many lessons are in the timetable so far, where it is not all of them. */
  readonly planned?: number;
}

interface ClassPlan {
  readonly programId: ProgramId;
  readonly status: ClassStatus;
  readonly teachers: readonly User['uid'][];
  readonly room?: RoomId;
  readonly capacity?: number;
  readonly course?: Course;
  /** Sessions from before the timetable of the demo begins. */
  readonly taught?: number;
}

export const classPlans: Readonly<Record<ClassRecord['code'], ClassPlan>> = {
  'WAY-01': {
    programId: 'P16',
    status: 'studying',
    teachers: ['demo-gv'],
    room: 'cg-301',
    capacity: 15,
    course: { days: [0, 3], shift: 'late', minutes: 105, fromWeek: -7 },
  },
  'A1-07': {
    programId: 'P04',
    status: 'studying',
    teachers: ['demo-gv', 'gv-2'],
    room: 'cg-201',
    capacity: 14,
    course: { days: [1, 4], shift: 'early', minutes: 90, fromWeek: -8 },
  },
  // Full: its ten seats are taken.
  'KA-03': {
    programId: 'P01',
    status: 'studying',
    teachers: ['gv-1'],
    room: 'cg-202',
    capacity: 10,
    course: { days: [2, 5], shift: 'early', minutes: 75, fromWeek: -6, planned: 44 },
  },
  'A3-02': {
    programId: 'P06',
    status: 'studying',
    teachers: ['gv-3'],
    room: 'cg-201',
    capacity: 14,
    course: { days: [0, 3], shift: 'early', minutes: 90, fromWeek: -1, planned: 36 },
  },
  'B5-02': {
    programId: 'P12',
    status: 'studying',
    teachers: ['gv-6'],
    room: 'hbt-101',
    capacity: 12,
    course: { days: [2, 4, 6], shift: 'late', minutes: 90, fromWeek: -2 },
  },
  'PREA-04': {
    programId: 'P14',
    status: 'recruiting',
    teachers: ['gv-4'],
    room: 'cg-301',
    capacity: 16,
    // Today's trial lesson needs a free number before its log can be written.
    course: { days: [1, 4], shift: 'late', minutes: 105, fromWeek: 2, planned: 12 },
  },
  'A2-05': {
    programId: 'P05',
    status: 'open',
    teachers: [],
    room: 'cg-201',
    capacity: 14,
    course: { days: [2, 5], shift: 'late', minutes: 90, fromWeek: 1, planned: 32 },
  },
  'THRE-02': {
    programId: 'P17',
    status: 'paused',
    teachers: ['gv-4'],
    room: 'hbt-101',
    capacity: 12,
    taught: 11,
  },
  'B2-01': {
    programId: 'P09',
    status: 'completed',
    teachers: ['gv-5'],
    room: 'hbt-101',
    capacity: 12,
    taught: 48,
  },
  'KB-01': { programId: 'P02', status: 'closed', teachers: ['gv-1'], capacity: 10, taught: 69 },
  // Studied at home on the phone, at the family's own pace: they have lessons, but no room and no timetable.
  'KA-90': { programId: 'P01', status: 'studying', teachers: ['gv-1'], capacity: 30 },
  'A3-90': { programId: 'P06', status: 'studying', teachers: ['gv-3'], capacity: 30 },
  'PREA-90': { programId: 'P14', status: 'studying', teachers: ['gv-4'], capacity: 30 },
  'VANT-01': { programId: 'P18', status: 'draft', teachers: ['gv-4'] },
};
