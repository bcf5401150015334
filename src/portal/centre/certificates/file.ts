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

const failures = {
  upload: (reason: string) => `Đã lưu thông tin nhưng CHƯA tải được tệp: ${reason} — bấm Lưu lại.`,
  attach: (reason: string) => `Đã lưu thông tin nhưng tệp CHƯA gắn xong: ${reason} — bấm Lưu lại.`,
  lost: () =>
    'Đã lưu thông tin. Mất kết nối nên chưa rõ tệp đã gắn hay chưa — bấm Lưu lại (giữ nguyên tệp) để gắn tiếp đúng bản đã tải, không tạo chứng nhận thứ hai.',
  replaced: (reason: string) => reason,
};

export const methods = {
  certFilePick(this: Portal): void {
    this.certFormEdit({ pickedFile: pickedFile(CHOOSER) ?? null });
  },

  /** After the words. The file waits in a staging area until it is attached as the next version. */
  async certSaveFile(this: Portal): Promise<void> {
    const {
      certId = '',
      studentUid = '',
      fileVersion = 0,
      pickedFile: file,
      unsureFile,
    } = this.state.certForm ?? {};
    if (!file) return;
    const { name: fileName, size, lastModified } = file;
    const dropped =
      unsureFile && unsureFile !== file ? 'Đã bỏ tệp chờ gắn trước đó, dùng tệp mới chọn. ' : '';
    let step: keyof typeof failures = 'attach';
    this.certFormPatch({ err: '' });
    await save(this, {
      busy: 'certFileBusy',
      prefix: 'ca',
      content: { certId, fileName, version: fileVersion, uploadPath: '', picked: [size, lastModified] },
      // The earlier file is attached after all, and this one takes its place.
      corrects: (wanted, { version }) => ({ ...wanted, version: Number(version) }),
      over: async (data, wanted) => {
        step = 'upload';
        const stored = await storedCertificate(data, studentUid, certId);
        const version = stored?.fileVersion ?? 0;
        if (version !== wanted.version) {
          this.certFormPatch({ fileVersion: version, hasFile: true });
          step = 'replaced';
          throw new Error(
            `Tệp của bạn chưa gắn: trong lúc bạn sửa, người khác đã gắn “${stored?.fileName}”. Bấm Lưu lần nữa để thay bằng tệp của bạn.`,
          );
        }
        return { ...wanted, version: version + 1, uploadPath: await data.certUpload(certId, file) };
      },
      ask: (data, { picked: _, ...wanted }, { opId }) => {
        step = 'attach';
        return data.certAttach({ ...wanted, opId });
      },
      done: ({ version }) => {
        const isDraft = !this.state.certForm?.isPublished;
        const next = isDraft ? ' Học viên chưa thấy: bấm Công bố trong danh sách khi đã kiểm.' : '';
        const told = `${dropped}Đã lưu và gắn tệp (bản v${version}).${next}`;
        this.certFormPatch({
          fileVersion: version,
          hasFile: true,
          pickedFile: null,
          unsureFile: null,
          notice: told,
        });
        write(CHOOSER, '');
        this.markClean();
      },
      failed: (error) => {
        const isLost = step === 'attach' && isUnsure(error);
        const err = failures[isLost ? 'lost' : step](reasonOf(error, 'Chưa lưu được.'));
        this.certFormPatch({ err, notice: '', unsureFile: isLost ? (unsureFile ?? file) : null });
      },
      reread: () => this.certSaved(studentUid),
    });
  },
};
