/** Which text a session shows, the class's own or the programme's standard, and which part of it learners see. */
export { audienceCopy, isStaffInstruction } from './audience';
export { ALL_KEYS, legacyFor, planHasCustom, resolve, sourceLabel } from './choice';
export { classDraft, standardDraft } from './drafts';
export { mergeLinks, stdPickable, stdRejectReason } from './sources';
