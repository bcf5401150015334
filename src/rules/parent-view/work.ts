import { hhmm } from '../../common/clock';
import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { text, trimmed } from '../../common/text';
import { twoDigits } from '../../common/words';
import type { Assignment, Submission } from '../../records';

type DueTone = 'done' | 'open' | 'overdue';

interface DueItem {
  readonly id: string;
  readonly title: string;
  readonly classId: string;
  readonly dueAtMs: number | null;
  readonly dueText: string;
  readonly tone: DueTone;
  readonly submitted: boolean;
  readonly sessionNo: number | null;
  readonly maxScore: number | null;
  readonly hasMaterial: boolean;
  readonly instructions: string;
}

/** Drafts and withdrawn hand-ins carry a status of their own and do not count; old rows carry none. */
export function isSubmitted(submission: Loose<Submission> | null | undefined): boolean {
  if (!submission) return false;
  if (submission.status) return submission.status === 'submitted';
  return (finite(submission.version) ?? 0) >= 1;
}

export function dueTone(dueAtMs: unknown, now: number, submitted: unknown): DueTone {
  if (submitted) return 'done';
  const due = finite(dueAtMs);
  return due !== null && now > due ? 'overdue' : 'open';
}

/** In the time of the device on which the parent reads it. */
export function dueLabel(dueAtMs: unknown, now: number): string {
  const due = finite(dueAtMs);
  const date = new Date(due ?? Number.NaN);
  if (due === null || Number.isNaN(date.getTime())) return 'Không hạn nộp';
  const day = [date.getDate(), date.getMonth() + 1].map(twoDigits).join('.');
  return `${now > due ? 'Quá hạn · ' : 'Hạn '}${day} ${hhmm(date.getHours() * 60 + date.getMinutes())}`;
}

interface DueWork {
  readonly studentUid?: unknown;
  readonly now?: number | null;
  readonly assignments?: Rows<Loose<Assignment> & { readonly hasMaterial?: unknown }>;
  readonly submissions?: Rows<Loose<Submission>>;
}

/** What the child still has to hand in. */
export function dueWorkItems({ studentUid, now: given, assignments, submissions }: DueWork): DueItem[] {
  const uid = text(studentUid);
  if (!uid) return [];
  const now = given ?? Date.now();
  const ofChild = filled(submissions).filter((row) => text(row.studentUid) === uid);
  return filled(assignments)
    .filter(({ status }) => status === 'published')
    .map((row) => {
      const submitted = isSubmitted(ofChild.find((one) => text(one.assignmentId) === text(row.id)));
      return {
        id: text(row.id),
        title: text(row.title) || 'Bài tập',
        classId: text(row.classId),
        dueAtMs: finite(row.dueAtMs),
        dueText: dueLabel(row.dueAtMs, now),
        tone: dueTone(row.dueAtMs, now, submitted),
        submitted,
        sessionNo: finite(row.sessionNo),
        maxScore: finite(row.maxScore),
        hasMaterial: row.hasMaterial === true,
        instructions: trimmed(row.instructions),
      };
    })
    .filter((item) => !item.submitted);
}

/** The prompt's file is opened by the assignment, never by the id of a material. */
export function promptOpenKind(item: Loose<DueItem> | null | undefined): 'material' | 'text' | 'none' {
  if (item?.hasMaterial === true && trimmed(item.id) && trimmed(item.classId)) return 'material';
  return trimmed(item?.instructions) ? 'text' : 'none';
}

export function dueRowStyle(tone: unknown): string {
  const colours =
    tone === 'overdue'
      ? 'background:var(--ql-warn-bg);border-color:var(--ql-sun-line)'
      : 'background:var(--ql-paper);border-color:var(--ql-line)';
  return `padding:12px 16px;border:1px solid;border-radius:12px;${colours}`;
}

export function dueStatusLabel(tone: unknown): string {
  return tone === 'overdue' ? 'Quá hạn · chưa nộp' : 'Chưa nộp';
}
