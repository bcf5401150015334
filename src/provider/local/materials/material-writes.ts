import type { Unread } from '../../../common/record';
import { sha256Of } from '../../../common/sha256';
import { text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { publication } from '../core/publication';
import {
  canProgram,
  changeRecord,
  plain,
  recordWriteAllowed,
  save,
  staffRoles,
  typedNumbers,
  writeActorGuard,
} from '../core/writing';
import { chosenFile, keepWithFile } from '../files/stored-file';

export function materialOperations(core: Core) {
  const { store } = core;

  return {
    async saveMaterial(payload, file = null) {
      const form = plain(payload);
      const reason = materialRefusal(core, form) ?? contentFault(core, form);
      if (reason) throw refusal(reason);
      if (!file) return save(core, 'materials', materialRecord(core, form), staffRoles);

      const id = text(form.id) || core.id('material');
      const path = `local-demo/${id}/${core.id('file')}`;
      const chosen = chosenFile(core, file, false, path);
      const before = JSON.stringify(store.get('materials', id));
      const recheck = writeActorGuard(
        core,
        () => !materialRefusal(core, form) && JSON.stringify(store.get('materials', id)) === before,
      );
      const record = {
        ...materialRecord(core, form),
        ...chosen.described,
        // Guides and transcripts are bound to a file by its digest: the old one would vouch for other bytes.
        sha256: await sha256Of(await file.arrayBuffer()),
        ...publication(core, undefined, false),
      };
      await keepWithFile(core, path, file, () => {
        recheck();
        core.commit([chosen.entry, { collection: 'materials', key: id, record: { ...record, id } }]);
      });
      return core.doc('materials', id) ?? { id };
    },

    async publishMaterial(id, on) {
      return changeRecord(core, 'materials', id, publication(core, store.get('materials', id), on));
    },

    async archiveMaterial(id, on) {
      // What comes back is a draft, to be checked before it is published again.
      const becomesDraft = on || store.get('materials', id)?.archived === true;
      return changeRecord(core, 'materials', id, {
        archived: on,
        ...(becomesDraft && publication(core, undefined, false)),
      });
    },

    async getMaterialStaffMeta(id) {
      const material = recordWriteAllowed(core, 'materials', id) && core.doc('materials', id);
      if (!material) throw refusal('Không có quyền dữ liệu riêng giáo viên.');
      return material;
    },
  } satisfies Partial<DataOperations>;
}

/** Why the signed user may not save this material, or null. */
function materialRefusal(core: Core, { id, programId, classId }: Unread): string | null {
  const { rights } = core;
  if (core.store.get('materials', text(id)) && !recordWriteAllowed(core, 'materials', text(id))) {
    return 'Không có quyền nội dung demo.';
  }
  if (programId && rights.roleNeed(['gv']) && !canProgram(core, programId)) {
    return 'Không có quyền chương trình demo.';
  }
  if (!rights.roleNeed(staffRoles)) return 'Không có quyền.';
  return classId && !rights.canClass(classId) ? 'Không có quyền lớp demo.' : null;
}

/** What is wrong with the material as it would be stored, or null. An address is checked whatever the source is. */
function contentFault(core: Core, form: Unread): string | null {
  const { OEMaterials: rules, OE_PROGRAMS: programs } = core.environment.rules;
  const stored = core.store.get('materials', text(form.id));
  const merged = { ...stored, ...form };
  // Only a report can be made for one learner, but an older material of another kind stays theirs.
  if (merged.kind !== 'progressReport' && merged.studentUid === stored?.studentUid) merged.studentUid = '';
  // On a page without the table of programmes, any programme passes.
  const known = programs ?? [{ id: text(merged.programId) }];
  return rules?.checkMeta(merged, known) ?? (form.url ? rules?.checkUrl(form.url) : null) ?? null;
}

/**
 * A form may leave out who sees the material; learners must never get an answer key for that. Where the bytes lie is
 * for the upload to say: a path in the form would open whatever lies there, another learner's certificate too.
 */
function materialRecord(
  core: Core,
  { keepStaffMeta, storagePath: _, filePath: __, ...form }: Unread,
): Unread {
  const stored = core.store.get('materials', text(form.id));
  const merged = { ...stored, ...form };
  const sameKind = stored?.kind === merged.kind && stored?.isTemplate === merged.isTemplate;
  const visibility =
    form.visibility ||
    (sameKind && stored?.visibility) ||
    (core.environment.rules.OEMaterials?.visibilityOf(merged.kind, merged.isTemplate) ?? 'teacher');
  return {
    ...(!stored && { byUid: core.state.user?.uid }),
    ...form,
    ...typedNumbers(form, ['sessionNo']),
    visibility,
    ...(!stored && publication(core, undefined, false)),
    // The form could not load the internal note, so its empty field must not erase the stored one.
    ...(keepStaffMeta === true && { sourceNote: stored?.sourceNote }),
  };
}
