/** What the playlist player says, by the kind of its list. */

import { html } from '../../ui/html';
import { transcriptPanel } from '../parts/transcript-fold';
import { fixedGap } from '../viewer/memory';
import type { DeckLook } from './deck';
import { type PlayOptions, type Track, titleOf } from './track';

/** Under this many seconds a track is a word: it follows the last without a pause and has no time line. */
export const shortTrack = 5;

/**
 * The wording depends on two things: whether there is one track, and whether tracks follow each
 * other. A list of 5 that runs on ends with '(5 đoạn)' in its status; one that stops after each
 * track invites the listener to choose another.
 */
export function playlistTexts(count: number, runsOn: boolean) {
  const end = runsOn
    ? `Đã đến cuối danh sách (${count} đoạn). Bạn có thể nghe lại.`
    : 'Đã nghe xong đoạn này. Chọn đoạn khác khi cần.';
  if (count === 1) {
    return {
      listen: 'Nghe bài',
      replay: 'Nghe lại bài',
      end: runsOn ? 'Đã nghe hết bài. Bạn có thể nghe lại.' : end,
    };
  }
  return runsOn
    ? { listen: 'Nghe tất cả', replay: 'Nghe lại cả bài', end }
    : { listen: 'Nghe đoạn này', replay: 'Nghe lại đoạn', end };
}

/**
 * The opening status names the first track, though a saved position may lead elsewhere; loading
 * that track replaces it.
 */
export function playlistLook(tracks: readonly Track[], { title }: PlayOptions, listen: string): DeckLook {
  const isOne = tracks.length === 1;
  return {
    label: title || (isOne ? 'Nghe bài' : 'Bài nghe'),
    status: openingText(0, tracks.length),
    listen,
    previous: 'Đoạn trước',
    next: 'Đoạn sau',
    repeat: isOne ? 'Nghe lại bài' : 'Nghe lại đoạn',
    gapLabel: 'Khoảng nghỉ giữa các đoạn',
    gaps: ['auto', 0, 2, 4],
    list: { summary: `Chọn đoạn nghe (${tracks.length})`, label: 'Danh sách đoạn nghe', tracks },
    aboveStatus: html`<p class="player-hint" data-part="hint"></p>`,
    belowAudio: transcriptPanel,
  };
}

export function openingText(index: number, count: number): string {
  return count === 1 ? 'Đang mở bài nghe…' : `Đang mở đoạn ${index + 1} / ${count}…`;
}

/**
 * A practice phrase is named only by its kind and not by its title. The count is left out when
 * there is just one track.
 */
export function positionText(tracks: readonly Track[], index: number): string {
  const track = tracks[index];
  const title = track?.transcriptGuide?.contentType === 'practice-phrase' ? 'Câu luyện' : titleOf(track);
  return tracks.length === 1 ? title : `Đoạn ${index + 1} / ${tracks.length} · ${title}`;
}

/** `duration` is that of the track before the pause; not a number while it is unknown. */
export function gapSeconds(setting: string, duration: number): number {
  // A fixed choice wins whatever the length: '4' gives 4. On 'auto' a track of 3.2 seconds gives 0
  // and one of exactly 5 gives 2. An unknown length is NaN, fails both comparisons and gives 2.
  return Number(fixedGap(setting) ?? (duration > 0 && duration < shortTrack ? 0 : 2));
}

export function hintText(runsOn: boolean, setting: string, duration: number): string {
  // Comes first because the pause setting has no effect when playback stops after each track.
  if (!runsOn) return 'Chọn đoạn theo hướng dẫn giáo viên. Nghe xong mỗi đoạn sẽ dừng.';
  if (setting === '0') return 'Nghe liên tục, không nghỉ giữa các đoạn.';
  if (setting !== 'auto') return `Nghỉ ${setting} giây giữa các đoạn để nhắc lại.`;
  // Written as a negation so that NaN, the length before it is known, lands here as well.
  if (!(duration > 0)) return 'Chọn khoảng nghỉ nếu muốn luyện nhắc lại.';
  return gapSeconds(setting, duration) === 0
    ? 'Các từ ngắn phát nối tiếp. Chọn khoảng nghỉ để nhắc lại.'
    : 'Nghỉ 2 giây giữa các đoạn nghe dài.';
}
