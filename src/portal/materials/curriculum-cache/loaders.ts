/**
 * Pages ask for what they show at every update; each thing is fetched once. A failure stays until somebody presses
 * "Tải lại", so that a broken connection is not asked at every keystroke.
 */
import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { ProgramId } from '../../../records';
import { hasLine } from '../../kit/outdated';
import { applyAux, applyLearner, applyStaff, publishLearners } from './answers';
import {
  type Actor,
  isAuxPart,
  isCurrent,
  type LoadResult,
  now,
  type Page,
  placeOf,
  programKey,
  type Slot,
  storeOf,
  syncActor,
  ticket,
  type Wanted,
} from './store';

/** Runs a named read operation of the server. */
type Call = (name: string, payload: Readonly<Record<string, string>>) => unknown;

interface Options {
  readonly call: Call;
  readonly user: Actor;
}

/** Homework may be released at any time: a class that waits for some is asked again after this time. */
export const CLOSED_TTL_MS = 60_000;

const failed = (error: string, changed = false): LoadResult => ({ changed, status: 'error', error });

export function ensureLearner(
  page: Page,
  options: Options & { readonly classId?: string; readonly lessonKey?: string },
): Promise<LoadResult> {
  syncActor(page, options.user);
  const classId = text(options.classId);
  const lessonKey = text(options.lessonKey);
  if (!classId) return Promise.resolve(failed('Chưa có lớp.'));
  const slot = storeOf(page).classes[classId];
  const known = isOutdated(page, slot, lessonKey) ? null : answerOf(slot);
  if (known) return known;
  const promise = load(page, options.call, { kind: 'learner', classId, lessonKey });
  // The learner keeps reading the earlier programme meanwhile.
  if (slot?.program) publishLearners(page);
  return promise;
}

/** Whoever moves to another lesson looks at its homework now. */
function isOutdated(page: Page, slot: Slot | undefined, lessonKey: string): boolean {
  if (slot?.status !== 'ok' || !slot.closedHw || !hasLine()) return false;
  const isFresh = slot.fetchedAt !== undefined && now(page) - slot.fetchedAt < CLOSED_TTL_MS;
  return !isFresh || (lessonKey !== '' && lessonKey !== slot.lessonKey);
}

export function ensureStaff(
  page: Page,
  options: Options & { readonly programId?: ProgramId },
): Promise<LoadResult> {
  syncActor(page, options.user);
  const programId = programKey(options.programId);
  if (!programId) return Promise.resolve(failed('Chưa có khóa.'));
  const known = answerOf(storeOf(page).programs[programId]);
  return known ?? load(page, options.call, { kind: 'staff', programId });
}

export function auxAllowed(role: unknown, part: unknown): boolean {
  return isAuxPart(part) && (role === 'admin' || (role === 'gv' && part === 'sessionMap'));
}

export function ensureAux(
  page: Page,
  options: Options & { readonly part?: string; readonly programId?: ProgramId },
): Promise<LoadResult> {
  syncActor(page, options.user);
  const part = text(options.part);
  const role = options.user?.role;
  const programId = programKey(options.programId);
  if (!auxAllowed(role, part)) return Promise.resolve({ changed: false, refused: true, status: '' });
  if (role === 'gv' && !programId) return Promise.resolve(failed('Chọn lớp để tải giáo trình.', true));
  const wanted: Question = { kind: 'aux', part, ...(programId ? { programId } : {}) };
  const { slots, key } = placeOf(page, wanted);
  return answerOf(slots[key]) ?? load(page, options.call, wanted);
}

/** What the slot answers without a request, null when there is nothing yet. */
function answerOf(slot: Slot | undefined): Promise<LoadResult> | null {
  if (!slot) return null;
  if (slot.status === 'loading') return slot.promise ?? null;
  if (slot.status === 'error') return Promise.resolve(failed(slot.error));
  return Promise.resolve({ changed: false, status: slot.status });
}

type Question = Wanted & { readonly kind: 'learner' | 'staff' | 'aux' };

const operations = {
  learner: { name: 'learnerCatalog', apply: applyLearner },
  staff: { name: 'staffCatalog', apply: applyStaff },
  aux: { name: 'staffCatalogAux', apply: applyAux },
};

/** Keeps the pending load in its slot, so that everybody who asks meanwhile shares it. */
function load(page: Page, call: Call, question: Question): Promise<LoadResult> {
  const { slots, key } = placeOf(page, question);
  const { lessonKey } = question;
  const promise = request(page, call, question);
  slots[key] = { ...slots[key], ...(lessonKey ? { lessonKey } : {}), status: 'loading', error: '', promise };
  return promise;
}

async function request(page: Page, call: Call, question: Question): Promise<LoadResult> {
  const asked = ticket(page, question);
  const { slots, key } = placeOf(page, question);
  const { kind, lessonKey: _, ...payload } = question;
  let error = 'Phản hồi giáo trình không đúng phạm vi. Bấm Tải lại.';
  try {
    // The slot is stored before the caller's function runs.
    await null;
    const { applied } = operations[kind].apply(page, asked, await call(operations[kind].name, payload));
    const status = slots[key]?.status;
    if (applied && status && status !== 'loading') return { changed: true, status };
  } catch (failure) {
    error = failureText(failure);
  }
  if (!isCurrent(page, asked)) return { changed: false, stale: true, status: '' };
  slots[key] = { status: 'error', error };
  if (kind === 'learner') publishLearners(page);
  return failed(error, true);
}

const failureTexts = new Map([
  ['permission-denied', 'Tài khoản không có quyền xem giáo trình này.'],
  ['unauthenticated', 'Phiên đã hết. Đăng nhập lại.'],
  ['invalid-argument', 'Khóa hoặc lớp không hợp lệ. Tải lại.'],
  ['unavailable', 'Không tải được giáo trình. Bấm Tải lại.'],
]);

function failureText(error: unknown): string {
  const { code, message } = fields(error);
  const known = failureTexts.get(text(code).replace(/^functions\//, ''));
  return known ?? (text(message) || 'Không tải được giáo trình. Bấm Tải lại.');
}
