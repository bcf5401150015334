import { hhmm } from '../src/common/clock';
import { twoDigits } from '../src/common/words';
import type { ClassRecord, Session } from '../src/records';
import programs from '../src/rules/curriculum/programs';
import { isMakeup, normalize, slotLabel, sortSessions, toMin, weekday } from '../src/rules/schedule';
import { type Calendar, isWeekend, weekdayCode } from './calendar';
import { type Course, classPlans } from './classes';
import { accepted, placeOf, type RoomId } from './places';

/** Children come after school, at the weekend in the morning. */
const starts = { early: { school: '17:30', weekend: '08:30' }, late: { school: '19:15', weekend: '10:15' } };

function startMin(shift: Course['shift'], date: string): number {
  return toMin(starts[shift][isWeekend(date) ? 'weekend' : 'school']) ?? 0;
}

/** "T3 19:15–21:00, T6 19:15–21:00" */
export function scheduleText(code: ClassRecord['code'], calendar: Calendar): string {
  const course = classPlans[code]?.course;
  if (!course) return '';
  const fromMonday = (date: string): number => (weekday(date) + 6) % 7;
  return course.days
    .map(calendar.day)
    .sort((a, b) => fromMonday(a) - fromMonday(b))
    .map((date) => {
      const start = startMin(course.shift, date);
      return `${weekdayCode(date)} ${slotLabel(start, start + course.minutes)}`;
    })
    .join(', ');
}

/** Programmes that declare no number of sessions have 24 lessons. */
export function lessonsOf(code: ClassRecord['code']): number {
  return programs.find(({ id }) => id === classPlans[code]?.programId)?.sessions ?? 24;
}

interface Wanted {
  readonly id: Session['id'];
  readonly classId: ClassRecord['code'];
  readonly day: number;
  readonly shift: Course['shift'];
  readonly minutes: number;
  /** Minutes after the shift begins. */
  readonly after?: number;
  readonly room?: RoomId;
  readonly staffUid: string;
  readonly more?: Partial<Session>;
}

function session(calendar: Calendar, wanted: Wanted): Session {
  const date = calendar.day(wanted.day);
  const start = startMin(wanted.shift, date) + (wanted.after ?? 0);
  const place = wanted.room ? placeOf(wanted.room) : { room: '' };
  const form = {
    classId: wanted.classId,
    date,
    start: hhmm(start),
    end: hhmm(start + wanted.minutes),
    room: place.room,
    staffUid: wanted.staffUid,
  };
  return { id: wanted.id, ...accepted(normalize(form)), ...place, status: 'scheduled', ...wanted.more };
}

/** The ids hold letters and digits only: those of make-ups become part of the ids of their records. */
function idOf(code: ClassRecord['code'], what: string): Session['id'] {
  return code.toLowerCase().replace('-', '') + what;
}

/** One session for each lesson of the programme, as far as the class is planned. */
function regularSessions(calendar: Calendar): Session[] {
  return Object.entries(classPlans).flatMap(([classId, { course, room, teachers }]) => {
    if (!course) return [];
    const lessons = course.planned ?? lessonsOf(classId);
    const weeks = Array.from(
      { length: Math.ceil(lessons / course.days.length) },
      (_, n) => course.fromWeek + n,
    );
    const days = weeks.flatMap((week) => course.days.map((day) => week * 7 + day)).slice(0, lessons);
    return days.map((day, index) => {
      const no = index + 1;
      return session(calendar, {
        id: idOf(classId, `s${twoDigits(no)}`),
        classId,
        day,
        shift: course.shift,
        minutes: course.minutes,
        room,
        staffUid: teachers[0] ?? '',
        more: { contentSessionNo: no },
      });
    });
  });
}

/**
 * What an ordinary term does to the plan: illness, a power cut, a room that was taken away. One lesson was cancelled
 * yesterday and one is for tomorrow, so that a week holds one with its make-up whether it begins today or ends today.
 */
const changes: Readonly<Record<Session['id'], Partial<Session>>> = {
  way01s09: { status: 'cancelled', makeupBy: 'way01bu1' },
  a107s12: { status: 'cancelled' },
  a107s17: { status: 'cancelled', makeupBy: 'a107bu1' },
  b502s06: { status: 'cancelled', makeupBy: 'b502bu1' },
  ka03s08: { status: 'cancelled', makeupBy: '' },
  // Nguyễn Mai Hoa is away on a training day.
  ka03s13: { staffUid: 'demo-gv' },
  b502s09: { room: '', roomId: '', campusId: '', campusLabel: '' },
};

const extraSessions: readonly Wanted[] = [
  {
    id: 'way01bu1',
    classId: 'WAY-01',
    day: -19,
    shift: 'late',
    minutes: 105,
    room: 'cg-301',
    staffUid: 'demo-gv',
    more: { kind: 'makeup', makeupOf: 'way01s09', contentSessionNo: 9 },
  },
  {
    id: 'ka03bu1',
    classId: 'KA-03',
    day: -15,
    shift: 'early',
    minutes: 75,
    room: 'cg-202',
    staffUid: 'gv-1',
    more: { kind: 'makeup', makeupOf: 'ka03s08', contentSessionNo: 8, status: 'cancelled' },
  },
  {
    id: 'b502bu1',
    classId: 'B5-02',
    day: 0,
    shift: 'late',
    minutes: 90,
    room: 'hbt-101',
    staffUid: 'gv-6',
    more: { kind: 'makeup', makeupOf: 'b502s06', contentSessionNo: 6 },
  },
  {
    id: 'a107bu1',
    classId: 'A1-07',
    day: 3,
    shift: 'early',
    minutes: 90,
    room: 'cg-301',
    staffUid: 'demo-gv',
    more: { kind: 'makeup', makeupOf: 'a107s17', contentSessionNo: 17 },
  },
  // The trial lesson was put into the room in which A3-02 meets today: the office still has to part them.
  {
    id: 'prea04thu',
    classId: 'PREA-04',
    day: 0,
    shift: 'early',
    after: 30,
    minutes: 60,
    room: 'cg-201',
    staffUid: 'gv-4',
  },
];

export type StoredSession = Session | OldSession;

/** Sessions from before the present timetable hold their hours as text and the room as somebody typed it. */
type OldSession = Omit<Session, 'startMin' | 'endMin' | 'slot'> & {
  readonly start: string;
  readonly end: string;
  readonly startMin?: undefined;
  readonly endMin?: undefined;
};

export function sessions(calendar: Calendar): Record<Session['id'], StoredSession> {
  const regular = regularSessions(calendar).map((row) => ({ ...row, ...changes[row.id] }));
  const extra = extraSessions.map((wanted) => session(calendar, wanted));
  const old: OldSession = {
    id: 'kb01s70',
    classId: 'KB-01',
    date: calendar.day(-56),
    start: '8:30',
    end: '9:45',
    room: 'P.201',
    staffUid: 'gv-1',
    status: 'scheduled',
    contentSessionNo: 70,
  };
  // Nobody wrote down which lesson the one before was: the office has to choose before it can write the log.
  const { contentSessionNo: _, ...unnumbered } = { ...old, id: 'kb01cu', date: calendar.day(-63) };
  const rows: StoredSession[] = [old, unnumbered, ...sortSessions([...regular, ...extra])];
  return Object.fromEntries(rows.map((row) => [row.id, row]));
}

interface PrivateMeta {
  readonly byUid: string;
  readonly cancelReason?: string;
  readonly history: readonly Readonly<Record<string, string>>[];
}

/** What only the office sees of a session: who changed it, when and why. */
export function sessionPrivate(
  calendar: Calendar,
  rows: Readonly<Record<Session['id'], StoredSession>>,
): Record<Session['id'], PrivateMeta> {
  const event = (
    action: string,
    day: number,
    clock: string,
    more: Readonly<Record<string, string>> = {},
  ) => ({
    action,
    byUid: 'demo-admin',
    at: new Date(calendar.at(day, clock)).toISOString(),
    ...more,
  });
  const linked = (makeupId: string) => {
    const makeup = rows[makeupId];
    if (!makeup || !isMakeup(makeup) || makeup.startMin === undefined) throw new Error(`No ${makeupId}`);
    return { makeupId, date: makeup.date, slot: makeup.slot };
  };
  const madeUp = (
    id: Session['id'],
    day: number,
    clocks: readonly [string, string],
    cancelReason: string,
  ) => {
    const makeupId = rows[id]?.makeupBy ?? '';
    const [cancelled, planned] = clocks;
    return {
      [id]: {
        byUid: 'demo-admin',
        cancelReason,
        history: [event('cancel', day, cancelled), event('makeupLinked', day, planned, linked(makeupId))],
      },
      [makeupId]: { byUid: 'demo-admin', history: [event('makeupCreate', day, planned, { makeupOf: id })] },
    };
  };
  return {
    ...madeUp(
      'way01s09',
      -22,
      ['20:10', '20:45'],
      'Cô Giang ốm, báo tối hôm trước; không kịp tìm người dạy thay.',
    ),
    ...madeUp('a107s17', -5, ['09:30', '09:40'], 'Tám con đi dã ngoại với trường, phụ huynh xin dời buổi.'),
    ...madeUp(
      'b502s06',
      -2,
      ['14:05', '14:15'],
      'Phố Lò Đúc rào đường sửa cống, không đón trả được học viên.',
    ),
    a107s12: {
      byUid: 'demo-admin',
      cancelReason: 'Điện lực cắt điện cả khu để sửa chữa. Phụ huynh chọn ngày học bù trong nhóm lớp.',
      history: [event('cancel', -18, '21:05')],
    },
    ka03s08: {
      byUid: 'demo-admin',
      cancelReason: 'Sáu bé nghỉ vì tay chân miệng, khử khuẩn phòng 202.',
      history: [
        event('cancel', -17, '16:05'),
        event('makeupLinked', -17, '16:20', linked('ka03bu1')),
        event('makeupCancelled', -16, '18:00', { makeupId: 'ka03bu1' }),
      ],
    },
    ka03bu1: {
      byUid: 'demo-admin',
      cancelReason: 'Các bé chưa khỏi hẳn, hẹn lại sau.',
      history: [event('makeupCreate', -17, '16:20', { makeupOf: 'ka03s08' }), event('cancel', -16, '18:00')],
    },
  };
}

/** The cancelled sessions and the make-ups, by which the rules decide what attendance counts. */
export function sessionStates(
  rows: Readonly<Record<Session['id'], StoredSession>>,
): Readonly<Record<Session['id'], StoredSession>> {
  const told = Object.entries(rows).filter(([, row]) => row.status === 'cancelled' || row.makeupOf);
  return Object.fromEntries(told);
}

/** Those that have taken place, oldest first. */
export function pastSessions(
  calendar: Calendar,
  rows: Readonly<Record<Session['id'], StoredSession>>,
): StoredSession[] {
  return Object.values(rows).filter(({ date, status }) => date < calendar.today && status !== 'cancelled');
}
