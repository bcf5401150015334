/** What the records of staff, learners and parents show alike. */
import { stampMs } from '../../../common/time-stamp';
import type { ClassRecord } from '../../../records';
import type { ClassFacts } from '../../../rules/people/directory/classes';
import { classSizes } from '../../kit/class-sizes';
import { keyedLoad } from '../../kit/keyed-load';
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

type Sized = Pick<ClassFacts, 'seats'> & { readonly code: ClassRecord['code'] };

const sizes = keyedLoad({ ask: classSizes, failure: () => '', watch: ['_req'] });

/** For `updated`, with the classes of the person in the panel. */
export function wantSizes(page: Portal, classes: readonly Sized[] = []): void {
  sizes(page).want(classes.length > 0 ? classes.map(({ code }) => code) : null);
}

/** Until they are counted, those with an account, whom the class record names. */
export function learnersIn(page: Portal, classes: readonly Sized[]): number {
  return classes.reduce((sum, { code, seats }) => sum + (sizes(page).answer?.[code] ?? seats ?? 0), 0);
}

export function classLine(page: Portal, row: ClassFacts & Sized): string {
  const { sched, room, size } = row;
  const count = learnersIn(page, [row]);
  // Rooms of the catalogue often carry the word in their name already.
  const place = room && (/^phòng\s/i.test(room) ? room : `Phòng ${room}`);
  const learners = size === null ? count && `${count} học viên` : `${count}/${size} học viên`;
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
