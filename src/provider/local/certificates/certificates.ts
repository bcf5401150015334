import { isLearnerAccount } from '../../../common/centre/seats';
import { finite } from '../../../common/number';
import { fields, filled, list, type Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { page } from '../core/paging';
import { Replay, wellFormedOpId } from '../core/replay';
import type { Change } from '../core/store';
import { adminOnly } from '../core/writing';
import { readLocalFile } from '../files/files';
import { keepWithFile } from '../files/stored-file';

type Rules = OECertOps;

export function certificateOperations(core: Core) {
  return {
    async listCertificatesPage(filters = {}) {
      const { state } = filters;
      const rows = core.scope('certificates', { ...filters });
      const wanted = state ? rows.filter((row) => rulesOf(core).statusOf(row) === state) : rows;
      return page(wanted, filters);
    },

    async certSave(payload) {
      const rules = rulesOf(core);
      administrator(core);
      const form = rules.normalize(payload);
      if (!form.ok) throw new Error(form.reason);
      const { studentUid, classId } = form.value;
      if (!isEnrolled(core, studentUid, classId)) throw new Error('Học viên chưa ghi danh lớp này.');

      const edited = text(payload.certId) ? currentCertificate(core, payload.certId) : undefined;
      if (edited) {
        const moved = edited.status === 'published' && edited.classId !== classId;
        if (!rules.canEdit(edited) || edited.studentUid !== studentUid || moved) {
          throw new Error('Không đổi phạm vi hoặc sửa chứng nhận đã thu hồi.');
        }
      }
      const replay = text(payload.opId) ? replayOf(core, 'certSave', payload) : undefined;
      if (replay?.answer) return { certId: text(replay.answer.certId) };

      const certId = text(edited?.id) || core.id('cert');
      const patch = { ...form.value, programId: text(core.store.get('classes', classId)?.programId) };
      const created = { ...patch, status: 'draft', fileVersion: 0 };
      const result = { certId };
      const event = { action: edited ? 'edit' : 'create' };
      certCommit(core, certId, edited ? patch : created, event, replay ? [replay.change(result)] : []);
      return result;
    },

    async certUpload(certId, file) {
      const rules = rulesOf(core);
      const stillAdministrator = administrator(core);
      if (!rules.canAttach(currentCertificate(core, certId))) {
        throw new Error('Chứng nhận không được thay tệp.');
      }
      const { name, type: mime, size } = fields(file);
      const check = rules.checkFile({ contentType: mime, size });
      if (!check.ok) throw new Error(check.reason);

      const path = rules.uploadPath(certId, core.id('up'), mime);
      await keepWithFile(core, path, file, () => {
        stillAdministrator();
        if (!rules.canAttach(currentCertificate(core, certId))) {
          throw new Error('Chứng nhận vừa thay đổi trạng thái.');
        }
        const staged = { local: true, certId, temporary: true, name: text(name), mime, size };
        core.write('demoFiles', path, staged);
      });
      return path;
    },

    async certAttach(payload) {
      const rules = rulesOf(core);
      const stillAdministrator = administrator(core);
      const { version } = payload;
      const certId = text(currentCertificate(core, payload.certId).id);
      const replay = replayOf(core, 'certAttach', payload);
      if (replay.answer) {
        return { version: Number(replay.answer.version), filePath: text(replay.answer.filePath) };
      }

      const uploadPath = text(payload.uploadPath);
      const staged = core.store.get('demoFiles', uploadPath);
      const own = staged?.certId === certId && uploadPath.startsWith(`certificates-upload/${certId}/`);
      if (!staged?.temporary || !own) throw new Error('Tệp tạm không thuộc chứng nhận này.');
      const fileName = rules.safeName(payload.fileName || staged.name, staged.mime);

      /** The certificate's present file version. Throws unless the requested version is the one after it. */
      const replaced = (message: string): number => {
        const certificate = currentCertificate(core, certId);
        const before = finite(certificate.fileVersion) ?? 0;
        if (!rules.canAttach(certificate) || version !== before + 1) throw new Error(message);
        return before;
      };
      const next = replaced('Phiên bản tệp không khớp — đọc lại rồi thử.') + 1;
      const changed = 'Chứng nhận vừa thay đổi phiên bản.';

      const bytes = await readLocalFile(core, uploadPath);
      stillAdministrator();
      replaced(changed);
      if (!isWhole(rules, bytes, staged.mime, staged.size)) throw new Error('Tệp chưa trọn hoặc sai loại.');

      const filePath = rules.filePath(certId, next, fileName, core.id('file'));
      const { mime } = staged;
      const { size } = bytes;
      const file = { local: true, certId, name: fileName, mime, size };
      const result = { version: next, filePath };
      await keepWithFile(core, filePath, bytes, () => {
        stillAdministrator();
        const action = replaced(changed) ? 'replaceFile' : 'file';
        certCommit(
          core,
          certId,
          { fileVersion: next, filePath, fileName, contentType: mime, fileSize: size },
          { action, version: next },
          [{ collection: 'demoFiles', key: filePath, record: file }, replay.change(result)],
        );
      });
      return result;
    },

    async certPublish(payload) {
      const rules = rulesOf(core);
      const stillAdministrator = administrator(core);
      const before = currentCertificate(core, payload.certId);
      const certId = text(before.id);
      const replay = replayOf(core, 'certPublish', payload);
      if (replay.answer) return { ok: true };
      const check = rules.canPublish(before);
      if (!check.ok) throw new Error(check.reason);

      const bytes = await readLocalFile(core, text(before.filePath));
      stillAdministrator();
      const now = currentCertificate(core, certId);
      const same = now.filePath === before.filePath && now.fileVersion === before.fileVersion;
      if (!rules.canPublish(now).ok || !same || !isWhole(rules, bytes, now.contentType, now.fileSize)) {
        throw new Error('Tệp hiện tại không khớp chứng nhận — đọc lại rồi thử.');
      }
      const patch = { status: 'published', publishedAtMs: core.environment.now() };
      certCommit(core, certId, patch, { action: 'publish' }, [replay.change({ ok: true })]);
      return { ok: true };
    },

    async certRevoke(payload) {
      const rules = rulesOf(core);
      administrator(core);
      const certificate = currentCertificate(core, payload.certId);
      const replay = replayOf(core, 'certRevoke', payload);
      if (replay.answer) return { ok: true };
      const check = rules.canRevoke(certificate, payload.reason);
      if (!check.ok) throw new Error(check.reason);

      const event = { action: 'revoke', reason: trimmed(payload.reason) };
      certCommit(core, text(certificate.id), { status: 'revoked' }, event, [replay.change({ ok: true })]);
      core.closeOpenFiles();
      return { ok: true };
    },

    async certHistory(certId) {
      administrator(core);
      currentCertificate(core, certId);
      const meta = core.doc('certificates', metaKey(certId));
      return {
        history: filled(meta?.history),
        revokeReason: text(meta?.revokeReason),
        createdAtMs: meta?.createdAtMs ?? null,
      };
    },
  } satisfies Partial<DataOperations>;
}

function rulesOf(core: Core): Rules {
  const rules = core.environment.rules.OECertOps;
  if (!rules) throw new Error('Chưa nạp quy tắc chứng nhận.');
  return rules;
}

/** Lets administrators through; the returned check does so again after a wait, for the same one. */
function administrator(core: Core): () => void {
  const uid = core.state.user?.uid;
  const check = () => {
    if (core.rights.roleNeed(adminOnly) && core.state.user?.uid === uid) return;
    throw new Error('Chỉ quản trị demo được sửa chứng nhận.');
  };
  check();
  return check;
}

function currentCertificate(core: Core, certId: unknown): StoredRow<'certificates'> {
  // The private record of a certificate lies in the same collection, under a key with slashes.
  if (!/^[A-Za-z0-9_-]+$/.test(text(certId))) throw new Error('Mã chứng nhận không hợp lệ.');
  const certificate = core.doc('certificates', text(certId));
  if (!certificate) throw new Error('Không tìm thấy chứng nhận.');
  return certificate;
}

/** Also learners who have left: they may still be given the certificate of what they finished. */
function isEnrolled(core: Core, studentUid: string, classId: string): boolean {
  const classRecord = core.store.get('classes', classId);
  if (!classRecord || !isLearnerAccount(core.store.get('users', studentUid))) return false;
  const listed = list(classRecord.studentUids).includes(studentUid);
  return listed || core.rights.enrolmentId(classId, studentUid) !== undefined;
}

function isWhole(rules: Rules, bytes: Blob, contentType: unknown, size: unknown): boolean {
  const { ok } = rules.checkFile({ contentType, size: bytes.size });
  return ok && bytes.size === size && bytes.type === contentType;
}

function replayOf(core: Core, action: string, payload: Unread): Replay {
  const opId = text(payload.opId);
  if (!opId) throw new Error('Thiếu mã thao tác chứng nhận.');
  if (!wellFormedOpId.test(opId)) throw new Error('Mã thao tác không hợp lệ.');
  const reused = new Error('Mã thao tác đã dùng với dữ liệu khác.');
  return new Replay(core, 'certDemoOps', opId, rulesOf(core).opFingerprint(action, payload), reused);
}

function metaKey(certId: string): string {
  return `${certId}/private/meta`;
}

/** Keeps the certificate, its private history and what else belongs to the change together, or nothing of it. */
function certCommit(
  core: Core,
  certId: string,
  patch: Stored<'certificates'>,
  event: Unread,
  more: readonly Change[],
): void {
  const now = core.environment.now();
  const byUid = core.state.user?.uid;
  const meta = core.store.get('certificates', metaKey(certId)) ?? { createdAtMs: now, createdBy: byUid };
  const history = [...list(meta.history), { byUid, at: new Date(now).toISOString(), ...event }];
  const privately = { ...meta, history, ...(event.reason ? { revokeReason: event.reason } : undefined) };
  core.commit([
    { collection: 'certificates', key: certId, record: patch },
    { collection: 'certificates', key: metaKey(certId), record: privately },
    ...more,
  ]);
}
