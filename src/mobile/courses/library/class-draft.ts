/** A course file, or a whole listening set, becomes a draft of one class. Its bytes stay where they are. */

import { isMaterialKind } from '../../../common/centre/material-kinds';
import { text } from '../../../common/text';
import type { DraftRequest, LibraryItem } from '../../../provider/shared-demo/protocol';
import type { MaterialKind } from '../../../records';
import { wanted } from '../../lessons/parts/attempt';
import { elementIn, fill } from '../../lessons/parts/elements';
import { flag, hiddenWhen } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { classOptions, isSlideDeck, type ReceivingClass, receivingClasses } from '../catalogue';
import { media, runtime, shared } from '../connection';
import { type Buttons, holdControls, writeStatus } from '../modal';
import { type AudioSet, isAnswerKey, itemOf, type Lesson } from './lesson';
import type { Library } from './library';
import { type InLesson, setOf } from './listening/listening';
import { fold } from './reading/study-strip';

/** A report is about a learner, and no file of the library. */
const kinds: Readonly<Record<Exclude<MaterialKind, 'progressReport'>, string>> = {
  slide: 'Slide',
  worksheet: 'Phiếu bài tập',
  syllabus: 'Sách / đề cương',
  test: 'Bài kiểm tra',
  lessonPlan: 'Giáo án nội bộ',
  answerKey: 'Đáp án nội bộ',
};

/** What the form begins with. */
interface Proposal {
  readonly heading: string;
  readonly lead: Html;
  /**
   * Chosen in the select at first. For a set the select is hidden, so this is the kind that gets
   * sent.
   */
  readonly kind: MaterialKind;
  /**
   * The form cuts it to 180 characters.
   */
  readonly title: string;
  readonly description: string;
}

/**
 * Keyed by the data attribute of the button pressed; a handler gets the lesson's place, the
 * attribute's value and the button itself.
 */
export const draftButtons: Buttons<InLesson> = {
  'data-library-draft': (place, id, button) => prepareClassDraft(place, id, button),
  'data-audio-draft': (place, id, button) => {
    // The first track stands for the whole set here. Its id must lead to an item of the lesson, or
    // `prepareClassDraft` returns without a form.
    const set = setOf(place.lesson, id);
    return prepareClassDraft(place, set?.tracks[0]?.asset.id ?? '', button, set);
  },
  // Asks before typed words are lost. The focused button goes with the form, so focus moves to a
  // heading and does not fall back to the page.
  async 'data-draft-cancel'({ library }) {
    if (!(await library.modal.mayDiscard())) return;
    removeDraftForm(library);
    library.body.querySelector('h3')?.focus();
  },
  'data-draft-editor': ({ library }, id) => {
    library.modal.close();
    runtime().go('materialEdit', { id });
  },
  'data-audio-draft-list': ({ library }, classId, { dataset }) => {
    // The session number comes back as text from the attribute that `draftSet` wrote, hence
    // `Number`.
    library.modal.close();
    runtime().go('materials', { classId, sessionNo: Number(dataset.draftSession) });
  },
};

/**
 * Does nothing when no form stands. A new form is put in only after this, so the body holds one at
 * most.
 */
export function removeDraftForm({ body }: Library): void {
  body.querySelector('[data-course-draft]')?.remove();
}

/**
 * Opens the form for one file, or for a set when `set` is given. It stops quietly if the file is
 * not in the lesson, the lesson has no session number, or the user keeps what they were typing.
 * All this comes before anything on the screen changes.
 */
async function prepareClassDraft(
  place: InLesson,
  assetId: string,
  button: HTMLButtonElement,
  set?: AudioSet,
): Promise<void> {
  const { library, lesson } = place;
  const item = itemOf(lesson, assetId);
  if (!item || !lesson.sessionNo || !(await library.modal.mayDiscard())) return;
  library.clearStage();
  // The button is held only while the classes are looked up, against a second press; `finally`
  // frees it after a failure too.
  const release = holdControls([button]);
  library.message('Đang tìm lớp được phép chuẩn bị học liệu…');
  const classes = await wanted(library.view, receivingClasses(lesson.programId)).finally(release);
  // Thrown before the earlier form is removed, as there would be nothing to put in its place.
  if (classes.length === 0) throw new Error('Chưa có lớp thuộc khóa này trong quyền của bạn.');
  removeDraftForm(library);
  const proposal = set ? setProposal(lesson, set) : fileProposal(lesson, item);
  library.body.insertAdjacentHTML('afterbegin', draftForm(proposal, classes, set !== undefined).toString());
  const form = elementIn(library.body, '[data-course-draft]', HTMLFormElement);
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    // Read before `submit` holds the dialog, since disabled fields are left out of form data.
    const data = new FormData(form);
    // Matched against the classes that were offered, so the blank first option yields nothing and
    // the next check stops the submit.
    const classId = classes.find(({ id }) => id === data.get('classId'))?.id;
    const kind = data.get('kind');
    if (!classId || !isMaterialKind(kind) || library.modal.isHeld) return;
    const { programId, sessionNo } = lesson;
    const words = { title: text(data.get('title')), description: text(data.get('description')) };
    void submit(library, form, { programId, sessionNo, assetId, classId, kind, ...words }, set);
  });
  form.scrollIntoView({ block: 'start' });
  // Without `preventScroll` the focus could shift the page away from where the form was just
  // scrolled to.
  form.querySelector('select')?.focus({ preventScroll: true });
  library.message('');
}

/**
 * The order decides. An answer key stays internal even as a slide deck, because that test comes
 * first. After it, an id such as "preview-3" gives a slide whatever the file's type,
 * "lesson-excerpt-2" gives a syllabus unless the file is a deck, and the rest are worksheets.
 */
export function defaultKind(item: LibraryItem): MaterialKind {
  if (isAnswerKey(item)) return 'answerKey';
  if (item.id.startsWith('preview-') || isSlideDeck(item.name)) return 'slide';
  return item.id.startsWith('lesson-excerpt-') ? 'syllabus' : 'worksheet';
}

/**
 * The guide's notice wins. An empty one falls through to the words about missing audio, and those
 * appear only when the lesson lacks it; otherwise the description starts empty.
 */
function fileProposal({ sessionNo, guide, lacksPhonicsAudio }: Lesson, item: LibraryItem): Proposal {
  const noAudio = 'Phần nghe của buổi này chưa có. Tài liệu dùng để xem sách và luyện chữ.';
  return {
    heading: `Chuẩn bị học liệu · Buổi ${sessionNo}`,
    lead: html`<p>Tệp đã ở Cloud. Lưu bản nháp để kiểm tra trước khi phát hành.</p>`,
    kind: defaultKind(item),
    title: media().documentLabel(item.name, item.id).title,
    description: guide?.notice || (lacksPhonicsAudio ? noAudio : ''),
  };
}

function setProposal({ sessionNo }: Lesson, { title, tracks }: AudioSet): Proposal {
  return {
    heading: `Chuẩn bị bộ nghe · Buổi ${sessionNo}`,
    lead: html`<p>${tracks.length} đoạn đã ở Cloud. Tạo bản nháp cả bộ cho lớp, không tải xuống rồi nhập lại từng tệp.</p>
      ${fold(`${tracks.length} đoạn trong bộ`, html`<p>${tracks.map(({ label }) => label).join(' · ')}</p>`)}`,
    kind: 'slide',
    title: media().friendlyTitle(title),
    description: 'Nghe cả bộ hoặc chọn chế độ nhắc lại; có thể chọn riêng đoạn cần luyện.',
  };
}

/**
 * Shared by the form and the result of a single file. The result stands inside the form element,
 * so the same handler removes either.
 */
const cancelButton = html`<button type="button" class="btn quiet" data-draft-cancel>Đóng</button>`;

/**
 * The options come from `kinds`, which leaves out the progress report. For a set the kind is
 * hidden and the title readonly, yet both are still sent, as neither is disabled. The title is cut
 * in code because `maxlength` limits typing and not a value given in the markup: one of 200
 * characters would stand there whole.
 */
function draftForm(proposal: Proposal, classes: readonly ReceivingClass[], isSet: boolean): Html {
  const options = Object.entries(kinds).map(
    ([kind, label]) =>
      html`<option value="${kind}" ${flag('selected', kind === proposal.kind)}>${label}</option>`,
  );
  return html`<form class="course-draft-form" data-course-draft>
    <div class="course-document-head"><h3>${proposal.heading}</h3>${cancelButton}</div>
    ${proposal.lead}
    <div class="cb-pair">
      <label>Lớp học<select name="classId" aria-label="Lớp nhận bản nháp" required>${classOptions(classes)}</select></label>
      <label ${hiddenWhen(isSet)}>Loại học liệu<select name="kind" aria-label="Loại học liệu bản nháp">${options}</select></label>
    </div>
    <label>Tên hiển thị<input name="title" aria-label="Tên hiển thị bản nháp" required maxlength="180" value="${proposal.title.slice(0, 180)}" ${flag('readonly', isSet)}></label>
    <label>Hướng dẫn cho người học<textarea name="description" aria-label="Hướng dẫn cho người học" maxlength="1000" rows="2">${proposal.description}</textarea></label>
    <p class="cb-footnote">Kiểm tra nội dung và quyền sử dụng trước khi phát hành. Đáp án và giáo án giữ trong phần nội bộ.</p>
    <p class="cb-status" role="status" data-draft-status></p>
    <button class="btn">Lưu bản nháp cho lớp</button>
  </form>`;
}

/**
 * Success puts the result into the form element, taking the status line's role over to the
 * library's message. A failure is caught here and written in the form, whose fields keep their
 * words for another try.
 */
async function submit(
  library: Library,
  form: HTMLElement,
  request: DraftRequest,
  set?: AudioSet,
): Promise<void> {
  const status = elementIn(form, '[data-draft-status]', HTMLElement);
  writeStatus(status, 'Đang tạo bản nháp từ tệp Cloud…');
  try {
    // The write itself runs inside the hold, so `isHeld` turns away a second submit until it ends.
    const writing = library.modal.hold(() => (set ? draftSet(request, set) : draftFile(request)));
    fill(form, await wanted(library.view, writing));
    // The new heading has a tabindex of -1, which lets it take focus from the button that was
    // pressed.
    form.querySelector('h3')?.focus();
    library.message(
      set ? 'Đã chuẩn bị cả bộ nghe từ Cloud.' : 'Đã chuẩn bị học liệu. Tệp trên Cloud được giữ nguyên.',
    );
  } catch (error) {
    writeStatus(status, messageOf(error), 'failure');
  }
}

/**
 * The answer may be a material that is already published, and the heading then says so instead of
 * announcing a draft. Either way the button carries the id that the server returned.
 */
async function draftFile(request: DraftRequest): Promise<Html> {
  const { id, title, status } = await shared().draftCourseMaterial(request);
  return html`<h3 tabindex="-1">${status === 'published' ? 'Học liệu này đã được phát hành' : `Đã có bản nháp cho lớp ${request.classId}`}</h3>
    <p data-no-translate>${title}</p>
    <div class="course-buttons">
      <button type="button" class="btn" data-draft-editor="${id}">Mở để kiểm tra và phát hành</button>${cancelButton}
    </div>`;
}

/**
 * Sends the ids of all the tracks beside the first one's `assetId`, and gets a list of rows back.
 * With 12 tracks, 14 rows mean that transcripts came along and the heading mentions them; 12 rows
 * give the plain heading. The number shown is the tracks' in both cases.
 */
async function draftSet(request: DraftRequest, { tracks }: AudioSet): Promise<Html> {
  const { classId, sessionNo } = request;
  const rows = await shared().draftCourseMaterial({
    ...request,
    assetIds: tracks.map(({ asset }) => asset.id),
  });
  // The server adds the transcripts as rows of their own.
  const heading =
    rows.length > tracks.length
      ? `Đã chuẩn bị ${tracks.length} đoạn và lời bài nghe cho lớp ${classId}`
      : `Đã chuẩn bị ${tracks.length} đoạn cho lớp ${classId}`;
  return html`<h3 tabindex="-1">${heading}</h3>
    <p>Bản nháp mới chưa phát cho học viên. Những mục đã phát trước đó được giữ nguyên.</p>
    <button type="button" class="btn" data-audio-draft-list="${classId}" data-draft-session="${sessionNo}">Mở học liệu của lớp để kiểm tra</button>`;
}
