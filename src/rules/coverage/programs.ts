/** How far the store covers what the catalogue names, programme by programme and session by session. */
import type { Rows } from '../../common/record';
import { text, trimmed } from '../../common/text';
import { type CoverageProgram, curriculumTable } from '../../curriculum-tables';
import type { ProgramId } from '../../records';
import { isFileReason } from './reasons';
import { hasFile, inSession, liveRecords, type MaterialRecord, sessionsOf } from './records';

/** Null means that the programme's coverage is not loaded. */
export function programOf(programId: ProgramId | null | undefined): CoverageProgram | null {
  return curriculumTable('OE_R4_COVERAGE')?.programs?.[text(programId)] ?? null;
}

/** A supplementary row has no number, and a range has none here either: a record can't be linked to it. */
export function plainNumber(no: unknown): number | null {
  const written = trimmed(no);
  return /^\d+$/.test(written) ? Number(written) : null;
}

/** Null means that the coverage is not loaded: a caller that must change sessions then refuses. */
export function catalogSessionsOf(
  programId: ProgramId | null | undefined,
  sourceId: unknown,
): number[] | null {
  if (!sourceId) return [];
  const program = programOf(programId);
  if (!program) return null;
  const numbers = program.s
    .filter((session) => session.it.some(([source]) => source === sourceId))
    .flatMap((session) => plainNumber(session.no) ?? []);
  return [...new Set(numbers)].sort((a, b) => a - b);
}

interface ProgramSummary {
  readonly rows: number | null;
  readonly withIndex: number | null;
  readonly withFileSource: number | null;
  readonly withFileOnDisk: number | null;
  readonly declared: number | null;
  readonly webSessions: number | null;
  readonly publishedSessions: number | null;
  readonly webTotal: number | null;
  readonly publishedTotal: number | null;
}

/** Null counts are not known: of the catalogue before it is loaded, of the store before its rows are. */
export function programSummary(
  programId: ProgramId | null | undefined,
  rows: Rows<MaterialRecord>,
): ProgramSummary {
  const program = programOf(programId);
  const live = rows ? liveRecords(rows) : null;
  const published = live?.filter((record) => record.status === 'published');
  return {
    rows: program?.col.rows ?? null,
    withIndex: program?.col.withIndex ?? null,
    withFileSource: program?.col.withFileSource ?? null,
    withFileOnDisk: program?.col.withFileOnDisk ?? null,
    declared: program?.declared ?? null,
    webSessions: live ? distinctSessions(live) : null,
    publishedSessions: published ? distinctSessions(published) : null,
    webTotal: live?.length ?? null,
    publishedTotal: published?.length ?? null,
  };
}

function distinctSessions(records: readonly MaterialRecord[]): number {
  return new Set(records.flatMap(sessionsOf)).size;
}

export interface CoverageRow {
  readonly id: string;
  readonly no: string | number;
  /** Null on a supplementary row. */
  readonly num: number | null;
  readonly unit: string;
  readonly sources: number;
  readonly files: number;
  readonly onDisk: number;
  readonly ready: number;
  readonly reasons: Readonly<Record<string, number>>;
  readonly web: number;
  readonly published: number;
  /** Records that wait for their file or link. */
  readonly pending: number;
}

export function sessionRows(
  programId: ProgramId | null | undefined,
  rows: Rows<MaterialRecord>,
): CoverageRow[] {
  const live = liveRecords(rows);
  return (programOf(programId)?.s ?? []).map((session) => {
    const num = plainNumber(session.no);
    const sources = new Set<unknown>(session.it.map(([sourceId]) => sourceId).filter(Boolean));
    const shown =
      num === null ? [] : live.filter((record) => inSession(record, num, sources.has(record.sourceId)));
    const files = session.it.filter(([, reason]) => isFileReason(reason));
    const reasons: Record<string, number> = {};
    for (const [, reason] of session.it) reasons[reason] = (reasons[reason] ?? 0) + 1;
    return {
      id: session.id,
      no: session.no,
      num,
      unit: session.unit,
      sources: session.it.length,
      files: files.length,
      onDisk: files.filter(([, , , , bytes]) => bytes >= 0).length,
      ready: reasons.ok ?? 0,
      reasons,
      web: shown.length,
      published: shown.filter((record) => record.status === 'published').length,
      pending: shown.filter((record) => !hasFile(record)).length,
    };
  });
}
