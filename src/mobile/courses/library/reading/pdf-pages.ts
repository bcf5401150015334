/** The pages of the open PDF, one at a time. */

import type { PdfDocument, PdfPage } from '../../../../runtime/pdf';
import { type Attempt, attemptWithin, type Scope, wanted } from '../../../lessons/parts/attempt';
import { markCurrent, partsOf, setDisabled, watchWidth } from '../../../lessons/parts/elements';
import { areValidSteps, stepAt } from '../../../lessons/parts/study-steps';
import { releaseCanvas, wholePage } from '../../../lessons/reader/page';
import { html } from '../../../ui/html';
import type { DocumentLabel } from '../../media/labels';
import type { StudyStep } from '../../tables';

export const pagesBlock = html`<div class="course-toolbar">
    <button type="button" class="btn quiet arrow" aria-label="Trang trước" title="Trang trước" data-pdf-prev data-part="previous" disabled>←</button>
    <span role="status" data-pdf-page data-part="page">Đang nạp trang…</span>
    <button type="button" class="btn quiet arrow" aria-label="Trang sau" title="Trang sau" data-pdf-next data-part="next" disabled>→</button>
    <button type="button" class="btn quiet" data-pdf-zoom data-part="zoom" disabled>Phóng to</button>
  </div>
  <div class="reader-page" tabindex="0" role="region" aria-label="Trang PDF, có thể cuộn khi phóng to" data-part="area">
    <canvas role="img" aria-label="Nội dung trang PDF"></canvas>
  </div>`;

/**
 * The document and its labels, with two reports back: drawn after each finished page, and failed
 * when the newest draw breaks.
 */
interface OpenPdf {
  readonly doc: PdfDocument;
  readonly label: DocumentLabel;
  readonly steps: readonly StudyStep[];
  drawn(page: number): void;
  failed(): void;
}

/**
 * Buttons, steps, the chooser and the listening all come through turnTo, which settles the page
 * number and calls drawPdf. Zooming and a change of width call drawPdf directly, as the page stays
 * the same. The view and the signal are public because connectReaderAudio takes this object as its
 * reader.
 */
export class PdfPages {
  private readonly parts: ReturnType<typeof partsOf>;
  private readonly stepButtons: readonly HTMLElement[];
  private readonly chooser: HTMLSelectElement | null;
  private drawing: Attempt | undefined;
  /**
   * Zero means that no page has been asked for yet. Starting at 1 would make the first turnTo(1)
   * return without drawing.
   */
  private page = 0;
  private zoom: 1 | 2 = 1;
  readonly signal: AbortSignal;

  constructor(
    readonly view: HTMLElement,
    private readonly scope: Scope,
    private readonly pdf: OpenPdf,
  ) {
    this.signal = scope.signal;
    this.parts = partsOf(view);
    this.stepButtons = [...view.querySelectorAll<HTMLElement>('[data-study-page]')];
    this.chooser = view.querySelector('[data-course-study-select]');
    this.parts.button('previous').addEventListener('click', () => this.turnTo(this.page - 1));
    this.parts.button('next').addEventListener('click', () => this.turnTo(this.page + 1));
    this.parts.button('zoom').addEventListener('click', () => {
      this.zoom = this.zoom === 1 ? 2 : 1;
      void this.drawPdf();
    });
    for (const button of this.stepButtons) {
      button.addEventListener('click', () => this.turnTo(Number(button.dataset.studyPage)));
    }
    this.chooser?.addEventListener('change', () => this.turnTo(Number(this.chooser?.value)));
    // The drawn width depends on the view's width, so turning the phone needs a new drawing.
    watchWidth(view, this.signal, () => this.drawPdf());
    // Called without a canvas, show empties the area and releases the canvas that was in it.
    this.signal.addEventListener('abort', () => this.show());
  }

  /** False when the page could not be drawn. */
  async turnTo(asked: number): Promise<boolean> {
    // Holds the number inside the document: in one of 12 pages, 0 becomes 1 and 99 becomes 12.
    // Asking for the page already set draws nothing and leaves the scroll position alone.
    const page = Math.min(this.pdf.doc.numPages, Math.max(1, asked));
    if (page === this.page) return true;
    // Set before drawing, because the controls, the page name and the description read it.
    this.page = page;
    const isDrawn = await this.drawPdf();
    this.parts.block('area').scrollTo(0, 0);
    return isDrawn;
  }

  /** Only the newest draw finishes. */
  private async drawPdf(): Promise<boolean> {
    const { pdf, page: number } = this;
    this.drawing?.cancel();
    // The older draw is cancelled first. The new one lies within the document's scope, so closing
    // the document ends it as well.
    const drawing = attemptWithin(this.scope);
    this.drawing = drawing;
    // Noted before the controls are disabled, as a disabled button can lose the focus.
    const focused = document.activeElement;
    this.showControls('busy');
    try {
      const page = await wanted(drawing, pdf.doc.getPage(number));
      // At most 900 pixels before zoom, with 24 kept free at the sides. A view of 400 gives 376,
      // or 752 when zoomed; a view of 1200 gives 900, or 1800.
      const width = Math.min(900, this.view.clientWidth - 24) * this.zoom;
      const canvas = await wanted(
        drawing,
        wholePage({ page, title: pdf.label.title, width, signal: drawing.signal }),
      );
      canvas.setAttribute('aria-label', await wanted(drawing, this.description(page)));
      // The old page stays in sight until the new canvas and its description are ready, so there
      // is no blank area in between.
      this.show(canvas);
      this.parts.block('page').textContent = pdf.label.printedStart
        ? `${this.pageName} · ${number} / ${pdf.doc.numPages}`
        : `Trang ${number} / ${pdf.doc.numPages}`;
      // Steps are marked when the whole list fits this document's page count; otherwise none is
      // marked.
      this.markStep(areValidSteps(pdf.steps, pdf.doc.numPages) ? stepAt(pdf.steps, number) : undefined);
      pdf.drawn(number);
      return true;
    } catch {
      // A draw replaced by a newer one, or ended by closing, also lands here. It returns false
      // without telling a failure.
      if (drawing.still()) pdf.failed();
      return false;
    } finally {
      // An outdated draw leaves the controls alone, since the newer one still keeps them busy.
      if (drawing.still()) this.showReady(focused);
    }
  }

  /** An excerpt's pages carry the numbers of the book that the learners hold. */
  private get pageName(): string {
    const { printedStart } = this.pdf.label;
    // The first page carries the starting number itself: with a start of 43, page 3 is book page
    // 45.
    return printedStart ? `Trang sách ${printedStart + this.page - 1}` : `Trang ${this.page}`;
  }

  /** For a screen reader: the page's own words where it has any. */
  private async description(page: PdfPage): Promise<string> {
    const { items } = await page.getTextContent();
    const words = items
      .map((item) => ('str' in item ? item.str : ''))
      .join(' ')
      .trim();
    return words ? `Trang ${this.page}: ${words}` : `${this.pdf.label.title} · ${this.pageName}`;
  }

  private show(...canvas: HTMLElement[]): void {
    const area = this.parts.block('area');
    // This list is fixed when it is taken, so it still holds the old canvases after they leave the
    // page. The empty canvas from the first markup is released in the same way.
    const before = area.querySelectorAll('canvas');
    area.replaceChildren(...canvas);
    for (const old of before) releaseCanvas(old);
  }

  private markStep(step: StudyStep | undefined): void {
    // Without a step the index is -1, which matches no button, and the chooser is set to an empty
    // value.
    markCurrent(this.stepButtons, step ? this.pdf.steps.indexOf(step) : -1, 'step');
    if (this.chooser) this.chooser.value = String(step?.page ?? '');
  }

  private showControls(state: 'busy' | 'ready'): void {
    const { parts, chooser } = this;
    const isBusy = state === 'busy';
    parts.button('previous').disabled = isBusy || this.page === 1;
    parts.button('next').disabled = isBusy || this.page === this.pdf.doc.numPages;
    parts.button('zoom').textContent = this.zoom === 2 ? 'Vừa màn hình' : 'Phóng to';
    setDisabled([parts.button('zoom'), ...(chooser ? [chooser] : [])], isBusy);
    if (isBusy) this.markStep(undefined);
  }

  /** The control that asked for the page lost the focus while it was disabled. */
  private showReady(focused: Element | null): void {
    this.showControls('ready');
    const isOurs = focused instanceof HTMLElement && this.view.contains(focused);
    // Someone who has put the focus elsewhere during the draw keeps it there. It is restored when
    // it fell to the body or stayed where it was.
    const hasMovedOn = document.activeElement !== document.body && document.activeElement !== focused;
    if (!isOurs || hasMovedOn) return;
    // A control can still be disabled after the draw, such as the next button on the last page.
    // The page area takes the focus then.
    (focused.matches(':disabled') ? this.parts.block('area') : focused).focus({ preventScroll: true });
  }
}
