import type { ClassSummary } from '../../provider/contract';
import { type Html, html } from '../ui/html';

interface ClassProgress {
  readonly done: number;
  readonly total: number;
  /** Whole. */
  readonly percent: number;
}

/** Null where the records can't both be right: more sessions done than the course has. */
export function classProgress(
  summary: Pick<ClassSummary, 'done' | 'total'> | null | undefined,
): ClassProgress | null {
  const { done = null, total = null } = summary ?? {};
  if (done === null || total === null || !(total > 0) || !(done >= 0) || done > total) return null;
  return { done, total, percent: Math.round((done / total) * 100) };
}

export function progressBar({ done, total }: ClassProgress, label: string): Html {
  return html`<progress max="${total}" value="${done}" aria-label="${label}"></progress>`;
}
