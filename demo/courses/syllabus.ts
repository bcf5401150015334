/*
 * Builds a table that gives a topic and a line of content for each place, a programme and session
 * such as `P04:25`. Rows come from the word topics, phonics, practices, tests, passages, word
 * series and phrases, and are joined in one list before they become an object. That makes the
 * order of the groups matter, since a later group overrides an earlier one at the same place. A
 * topic that belongs to one of the final sessions is repeated for all of them.
 */
import type { Place } from './library';
import { phonicsBook } from './phonics';
import { finalTests, passages } from './source/dialogues';
import { finalSessions, practices, topics } from './source/kindergarten';
import { revisionSession, setTests } from './source/movers';
import { phrases, wordSeries } from './source/vocabulary';
import type { Word } from './source/word';

/**
 * The topic stands first and the content second; `row` keeps that order.
 */
type Entry = readonly [topic: string, content: string];

/**
 * The declared return type keeps the pair a tuple, which `Object.fromEntries` needs to type its
 * values as `Entry`.
 */
const row = (place: Place, topic: string, content: string): [Place, Entry] => [place, [topic, content]];
const listed = (words: readonly Word[]): string => words.map(({ text }) => text).join(', ');

/** What the curriculum sheets say of the sessions that have files. Of two rows for a session the later holds. */
export const syllabus: Readonly<Record<Place, Entry>> = Object.fromEntries([
  ...Object.entries(topics).flatMap(([session, { title, vietnamese, words }]) =>
    (finalSessions.includes(Number(session)) ? finalSessions : [session]).map((no) =>
      row(`P01:${no}`, title, `${vietnamese}: ${listed(words)}`),
    ),
  ),
  ...phonicsBook().map(({ sessionNo, title, words }) =>
    row(`P01:${sessionNo}`, `Phonics: ${title}`, `Âm và chữ: ${listed(words)}`),
  ),
  ...practices.map(({ sessionNo }) =>
    row(`P01:${sessionNo}`, 'Practice', 'Thực hành đọc và viết các Sightwords bài trước'),
  ),
  row('P04:25', 'Mid-course test', 'Kiểm tra giữa khóa: nghe ba phần'),
  ...finalTests.map(({ programId, level }) =>
    row(`${programId}:48`, 'Final test', `Kiểm tra cuối khóa, trình độ ${level}`),
  ),
  ...Object.entries(setTests).map(([place, key]) =>
    row(place, 'Practice test', `Luyện đề Movers ${key.replace('-', ', Test ')}`),
  ),
  row(revisionSession, 'Revision', 'Ôn tập: chọn một Test để nghe thêm'),
  ...passages.map(({ sessionNo, title, vietnamese }) =>
    row(`P13:${sessionNo}`, title, `Nghe hiểu: ${vietnamese}`),
  ),
  row('P13:47', 'A2 sample test', 'Làm bài nghe mẫu A2'),
  ...wordSeries.map(({ programId, sessionNo, topic, vietnamese }) =>
    row(`${programId}:${sessionNo}`, topic, `Từ vựng: ${vietnamese}`),
  ),
  ...phrases.map(({ programId, sessionNo, title }) =>
    row(`${programId}:${sessionNo}`, 'Pronunciation', `Luyện phát âm: ${title}`),
  ),
  row('P14:12', 'Clothes', 'Nghe tả trang phục; luyện âm f và sh'),
]);
