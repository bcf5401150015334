/** The staff with their profiles, below the directory. */
import type { StaffRow } from '../../../provider/contract';
import { causeOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { pagedList } from '../../kit/paged-list';
import type { Pages, Portal } from '../../portal';
import { joined } from '../directory/table';
import { staffRoleLabel } from './list';
import { type Profile, windowsOf } from './stored-profile';

interface State {
  readonly stpNotice: Notice | null;
  /** Some page of the list was thinned out after it had been read. */
  readonly stpPartial: boolean;
}

export const state: State = { stpNotice: null, stpPartial: false };
export const pages: Pages = ['adminStaff'];

const list = pagedList({
  filters: { q: '', title: '', program: '', status: '' },
  ask: async (data, filters, after) => ({
    ...(await data.staffDirectory({ ...filters, after })),
    isFirst: after === null,
  }),
  failure: (error) => `Không tải được danh bạ nhân sự: ${causeOf(error)}`,
  done: (page, { filteredAfterRead = false, isFirst }) =>
    page.setState(({ stpPartial }) => ({ stpPartial: filteredAfterRead || (stpPartial && !isFirst) })),
  keyOf: ({ uid }) => uid,
  onDemand: true,
});

export const methods = {
  staffProfileSaved(this: Portal, said: string): void {
    this.setState({ stpNotice: notice(said) });
  },

  reloadStaffProfiles(this: Portal): Promise<void> {
    return list(this).reload();
  },
};

/** Filters that were changed and not asked for count from the next visit on. */
export function entered(page: Portal): void {
  if (page.isAdminNow() && list(page).isEdited) list(page).reload();
}

export function updated(page: Portal): void {
  if (page.isAdminNow()) list(page).want();
}

function profileLines(profile: Profile | null): readonly [facts: string, windows: string] {
  if (!profile) return ['Chưa có hồ sơ nhân sự', ''];
  const { staffCode, title, programs = [] } = profile;
  const windows = windowsOf(profile);
  return [
    joined(
      `Mã ${staffCode}`,
      title && `Chức danh: ${title}`,
      programs.length > 0 && `Dạy được: ${programs.join(', ')}`,
    ),
    windows ? `Nhận lớp: ${windows}` : 'Khoảng nhận lớp: chưa khai báo',
  ];
}

function rowView(page: Portal, row: StaffRow) {
  // Offline the rows are plain accounts, and say nothing of a profile either way.
  const profile = row.profile === undefined ? page.staffProfCached(row.uid) : row.profile;
  const [facts, windows] = typeof profile === 'object' ? profileLines(profile) : [];
  const name = row.name || row.email || row.uid;
  return {
    uid: row.uid,
    name: row.active === true ? name : `${name} (ngừng công tác)`,
    line: joined(`Vai trò: ${staffRoleLabel(row.role).toLowerCase()}`, facts),
    windows,
    open: () => page.stOpen(row),
  };
}

export function bindings(page: Portal) {
  const shown = list(page);
  return {
    staffProfiles: {
      list: shown,
      rows: shown.rows.map((row) => rowView(page, row)),
      programs: globalThis.OE_PROGRAMS ?? [],
      notice: page.state.stpNotice,
      isPartial: page.state.stpPartial,
      search(event: Event): void {
        event.preventDefault();
        shown.reload();
      },
    },
  };
}
