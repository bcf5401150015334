import { programOfLevel } from '../../../common/centre/levels';
import { finite } from '../../../common/number';
import { fields, filled, type Loose, list, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import { curriculumTable } from '../../../curriculum-tables';
import type { ClassRecord, ProgramId } from '../../../records';

/** A source file that the curriculum names and that has not become a material yet. */
export interface WaitItem {
  readonly programId: ProgramId;
  readonly sourceId: string;
  readonly reason: string;
  readonly name: string;
  readonly href: string;
  readonly bytes: number;
}

/** The programmes that a user may see; null admits every programme. */
type AllowedPrograms = readonly ProgramId[] | null | undefined;

export function allowedProgramIds(
  role: unknown,
  classes?: Rows<Loose<ClassRecord & { readonly level: string }>>,
): ProgramId[] | null {
  if (role === 'admin') return null;
  if (role !== 'gv') return [];
  const ids = filled(classes).map(({ programId, level }) => text(programId) || programOfLevel(level));
  return [...new Set(ids)].filter(Boolean);
}

interface WaitFilter {
  readonly programId?: ProgramId | null;
  readonly reason?: string | null;
  readonly allowedProgramIds?: AllowedPrograms;
}

/** Each source once per programme. Of a source listed twice, the first entry that passes the filter shows. */
export function itemsFor(filter?: WaitFilter | null): WaitItem[] {
  const { programId, reason, allowedProgramIds: allowed } = filter ?? {};
  const items = new Map<string, WaitItem>();
  for (const entry of list(curriculumTable('OE_WAIT_QUEUE')?.items)) {
    const item = readItem(entry);
    const key = JSON.stringify([item.programId, item.sourceId]);
    if (!item.programId || !item.sourceId || items.has(key)) continue;
    if (programId && item.programId !== programId) continue;
    if (allowed && !allowed.includes(item.programId)) continue;
    if (reason && item.reason !== reason) continue;
    items.set(key, item);
  }
  return [...items.values()];
}

/** Entries name their fields by a letter (`p`) or in full (`programId`); where both are filled, the letter wins. */
function readItem(entry: unknown): WaitItem {
  const { p, programId, s, sourceId, r, reason, n, name, h, href, b, bytes } = fields(entry);
  return {
    programId: text(p) || text(programId),
    sourceId: text(s) || text(sourceId),
    reason: text(r) || text(reason) || 'wait_other',
    name: text(n) || text(name),
    href: text(h) || text(href),
    bytes: finite(b) || finite(bytes) || 0,
  };
}

export function countFor(programId: ProgramId, allowed?: AllowedPrograms): number {
  return itemsFor({ programId, allowedProgramIds: allowed }).length;
}

export function globalUniqueCount(allowed?: AllowedPrograms): number {
  return new Set(itemsFor({ allowedProgramIds: allowed }).map(({ sourceId }) => sourceId)).size;
}

/** The sum counts a source once for each programme that waits for it. */
export function sumProgramCounts(allowed?: AllowedPrograms): {
  byProgram: Record<ProgramId, number>;
  sum: number;
} {
  const items = itemsFor({ allowedProgramIds: allowed });
  const byProgram: Record<ProgramId, number> = {};
  for (const { programId } of items) byProgram[programId] = (byProgram[programId] ?? 0) + 1;
  return { byProgram, sum: items.length };
}

interface WaitPage<Item> {
  readonly rows: readonly Item[];
  readonly shown: number;
  readonly total: number;
  readonly hasMore: boolean;
  readonly remain: number;
}

export function pageOf<Item>(
  items: readonly Item[] | null | undefined,
  shown?: number | null,
  step = 12,
): WaitPage<Item> {
  const all = items ?? [];
  const wanted = shown ?? 12;
  const count = Math.min(wanted < 1 ? step : wanted, all.length);
  const remain = all.length - count;
  return { rows: all.slice(0, count), shown: count, total: all.length, hasMore: remain > 0, remain };
}
