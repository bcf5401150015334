/** One listening set in the lesson view, with its player still hidden. */

import { twoDigits } from '../../../../common/words';
import { transcriptPanel } from '../../../lessons/parts/transcript-fold';
import { hiddenWhen, icon } from '../../../ui/blocks';
import { type Html, html } from '../../../ui/html';
import { media } from '../../connection';
import { fileTable } from '../file-table';
import type { AudioSet, Lesson } from '../lesson';
import { fold } from '../reading/study-strip';

/**
 * Renders the markup that PlayerBlock later searches. It finds the section by data-audio-set and
 * everything inside it by the data-part names, so a renamed part must be changed in both places.
 */
export function setBlock(lesson: Lesson, set: AudioSet): Html {
  const { id, tracks } = set;
  const title = media().friendlyTitle(set.title);
  const block = html`<section class="course-set ${tracks.length === 1 ? 'is-single' : ''}" data-audio-set="${id}">
      <div class="course-set-head">
        <span class="cb-tile">${icon('headphones')}</span>
        <div class="body"><h4>${title}</h4><small>${contents(set)}</small></div>
      </div>
      ${set.guidance ? html`<p>${set.guidance}</p>` : ''}
      <div class="course-buttons">
        <button type="button" class="btn teal" data-audio-all="${id}" data-part="listen-all">${listenLabel(set)}</button>
        ${!set.unmapped && tracks.length > 1 ? html`<button type="button" class="btn quiet" data-audio-all="${id}" data-audio-start-gap="2">Nghe & nhắc lại</button>` : ''}
        ${set.unmapped ? '' : html`<button type="button" class="btn link" data-audio-draft="${id}">Chuẩn bị cho lớp</button>`}
      </div>
      ${player(set)}
      ${trackList(set)}
    </section>
    ${fileTable(lesson, set.documents)}`;
  // Reference sets get the same block, only wrapped in a fold with a description. PlayerBlock.show
  // opens the fold when such a set is played.
  if (!set.reference) return block;
  const description =
    set.referenceDescription ||
    'Bộ nghe tham khảo. Phần nghe đã gắn đúng Test của buổi được đưa lên trước; các đoạn còn lại vẫn ở đây.';
  return fold(`${title} · ${tracks.length} tệp nghe`, html`<p>${description}</p>${block}`);
}

function contents({ test, referenceTest, tracks }: AudioSet): string {
  // A test with exactly five tracks has its introduction inside Part 1; with any other number the
  // introduction is named separately. Six tracks thus read "Giới thiệu + Part 1–5".
  const ofTest = tracks.length === 5 ? 'Part 1–5 · Giới thiệu trong Part 1' : 'Giới thiệu + Part 1–5';
  const counted = tracks.length > 1 ? `${tracks.length} đoạn nghe` : 'Bài nghe';
  // Only sets tied to a test name their parts. Any other set of three tracks reads "3 đoạn nghe",
  // and one track is simply "Bài nghe".
  const line = test || referenceTest ? ofTest : counted;
  return tracks.some(({ image }) => image) ? `${line} · Có hình minh họa` : line;
}

/**
 * The first match decides. An unmapped set promises only its first track, because play never lets
 * it run on. A reference set with referenceTest 2 is labelled as Test 2 and not as a general set.
 */
function listenLabel({ unmapped, referenceTest, reference, tracks }: AudioSet): string {
  if (unmapped) return '▶ Nghe đoạn đầu';
  if (referenceTest) return `▶ Nghe Test ${referenceTest}`;
  if (reference) return '▶ Nghe bộ';
  return tracks.length > 1 ? '▶ Nghe cả bài' : '▶ Nghe';
}

/**
 * The block starts hidden, and its tabindex of -1 lets code move the focus to it without adding a
 * stop for the Tab key. The gap and the loop are hidden for unmapped sets, where they would have
 * no effect. The gap's options must include the 2 that the listen-and-repeat button selects.
 */
function player({ unmapped = false }: AudioSet): Html {
  return html`<div class="course-player viewer-player" data-part="player" tabindex="-1" hidden>
    <img class="player-picture" alt="" data-part="picture" hidden>
    <b class="course-track-title" data-part="title"></b>
    <p class="course-instruction" lang="en" data-no-translate data-part="instruction" hidden></p>
    <small class="muted" data-part="attribution" hidden></small>
    <audio controls preload="none" aria-label="Phát bài nghe" data-part="audio"></audio>
    ${transcriptPanel}
    <div class="course-transport">
      <button type="button" class="btn quiet" aria-label="Đoạn trước" data-audio-prev data-part="previous">← Trước</button>
      <button type="button" class="btn teal" data-audio-toggle data-part="toggle">Nghe lại</button>
      <button type="button" class="btn quiet" aria-label="Đoạn tiếp theo" data-audio-next data-part="next">Tiếp →</button>
    </div>
    <p class="viewer-status" role="status" data-part="progress"></p>
    <div class="course-player-options">
      <label class="player-gap" ${hiddenWhen(unmapped)}>Khoảng nghỉ<select aria-label="Khoảng nghỉ giữa các đoạn" data-part="gap">
        <option value="auto" selected>Tự động</option><option value="0">Không nghỉ</option>
        <option value="2">2 giây</option><option value="4">4 giây</option>
      </select></label>
      <label class="course-check" ${hiddenWhen(unmapped)}><input type="checkbox" data-part="loop">Lặp cả bài</label>
      <button type="button" class="btn link" data-audio-stop>Đóng bài nghe</button>
    </div>
  </div>`;
}

/**
 * The button's value counts from 0 while its visible number counts from 1, so the first track of
 * set a carries "a:0" and shows 01.
 */
function trackList({ id, tracks }: AudioSet): Html {
  const buttons = tracks.map(
    ({ label }, index) =>
      html`<button type="button" data-audio-track="${id}:${index}" aria-pressed="false"><b>${twoDigits(index + 1)}</b> ${label}</button>`,
  );
  // A single track needs no choice, but its list is hidden and not left out, because PlayerBlock
  // still looks up this part to mark the playing track.
  return html`<details class="fold quiet-fold" ${hiddenWhen(tracks.length === 1)}>
    <summary>Chọn đoạn nghe (${tracks.length})</summary>
    <div class="player-tracks" data-part="tracks">${buttons}</div>
  </details>`;
}
