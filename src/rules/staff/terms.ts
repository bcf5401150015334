import { isNumber } from '../../common/number';
import { filled, isRecord, list, type Rows } from '../../common/record';
import { text } from '../../common/text';
import { stampMs } from '../../common/time-stamp';
import type { StaffClass } from './answers';

/** A teacher's time on a class, from `fromMs` until just before `untilMs`; null is open on that side. */
export interface Term {
  readonly fromMs: number | null;
  readonly untilMs: number | null;
  readonly role: 'main' | 'co';
}

/** By uid. The order of the keys is the order of the teachers. */
export type Terms = Readonly<Record<string, Term>>;

/** Older classes have no terms: there every listed teacher is on the class without limits, the first as main. */
export function classTerms(cls: StaffClass | null | undefined): Record<string, Term> {
  const terms: Record<string, Term> = {};
  if (isRecord(cls?.staffTerms)) {
    for (const [uid, term] of Object.entries(cls.staffTerms)) {
      if (!isRecord(term)) continue;
      const role = term.role === 'main' ? 'main' : 'co';
      terms[uid] = { fromMs: stampMs(term.from), untilMs: stampMs(term.until), role };
    }
    return terms;
  }
  for (const [index, uid] of list(cls?.staffUids).entries()) {
    terms[text(uid)] ??= { fromMs: null, untilMs: null, role: index === 0 ? 'main' : 'co' };
  }
  return terms;
}

export function termActiveAt(term: Term | null | undefined, t: number): boolean {
  if (!term) return false;
  return (term.fromMs === null || t >= term.fromMs) && termLiveOrFuture(term, t);
}

export function termLiveOrFuture(term: Term | null | undefined, t: number): term is Term {
  return !!term && (term.untilMs === null || term.untilMs > t);
}

export function activeUids(cls: StaffClass | null | undefined, t: number): readonly string[] {
  return Object.entries(classTerms(cls)).flatMap(([uid, term]) => (termActiveAt(term, t) ? [uid] : []));
}

/** When the teacher's rights on some class next begin or end. */
export function nextChangeMs(classes: Rows<StaffClass>, uid: unknown, t: number): number | null {
  const changes = filled(classes).flatMap((cls) => {
    const term = termOf(classTerms(cls), text(uid));
    return [term?.fromMs, term?.untilMs].filter(isNumber).filter((ms) => ms > t);
  });
  return changes.length ? Math.min(...changes) : null;
}

export function termOf(terms: Terms, uid: string): Term | undefined {
  return Object.hasOwn(terms, uid) ? terms[uid] : undefined;
}

/** The class's list of current and coming teachers: the old order, main teachers first. */
export function staffUidsOf(terms: Terms, order: unknown, t: number): readonly string[] {
  const uids = new Set([...list(order).map(text), ...Object.keys(terms)]);
  const staying = [...uids].filter((uid) => termLiveOrFuture(termOf(terms, uid), t));
  const isMain = (uid: string) => terms[uid]?.role === 'main';
  return [...staying.filter(isMain), ...staying.filter((uid) => !isMain(uid))];
}

/** The receiver's term after taking over a span. A teacher has one term a class, so it can't span a gap. */
export function mergeReceiver(
  recv: Term | null | undefined,
  start: number | null,
  end: number | null,
  role: unknown,
): { readonly term: Term; readonly gap?: undefined } | { readonly gap: true; readonly term?: undefined } {
  const fresh: Term = { fromMs: start, untilMs: end, role: role === 'main' ? 'main' : 'co' };
  if (!recv || (recv.untilMs !== null && start !== null && recv.untilMs < start)) return { term: fresh };
  if (recv.fromMs !== null && end !== null && recv.fromMs > end) return { gap: true };
  return {
    term: {
      fromMs: recv.fromMs === null || start === null ? null : Math.min(recv.fromMs, start),
      untilMs: recv.untilMs === null || end === null ? null : Math.max(recv.untilMs, end),
      role: recv.role === 'main' ? 'main' : fresh.role,
    },
  };
}
