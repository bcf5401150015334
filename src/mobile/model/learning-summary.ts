/** A learner's attendance and latest grade in one class, as the home and progress screens sum them up. */

import { fields, type Loose, type Rows } from '../../common/record';
import { trimmed } from '../../common/text';
import type { Assignment, Attendance, Grade } from '../../records';
import { icon } from '../ui/blocks';
import { html } from '../ui/html';
import { own } from '../ui/own';

/**
 * The added fields are `unknown`, so `timeOf` converts each time before comparing, and
 * `latestGrade` heeds `published` only when it is exactly false.
 */
type GivenGrade = Loose<Grade> & {
  readonly published?: unknown;
  readonly publishedAt?: unknown;
  readonly updatedAtMs?: unknown;
  readonly updatedAt?: unknown;
  readonly createdAtMs?: unknown;
};

/**
 * Each list may be missing, which the functions below treat like an empty one.
 */
export interface LearningModel {
  readonly attendance?: Rows<Loose<Attendance>>;
  readonly grades?: Rows<GivenGrade>;
  readonly assignments?: Rows<Loose<Assignment>>;
}

/**
 * `present` counts a part of the `known` records, so it never exceeds them. `rate` is null, not 0,
 * when nothing is known, so that a learner without records does not look like one who was always
 * away.
 */
export interface LearningSummary {
  readonly known: number;
  readonly present: number;
  /** In whole percent. */
  readonly rate: number | null;
  readonly grade: GivenGrade | null;
}

// The phone counts the labels that its attendance form writes; other values are no record of presence.
const came = ['Có mặt', 'Đi muộn'];
/**
 * The two labels added here count as recorded but not as come, so each lowers the rate.
 */
const recorded = [...came, 'Có phép', 'Vắng'];

export function summary(model: LearningModel, classId: unknown): LearningSummary {
  // Without this, an undefined `classId` would match the rows that have no class either.
  if (!classId) return { known: 0, present: 0, rate: null, grade: null };
  const statuses = (model.attendance ?? [])
    .filter((row) => row?.classId === classId)
    .map((row) => trimmed(row?.status));
  const known = statuses.filter((status) => recorded.includes(status)).length;
  const present = statuses.filter((status) => came.includes(status)).length;
  // The scale is checked before the newest is chosen. A newer grade that has no usable scale thus
  // cannot hide an older one that does.
  const grades = (model.grades ?? []).filter(
    (grade) => grade?.classId === classId && isOnScale(grade, model),
  );
  return {
    known,
    present,
    rate: known > 0 ? Math.round((present / known) * 100) : null,
    grade: latestGrade(grades),
  };
}

/**
 * Both ends count, so 0 and the full scale pass. A score stored as text does not.
 */
function isOnScale({ assignmentId, score }: GivenGrade, { assignments }: LearningModel): boolean {
  const scale = scaleOf(assignmentId, assignments);
  return scale !== null && typeof score === 'number' && score >= 0 && score <= scale;
}

function assignmentOf(id: unknown, assignments: LearningModel['assignments']): Loose<Assignment> | undefined {
  return assignments?.find((row) => row?.id === id) ?? undefined;
}

/**
 * Null for an unknown assignment as well as for a `maxScore` that is missing, zero or no number;
 * callers need not tell these apart.
 */
function scaleOf(id: unknown, assignments: LearningModel['assignments']): number | null {
  const scale = assignmentOf(id, assignments)?.maxScore;
  return typeof scale === 'number' && scale > 0 ? scale : null;
}

/** The newest grade that learners may see. */
export function latestGrade(grades: Rows<GivenGrade>): GivenGrade | null {
  let latest: GivenGrade | null = null;
  for (const grade of grades ?? []) {
    // A missing `published` does no harm; only an explicit false overrules the status.
    // `Number.isFinite` converts nothing, so a score of '8' is passed over.
    if (grade?.status !== 'published' || grade.published === false || !Number.isFinite(grade.score)) continue;
    // On equal time and version the one found first stays.
    if (!latest || isNewer(grade, latest)) latest = grade;
  }
  return latest;
}

/**
 * Later time wins, and the version decides only between equal times; a missing version counts as
 * 0.
 */
function isNewer(a: GivenGrade, b: GivenGrade): boolean {
  const difference = timeOf(a) - timeOf(b);
  return difference > 0 || (difference === 0 && Number(a.version ?? 0) > Number(b.version ?? 0));
}

/**
 * Milliseconds from the first source that gives a usable value: publication, then update, then
 * creation. Zero and NaN are falsy and fall through to the next, so `publishedAtMs: 0` with
 * `publishedAt: { seconds: 7 }` gives 7000. With no source at all the result is 0, older than any
 * dated grade.
 */
function timeOf(grade: GivenGrade): number {
  const seconds = (stamp: unknown) => Number(fields(stamp).seconds ?? 0) * 1000;
  return (
    Number(grade.publishedAtMs) ||
    seconds(grade.publishedAt) ||
    Number(grade.updatedAtMs) ||
    seconds(grade.updatedAt) ||
    Number(grade.createdAtMs) ||
    0
  );
}

export function scoreLabel(
  grade: GivenGrade | null | undefined,
  assignments: LearningModel['assignments'],
): string {
  // Also the answer for a missing grade, whose score is then undefined.
  if (!Number.isFinite(grade?.score)) return 'Chưa có điểm hợp lệ';
  const scale = scaleOf(grade?.assignmentId, assignments);
  return scale === null ? `${grade?.score} (chưa có thang điểm)` : `${grade?.score} / ${scale}`;
}

/** Two tiles as HTML text. */
export function render(model: LearningModel, classId: unknown): string {
  const { known, present, rate, grade } = summary(model, classId);
  // The fallback stands in for an assignment that is missing or has a blank title; without a grade
  // the tile below does not use `title`.
  const title = own(trimmed(assignmentOf(grade?.assignmentId, model.assignments)?.title), 'Bài đã công bố');
  // A dash marks an unknown rate, so 0% appears only where records exist and nobody came.
  return html`<div class="learning-stats">
    <div class="tile"><span class="tile-label">${icon('fact_check')}Chuyên cần</span>
      <b>${rate === null ? '—' : `${rate}%`}</b>
      <small>${known > 0 ? `${present}/${known} bản ghi có đi học` : 'Chưa có điểm danh'}</small></div>
    <div class="tile"><span class="tile-label">${icon('grade')}Điểm mới nhất</span>
      <b>${grade ? scoreLabel(grade, model.assignments) : '—'}</b>
      <small>${grade ? title : 'Chưa có điểm công bố'}</small></div>
  </div>`.toString();
}
