/*
 * Merges four groups of operations, all built over the same core, into one object; the groups are
 * spread in turn, so on a shared method name the later group would win.
 */
import type { Core } from '../core/core';
import { materialOperations } from '../materials/material-writes';
import { assignmentOperations } from './assignment-writes';
import { sessionRecordOperations } from './session-records';
import { submitOperations } from './submit-work';

/** What teachers and learners write about their lessons. */
export function courseworkOperations(core: Core) {
  return {
    ...sessionRecordOperations(core),
    ...assignmentOperations(core),
    ...materialOperations(core),
    ...submitOperations(core),
  };
}
