/** A grade is never put in the place of one that its teacher has not seen. */
import { editedMeanwhile } from '../common/edits';
import { text, trimmed } from '../common/text';
import type { GradeInput, Row } from './contract';

type Grade = NonNullable<GradeInput['seen']>;

const saying = ({ version, score, comment, status }: Grade): string =>
  JSON.stringify([version, score, trimmed(comment), status]);

/** The message tells what stands there; the error carries the grade itself, so that the page can show it. */
export function refuseUnseenGrade(stored: Row<Grade> | null | undefined, seen: GradeInput['seen']): void {
  if (!stored || seen === undefined || (seen && saying(seen) === saying(stored))) return;
  const refusal = editedMeanwhile([
    { label: 'Điểm', stored: text(stored.score).replace('.', ',') },
    { label: 'Nhận xét', stored: text(stored.comment) },
    { label: 'Trạng thái', stored: stored.status === 'published' ? 'Đã công bố' : 'Nháp chấm' },
  ]);
  throw Object.assign(refusal, { code: 'work-version-changed', grade: stored });
}
