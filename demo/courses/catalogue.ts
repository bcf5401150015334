/** The course library as a server offers it: every programme's files, and the rows of its curriculum sheet. */

import type { CourseSession } from '../../src/mobile/courses/media/items';
import type { ProgramId } from '../../src/records';
import publicCatalog from '../../src/rules/curriculum/public-catalog';
import { courses } from './courses';
import { type CourseFile, isForChildren, sheetRow } from './library';
import { times } from './source/word';
import { syllabus } from './syllabus';

/** Of one programme, or of all; of one session, or of all. */
export function courseFiles(programId?: ProgramId, sessionNo?: number): CourseFile[] {
  return courses().files.filter(
    (file) =>
      (!programId || file.programId === programId) && (!sessionNo || file.sessionNos.includes(sessionNo)),
  );
}

/** Every session of a programme, with its cells by column letter. */
export function courseSessions(programId: ProgramId): Required<CourseSession>[] {
  return times(publicCatalog.programs[programId]?.sessionCount ?? 0, (index) => {
    const no = index + 1;
    const [topic, content] = syllabus[`${programId}:${no}`] ?? [
      `Lesson ${no}`,
      'Nội dung theo kế hoạch của giáo viên.',
    ];
    const files = courseFiles(programId, no).length;
    const linked = files > 0 ? `${files} tệp trong kho học liệu` : '';
    const cells: Record<string, string> = isForChildren(programId)
      ? { C: topic, D: content, E: linked }
      : { D: topic, E: content, F: '', G: linked, H: '', I: '' };
    return { no, summary: { topic, content }, sourceRows: [{ row: sheetRow(no), content: cells }] };
  });
}
