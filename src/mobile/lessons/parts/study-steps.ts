/** The way through a guided document. Pages count from 1; a step's range is never inferred from the next step. */

import type { StudyStep as Step } from '../../courses/tables';

export function lastPageOf({ page, endPage }: Step): number {
  return endPage ?? page;
}

/** The steps rise, do not overlap and stay inside the document. */
export function areValidSteps(steps: readonly Step[], pages: number): boolean {
  if (steps.length === 0 || !Number.isInteger(pages)) return false;
  return steps.every((step, index) => {
    const [first, last] = [step.page, lastPageOf(step)];
    const before = steps[index - 1];
    const isWhole = Number.isInteger(first) && Number.isInteger(last);
    return isWhole && first > (before ? lastPageOf(before) : 0) && last >= first && last <= pages;
  });
}

export function stepAt(steps: readonly Step[], page: number): Step | undefined {
  return steps.find((step) => step.page <= page && page <= lastPageOf(step));
}

export function pagesOf(steps: readonly Step[]): number[] {
  return steps.flatMap((step) =>
    Array.from({ length: lastPageOf(step) - step.page + 1 }, (_, offset) => step.page + offset),
  );
}

export function pageAfter(steps: readonly Step[], page: number): number | undefined {
  return pagesOf(steps).find((other) => other > page);
}

export function pageBefore(steps: readonly Step[], page: number): number | undefined {
  return pagesOf(steps)
    .reverse()
    .find((other) => other < page);
}

/** The page itself when it is an activity's, else the next that is, else the last that was. */
export function nearestStepPage(steps: readonly Step[], page: number): number {
  return pageAfter(steps, page - 1) ?? pageBefore(steps, page) ?? page;
}

/** Writing, colouring and drawing want a pencil. */
export function isPaperPractice({ label }: Step): boolean {
  return /viết|tô màu|vẽ|luyện chữ/i.test(label);
}
