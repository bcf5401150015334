/** `QuiloMaterialLessons`: a class's materials as lessons and listening sets, over the reviewed tables. */

import type { Rows } from '../../../common/record';
import { lessonTables as tables } from '../../courses/generated/lesson-tables';
import type { PracticeSource, Series, WordTrack } from '../../courses/tables';
import * as lessons from './groups';
import * as listening from './listening';
import type { LessonClass, LessonMaterial } from './material';

export type { DisplayGroup } from './display';
export { audioDisplayGroups } from './display';
export type { Availability, Navigation, Range } from './finding';
export { createResumeStore, lessonAvailability, lessonNavigation, matchesQuery } from './finding';
export type { LessonGroup, PracticeGroup } from './groups';
export { detailRows } from './groups';
export type { AudioSet, StaffAudioSet } from './listening';
export { audioGroup } from './listening';

/**
 * Supplies the table of practice sources, so callers pass only their own materials and classes.
 */
export const groups = (materials: Rows<LessonMaterial>, classes: Rows<LessonClass>) =>
  lessons.groups(tables.practiceSources, materials, classes);

export const practiceGroups = (materials: Rows<LessonMaterial>, classes: Rows<LessonClass>) =>
  lessons.practiceGroups(tables.practiceSources, materials, classes);

/**
 * The tables are fixed as the first argument; callers give the remaining ones.
 */
export const audioSets = listening.audioSets.bind(null, tables);
export const staffAudioSets = listening.staffAudioSets.bind(null, tables);

/**
 * Both the bytes and the lesson must match. "63" and 63 ask for the same lesson, while undefined
 * becomes NaN, equals no number and gives null, as when the reader opens a document without a
 * practice target.
 */
export function practiceGuide(sha256: string, sessionNo: unknown): PracticeSource | null {
  const source = tables.practiceSources.find(
    (row) => row.sha256 === sha256 && row.sessionNo === Number(sessionNo),
  );
  // A copy, so that setting a field on the result does not alter the shared table.
  return source ? { ...source } : null;
}

export function vocabularyGuide(programId: string, sessionNo: unknown): Series<WordTrack> | null {
  const series = tables.vocabularySeries.find(
    (row) => row.programId === programId && row.sessionNo === Number(sessionNo),
  );
  // Copying the series alone would still share its tracks and their ipa with the table, so these
  // are copied too.
  return series
    ? { ...series, tracks: series.tracks.map((track) => ({ ...track, ipa: { ...track.ipa } })) }
    : null;
}
