/** The curriculum of the signed-in user, loaded when a page first shows it and gone when the user changes. */
import { fields, isRecord } from '../../common/record';
import { text } from '../../common/text';
import type { CourseProgram } from '../../curriculum-tables';
import { type Page, programKey, syncActor } from './curriculum-cache/store';

export { applyAux, applyLearner, applyStaff, keepClasses } from './curriculum-cache/answers';
export { auxAllowed, CLOSED_TTL_MS, ensureAux, ensureLearner, ensureStaff } from './curriculum-cache/loaders';
export {
  actorKey,
  clearPrivate,
  PRIVATE_KEYS,
  reopen,
  status,
  syncActor,
  ticket,
} from './curriculum-cache/store';

export function programFor(page: Page, classId: string | null | undefined): CourseProgram | null {
  return page.OE_LEARNER_BY_CLASS?.[text(classId)] ?? null;
}

/** Anyone may read what a programme leads to, signed in or not. */
export function publicGoal(page: Page, programId: unknown): string {
  return text(page.OE_CATALOG_PUBLIC?.programs[programKey(programId)]?.goal);
}

export function bind(page: Page): void {
  if (page.__oeCatalogBound || !page.addEventListener) return;
  page.__oeCatalogBound = true;
  page.addEventListener('oe-auth', (event) => {
    const { status, user } = fields(Reflect.get(event, 'detail'));
    syncActor(page, status === 'signed' && isRecord(user) ? user : null);
  });
}

bind(typeof window === 'undefined' ? globalThis : window);
