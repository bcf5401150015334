/** Learners and parents come from two lists: the people records, and the accounts of the tab's role. */
import type { DirectoryRow } from '../../../rules/people/directory/directory';
import { perActor } from '../../kit/actor';
import { reasonOf } from '../../kit/load';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { sorted } from '../directory/table';

export type Kind = 'hv' | 'ph';

export const recordList = pagedList({
  filters: { q: '' },
  ask(data, { q }, cursor, page) {
    if (q && data.searchPeoplePage) return data.searchPeoplePage({ q, limit: 50, cursor });
    if (data.listPeoplePage) return data.listPeoplePage({ limit: 50, cursor });
    throw new Error(
      page.state.page === 'adminPeople'
        ? 'Chưa có phân trang hồ sơ — không coi 50 người là toàn kho.'
        : 'Chưa có phân trang hồ sơ — không coi trang đầu là toàn kho.',
    );
  },
  failure(error, isFurther, { q }) {
    if (isFurther) return reasonOf(error, 'Không tải thêm được hồ sơ.');
    return reasonOf(error, q ? 'Không tìm được hồ sơ.' : 'Không tải được hồ sơ nghiệp vụ.');
  },
  done: (page, { rows }) => page.nhoHoSo(rows),
  delayMs: 280,
});

export const accountList = pagedList({
  filters: { q: '', role: 'hv' },
  ask: (data, { q, role }, cursor) =>
    q
      ? data.searchUsersPage({ q, role, limit: 25, cursor })
      : data.listUsersPage({ role, limit: 50, cursor }),
  failure: (error) => `Không tìm được tài khoản: ${reasonOf(error, 'lỗi không rõ')}`,
  done: (page, { rows }) => page.ghiNhoNguoiDung(rows),
  delayMs: 280,
});

interface Built {
  sources: readonly unknown[];
  rows: readonly DirectoryRow[];
}

const built = perActor((): Built => ({ sources: [], rows: [] }));

/** Everybody of the tab's kind who is known so far. Hundreds are not joined and sorted anew for a keystroke. */
export function directoryRows(page: Portal): readonly DirectoryRow[] {
  const { peopleTab, peopleSort, fbUserMap, fbPeople, fbEnrollByUid, classById, fbLinks } = page.state;
  const sources = [peopleTab, peopleSort, fbUserMap, fbPeople, fbEnrollByUid, classById, fbLinks];
  const last = built(page);
  if (sources.some((source, place) => source !== last.sources[place])) {
    const known = [
      page.dsNguoiDung(),
      fbPeople,
      page.enrollRows(),
      Object.values(classById),
      fbLinks,
    ] as const;
    last.sources = sources;
    last.rows = sorted(globalThis.OEPeople?.directoryRows(peopleTab, ...known) ?? [], peopleSort);
  }
  return last.rows;
}

/** Other pages name an account by its bare uid. */
export function pickedKey({ state: { peoplePick } }: Portal): string {
  return !peoplePick || /^[up]:/.test(peoplePick) ? peoplePick : `u:${peoplePick}`;
}

/** Stays chosen while the filters hide the row. */
export function pickedPerson(page: Portal): DirectoryRow | undefined {
  const key = pickedKey(page);
  return directoryRows(page).find(({ rowId }) => rowId === key);
}

export const idOf = ({ uid, peopleId }: DirectoryRow): string => uid || peopleId;
