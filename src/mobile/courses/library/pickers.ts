/** The way to a lesson: the courses, and one course's sessions. */

import type { LibrarySession, Listing } from '../../../provider/shared-demo/protocol';
import { elementIn, fill, partsOf } from '../../lessons/parts/elements';
import { flag, icon } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { naming } from '../../ui/own';
import { media } from '../connection';
import type { Position } from '../progress';

/**
 * With 30 matches there are three pages, the last holding 6.
 */
const sessionsPerPage = 12;

export function sessionTitle({ no, summary }: LibrarySession): string {
  return summary?.topic ? `Buổi ${no} · ${summary.topic}` : `Buổi ${no}`;
}

/**
 * Empty without a remembered position, when its course is not in the listing, or when a different
 * course is open. With no course chosen, the line appears for whichever listed course was last
 * studied.
 */
function resumeLine({ courses, programId }: Listing, last: Position | null): Html | '' {
  const course = courses.find((one) => one.programId === last?.programId);
  if (!last || !course || (programId && programId !== course.programId)) return '';
  // The page number is read for a PDF alone; a picture or a track gets fixed words.
  const place = { pdf: `Trang ${last.page}`, image: 'Học liệu dạng hình', audio: 'Bài nghe' }[last.kind];
  return html`<div class="course-start course-resume">
    <b ${naming(course.name)}>Đang học: ${course.name} · Buổi ${last.sessionNo} · ${place}</b>
    <button type="button" class="btn" data-course-resume>Học tiếp</button>
    <small>Vị trí được nhớ trên thiết bị này.</small>
  </div>`;
}

export function catalogueView(listing: Listing, last: Position | null): Html {
  const cards = listing.courses.map(
    ({ programId, name, sourceSessions }, index) =>
      html`<button type="button" class="cb-course cb-tone-${index % 3}" data-library-course="${programId}">
        <span class="body"><b data-no-translate>${name}</b> <small>${sourceSessions} buổi</small></span>${icon('chevron_right')}
      </button>`,
  );
  return html`${resumeLine(listing, last)}<div class="cb-courses">${cards}</div>`;
}

/** Searches and leafs on the device: the listing holds all of the course's sessions. */
export class SessionPicker {
  /**
   * The page and the search words outlive a redraw: show puts the words back into the field and
   * lists the same page, so returning from a lesson does not lose the place.
   */
  page = 1;
  query = '';

  constructor(private readonly body: HTMLElement) {}

  /**
   * Draws the frame once and leaves the matches and the count to renderLessonMatches. Typing then
   * replaces the matches alone, and the search field keeps its focus and caret.
   */
  show(listing: Listing, last: Position | null): void {
    const name = listing.courses.find(({ programId }) => programId === listing.programId)?.name;
    fill(
      this.body,
      html`<section class="course-picker" aria-label="Chọn buổi học">
        ${resumeLine(listing, last)}
        <div class="cb-card-head">
          <h3 tabindex="-1" data-no-translate>${name}</h3><span class="badge" aria-live="polite" data-part="count"></span>
        </div>
        <div class="course-search">
          <input type="search" data-library-lesson-search aria-label="Tìm buổi theo chủ đề" placeholder="Tìm chủ đề, nội dung hoặc số buổi" value="${this.query}" autocomplete="off">
          <button type="button" class="btn quiet" aria-label="Xóa tìm buổi" data-clear-lesson-query data-part="clear">Xóa</button>
        </div>
        <div class="course-picker" data-part="matches"></div>
        <button type="button" class="btn line" data-library-lesson="0">Tài liệu chung của khóa</button>
      </section>`,
    );
    this.renderLessonMatches(listing);
  }

  search(listing: Listing, query: string): void {
    // New words start again at page 1, as the old page number belonged to another set of matches.
    Object.assign(this, { query, page: 1 });
    this.renderLessonMatches(listing);
  }

  clear(listing: Listing): void {
    // Setting a field's value from code fires no input event, so the search is run by hand. The
    // focus moves to the field because the clear button hides itself once the query is empty.
    const field = elementIn(this.body, '[data-library-lesson-search]', HTMLInputElement);
    field.value = '';
    this.search(listing, '');
    field.focus();
  }

  turnTo(listing: Listing, page: number): void {
    // The number may lie outside the range; renderLessonMatches brings it back and stores the
    // corrected one.
    this.page = page;
    this.renderLessonMatches(listing);
    // The pressed pager button has just been replaced, so the focus needs a new home: the first
    // session on the new page. If there are no matches, this finds the button for general
    // documents, which stands after them. Scrolling is left to the next line.
    this.body.querySelector<HTMLElement>('[data-library-lesson]')?.focus({ preventScroll: true });
    this.body.scrollIntoView({ block: 'start' });
  }

  private renderLessonMatches({ sessions = [] }: Listing): void {
    const parts = partsOf(this.body);
    const matches = media().filterSessions(sessions, this.query);
    // At least one page even without matches; otherwise the next line would give page 0 and the
    // slice a negative start.
    const pages = Math.max(1, Math.ceil(matches.length / sessionsPerPage));
    // Keeps the page between 1 and the last. With 30 matches and page 5 asked, pages is 3, so page
    // becomes 3 and the slice runs from 24 to 36, giving the last 6.
    const page = Math.min(pages, Math.max(1, this.page));
    this.page = page;
    const shown = matches.slice((page - 1) * sessionsPerPage, page * sessionsPerPage);
    const none = html`<p class="empty">Không tìm thấy buổi phù hợp. Thử chủ đề khác hoặc xóa tìm kiếm.</p>`;
    const pager = html`<nav class="course-pager" aria-label="Nhóm buổi học">
      <button type="button" class="btn quiet" data-lesson-page="${page - 1}" ${flag('disabled', page === 1)}>← Nhóm trước</button>
      <span>Trang ${page}/${pages}</span>
      <button type="button" class="btn quiet" data-lesson-page="${page + 1}" ${flag('disabled', page === pages)}>Nhóm tiếp →</button>
    </nav>`;
    const list = html`<div class="course-sessions">${shown.map(sessionButton)}</div>`;
    fill(parts.block('matches'), html`${shown.length > 0 ? list : none}${pages > 1 ? pager : ''}`);
    // A query of spaces alone is worded as the full list here, while the clear button below still
    // shows, because there is something in the field to clear.
    parts.block('count').textContent = this.query.trim()
      ? `${matches.length} buổi phù hợp`
      : `${matches.length} buổi`;
    parts.block('clear').hidden = this.query === '';
  }
}

/**
 * A session may lack a summary or its content; the button then carries the title alone.
 */
function sessionButton(session: LibrarySession): Html {
  const content = session.summary?.content;
  return html`<button type="button" data-library-lesson="${session.no}">
    <span class="body"><b>${sessionTitle(session)}</b> ${content ? html`<small data-no-translate>${content}</small>` : ''}</span>${icon('chevron_right')}
  </button>`;
}
