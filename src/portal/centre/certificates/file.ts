/** Attaches the picked file to the certificate in the form, or puts it in the place of the one that it has. */
import { isUnsure } from '../../../common/outcome';
import { pickedFile, write } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { storedCertificate } from './stored';

export const state = { certFileBusy: false };

export const shows = (page: Portal): boolean => page.state.modal === 'cert';

const CHOOSER = 'oe-cert-file';

/** An uploaded file that waits to be attached, by the next save if this one fails. */
export interface Staged {
  readonly file: File;
  readonly uploadPath: string;
  readonly version: number;
}

const goOn = ' — bấm Lưu lại (giữ nguyên tệp) để gắn tiếp đúng bản đã tải, không tạo chứng nhận thứ hai.';

const failures = {
  upload: (reason: string) => `Đã lưu thông tin nhưng CHƯA tải được tệp: ${reason} — bấm Lưu lại.`,
  attach: (reason: string) => `Đã lưu thông tin nhưng tệp CHƯA gắn xong: ${reason}${goOn}`,
  lost: () => `Đã lưu thông tin. Mất kết nối nên chưa rõ tệp đã gắn hay chưa${goOn}`,
  replaced: (reason: string) => reason,
};

const signatureOf = ({ name, size, lastModified }: File) => [name, size, lastModified].join('|');

export const methods = {
  certFilePick(this: Portal): void {
    this.certFormEdit({ pickedFile: pickedFile(CHOOSER) ?? null });
  },

  /** After the words. The file waits in a staging area until it is attached as the next version. */
  async certSaveFile(this: Portal): Promise<void> {
    const { certId = '', studentUid = '', fileVersion = 0, pickedFile, pending } = this.state.certForm ?? {};
    const file = pickedFile ?? pending?.file;
    if (!file) return;
    const picked = signatureOf(file);
    const staged = pending && signatureOf(pending.file) === picked ? pending : null;
    const dropped = pending && !staged ? 'Đã bỏ tệp chờ gắn trước đó, dùng tệp mới chọn. ' : '';
    let step: keyof typeof failures = 'attach';
    this.certFormPatch({ err: '', pending: staged });
    await save(this, {
      busy: 'certFileBusy',
      prefix: 'ca',
      content: { certId, fileName: file.name, version: fileVersion, uploadPath: '', picked },
      // The earlier file is attached after all, and this one takes its place.
      corrects: (wanted, { version }) => ({ ...wanted, version: Number(version) }),
      over: async (data, wanted) => {
        step = 'upload';
        const stored = await storedCertificate(data, studentUid, certId);
        const version = stored?.fileVersion ?? 0;
        if (version !== wanted.version) {
          this.certFormPatch({ fileVersion: version, hasFile: true, pickedFile: file, pending: null });
          step = 'replaced';
          throw new Error(
            `Tệp của bạn chưa gắn: trong lúc bạn sửa, người khác đã gắn “${stored?.fileName}”. Bấm Lưu lần nữa để thay bằng tệp của bạn.`,
          );
        }
        const next = staged ?? {
          file,
          uploadPath: await data.certUpload(certId, file),
          version: version + 1,
        };
        this.certFormPatch({ pending: next });
        return { ...wanted, version: next.version, uploadPath: next.uploadPath };
      },
      ask: (data, { picked: _, ...wanted }, { opId }) => {
        step = 'attach';
        return data.certAttach({ ...wanted, opId });
      },
      done: ({ version }) => {
        this.certFormPatch({
          fileVersion: version,
          hasFile: true,
          pickedFile: null,
          pending: null,
          notice: `${dropped}Đã lưu và gắn tệp (bản v${version}).`,
        });
        write(CHOOSER, '');
        this.markClean();
      },
      failed: (error) => {
        const isLost = step === 'attach' && isUnsure(error);
        const err = failures[isLost ? 'lost' : step](reasonOf(error, 'Chưa lưu được.'));
        this.certFormPatch({ err, notice: '' });
      },
      reread: () => this.certSaved(studentUid),
    });
  },
};
