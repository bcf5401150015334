/** The dialogues and passages, each with the document that its words are printed in. */

import { collapsed } from '../../src/common/text';
import type { TranscriptGuide } from '../../src/mobile/courses/tables';
import { digest } from './digest';
import { type CourseFile, driveId, type Library, type Place, webId } from './library';
import { type Page, pdf } from './print/pdf';
import { recording } from './recordings';
import { clothes, finalTests, midCourseTest, passages, saidOf, sampleTest } from './source/dialogues';
import { slug } from './source/scripts';
import { times } from './source/word';
import { guideOf, shortDigest, transcribe } from './transcripts';
import { examPages } from './workbooks';

/**
 * Takes the first five and the last five words of the collapsed text. In a text of seven words the
 * two overlap: words 1 to 5 and words 3 to 7. With five words or fewer, both hold the whole text.
 */
function edgesOf(text: string): Pick<TranscriptGuide, 'firstWords' | 'lastWords'> {
  const words = collapsed(text).split(' ');
  return { firstWords: words.slice(0, 5).join(' '), lastWords: words.slice(-5).join(' ') };
}

/**
 * Files two library entries for each passage, its recording and its worksheet, and builds the
 * guide from both. The markers, the printed pages and the page number in the guide have to agree,
 * so they all follow from isReading.
 */
export function passageGuides(library: Library): TranscriptGuide[] {
  return passages.map(({ sessionNo, title, vietnamese, paragraphs, questions, isReading }) => {
    const place = `P13:${sessionNo}`;
    // Both markers must be printed on the same page as the script. A reading is framed by its
    // title and by the first words of the line after the script, other passages by two headings.
    const [startMarker, endMarker] = isReading
      ? [title, 'This sheet may be copied']
      : ['Audio script', 'Answer key'];
    // The empty string after each paragraph prints as a blank line.
    const script = paragraphs.flatMap((paragraph) => [paragraph, '']);
    const asked = questions.flatMap(([question], index) => [
      `${index + 1}. ${question}`,
      ...times(2, () => '_'.repeat(48)),
      '',
    ]);
    const answers = questions.map(([, answer], index) => `${index + 1}. ${answer}`);
    // The script stands on the last page in either layout: page 1 of 1 for a reading, where the
    // questions follow it, and page 2 of 2 otherwise, where the answers do. That is why
    // documentPage below can be pages.length.
    const pages: Page[] = isReading
      ? [
          {
            kicker: 'Listen and read',
            title,
            lines: [...script, `${endMarker} for use in class.`, '', '# Questions', ...asked],
          },
        ]
      : [
          { kicker: 'Listen and answer', title, lines: asked },
          {
            kicker: 'Check your work',
            title,
            lines: [`# ${startMarker}`, ...script, `# ${endMarker}`, ...answers],
          },
        ];
    const name = title.replaceAll(' ', '_');
    // Ids come from the title and not from the bytes, so a new recording keeps its id. The extra
    // word in the sheet's key keeps the two files of a passage apart.
    const audio = library.add(place, webId(title), `${name}.mp3`, recording(`passage-${slug(title)}`).bytes);
    const sheet = library.add(place, webId(`${title} sheet`), `${name}_worksheet.pdf`, pdf('sheet', pages));
    return {
      ...guideOf(place, audio, sheet, `Bài nghe · ${vietnamese}`),
      documentPage: pages.length,
      startMarker,
      endMarker,
      ...edgesOf(paragraphs.join(' ')),
    };
  });
}

/**
 * The PDF shows the printed form of each line, while the word counts, the edges and textSHA are
 * taken from saidOf. For lines that have two forms, lineEdits pairs the printed one with the said
 * one.
 */
export function sampleTestGuide(library: Library): TranscriptGuide {
  const place = 'P13:47';
  const startMarker = 'Tapescript';
  const pages = sampleTest.map((lines, index): Page => {
    const printed = lines.map((line) => (typeof line === 'string' ? line : line.printed));
    // The reader takes every line for speech but a count of words: only the first page has a heading.
    const count = `${collapsed(lines.map(saidOf).join(' ')).split(' ').length} words`;
    return {
      ...(index === 0 && { kicker: 'A2 listening sample test' }),
      title: index === 0 ? startMarker : '',
      lines: [...printed, '', count],
    };
  });
  // The pages are joined before the edges and the digest are taken, so both describe one running
  // text without page breaks. The word counts printed under each page are not part of it.
  const said = collapsed(sampleTest.flat().map(saidOf).join(' '));
  const audio = library.add(
    place,
    driveId('sample-test'),
    'A2_listening_sample_test.mp3',
    recording('sample-test').bytes,
  );
  const script = library.add(
    place,
    driveId('sample-test script'),
    'A2_listening_tapescript.pdf',
    pdf('sheet', pages),
  );
  // Page numbers count from 1 in documentPages and lineEdits alike: an edited line in the second
  // group gets page 2. A plain string gives an empty array, which flatMap drops.
  return {
    format: 'multi-page-dialogue',
    ...guideOf(place, audio, script, 'Bài nghe mẫu A2'),
    documentPage: 1,
    documentPages: pages.map((_, index) => index + 1),
    startMarker,
    ...edgesOf(said),
    textSHA: digest(said),
    lineEdits: sampleTest.flatMap((lines, index) =>
      lines.flatMap((line) =>
        typeof line === 'string' ? [] : { page: index + 1, from: line.printed, to: line.said },
      ),
    ),
  };
}

function addSource(
  library: Library,
  places: Place | Place[],
  name: string,
  content: Buffer | string,
): CourseFile {
  // The file ending is cut off before the slug is made. Unlike the ids from driveId and webId,
  // this one takes in a digest of the content, so a revised file gets a new id.
  const id = `source-${slug(name.replace(/\.\w+$/, ''))}-${shortDigest(content)}`;
  return library.add(places, id, name, content);
}

/**
 * The callers word each heading like the sourceSection they hand to transcribe, which ties a text
 * to its place on the page. Line breaks gain a br element, since HTML would otherwise run the
 * lines together.
 */
function webPage(sections: readonly (readonly [heading: string, text: string])[]): string {
  const body = sections.map(
    ([heading, text]) => `<h2>${heading}</h2>\n<p>${text.replaceAll('\n', '<br>\n')}</p>`,
  );
  return `<!doctype html>\n<meta charset="utf-8">\n${body.join('\n')}\n`;
}

export function clothesGuides(library: Library): TranscriptGuide[] {
  const place = 'P14:12';
  const page = webPage(clothes.map((text, index) => [`Exercise ${index + 1}`, text]));
  // Filed once, before the loop, because the exercises share this page. Filing it inside the loop
  // would list the same id once per exercise.
  const source = library.add(place, webId('clothes'), 'Clothes.html', page);
  return clothes.map((text, index) => {
    const exercise = index + 1;
    // The same bytes give the digest in the file name and the content that is filed, so the two
    // agree.
    const { bytes } = recording(`clothes-${exercise}`);
    return transcribe(library, place, {
      audio: library.add(
        place,
        webId(`clothes-${exercise}`),
        `tactics-basic-3-0${exercise}__${shortDigest(bytes)}.mp3`,
        bytes,
      ),
      text,
      title: `Quần áo · Bài tập ${exercise}`,
      source,
      sourceKind: 'html',
      sourceSection: `Exercise ${exercise}`,
      contentType: 'dialogue',
      companion: { slug: `clothes-${exercise}`, name: `Clothes_Exercise_${exercise}_transcript.json` },
    });
  });
}

/** As a store writes a name that it took for Latin-1. Names are compared letter by letter, so nobody may mend them. */
const misread = (name: string): string =>
  Buffer.from(name)
    .toString('latin1')
    .replace(/[\x80-\xa0]/g, '_');

export function finalTestGuides(library: Library): TranscriptGuide[] {
  // The tapescript starts here, after the exam pages: examPages is given 10, and a script of three
  // pages is reported to transcribe as pages 11, 12 and 13. Both uses must move together.
  const firstScriptPage = 11;
  return finalTests.map(({ programId, level, fileName, questions, pages }) => {
    const place = `${programId}:48`;
    const slugOfPapers = `${slug(level)}volume2`;
    // The script pages are printed line by line from the same strings that are joined below as
    // text, so the PDF and the transcript hold the same words in the same order.
    const papers = pdf('sheet', [
      ...examPages(level, questions, firstScriptPage - 1),
      ...pages.map((text) => ({
        kicker: `${level} · Listening`,
        title: 'Tapescript',
        lines: text.split('\n'),
      })),
    ]);
    // The id is made from the name as the source data spells it, while the library lists the
    // misread form. A change to misread would alter names but no ids.
    return transcribe(library, place, {
      audio: library.add(
        place,
        driveId(fileName),
        misread(fileName),
        recording(`final-${slug(level)}`).bytes,
      ),
      text: pages.join('\n'),
      title: `Bài nghe cuối khóa · ${level}`,
      source: addSource(library, place, `${level} sample papers volume 2.pdf`, papers),
      pages: times(pages.length, (index) => firstScriptPage + index),
      sourceKind: 'pdf',
      sourceSection: 'Listening tapescript',
      contentType: 'dialogue',
      companion: { slug: `final-${slugOfPapers}`, name: `${level}Volume2_final_exam_transcript.json` },
    });
  });
}

/**
 * Unlike the clothes exercises, each part has a web page of its own. One base name, such as
 * Starters1_Test3_Part1, gives the recording's id and the names of the recording, the page and the
 * transcript.
 */
export function midCourseGuides(library: Library): TranscriptGuide[] {
  const place = 'P04:25';
  return midCourseTest.map((text, index) => {
    const part = index + 1;
    const name = `Starters1_Test3_Part${part}`;
    return transcribe(library, place, {
      audio: library.add(place, driveId(name), `${name}.mp3`, recording(`mid-course-${part}`).bytes),
      text,
      title: `Kiểm tra giữa khóa · Part ${part}`,
      source: addSource(library, place, `${name}.html`, webPage([[`Part ${part}`, text]])),
      sourceKind: 'html',
      sourceSection: `Part ${part}`,
      contentType: 'dialogue',
      companion: { slug: slug(name), name: `${name}_transcript.json` },
    });
  });
}

/**
 * Files the recording alone, with no guide. Library.add does not look for earlier entries, so a
 * second call would list it twice.
 */
export function pricesRecording(library: Library): CourseFile {
  return library.add('P14:10', webId('prices'), 'shopping-prices.mp3', recording('prices').bytes);
}
