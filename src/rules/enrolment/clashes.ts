/** Whether a learner would have two sessions at once, and what an administrator confirms to allow it. */

import { hhmm, overlaps } from '../../common/clock';
import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { compareText, text } from '../../common/text';
import { DAY_MS, vietnamTime } from '../../common/vietnam-time';
import { dayFirst } from '../../common/words';
import type { Session } from '../../records';

export { overlaps };

/** A learner's sessions in two classes at one hour. The fields stand in the order in which the key reads them. */
export interface Clash {
  readonly date: string;
  readonly classId: string;
  readonly slot: string;
  readonly targetSessionId: string;
  readonly otherClassId: string;
  readonly otherSlot: string;
  readonly otherSessionId: string;
}

/** How many days ahead learners are checked by default. */
export const HORIZON_DAYS = 120;
/** The most sessions of the target class that one check reads; past them it reports itself as incomplete. */
export const MAX_TARGET = 1500;

export function vnDate(ms: number): string {
  return vietnamTime(ms).date;
}

export function range(nowMs: number): { from: string; to: string; days: number } {
  return { from: vnDate(nowMs), to: vnDate(nowMs + HORIZON_DAYS * DAY_MS), days: HORIZON_DAYS };
}

type Given = Loose<Session>;

export function live(session: Given | null | undefined): boolean {
  if (!session?.date || session.status === 'cancelled') return false;
  return finite(session.startMin) !== null && finite(session.endMin) !== null;
}

export function slot(session: Given): string {
  return `${hhmm(Number(session.startMin))}–${hhmm(Number(session.endMin))}`;
}

/** Every pair of a target session and a session of another class that the learner can't both attend. */
export function clashes(target: Rows<Given>, others: Rows<Given>): Clash[] {
  const busy = filled(others).filter(live);
  const found = filled(target)
    .filter(live)
    .flatMap((session) => busy.filter((other) => clash(session, other)).map((other) => pair(session, other)));
  const key = ({ date, slot, otherClassId }: Clash) => date + slot + otherClassId;
  return found.sort((a, b) => compareText(key(a), key(b)));
}

function clash(session: Given, other: Given): boolean {
  if (text(other.classId) === text(session.classId) || text(other.date) !== text(session.date)) return false;
  const same = Boolean(session.id) && session.id === other.id;
  return !same && overlaps(session, other);
}

function pair(session: Given, other: Given): Clash {
  return {
    date: text(session.date),
    classId: text(session.classId),
    slot: slot(session),
    targetSessionId: text(session.id),
    otherClassId: text(other.classId),
    otherSlot: slot(other),
    otherSessionId: text(other.id),
  };
}

/** The clash as the administrator reads it. */
export function describe({ date, slot, classId, otherClassId, otherSlot }: Clash): string {
  const day = dayFirst(date);
  return `${day} ${slot} (lớp ${classId}) trùng lớp ${otherClassId} ${otherSlot}`;
}

/**
 * What an administrator confirms: these clashes of this learner, in any order. The note says how far an incomplete
 * check came, so that a confirmation of half the timetable does not cover the rest.
 */
export function clashKey(personKey: string, list: Rows<Loose<Clash>>, note?: string | null): string {
  const records = filled(list).map((clash) =>
    [
      clash.date,
      clash.classId,
      clash.slot,
      clash.targetSessionId,
      clash.otherClassId,
      clash.otherSlot,
      clash.otherSessionId,
    ]
      .map(text)
      .join('|'),
  );
  if (records.length === 0 && !note) return '';
  return digest([personKey, text(note), records.sort().join(';')].join('#'));
}

/** One key for the warnings of several learners. */
export function groupKey(rows: Rows<{ readonly key?: string | null }>): string {
  const keys = filled(rows).flatMap(({ key }) => key || []);
  return keys.length > 0 ? digest(keys.sort().join(',')) : '';
}

function digest(content: string): string {
  return fnv(content, 0x811c9dc5) + fnv(content, 0x01000193);
}

/** FNV-1a over whole UTF-16 code units, so it differs from the usual one outside ASCII. The server does the same. */
function fnv(content: string, seed: number): string {
  let hash = seed;
  for (let index = 0; index < content.length; index++)
    hash = Math.imul(hash ^ content.charCodeAt(index), 0x01000193);
  return (hash >>> 0).toString(16).padStart(8, '0');
}
