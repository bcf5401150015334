/** `QuiloMobileWorkflows` of the read-only window. With the forms hidden, what the phone folds away stands open. */

import { card } from '../../mobile/editors/parts/blocks';
import { field, note, publishChoices, select, textArea } from '../../mobile/editors/parts/form';
import { workflows } from '../../mobile/editors/workflows/editors';
import {
  gradeForm,
  gradeState,
  gradingScreen,
  type Marking,
  nameless,
} from '../../mobile/editors/workflows/grading';
import { journalScreen } from '../../mobile/editors/workflows/journal';
import { markChoices, rollCallScreen } from '../../mobile/editors/workflows/roll-call';
import { assignmentBrief, scaleOf, versionHistory } from '../../mobile/editors/workflows/work';
import { badge } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';
import { own } from '../../mobile/ui/own';
import type { AttendanceMark, SessionLearner } from '../../provider/contract';

/**
 * The shared screens do the reading and call these functions for the parts that look different:
 * one tile per learner, the standard content of a journal, and the whole body of a piece of marked
 * work.
 */
export const { render, install } = workflows({
  attendance: (visit) => rollCallScreen(visit, learnerTile),
  journal: (visit) =>
    journalScreen(visit, (standard) => card([html`<p>${badge('Nội dung chuẩn · chỉ đọc')}</p>`, standard])),
  grading: (visit) => gradingScreen(visit, markedWork),
});

/**
 * The index keeps the controls of different learners apart: the first gets `status-0` and
 * `note-0`, the second `status-1` and `note-1`. The learner's uid sits on the row itself, so the
 * position need not identify anyone.
 */
function learnerTile({ uid, name }: SessionLearner, mark: AttendanceMark, index: number): Html {
  return html`<div class="tile" data-attendance-row="${uid}"><b>${own(name)}</b><small data-attendance-save></small>
    ${select('Trạng thái', `status-${index}`, markChoices, mark.status)}${field('Nhận xét ngắn', `note-${index}`, mark.note)}</div>`;
}

/**
 * The version being marked goes to the brief ahead of the earlier ones. The history receives them
 * separately, so the current work is not taken for a past version.
 */
function markedWork(marking: Marking): Html {
  const { assignment, name, work, earlier, grade } = marking;
  return html`${assignmentBrief(assignment, [work, ...earlier])}
    <section class="work-state"><h2>${own(name, nameless)}</h2><p>Đang chấm phiên bản ${work.version} · ${gradeState(grade)}</p></section>
    ${versionHistory(work, earlier)}${gradeForm(marking, gradeFields(marking))}`;
}

/**
 * Fills the form with the grade given so far. Work without a grade passes undefined to each field.
 * The upper bound comes from the assignment: a scale of 10 gives the label "Điểm (0–10)".
 */
function gradeFields({ assignment, work, grade }: Marking): Html {
  return html`<h2>Kết quả phiên bản ${work.version}</h2>
    ${note('Điểm chỉ gắn với phiên bản đang chấm. Học viên xem được sau khi công bố.')}
    ${field(`Điểm (0–${scaleOf(assignment)})`, 'score', grade?.score, 'decimal')}
    ${textArea('Nhận xét', 'comment', grade?.comment)}
    ${select('Trạng thái', 'publish', publishChoices, grade?.status)}`;
}
