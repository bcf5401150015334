/** What the demo's classes have been handed from the course library. */

import { documentLabel } from '../../src/mobile/courses/media/labels';
import type { ClassRecord, MaterialKind, ProgramId } from '../../src/records';
import { courseFiles } from './catalogue';
import { courses } from './courses';
import type { CourseFile } from './library';
import { topics } from './source/kindergarten';

interface Handout {
  readonly id: string;
  readonly kind: MaterialKind;
  readonly title: string;
  readonly programId: ProgramId;
  readonly classId: ClassRecord['code'];
  readonly sessionNo: number;
  readonly source: CourseFile;
  /** The name under which the class keeps it. */
  readonly file: string;
  readonly draft?: true;
}

interface Delivery {
  readonly classId: ClassRecord['code'];
  readonly programId: ProgramId;
  readonly sessionNo: number;
  /** The programme and session whose files the teacher has borrowed; otherwise they are the session's own. */
  readonly from?: readonly [ProgramId, number];
  /** Of the session's files, by name. */
  readonly files: RegExp;
  /** Only the tracks of these Tests. */
  readonly tests?: readonly string[];
  readonly draft?: true;
}

const lessonPdf = /^(?!Phonics book).*\.pdf$/;
const forLearners = /\.(mp3|pdf|json)$/;

const deliveries: readonly Delivery[] = [
  // Session 63 comes by itself, as the practice of session 62.
  ...[1, 2, 3, 5, 9, 43, 45, 62].map((sessionNo) => ({
    classId: 'KA-90',
    programId: 'P01',
    sessionNo,
    files: lessonPdf,
  })),
  {
    classId: 'A3-90',
    programId: 'P06',
    sessionNo: 22,
    files: /^(Tests Movers [12] book\.pdf|Movers_2_Test_1_transcript\.json)$/,
    tests: ['movers-P06-22-1-2', 'movers-P06-22-2-1'],
  },
  { classId: 'PREA-90', programId: 'P14', sessionNo: 10, files: forLearners },
  { classId: 'PREA-90', programId: 'P14', sessionNo: 12, files: forLearners },
  { classId: 'PREA-90', programId: 'P14', sessionNo: 14, files: /\.mp3$/, draft: true },
  { classId: 'WAY-01', programId: 'P16', sessionNo: 12, files: forLearners },
  { classId: 'WAY-01', programId: 'P16', sessionNo: 14, from: ['P13', 35], files: forLearners },
];

/** The titles of the tracks that belong to a series, by file. */
function trackTitles(isWanted: (key: string) => boolean): Map<string, string> {
  const { moversSeries, vocabularySeries } = courses().lessonTables;
  return new Map(
    [...moversSeries, ...vocabularySeries]
      .filter(({ key }) => isWanted(key))
      .flatMap(({ title, tracks }) =>
        tracks.map(({ sourceId, label }) => [sourceId, `${title} · ${label}`] as const),
      ),
  );
}

export function titleOf(
  { id, name, programId }: Pick<CourseFile, 'id' | 'name' | 'programId'>,
  sessionNo: number,
): string {
  const guides = courses().mediaTables.passageTranscripts;
  const transcribed = guides.find(({ documentId }) => documentId === id);
  if (transcribed) return `Lời bài nghe · ${transcribed.title.replace(/^Bài nghe · | · Part \d$/, '')}`;
  if (id === courses().lessonTables.pricesSource) return 'Nghe giá tiền';
  const topic = programId === 'P01' && topics[sessionNo];
  if (topic) return `${topic.title} · ${topic.vietnamese}`;
  return (
    trackTitles(() => true).get(id) ??
    guides.find(({ audioId }) => audioId === id)?.title ??
    documentLabel(name, id).title
  );
}

function kindOf({ id }: CourseFile): MaterialKind {
  if (id.startsWith('preview-')) return 'slide';
  return id.startsWith('lesson-excerpt-') ? 'syllabus' : 'worksheet';
}

export function handouts(): Handout[] {
  return deliveries.flatMap(({ files, from, tests = [], ...delivery }) => {
    const { classId, programId, sessionNo } = delivery;
    const tracks = trackTitles((key) => tests.includes(key));
    return courseFiles(...(from ?? [programId, sessionNo]))
      .filter(({ id, name }) => files.test(name) || tracks.has(id))
      .map((source, index) => ({
        ...delivery,
        id: `m-${classId.toLowerCase()}-${sessionNo}-${index + 1}`,
        kind: kindOf(source),
        title: titleOf(source, sessionNo),
        source,
        file: source.name.replace(/\.json$/, '.txt'),
      }));
  });
}
