/** A session as a study page: where to begin, then its listening, pictures and documents, then what only staff compare. */

import type { Listing } from '../../../provider/shared-demo/protocol';
import { badge, flag } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { media } from '../connection';
import { fileTable } from './file-table';
import { firstPreview, type Lesson, testSetOf } from './lesson';
import { setBlock } from './listening/set-block';
import { fold, lessonSteps } from './reading/study-strip';

/**
 * Takes the listing for what surrounds the session (neighbours, pages, teacher's rows) and the
 * lesson for its sorted files. Blocks that have nothing to show come back as an empty string, so
 * they can stand in the template unconditionally.
 */
export function lessonView(listing: Listing, lesson: Lesson, query: string): Html {
  const { items, audioSets, documents, guide } = lesson;
  // An empty session may point to another one for practice, but an empty search result must not:
  // it falls through to the message about the filter. A query of blanks counts as no search.
  const practice = items.length === 0 && !query.trim() && practiceBlock(listing, lesson);
  if (practice) return html`${header(listing, lesson)}${practice}`;
  const table = fileTable(lesson, documents);
  // Fewer documents than items means that some files were placed elsewhere or left out above. A
  // deck with its PDF preview makes two items but one document, so the full table is offered.
  const hasMore = audioSets.length > 0 || documents.length < items.length;
  return html`${header(listing, lesson)}
    ${notes(lesson)}
    ${guide ? lessonSteps(lesson, guide) : startGroup(lesson)}
    <p class="course-count"><span>${countLine(listing, lesson)}</span>${badge('Bản nháp')}</p>
    ${audioSets.map((set) => setBlock(lesson, set))}
    ${imageBlock(lesson)}
    ${guide && table ? fold('Phiếu luyện tập và tải tệp', table) : table}
    ${items.length === 0 ? html`<p class="empty">Chưa có tệp phù hợp bộ lọc.</p>` : ''}
    ${hasMore ? fold(`Tệp gốc và đối chiếu (${items.length})`, fileTable(lesson, items, 'sources')) : ''}
    ${teacherNotes(listing, lesson)}
    ${pager(listing)}
    ${unavailable(listing)}`;
}

/**
 * Steps by place in the list, not by number: with sessions 1, 2 and 4, one step on from 2 gives 4.
 * A step past either end reads outside the array and gives undefined, which disables the button in
 * the header.
 */
export function neighbourOf({ sessions = [], session }: Listing, step: number): number | undefined {
  const place = sessions.findIndex(({ no }) => no === session?.no);
  // Without this check an unknown session, at place -1, would lead to the first session on a step
  // forward.
  return place < 0 ? undefined : sessions[place + step]?.no;
}

function header(listing: Listing, { programId }: Lesson): Html | '' {
  const { session } = listing;
  if (!session) return '';
  const { topics, contents } = media().sessionOverview(programId, session);
  const stepButton = (step: number, label: string) =>
    html`<button type="button" class="btn quiet" data-session-step="${step}" ${flag('disabled', neighbourOf(listing, step) === undefined)}>${label}</button>`;
  return html`<div class="course-lesson-head">
    <div>
      <h3 tabindex="-1" data-lesson-title>${topics.length > 0 ? `Buổi ${session.no} · ${topics.join(' / ')}` : `Buổi ${session.no}`}</h3>
      ${contents.length > 0 ? html`<p class="muted">Trong giáo trình: ${contents.join(' / ')}</p>` : ''}
    </div>
    <nav class="course-pager" aria-label="Chuyển buổi học">${stepButton(-1, '← Buổi trước')}${stepButton(1, 'Buổi tiếp →')}</nav>
  </div>`;
}

function practiceBlock({ session, sessions = [] }: Listing, { programId }: Lesson): Html | undefined {
  const reference = media().practiceReference(programId, session);
  // The reference is dropped unless its session is in this listing, since the button could not
  // lead there otherwise.
  if (!reference || !sessions.some(({ no }) => no === reference.sessionNo)) return undefined;
  return html`<div class="course-start">
    <h4>${reference.title}</h4>
    <p>${reference.description}</p>
    <div class="course-buttons">
      <button type="button" class="btn" data-library-lesson="${reference.sessionNo}" data-library-practice-page="${reference.page}">${reference.label}</button>
    </div>
  </div>`;
}

function notes(lesson: Lesson): Html {
  const { guide, audioSets, items } = lesson;
  const test = testSetOf(lesson)?.test;
  const noAudio = html`<b>Phần nghe chưa sẵn sàng.</b> Bạn vẫn có thể xem sách và luyện chữ; các bài “Listen” cần âm thanh đi kèm.`;
  // The guide's own notice comes before the general one about missing audio; an empty notice falls
  // through to it.
  const readiness = guide?.notice || (lesson.lacksPhonicsAudio ? noAudio : '');
  // Hints that do not apply stay in the array as false or undefined and are turned into empty
  // strings when rendered.
  const hints = [
    audioSets.some(({ reference }) => reference) &&
      'Bài nghe của buổi được hiển thị trước. Mục luyện thêm được thu gọn để bạn mở khi cần.',
    test &&
      `Mở sách bài tập ở Test ${test} trước khi nghe. Bài nghe chạy lần lượt từ giới thiệu đến Part 5; có thể chọn riêng từng phần.`,
    items.some(media().gameFragment) &&
      'Trò chơi trong nguồn chưa có bản chạy trên LMS. Các tài nguyên rời của trò chơi được giữ trong Tệp gốc và đối chiếu.',
  ];
  return html`${readiness ? html`<p class="course-note">${readiness}</p>` : ''}
    ${hints.map((hint) => (hint ? html`<p class="cb-footnote">${hint}</p>` : ''))}`;
}

/**
 * Offers at most two buttons, the first of them styled as the main one. There is no group for
 * session 0 or when there is neither listening, book nor picture.
 */
function startGroup(lesson: Lesson): Html | '' {
  const [book, image] = [firstPreview(lesson), lesson.images[0]];
  // A reference set is extra practice, so it is passed over as a starting point.
  const audio = lesson.audioSets.find(({ reference }) => !reference);
  if (!lesson.sessionNo || !(book || audio || image)) return '';
  // In a Test the learner needs the workbook open before listening, so the book leads if there is
  // one that can be shown.
  const bookFirst = Boolean(book && testSetOf(lesson));
  // The labels are chosen here for the order that the buttons get below; change the two together.
  // A picture stands in when there is no book.
  const choices = [
    audio &&
      ([html`data-audio-all="${audio.id}"`, bookFirst ? 'Tiếp: nghe bài' : 'Bắt đầu: nghe bài'] as const),
    book &&
      ([
        html`data-library-preview="${book.id}"`,
        bookFirst || !audio ? 'Bắt đầu: xem bài' : 'Tiếp: xem bài',
      ] as const),
    !book && image && ([html`data-library-image="${image.id}"`, 'Xem học liệu dạng hình'] as const),
  ].flatMap((choice) => (choice ? [choice] : []));
  // With a Test, audio "Tiếp" and book "Bắt đầu" are reversed so that the book comes first.
  // Without one, audio already leads. Reversing in place is harmless, as flatMap has just made the
  // array.
  const buttons = (bookFirst ? choices.reverse() : choices).map(
    ([action, label], index) =>
      html`<button type="button" class="btn ${index > 0 ? 'line' : ''}" ${action}>${label}</button>`,
  );
  return html`<div class="course-start" role="group" aria-label="Bắt đầu buổi học">
    <div class="course-buttons">${buttons}</div>
    <p>${startHint(lesson, bookFirst, audio !== undefined)}</p>
  </div>`;
}

/**
 * The order of the checks matters: missing phonics audio outranks the advice to listen inside the
 * book.
 */
function startHint({ lacksPhonicsAudio }: Lesson, bookFirst: boolean, hasAudio: boolean): string {
  if (lacksPhonicsAudio) return 'Xem bài trước. Tải tệp nếu cần in phiếu luyện chữ.';
  if (bookFirst) return 'Mở đúng trang bài học, rồi nghe ngay trong sách.';
  return hasAudio
    ? 'Nghe liên tục hoặc chọn riêng đoạn cần nghe.'
    : 'Mở tài liệu để xem bài. Phiếu bài tập có thể tải và in.';
}

function countLine({ page = 1, pages = 1 }: Listing, { images, audioSets, documents }: Lesson): string {
  const references = audioSets.filter(({ reference }) => reference).length;
  const hasAudio = audioSets.length > 0;
  // Three sets with one reference among them read "2 bài nghe" and "1 bộ nghe tham khảo". The
  // document count is shown even at zero, and says "khác" where listening is counted before it.
  const counts = [
    images.length > 0 && `${images.length} hình`,
    hasAudio && `${audioSets.length - references} bài nghe`,
    references > 0 && `${references} bộ nghe tham khảo`,
    hasAudio ? `${documents.length} tài liệu khác` : `${documents.length} tài liệu`,
    pages > 1 && `Trang ${page}/${pages}`,
  ];
  // Entries that are false drop out here, while "0 tài liệu" stays because it is a non-empty
  // string.
  return counts.filter(Boolean).join(' · ');
}

/**
 * The count covers all pictures of the lesson, but the button names the first as the place to
 * open.
 */
function imageBlock({ images }: Lesson): Html | '' {
  if (!images[0]) return '';
  return html`<div class="course-set course-images">
    <h4>Học liệu dạng hình · ${images.length} hình</h4>
    <button type="button" class="btn quiet" data-library-image="${images[0].id}">Xem hình</button>
  </div>`;
}

/**
 * The keys are column letters in a source row's content. The same letter differs between the two
 * tables: D is the class content here and the topic in the other, so a wrong choice would mislabel
 * the notes.
 */
const childrensColumns = { C: 'Chủ đề', D: 'Nội dung trên lớp', E: 'Bài tập và hoạt động' };
const otherColumns = {
  D: 'Chủ đề',
  E: 'Nội dung trên lớp',
  F: 'Ghi chú / bài tập',
  G: 'Hoạt động / bài tập',
  H: 'Hoạt động gợi ý',
  I: 'Kiểm định',
};

function teacherNotes({ session }: Listing, { programId }: Lesson): Html | '' {
  // The pattern accepts P01 to P13; P14 and anything else take the other columns. The notes follow
  // the order in which the table lists its letters.
  const columns = Object.entries(/^P(0[1-9]|1[0-3])$/.test(programId) ? childrensColumns : otherColumns);
  // Blank cells are skipped, and a row with no filled column yields no block, so a session without
  // notes gets no empty fold.
  const blocks = (session?.sourceRows ?? []).flatMap(({ content = {} }) => {
    const lines = columns
      .filter(([letter]) => content[letter]?.trim())
      .map(
        ([letter, label]) => html`<p><b>${label}:</b> <span data-no-translate>${content[letter]}</span></p>`,
      );
    return lines.length > 0 ? [html`<div class="course-teacher-note">${lines}</div>`] : [];
  });
  return blocks.length > 0 ? fold(`Hướng dẫn giảng dạy · Buổi ${session?.no}`, blocks) : '';
}

/**
 * A listing that states no pages counts as page 1 of 1 and gets no pager. The buttons carry the
 * target page, and at either end the one that would leave the range is disabled.
 */
function pager({ page = 1, pages = 1 }: Listing): Html | '' {
  if (pages <= 1) return '';
  return html`<div class="course-pager">
    <button type="button" class="btn quiet" data-library-page="${page - 1}" ${flag('disabled', page <= 1)}>← Trước</button>
    <button type="button" class="btn quiet" data-library-page="${page + 1}" ${flag('disabled', page >= pages)}>Sau →</button>
  </div>`;
}

/**
 * Sources that the listing names as unavailable are shown by their cells and status, without a
 * button, since there is no file to open.
 */
function unavailable({ unavailable: sources = [] }: Listing): Html | '' {
  const lines = sources.map(
    ({ sourceCells, sourceStatus }) => html`<p>${sourceCells.join(', ')} · ${sourceStatus}</p>`,
  );
  return lines.length > 0 ? fold(`${lines.length} nguồn chưa có tệp tải`, lines) : '';
}
