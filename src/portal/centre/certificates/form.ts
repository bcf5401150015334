/** Makes or edits a certificate. Saving takes up to three steps, and a retry goes on where the last try stopped. */
import { newId } from '../../../common/id';
import { text } from '../../../common/text';
import { UPLOAD_MAX } from '../../../common/upload';
import type { CertificateRow, DataOperations } from '../../../provider/contract';
import { type Bound, onTick, onValue, pickedFile, write } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { notice } from '../../kit/notice';
import { type Attempt, forgetAttempt, save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { today } from '../words';

/** A file that is uploaded and waits to be attached, always under the same version and operation id. */
interface Staged {
  readonly signature: string;
  readonly uploadPath: string;
  readonly fileName: string;
  readonly version: number;
  readonly opId: string;
}

type Typed = 'classId' | 'title' | 'kind' | 'issuedAt' | 'note';

interface CertificateForm extends Readonly<Record<Typed, string>> {
  /** Empty until the first save. */
  readonly certId: string;
  readonly studentUid: string;
  readonly studentName: string;
  readonly demo: boolean;
  readonly isPublished: boolean;
  readonly fileVersion: number;
  readonly hasFile: boolean;
  readonly pickedFile: File | null;
  readonly pending: Staged | null;
  readonly err: string;
  readonly notice: string;
}

interface State {
  readonly certForm: CertificateForm | null;
  readonly certFormBusy: boolean;
}

export const state: State = { certForm: null, certFormBusy: false };

export const dialogs: Dialogs<'cert'> = {
  cert: {
    title: 'Chứng nhận',
    lead: 'Lưu nháp trước; gắn tệp PDF / ảnh; công bố sau khi kiểm. Chỉ quản trị.',
    size: 'm',
    kicker: 'Chứng nhận',
    closed: () => ({ certForm: null }),
  },
};

export const shows = (page: Portal): boolean => page.state.modal === 'cert';

const CHOOSER = 'oe-cert-file';

function patchForm(page: Portal, patch: Partial<CertificateForm>): void {
  page.setState(({ certForm }) => ({ certForm: certForm && { ...certForm, ...patch } }));
}

function edit(page: Portal, patch: Partial<CertificateForm>): void {
  patchForm(page, page.state.certFormBusy ? {} : { ...patch, err: '', notice: '' });
}

export const methods = {
  /** Without a row, for a new certificate of the chosen learner. */
  certOpenForm(this: Portal, row?: CertificateRow): void {
    const rules = globalThis.OECertOps;
    const studentUid = row ? text(row.studentUid) : this.state.cert.pickUid;
    if (!row && !studentUid) {
      this.certPatch({ err: 'Tìm và chọn học viên trước khi tạo chứng nhận.' });
      return;
    }
    forgetAttempt(this, 'certFormBusy');
    this.setState({
      certForm: {
        certId: text(row?.id),
        studentUid,
        studentName: this.certLearnerName(studentUid),
        classId: text(row?.classId),
        title: text(row?.title),
        kind: text(row?.kind || rules?.KINDS[0]),
        issuedAt: row ? text(rules?.msToDate(row.issuedAtMs)) : today(),
        note: text(row?.note),
        demo: row?.demo === true,
        isPublished: row?.status === 'published',
        fileVersion: row?.fileVersion ?? 0,
        hasFile: Boolean(row?.filePath),
        pickedFile: null,
        pending: null,
        err: '',
        notice: '',
      },
    });
    this.openModal('cert');
  },

  certFilePick(this: Portal): void {
    edit(this, { pickedFile: pickedFile(CHOOSER) ?? null });
  },

  async certSaveFlow(this: Portal): Promise<void> {
    const form = this.state.certForm;
    if (!form) return;
    const { certId, studentUid, classId, title, kind, issuedAt, note, demo, pickedFile: file } = form;
    const isReplaced = file && form.pending && signatureOf(file) !== form.pending.signature;
    const progress: Progress = { step: 'record', certId, pending: isReplaced ? null : form.pending };
    const reached = () => ({ certId: progress.certId, pending: progress.pending });
    await save(this, {
      busy: 'certFormBusy',
      content: { studentUid, classId, title, kind, issuedAt, note, demo, ...(certId && { certId }) },
      ask: async (data, record, attempt) => {
        patchForm(this, { err: '', notice: '' });
        progress.certId = (await data.certSave({ ...record, opId: attempt.opId })).certId;
        return attachFile(data, form, progress, attempt);
      },
      done: (version) => {
        const dropped = isReplaced ? 'Đã bỏ tệp chờ gắn trước đó, dùng tệp mới chọn. ' : '';
        patchForm(this, {
          certId: progress.certId,
          pending: null,
          pickedFile: null,
          ...(version !== null && { fileVersion: version, hasFile: true }),
          notice:
            dropped +
            (version === null ? 'Đã lưu thông tin chứng nhận.' : `Đã lưu và gắn tệp (bản v${version}).`),
        });
        write(CHOOSER, '');
        this.markClean();
        this.certSaved(studentUid);
      },
      failed: (error) => {
        patchForm(this, { ...reached(), err: failures[progress.step](reasonOf(error, 'Chưa lưu được.')) });
        if (progress.certId) this.certSaved(studentUid);
      },
    });
  },
};

/** How far one save has come. */
interface Progress {
  step: keyof typeof failures;
  certId: string;
  pending: Staged | null;
}

const failures = {
  record: (reason: string) => reason,
  upload: (reason: string) => `Đã lưu thông tin nhưng CHƯA tải được tệp: ${reason} — bấm Lưu lại.`,
  attach: (reason: string) =>
    `Đã lưu thông tin nhưng tệp CHƯA gắn xong: ${reason} — bấm Lưu lại (giữ nguyên tệp) để gắn tiếp đúng bản đã tải, không tạo chứng nhận thứ hai.`,
};

const signatureOf = ({ name, size, lastModified }: File) => [name, size, lastModified].join('|');

/** Answers the version that was attached, or null when there was no file to attach. */
async function attachFile(
  data: DataOperations,
  { pickedFile: file, fileVersion }: CertificateForm,
  progress: Progress,
  { still }: Attempt,
): Promise<number | null> {
  const { certId } = progress;
  if (file && !progress.pending && still()) {
    progress.step = 'upload';
    progress.pending = {
      signature: signatureOf(file),
      uploadPath: await data.certUpload(certId, file),
      fileName: file.name,
      version: fileVersion + 1,
      opId: newId('ca', 4),
    };
  }
  if (!progress.pending || !still()) return null;
  progress.step = 'attach';
  const { signature: _, ...staged } = progress.pending;
  return (await data.certAttach({ certId, ...staged })).version;
}

function fileLine({ certId, pickedFile: file, hasFile, fileVersion }: CertificateForm): string {
  if (file) return `Đã chọn: ${file.name} — bấm Lưu để gắn tệp.`;
  if (!certId)
    return `PDF hoặc ảnh PNG / JPG / WEBP, tối đa ${UPLOAD_MAX}. Có thể lưu nháp trước, gắn tệp sau.`;
  return hasFile
    ? `Đang gắn tệp bản v${fileVersion || 1} — chọn tệp mới để thay (bản cũ vào lưu trữ, chỉ quản trị xem).`
    : 'CHƯA có tệp — cần tệp trước khi công bố.';
}

function saveLabel({ pending, certId }: CertificateForm): string {
  if (pending) return 'Lưu lại (gắn tiếp tệp đã tải)';
  return certId ? 'Lưu' : 'Lưu nháp';
}

function formView(page: Portal, form: CertificateForm) {
  const { certFormBusy: busy } = page.state;
  const field = (name: Typed): Bound => ({
    value: form[name],
    change: onValue((value) => edit(page, { [name]: name === 'classId' ? value.toUpperCase() : value })),
  });
  return {
    studentName: form.studentName,
    error: form.err,
    notice: form.notice ? notice(form.notice) : null,
    classId: field('classId'),
    isClassLocked: busy || form.isPublished,
    title: field('title'),
    kind: field('kind'),
    kinds: [...new Set([...(globalThis.OECertOps?.KINDS ?? []), form.kind])],
    issuedAt: field('issuedAt'),
    note: field('note'),
    isSample: form.demo,
    markSample: onTick((demo) => edit(page, { demo })),
    pickFile: () => page.certFilePick(),
    fileLine: fileLine(form),
    busy,
    saveLabel: saveLabel(form),
    save: () => page.certSaveFlow(),
  };
}

export function bindings(page: Portal) {
  const { certForm } = page.state;
  return { certificateForm: certForm && formView(page, certForm) };
}
