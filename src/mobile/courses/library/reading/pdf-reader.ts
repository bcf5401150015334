/** Opens a PDF with what is reviewed for exactly its bytes: a guide's steps, a workbook's Test, a worksheet's words. */

import type { LibraryItem } from '../../../../provider/shared-demo/protocol';
import { openPdf } from '../../../../runtime/pdf';
import { wanted } from '../../../lessons/parts/attempt';
import { bytesOf } from '../../../lessons/viewer/file';
import { type Html, html } from '../../../ui/html';
import { media } from '../../connection';
import type { StudyGuide } from '../../tables';
import { isPdf, itemOf, type Lesson, reviewedSupportDocument } from '../lesson';
import { type InLesson, setOf } from '../listening/listening';
import { NotReviewed, openDocument } from './document-view';
import { PdfPages, pagesBlock } from './pdf-pages';
import { connectReaderAudio, type ReaderAudio, readerAudioBlock } from './reader-audio';
import { fold, readerSteps } from './study-strip';

/**
 * What was found for this file: the steps, the page to start on, the listening and the
 * instructions. A plain PDF has no guide, audio or guidance, and just opens at a page.
 */
interface Binding {
  readonly guide: StudyGuide | null;
  readonly page: number;
  readonly audio: ReaderAudio | undefined;
  /** How to do a worksheet. */
  readonly guidance: string | undefined;
}

/**
 * The binding is settled before the view is made, so a failed check leaves no half-open document.
 * Once the pages object exists the listening is connected to it, and the first page is drawn last.
 */
export async function openPdfItem(place: InLesson, id: string, button: HTMLButtonElement): Promise<void> {
  const { library, lesson } = place;
  const item = itemOf(lesson, id);
  if (!item || !isPdf(item)) return;
  await openDocument(place, {
    item,
    button,
    waiting: 'Đang mở tài liệu…',
    progress: (percent) => `Đang mở tài liệu: ${percent}%`,
    failure: 'Không mở được PDF. Bạn có thể thử lại hoặc tải tệp.',
    async show({ blob, sha256 }, scope, stage) {
      const binding = bindingOf(place, item, sha256, button.dataset);
      const label = media().documentLabel(item.name, item.id);
      const view = stage('pdf', label.title, html`${aboveThePages(lesson, item, binding)}${pagesBlock}`);
      const doc = await wanted(scope, openPdf(await bytesOf(blob), scope.signal));
      const pages = new PdfPages(view, scope, {
        doc,
        label,
        steps: binding.guide?.steps ?? [],
        // Each finished page becomes the remembered position. The hash is stored with it so that
        // bindingOf can later tell whether the page number still belongs to the same bytes.
        drawn: (page) => library.remember(lesson, { itemId: id, kind: 'pdf', page, sha256 }),
        failed: () => library.message('Không hiển thị được trang PDF. Bạn vẫn có thể tải tệp.', 'failure'),
      });
      if (binding.audio) connectReaderAudio(place, binding.audio, pages);
      library.message('Đã mở tài liệu.');
      // The first page is turned to after the success message, so that if drawing fails, the
      // failure message is the one that stays.
      await pages.turnTo(binding.page);
    },
  });
}

/**
 * Looks up everything by the hash of the fetched bytes as well as by lesson, so a changed file
 * under the same id does not inherit the old steps or tracks. It may also replace a set in
 * lesson.audioSets.
 */
function bindingOf(
  { library, lesson }: InLesson,
  item: LibraryItem,
  sha256: string,
  asked: DOMStringMap,
): Binding {
  const { items, programId, sessionNo } = lesson;
  const rules = media();
  const guide = rules.studySteps(items, programId, sessionNo, sha256);
  // The button carries the index of a step. If one was asked for but there is no guide, or no step
  // at that index, the opening stops instead of falling back to another page.
  const step = asked.studyStep === undefined ? undefined : guide?.steps[Number(asked.studyStep)];
  if (asked.studyStep !== undefined && !step) throw new NotReviewed('Bài học đã thay đổi.');
  if (asked.studySupport !== undefined && !reviewedSupportDocument(lesson, item.id, sha256)) {
    throw new NotReviewed('Phiếu đánh giá đã thay đổi; cần đối chiếu lại nguồn.');
  }
  const saved = library.savedPosition(lesson, item.id);
  const workbook = rules.lessonDocument(item, programId, sessionNo, sha256, saved);
  const worksheet = rules.worksheetAudio(item, programId, sessionNo, sha256, lesson.audioSets);
  // The asked step wins, then the workbook's page, then the saved page if the bytes are the same,
  // and last page 1. A step on page 5 beats a workbook page 12; a saved page 8 with another hash
  // is passed over.
  const page = step?.page ?? workbook?.page ?? (saved?.sha256 === sha256 ? saved.page : 1);
  if (worksheet) {
    const { setId, tracks, label, guidance } = worksheet;
    // The worksheet's tracks go into a copy of the set, and the lesson gets a new list with that
    // copy in it.
    lesson.audioSets = lesson.audioSets.map((set) => (set.id === setId ? { ...set, tracks } : set));
    // Looked up after the replacement, because the reader's listening recognises its player by the
    // very set object.
    const set = setOf(lesson, setId);
    return { guide, page, audio: set && { set, label }, guidance };
  }
  // Without a workbook nothing matches. With one for Test 2, the first set for Test 2 that is not
  // a reference is taken.
  const set = lesson.audioSets.find(
    ({ test, reference }) => workbook && test === workbook.test && !reference,
  );
  const audio = set && { set, label: `▶ Nghe Test ${set.test}`, pages: workbook?.audioPages };
  return { guide, page, audio, guidance: undefined };
}

function aboveThePages(lesson: Lesson, item: LibraryItem, { guide, audio, guidance }: Binding): Html {
  const note = noteOn(lesson, item, guide);
  return html`${guide ? readerSteps(guide) : ''}
    ${note ? html`<p class="course-note">${note}</p>` : ''}
    ${audio ? readerAudioBlock(audio) : ''}
    ${guidance ? fold('Cách làm bài', html`<p>${guidance}</p>`) : ''}`;
}

/**
 * The kind of document is read from the start of its id. An excerpt gets its note when the lesson
 * has no audio at all; a preview gets the guide's notice, or the general one if there is none.
 */
function noteOn({ audioSets }: Lesson, { id }: LibraryItem, guide: StudyGuide | null): string {
  if (id.startsWith('lesson-excerpt-') && audioSets.length === 0) {
    return 'Các hoạt động nghe trong sách cần bài nghe đi kèm. Buổi này chưa có tệp âm thanh.';
  }
  if (!id.startsWith('preview-')) return '';
  return guide?.notice ?? 'Bản xem slide tĩnh. Âm thanh/video và hoạt động tương tác không có trong bản PDF.';
}
