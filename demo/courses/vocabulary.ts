/** Word series and practice phrases. */

import { vocabularyWorksheetId } from '../../src/mobile/courses/media/labels';
import type {
  LessonTables,
  MediaTables,
  ReviewedFile,
  TranscriptGuide,
} from '../../src/mobile/courses/tables';
import { type Library, seriesTrack, webId } from './library';
import { fishPng } from './print/fish';
import { pdf } from './print/pdf';
import { recording } from './recordings';
import { slug } from './source/scripts';
import { type Phrase, phrases, type WordSeries, wordSeries } from './source/vocabulary';
import { round } from './source/word';
import { shortDigest, transcribe } from './transcripts';

/**
 * Makes two pages from one list of words: the first shows each picture with its word, the second
 * asks for the words with the captions blanked.
 */
function worksheetOf({ topic, words }: WordSeries): Buffer {
  const cards = words.map(([caption, picture]) => ({ caption, pictures: [picture] }));
  // Steps of five from the fourth card mix the order, so the answers can't be copied down from the
  // first page. Six words come out as 3, 2, 1, 0, 5, 4. Each card appears once as long as the
  // number of words is not a multiple of five; with ten, only cards 3 and 8 would come up.
  const unnamed = cards.map((_, index) => ({
    ...round(cards, index * 5 + 3),
    caption: '______________',
    task: 'write' as const,
  }));
  const pages = [
    { kicker: topic, title: 'Listen, point and repeat', cards },
    { kicker: topic, title: 'Write the words', cards: unnamed },
  ];
  return pdf('sheet', pages, { name: topic });
}

export function vocabulary(
  library: Library,
): Pick<LessonTables, 'vocabularySeries'> & Pick<MediaTables, 'vocabularyWorksheet'> {
  const made = wordSeries.map((one, index) => {
    const { programId, sessionNo, topic, vietnamese, words } = one;
    const place = `${programId}:${sessionNo}`;
    // The picture in second place is skipped here. A word without a US transcription of its own
    // takes the UK one.
    const tracks = words.map(([word, , uk, us = uk]) => {
      const name = `${topic} - ${word}.mp3`;
      const file = library.add(place, webId(name), name, recording(`word-${slug(word)}`).bytes);
      return { ...seriesTrack(file, word), ipa: { uk: `/${uk}/`, us: `/${us}/` } };
    });
    // The first series gets the fixed id that is shared with the phone's code, and the others an
    // id made from their topic. Moving another series to the front therefore moves that id too.
    const sheet = library.add(
      place,
      index === 0 ? vocabularyWorksheetId : webId(topic),
      `${topic} worksheet.pdf`,
      worksheetOf(one),
    );
    return {
      series: {
        programId,
        sessionNo,
        key: `vocabulary-${programId}-${sessionNo}`,
        title: `${vietnamese} · Luyện từ`,
        tracks,
      },
      worksheet: {
        programId,
        sessionNo,
        documentId: sheet.id,
        documentSHA: sheet.sha256,
        title: topic,
        tracks: tracks.map(({ sourceId, sha256 }) => ({ id: sourceId, sha256 })),
      },
    };
  });
  // Every worksheet is in the library by now, but the table has room for one, that of the first
  // series. `round` throws if there are no series at all.
  return {
    vocabularySeries: made.map(({ series }) => series),
    vocabularyWorksheet: round(made, 0).worksheet,
  };
}

/**
 * Serves as the common stem for the ids of a phrase's instructions and its illustration.
 */
const pageOf = ({ title }: Phrase): string => webId(`page of ${title}`);

function phraseGuide(library: Library, phrase: Phrase): TranscriptGuide {
  const { programId, sessionNo, title, text, uk, us, advice, rounds } = phrase;
  const place = `${programId}:${sessionNo}`;
  // The slug of the title finds the recording, so a changed title needs a recording under the new
  // name.
  const { bytes, ends } = recording(`phrase-${slug(title)}`);
  const audio = library.add(place, webId(title), `${title}.mp3`, bytes);
  const instruction = `${title}\n\nListen to the tongue twister. Say it slowly first, then a little faster.\n\n${text}\n`;
  // The instructions are added as the source of the words, so the guide points to them as well as
  // to the audio. The companion's name starts with a digest of the sound, and so changes when the
  // phrase is recorded again.
  const guide = transcribe(library, place, {
    audio,
    text,
    title: `Luyện phát âm · ${title}`,
    source: library.add(place, `${pageOf(phrase)}_instructions`, `${title} instructions.txt`, instruction),
    sourceKind: 'text',
    sourceSection: `câu luyện ${title}`,
    contentType: 'practice-phrase',
    companion: { slug: 'tongue-twister', name: `${shortDigest(bytes)}-tongue-twister-transcript.json` },
  });
  // A round lasts from the end of the one before it to its own end: ends of 2.5 and 6 give 0 to
  // 2.5 and 2.5 to 6. The recording needs an end for every round, since `round` would begin again
  // at the first.
  return {
    ...guide,
    playbackNote: advice,
    practiceIPA: { uk, us },
    practiceIPALabel: 'Phiên âm tham khảo',
    practiceRounds: rounds.map(([label], index) => ({
      start: ends[index - 1] ?? 0,
      end: round(ends, index),
      label,
    })),
  };
}

/** The first phrase is also an activity of the library, with a picture. */
export function pronunciation(library: Library): { guides: TranscriptGuide[]; fishActivity: ReviewedFile[] } {
  const guides = phrases.map((phrase) => phraseGuide(library, phrase));
  const fish = round(phrases, 0);
  // The guides stand in the order of the phrases, so the first guide belongs to `fish`. Its type
  // leaves the source fields optional, though `transcribe` fills them in.
  const { audioId, audioSHA, sourceDocumentId = '', sourceDocumentSHA = '' } = round(guides, 0);
  const picture = library.add(
    `${fish.programId}:${fish.sessionNo}`,
    `${pageOf(fish)}_illustration`,
    `${fish.title}.png`,
    fishPng(),
  );
  return {
    guides,
    fishActivity: [
      { id: audioId, sha256: audioSHA },
      { id: picture.id, sha256: picture.sha256 },
      { id: sourceDocumentId, sha256: sourceDocumentSHA },
    ],
  };
}
