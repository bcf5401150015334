/** Learners and parents come from two lists: the people records, and the accounts of the tab's role. */
import type { DirectoryRow } from '../../../rules/people/directory/directory';
import { derived } from '../../kit/derived';
import { reasonOf } from '../../kit/load';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { sorted } from '../directory/table';

export type Kind = 'hv' | 'ph';

/**
 * Takes no role, since the records of learners and parents come through the same list.
 * `directoryRows` is what narrows them to the tab.
 */
export const recordList = pagedList({
  filters: { q: '' },
  ask(data, { q }, cursor, page) {
    // Without a search operation the text is left out and plain pages are read. `matchingRows`
    // still applies the text to the rows that are loaded.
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
  // The rows go to the page as well, because `directoryRows` builds from the page's state and not
  // from this list.
  done: (page, { rows }) => page.nhoHoSo(rows),
  delayMs: 280,
});

export const accountList = pagedList({
  filters: { q: '', role: 'hv' },
  // A search reads 25 accounts at a time and a plain listing 50. Both keep to the role of the tab.
  ask: (data, { q, role }, cursor) =>
    q
      ? data.searchUsersPage({ q, role, limit: 25, cursor })
      : data.listUsersPage({ role, limit: 50, cursor }),
  failure: (error) => `Không tìm được tài khoản: ${reasonOf(error, 'lỗi không rõ')}`,
  done: (page, { rows }) => page.ghiNhoNguoiDung(rows),
  delayMs: 280,
});

/** Everybody of the tab's kind who is known so far. */
export const directoryRows = derived(
  ({ state }) => [
    state.peopleTab,
    state.peopleSort,
    state.fbUserMap,
    state.fbPeople,
    state.fbEnrollByUid,
    state.classById,
    state.fbLinks,
  ],
  (page): readonly DirectoryRow[] => {
    // Each part of the state used here must also stand in the list of dependencies above, or a
    // change to it would leave old rows on show.
    const { peopleTab, peopleSort, fbPeople, classById, fbLinks } = page.state;
    const known = [
      page.dsNguoiDung(),
      fbPeople,
      page.enrollRows(),
      Object.values(classById),
      fbLinks,
    ] as const;
    return sorted(globalThis.OEPeople?.directoryRows(peopleTab, ...known) ?? [], peopleSort);
  },
);

/** The classes that any of them is in. */
export const classCodes = derived(
  (page) => [directoryRows(page)],
  (page) => globalThis.OEPeople?.classOptions(directoryRows(page)) ?? [],
);

/** Other pages name an account by its bare uid. */
export function pickedKey({ state: { peoplePick } }: Portal): string {
  // A bare `abc` becomes `u:abc`, while `p:abc` and the empty choice stay as they are. Without the
  // mark no `rowId` would match.
  return !peoplePick || /^[up]:/.test(peoplePick) ? peoplePick : `u:${peoplePick}`;
}

/** Stays chosen while the filters hide the row. */
export function pickedPerson(page: Portal): DirectoryRow | undefined {
  const key = pickedKey(page);
  return directoryRows(page).find(({ rowId }) => rowId === key);
}

/**
 * The uid wins when a person has both ids. Enrolment and link answers are looked up under this id,
 * so asking and reading must both use it.
 */
export const idOf = ({ uid, peopleId }: DirectoryRow): string => uid || peopleId;
