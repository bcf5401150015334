/** Attaches the picked file to the certificate in the form, or puts it in the place of the one that it has. */
import { type Change, isChangedMeanwhile } from '../../../common/edits';
import { isUnsure } from '../../../common/outcome';
import { text } from '../../../common/text';
import type { CertificateRow } from '../../../provider/contract';
import { pickedFile, write } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { storedCertificate } from './stored';

export const state = { certFileBusy: false };

export const shows = (page: Portal): boolean => page.state.modal === 'cert';

const CHOOSER = 'oe-cert-file';

/** Uploaded, and not known to be attached. */
export interface Staged {
  readonly file: File;
  readonly uploadPath: string;
  /** The attachment's answer was lost. */
  readonly isUnsure: boolean;
}

const again = ' — bấm Lưu lại (giữ nguyên tệp) để gắn tiếp đúng bản đã tải, không tạo chứng nhận thứ hai.';

const signatureOf = ({ name, size, lastModified }: File) => [name, size, lastModified].join('|');

export const methods = {
  certFilePick(this: Portal): void {
    this.certFormEdit({ pickedFile: pickedFile(CHOOSER) ?? null });
  },

  /** What the form does not know of the stored file yet; its own would get the version `next`. */
  certFileChanges(this: Portal, stored: CertificateRow | null, next: number, isUnsure = false): Change[] {
    const { certForm } = this.state;
    const version = stored?.fileVersion ?? 0;
    // After a lost answer the next one may be this very file.
    if (!certForm || !stored || version === next - 1 || (isUnsure && version === next)) return [];
    const file = certForm.pickedFile ?? certForm.pending?.file ?? null;
    this.certFormPatch({ fileVersion: version, hasFile: true, pickedFile: file, pending: null });
    return [{ label: 'Tệp', stored: text(stored.fileName) }];
  },

  /** After the words. The file waits in a staging area until it is attached as the next version. */
  async certSaveFile(this: Portal): Promise<void> {
    const { certForm } = this.state;
    const file = certForm?.pickedFile ?? certForm?.pending?.file;
    if (!certForm || !file) return;
    const { certId, studentUid, fileVersion, pending } = certForm;
    const picked = signatureOf(file);
    let staged = pending && signatureOf(pending.file) === picked ? pending : null;
    const dropped = pending && !staged ? 'Đã bỏ tệp chờ gắn trước đó, dùng tệp mới chọn. ' : '';
    this.certFormPatch({ err: '' });
    await save(this, {
      busy: 'certFileBusy',
      prefix: 'ca',
      content: { certId, fileName: file.name, version: fileVersion + 1, picked },
      // The earlier file is attached after all, and this one takes its place.
      corrects: (wanted, { version }) => ({ ...wanted, version: Number(version) + 1 }),
      changes: async (data, wanted) => {
        const stored = (await storedCertificate(data, studentUid, certId)) ?? null;
        return [
          ...this.certWordChanges(stored),
          ...this.certFileChanges(stored, wanted.version, staged?.isUnsure),
        ];
      },
      ask: async (data, { picked: _, ...wanted }, { opId }) => {
        staged ??= { file, uploadPath: await data.certUpload(certId, file), isUnsure: false };
        return data.certAttach({ ...wanted, uploadPath: staged.uploadPath, opId });
      },
      done: ({ version }) => {
        const notice = `${dropped}Đã lưu và gắn tệp (bản v${version}).`;
        this.certFormPatch({ fileVersion: version, hasFile: true, pickedFile: null, pending: null, notice });
        write(CHOOSER, '');
        this.markClean();
      },
      failed: (error) => {
        const reason = reasonOf(error, 'Chưa lưu được.');
        if (isChangedMeanwhile(error)) return this.certFormPatch({ err: reason, notice: '' });
        const isLost = isUnsure(error);
        let err = `Đã lưu thông tin nhưng CHƯA tải được tệp: ${reason} — bấm Lưu lại.`;
        if (staged) err = `Đã lưu thông tin nhưng tệp CHƯA gắn xong: ${reason}${again}`;
        if (staged && isLost) err = `Đã lưu thông tin. Mất kết nối nên chưa rõ tệp đã gắn hay chưa${again}`;
        this.certFormPatch({ err, notice: '', pending: staged && { ...staged, isUnsure: isLost } });
      },
      reread: () => this.certSaved(studentUid),
    });
  },
};
