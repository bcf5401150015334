/** What the records of staff, learners and parents show alike. */
import { stampMs } from '../../../common/time-stamp';
import type { ClassFacts } from '../../../rules/people/directory/classes';
import type { Portal } from '../../portal';
import { joined } from './table';

/** For the part `facts`. What the record lacks is said, never made up. */
export function factsOf(facts: Readonly<Record<string, string | undefined>>) {
  return Object.entries(facts).map(([label, value]) => ({
    label,
    value: value || 'Chưa có trong hồ sơ',
    isMissing: !value,
    isLong: (value ?? '').length > 20,
  }));
}

export function dayOf(stamp: unknown): string {
  const ms = stampMs(stamp);
  if (ms === null) return '';
  const day = new Date(ms);
  return `${day.getDate()}/${day.getMonth() + 1}/${day.getFullYear()}`;
}

export function classLine({ sched, room, seats, size }: ClassFacts): string {
  // Rooms of the catalogue often carry the word in their name already.
  const place = room && (/^phòng\s/i.test(room) ? room : `Phòng ${room}`);
  const learners = size === null ? seats && `${seats} học viên` : `${seats ?? 0}/${size} học viên`;
  return joined(sched, place, learners || '') || 'Chưa có lịch và phòng trong hồ sơ lớp';
}

/** For the part `class-cards`. */
export function classCard(page: Portal, code: string, programName: string, lines: readonly string[]) {
  return {
    code,
    program: programName || 'chưa rõ khoá',
    lines,
    open(event: Event): void {
      page._backScroll = { page: page.state.page, y: scrollY };
      page.goPage('adminClasses')(event);
      page.focusClass(code);
    },
  };
}
