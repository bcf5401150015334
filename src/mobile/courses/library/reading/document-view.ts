/** What a PDF and a picture share: one of them stands at the top of the lesson, until something else is asked for. */

import type { DownloadedFile } from '../../../../provider/shared-demo/interface';
import type { LibraryItem } from '../../../../provider/shared-demo/protocol';
import { type Scope, wanted } from '../../../lessons/parts/attempt';
import { elementIn, elementOf } from '../../../lessons/parts/elements';
import { type Html, html } from '../../../ui/html';
import { shared } from '../../connection';
import { holdControls } from '../../modal';
import type { InLesson } from '../listening/listening';

/** A check that the fetched file has not passed. Its words are told before those of the failure. */
export class NotReviewed extends Error {}

/**
 * What differs between a PDF and a picture: the words for each stage and the way the file is
 * shown. Fetching, cancelling and telling a failure are the same for both and stay in
 * openDocument.
 */
interface Opening {
  readonly item: LibraryItem;
  readonly button: HTMLButtonElement;
  readonly waiting: string;
  progress(percent: number): string;
  readonly failure: string;
  /** Puts the file into the view that `stage` makes. */
  show(
    file: DownloadedFile,
    scope: Scope,
    stage: (kind: 'pdf' | 'image', title: string, body: Html) => HTMLElement,
  ): Promise<void>;
}

/**
 * All the work hangs on one attempt, life: the fetch, the view and the listeners made by show end
 * with its signal. The view appears when show calls stage, after the file has arrived.
 */
export async function openDocument({ library, lesson }: InLesson, opening: Opening): Promise<void> {
  const { item, button } = opening;
  const life = library.nextDocument();
  // The pressed button is held for the whole opening and let go in the finally block, whichever
  // way it ends.
  const release = holdControls([button]);
  let view: HTMLElement | undefined;

  function stage(kind: 'pdf' | 'image', title: string, body: Html): HTMLElement {
    view = elementOf(html`<div class="course-document-view course-${kind}-view" data-document-view>
      <div class="course-document-head">
        <h3 tabindex="-1">${title}</h3>
        <button type="button" class="iconbtn" aria-label="Đóng tài liệu" title="Đóng tài liệu" data-document-close>×</button>
      </div>
      ${body}
    </div>`);
    elementIn(view, '[data-document-close]', HTMLElement).addEventListener('click', () => {
      // Cancelling comes first because it takes the view off the page. A button that stood inside
      // the view is then disconnected, and the search for a heading cannot find the view's own.
      life.cancel();
      library.message('');
      (button.isConnected ? button : library.body.querySelector('h3'))?.focus();
    });
    life.signal.addEventListener('abort', () => view?.remove());
    library.body.prepend(view);
    return view;
  }

  library.message(opening.waiting);
  try {
    // A report that arrives after the attempt has ended must not write over the message of what
    // came next.
    const progress = (percent: number) => life.still() && library.message(opening.progress(percent));
    const file = await wanted(life, shared().courseFile(lesson.programId, item.id, progress, life.signal));
    await wanted(life, opening.show(file, life, stage));
    view?.querySelector('h3')?.focus({ preventScroll: true });
    view?.scrollIntoView({ block: 'start' });
  } catch (error) {
    // An opening that was closed or replaced ends without a word, since the message line now
    // belongs to something else.
    if (!life.still()) return;
    // Takes away a view that is only partly filled before the failure is told.
    life.cancel();
    library.message(
      error instanceof NotReviewed ? `${error.message} ${opening.failure}` : opening.failure,
      'failure',
    );
  } finally {
    release();
  }
}
