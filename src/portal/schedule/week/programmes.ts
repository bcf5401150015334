import type { ProgramId } from '../../../records';
import type { Portal } from '../../portal';
import { distinct, isLive, programOf, type WeekView } from './view';

/** Each family with the number of its last programme. */
const families = [
  ['other', 0],
  ['kids', 3],
  ['a', 7],
  ['b', 13],
  ['pre', 15],
  ['ielts', 99],
] as const;

/** The style class that gives a card, chip or avatar its programme's colours. */
export function familyClass(programId: ProgramId | undefined): string {
  const number = Number(/^P(\d\d)$/.exec(programId ?? '')?.[1] ?? 0);
  const [family] = families.find(([, last]) => number <= last) ?? families[0];
  return `oe-stitch-sched__fam--${family}`;
}

/** A programme's name, short enough for a day's column. */
export function shortProgramme(page: Portal, programId: ProgramId | undefined): string {
  const name = page.progName(programId) || (programId ?? '');
  const [, level] = /^Kindergarten (\S+)/i.exec(name) ?? [];
  if (level) return `Kinder ${level}`;
  const [, course] = /^IELTS (.+)/.exec(name) ?? [];
  if (!course) return name;
  if (/^pre/i.test(course)) return name;
  return course.toLowerCase().replace(/(?<=^|\s)\S/g, (letter) => letter.toUpperCase());
}

const LEGEND_CHIPS = 8;

export function legend({ page, visible }: WeekView) {
  return distinct(visible.filter(isLive).map((session) => programOf(page, session)))
    .sort()
    .slice(0, LEGEND_CHIPS)
    .map((id) => ({ label: shortProgramme(page, id), family: familyClass(id) }));
}
