/*
 * Paints listening sets as cards: single sets and whole test books for learners, and a review card
 * with a publish button for staff. Each button carries its set's name as JSON, not its tracks; the
 * handlers in `clicks.ts` parse the name and look the set up again. The set's key therefore does
 * several jobs, as it finds the set, tells word sets from others by its prefix, and gives a test
 * its number.
 */
import type { Model } from '../../model';
import { badge, hiddenWhen, readableClassLabel } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import type { SetName } from '../clicks';
import type { AudioSet, DisplayGroup, StaffAudioSet } from '../rules';
import { isDraft } from '../rules/material';
import { cardHead } from './material-cards';
import type { Selection } from './selection';

/**
 * The lesson may come as text from the selection or as a number from a staff set. Both become a
 * number, so lesson "5" and lesson 5 give the same name, and the strict comparison on publishing
 * can succeed. `satisfies` makes the compiler object if the fields drift from what the handler
 * reads.
 */
function setName(classId: string, sessionNo: number | string, { key }: AudioSet): string {
  return JSON.stringify({ classId, sessionNo: Number(sessionNo), setKey: key } satisfies SetName);
}

/**
 * Missing descriptions are dropped before joining, so they leave no stray spaces in the search
 * text.
 */
function searchOf({ title, description, rows }: AudioSet): string {
  return [title, description, ...rows.flatMap((row) => [row.title, row.description])]
    .filter(Boolean)
    .join(' ');
}

/**
 * The same prefix picks the player and the pause in `clicks.ts`, so the three must change
 * together.
 */
const isWords = ({ key }: AudioSet) => key.startsWith('vocabulary-');

/**
 * A group with a title is a book and becomes one card with a button for each test. Without a
 * title, each of its sets gets a card of its own.
 */
export function listeningCard({ title, sets }: DisplayGroup, selection: Selection): Html {
  return title ? bookCard(title, sets, selection) : html`${sets.map((set) => setCard(set, selection))}`;
}

function setCard(set: AudioSet, { classId, lesson }: Selection): Html {
  const several = set.rows.length > 1;
  // Not being continuous outweighs the number of tracks: such a set offers a choice of passages
  // even with one. Otherwise several tracks are played in a row, and a single one is simply
  // played.
  const label = set.continuous === false ? 'Chọn đoạn nghe' : several ? 'Nghe liên tục' : 'Nghe bài';
  const button = (words: string, style: string) =>
    html`<button type="button" class="btn ${style}" data-audio-lesson="${setName(classId, lesson, set)}">${words}</button>`;
  return html`<article class="card material-card listening-card" data-class="${classId}" data-lesson="${lesson}" data-search="${searchOf(set)}">
    ${cardHead('headphones', html`<h3>${set.title}</h3><p class="muted">${set.description}</p>`)}
    <div class="actions">${button(label, 'teal')}${isWords(set) && several ? button('Nghe & nhắc lại', 'line') : ''}</div>
  </article>`;
}

function bookCard(title: string, tests: readonly AudioSet[], { classId, lesson }: Selection): Html {
  const note = 'Chọn Test để nghe nối từng phần.';
  // A set that is not continuous looks different in three ways: a lighter button, another spoken
  // name, and the count of parts it has out of those expected, such as 3/5.
  const button = (set: AudioSet) => {
    const isWhole = set.continuous !== false;
    const name = isWhole ? `Nghe ${set.title}` : `Chọn đoạn nghe ${set.title}`;
    const parts = isWhole ? '' : html`<small>${set.rows.length}/${set.expectedCount} phần</small>`;
    // The number shown is whatever follows the last dash of the key, so a key ending in "-2" gives
    // "Test 2". The `aria-label` replaces that short text for screen readers, which hear the set's
    // full title instead.
    return html`<button type="button" class="btn ${isWhole ? 'teal' : 'line'}" data-audio-search="${searchOf(set)}" data-audio-lesson="${setName(classId, lesson, set)}" aria-label="${name}">Test ${set.key.split('-').pop()}${parts}</button>`;
  };
  // The card's `data-search` holds the words of the book and of all its tests, while
  // `data-audio-book-search` holds the book's alone. With the words on each button, a match on the
  // book can be told from a match on one test.
  return html`<article class="card material-card listening-card material-audio-book" data-audio-book data-class="${classId}" data-lesson="${lesson}" data-search="${title} ${note} ${tests.map(searchOf).join(' ')}" data-audio-book-search="${title} ${note}">
    ${cardHead('headphones', html`<h3>${title}</h3><p class="muted">${note}</p>`)}
    <div class="actions" role="group" aria-label="Chọn Test ${title}">${tests.map(button)}</div>
  </article>`;
}

/** A set as staff review it: how whole it is, what is still a draft, and the way to publish it at once. */
export function staffAudioCard(
  model: Pick<Model, 'classes'>,
  set: StaffAudioSet,
  selection: Selection,
): Html {
  const { classId, sessionNo, title, rows, expectedCount, transcriptRows } = set;
  // An empty choice hides nothing. With a class chosen and no lesson, all sets of that class stay
  // visible; with both chosen, a set must fit both.
  const isOther = (chosen: string, own: string) => chosen !== '' && chosen !== own;
  // The selection holds its lesson as text, so the set's number is turned into text before they
  // are compared.
  const isHidden = isOther(selection.classId, classId) || isOther(selection.lesson, String(sessionNo));
  const size = isWords(set) ? `${rows.length}/${expectedCount} từ` : `${rows.length}/${expectedCount} đoạn`;
  const facts = [size, publication(set), transcriptRows.length > 0 && 'Có lời bài nghe'];
  const search = [classId, title, ...rows.map((row) => row.title)].join(' ');
  return html`<article class="card material-card listening-card staff-audio-set" data-class="${classId}" data-lesson="${sessionNo}" data-search="${search}" ${hiddenWhen(isHidden)}>
    ${cardHead('headphones', html`${badge(`${readableClassLabel(model, classId)} · Buổi ${sessionNo}`)}<h3>${title}</h3>`)}
    <p class="muted">${facts.filter(Boolean).join(' · ')}</p>
    <details class="fold quiet-fold">
      <summary>Kiểm tra &amp; phát hành bộ nghe</summary>
      <p>Nghe kiểm tra nội dung và quyền sử dụng trước khi phát cho học viên đã ghi danh.</p>
      <ol>${rows.map((row) => html`<li>${own(row.title)} · ${isDraft(row) ? 'Nháp' : 'Đã phát'}</li>`)}</ol>
      ${publishing(set)}
    </details>
    <div class="actions">
      <button type="button" class="btn line" data-audio-lesson="${setName(classId, sessionNo, set)}">Nghe kiểm tra</button>
    </div>
  </article>`;
}

/**
 * Drafts are counted over tracks and transcripts together. With ten tracks and two transcripts,
 * twelve drafts make the whole set a draft, while four give "4 đoạn chưa phát".
 */
function publication({ draftCount, rows, transcriptRows }: StaffAudioSet): string {
  if (draftCount === 0) return 'Đã phát hành';
  return draftCount === rows.length + transcriptRows.length ? 'Bản nháp' : `${draftCount} đoạn chưa phát`;
}

/**
 * The order matters: an incomplete set explains what is missing, whether or not it has drafts. A
 * complete one gets the button only while a draft is left and the publishing service is present.
 * `publishAudioSet` checks completeness and drafts again on the tap, since this card may be old by
 * then.
 */
function publishing(set: StaffAudioSet): Html | '' {
  if (!set.complete) return html`<p>Chưa đủ bộ nguồn. Bổ sung các đoạn còn thiếu trước khi phát cả bộ.</p>`;
  if (set.draftCount === 0 || !globalThis.QuiloSharedDemo) return '';
  return html`<button type="button" class="btn teal full" data-publish-audio-set="${setName(set.classId, set.sessionNo, set)}">Phát cả bộ cho lớp</button>`;
}
