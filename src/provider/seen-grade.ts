/** A grade is never put in the place of one that its teacher has not seen. */
import { changedMeanwhile } from '../common/edits';
import { text, trimmed } from '../common/text';
import { dotted } from '../common/words';
import type { GradeInput, Row } from './contract';

type Grade = NonNullable<GradeInput['seen']>;

const saying = ({ version, score, comment, status }: Grade): string =>
  JSON.stringify([version, score, trimmed(comment), status]);

/** The message tells what stands there; the error carries the grade itself, so that the page can show it. */
export function refuseUnseenGrade(stored: Row<Grade> | null | undefined, seen: GradeInput['seen']): void {
  if (!stored || seen === undefined || (seen && saying(seen) === saying(stored))) return;
  const score = text(stored.score).replace('.', ',');
  const state = stored.status === 'published' ? 'Đã công bố' : 'Nháp chấm';
  const standing = { label: 'Điểm', stored: dotted(score, stored.comment, state) };
  throw Object.assign(changedMeanwhile([standing]), { code: 'work-version-changed', grade: stored });
}
