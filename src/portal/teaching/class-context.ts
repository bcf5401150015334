/** What the teacher's three pages share: the classes, the one that is open, its lessons and its learners. */
import { namesakeCode } from '../../common/lists';
import { entryOf, filled, list } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRow } from '../../provider/contract';
import type { ClassRecord, ProgramId, User } from '../../records';
import { classIdOf } from '../frame/rights/class-rows';
import { type Level, levelOf } from '../kit/tables/curriculum';
import { LMS_SESSIONS } from '../kit/tables/lessons';
import { GV_CLASSES, GV_STUDENTS } from '../kit/tables/staff-samples';
import type { Portal } from '../portal';

export interface ClassCard {
  readonly id: ClassRecord['code'];
  readonly programId: ProgramId;
  readonly level: Level | undefined;
  readonly name: string;
  readonly series: string;
  /** The number of sessions that its programme or level declares. */
  readonly sessions: number | null;
  readonly room: string;
  readonly sched: string;
  readonly status: string;
  readonly ta: string;
  /** The learners that its record names: those with an account. */
  readonly registered: number;
  /** Only a sample class brings its own counts. */
  readonly sample?: { readonly done: number; readonly logged: number; readonly size: number };
}

/** A row of the class's catalogue. */
export interface Lesson {
  readonly id?: string;
  readonly no?: string;
  readonly unit: string;
  readonly sb: string;
  readonly note: string;
  readonly hw: string;
}

export interface Learner {
  readonly uid: User['uid'];
  readonly name: string;
  readonly initials: string;
  readonly hw: string;
  readonly quiz: string;
  /** The mark that a sample learner starts with. */
  readonly attend?: string;
}

const noClass: ClassCard = {
  id: '',
  programId: '',
  level: undefined,
  name: '',
  series: '',
  sessions: null,
  room: '',
  sched: '',
  status: 'open',
  ta: '',
  registered: 0,
};
const noLesson: Lesson = { no: '', unit: '', sb: '', note: '', hw: '' };

export function canWrite(page: Portal): boolean {
  const { mode } = page.liveAuth();
  return mode === 'firebase' || mode === 'emulator';
}

/** Whether the classes are real ones, and known. */
export function isLive(page: Portal): boolean {
  return page.signedUser() !== null && canWrite(page) && page.state.fbClasses !== null;
}

/** A signed-in user never sees a sample, not even while the real thing is on its way. */
export const showsSamples = (page: Portal): boolean => page.signedUser() === null;

export function classCards(page: Portal): readonly ClassCard[] {
  if (showsSamples(page)) return GV_CLASSES.map(sampleCard);
  return isLive(page) ? page.classPickSource('gvHome').map((row) => cardOf(row)) : [];
}

/** A class that is not the user's is never replaced by another: the roll would be taken of the wrong one. */
export function currentClass(page: Portal): ClassCard {
  const { gvClass } = page.state;
  if (showsSamples(page)) return sampleCard(GV_CLASSES.find(({ id }) => id === gvClass) ?? GV_CLASSES[0]);
  const listed = (row: ClassRow) => classIdOf(row) === gvClass;
  const row = isLive(page) && (page.lastKnownClass(gvClass) ?? page.classPickSource('gvHome').find(listed));
  return row ? cardOf(row) : noClass;
}

export const classNameOf = ({ name, level, id }: ClassCard): string =>
  name || level?.name || id || 'Chưa chọn lớp';

function cardOf(row: ClassRow & { readonly taName?: string }): ClassCard {
  const id = classIdOf(row);
  const programId = text(row.programId);
  const program = globalThis.OE_PROGRAMS?.find((known) => known.id === programId);
  const level = levelOf(row.level || entryOf(globalThis.OESessions?.LEVEL_OF, programId));
  return {
    id,
    programId,
    level,
    name: row.programName || program?.name || id,
    series: programId,
    sessions: program?.sessions || level?.sessions || null,
    room: text(row.room),
    sched: text(row.sched),
    status: row.status || 'open',
    ta: row.taName ? `Trợ giảng: ${row.taName}` : '',
    registered: list(row.studentUids).length,
  };
}

function sampleCard({ done, logged, size, ...row }: (typeof GV_CLASSES)[number]): ClassCard {
  const level = levelOf(row.level);
  const { name = '', series = '', sessions = null } = level ?? {};
  return { ...noClass, ...row, level, name, series, sessions, sample: { done, logged, size } };
}

export function lessonsOf({ programId, level, sample }: ClassCard): readonly Lesson[] {
  if (sample) return entryOf(LMS_SESSIONS, level?.code) ?? [];
  return globalThis.OESessions?.pickRows(programId, level?.code) ?? [];
}

/** The number that a row is recorded under: 71 for "71-72", and 0, which is none, for a supplementary one. */
export const numberOf = ({ no }: Lesson): number => Number.parseInt(text(no), 10) || 0;

/** Each of "71-72" has a date of its own, and so its own records. */
export function numbersOf(lesson: Lesson): readonly number[] {
  const first = numberOf(lesson);
  const last = globalThis.OESessions?.sessionSpan(lesson.no).end ?? first;
  return first ? Array.from({ length: last - first + 1 }, (_, place) => first + place) : [];
}

interface OpenLesson {
  readonly card: ClassCard;
  readonly lesson: Lesson;
  readonly sessionNo: number;
}

export function currentLesson(page: Portal): OpenLesson {
  const card = currentClass(page);
  const lessons = lessonsOf(card);
  const { gvSessionNo, gvExtraPlace } = page.state;
  const extra = gvExtraPlace === null ? undefined : lessons[gvExtraPlace];
  if (extra) return { card, lesson: extra, sessionNo: 0 };
  const wanted = gvSessionNo || (card.sample ? card.sample.done + 1 : 0);
  const covering = lessons.find((row) => numbersOf(row).includes(wanted));
  if (covering) return { card, lesson: covering, sessionNo: wanted };
  const lesson = lessons[Math.max(0, Math.min(wanted, lessons.length) - 1)] ?? noLesson;
  return { card, lesson, sessionNo: numberOf(lesson) || gvSessionNo };
}

/** The roster that is held may be another class's. */
function heldRoster({ state }: Portal) {
  const isThisClass = state.fbRosterClass === state.gvClass;
  return { rows: isThisClass ? state.fbRoster : null, error: isThisClass && state.rosterReadError };
}

export function learnersOf(page: Portal): readonly Learner[] {
  if (showsSamples(page)) return GV_STUDENTS.map((row, place) => ({ ...row, uid: `mau-${place}` }));
  return (heldRoster(page).rows ?? []).map(({ uid, name }) => ({
    uid,
    name,
    initials: page.initialsOf(name),
    hw: '—',
    quiz: '—',
  }));
}

/** Also of somebody who has left the class; empty until it is known. */
export function learnerName(page: Portal, uid: User['uid'] = ''): string {
  const all = filled(page.state.fbRosterAll);
  const learner = all.find((row) => row.uid === uid);
  return learner?.name ? learner.name + namesakeCode(learner, all) : page.personName(uid);
}

export function rosterHeadline(page: Portal): { readonly text: string; readonly note: string } {
  if (showsSamples(page)) return { text: `${GV_STUDENTS.length} học viên`, note: 'Danh sách minh hoạ' };
  const { rows, error } = heldRoster(page);
  const { text: said = '', count = null } = globalThis.OEProgressOps?.rosterHeadline(rows, { error }) ?? {};
  if (count === null) return { text: said, note: said };
  return { text: said, note: count > 0 ? `${said} trong lớp` : 'Lớp chưa có học viên hoặc chưa mở sĩ số' };
}
