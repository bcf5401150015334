/** How far the classes are recorded, for the teacher's home and the class's page. */
import type { Attendance } from '../../records';
import type { Loaded } from '../frame/records';
import type { Portal } from '../portal';
import { type ClassCard, type Lesson, numbersOf } from './class-context';

const condensed = new WeakMap<object, Loaded<Attendance>>();

/** Sessions are counted, not marks. One row for each is found once, so that a render needn't go through thousands. */
function oneRowPerSession(rows: Loaded<Attendance>): Loaded<Attendance> {
  const rules = globalThis.OEProgressOps;
  if (!rows || !rules) return rows;
  const known = condensed.get(rows) ?? [
    ...new Map(rules.currentAttendanceRows(rows).map((row) => [rules.rowSessionKey(row), row])).values(),
  ];
  condensed.set(rows, known);
  return known;
}

function recordsOf({ state }: Portal, { id }: ClassCard) {
  const { fbAttendance, fbSessionLogs: logs, fbOpsErr, fbOpsIds } = state;
  const error = fbOpsErr !== '' && !fbAttendance;
  const loading = !error && (!fbAttendance || !logs || !fbOpsIds.includes(id));
  return { attendance: oneRowPerSession(fbAttendance), logs, error, loading };
}

export function progressOf(page: Portal, card: ClassCard) {
  if (card.sample) return sampleProgress(card.sample, card.sessions);
  const { attendance, logs, error, loading } = recordsOf(page, card);
  const options = { classId: card.id, declaredSessions: card.sessions, loading, error };
  const live = globalThis.OEProgressOps?.classLiveProgress(attendance, logs, options);
  const { label = '', logLabel = '', missingLog = 0, barPct } = live ?? {};
  return { label, logLabel, missingLog, barPct: Math.min(barPct ?? 0, 100), isKnown: !loading && !error };
}

function sampleProgress({ done, logged }: NonNullable<ClassCard['sample']>, sessions: number | null) {
  return {
    label: sessions ? `${done}/${sessions} buổi` : `${done} buổi`,
    logLabel: `Nhật ký ${logged} buổi`,
    missingLog: done - logged,
    barPct: sessions ? Math.round((done / sessions) * 100) : 0,
    isKnown: true,
  };
}

/** Answers what is recorded of each lesson of the class. */
export function lessonStates(
  page: Portal,
  card: ClassCard,
): (lesson: Lesson) => { label: string; tone: string } {
  const { attendance, logs, error, loading } = recordsOf(page, card);
  return (lesson) => {
    if (card.sample) return { label: 'Chưa ghi', tone: 'plain' };
    if (error || loading) return { label: error ? 'Không tải được' : 'Đang tải…', tone: 'plain' };
    const numbers = numbersOf(lesson);
    const states = (numbers.length > 0 ? numbers : [lesson.no]).map((no) =>
      globalThis.OEProgressOps?.sessionRecorded(logs, attendance, card.id, no, lesson.id),
    );
    const found = states.find((one) => one?.hasLog) ?? states.find((one) => one?.hasAtt) ?? states[0];
    return { label: found?.label ?? '', tone: found?.hasLog ? 'ok' : found?.hasAtt ? 'warn' : 'plain' };
  };
}
