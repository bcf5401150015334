/**
 * The course library, for staff. Every file comes through the signed-in connection, and a session shows exactly the
 * files that the catalogue maps to it.
 */

import { courseMedia } from '../../lessons/load-script';
import { messageOf } from '../../ui/notice';
import { runtime, shared, staffIdentity } from '../connection';
import { answerTo, type Buttons } from '../modal';
import { draftButtons, removeDraftForm } from './class-draft';
import { Library } from './library';
import { type InLesson, listeningButtons } from './listening/listening';
import { enter, navigationButtons } from './navigation';
import { openImage } from './reading/image-reader';
import { openPdfItem } from './reading/pdf-reader';

const lessonButtons: Buttons<InLesson> = {
  'data-library-file': download,
  'data-library-preview': openPdfItem,
  'data-library-image': openImage,
  ...draftButtons,
  ...listeningButtons,
};

let current: Library | undefined;

export async function open(trigger: HTMLElement): Promise<void> {
  await courseMedia();
  if (!staffIdentity() || current?.still() || runtime().isBusy() || runtime().hasUnsavedChanges()) return;
  const library = new Library();
  current = library;
  listen(library);
  library.signal.addEventListener('abort', () => {
    current = undefined;
    // A draft has made the shell paint the page, and the button, anew.
    (trigger.isConnected ? trigger : document.querySelector<HTMLElement>('[data-course-library]'))?.focus();
  });
  await enter(library, trigger.dataset);
}

function listen(library: Library): void {
  const { dialog, program, session, query } = library;
  dialog.addEventListener('click', async (event) => {
    const { lesson, view, modal } = library;
    if (modal.isHeld) return;
    try {
      const inLesson = answerTo(event, lessonButtons);
      if (inLesson && lesson) await inLesson({ library, lesson });
      else await answerTo(event, navigationButtons)?.(library);
    } catch (error) {
      if (view.still()) library.message(messageOf(error), 'failure');
    }
  });
  dialog.addEventListener('input', ({ target }) => {
    if (target instanceof HTMLInputElement && target.matches('[data-library-lesson-search]')) {
      library.picker.search(library.listing, target.value);
    }
  });
  program.addEventListener('change', () => library.chooseCourse(program.value));
  session.addEventListener('change', () => library.load());
  query.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || event.isComposing) return;
    // Or the key would press whatever gets the focus next.
    event.preventDefault();
    void library.load();
  });
}

async function download({ library, lesson }: InLesson, id: string, button: HTMLElement): Promise<void> {
  const { view } = library;
  if (!(await library.modal.mayDiscard())) return;
  library.clearStage();
  removeDraftForm(library);
  const progress = (percent: number) => library.message(`Đang tải tệp: ${percent}%`);
  progress(0);
  // A picture's own button has gone with the picture.
  if (!button.isConnected) library.body.querySelector('h3')?.focus({ preventScroll: true });
  const { blob, name } = await library.modal.hold(() =>
    shared().courseFile(lesson.programId, id, progress, view.signal),
  );
  if (!view.still()) throw new Error('Ngữ cảnh đã thay đổi.');
  const href = URL.createObjectURL(blob);
  const link = Object.assign(document.createElement('a'), { href, download: name, rel: 'noopener' });
  // In the page for the moment of the click, where the Android host listens for downloads.
  library.dialog.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(href), 60_000);
  library.message('Đã nhận đủ tệp. Kiểm tra mục tải xuống của trình duyệt.');
}

globalThis.OEAuth?.subscribe(() => {
  if (current && !current.still()) current.modal.remove();
});
