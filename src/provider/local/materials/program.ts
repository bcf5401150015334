/*
 * Builds a demo curriculum for a programme: numbered sessions of sample text, each with the
 * materials filed under its number. The length comes from the programme's name and its `sessions`
 * field, never below a fixed minimum. Everything is computed anew from the store on each call, and
 * nothing is written back.
 */
import { namedSessionCount } from '../../../common/centre/session-count';
import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { StoredRow } from '../core/collections';
import type { Core } from '../core/core';

const SHORTEST = 24;

/**
 * A name without a count gives 24, one that yields 30 gives 30, and one that yields 10 is raised
 * to 24.
 */
export function demoProgramTotal(name: unknown): number {
  return Math.max(namedSessionCount(name) ?? 0, SHORTEST);
}

/** How many sessions the programme promises. */
export function sessionsOfProgram(core: Core, programId: unknown): number {
  // An unknown programme falls back to an empty record and so to the minimum. With no count in the
  // name, `sessions` of 40 gives 40 and 12 gives 24. The `|| 0` matters because a NaN would make
  // the whole maximum NaN.
  const { name, sessions } = core.store.get('programs', text(programId)) ?? {};
  // A course that staff have built has its length beside its name, not in it.
  return Math.max(demoProgramTotal(name), Number(sessions) || 0);
}

const levels: Readonly<Record<string, string>> = {
  P14: 'PREA',
  P15: 'PREB',
  P16: 'WAY',
  P17: 'THRE',
  P18: 'VAN',
  P19: 'ADV',
};

const units = [
  'Greetings & introductions',
  'Vocabulary practice',
  'Listening & speaking',
  'Reading & writing',
] as const;

/** Stands in for the centre's curriculum, which the demo does not hold: sessions of made-up content. */
export function demoProgram(core: Core, programId: string, classId?: string) {
  const name = text(core.store.get('programs', programId)?.name) || programId;
  const level = entryOf(levels, programId) ?? 'A1';
  const total = sessionsOfProgram(core, programId);
  const materials = core.scope('materials', { programId, classId });

  // Numbers start at 1 while `units` starts at 0, so session 4 takes the last unit and session 5
  // the first again. Materials match by strict equality: a `sessionNo` stored as text is not
  // listed.
  const session = (number: number) => ({
    id: `${programId}_demo_${number}`,
    programId,
    level,
    no: String(number),
    kind: 'core',
    unit: `DEMO · Buổi ${number} · ${units[(number - 1) % units.length]}`,
    sb: 'Hoạt động minh họa trên thiết bị. Chưa nối giáo trình của hệ thống thật.',
    hw: 'Bài luyện tập mẫu: ôn từ vựng và viết 5 câu ngắn.',
    hwReleased: true,
    hasContent: true,
    issues: [],
    source: { sheet: 'Quilo Android DEMO', row: number },
    materials: materials.filter((row) => row.sessionNo === number).map(sourceOf),
  });

  return {
    programId,
    id: programId,
    name,
    level,
    goal: 'Dữ liệu minh họa; nội dung chính thức nối sau.',
    sessions: Array.from({ length: total }, (_, index) => session(index + 1)),
    totals: { sessions: total, core: total, test: 0 },
    demo: true,
  };
}

function sourceOf({ id, sourceId, title, kind }: StoredRow<'materials'>) {
  // `sourceId` falls back to the material's own id, while `lmsId` is that id in either case.
  return {
    sourceId: sourceId || id,
    title,
    kind,
    hasLocalFile: true,
    availability: 'local_file',
    action: 'local_imported',
    relation: 'direct',
    lmsId: id,
  };
}
