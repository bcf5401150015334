import type { Pages, Portal } from '../../portal';
import { familyClass } from './programmes';
import {
  distinct,
  type Group,
  groupsOf,
  isFiltered,
  isLive,
  programOf,
  roomKeyOf,
  roomName,
  type WeekView,
  weekView,
} from './view';

const ROOM_CARDS = 6;
const TEACHER_ROWS = 8;

const phases = ['live', 'next', 'over'] as const;

export const pages: Pages = ['adminSchedule'];

export function bindings(page: Portal) {
  const view = weekView(page);
  return { weekToday: view?.hasSide ? todayPanels(view) : null };
}

/** Who and what is busy today: the column beside the table, for the staff. */
function todayPanels(view: WeekView) {
  const { page, rules, days, today, isLoading, visible } = view;
  const ofToday = visible.filter(({ date }) => date === today);
  const held = ofToday.filter(isLive);
  const rooms = byUrgency(view, groupsOf(held, roomKeyOf));
  const teachers = byUrgency(
    view,
    groupsOf(held, ({ staffUid }) => staffUid),
  );
  const isAway = !isLoading && !days.includes(today);
  return {
    day: rules.dayLabel(today),
    isAway,
    showToday() {
      page.showWeekOf(today);
      // The button goes, and would take the keyboard's place with it.
      document.getElementById('oe-sched-today')?.focus();
    },
    message: held.length > 0 ? '' : whyEmpty(view, isAway, ofToday.length),
    rooms: rooms.slice(0, ROOM_CARDS).map(({ sessions, featured, phase, pill, family, open }) => {
      const name = roomName(page, sessions[0]);
      const code = featured.classId || '—';
      const time = rules.slotLabel(featured.startMin, featured.endMin);
      return {
        name,
        phase,
        pill,
        family,
        code,
        teacher: featured.staffUid ? `GV: ${page.staffNameOf(featured.staffUid)}` : 'Chưa có GV',
        time: sessions.length > 1 ? `${time} · ${sessions.length} buổi` : time,
        label: `${name}, ${pill}, lớp ${code}, ${time} — mở buổi`,
        open,
      };
    }),
    moreRooms: Math.max(0, rooms.length - ROOM_CARDS),
    teacherCount: teachers.length,
    teachers: teachers.slice(0, TEACHER_ROWS).map(({ sessions, featured, phase, pill, family, open }) => {
      const name = page.staffNameOf(featured.staffUid);
      return {
        name,
        phase,
        pill: phase === 'live' ? 'Đang dạy' : pill,
        family,
        initials: initialsOf(name),
        line: `${sessions.length} buổi · ${distinct(sessions.map(({ classId }) => classId)).join(', ')}`,
        label: `${name}, ${phase === 'live' ? 'đang dạy' : pill} — mở buổi ${featured.classId}`,
        open,
      };
    }),
  };
}

function whyEmpty({ page, isLoading }: WeekView, isAway: boolean, cancelled: number): string {
  if (isLoading) return 'Đang tải lịch…';
  if (page.state.schedError) return page.state.schedError;
  if (isAway) return 'Hôm nay nằm ngoài khoảng đang xem.';
  if (cancelled > 0) return `Hôm nay không còn buổi nào đang học (${cancelled} buổi đã nghỉ).`;
  return isFiltered(page) ? 'Hôm nay không có buổi nào khớp bộ lọc.' : 'Hôm nay không có buổi nào.';
}

/** Each group stands for one of its sessions: the one that runs, else the next, else its last. */
function byUrgency({ page, rules }: WeekView, groups: readonly Group[]) {
  const now = rules.nowMinVn();
  return groups
    .map((sessions) => {
      const live = sessions.find(({ startMin = 0, endMin = 0 }) => startMin <= now && now < endMin);
      const next = sessions.find(({ startMin = 0 }) => startMin > now);
      const featured = live ?? next ?? sessions.at(-1) ?? sessions[0];
      const phase: (typeof phases)[number] = live ? 'live' : next ? 'next' : 'over';
      const pills = {
        live: 'Đang học',
        next: `Tiếp theo ${rules.toHhmm(featured.startMin)}`,
        over: 'Hết ca hôm nay',
      };
      const family = familyClass(programOf(page, featured));
      return {
        sessions,
        featured,
        phase,
        pill: pills[phase],
        family,
        open: () => page.moChiTietBuoi(featured),
      };
    })
    .sort(
      (a, b) =>
        phases.indexOf(a.phase) - phases.indexOf(b.phase) ||
        (a.featured.startMin ?? 0) - (b.featured.startMin ?? 0),
    );
}

/** Of the family name and the given name, unlike a child's initials, which leave the family name out. */
function initialsOf(name: string): string {
  const [first = '', ...rest] = name.trim().split(/\s+/);
  return (first.charAt(0) + (rest.at(-1) ?? '').charAt(0)).toUpperCase() || '?';
}
