/** Takes the server's answers into the page-wide tables, each only when it is the answer to what was asked. */
import { fields, isRecord, list } from '../../../common/record';
import { text } from '../../../common/text';
import type { CourseProgram } from '../../../curriculum-tables';
import { withAnswer } from './aux-tables';
import { isAuxPart, isCurrent, now, type Page, placeOf, programKey, storeOf, type Ticket } from './store';

/**
 * `request` in the loaders reads only `applied`. It then asks `isCurrent` itself: an outdated
 * answer leaves the slot alone, any other rejected one turns it into an error.
 */
interface Applied {
  readonly applied: boolean;
  /** Asked for by an earlier user. */
  readonly stale?: true;
  /** The answer to another question. */
  readonly mismatch?: true;
}

const stale: Applied = { applied: false, stale: true };
const mismatch: Applied = { applied: false, mismatch: true };

function isProgram(value: unknown): value is CourseProgram {
  // Only the outer form is checked, so a null programme makes the slot "empty", while an object
  // with unexpected fields still passes.
  return isRecord(value);
}

export function applyLearner(page: Page, ticket: Ticket, answer: unknown): Applied {
  if (ticket.kind !== 'learner' || !isCurrent(page, ticket)) return stale;
  const { scope, classId, programId, program } = fields(answer);
  const key = text(ticket.classId);
  if (scope !== 'learner' || text(classId) !== key) return mismatch;
  // Replaces the whole slot, which also drops the shared promise and ends "loading"; `request`
  // reads the new status right afterwards.
  storeOf(page).classes[key] = {
    status: isProgram(program) ? 'ok' : 'empty',
    programId: programKey(programId),
    program: isProgram(program) ? copyOf(program) : null,
    fetchedAt: now(page),
    closedHw: list(fields(program).sessions).some((session) => fields(session).hwReleased === false),
    lessonKey: text(ticket.lessonKey),
    error: '',
  };
  publishLearners(page);
  return { applied: true };
}

function copyOf(program: CourseProgram): CourseProgram {
  try {
    // The round trip detaches the stored programme from the answer and drops undefined values. It
    // throws on a cycle, and then the answer's own object is kept.
    return JSON.parse(JSON.stringify(program));
  } catch {
    return program;
  }
}

/** Every class with a programme, also while it is asked for again. */
export function publishLearners(page: Page): void {
  const classes = Object.entries(storeOf(page).classes);
  // Rebuilt from the slots instead of patched, so a class whose slot was deleted or lost its
  // programme to an error disappears here too. Call it after each such change.
  page.OE_LEARNER_BY_CLASS = Object.fromEntries(
    classes.flatMap(([classId, { program }]) => (program ? [[classId, program]] : [])),
  );
}

/** The user's classes are others now: what belongs to the rest goes, and so does every refusal, also one on its way. */
export function keepClasses(page: Page, classIds: readonly string[]): void {
  const store = storeOf(page);
  // Outdates every ticket already given out, so answers under way are dropped on arrival.
  store.epoch += 1;
  for (const slots of [store.classes, store.programs, store.aux])
    for (const [key, { status }] of Object.entries(slots)) {
      const isLost = slots === store.classes && !classIds.includes(key);
      // Loading slots must go along with the new epoch: their requests will no longer write to
      // them, and they would stay "loading" for good. With A and B loaded and only A kept, B goes,
      // while loaded programmes and auxiliary tables stay.
      if (isLost || status === 'loading' || status === 'error') delete slots[key];
    }
  publishLearners(page);
}

export function applyStaff(page: Page, ticket: Ticket, answer: unknown): Applied {
  if (ticket.kind !== 'staff' || !isCurrent(page, ticket)) return stale;
  const { scope, programId, program, sourceWorkbook } = fields(answer);
  const key = programKey(programId);
  // Both sides are trimmed and put in capitals, so " ab1 " answers a question about "AB1".
  if (scope !== 'staff' || key !== programKey(ticket.programId)) return mismatch;
  if (isProgram(program)) {
    const catalog = page.OE_SESSIONS_CATALOG;
    page.OE_SESSIONS_CATALOG = {
      ...catalog,
      programs: { ...catalog?.programs, [key]: program },
      ...(sourceWorkbook ? { sourceWorkbook: text(sourceWorkbook) } : {}),
    };
  }
  storeOf(page).programs[key] = { status: isProgram(program) ? 'ok' : 'empty', error: '' };
  return { applied: true };
}

export function applyAux(page: Page, ticket: Ticket, answer: unknown): Applied {
  if (ticket.kind !== 'aux' || !isCurrent(page, ticket)) return stale;
  const { ok, part, programId, data } = fields(answer);
  const wanted = programKey(ticket.programId);
  if (!isRecord(answer) || ok === false || !isAuxPart(part) || part !== ticket.part) return mismatch;
  // Without a programme in the question there is nothing to compare, and the answer stands for all
  // programmes.
  if (wanted && programKey(programId) !== wanted) return mismatch;
  Object.assign(page, withAnswer(page, part, fields(data), wanted));
  // Gives the same key that `load` marked as loading, such as "sessionMap|*" for all programmes,
  // so that very slot is settled.
  const { slots, key } = placeOf(page, { part, programId: wanted });
  slots[key] = { status: 'ok', error: '' };
  return { applied: true };
}
