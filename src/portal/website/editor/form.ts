import type { SiteContent } from '../../../records';
import { pickedFile } from '../../kit/form';
import type { Patch, Portal } from '../../portal';
import { FILE_ID, fieldId, fieldsOf, fileField, formOf, itemIn, readable, shownIn, typeOf } from './controls';
import { type ContentRow, storedItem } from './records';
import { siteRowTitle } from './titles';

interface State {
  /** The item in the dialog. */
  readonly siteEdit: {
    readonly type: string;
    readonly key: string;
    readonly label: string;
    readonly isNew: boolean;
    readonly builtin: boolean;
    readonly order: number;
  } | null;
}

export const state: State = { siteEdit: null };

export const shows = ({ state }: Portal): boolean => state.modal === 'site' && state.siteEdit !== null;

/** The reference of a picked file comes only with its upload. */
function refusalOf(type: string): string {
  const file = pickedFile(FILE_ID) && fileField(type);
  const { data: typed } = itemIn(formOf(type).read());
  const data = file ? { ...typed, [file.k]: '' } : typed;
  return globalThis.OESiteContent?.checkData(type, data) ?? '';
}

export const methods = {
  /** Without a row the item is a new one. */
  openSiteEdit(this: Portal, type: string, row: ContentRow | null, openerId: string): void {
    if (!typeOf(type)) return;
    const now = Date.now();
    const { key = `x${now.toString(36)}`, label = '', builtin = false } = row ?? {};
    const siteEdit = { type, key, label, isNew: !row, builtin, order: row?.order || now };
    this.setState({ siteEdit, siteNotice: null });
    this.openModal('site', () => this.fillSiteForm(row), openerId);
  },

  fillSiteForm(this: Portal, row: ContentRow | null): void {
    formOf(this.state.siteEdit?.type).fill(shownIn(row));
    this.loadSiteImgPreview();
  },

  async saveSiteForm(this: Portal): Promise<void> {
    const { siteEdit } = this.state;
    if (!siteEdit) return;
    const { type, key, order, builtin } = siteEdit;
    const refusal = refusalOf(type);
    if (refusal) {
      this.siteSays(refusal, 'danger');
      return;
    }
    if (!(await this.uploadSiteFile())) return;
    const form = formOf(type);
    const typed = form.read();
    await this.writeSite({
      input: { type, key, order, builtin, ...itemIn(typed) },
      changes: (rows, isWritten) => {
        const stored = storedItem(this, siteEdit, rows);
        const told = form.changes(typed, stored?.doc ? shownIn(stored) : null, isWritten);
        // The picture beside its field shows what the field refers to by now.
        if (told.length > 0) this.loadSiteImgPreview();
        return told.map((change) => readable(type, change));
      },
      done: ({ data, status }) => {
        const saved = `Đã lưu “${siteRowTitle(type, data, siteEdit)}”`;
        return `${saved} · ${globalThis.OESiteContent?.statusLabel(status)}${effect(type, status)}`;
      },
      inDialog: true,
    });
  },
};

function effect(type: string, status: SiteContent['status']): string {
  if (status === 'published') return ' — đang hiện trên website.';
  return typeOf(type)?.page ? ' — trang dùng nội dung mặc định.' : ' — không hiện trên website.';
}

export function dialogClosed(page: Portal, kind: string): Patch | undefined {
  if (kind !== 'site') return undefined;
  return page.state.siteNotice?.tone === 'danger' ? { siteEdit: null, siteNotice: null } : { siteEdit: null };
}

export function bindings(page: Portal) {
  const { siteEdit } = page.state;
  return {
    siteFormOn: true,
    siteFormHint: siteEdit?.builtin
      ? 'Mục có sẵn: lưu ở trạng thái “Đã công bố” sẽ thay nội dung trên website; “Nháp” hoặc “Đã ẩn” sẽ gỡ mục khỏi website.'
      : 'Mục mới chỉ hiện trên website khi ở trạng thái “Đã công bố”. Không xoá hẳn — dùng “Đã ẩn” để gỡ.',
    siteFields: fieldsOf(siteEdit?.type).map(({ k, label, req, max, rows, opts, type }) => ({
      key: k,
      id: fieldId(k),
      label: req ? `${label} *` : label,
      isLine: !type,
      isArea: type === 'textarea',
      isChoice: type === 'select',
      isFile: type === 'image' || type === 'file',
      // A long text that is pasted would lose its end out of sight: it is refused when it is saved.
      max: max ?? 200,
      rows: rows ?? 3,
      choices: opts?.map(([value, name]) => ({ key: value, name })) ?? [],
    })),
    onSiteSave: () => page.saveSiteForm(),
  };
}
