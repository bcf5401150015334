export { mimeOf, PREVIEW_NOTE, previewKind } from './coverage/preview';
export { catalogSessionsOf, programOf, programSummary, sessionRows } from './coverage/programs';
export { publishScope } from './coverage/publishing';
export { mapDraft, queueFor } from './coverage/queue';
export { NEXT_STEP, REASON_SHORT } from './coverage/reasons';
export { hasFile, inSession, isExplicit, linkPatch, sessionsOf, unlinkPatch } from './coverage/records';
