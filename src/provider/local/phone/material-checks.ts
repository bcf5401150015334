/*
 * Holds back the saving and publishing of a material until it fits its class, programme and file,
 * then hands the call to `former`. Both ways share one test of class, session and link. Saving
 * adds the rule that a personal material stays with its learner, and publishing adds that there is
 * a title and something to open.
 */
import { finite } from '../../../common/number';
import type { Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { plain, recordWriteAllowed, staffRoles, writeActorGuard } from '../core/writing';
import { describedFile, readLocalFile } from '../files/files';
import { sessionsOfProgram } from '../materials/program';
import { linkRefusal } from './links';

/** Tests materials against the stored records once more before they are saved or published. */
export function materialChecks(core: Core, former: DataOperations) {
  const { store } = core;
  const mayWrite = (id: string) => recordWriteAllowed(core, 'materials', id);

  return {
    async saveMaterial(payload, file) {
      const form = plain(payload);
      const stored = store.get('materials', text(form.id));
      // A new material needs only a staff role; a stored one needs the right to write that record
      // too.
      if (!core.rights.roleNeed(staffRoles) || (stored && !mayWrite(text(form.id)))) {
        throw new Error('Không có quyền sửa học liệu.');
      }
      // The form may hold only some fields, so it is laid over the stored record and the whole is
      // tested. `former` still gets the payload as it came.
      const material = { ...stored, ...form };
      mobileMaterialCheck(core, material);
      if (stored?.visibility === 'personal' && !isForSameLearner(stored, material)) {
        throw new Error('Không đổi lớp hoặc người nhận của tài liệu cá nhân.');
      }
      return former.saveMaterial(payload, file);
    },

    async publishMaterial(id, on, options) {
      const material = store.get('materials', id);
      if (!material || !mayWrite(id)) throw new Error('Không có quyền phát hành học liệu.');
      // Withdrawing skips these tests, so a material whose file is broken can still be taken back.
      if (on) {
        mobileMaterialCheck(core, material);
        if (!trimmed(material.title)) throw new Error('Học liệu chưa có tên.');
        if (material.sourceType !== 'url') await refuseBrokenFile(core, id, material);
        else if (!material.url) throw new Error('Thêm đường dẫn tải trước khi phát hành.');
      }
      return former.publishMaterial(id, on, options);
    },
  } satisfies Partial<DataOperations>;
}

function mobileMaterialCheck(core: Core, { classId, programId, sessionNo, sourceType, url }: Unread): void {
  const record = core.store.get('classes', text(classId));
  // No class at all is allowed, but a class that is named must exist and be open to the user.
  if (classId && !(record && core.rights.canClass(classId))) {
    throw new Error('Không có quyền sửa học liệu của lớp này.');
  }
  if (text(sessionNo) !== '') {
    const number = finite(sessionNo) ?? 0;
    const last = sessionsOfProgram(core, programId || record?.programId);
    // With 36 sessions, 1 and 36 pass, while 0, 1.5 and 37 are refused. What `finite` can't read
    // has become 0 and is refused too.
    if (!Number.isInteger(number) || number < 1 || number > last) {
      throw new Error('Buổi học không nằm trong chương trình của lớp.');
    }
  }
  // An empty address passes, so a draft can be saved before its link is known; publishing asks for
  // it.
  const reason = sourceType === 'url' && url ? linkRefusal(url) : null;
  if (reason) throw new Error(reason);
}

function isForSameLearner(stored: Unread, material: Unread): boolean {
  return ['classId', 'studentUid', 'visibility'].every((name) => text(stored[name]) === text(material[name]));
}

/** A learner must never find an empty or a cut-off file behind a published material. */
async function refuseBrokenFile(core: Core, id: string, material: Unread): Promise<void> {
  const path = text(material.storagePath);
  const described = path ? describedFile(core, path) : undefined;
  if (!described) throw new Error('Thêm tệp hoặc đường dẫn tải trước khi phát hành.');
  // Only a file marked as local is read and measured. For others the description is enough.
  if (described.local !== true) return;

  // The read takes time, and the record may change meanwhile. Its text from before is compared
  // afterwards, so even a new title stops the publishing.
  const before = JSON.stringify(material);
  const recheck = writeActorGuard(
    core,
    () =>
      recordWriteAllowed(core, 'materials', id) && JSON.stringify(core.store.get('materials', id)) === before,
  );
  const { size } = await readLocalFile(core, path);
  recheck();
  const stated = finite(material.fileSize);
  // An empty file is refused even when no size is stated. With 3 stated, 2 bytes are refused; with
  // null, any size above 0 will do.
  if (!size || (stated !== null && size !== stated)) throw new Error('Tệp học liệu thiếu hoặc không khớp.');
}
