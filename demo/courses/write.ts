/*
 * Turns the media and lesson tables from `courses()` into two TypeScript modules, each a typed
 * constant with its data as JSON.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { courses } from './courses';

const folder = 'src/mobile/courses/generated';

/** Writes the tables that the phone's scripts are built with. */
export function writeCourseTables(): void {
  const { mediaTables, lessonTables } = courses();
  writeTable('media-tables', 'mediaTables', 'MediaTables', mediaTables);
  writeTable('lesson-tables', 'lessonTables', 'LessonTables', lessonTables);
}

function writeTable(file: string, name: string, type: string, table: object): void {
  const text = `// Written by the build from demo/courses/.
import type { ${type} } from '../tables';

export const ${name}: ${type} = ${JSON.stringify(table, null, 1)};
`;
  const target = `${folder}/${file}.ts`;
  mkdirSync(folder, { recursive: true });
  // The whole text is compared first, so an unchanged table keeps its file and modification time
  // and sets off no needless rebuild in tools that watch it.
  if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text);
}
