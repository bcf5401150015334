export { audienceCopy, isStaffInstruction } from './session-content/audience';
export { ALL_KEYS, legacyFor, planHasCustom, resolve, sourceLabel } from './session-content/choice';
export { classDraft, standardDraft } from './session-content/drafts';
export { mergeLinks, stdPickable, stdRejectReason } from './session-content/sources';
