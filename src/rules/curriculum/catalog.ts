/*
 * Reads course sessions and guides from two curriculum tables, one keyed by programme and one by
 * class, and shapes the rows for display. The programme path can fall back to the level's
 * programme; the class path reads its own table and has no fallback. Missing tables, programmes or
 * classes give empty lists or null, so callers need no checks of their own.
 */
import { programOfLevel } from '../../common/centre/levels';
import { collapsed, text } from '../../common/text';
import {
  type CatalogMaterial,
  type CatalogSession,
  type CourseGuide,
  type CourseProgram,
  curriculumTable,
} from '../../curriculum-tables';
import type { ClassRecord, ProgramId } from '../../records';

function programOf(programId: unknown): CourseProgram | undefined {
  return curriculumTable('OE_SESSIONS_CATALOG')?.programs?.[text(programId)];
}

function programOfClass(classId: unknown): CourseProgram | undefined {
  return curriculumTable('OE_LEARNER_BY_CLASS')?.[text(classId)];
}

export function rowsForProgram(programId: ProgramId | null | undefined): CatalogSession[] {
  // The array is a copy, so a caller may sort or extend it without changing the table; the rows in
  // it are still the table's own objects.
  return [...(programOf(programId)?.sessions ?? [])];
}

export function rowsForLevel(level: unknown): CatalogSession[] {
  return rowsForProgram(programOfLevel(level));
}

/** A session row as pages show it: every text there, flags as flags. */
interface SessionRow {
  readonly id: CatalogSession['id'];
  readonly no: CatalogSession['no'];
  readonly gv: string;
  readonly unit: string;
  readonly sb: string;
  readonly note: string;
  readonly hw: string;
  /**
   * Left out entirely unless the source row has a boolean, so false means "not released" and
   * absence means "not stated".
   */
  readonly hwReleased?: boolean;
  readonly kind: string;
  readonly materials: readonly CatalogMaterial[];
  readonly source: unknown;
  readonly hasContent: boolean;
}

export function uiRow(given: CatalogSession | null | undefined): SessionRow {
  // A null row still gives a full SessionRow: empty texts, kind "core", no materials, and an
  // undefined id and no.
  const row = given ?? {};
  return {
    id: row.id,
    no: row.no,
    gv: text(row.gv),
    unit: text(row.unit),
    sb: text(row.sb),
    note: text(row.note),
    hw: text(row.hw),
    // Staff rows say nothing of a release.
    ...(typeof row.hwReleased === 'boolean' ? { hwReleased: row.hwReleased } : {}),
    kind: row.kind || 'core',
    materials: row.materials ?? [],
    source: row.source ?? null,
    hasContent: Boolean(row.hasContent),
  };
}

/** The programme's rows; a class without a known programme shows those of its level. */
export function pickRows(programId: ProgramId | null | undefined, level?: unknown): SessionRow[] {
  const rows = rowsForProgram(programId);
  // A known programme with no sessions falls back to the level too, since only the row count is
  // tested.
  return (rows.length > 0 ? rows : rowsForLevel(level)).map(uiRow);
}

/**
 * An unknown class gives an empty list, not the rows of its level.
 */
export function pickRowsForClass(classId: ClassRecord['code'] | null | undefined): SessionRow[] {
  return (programOfClass(classId)?.sessions ?? []).map(uiRow);
}

export function courseGuide(programId: ProgramId | null | undefined): CourseGuide | null {
  return programOf(programId)?.courseGuide ?? null;
}

export function courseGuideForClass(classId: ClassRecord['code'] | null | undefined): CourseGuide | null {
  return programOfClass(classId)?.courseGuide ?? null;
}

/** What the guide says after "Mục tiêu:", else the whole guide. */
export function courseGoalText(guide: CourseGuide | null | undefined): string {
  const whole = collapsed(guide?.text);
  // The label matches in any letter case, and the text after its first occurrence is taken: "Khóa
  // A. Mục tiêu: nói tự tin" gives "nói tự tin". A missing guide ends up as the collapsed empty
  // text.
  return /mục tiêu:(.+)/i.exec(whole)?.[1]?.trim() ?? whole;
}
