/** The four tables of the materials office: the curriculum's sources, held against the store as it is now. */

import { levelOfProgram } from '../../../src/common/centre/levels';
import type { Unread } from '../../../src/common/record';
import type { AuxPart, CoverageProgram } from '../../../src/curriculum-tables';
import { hasFile, REASON_SHORT } from '../../../src/rules/coverage';
import { isFileReason, type Reason } from '../../../src/rules/coverage/reasons';
import programs from '../../../src/rules/curriculum/programs';
import type { Curriculum, Source } from './ground/library';
import type { Work } from './ground/work';

/**
 * A list of pairs instead of a map: `waitQueue` emits its items in this order.
 */
type Curricula = readonly (readonly [programId: string, Curriculum])[];

/** A source whose reason is not listed here is ready, and only waits for somebody to import it. */
const waitReasons: Partial<Record<Reason, string>> = {
  noManifest: 'wait_missing',
  missing: 'wait_missing',
  oversize: 'wait_oversize',
  kind: 'wait_kind',
  webapp: 'wait_webapp',
  brand: 'wait_other',
};

export const libraryTables: Readonly<Record<AuxPart, (curricula: Curricula, work: Work) => Unread>> = {
  // Needs no `work`: the counts come from the curricula alone, whatever has been imported.
  coverageUnits: (curricula) => ({
    programs: curricula.map(([programId, { lessons }]) => ({
      programId,
      level: levelOfProgram[programId],
      rowsRead: lessons.length,
    })),
  }),

  r4Coverage: (curricula, { nowMs }) => ({
    generatedAt: new Date(nowMs).toISOString(),
    reasons: REASON_SHORT,
    programs: Object.fromEntries(curricula.map(([id, curriculum]) => [id, coverage(id, curriculum)])),
  }),

  sessionMap(curricula, work) {
    const imported = importedSources(work, curricula);
    // A material beats the reason. An `oversize` source gives `mapped_file` once a material holds
    // it and `wait_oversize` until then. A reason absent from `waitReasons` gives
    // `local_unimported` if it is a file reason, otherwise `folder_ref`.
    const item = ({ sourceId, name, reason }: Source) => {
      const materialId = imported.get(sourceId);
      const waiting = waitReasons[reason] ?? (isFileReason(reason) ? 'local_unimported' : 'folder_ref');
      return { sourceId, title: name, materialId, match: materialId ? 'mapped_file' : waiting };
    };
    // Sessions are keyed by lesson id, so the lesson's number has to travel inside the value.
    const mapOf = ({ lessons }: Curriculum) => ({
      sessions: Object.fromEntries(
        lessons.map(({ id, no, sources }) => [id, { no, items: sources.map(item) }]),
      ),
    });
    return {
      rebuiltFrom: work.today,
      pilots: Object.fromEntries(imported),
      programs: Object.fromEntries(curricula.map(([id, curriculum]) => [id, mapOf(curriculum)])),
    };
  },

  waitQueue(curricula, work) {
    const imported = importedSources(work, curricula);
    // A source stays queued only while its reason is a waiting one and no material holds it; ready
    // sources never enter. A negative `bytes` means no file on disk, as in `coverage`, and goes
    // out as 0, so -1 becomes 0 while 2048 stays 2048.
    const items = curricula.flatMap(([p, { lessons }]) =>
      lessons
        .flatMap(({ sources }) => sources)
        .filter(({ sourceId, reason }) => waitReasons[reason] && !imported.has(sourceId))
        .map(({ sourceId: s, reason, name: n, href: h, bytes }) => ({
          p,
          s,
          r: waitReasons[reason],
          n,
          h,
          b: Math.max(bytes, 0),
        })),
    );
    return { rebuiltFrom: work.today, items };
  },
};

/** By source, the material that holds its file or link. */
function importedSources(work: Work, curricula: Curricula): Map<string, string> {
  // Both import-aware tables use this map, so a source that `sessionMap` calls `mapped_file`
  // cannot also stand in `waitQueue`.
  const sources = curricula.flatMap(([, { lessons }]) => lessons.flatMap((lesson) => lesson.sources));
  const named = new Set<unknown>(sources.map(({ sourceId }) => sourceId));
  // Archived materials and those without a file or link do not count, which puts their source back
  // among the waiting ones.
  const rows = work.rows('materials', (row) => named.has(row.sourceId) && !row.archived && hasFile(row));
  // When two materials name the same source, the later row wins, because a `Map` keeps the last
  // value for a key.
  return new Map(rows.map(({ sourceId = '', id }) => [sourceId, id]));
}

function coverage(programId: string, { lessons }: Curriculum): CoverageProgram {
  // Counts lessons, not sources: a lesson with three matching sources adds 1, and one without
  // sources adds 0 even for `() => true`.
  const having = (test: (source: Source) => boolean) =>
    lessons.filter(({ sources }) => sources.some(test)).length;
  // `declared` is null when the programme list has no entry or no session count, which keeps
  // unknown apart from 0. A file of 0 bytes still counts as on disk. The `it` entries are bare
  // tuples, so their order is part of the format.
  return {
    declared: programs.find(({ id }) => id === programId)?.sessions ?? null,
    col: {
      rows: lessons.length,
      withIndex: having(() => true),
      withFileSource: having(({ reason }) => isFileReason(reason)),
      withFileOnDisk: having(({ bytes }) => bytes >= 0),
    },
    s: lessons.map(({ id, no, unit, sources }) => ({
      id,
      no,
      unit,
      it: sources.map(({ sourceId, reason, kind, name, bytes }) => [sourceId, reason, kind, name, bytes]),
    })),
  };
}
