/** The catalogue of campuses and rooms. */
import type { PlaceKind, PlaceRow } from '../../../provider/contract';
import { causeOf, load } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { pagedList } from '../../kit/paged-list';
import { tabs } from '../../kit/tabs';
import type { Pages, Portal } from '../../portal';
import { joined } from '../directory/table';
import { campusLabel, isStopped, placeWord, statusWord } from './words';

interface State {
  /** Of any status, to name the rooms' campuses and to choose from. */
  readonly catCampuses: readonly PlaceRow[];
  readonly catNotice: Notice | null;
}

export const state: State = { catCampuses: [], catNotice: null };
export const pages: Pages = ['adminSettings'];

const TABS = [
  { key: 'campus', label: 'Cơ sở' },
  { key: 'room', label: 'Phòng' },
] as const;

const kindOf = (tab: string): PlaceKind => (tab === 'room' ? 'room' : 'campus');

const list = pagedList({
  filters: { tab: 'campus', q: '', status: '', campusId: '' },
  ask: (data, { tab, ...filters }, after) =>
    data.listCatalogPage({ kind: kindOf(tab), ...filters, after, limit: 20 }),
  failure: (error) => `Không tải được danh mục (chưa phải “trống”): ${causeOf(error)}`,
  done: (page, _, still) =>
    load(still, (data) => data.listCatalogPage({ kind: 'campus', limit: 50 }), {
      done: ({ rows }) => page.setState({ catCampuses: rows }),
    }),
  keyOf: ({ id }) => id,
});

export const methods = {
  /** A dialog has saved. The row shows it even when the list can't be read again. */
  catalogChanged(this: Portal, said: string, written: Partial<PlaceRow>): void {
    list(this).patchRows((row) => (row.id === written.id ? { ...row, ...written } : row));
    this.closeModal('done');
    this.setState({ catNotice: notice(said) });
  },

  reloadPlaces(this: Portal): void {
    list(this).reload();
  },
};

export function updated(page: Portal): void {
  if (page.isAdminNow()) list(page).want();
}

function showTab(page: Portal, tab: PlaceKind): void {
  list(page).forget();
  list(page).filter({ tab, q: '', ...(tab === 'campus' && { campusId: '' }) });
}

function roomLine({ campusId, capacity, legacyKeys = [] }: PlaceRow, campuses: readonly PlaceRow[]): string {
  const campus = campuses.find(({ id }) => id === campusId);
  return joined(
    `Cơ sở: ${campus?.name ?? campusId}${campus && isStopped(campus) ? ' (ngừng dùng)' : ''}`,
    capacity ? `Sức chứa ${capacity}` : 'Chưa nhập sức chứa',
    legacyKeys.length > 0 && `Tên ghi tay cũ trùng phòng: ${legacyKeys.join(', ')}`,
  );
}

function rowView(page: Portal, kind: PlaceKind, row: PlaceRow) {
  const address = row.address ? `Địa chỉ: ${row.address}` : 'Chưa nhập địa chỉ';
  const stopped = isStopped(row);
  return {
    id: row.id,
    title: `${row.name} · mã ${row.code}`,
    line: kind === 'room' ? roomLine(row, page.state.catCampuses) : address,
    status: statusWord(row),
    tone: stopped ? 'warn' : 'plain',
    action: stopped ? 'Khôi phục' : 'Ngừng dùng',
    edit: () => page.catOpenEdit(kind, row),
    changeStatus: () => page.catOpenStatus(kind, row, stopped ? 'active' : 'inactive'),
  };
}

export function bindings(page: Portal) {
  const shown = list(page);
  const { tab, q, status, campusId } = shown.filters;
  const kind = kindOf(tab);
  const word = placeWord(kind);
  return {
    places: {
      list: shown,
      tabs: tabs(TABS, kind, (other) => showTab(page, other)),
      isRooms: kind === 'room',
      campuses: page.state.catCampuses.map((campus) => ({
        id: campus.id,
        label: campusLabel(campus) + (isStopped(campus) ? ' — ngừng dùng' : ''),
      })),
      rows: shown.rows.map((row) => rowView(page, kind, row)),
      none:
        q.trim() || status || campusId
          ? 'Không có bản ghi khớp bộ lọc.'
          : `Chưa có ${word} nào — bấm “Thêm ${word}”. Danh mục do trung tâm nhập, không có sẵn.`,
      notice: page.state.catNotice,
      addLabel: `Thêm ${word}`,
      add: () => page.catOpenEdit(kind, { id: '', campusId }),
    },
  };
}
