/**
 * The curriculum is handed out by role, so what one user has loaded must be gone before the next one looks: the store
 * and its six tables belong to one actor, and an answer that was asked for by another is dropped.
 */
import type { Loose } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { CourseProgram, CurriculumTables } from '../../../curriculum-tables';
import { type AuxPart, auxParts } from '../../../curriculum-tables';
import type { ProgramId, User } from '../../../records';

export type Actor = Loose<Pick<User, 'uid' | 'role' | 'selectedStudentUid'>> | null | undefined;

export type { AuxPart };

export function isAuxPart(part: unknown): part is AuxPart {
  return auxParts.some((known) => known === part);
}

export interface LoadResult {
  /** A page that shows the curriculum has something new to draw. */
  readonly changed: boolean;
  readonly status: 'ok' | 'empty' | 'error' | '';
  readonly error?: string;
  readonly stale?: true;
  readonly refused?: true;
}

/** What is known of one class, programme or auxiliary table. */
export interface Slot {
  readonly status: 'loading' | 'ok' | 'empty' | 'error';
  readonly error: string;
  /** While it loads: the one request that all callers share. */
  readonly promise?: Promise<LoadResult>;
  /** The rest stands only on classes. */
  readonly program?: CourseProgram | null;
  readonly programId?: ProgramId;
  readonly fetchedAt?: number;
  /** Some homework is not released yet, so the answer ages. */
  readonly closedHw?: boolean;
  readonly lessonKey?: string;
}

type Slots = Record<string, Slot>;

interface Store {
  epoch: number;
  actor: string;
  classes: Slots;
  programs: Slots;
  aux: Slots;
}

/** The window, as far as the cache uses it. */
export interface Page extends CurriculumTables {
  readonly OE_CATALOG_PUBLIC?: { readonly programs: Readonly<Record<ProgramId, { readonly goal: string }>> };
  __oeCatalog?: Store;
  /** A clock set by hand, in milliseconds. */
  __oeCatalogNow?: unknown;
  __oeCatalogBound?: boolean;
  readonly addEventListener?: (type: string, listener: (event: Event) => void) => void;
}

const privateTables = [
  'OE_SESSIONS_CATALOG',
  'OE_LEARNER_BY_CLASS',
  'OE_SESSION_MAP',
  'OE_WAIT_QUEUE',
  'OE_R4_COVERAGE',
  'OE_COVERAGE_UNITS',
] as const;

export const PRIVATE_KEYS: string[] = [...privateTables];

export function clearPrivate(page: Page): void {
  for (const table of privateTables) delete page[table];
}

export function storeOf(page: Page): Store {
  page.__oeCatalog ??= { epoch: 0, actor: '', classes: {}, programs: {}, aux: {} };
  return page.__oeCatalog;
}

export function now(page: Page): number {
  return typeof page.__oeCatalogNow === 'number' ? page.__oeCatalogNow : Date.now();
}

export function programKey(programId: unknown): ProgramId {
  return trimmed(programId).toUpperCase();
}

/** A parent who looks at another child is another actor. */
export function actorKey(user: Actor): string {
  if (!user?.uid) return '';
  return [user.uid, text(user.role), user.role === 'ph' ? text(user.selectedStudentUid) : ''].join('|');
}

export function syncActor(page: Page, user: Actor): boolean {
  const store = storeOf(page);
  const actor = actorKey(user);
  if (actor === store.actor) return false;
  Object.assign(store, { epoch: store.epoch + 1, actor, classes: {}, programs: {}, aux: {} });
  clearPrivate(page);
  return true;
}

export interface Wanted {
  readonly kind?: 'learner' | 'staff' | 'aux';
  readonly classId?: string;
  readonly lessonKey?: string;
  readonly part?: string;
  readonly programId?: ProgramId;
}

/** Taken when a request starts; its answer counts only while the same actor is there. */
export interface Ticket extends Wanted {
  readonly epoch: number;
  readonly actor: string;
}

export function ticket(page: Page, wanted?: Wanted): Ticket {
  const { epoch, actor } = storeOf(page);
  return { ...wanted, epoch, actor };
}

export function isCurrent(page: Page, { epoch, actor }: Ticket): boolean {
  const store = storeOf(page);
  return store.epoch === epoch && store.actor === actor;
}

/** Where the answer to a request is kept. */
export function placeOf(page: Page, wanted: Wanted): { readonly slots: Slots; readonly key: string } {
  const { classes, programs, aux } = storeOf(page);
  const { classId, part, programId } = wanted;
  if (classId) return { slots: classes, key: text(classId) };
  if (part) return { slots: aux, key: `${part}|${programKey(programId) || '*'}` };
  return { slots: programs, key: programKey(programId) };
}

export function status(page: Page, wanted?: Wanted | null): Slot | { readonly status: 'ready' | '' } {
  const { classId, part, programId } = wanted ?? {};
  if (!classId && !part && !programId) return { status: storeOf(page).actor ? 'ready' : '' };
  const { slots, key } = placeOf(page, { classId, part, programId });
  return slots[key] ?? { status: '' };
}

/** Forgets the failures, so that the next page update asks again. */
export function reopen(page: Page): void {
  const { classes, programs, aux } = storeOf(page);
  for (const slots of [classes, programs, aux])
    for (const [key, slot] of Object.entries(slots)) if (slot.status === 'error') delete slots[key];
}
