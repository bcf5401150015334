/** A learner in two classes at one hour, or a room that may be another's: refused once, allowed when confirmed. */
import { overlaps } from '../../../../src/common/clock';
import type { Loose } from '../../../../src/common/record';
import { text } from '../../../../src/common/text';
import type { ClashCheck, ClashWarning, LearnerKey, SessionClashes } from '../../../../src/provider/contract';
import type { Enrollment, Session } from '../../../../src/records';
import { clashes, clashKey, groupKey, live, slot } from '../../../../src/rules/enrolment/clashes';
import { placeLabel, roomRelation } from '../../../../src/rules/places';
import { refused } from '../ground/callable';
import type { Work } from '../ground/work';

const SHOWN_CLASHES = 20;

export function learnerKey({ uid, personId }: Loose<Enrollment>): LearnerKey {
  return uid ? text(uid) : `person:${text(personId)}`;
}

export function learnerName(work: Work, { uid, personId }: Loose<Enrollment>): string {
  return work.nameOf(uid) || text(work.row('people', personId)?.name) || 'Học viên';
}

/** `key` is empty when there is nothing to confirm. */
type Keyed<Check> = Check & { readonly key: string };

/** All coming sessions of the class against those of the learner's other classes. All are in memory, so the check is always complete. */
export function enrolmentClashes(work: Work, learner: LearnerKey, classId: string): Keyed<ClashCheck> {
  const seats = work.rows('enrollments', (row) => row.status === 'active' && learnerKey(row) === learner);
  const own = new Set<unknown>([classId, ...seats.map((row) => row.classId)]);
  const coming = work.rows('sessions', (row) => own.has(row.classId) && text(row.date) >= work.today);
  const target = coming.filter((row) => row.classId === classId && live(row));
  const found = clashes(target, coming);
  const last = text(
    target
      .map(({ date }) => date)
      .sort()
      .at(-1),
  );
  return {
    key: clashKey(learner, found),
    conflicts: found.slice(0, SHOWN_CLASHES),
    total: found.length,
    range: { from: work.today, to: last, allFuture: true },
    scanned: target.length,
    complete: true,
    checkedTo: last,
    through: '',
  };
}

/** Tells of two places whether they are one room, also by the names that a room had before the catalogue. */
export function roomsCompared(work: Work) {
  const aliases = new Map(work.rows('rooms').map(({ id, legacyKeys = [] }) => [id, legacyKeys]));
  const declaring = (key: string) => [...aliases.values()].filter((keys) => keys.includes(key)).length;
  return (a: Loose<Session>, b: Loose<Session>) => roomRelation(a, b, (id) => aliases.get(id), declaring);
}

/** The session's own id is left out, so that the key of a preview is that of the write. */
export function sessionClashes(work: Work, { id, ...session }: Loose<Session>): Keyed<SessionClashes> {
  const atOnce = work
    .rows('sessions', (row) => row.date === session.date && row.classId !== session.classId)
    .filter((row) => live(row) && overlaps(row, session));
  const concerned = new Set([session, ...atOnce].map(({ classId }) => classId));
  const seats = work.rows('enrollments', (row) => row.status === 'active' && concerned.has(row.classId));
  const rows = seats
    .filter(({ classId }) => classId === session.classId)
    .map((seat) => {
      const personKey = learnerKey(seat);
      const own = seats.filter((row) => learnerKey(row) === personKey).map(({ classId }) => classId);
      const busy = atOnce.filter(({ classId }) => own.includes(classId));
      return { name: learnerName(work, seat), personKey, conflicts: clashes([session], busy) };
    })
    .filter(({ conflicts }) => conflicts.length > 0);
  const relation = roomsCompared(work);
  const roomReview = atOnce
    .filter((other) => relation(session, other) === 'review')
    .map((other) => `lớp ${other.classId} ${other.date} ${slot(other)} đang ở ${placeLabel(other)}`)
    .sort();
  const keys = rows.map(({ personKey, conflicts }) => clashKey(personKey, conflicts));
  const key = groupKey([...keys, clashKey('room', [], roomReview.join(';'))].map((key) => ({ key })));
  return { key, rows, roomReview };
}

/** Lets the write go on when there is nothing to confirm, or exactly this was confirmed. */
export function confirm(warning: Keyed<ClashWarning>, ackClash: unknown, what: string): void {
  if (!warning.key || warning.key === ackClash) return;
  throw refused(`${what} — xem và xác nhận để tiếp tục.`, { ...warning, ack: warning.key });
}
