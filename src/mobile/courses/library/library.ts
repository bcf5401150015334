/*
 * Runs the dialog in which a course and a session are chosen and their learning material is
 * opened. A load reads the filter controls, asks for a listing, and shows a catalogue, a session
 * picker or one lesson from it. The choose methods only set those controls and then load.
 * Lifetimes are nested: the view belongs to the dialog, while the open document and the player
 * belong to the view, so a new load ends both. Other modules of the library read the present
 * lesson and view from here and use the same object to store reading and listening positions.
 */
import type { Listing } from '../../../provider/shared-demo/protocol';
import { type Attempt, attemptWithin, type Scope, wanted } from '../../lessons/parts/attempt';
import { elementIn, fill } from '../../lessons/parts/elements';
import { html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { wholeSession } from '../catalogue';
import { shared, staffIdentity } from '../connection';
import { Modal, type Tone, writeStatus } from '../modal';
import type { NewPosition, Position } from '../progress';
import { type Lesson, lessonOf } from './lesson';
import { lessonView } from './lesson-view';
import { catalogueView, SessionPicker, sessionTitle } from './pickers';

/**
 * The class finds its controls by these data attributes. Both selects are left empty here because
 * fillFilters writes their options from the listing.
 */
const frame = html`<div class="course-frame">
  <div class="viewer-head">
    <div class="body"><h2>Học liệu theo buổi</h2><small class="muted">Chọn buổi để nghe bài hoặc mở tài liệu.</small></div>
    <button type="button" class="btn quiet" aria-label="Đóng kho học liệu" data-library-close>Đóng</button>
  </div>
  <div class="viewer-body">
    <details class="fold quiet-fold course-fold course-context-options" open>
      <summary>Đổi khóa hoặc buổi</summary>
      <div class="course-filters">
        <label>Khóa học<select data-library-program></select></label>
        <label>Buổi<select aria-label="Buổi học" data-library-session disabled></select></label>
        <label>Tìm học liệu<input type="search" aria-label="Tìm tệp trong khóa" placeholder="Tên bài hoặc tài liệu" data-library-q autocomplete="off"></label>
        <button type="button" class="btn line" data-library-search>Tìm</button>
      </div>
    </details>
    <div class="course-body" data-library-body></div>
  </div>
  <p class="cb-status course-status" role="status" data-library-status></p>
</div>`;

/** The open dialog. A listing lasts until the next load, and takes its document and its player with it. */
export class Library implements Scope {
  /**
   * Taken once, when the dialog is made. If the present identity comes to differ from it, still()
   * turns false and no new load starts.
   */
  private readonly owner = staffIdentity();
  /**
   * The progress store is optional. Without it the two reading methods below give null and
   * remember does nothing, so callers need no check of their own.
   */
  private readonly positions = globalThis.QuiloCourseProgress?.createStore(
    // A web view may refuse even the look at its storage; the store forgives a failing call.
    {
      getItem: (key) => localStorage.getItem(key),
      setItem: (key, value) => localStorage.setItem(key, value),
    },
    () => (this.owner === staffIdentity() ? this.owner : ''),
  );
  readonly modal = new Modal('course-library-dialog', 'Kho học liệu theo khóa', frame);
  readonly dialog = this.modal.dialog;
  readonly signal = this.modal.signal;
  readonly still = (): boolean => !this.signal.aborted && this.owner === staffIdentity();

  readonly program = elementIn(this.dialog, '[data-library-program]', HTMLSelectElement);
  readonly session = elementIn(this.dialog, '[data-library-session]', HTMLSelectElement);
  readonly query = elementIn(this.dialog, '[data-library-q]', HTMLInputElement);
  readonly body = elementIn(this.dialog, '[data-library-body]', HTMLElement);
  readonly picker = new SessionPicker(this.body);

  /**
   * Begins with no courses, so hasCourse, hasSession and fillFilters can read it before the first
   * load has answered.
   */
  listing: Listing = { courses: [] };
  /**
   * Set only when a lesson is rendered, and undefined during a load. Code that has awaited
   * something compares it by identity to learn whether its lesson is still the one on show.
   */
  lesson: Lesson | undefined;
  /** The present load, and then the life of what it brought. */
  view: Attempt = attemptWithin(this);
  document: Attempt | undefined;
  /**
   * Written by playerFor, which cancels the former attempt before it puts the next one here.
   */
  playing: Attempt | undefined;

  message(words: string, tone: Tone = ''): void {
    writeStatus(elementIn(this.dialog, '[data-library-status]', HTMLElement), words, tone);
  }

  /** Closes the open document and stops the player. */
  clearStage(): void {
    this.document?.cancel();
    this.playing?.cancel();
  }

  /** The life of the next document, which takes the place of the open one. */
  nextDocument(): Attempt {
    this.clearStage();
    // Made within the view and not within the dialog, so that the next load also ends the
    // document.
    this.document = attemptWithin(this.view);
    return this.document;
  }

  lastPosition(): Position | null {
    return this.positions?.last() ?? null;
  }

  savedPosition({ programId, sessionNo }: Lesson, itemId: string): Position | null {
    return this.positions?.get(programId, sessionNo, itemId) ?? null;
  }

  remember({ programId, sessionNo }: Lesson, place: Omit<NewPosition, 'programId' | 'sessionNo'>): void {
    this.positions?.save({ programId, sessionNo, ...place });
  }

  hasCourse(programId: string): boolean {
    return this.listing.courses.some((course) => course.programId === programId);
  }

  /**
   * A listing may carry no sessions. The comparison with true turns that case into false.
   */
  hasSession(sessionNo: number): boolean {
    return this.listing.sessions?.some(({ no }) => no === sessionNo) === true;
  }

  chooseCourse(programId: string): Promise<boolean> {
    // The picker keeps its page and search text between showings, and those of the former course
    // would not fit the new one.
    Object.assign(this.picker, { page: 1, query: '' });
    this.program.value = programId;
    // Cleared before the load, which would otherwise send the former course's session number with
    // the new course.
    Object.assign(this.session, { value: '', disabled: true });
    return this.load();
  }

  /** Session 0 holds the course's own documents. */
  chooseSession(sessionNo: number): Promise<boolean> {
    // A select accepts only a value among its options, so the course's listing has to be loaded
    // first. Asking for session 7 where there is no such option leaves the value empty, and the
    // load then asks for no session.
    this.session.value = String(sessionNo);
    // Text left from an earlier search would narrow the session's listing.
    this.query.value = '';
    return this.load();
  }

  /** True when the listing shows; false after a failure, or when a newer load has overtaken this one. */
  async load(page = 1): Promise<boolean> {
    if (this.modal.isHeld || !this.still()) return false;
    if (!(await this.modal.mayDiscard())) {
      // The reader chose to keep what is open, but the select may already show another session.
      // With lesson 3 open and 5 just selected, this puts 3 back.
      this.fillFilters(String(this.lesson?.sessionNo ?? ''));
      return false;
    }
    // Ends the open document, the player and any load still waiting. The waiting load then finds
    // its own view ended in the catch below and leaves the message to this one.
    this.view.cancel();
    const view = attemptWithin(this);
    Object.assign(this, { view, lesson: undefined });
    this.message('Đang tải danh mục…');
    this.body.replaceChildren();
    // Read once, so that each page asked for below belongs to the same question even if the
    // controls change meanwhile.
    const filters = { programId: this.program.value, sessionNo: this.session.value, q: this.query.value };
    const askPage = (page: number) => wanted(view, shared().courseRequest({ ...filters, page }));
    try {
      let listing = await askPage(page);
      // Numbered sessions are gathered from all their pages and then presented as page 1 of 1. The
      // values '' and '0' both become 0 here and keep the single page that was asked for.
      if (Number(filters.sessionNo) > 0 && listing.items) {
        const items = await wholeSession(listing, askPage, {
          changed: 'Danh mục vừa thay đổi. Vui lòng tìm lại.',
          incomplete: 'Danh mục buổi chưa đủ. Vui lòng tìm lại.',
        });
        listing = { ...listing, items, page: 1, pages: 1 };
      }
      this.listing = listing;
      this.render(filters.sessionNo, filters.q);
      this.message(listing.items ? '' : 'Chọn khóa để xem học liệu.');
      return true;
    } catch (error) {
      if (!view.still()) return false;
      this.message(messageOf(error), 'failure');
      // "Tìm" is the way to try again.
      this.filterFold.open = true;
      return false;
    }
  }

  private get filterFold(): HTMLDetailsElement {
    return elementIn(this.dialog, '.course-context-options', HTMLDetailsElement);
  }

  /**
   * Chooses among three views. No items means no course is open yet, so the catalogue shows; items
   * with neither session nor search text bring the picker; anything else is shown as a lesson.
   */
  private render(sessionNo: string, query: string): void {
    const { listing, body } = this;
    this.fillFilters(sessionNo);
    if (!listing.items) {
      fill(body, catalogueView(listing, this.lastPosition()));
    } else if (sessionNo === '' && !query.trim()) {
      this.picker.show(listing, this.lastPosition());
    } else {
      // A search across the course has no session, and Number('') makes it 0.
      this.lesson = lessonOf(listing, Number(sessionNo));
      fill(body, lessonView(listing, this.lesson, query));
    }
    body.parentElement?.scrollTo(0, 0);
    // The control that asked has gone, or is folded away.
    const start = body.querySelector('h3') ?? this.filterFold.querySelector('summary');
    if (listing.items) start?.focus({ preventScroll: true });
  }

  private fillFilters(sessionNo: string): void {
    const { program, session, listing } = this;
    // The listing's own course wins over the select. This must be read before the options are
    // replaced below, because that loses the select's present value.
    const programId = listing.programId || program.value;
    const courses = listing.courses.map(
      (one) => html`<option value="${one.programId}" data-no-translate>${one.name}</option>`,
    );
    fill(program, html`<option value="">Chọn khóa học</option>${courses}`);
    program.value = programId;
    const sessions = listing.sessions?.map(
      (one) => html`<option value="${one.no}">${sessionTitle(one)}</option>`,
    );
    fill(
      session,
      html`<option value="">Chọn buổi học</option><option value="0">Tài liệu chung của khóa</option>${sessions}`,
    );
    // The value can be set only now that its option exists. Without a course there are no sessions
    // to choose, so the select stays disabled.
    Object.assign(session, { value: sessionNo, disabled: !programId });
    this.filterFold.open = !programId;
  }
}
