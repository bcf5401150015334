/*
 * Shows one picture of a lesson at the top of the lesson, with zoom, steps to its neighbours and a
 * download of the original file. openImage picks the item and the row it belongs to, then hands
 * openDocument the messages and a callback that runs once the file is fetched. The callback builds
 * the view, waits until the browser has loaded the picture, and then remembers the position. A
 * neighbour is reached through a data attribute on its button, so each step is a fresh opening
 * with its own scope.
 */
import type { LibraryItem } from '../../../../provider/shared-demo/protocol';
import { wanted } from '../../../lessons/parts/attempt';
import { partsOf } from '../../../lessons/parts/elements';
import { type Html, html } from '../../../ui/html';
import { isViewableImage, itemOf } from '../lesson';
import type { InLesson } from '../listening/listening';
import { pictureOf } from '../listening/tracks';
import { openDocument } from './document-view';
import { fold } from './study-strip';

export async function openImage(place: InLesson, id: string, button: HTMLButtonElement): Promise<void> {
  const { library, lesson } = place;
  const item = itemOf(lesson, id);
  if (!item || !isViewableImage(item)) return;
  // A picture outside the lesson's own images forms a row of one: it reads 1 / 1 and both arrows
  // are disabled.
  const row = lesson.images.includes(item) ? lesson.images : [item];
  const index = row.indexOf(item);
  await openDocument(place, {
    item,
    button,
    waiting: 'Đang mở hình…',
    progress: (percent) => `Đang mở hình: ${percent}%`,
    failure: 'Không mở được hình. Bạn có thể thử lại hoặc tải tệp gốc.',
    async show({ blob, sha256 }, scope, stage) {
      const parts = partsOf(
        stage('image', `Học liệu dạng hình · ${index + 1} / ${row.length}`, imageBlock(item, row)),
      );
      const [image, zoom] = [parts.of('image', HTMLImageElement), parts.button('zoom')];
      zoom.addEventListener('click', () => switchZoom(image, zoom));
      const url = URL.createObjectURL(pictureOf(blob, item.name));
      // An object URL holds the picture in memory until it is revoked. It has to last as long as
      // the view, because the image element uses it.
      scope.signal.addEventListener('abort', () => URL.revokeObjectURL(url));
      // The handlers are set before the address, so neither a load nor an error can slip by
      // unheard.
      const loading = new Promise((resolve, reject) => {
        image.onload = resolve;
        image.onerror = () => reject(new Error('Hình chưa hiển thị được.'));
      });
      image.src = url;
      await wanted(scope, loading);
      // Reached after a successful load, so a picture that fails to show does not replace the last
      // remembered position.
      library.remember(lesson, { itemId: id, kind: 'image', sha256 });
      library.message('Đã mở hình.');
    },
  });
}

function imageBlock(item: LibraryItem, row: readonly LibraryItem[]): Html {
  const index = row.indexOf(item);
  // Stepping past either end of the row reads undefined, which gives a disabled button. In a row
  // of three, the first picture has nothing at index -1 and the second at index 1.
  const opens = (other: LibraryItem | undefined) =>
    other ? html`data-library-image="${other.id}"` : html`disabled`;
  return html`<div class="course-toolbar">
      <button type="button" class="btn quiet" ${opens(row[index - 1])}>← Hình trước</button>
      <button type="button" class="btn quiet" ${opens(row[index + 1])}>Hình tiếp →</button>
      <button type="button" class="btn quiet" data-image-zoom data-part="zoom">Phóng to</button>
    </div>
    <div class="reader-page" tabindex="0" role="region" aria-label="Vùng hình học liệu, cuộn khi phóng to">
      <img alt="Học liệu dạng hình ${index + 1} của buổi học" data-part="image">
    </div>
    <div class="course-images">
      <p class="cb-footnote">Bản xem hình. Để làm trên giấy, tải tệp gốc.</p>
      <button type="button" class="btn quiet" data-library-file="${item.id}">Tải tệp gốc</button>
    </div>
    ${fold('Tên tệp gốc', html`<p data-no-translate>${item.name}</p>`)}`;
}

function switchZoom(image: HTMLImageElement, button: HTMLElement): void {
  // Measured before the class changes, since the class may alter the width. A picture 320 pixels
  // wide becomes 640px; a measured 0 counts as 1. Zooming out removes the inline width and leaves
  // the size to the stylesheet.
  const fitted = Math.max(1, image.clientWidth);
  const isZoomed = image.classList.toggle('is-zoomed');
  image.style.width = isZoomed ? `${fitted * 2}px` : '';
  button.textContent = isZoomed ? 'Vừa màn hình' : 'Phóng to';
}
