/** Makes or edits a certificate. Its words are saved first, then its file. */

import { Editing } from '../../../common/editing';
import type { Change } from '../../../common/edits';
import { text } from '../../../common/text';
import { UPLOAD_MAX } from '../../../common/upload';
import { dayFirst } from '../../../common/words';
import type { CertificateRow } from '../../../provider/contract';
import { perActor } from '../../kit/actor';
import { type Bound, onTick, onValue } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { notice } from '../../kit/notice';
import { saveRecord } from '../../kit/save-record';
import type { Dialogs, Portal } from '../../portal';
import { today } from '../words';
import type { Staged } from './file';
import { storedCertificate } from './stored';

type Typed = 'classId' | 'title' | 'kind' | 'issuedAt' | 'note';

interface Words extends Readonly<Record<Typed, string>> {
  readonly demo: boolean;
}

interface CertificateForm extends Words {
  /** Empty until the first save. */
  readonly certId: string;
  readonly studentUid: string;
  readonly studentName: string;
  readonly isPublished: boolean;
  /** Nothing was typed since the words were read or saved. */
  readonly isStored: boolean;
  /** Of the file that the form knows of. */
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

const labels: Readonly<Record<keyof Certificate, string>> = {
  classId: 'Lớp',
  title: 'Tên chứng nhận',
  kind: 'Loại',
  issuedAt: 'Ngày cấp',
  note: 'Ghi chú',
  demo: 'Mẫu thử',
  isPublished: 'Trạng thái',
};

/** Beside the words the form tells whether learners read them. */
interface Certificate extends Words {
  readonly isPublished: boolean;
}

const certificate = perActor(
  (page) =>
    new Editing<Certificate>(
      (name, stored) => {
        const shown = {
          ...stored,
          issuedAt: dayFirst(stored.issuedAt),
          demo: stored.demo ? 'có' : 'không',
          isPublished: stored.isPublished ? 'đã công bố' : 'chưa công bố',
        };
        return { label: labels[name], stored: shown[name] };
      },
      (stored) => page.certFormPatch(stored),
    ),
);

const certificateOf = (row: CertificateRow): Certificate => ({
  ...wordsOf(row),
  isPublished: row.status === 'published',
});

function wordsOf(row?: CertificateRow): Words {
  const rules = globalThis.OECertOps;
  return {
    classId: text(row?.classId),
    title: text(row?.title),
    kind: text(row?.kind || rules?.KINDS[0]),
    issuedAt: row ? text(rules?.msToDate(row.issuedAtMs)) : today(),
    note: text(row?.note),
    demo: row?.demo === true,
  };
}

/** The server cuts the blanks off, and what was typed must be known again. */
const typedIn = ({ classId, title, kind, issuedAt, note, demo }: CertificateForm): Words => ({
  ...{ classId: classId.trim(), title: title.trim(), note: note.trim() },
  ...{ kind, issuedAt, demo },
});

const isSaving = ({ state: now }: Portal) => now.certFormBusy || now.certFileBusy;

export const methods = {
  certFormPatch(this: Portal, patch: Partial<CertificateForm>): void {
    this.setState(({ certForm }) => ({ certForm: certForm && { ...certForm, ...patch } }));
  },

  /** By the user's hand. */
  certFormEdit(this: Portal, patch: Partial<CertificateForm>): void {
    if (!isSaving(this)) this.certFormPatch({ ...patch, err: '', notice: '' });
  },

  /** Without a row, for a new certificate of the chosen learner. */
  certOpenForm(this: Portal, row?: CertificateRow): void {
    const studentUid = row ? text(row.studentUid) : this.state.cert.pickUid;
    if (!row && !studentUid) {
      this.certPatch({ err: 'Tìm và chọn học viên trước khi tạo chứng nhận.' });
      document.getElementById('oe-cert-q')?.focus();
      return;
    }
    const filled = row ? certificateOf(row) : { ...wordsOf(), isPublished: false };
    certificate(this).fill(filled);
    this.setState({
      certForm: {
        ...filled,
        certId: text(row?.id),
        studentUid,
        studentName: this.certLearnerName(studentUid),
        isStored: row !== undefined,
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

  /** What the form does not know of the stored words yet. */
  certWordChanges(this: Portal, stored: CertificateRow | null): readonly Change[] {
    const { certForm } = this.state;
    return certForm ? certificate(this).changes(typedIn(certForm), stored && certificateOf(stored)) : [];
  },

  async certSaveFlow(this: Portal): Promise<void> {
    const form = this.state.certForm;
    if (!form || isSaving(this)) return;
    const hasFileOnly = form.isStored && hasFileToAttach(form);
    if (hasFileOnly || (await saveWords(this, form))) await this.certSaveFile();
  },
};

const hasFileToAttach = ({ pickedFile, pending }: CertificateForm) => Boolean(pickedFile ?? pending);

function saveWords(page: Portal, form: CertificateForm): Promise<boolean> {
  const { certId: id, studentUid, fileVersion, pending } = form;
  return saveRecord(page, {
    busy: 'certFormBusy',
    id,
    typed: typedIn(form),
    form: {
      changes: (_, stored: CertificateRow | null) => [
        ...page.certWordChanges(stored),
        ...page.certFileChanges(stored, fileVersion + 1, pending?.isUnsure),
      ],
    },
    read: async (data, certId) => (await storedCertificate(data, studentUid, certId)) ?? null,
    ask: (data, typed, { id: certId, opId }) => {
      page.certFormPatch({ err: '', notice: '' });
      return data.certSave({ studentUid, ...typed, ...(certId && { certId }), opId });
    },
    madeId: ({ certId }) => certId,
    done: ({ certId }) => {
      certificate(page).saved();
      page.certFormPatch({ certId, isStored: true, notice: 'Đã lưu thông tin chứng nhận.' });
      if (!hasFileToAttach(form)) page.markClean();
    },
    failed: (error) => page.certFormPatch({ err: reasonOf(error, 'Chưa lưu được.') }),
    reread: () => page.certSaved(studentUid),
  });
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
  const busy = isSaving(page);
  const field = (name: Typed): Bound => ({
    value: form[name],
    change: onValue((value) =>
      page.certFormEdit({ [name]: name === 'classId' ? value.toUpperCase() : value, isStored: false }),
    ),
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
    markSample: onTick((demo) => page.certFormEdit({ demo, isStored: false })),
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
