import { finite } from '../../common/number';
import { filled, type Loose, list, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { Session } from '../../records';

type Given = Loose<Session> | null | undefined;

export function isMakeup(session: Given): boolean {
  return typeof session?.makeupOf === 'string' && session.makeupOf !== '';
}

/** The make-up of a cancelled session, unless it was cancelled in turn. */
export function liveMakeupOf<T extends Loose<Session>>(cancelled: Given, sessions: Rows<T>): T | null {
  if (!cancelled?.makeupBy) return null;
  const makeup = filled(sessions).find(({ id }) => id === cancelled.makeupBy);
  return makeup && makeup.status !== 'cancelled' ? makeup : null;
}

/** Keeps the records of a make-up apart from those of the regular session with the same content. */
export function makeupSuffix(session: Given): string {
  return isMakeup(session) && session?.id ? `_m${session.id}` : '';
}

export function logIdFor(classId: unknown, no: unknown, session?: Given): string {
  return `${text(classId)}_${Number(no)}${makeupSuffix(session)}`;
}

export function attIdFor(classId: unknown, no: unknown, uid: unknown, session?: Given): string {
  return `${logIdFor(classId, no, session)}_${text(uid)}`;
}

interface ContentNo {
  readonly no: number | null;
  readonly ambiguous: boolean;
  readonly known: boolean;
  readonly nos?: readonly number[];
}

/** The content number of a cancelled session, read from its attendance and logs; none where they disagree. */
export function contentNoFromRecords(nos: unknown): ContentNo {
  const found = new Set(list(nos).flatMap((value) => finite(value) ?? []));
  const distinct = [...found].filter((no) => no >= 1);
  const [no = null] = distinct;
  if (distinct.length === 1) return { no, ambiguous: false, known: true };
  return { no: null, ambiguous: distinct.length > 1, known: false, nos: distinct };
}

/** What a make-up or a cancelled session is called; empty for any other, which shows its status. */
export function l11Label(session: Given): string {
  const cancelled = session?.status === 'cancelled';
  if (isMakeup(session)) {
    if (cancelled) return 'Buổi bù đã hủy';
    const no = finite(session?.contentSessionNo);
    return no ? `Học bù · nội dung buổi ${no}` : 'Học bù';
  }
  if (!cancelled) return '';
  return session.makeupBy ? 'Nghỉ · đã có buổi bù' : 'Nghỉ · chưa bù';
}
