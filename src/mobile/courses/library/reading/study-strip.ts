/** The steps of a guided lesson: in the lesson view they open the document, inside it they turn its pages. */

import { type Html, html, type Part } from '../../../ui/html';
import type { StudyGuide } from '../../tables';
import { type Lesson, reviewedSupportDocument } from '../lesson';

/**
 * Closed at first, as the `details` element has no `open` attribute.
 */
export function fold(summary: string, content: Part): Html {
  return html`<details class="fold quiet-fold course-fold"><summary>${summary}</summary>${content}</details>`;
}

/**
 * The caller's `action` supplies the button's attributes from the page and the index. The number
 * shown counts from 1, while the index passed on counts from 0: the third step shows 3 and carries
 * 2.
 */
function stepButtons({ steps }: StudyGuide, action: (page: number, index: number) => Html): Html[] {
  return steps.map(
    ({ label, page }, index) =>
      html`<button type="button" ${action(page, index)}><span class="cb-number">${index + 1}</span> <span>${label}</span></button>`,
  );
}

/**
 * Without `detail` there is nothing to fold, even if the guide has an assessment or supporting
 * documents. An empty list of documents counts as none.
 */
function assessment({ assessment, supportingDocuments, detail }: StudyGuide): Html | '' {
  return (assessment || supportingDocuments?.length) && detail
    ? fold('Hướng dẫn đánh giá', html`<p>${detail}</p>`)
    : '';
}

export function lessonSteps(lesson: Lesson, guide: StudyGuide): Html {
  // A supporting document gets a button only if `reviewedSupportDocument` accepts it for this
  // lesson; a guide without the list gets none.
  const sheets = (guide.supportingDocuments ?? []).filter(({ id }) => reviewedSupportDocument(lesson, id));
  return html`<nav class="course-steps" aria-label="Học theo bước">
      ${stepButtons(guide, (_, index) => html`data-library-preview="${guide.documentId}" data-study-step="${index}"`)}
      ${sheets.map(({ id, label }) => html`<button type="button" data-library-preview="${id}" data-study-support>${label}</button>`)}
    </nav>
    ${assessment(guide)}`;
}

export function readerSteps(guide: StudyGuide): Html {
  // The buttons and the options carry the same page numbers. The list starts disabled, on an empty
  // choice, so no page is selected at first.
  return html`<nav class="course-steps" aria-label="Các phần của bài">
      ${stepButtons(guide, (page) => html`data-study-page="${page}"`)}
      <label class="player-gap">Hoạt động<select aria-label="Hoạt động trong bài" data-course-study-select disabled>
        <option value="" disabled selected>Chọn hoạt động</option>
        ${guide.steps.map(({ label, page }) => html`<option value="${page}">${label}</option>`)}
      </select></label>
    </nav>
    ${assessment(guide)}`;
}
