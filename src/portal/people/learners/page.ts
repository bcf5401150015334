/** Learners and parents, with an account or without, in one list for each. */
import { filled } from '../../../common/record';
import type { DirectoryRow } from '../../../rules/people/directory/directory';
import type { Notice } from '../../kit/notice';
import { tabs } from '../../kit/tabs';
import type { Pages, Patch, Portal } from '../../portal';
import { wantSizes } from '../directory/record';
import { BY_NAME, field, filterSummary, LOADING, layoutOf, pagerOf } from '../directory/table';
import { linksOf, recordIdsOf } from '../families/rows';
import {
  accountList,
  classCodes,
  directoryRows,
  idOf,
  type Kind,
  pickedKey,
  pickedPerson,
  recordList,
} from './lists';
import { personView } from './person';
import { KINDS, rowWords } from './rows';

/**
 * `pickedKey` also accepts a bare uid in `peoplePick`, and an empty string means that nobody is
 * chosen.
 */
interface State {
  readonly peopleTab: Kind;
  readonly peopleClass: string;
  readonly peopleActive: string;
  readonly peopleSort: string;
  readonly peoplePage: number;
  readonly peoplePer: string;
  /** `u:` and a uid, or `p:` and the id of a people record. */
  readonly peoplePick: string;
  /** What the last write to a record or a link did, or why it did nothing. */
  readonly peopleOpNotice: Notice | null;
  readonly famHistOpen: boolean;
}

export const state: State = {
  peopleTab: 'hv',
  peopleClass: '',
  peopleActive: '',
  peopleSort: BY_NAME,
  peoplePage: 1,
  peoplePer: '25',
  peoplePick: '',
  peopleOpNotice: null,
  famHistOpen: false,
};

export const pages: Pages = ['adminPeople'];

const TABS = [
  { key: 'hv', label: 'Học viên' },
  { key: 'ph', label: 'Phụ huynh' },
] as const;

export const methods = {
  /** Shows this tab from its first page, searched for the text. */
  showPeople(this: Portal, peopleTab: Kind, q = ''): void {
    // The order goes back to the name only when the tab really changes, because each kind has its
    // own set of sorts. Without a text, `q` is empty and clears the earlier search in both lists.
    const other = peopleTab !== this.state.peopleTab;
    this.setState({ peopleTab, peoplePage: 1, ...(other && { peopleSort: BY_NAME }) });
    recordList(this).filter({ q });
    accountList(this).filter({ q, role: peopleTab });
  },

  /** Also from another page. */
  openPerson(this: Portal, key: string, kind: Kind): void {
    // `goPage` returns the function that does the move, hence the second call. The tab is set
    // before the pick, so that the key is looked up among rows of its own kind.
    if (this.state.page !== 'adminPeople') this.goPage('adminPeople')();
    this.showPeople(kind);
    pick(this, key);
  },
};

/**
 * Choosing the same person again keeps the notice of their last write, while choosing another
 * clears it. The panel gets the focus either way.
 */
function pick(page: Portal, peoplePick: string): void {
  if (peoplePick !== page.state.peoplePick) page.setState({ peoplePick, peopleOpNotice: null });
  page.focusRecordPanel();
}

/** Asks for what the rows still lack; nothing is asked for twice. */
export function updated(page: Portal): void {
  if (!page.isAdminNow()) return;
  const { peopleTab } = page.state;
  page.wantPeople();
  accountList(page).want();
  const ids = directoryRows(page).map(idOf);
  // Links are wanted for both kinds, but enrolments only for learners, which is also how
  // `isLoading` waits for them.
  page.ensureLinksFor(ids);
  if (peopleTab === 'hv') page.ensureEnrollFor(ids);

  const key = pickedKey(page);
  page.wantContactLinks(key, peopleTab);
  // An account can be chosen from elsewhere before either list has reached it. Its name is then
  // asked for by uid, with the two-character mark cut off.
  if (key.startsWith('u:') && !pickedPerson(page)) page.canTenNguoiDung([key.slice(2)]);
  // Covers the chosen record and those at the other end of its links, since `nameOfKey` can name a
  // `p:` key only from the loaded records. Account keys are filtered out by `recordIdsOf`.
  page.ensurePeople(recordIdsOf([key, ...linksOf(page, key, peopleTab).map(({ other }) => other)]));
  const person = pickedPerson(page);
  page.ensureClasses(filled(person?.classes).map(({ code }) => code));
  wantSizes(page, person?.classes);
}

/**
 * Both lists get the same text, because the rows shown are made from the two together. The pager
 * returns to 1, as the old page may not exist in a shorter result.
 */
function schedulePeopleSearch(page: Portal, q: string): void {
  page.setState({ peoplePage: 1 });
  recordList(page).type({ q });
  accountList(page).type({ q });
}

function matchingRows(page: Portal, all: readonly DirectoryRow[]): DirectoryRow[] {
  const { peopleTab, peopleClass, peopleActive: active } = page.state;
  const rules = globalThis.OEPeople;
  // The text is applied here again because `directoryRows` holds everybody known so far, not just
  // the rows the server found for it.
  const found = rules?.search(all, recordList(page).filters.q, KINDS[peopleTab].searched);
  // The class chosen for learners stays in the state on the parents' tab but must not narrow it.
  // `filtersView` makes the same exception.
  const classId = peopleTab === 'hv' ? peopleClass : '';
  return rules?.filterDirectory(found, { classId, active }) ?? [];
}

function isLoading(page: Portal, all: readonly DirectoryRow[]): boolean {
  const { peopleTab, fbEnrollByUid, enrollLoadErr, linkDone, linkErr } = page.state;
  // True as soon as one row has no entry under its id. An entry counts even when it is empty, so a
  // learner without classes does not keep the page loading.
  const lacks = (answers: object) => all.some((row) => !(idOf(row) in answers));
  // A part that failed is no longer waited for. Otherwise one failed request would leave the count
  // at the loading text for good.
  return (
    [recordList(page), accountList(page)].some(({ answer, error }) => !answer && !error) ||
    (peopleTab === 'hv' && !enrollLoadErr && lacks(fbEnrollByUid)) ||
    (!linkErr && lacks(linkDone))
  );
}

function failure(page: Portal): string {
  const { enrollLoadErr, linkErr } = page.state;
  const enrolments = enrollLoadErr && `Chưa tải được lớp đang học của học viên: ${enrollLoadErr}`;
  // Only one message is shown, and the lists come first, since without their rows the enrolments
  // and links matter less.
  return recordList(page).error || accountList(page).error || enrolments || linkErr;
}

/** The server counts people records only, while the list holds accounts too. */
function totalLine(page: Portal, loaded: number): string {
  const { peopleTab, peopleTotalHv, peopleTotalPh } = page.state;
  const total = peopleTab === 'hv' ? peopleTotalHv : peopleTotalPh;
  // Accounts without a record can push the list above the server's count. With 30 rows loaded and
  // a total of 25 the line is left out, as it is while the total is unknown.
  if (total === null || total < loaded) return '';
  const more =
    loaded < total && bothLists(page).hasMore ? ' Bấm “Tải thêm hồ sơ từ máy chủ” để lấy tiếp.' : '';
  return ` Danh bạ có ${total} hồ sơ ${KINDS[peopleTab].word}.${more}`;
}

function bothLists(page: Portal) {
  const lists = [recordList(page), accountList(page)];
  return {
    hasMore: lists.some(({ hasMore }) => hasMore),
    busy: lists.some(({ busy }) => busy),
    // One button serves both lists, so each is asked for its next part, and the promise settles
    // only after both have answered or one has failed.
    more: () => Promise.all(lists.map(({ more }) => more())),
  };
}

function filtersView(page: Portal) {
  const { peopleTab, peopleClass, peopleActive, peopleSort } = page.state;
  const { q } = recordList(page).filters;
  const classId = peopleTab === 'hv' ? peopleClass : '';
  // Each filter and the sort go through here, so that no choice leaves the pager on a later page
  // of the former result.
  const narrow = (patch: Patch) => page.setState({ ...patch, peoplePage: 1 });
  return {
    q: field(q, (typed) => schedulePeopleSearch(page, typed)),
    isSearching: q.trim() !== '',
    isFiltered: Boolean(q.trim() || classId || peopleActive),
    summary: filterSummary(classId && `lớp ${classId}`, peopleActive, peopleSort),
    classes: classCodes(page),
    classId: field(peopleClass, (chosen) => narrow({ peopleClass: chosen })),
    active: field(peopleActive, (chosen) => narrow({ peopleActive: chosen })),
    sorts: KINDS[peopleTab].sorts,
    sort: field(peopleSort, (chosen) => narrow({ peopleSort: chosen })),
    clear(): void {
      // The class and status are cleared here, and the text by `showPeople`, whose `q` defaults to
      // empty. The tab stays the same, so the chosen sort survives.
      narrow({ peopleClass: '', peopleActive: '' });
      page.showPeople(peopleTab);
    },
  };
}

export function bindings(page: Portal) {
  const { peopleTab, peoplePage, peoplePer, peopleOpNotice } = page.state;
  const { word, heads } = KINDS[peopleTab];
  const all = directoryRows(page);
  const matching = matchingRows(page, all);
  // Pages are cut from the matching rows, not from all of them, so the range in the count line
  // refers to what the filters left.
  const pager = pagerOf(matching, peoplePage, peoplePer, (no, per) =>
    page.setState({ peoplePage: no, peoplePer: per }),
  );
  const filters = filtersView(page);
  const list = bothLists(page);
  const error = failure(page);
  const loading = isLoading(page, all);
  const shown = matching.length
    ? `Đang hiện ${pager.range} hồ sơ ${filters.isFiltered ? 'khớp bộ lọc' : 'đã tải'}.`
    : `Không có hồ sơ ${word} khớp.`;
  const person = pickedPerson(page);
  return {
    peopleDirectory: {
      ...filters,
      list,
      pager,
      tabs: tabs(TABS, peopleTab, (tab) => {
        // `showPeople` does not touch the choice, so it is dropped here. Otherwise the key of a
        // learner would stay chosen on the parents' tab.
        page.setState({ peoplePick: '', peopleOpNotice: null });
        page.showPeople(tab);
      }),
      isLearners: peopleTab === 'hv',
      count: error || (loading ? LOADING : shown + totalLine(page, all.length)),
      error,
      retry: () => page.loadPortalData(page.liveAuth()),
      heads: heads[layoutOf(page)],
      rows: pager.items.map((row) => ({
        ...rowWords(row, layoutOf(page)),
        isCurrent: row === person,
        pick: () => pick(page, row.rowId),
      })),
      isEmpty: matching.length === 0 && !loading && !list.busy && !error,
      person: person ? personView(page, person) : null,
      notice: peopleOpNotice,
      addLabel: `Thêm ${word}`,
      // An empty id opens the form with no record, whereas the edit button in the panel passes the
      // `peopleId`.
      add: () => page.openPeopleForm(''),
      grant: () => page.openRoleGrant('hv'),
    },
  };
}
