import type { UserRow } from '../../../provider/contract';
import type { User } from '../../../records';
import { moreOf, Picker } from '../../frame/dialog/picker';
import { onValue } from '../../kit/form';
import { pagedList } from '../../kit/paged-list';
import type { Patch, Portal } from '../../portal';

type Uid = User['uid'];

export const state = {
  pickStaffQ: '',
  /** The choice of `teacherPicker`, which the class form, the teacher change and the staff's hand-over share. */
  classStaffUid: '',
};

const nobody: readonly UserRow[] = [];

/** Whom it finds enters the name book, and can be chosen from then on. */
const search = pagedList({
  filters: { q: '' },
  ask: async (data, { q }) => (q ? data.searchUsersPage({ q, role: 'gv', limit: 25 }) : { rows: nobody }),
  failure: () => 'Chưa tìm được trên máy chủ — gõ lại để thử lần nữa.',
  done: (page, { rows }) => page.ghiNhoNguoiDung(rows),
  delayMs: 280,
});

function typed(page: Portal, pickStaffQ: string): void {
  page.setState({ pickStaffQ });
  page.schedulePickStaffSearch(pickStaffQ);
}

export const methods = {
  /** The staff's pages and the hits of the search all stand in the name book. */
  nhanSuChonDuoc(this: Portal): readonly UserRow[] {
    return this.dsNguoiDung();
  },

  schedulePickStaffSearch(this: Portal, q: string): void {
    search(this).type({ q });
  },

  /** For a dialog that opens: ends the last one's search, and answers the patch that empties its text. */
  resetPickStaff(this: Portal): Patch {
    search(this).forget();
    return { pickStaffQ: '' };
  },

  /** For the part `picker`. */
  teacherPicker(this: Portal): Picker {
    return new Picker(this, {
      items: () => globalThis.OEPicker?.fromUsers(this.nhanSuChonDuoc(), 'gv') ?? [],
      query: this.state.pickStaffQ,
      chosen: this.state.classStaffUid,
      none: 'Chưa gán giáo viên',
      people: true,
      search: (query) => typed(this, query),
      choose: (classStaffUid) => this.setState({ classStaffUid }),
      more: moreOf,
    });
  },

  /** For the part `teacher-select`, whose choice the dialog keeps. `extraIds` are offered whoever they are. */
  teacherSelect(this: Portal, chosen: Uid, choose: (uid: Uid) => void, extraIds: readonly Uid[] = []) {
    const { pickStaffQ: q } = this.state;
    const { busy, error } = search(this);
    const nameOf = (uid: Uid) => this.personName(uid);
    return {
      value: chosen,
      change: onValue(choose),
      options:
        globalThis.OEPicker?.staffOptions(this.nhanSuChonDuoc(), { cur: chosen, q, extraIds, nameOf }) ?? [],
      search: { value: q, change: onValue((query) => typed(this, query)) },
      isSearching: busy && q.trim() !== '',
      status: busy && q.trim() ? 'Đang tìm…' : error,
    };
  },
};
