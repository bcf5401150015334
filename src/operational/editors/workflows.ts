/** `QuiloMobileWorkflows` of the read-only window. With the forms hidden, what the phone folds away stands open. */

import { card } from '../../mobile/editors/parts/blocks';
import { workflows } from '../../mobile/editors/workflows/editors';
import {
  gradeForm,
  gradeState,
  gradingScreen,
  type Marking,
  nameless,
} from '../../mobile/editors/workflows/grading';
import { journalScreen } from '../../mobile/editors/workflows/journal';
import { assignmentBrief, versionHistory } from '../../mobile/editors/workflows/work';
import { badge } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';
import { own } from '../../mobile/ui/own';

export const { render, install } = workflows({
  journal: (visit) =>
    journalScreen(visit, (standard) => card([html`<p>${badge('Nội dung chuẩn · chỉ đọc')}</p>`, standard])),
  grading: (visit) => gradingScreen(visit, markedWork),
});

function markedWork(marking: Marking): Html {
  const { assignment, name, work, earlier, grade } = marking;
  return html`${assignmentBrief(assignment)}
    <section class="work-state"><h2>${own(name, nameless)}</h2><p>Đang chấm phiên bản ${work.version} · ${gradeState(grade)}</p></section>
    ${versionHistory(work, earlier)}${gradeForm(marking)}`;
}
