import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import type { LessonTables, MediaTables } from '../../src/mobile/courses/tables';

const folder = 'src/mobile/courses/generated';

const media: MediaTables = {
  studyGuides: [],
  reviewedStudySources: [],
  moversSources: {},
  moversReferenceTests: [],
  moversTests: {},
  moversBookPages: {},
  tacticsClothes: [],
  fishActivity: [],
  vocabularyWorksheet: {
    programId: 'P14',
    sessionNo: 10,
    documentId: '',
    documentSHA: '',
    title: '',
    tracks: [],
  },
  passageTranscripts: [],
};
const lessons: LessonTables = {
  practiceSources: [],
  vocabularySeries: [],
  moversSeries: [],
  moversBooks: {},
  clothesSources: [],
  pricesSource: '',
  pronunciationSource: '',
};

/** Writes the tables that the phone's scripts are built with. */
export function writeCourseTables(): void {
  writeTable('media-tables', 'mediaTables', 'MediaTables', media);
  writeTable('lesson-tables', 'lessonTables', 'LessonTables', lessons);
}

function writeTable(file: string, name: string, type: string, table: object): void {
  const text = `// Written by the build from demo/courses/.
import type { ${type} } from '../tables';

export const ${name}: ${type} = ${JSON.stringify(table, null, 1)};
`;
  const target = `${folder}/${file}.ts`;
  mkdirSync(folder, { recursive: true });
  if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text);
}
