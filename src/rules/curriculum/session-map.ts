import { text } from '../../common/text';
import {
  curriculumTable,
  type SessionMapItem,
  type SessionMapProgram,
  type SessionMapRow,
} from '../../curriculum-tables';
import type { Material, ProgramId } from '../../records';

export function mapFor(programId: ProgramId | null | undefined): SessionMapProgram | null {
  return curriculumTable('OE_SESSION_MAP')?.programs?.[text(programId)] ?? null;
}

export function sessionMapRow(
  programId: ProgramId | null | undefined,
  sessionId: string | null | undefined,
): SessionMapRow | null {
  return mapFor(programId)?.sessions?.[text(sessionId)] ?? null;
}

/** What the session still waits for: entries whose file nobody has put into the store. */
export function staffWaitForSession(
  programId: ProgramId | null | undefined,
  sessionId: string | null | undefined,
): SessionMapItem[] {
  const items = sessionMapRow(programId, sessionId)?.items ?? [];
  return items.filter(({ match }) => /^(wait_|(index_only|local_unimported)$)/.test(text(match)));
}

export function programWaitSample(programId: ProgramId | null | undefined): readonly unknown[] {
  return mapFor(programId)?.waitProgramSample ?? [];
}

export function programMapStats(
  programId: ProgramId | null | undefined,
): Readonly<Record<string, number>> | null {
  return mapFor(programId)?.stats ?? null;
}

/** The material record of a library source: the one that was imported for it, else the id that an import would give. */
export function materialIdOf(sourceId: unknown): Material['id'] {
  const source = text(sourceId);
  const imported = curriculumTable('OE_SESSION_MAP')?.pilots?.[source];
  return imported || `src_${source.replace(/[^A-Za-z0-9_-]/g, '_')}`.slice(0, 80);
}
