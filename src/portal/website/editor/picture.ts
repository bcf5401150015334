import { entered, pickedFile, write } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import { refusalOf } from '../../kit/load';
import { save } from '../../kit/save';
import type { Patch, Portal } from '../../portal';
import { FILE_ID, fieldId, fileField } from './controls';

interface State {
  /** The reference that the item has. */
  readonly siteImgStored: string;
  /** The file that stays on the device until the item is saved. */
  readonly siteImgPicked: { readonly note: string; readonly address: string } | null;
}

export const state: State = { siteImgStored: '', siteImgPicked: null };

export const shows = ({ state }: Portal): boolean => state.modal === 'site';

/** A picture of an unpublished item opens for administrators only: the provider fetches it. */
const storedPicture = keyedLoad({
  ask: (data, address: string) => data.siteImageBlob(address),
  failure: () => 'Không mở được ảnh hiện tại.',
});

const isDocument = (page: Portal) => fileField(page.state.siteEdit?.type)?.type === 'file';
const isPackaged = (address: string) => address.startsWith('./assets/');

export function updated(page: Portal): void {
  const { siteImgStored: address, siteImgPicked } = page.state;
  const needsFetch = address !== '' && !siteImgPicked && !isDocument(page) && !isPackaged(address);
  storedPicture(page).want(needsFetch ? address : null);
}

export const methods = {
  /** Shows the file that the form refers to. */
  loadSiteImgPreview(this: Portal): void {
    const field = fileField(this.state.siteEdit?.type);
    this.setState({ ...forget(this), siteImgStored: field ? entered(fieldId(field.k)) : '' });
  },

  /** Puts the picked file's new reference into the form. Answers whether it is stored, or there was none to store. */
  async uploadSiteFile(this: Portal): Promise<boolean> {
    const { siteEdit } = this.state;
    const field = fileField(siteEdit?.type);
    const file = pickedFile(FILE_ID);
    if (!siteEdit || !field || !file) return true;
    return save(this, {
      busy: 'siteAdminBusy',
      content: siteEdit,
      ask: (data, { type, key }) => {
        this.siteSays('Đang tải ảnh…', 'info');
        return data.uploadSiteImage(type, key, file);
      },
      // Should the record then be refused, the next try need not send the file again.
      done: ({ url }) => refer(this, url),
      failed: (error) =>
        this.siteSays(
          `${refusalOf(error, 'Chưa tải được ảnh', 'lỗi không rõ')} Nội dung đang nhập vẫn giữ — bấm Lưu để thử lại.`,
          'danger',
        ),
    });
  },
};

function showPicked(page: Portal): void {
  page.loadSiteImgPreview();
  const file = pickedFile(FILE_ID);
  if (!file) return;
  const note = `${file.name} · ${Math.round(file.size / 1024)} KB — sẽ tải lên khi bấm Lưu`;
  page.setState({ siteImgPicked: { note, address: URL.createObjectURL(file) } });
}

function refer(page: Portal, address: string): void {
  const field = fileField(page.state.siteEdit?.type);
  if (field) write(fieldId(field.k), address);
  write(FILE_ID, '');
  page.loadSiteImgPreview();
}

function forget(page: Portal): Patch {
  const { siteImgPicked } = page.state;
  if (siteImgPicked) URL.revokeObjectURL(siteImgPicked.address);
  storedPicture(page).forget();
  return state;
}

export const actorChanged = forget;

export function dialogClosed(page: Portal, kind: string): Patch | undefined {
  return kind === 'site' ? forget(page) : undefined;
}

export const sharesBindings = true;

export function bindings(page: Portal) {
  const { siteImgStored, siteImgPicked } = page.state;
  const { answer, error } = storedPicture(page);
  const hasFile = siteImgPicked !== null || siteImgStored !== '';
  const picture = siteImgPicked?.address ?? (isPackaged(siteImgStored) ? siteImgStored : answer);
  const shown = isDocument(page) ? null : picture;
  const noPicture = isDocument(page) && hasFile ? 'Đã có tệp PDF' : 'Chưa có ảnh';
  return {
    siteImgPick: siteImgPicked?.note ?? error,
    siteImgPreview: shown,
    siteImgText: shown ? '' : noPicture,
    siteImgOn: hasFile,
    siteImgAccept: isDocument(page) ? 'application/pdf' : 'image/png,image/jpeg,image/webp',
    onSiteImgPick: () => showPicked(page),
    onSiteImgRemove: () => {
      page.markEdited();
      refer(page, '');
    },
  };
}
