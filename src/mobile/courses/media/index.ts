/** `QuiloCourseMedia`: the rules for course files, over the reviewed tables. */

import { mediaTables as tables } from '../generated/media-tables';
import * as sets from './audio-sets';
import * as labels from './labels';
import * as study from './study';
import * as guides from './transcript-guides';

export type { CourseAudioSet, Track } from './audio-sets';
export { audioGapSeconds } from './audio-sets';
export type { CourseItem, CourseMaterial, CourseSession } from './items';
export { clean, gameFragment } from './items';
export { documentLabel } from './labels';
export { playbackAudioBlob } from './mp3-trim';
export { filterSessions, sessionDocuments, sessionOverview } from './sessions';
export { missingPhonicsAudio, practiceReference } from './study';
export { transcriptJSON } from './transcript-file';
export type { ClassTranscriptGuide } from './transcript-guides';
export { isJSONTranscriptGuide, transcriptSourceLabel } from './transcript-guides';
export { transcriptDocument, transcriptText } from './transcript-pdf';

/** The rule with its table given. */
function over<Table, Rest extends unknown[], Answer>(
  rule: (table: Table, ...rest: Rest) => Answer,
  table: NoInfer<Table>,
): (...rest: Rest) => Answer {
  // `NoInfer` lets the rule alone decide the table's type, so a table that does not fit is a type
  // error and does not widen the type. The table goes first at each call, which is why the wrapped
  // rules take it as their first parameter.
  return (...rest) => rule(table, ...rest);
}

/**
 * Callers give the items, the session and the programme; the rule picks its own tables from the
 * full set.
 */
export const group = over(sets.group, tables);
/**
 * This rule and the two transcript guides below take the passage transcripts alone, so the three
 * work from the same rows.
 */
export const friendlyTitle = over(labels.friendlyTitle, tables.passageTranscripts);
export const audioTranscriptGuide = over(guides.audioTranscriptGuide, tables.passageTranscripts);
export const classAudioTranscriptGuide = over(guides.classAudioTranscriptGuide, tables.passageTranscripts);
/**
 * The study rules from here on get all the tables.
 */
export const documentGuide = over(study.documentGuide, tables);
export const studySteps = over(study.studySteps, tables);
export const materialStudyGuide = over(study.materialStudyGuide, tables);
export const lessonDocument = over(study.lessonDocument, tables);
export const worksheetAudio = over(study.worksheetAudio, tables);
