/*
 * Builds the reader's markup inside the viewer's body and returns its elements under the names the
 * reader uses. The guide decides whether the activities show, the page count whether the arrows
 * do, and hasModes whether the mode button does. Parts without a use are hidden rather than left
 * out, so each lookup finds its element. No listeners are attached here.
 */
import type { StudyGuide } from '../../courses/tables';
import { hiddenWhen } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { fill } from '../parts/elements';
import { statusLine, type Viewer } from '../viewer/frame';
import type { Start } from './binding';

/**
 * Derived from the returned object, so a control added there is typed without a second list.
 */
export type Controls = ReturnType<typeof layOutReader>;

/** Turns the viewer's body into the reader. The arrows stand under the page, where a thumb rests. */
export function layOutReader({ parts }: Viewer, { guide, hasModes }: Start, pages: number) {
  // Picked up before the body is filled, and moved into the foot once that exists.
  const download = parts.button('download');
  const onePage = hiddenWhen(pages === 1);
  // This must come before the lookups below, which search for the data-part names written here.
  fill(
    parts.block('body'),
    html`${activities(guide)}
      <p class="reader-position" data-part="position" hidden></p>
      <p class="reader-paper" data-part="paper" hidden></p>
      <div class="reader-page" tabindex="0" role="region" aria-label="Trang PDF, có thể cuộn khi phóng to" data-part="area"></div>
      <div class="reader-toolbar">
        <button type="button" class="btn quiet arrow" aria-label="Trang trước" data-part="previous" ${onePage}>←</button>
        ${statusLine('Đang mở học liệu…')}
        <button type="button" class="btn arrow" aria-label="Trang sau" data-part="next" ${onePage}>→</button>
        <button type="button" class="btn quiet" data-part="zoom">Phóng to</button>
        <button type="button" class="btn reader-retry" data-part="retry" hidden>Thử lại</button>
      </div>
      <div class="reader-hints ${guide ? 'guided' : ''}">
        <p class="reader-resumed" data-part="resumed" hidden>Tiếp tục từ lần trước</p>
        <p data-part="next-hint" hidden></p>
      </div>
      <div class="reader-foot" data-part="foot">
        <button type="button" class="btn link" data-part="restart" hidden>Về đầu bài</button>
        <button type="button" class="btn teal" data-part="leave" hidden>Về buổi học</button>
        <button type="button" class="btn link" data-part="mode" ${hiddenWhen(!hasModes)}></button>
      </div>`,
  );
  // Replaces all classes the button had, not just one of them.
  download.className = 'btn link';
  // Appending moves the existing button, so its listeners stay attached.
  parts.block('foot').append(download);
  // Some names differ from their data-part: activityHint is "position", activityHelp is "paper"
  // and returnButton is "leave". A renamed part has to be changed in both places.
  return {
    stepButtons: parts.buttonsIn('steps'),
    stepSelect: parts.of('step-select', HTMLSelectElement),
    activityHint: parts.block('position'),
    area: parts.block('area'),
    previous: parts.button('previous'),
    next: parts.button('next'),
    zoomButton: parts.button('zoom'),
    retry: parts.button('retry'),
    resumeHint: parts.block('resumed'),
    activityHelp: parts.block('paper'),
    nextHint: parts.block('next-hint'),
    restart: parts.button('restart'),
    returnButton: parts.button('leave'),
    modeButton: parts.button('mode'),
  };
}

/** Buttons where there is room, a list on a phone. */
function activities(guide: StudyGuide | null): Html {
  // Buttons and options follow the order of the steps, and an option's value is the index of its
  // step. The placeholder's value is empty, which Number() would turn into 0, the first activity.
  const steps = guide?.steps ?? [];
  return html`<div class="reader-guide" ${hiddenWhen(!guide)}>
    <div class="reader-steps" role="group" aria-label="Hoạt động trong bài" data-part="steps">
      ${steps.map(({ label }) => html`<button type="button" class="btn quiet">${label}</button>`)}
    </div>
    <select aria-label="Hoạt động" data-part="step-select">
      <option value="" disabled selected>Chọn hoạt động</option>
      ${steps.map(({ label }, index) => html`<option value="${index}">${label}</option>`)}
    </select>
    ${guide ? notice(guide) : ''}
  </div>`;
}

/**
 * A detail replaces the notice and its sentence about the coloured part entirely. A narrowed
 * practice guide brings its own title and may bring a detail; a guide without them gets the texts
 * written here.
 */
function notice({ noticeTitle, notice, detail }: StudyGuide): Html {
  return html`<details class="fold quiet-fold reader-notice">
    <summary>${noticeTitle || '3 hoạt động video chưa có tệp'}</summary>
    <p>${detail || `${notice} Phần tô màu là trang PDF để xem hoặc tải/in phiếu.`}</p>
  </details>`;
}
