import { groupedBy } from '../../../common/lists';
import { filled } from '../../../common/record';
import type { Row } from '../../../provider/contract';
import type { ProgramId, Session } from '../../../records';
import type * as ScheduleRules from '../../../rules/schedule';
import type { Portal } from '../../portal';

type Sessions = readonly Row<Session>[];

/** What the table, the figures and today's panels are all drawn from, so that a filter narrows them alike. */
export interface WeekView {
  readonly page: Portal;
  readonly rules: typeof ScheduleRules;
  readonly anchor: string;
  /** Monday to Sunday. */
  readonly days: readonly string[];
  readonly today: string;
  readonly isLoading: boolean;
  readonly isForStaff: boolean;
  /** Whether today's panels stand beside the table. */
  readonly hasSide: boolean;
  /** Those that pass the filters, in order of time, cancelled ones too. */
  readonly visible: Sessions;
}

/** Null on a page without the timetable's rules. */
export function weekView(page: Portal): WeekView | null {
  const rules = globalThis.OEScheduleOps;
  if (!rules) return null;
  const { fbSessions, schedAnchor, narrow } = page.state;
  const today = rules.todayVn();
  const anchor = schedAnchor || today;
  const { from, to } = rules.rangeOf('week', anchor);
  const isForStaff = ['admin', 'gv'].includes(page.myRole());
  return {
    page,
    rules,
    anchor,
    days: rules.daysBetween(from, to),
    today,
    isLoading: fbSessions === null,
    isForStaff,
    hasSide: isForStaff && !narrow,
    visible: rules.sortSessions(filtered(page)),
  };
}

export function isFiltered({ state: now }: Portal): boolean {
  return [now.schedClass, now.schedStaff, now.schedRoom, now.schedCampus, now.schedProgram].some(Boolean);
}

function filtered(page: Portal): Sessions {
  const { fbSessions, schedClass, schedStaff, schedRoom, schedCampus, schedProgram } = page.state;
  return filled(fbSessions).filter(
    (session) =>
      (!schedClass || session.classId === schedClass) &&
      (!schedStaff || session.staffUid === schedStaff) &&
      (!schedRoom || roomKeyOf(session) === schedRoom) &&
      (!schedCampus || (session.campusId || NONE) === schedCampus) &&
      (!schedProgram || programOf(page, session) === schedProgram),
  );
}

/** What a teacher is called whose name is on its way, or not for this user to read. */
export const UNNAMED = 'Giáo viên';

export const isLive = (session: Row<Session>): boolean => session.status !== 'cancelled';

/** The campus filter's choice, and the table's row, for sessions that have none. */
export const NONE = '__none';

export const roomKeyOf = (session: Row<Session>): string => globalThis.OECatalog?.roomKey(session) || NONE;

export const roomName = (page: Portal, session: Row<Session>): string =>
  (roomKeyOf(session) !== NONE && page.placeShort(session)) || 'Chưa gắn phòng';

export const programOf = (page: Portal, session: Row<Session>): ProgramId | undefined =>
  page.classOf(session.classId)?.programId;

export function distinct(values: readonly (string | undefined)[]): string[] {
  return [...new Set(values.flatMap((value) => value || []))];
}

/** Never empty. */
export type Group = readonly [Row<Session>, ...Sessions];

/** In the order in which the keys first occur. A session without a key is in none. */
export function groupsOf(sessions: Sessions, keyOf: (session: Row<Session>) => string | undefined): Group[] {
  return [...groupedBy(sessions.filter(keyOf), keyOf).values()];
}
