/** Opening one file: the wait for it, and its showing by type. */

import { saveFile } from '../../files/open-file';
import { html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { own } from '../../ui/own';
import { courseMedia } from '../load-script';
import { wanted } from '../parts/attempt';
import { fill } from '../parts/elements';
import { showPdf } from '../reader/reader';
import { type Answer, blobAt, bytesOf, isAudio, isObjectUrl, type Opened, release, typeOf } from './file';
import { currentViewer, showViewer, statusLine, type Viewer } from './frame';
import { ownerIdentity } from './memory';

/**
 * What `isShowable` proves: the address is an object URL and the type is in `showableTypes`.
 */
type Showable = Opened & { readonly href: string };

const pdf = 'application/pdf';
/**
 * A type outside this set never reaches `showPlain`, whose last branch takes whatever is neither
 * text, image nor audio for a video. A new type therefore needs a branch there as well, unless one
 * of the present ones fits it.
 */
const showableTypes = new Set([
  pdf,
  'text/plain',
  'text/csv',
  'image/png',
  'image/jpeg',
  'image/webp',
  'image/gif',
  'audio/mpeg',
  'audio/ogg',
  'audio/wav',
  'video/mp4',
]);

function isShowable(file: Answer): file is Showable {
  return isObjectUrl(file) && showableTypes.has(typeOf(file));
}

/** `onUnsupported` answers true when it has taken over a file that the viewer cannot show. */
export async function openFrom(
  read: (signal: AbortSignal, still: () => boolean) => Promise<Answer>,
  key: string,
  onUnsupported?: (file: Opened) => boolean,
): Promise<boolean> {
  const signedOut = 'Đăng nhập để mở học liệu.';
  // Thrown before a dialog is up, so the caller gets the rejection; failures of the read below are
  // told in the dialog instead.
  if (!ownerIdentity() || typeof read !== 'function') throw new Error(signedOut);
  // Taken before `showViewer` puts up the new dialog, since it is the earlier one whose key and
  // state tell a repeated tap.
  const before = currentViewer();
  // A second tap while the file is on its way.
  if (before?.pendingFile && before.fileKey === key && before.still()) return true;

  const waiting = globalThis.QuiloSharedDemo ? 'Đang tải tệp từ Cloud…' : 'Đang đọc tệp…';
  const body = html`${statusLine(waiting)}<div class="actions" data-part="actions"></div>`;
  const viewer = showViewer(
    { kind: 'opening', label: 'Mở học liệu', heading: 'Mở học liệu', closeLabel: 'Hủy', body },
    signedOut,
  );
  // `isPending` reports this flag, and together with `fileKey` it lets the check above recognise a
  // second tap for the same file.
  viewer.pendingFile = true;
  viewer.fileKey = key;
  let file: Answer;
  try {
    file = await read(viewer.signal, viewer.still);
    // The dialog was closed during the read, so nobody will show the file and it is given up here.
    if (!viewer.still()) release(file);
    else if (isShowable(file)) await open(file, viewer.trigger);
    else if (file && onUnsupported?.(file) === true) viewer.close();
    else throw new Error('Chưa có tệp phù hợp để mở.');
  } catch (error) {
    // There is no file yet when the read itself failed; there is one when neither the viewer nor
    // `onUnsupported` took it.
    release(file);
    if (viewer.still()) offerRetry(viewer, error, () => openFrom(read, key, onUnsupported));
  }
  // Also true after a failure, because the dialog already shows the message and the retry.
  return true;
}

/**
 * Turns the waiting dialog into one that reports the failure. `pendingFile` has to be cleared,
 * because the retry calls `openFrom` with the same key, and with the flag still set that call
 * would pass for a second tap and return without reading.
 */
function offerRetry(viewer: Viewer, error: unknown, retry: () => unknown): void {
  const { parts } = viewer;
  viewer.pendingFile = false;
  viewer.say(messageOf(error, 'Chưa tải được học liệu. Thử lại khi kết nối ổn định.'), 'failure');
  parts.button('close').textContent = 'Đóng';
  fill(parts.block('actions'), html`<button type="button" class="btn" data-part="retry">Thử lại</button>`);
  // The button exists only once `fill` has put it into the dialog, so it is looked up after that.
  viewer.on(parts.button('retry'), 'click', retry);
}

/** False for a file that the viewer cannot show. The file's URL stays its provider's. */
export async function open(file: Answer, trigger?: Element | null): Promise<boolean> {
  if (!isShowable(file)) return false;
  const title = file.title || file.fileName || 'Học liệu';
  const isPdf = typeOf(file) === pdf;
  const body = html`<div class="viewer-controls">
      <button type="button" class="btn line" data-part="download">Tải tệp</button>${statusLine('Đang mở học liệu…')}
    </div>
    <div class="viewer-content" data-part="content"></div>`;
  const viewer = showViewer(
    {
      kind: isPdf ? 'reader' : 'file',
      label: 'Xem học liệu',
      heading: own(file.title || file.fileName, title),
      body,
    },
    'Đăng nhập để xem học liệu.',
    trigger,
  );
  // Connected before the file is loaded, so that the download works during the wait and also after
  // `cannotShow`, whose message points to it.
  viewer.on(viewer.parts.button('download'), 'click', () => download(file, title));
  try {
    const blob = await blobAt(file.href, viewer);
    if (isPdf) await showPdf(viewer, await bytesOf(blob), file, title);
    else await showPlain(viewer, blob, file, title);
  } catch {
    if (viewer.still()) cannotShow(viewer);
  }
  // True even if the showing failed: the dialog stays open with its message and the download.
  return true;
}

function cannotShow(viewer: Viewer): void {
  viewer.say('Không xem được tệp này. Bạn có thể tải tệp để mở.', 'failure');
}

function download(file: Showable, title: string): void {
  const name = file.fileName || title;
  if (globalThis.__quiloTransfer) globalThis.__quiloTransfer(file.href, name, file.type ?? '', 'download');
  else saveFile(file.href, name);
}

async function showPlain(viewer: Viewer, blob: Blob, file: Showable, title: string): Promise<void> {
  const content = viewer.parts.block('content');
  const type = typeOf(file);
  if (type.startsWith('text/')) {
    fill(content, html`<pre tabindex="0" data-no-translate>${await wanted(viewer, blob.text())}</pre>`);
  } else if (type.startsWith('image/')) {
    fill(content, html`<img src="${file.href}" alt="${title}">`);
  } else if (isAudio(file)) {
    // Without the media script, or without a result from it, `playable` falls back to the blob as
    // it came.
    const trimming = (await courseMedia())?.playbackAudioBlob(blob, file.fileName || title);
    const playable = (await wanted(viewer, trimming)) ?? blob;
    // An unchanged file plays from the URL it already has. Only a new blob needs another, which is
    // made through the viewer's `audioUrls`, apart from the provider's own.
    const href = playable === blob ? file.href : viewer.audioUrls.create(playable);
    fill(content, html`<audio controls preload="metadata" src="${href}"></audio>`);
  } else {
    fill(content, html`<video controls playsinline preload="metadata" src="${file.href}"></video>`);
  }
  viewer.say(isAudio(file) ? 'Nhấn phát để nghe bài.' : 'Đã mở học liệu.');
  const shown = content.firstElementChild;
  if (!shown) return;
  // Nothing is awaited between filling the content and this line, so a load error, which arrives
  // as a later event, finds its listener.
  viewer.on(shown, 'error', () => {
    // A player that cannot play would only invite taps.
    shown.remove();
    cannotShow(viewer);
  });
}
