import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import { derived } from '../../kit/derived';
import { bound } from '../../kit/form';
import type { Pages, Portal } from '../../portal';
import { changesIn, typeOf } from './controls';
import { previewOf, publicPageOf } from './public-pages';
import { type ContentRow, storedItem } from './records';
import { siteRowTitle } from './titles';

interface State {
  readonly siteQ: string;
}

export const state: State = { siteQ: '' };

export const pages: Pages = ['adminContent'];
export const shows = ({ state }: Portal): boolean => state.siteTab !== 'facts';

/** With the text that is searched. None before the records are there: a built-in text shown in their place could be saved over them. */
const tabRows = derived(
  (page) => [page.state.siteTab, page.state.siteAdminDocs, page.state.siteStored, page.siteInfo()],
  (page): readonly { row: ContentRow; searched: string }[] => {
    const { siteTab, siteAdminDocs, siteStored } = page.state;
    if (!siteAdminDocs || !siteStored) return [];
    const rows = globalThis.OESiteContent?.adminRows(siteTab, page.siteBase(), siteAdminDocs) ?? [];
    return rows.map((row) => ({ row, searched: JSON.stringify(row.data).normalize().toLowerCase() }));
  },
);

/** Built-in items that make a claim about the centre wait for its confirmation. */
function isConfirmed(page: Portal, type: string, key: string): boolean {
  const { publicNewsIds = ['n1', 'n5'], promoOk, jobsPayOn } = page.siteInfo();
  if (type === 'news') return publicNewsIds.includes(key);
  if (type === 'promo') return Boolean(promoOk);
  return type !== 'job' || Boolean(jobsPayOn);
}

/** Whether visitors see the item; of a page type, whether they see what administrators have made of it. */
function isShown(page: Portal, type: string, { status, key }: ContentRow): boolean {
  return (
    status === 'published' || (status === 'default' && !typeOf(type)?.page && isConfirmed(page, type, key))
  );
}

const pageStatus: Readonly<Record<string, string>> = {
  published: 'Bản đã sửa đang hiện',
  default: 'Đang dùng nội dung mặc định',
  draft: 'Bản sửa: Nháp — đang dùng nội dung mặc định',
};

const tones = { published: 'ok', draft: 'warn', default: 'plain' };

function statusOf(page: Portal, type: string, row: ContentRow): string {
  const { status } = row;
  if (typeOf(type)?.page)
    return entryOf(pageStatus, status) ?? 'Bản sửa: Không dùng — đang dùng nội dung mặc định';
  if (status === 'default' && !isShown(page, type, row)) return 'Có sẵn — đang ẩn (chưa xác nhận)';
  if (status === 'default' && type === 'campus' && !page.siteInfo().campusOk)
    return 'Có sẵn — hiện dạng “chờ xác nhận”';
  return globalThis.OESiteContent?.statusLabel(status) ?? status;
}

/** What the row's last button does; a page type without a record has nothing to take back. */
function toggleOf(type: string, row: ContentRow, isOn: boolean): { on: boolean; label: string } {
  if (typeOf(type)?.page)
    return { on: row.doc !== null, label: isOn ? 'Dùng nội dung mặc định' : 'Công bố bản sửa' };
  return { on: true, label: isOn ? 'Ẩn khỏi website' : 'Công bố' };
}

export const methods = {
  async quickSiteStatus(
    this: Portal,
    type: string,
    row: ContentRow,
    status: 'published' | 'archived',
  ): Promise<void> {
    const { key, data, order, builtin } = row;
    const title = siteRowTitle(type, data, row);
    const taken = typeOf(type)?.page
      ? `Đã đưa “${title}” về nội dung mặc định (bản đã sửa vẫn giữ, công bố lại được).`
      : `Đã ẩn “${title}” khỏi website (vẫn giữ bản ghi, công bố lại được).`;
    await this.writeSite({
      input: { type, key, status, data, order, builtin },
      changes: (rows, isWritten) => {
        const stored = storedItem(this, { type, key }, rows);
        return stored ? changesIn(type, stored, isWritten ? { ...row, status } : row, status) : [];
      },
      done: () => (status === 'published' ? `Đã công bố “${title}” lên website.` : taken),
    });
  },
};

function shownRow(page: Portal, type: string, row: ContentRow) {
  const { key, data, doc, status } = row;
  const isOn = isShown(page, type, row);
  const toggle = toggleOf(type, row, isOn);
  const editId = `oe-site-edit-${type}-${key}`;
  const details = [data.date, data.city, data.age].map(text).filter(Boolean);
  return {
    key,
    editId,
    title: siteRowTitle(type, data, row),
    details: [row.builtin ? 'Mục có sẵn' : 'Quản trị thêm', ...details].join(' · '),
    tone: entryOf(tones, status),
    statusLabel: statusOf(page, type, row),
    edit: () => page.openSiteEdit(type, row, editId),
    previewOn: doc !== null && status !== 'published',
    preview: page.showPage({
      ...previewOf(page, type, key),
      sitePreview: { type, key, back: 'adminContent' },
    }),
    toggleOn: toggle.on,
    toggleLabel: toggle.label,
    toggleClass: isOn ? 'lms-btn-line' : 'lms-btn-navy',
    toggle: () => page.quickSiteStatus(type, row, isOn ? 'archived' : 'published'),
  };
}

export function bindings(page: Portal) {
  const { siteTab: type, siteQ, siteAdminDocs, siteStored } = page.state;
  const descriptor = typeOf(type);
  const wanted = siteQ.trim().normalize().toLowerCase();
  const rows = tabRows(page).flatMap(({ row, searched }) => (searched.includes(wanted) ? [row] : []));
  const shown = rows.filter((row) => isShown(page, type, row));
  const isLoading = !siteAdminDocs;
  const count = descriptor?.page
    ? `${rows.length} trang · ${shown.length} đang dùng bản đã sửa`
    : `${rows.length} mục · ${shown.length} đang hiện trên website`;
  const noneFound = `Không có mục nào khớp “${siteQ}”.`;
  return {
    siteListOn: true,
    siteListTitle: descriptor?.label ?? '',
    siteListCount: isLoading ? 'Đang tải…' : siteStored && count,
    siteNote: descriptor?.note ?? '',
    siteCanAdd: Boolean(descriptor?.canAdd) && siteStored !== null,
    siteAddLabel: `Thêm ${descriptor?.item ?? ''}`,
    onSiteAdd: () => page.openSiteEdit(type, null, 'oe-site-add'),
    onSitePublic: page.showPage(publicPageOf(type)),
    siteSearch: bound(page, 'siteQ'),
    siteListLoading: isLoading,
    siteListEmptyOn: siteStored !== null && rows.length === 0,
    siteListEmpty: wanted ? noneFound : `Chưa có ${descriptor?.item ?? 'mục'} nào.`,
    siteRows: rows.map((row) => shownRow(page, type, row)),
  };
}
