/**
 * The four tables that the materials administration works from. An answer for all programmes replaces the table, one
 * for a single programme replaces that programme's share of it.
 */
import { isRecord, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type {
  Coverage,
  CoverageProgram,
  CoverageUnits,
  CurriculumTables,
  SessionMap,
  SessionMapProgram,
  WaitQueue,
} from '../../../curriculum-tables';
import type { ProgramId } from '../../../records';
import type { AuxPart } from './store';

/** The tables with the answer in them; an empty programme id stands for all programmes. */
export function withAnswer(
  tables: CurriculumTables,
  part: AuxPart,
  data: Unread,
  programId: ProgramId,
): CurriculumTables {
  const earlier: CurriculumTables = programId ? tables : {};
  switch (part) {
    case 'sessionMap':
      return { OE_SESSION_MAP: sessionMap(earlier.OE_SESSION_MAP, data, programId) };
    case 'waitQueue':
      return { OE_WAIT_QUEUE: waitQueue(earlier.OE_WAIT_QUEUE, data, programId) };
    case 'r4Coverage':
      return { OE_R4_COVERAGE: coverage(earlier.OE_R4_COVERAGE, data) };
    case 'coverageUnits':
      return { OE_COVERAGE_UNITS: coverageUnits(earlier.OE_COVERAGE_UNITS, data, programId) };
  }
}

function sessionMap(earlier: SessionMap | undefined, data: Unread, programId: ProgramId): SessionMap {
  const programs = { ...earlier?.programs, ...tableOf<SessionMapProgram>(data.programs) };
  const pilots = Object.entries({ ...earlier?.pilots, ...tableOf<string>(data.pilots) });
  const written = programId ? JSON.stringify(programs) : '';
  return {
    rebuiltFrom: text(data.rebuiltFrom) || text(earlier?.rebuiltFrom),
    // An import whose source no programme names any more would point nowhere.
    pilots: Object.fromEntries(pilots.filter(([sourceId]) => !programId || written.includes(sourceId))),
    programs,
  };
}

function waitQueue(earlier: WaitQueue | undefined, data: Unread, programId: ProgramId): WaitQueue {
  const others = earlier?.items.filter((item) => item.p !== programId) ?? [];
  return {
    rebuiltFrom: text(data.rebuiltFrom) || text(earlier?.rebuiltFrom),
    items: [...others, ...listOf<WaitQueue['items'][number]>(data.items)],
  };
}

function coverage(earlier: Coverage | undefined, data: Unread): Coverage {
  return {
    generatedAt: text(data.generatedAt) || text(earlier?.generatedAt),
    reasons: isRecord(data.reasons) ? data.reasons : (earlier?.reasons ?? {}),
    programs: { ...earlier?.programs, ...tableOf<CoverageProgram>(data.programs) },
  };
}

function coverageUnits(
  earlier: CoverageUnits | undefined,
  data: Unread,
  programId: ProgramId,
): CoverageUnits {
  const others = earlier?.programs.filter((row) => row.programId !== programId) ?? [];
  return { programs: [...others, ...listOf<CoverageUnits['programs'][number]>(data.programs)] };
}

// The server's word is taken for what the entries are; only the form of the whole is looked at.
function isTableOf<Entry>(value: unknown): value is Readonly<Record<string, Entry>> {
  return isRecord(value);
}
function isListOf<Entry>(value: unknown): value is readonly Entry[] {
  return Array.isArray(value);
}
function tableOf<Entry>(value: unknown): Readonly<Record<string, Entry>> {
  return isTableOf<Entry>(value) ? value : {};
}
function listOf<Entry>(value: unknown): readonly Entry[] {
  return isListOf<Entry>(value) ? value : [];
}
