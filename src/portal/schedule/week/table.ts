import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import type { Pages, Portal } from '../../portal';
import { familyClass, shortProgramme } from './programmes';
import {
  type Group,
  groupsOf,
  isLive,
  NONE,
  programOf,
  roomKeyOf,
  roomName,
  type WeekView,
  weekView,
} from './view';

export const pages: Pages = ['adminSchedule'];

export function bindings(page: Portal) {
  const view = weekView(page);
  return { weekTable: view?.visible.length ? { days: dayColumns(view), rooms: roomRows(view) } : null };
}

function dayColumns({ rules, days, today }: WeekView) {
  return days.map((date) => {
    const [code = '', dayAndMonth = ''] = rules.dayShort(date).split(' ');
    return {
      code: date === today ? `${code} · hôm nay` : code,
      date: dayAndMonth,
      isToday: date === today,
      isWeekend: [0, 6].includes(rules.weekday(date)),
    };
  });
}

let byName: Intl.Collator | undefined;

/** Only rooms that are used. "P2" stands before "P10", and the sessions without a room come last. */
function roomRows(view: WeekView) {
  byName ??= new Intl.Collator('vi', { numeric: true });
  const { compare } = byName;
  return groupsOf(view.visible, roomKeyOf)
    .map((sessions) => roomRow(view, sessions))
    .sort((a, b) => Number(b.isRoom) - Number(a.isRoom) || compare(a.label, b.label));
}

function roomRow(view: WeekView, sessions: Group) {
  const { page, rules, days, today } = view;
  const [first] = sessions;
  const isRoom = roomKeyOf(first) !== NONE;
  const label = roomName(page, first);
  // The line below names the campus too, so the eye is shown the room alone.
  const campus = first.roomId && first.campusLabel ? `${first.campusLabel} · ` : '';
  return {
    isRoom,
    label,
    campus,
    name: label.slice(campus.length),
    count: sessions.filter(isLive).length,
    cells: days.map((date) => {
      const ofDay = sessions.filter((session) => session.date === date);
      const held = isRoom ? ofDay.filter(isLive) : [];
      const clashes = (session: Row<Session>) =>
        isLive(session) && held.some((other) => other !== session && rules.overlaps(session, other));
      return {
        isToday: date === today,
        isFree: ofDay.length === 0,
        cards: ofDay.map((session) => card(view, session, label, clashes(session))),
      };
    }),
  };
}

function card({ page, rules }: WeekView, session: Row<Session>, room: string, clashes: boolean) {
  const id = `oe-room-sess-${session.id}`;
  const programId = programOf(page, session);
  const time = rules.slotLabel(session.startMin, session.endMin);
  const teacher = session.staffUid ? page.staffNameOf(session.staffUid) : '';
  const status = rules.l11Label(session) || rules.statusLabel(session.status);
  const day = rules.dayLabel(text(session.date));
  return {
    id,
    family: familyClass(programId),
    programme: shortProgramme(page, programId),
    time,
    code: session.classId || '—',
    isCancelled: !isLive(session),
    tag: tagOf(session, rules.isMakeup(session)),
    tone: isLive(session) ? 'ok' : 'warn',
    clashes,
    teacher: teacher || 'Chưa có GV',
    name: dotted(day, time, session.classId, room, teacher, status, clashes && 'trùng phòng'),
    open: () => page.moChiTietBuoi(session, id),
  };
}

function tagOf(session: Row<Session>, isMakeup: boolean): string {
  if (isLive(session)) return isMakeup ? 'Học bù' : '';
  if (isMakeup) return 'Bù · đã hủy';
  return session.makeupBy ? 'Nghỉ · có bù' : 'Nghỉ';
}
