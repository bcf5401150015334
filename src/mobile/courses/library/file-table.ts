/*
 * Turns a list of course files into an HTML table, or into an empty string when the list is empty.
 * The purpose is reduced to one session number, which travels through row to the session text and
 * the buttons. The buttons carry item ids in data-library attributes and no handlers of their own;
 * the click listener on the library's dialog acts on them.
 */
import type { LibraryItem } from '../../../provider/shared-demo/protocol';
import { type Html, html } from '../../ui/html';
import { media } from '../connection';
import { isVerified } from '../media/items';
import { isPdf, isViewableImage, type Lesson, previewOf } from './lesson';

/** The table of every source is for comparing with the curriculum: it shows all of a file's sessions, and makes no drafts. */
type Purpose = 'session' | 'sources';

export function fileTable(
  lesson: Lesson,
  items: readonly LibraryItem[],
  purpose: Purpose = 'session',
): Html | '' {
  if (items.length === 0) return '';
  // With 0, actions leaves out the draft button, and sessionText lists a file's sessions in full.
  const sessionNo = purpose === 'session' ? lesson.sessionNo : 0;
  return html`<table class="course-files">
    <thead><tr><th scope="col">Tài liệu</th><th scope="col">Buổi</th><th scope="col">Dung lượng</th><td></td></tr></thead>
    <tbody>${items.map((item) => row(lesson, item, sessionNo))}</tbody>
  </table>`;
}

function row(lesson: Lesson, item: LibraryItem, sessionNo: number): Html {
  const { title, kind } = media().documentLabel(item.name, item.id);
  // A name without a dot gives lastIndexOf -1, so the slice starts at 0 and the whole name is
  // shown in capitals.
  const ending = item.name.slice(item.name.lastIndexOf('.') + 1).toUpperCase();
  return html`<tr>
    <th scope="row"><b>${title}</b> <small>${kind} · ${ending}</small></th>
    <td class="course-file-session">${sessionText(item, sessionNo)}</td>
    <td class="course-file-size">${sizeText(item.bytes)}</td>
    <td><div class="course-buttons">${actions(lesson, item, sessionNo)}</div></td>
  </tr>`;
}

function sessionText({ sessionNos }: LibraryItem, sessionNo: number): string {
  // For sessions 3 and 7, a table of session 3 shows "3 · Dùng chung" and one of session 0 shows
  // "3, 7". An empty list joins to an empty string and falls back to "Cấp khóa".
  if (!sessionNos.includes(sessionNo)) return sessionNos.join(', ') || 'Cấp khóa';
  return sessionNos.length > 1 ? `${sessionNo} · Dùng chung` : String(sessionNo);
}

function sizeText(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`;
  // 2048 bytes give "2 KB", and 21 * 1024 ** 2 give "21.0 MB". One byte under a megabyte still
  // rounds to "1024 KB".
  return bytes < 1024 ** 2 ? `${Math.round(bytes / 1024)} KB` : `${(bytes / 1024 ** 2).toFixed(1)} MB`;
}

function actions(lesson: Lesson, item: LibraryItem, sessionNo: number): Html {
  const button = (action: string, { id }: LibraryItem, label: string, look = 'quiet') =>
    html`<button type="button" class="btn ${look}" data-library-${action}="${id}">${label}</button>`;
  const preview = previewOf(lesson, item);
  const slides = preview ? button('preview', preview, 'Xem slide') : '';
  // The deck and its preview are verified separately, so slides can be viewable while the deck
  // itself is still being imported.
  if (!isVerified(item))
    return html`${slides}<button type="button" class="btn link" disabled>Đang nhập</button>`;
  // The draft button gets the preview's id where a deck has one, although the ending tested here
  // is the deck's own.
  const fitsClass = sessionNo > 0 && /\.(pdf|pptx?|docx?|xlsx?|png|jpe?g|webp|gif|txt|csv)$/i.test(item.name);
  return html`${slides}
    ${isViewableImage(item) ? button('image', item, 'Xem hình') : ''}
    ${isPdf(item) ? button('preview', item, 'Xem bài') : ''}
    ${button('file', item, 'Tải tệp', 'link')}
    ${fitsClass ? button('draft', preview ?? item, 'Chuẩn bị cho lớp', 'link') : ''}`;
}
