import { reasonOf } from '../../kit/load';
import type { Portal, PortalState } from '../../portal';
import { entered, FILE_ID, fieldId, fileField, pickedFile, write } from './controls';

interface State {
  /** What stands under the file chooser. */
  readonly siteImgPick: string;
  /** The address of the picture that shows, `pdf` for a document, empty for none. */
  readonly siteImgPreview: string;
}

const none = { siteImgPick: '', siteImgPreview: '' };
export const state: State = none;

export const fields = { _siteImgReq: 0, _siteLocalImg: '' };

export const shows = ({ state }: Portal): boolean => state.modal === 'site';

export const methods = {
  /** Shows the stored file. A picture of an unpublished item opens for administrators only: the provider fetches it. */
  async loadSiteImgPreview(this: Portal): Promise<void> {
    const field = fileField(this.state.siteEdit?.type);
    const address = field ? entered(fieldId(field.k)) : '';
    this._siteImgReq += 1;
    const request = this._siteImgReq;
    const isPdf = address !== '' && field?.type === 'file';
    const isPackaged = address.startsWith('./assets/');
    this.setState({ siteImgPick: '', siteImgPreview: isPdf ? 'pdf' : isPackaged ? address : '' });
    const data = globalThis.OEAuth?.data;
    if (!address || isPdf || isPackaged || !data?.siteImageBlob) return;
    const shown = await data.siteImageBlob(address).then(
      (siteImgPreview) => ({ siteImgPreview }),
      () => ({ siteImgPick: 'Không mở được ảnh hiện tại.' }),
    );
    if (request === this._siteImgReq) this.setState(shown);
  },

  /** Puts the picked file's new reference into the form. Answers whether it is stored, or there was none to store. */
  async uploadSiteFile(this: Portal): Promise<boolean> {
    const { siteEdit } = this.state;
    const field = fileField(siteEdit?.type);
    const file = pickedFile();
    const data = globalThis.OEAuth?.data;
    if (!siteEdit || !field || !file || !data) return true;
    const actor = this._actorReq;
    this.setState({ siteAdminBusy: true, siteNotice: 'Đang tải ảnh…', siteNoticeError: false });
    try {
      if (!data.uploadSiteImage) throw new Error();
      const { url } = await data.uploadSiteImage(siteEdit.type, siteEdit.key, file);
      if (actor !== this._actorReq) return false;
      // Should the record then be refused, the next try need not send the file again.
      write(fieldId(field.k), url);
      write(FILE_ID, '');
      this.setState({ siteAdminBusy: false, siteImgPick: '' });
      return true;
    } catch (error) {
      if (actor !== this._actorReq) return false;
      const reason = reasonOf(error, 'lỗi không rõ');
      this.setState({ siteAdminBusy: false });
      this.siteSays(`Chưa tải được ảnh: ${reason} Nội dung đang nhập vẫn giữ — bấm Lưu để thử lại.`, true);
      return false;
    }
  },
};

/** The picked file stays on the device until the item is saved. */
function showPicked(page: Portal): void {
  release(page);
  const file = pickedFile();
  if (!file) {
    page.loadSiteImgPreview();
    return;
  }
  page._siteImgReq += 1;
  page._siteLocalImg = URL.createObjectURL(file);
  page.setState({
    siteImgPick: `${file.name} · ${Math.round(file.size / 1024)} KB — sẽ tải lên khi bấm Lưu`,
    siteImgPreview: file.type === 'application/pdf' ? 'pdf' : page._siteLocalImg,
  });
}

function release(page: Portal): void {
  if (page._siteLocalImg) URL.revokeObjectURL(page._siteLocalImg);
  page._siteLocalImg = '';
}

function remove(page: Portal): void {
  const field = fileField(page.state.siteEdit?.type);
  if (field) write(fieldId(field.k), '');
  write(FILE_ID, '');
  release(page);
  page.markEdited();
  page.loadSiteImgPreview();
}

function forget(page: Portal): Partial<PortalState> {
  page._siteImgReq += 1;
  release(page);
  return none;
}

export const actorChanged = forget;

export function dialogClosed(page: Portal, kind: string): Partial<PortalState> | undefined {
  return kind === 'site' ? forget(page) : undefined;
}

export const sharesBindings = true;

export function bindings(page: Portal) {
  const { siteImgPick, siteImgPreview, siteEdit } = page.state;
  const isDocument = fileField(siteEdit?.type)?.type === 'file';
  return {
    siteImgPick,
    siteImgShown: siteImgPreview && siteImgPreview !== 'pdf' ? siteImgPreview : '',
    siteImgText: siteImgPreview === 'pdf' ? 'Đã có tệp PDF' : siteImgPreview ? '' : 'Chưa có ảnh',
    siteImgOn: siteImgPreview !== '',
    siteImgAccept: isDocument ? 'application/pdf' : 'image/png,image/jpeg,image/webp',
    onSiteImgPick: () => showPicked(page),
    onSiteImgRemove: () => remove(page),
  };
}

type Members = typeof fields & typeof methods;
declare module '../../portal' {
  interface PortalState extends State {}
  interface PortalMembers extends Members {}
}
