/** The PDF reader. A reviewed lesson leads its reader from activity to activity; any other document is leafed through. */

import { sha256Of } from '../../../common/sha256';
import { openPdf, type PdfDocument } from '../../../runtime/pdf';
import type { StudyStep } from '../../courses/tables';
import { courseMedia } from '../load-script';
import { type Attempt, attemptWithin, wanted } from '../parts/attempt';
import { markCurrent, sayOrHide, setDisabled, watchWidth } from '../parts/elements';
import { nearestStepPage, stepAt } from '../parts/study-steps';
import type { Opened } from '../viewer/file';
import type { Viewer } from '../viewer/frame';
import { createPageStore, deviceStorage } from '../viewer/memory';
import { type Start, startOf } from './binding';
import { backward, forward, hintsOf, type Place } from './guidance';
import { type Controls, layOutReader } from './layout';
import { displayWidth, panelList, panelsOf, releaseCanvas, wholePage } from './page';

/** Fails, with nothing of the document shown, when it cannot be read or is not the one that was asked for. */
export async function showPdf(
  viewer: Viewer,
  bytes: Uint8Array<ArrayBuffer>,
  file: Opened,
  title: string,
): Promise<void> {
  // None of the three needs another's result, so they start together. If one fails, showPdf fails
  // before a Reader exists.
  const opening = Promise.all([openPdf(bytes, viewer.signal), sha256Of(bytes), courseMedia()]);
  const [doc, pdfSHA, media] = await wanted(viewer, opening);
  const pages = doc.numPages;
  const pageStore = createPageStore(deviceStorage(), viewer.owner);
  // Guide, practice and stored place are all looked up by the hash of the bytes, so a changed file
  // finds none of those kept for the old one. startOf may throw, and must therefore run before the
  // Reader lays anything out.
  const start = startOf({ sha: pdfSHA, size: bytes.length, pages }, file, {
    guide: media?.documentGuide(pdfSHA) ?? null,
    practice: globalThis.QuiloMaterialLessons?.practiceGuide(pdfSHA, file.practiceTarget) ?? null,
    page: pageStore.get(pdfSHA, pages),
    allPages: pageStore.getMode(pdfSHA, pages),
  });
  // A practice borrows another lesson's document. Where that lesson was left stays as it is.
  const remember = (page: number, allPages?: boolean) =>
    file.practiceTarget === undefined && pageStore.save(pdfSHA, page, pages, allPages);
  // A first page that cannot be drawn does not make this fail: draw catches that itself and offers
  // another try.
  await new Reader(viewer, doc, title, start, remember).begin();
}

/**
 * Passes itself as the Place to backward, forward and hintsOf, so they read the current page and
 * mode. A change of page goes through turnTo, which calls draw; zoom, retry and a new width call
 * draw directly and keep the page.
 */
class Reader implements Place {
  readonly steps: readonly StudyStep[];
  readonly pages: number;
  page: number;
  followSteps: boolean;
  /**
   * Holds until the first turn of a page, so a redraw after a change of width still shows the
   * resume hint.
   */
  private resumed: boolean;
  private zoom: 1 | 2 = 1;
  /**
   * The newest attempt. The next draw cancels it before starting its own.
   */
  private drawing: Attempt | undefined;
  private readonly controls: Controls;

  constructor(
    private readonly viewer: Viewer,
    private readonly doc: PdfDocument,
    private readonly title: string,
    private readonly start: Start,
    private readonly remember: (page: number, allPages?: boolean) => void,
  ) {
    this.steps = start.guide?.steps ?? [];
    this.pages = doc.numPages;
    this.page = start.page;
    this.followSteps = start.followSteps;
    this.resumed = start.resumed;
    this.controls = layOutReader(viewer, start, this.pages);
  }

  async begin(): Promise<void> {
    const { viewer, controls } = this;
    const pressed = (
      button: HTMLElement,
      answer: () => Promise<void>,
      failure = 'Chưa hiển thị được trang.',
    ) => viewer.on(button, 'click', () => answer().catch(() => viewer.say(failure, 'failure')));
    // The target is worked out at the click, from the page of that moment, not when the handler is
    // attached.
    pressed(controls.previous, () => this.turnTo(backward(this).target));
    pressed(controls.next, () => this.turnTo(forward(this).target));
    pressed(controls.retry, () => this.draw());
    pressed(controls.zoomButton, () => this.switchZoom(), 'Chưa phóng to được trang.');
    pressed(controls.restart, () => this.turnTo(this.firstPage), 'Chưa mở được đầu bài.');
    pressed(controls.modeButton, () => this.switchMode(), 'Chưa đổi được cách xem. Chọn Thử lại.');
    for (const [index, button] of controls.stepButtons.entries()) {
      pressed(button, () => this.openStep(index), 'Chưa mở được trang hoạt động.');
    }
    viewer.on(controls.returnButton, 'click', () => viewer.close());
    // Option values are indexes into the steps, so value 2 presses the third button, and the list
    // and the buttons share one handler.
    viewer.on(controls.stepSelect, 'change', () =>
      controls.stepButtons[Number(controls.stepSelect.value)]?.click(),
    );
    // Called without a picture, show empties the area and frees the canvases that were in it.
    viewer.signal.addEventListener('abort', () => this.show());

    // Gives the arrows their labels and the hints their text before the first page arrives;
    // showBusy sets neither.
    this.showPlace();
    // A new width can change the choice between panels and whole page as well as the size, so the
    // page is drawn anew, not stretched.
    watchWidth(controls.area, viewer.signal, () => this.draw());
    await this.draw();
  }

  /**
   * With a guide but all pages in view, the beginning is page 1; otherwise it is the startPage
   * that startOf chose. The answer can therefore change with the mode.
   */
  private get firstPage(): number {
    return this.start.guide && !this.followSteps ? 1 : this.start.startPage;
  }

  private openStep(index: number): Promise<void> {
    // Set before the turn, because draw reads the mode to choose panels and to store it.
    this.followSteps = true;
    return this.turnTo(this.steps[index]?.page);
  }

  private switchMode(): Promise<void> {
    this.followSteps = !this.followSteps;
    // The current page may lie between two activities, so going back to them moves to the nearest
    // one. Going to all pages stays where it is.
    return this.turnTo(this.followSteps ? nearestStepPage(this.steps, this.page) : this.page);
  }

  private switchZoom(): Promise<void> {
    this.zoom = this.zoom === 1 ? 2 : 1;
    this.controls.zoomButton.textContent = this.zoom === 1 ? 'Phóng to' : 'Vừa màn hình';
    return this.draw();
  }

  private async turnTo(page: number | undefined): Promise<void> {
    // An arrow at either end has no target, and then nothing changes.
    if (page === undefined) return;
    this.page = page;
    this.resumed = false;
    await this.draw();
    // Waits for the draw, so that the old page does not jump while the new one is being prepared.
    this.controls.area.scrollTo(0, 0);
  }

  /** Only the newest draw finishes. */
  private async draw(): Promise<void> {
    // Takes the page now, since this.page may move on during the wait; the messages and the stored
    // place must name the page that was drawn.
    const { viewer, controls, page, pages } = this;
    this.drawing?.cancel();
    const drawing = attemptWithin(viewer);
    this.drawing = drawing;
    this.showBusy();
    try {
      // The old picture stays in view until the new one is complete.
      this.show(await wanted(drawing, this.picture(drawing)));
      viewer.say(`Trang ${page} / ${pages}`);
      // Reached only after a successful draw, so a page that failed is not remembered. Without a
      // guide there is no mode to store.
      this.remember(page, this.start.guide ? !this.followSteps : undefined);
      controls.resumeHint.hidden = !this.resumed;
      this.markStep(stepAt(this.steps, page));
    } catch {
      // A cancelled draw must stop here: the lines below would end the busy state that belongs to
      // the newer one.
      if (!drawing.still()) return;
      // Removes the previous page, which would otherwise stand under a message about another one.
      this.show();
      viewer.say(`Chưa mở được trang ${page}. Chọn Thử lại.`, 'failure');
      controls.retry.hidden = false;
    }
    controls.area.setAttribute('aria-busy', 'false');
    // Runs after failure too, so that the reader can move away from a page that does not open. It
    // also settles whether returnButton is hidden, which the next line depends on.
    this.showPlace();
    viewer.refocus(controls.returnButton.hidden ? controls.area : controls.returnButton);
  }

  private async picture(attempt: Attempt): Promise<HTMLElement> {
    const { guide } = this.start;
    const page = await wanted(attempt, this.doc.getPage(this.page));
    const areaWidth = this.controls.area.clientWidth;
    // An area 312 wide gives 296, and 592 when zoomed. The zoom outlasts a page turn.
    const width = displayWidth(areaWidth) * this.zoom;
    const drawing = { page, title: this.title, width, signal: attempt.signal };
    // Without usable panels for this page and width, panelsOf gives undefined and the whole page
    // is drawn.
    const panels = guide && this.followSteps ? panelsOf(guide, this.page, areaWidth) : undefined;
    return panels ? panelList(drawing, panels) : wholePage(drawing);
  }

  private show(...picture: HTMLElement[]): void {
    const { area } = this.controls;
    // This list is a fixed one, so it still holds the old canvases after they have left the area,
    // and does not pick up the new ones.
    const before = area.querySelectorAll('canvas');
    area.replaceChildren(...picture);
    for (const canvas of before) releaseCanvas(canvas);
  }

  private showBusy(): void {
    const { area, previous, next, zoomButton, modeButton, retry, resumeHint } = this.controls;
    area.setAttribute('aria-busy', 'true');
    this.viewer.say(`Đang mở trang ${this.page} / ${this.pages}…`);
    this.markStep(undefined);
    // showPlace enables these again. The activity buttons stay usable, so a choice made meanwhile
    // starts a newer draw.
    setDisabled([previous, next, zoomButton, modeButton], true);
    retry.hidden = true;
    resumeHint.hidden = true;
  }

  private markStep(step: StudyStep | undefined): void {
    // Steps are found by identity, so the step must come from this.steps itself. No step gives -1,
    // which marks no button and empties the select.
    const index = step ? this.steps.indexOf(step) : -1;
    markCurrent(this.controls.stepButtons, index, 'step');
    this.controls.stepSelect.value = index < 0 ? '' : String(index);
  }

  private showPlace(): void {
    const { controls } = this;
    for (const [button, { target, label }] of [
      [controls.previous, backward(this)],
      [controls.next, forward(this)],
    ] as const) {
      button.disabled = target === undefined;
      button.setAttribute('aria-label', label);
    }
    setDisabled([controls.zoomButton, controls.modeButton], false);
    controls.modeButton.textContent = this.followSteps ? 'Xem mọi trang' : 'Theo hoạt động';
    controls.restart.hidden = this.page === this.firstPage;
    const hints = hintsOf(this);
    sayOrHide(controls.activityHint, hints.position);
    sayOrHide(controls.activityHelp, hints.paper);
    sayOrHide(controls.nextHint, hints.next);
    controls.returnButton.hidden = !hints.isDone;
  }
}
