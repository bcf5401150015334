/** The curriculum by role: whole for the staff, and for a class without what has yet to be taught. */
import { text, trimmed } from '../../../src/common/text';
import { vietnamTime } from '../../../src/common/vietnam-time';
import { auxParts, type CatalogMaterial } from '../../../src/curriculum-tables';
import type { StoredRow } from '../../../src/provider/local/core/collections';
import { numbersOf } from '../../../src/rules/curriculum/numbers';
import { contentReleased } from '../../../src/rules/schedule';
import { audienceCopy } from '../../../src/rules/session-content';
import { malformed } from '../refusal';
import { type Callables, everybody, staff } from './ground/callable';
import { curriculaOf, type Source } from './ground/library';
import { denied, type Work } from './ground/work';
import { libraryTables } from './library-tables';

export const curriculum: Callables<
  'learnerCatalog' | 'staffCatalog' | 'staffCatalogAux' | 'sessionStandardRead'
> = {
  learnerCatalog: {
    roles: everybody,
    answer(input, work) {
      const { id: classId, programId = '' } = work.heldClass(input.classId);
      const found = curriculaOf(work.call.documents).get(programId);
      const timetable = work.rows('sessions', (row) => row.classId === classId);
      const { date, minute } = vietnamTime(work.nowMs);
      const sessions = found?.lessons.map(({ sources, sb, note, hw, ...lesson }) => {
        const hwReleased = numbersOf(lesson.no).some((no) => contentReleased(timetable, no, date, minute));
        const texts = {
          sb: audienceCopy(sb).learner,
          note: audienceCopy(note).learner,
          hw: hwReleased ? hw : '',
        };
        return { ...lesson, ...texts, hwReleased, hasContent: true, materials: [] };
      });
      const program = found ? { courseGuide: found.courseGuide, sessions } : null;
      return { scope: 'learner', classId, programId, program };
    },
  },

  staffCatalog: {
    roles: staff,
    answer(input, work) {
      const programId = taughtProgram(work, input.programId);
      const found = curriculaOf(work.call.documents).get(programId);
      const sessions = found?.lessons.map(({ sources, ...lesson }) => ({
        ...lesson,
        hasContent: true,
        materials: sources.map(catalogMaterial),
      }));
      const program = found ? { courseGuide: found.courseGuide, sessions } : null;
      return { scope: 'staff', programId, program, sourceWorkbook: 'Giáo trình Quilo (bản mẫu)' };
    },
  },

  staffCatalogAux: {
    roles: staff,
    answer(input, work) {
      const part = auxParts.find((known) => known === input.part);
      if (!part) throw malformed('Phần giáo trình không hợp lệ.');
      const isAdmin = work.me.role === 'admin';
      if (!isAdmin && part !== 'sessionMap') throw denied();
      const programId = isAdmin && !input.programId ? undefined : taughtProgram(work, input.programId);
      const curricula = [...curriculaOf(work.call.documents)].filter(
        ([id]) => !programId || id === programId,
      );
      return { ok: true, part, programId, data: libraryTables[part](curricula, work) };
    },
  },

  sessionStandardRead: {
    roles: staff,
    answer({ classId, sessionId }, work) {
      const held = work.heldClass(classId);
      const standardOf = (id: unknown) => work.row(`programs/${text(held.programId)}/sessionStandards`, id);
      const standard = standardOf(sessionId) ?? standardOf(lessonOf(work, held, sessionId));
      return standard && { ...standard, exists: true };
    },
  },
};

/** A standard is kept under its lesson's id. A session of the timetable names the lesson by its number. */
function lessonOf(work: Work, { id, programId = '' }: StoredRow<'classes'>, sessionId: unknown) {
  const session = work.row('sessions', sessionId);
  if (session?.classId !== id) return undefined;
  const lessonNo = Number(session.contentSessionNo ?? session.sessionNo);
  const lessons = curriculaOf(work.call.documents).get(programId)?.lessons;
  return lessons?.find(({ no }) => numbersOf(no).includes(lessonNo))?.id;
}

function taughtProgram(work: Work, given: unknown): string {
  const programId = trimmed(given).toUpperCase();
  if (!/^P\d\d$/.test(programId)) throw malformed('Mã khóa không hợp lệ.');
  const classes = work.rows('classes', (row) => row.programId === programId);
  if (work.me.role !== 'admin' && !classes.some((record) => work.holds(record))) throw denied();
  return programId;
}

function catalogMaterial({ sourceId, name, kind, reason, bytes, href }: Source): CatalogMaterial {
  const entry = { sourceId, title: name, kind, needsReview: reason === 'kind' || reason === 'brand' };
  if (reason === 'folder')
    return { ...entry, relation: 'folder_ref', availability: 'collection', action: 'collection' };
  if (reason === 'webapp')
    return { ...entry, href, relation: 'webapp', availability: 'webapp_link', action: 'webapp_link' };
  if (href) return { ...entry, href, availability: 'external_link', action: 'open_url' };
  if (bytes < 0) return { ...entry, availability: 'missing', action: 'index_only' };
  return { ...entry, hasLocalFile: true, availability: 'local_file', action: 'local_unimported' };
}
