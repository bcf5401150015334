/** Which sessions of a programme have their materials in the store, and what to do about those that are missing. */
export { mimeOf, PREVIEW_NOTE, previewKind } from './preview';
export { catalogSessionsOf, programOf, programSummary, sessionRows } from './programs';
export { publishScope } from './publishing';
export { mapDraft, queueFor } from './queue';
export { NEXT_STEP, REASON_SHORT } from './reasons';
export { hasFile, inSession, isExplicit, linkPatch, sessionsOf, unlinkPatch } from './records';
