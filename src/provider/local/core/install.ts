import { isRecord } from '../../../common/record';
import type { DataOperations } from '../../contract';
import type { Core } from './core';
import { refusal } from './failure';

type Name = keyof DataOperations;

/** Their first argument is a record that they only read. A missing one counts as empty. */
const readsPayload = new Set<string>([
  'saveGrade',
  'saveReport',
  'submitWork',
  'adminReport',
  'listCertificatesPage',
  'certSave',
  'certAttach',
  'certPublish',
  'certRevoke',
  'openMaterial',
  'openCertificate',
  'openSubmissionFile',
] satisfies Name[]);

/** Their first argument is a record that they store. A missing one must not be stored as an empty one. */
const storesPayload = new Set<string>([
  'createClass',
  'updateClass',
  'createPerson',
  'peopleUpsert',
  'saveMaterial',
  'saveAssignment',
  'saveSiteContent',
  'saveSessionPlan',
] satisfies Name[]);

/**
 * Puts operations into the core's table, in the place of any of the same name. Each then starts from the newest
 * records, whichever tab wrote them, and need not ask whether its payload is a record.
 */
export function install(core: Core, operations: Partial<DataOperations>): void {
  for (const [name, operation] of Object.entries(operations)) {
    Reflect.set(core.operations, name, (...given: unknown[]) => {
      core.store.catchUp?.();
      if (!isRecord(given[0])) {
        if (storesPayload.has(name)) return Promise.reject(refusal('Thiếu nội dung cần lưu.'));
        if (readsPayload.has(name)) given[0] = {};
      }
      return Reflect.apply(operation, undefined, given);
    });
  }
}
