export { audienceCopy, isStaffInstruction } from './audience';
export { ALL_KEYS, legacyFor, planHasCustom, resolve, sourceLabel } from './choice';
export { classDraft, standardDraft } from './drafts';
export { mergeLinks, stdPickable, stdRejectReason } from './sources';
