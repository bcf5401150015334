/** The list of the store: for an administrator one page from the server, for a teacher all of theirs, narrowed here. */
import { mapped } from '../../../common/record';
import { dotted } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { ClassRecord, Material } from '../../../records';
import { onValue } from '../../kit/form';
import { pagedList } from '../../kit/paged-list';
import type { Pages, Portal } from '../../portal';
import { classChoices, kindChoices, programChoices } from '../choices';

const noFilters = { q: '', kind: '', programId: '', classId: '', status: '', bind: '' };
type Filters = typeof noFilters;

export const state = {
  matFilters: noFilters,
  /** Typed into the class box, and not yet applied. */
  matFilterClassDraft: '',
};

export const pages: Pages = ['adminMaterials'];

const serverPage = pagedList({
  filters: noFilters,
  delayMs: 300,
  ask: (data, filters, cursor) => data.listMaterialsPage({ ...filters, cursor, limit: 25 }),
  failure: (error) => globalThis.OEMatCtx?.listErrorText(error) ?? 'Không tải được học liệu. Bấm Tải lại.',
  done(page, { rows }) {
    if (page.state.page !== 'adminMaterials') return;
    // A class's list that was held may be outdated by what is done here; its page reads it again.
    page.setState({ fbMaterials: rows, fbMaterialsClass: '', matListErr: '' });
    page.loadWaitMats();
  },
  watch: ['_req'],
});

function filterBy(page: Portal, changed: Partial<Filters>): void {
  page.tellStore('');
  page.setState(({ matFilters }) => ({ matFilters: { ...matFilters, ...changed } }));
  if (!page.isAdminNow()) return;
  if ('q' in changed) serverPage(page).type(changed);
  else serverPage(page).filter(changed);
}

/** A link has led here for the list, which stands below the table of all programmes. */
export const fields = { _isListSought: false };

/** The buttons stand under the rows, and a new page is read from its top. */
async function turnPage(page: Portal, direction: 'next' | 'prev'): Promise<void> {
  const before = serverPage(page).pageNo;
  await page.loadAdminMatPage(direction);
  if (serverPage(page).pageNo === before) return;
  page.tellStore('');
  page.forceUpdate(() => {
    const card = document.getElementById('oe-mat-list');
    card?.scrollIntoView({ block: 'start', behavior: 'instant' });
    page.focusNew(card);
  });
}

export const methods = {
  async loadAdminMatPage(this: Portal, direction: 'reset' | 'next' | 'prev' | 'same'): Promise<void> {
    const { reload, next, previous, refresh } = serverPage(this);
    await { reset: reload, next, prev: previous, same: refresh }[direction]();
  },

  patchStoreRows(this: Portal, patch: (row: Row<Material>) => Row<Material>): void {
    serverPage(this).patchRows(patch);
  },

  applyMatFilterClass(this: Portal, typed: string): void {
    const classId = typed.trim().toUpperCase();
    this.setState({ matFilterClassDraft: classId });
    if (classId !== this.state.matFilters.classId) filterBy(this, { classId });
  },

  /** Goes to the store, filtered by this class. */
  showClassMaterials(this: Portal, classId: ClassRecord['code']): void {
    this.goPage('adminMaterials')();
    this.applyMatFilterClass(classId);
    this._isListSought = true;
  },

  storeList(this: Portal) {
    const isAdmin = this.isAdminNow();
    const { rows, ...shown } = isAdmin ? fromServer(this) : narrowedHere(this);
    const list = serverPage(this);
    return {
      ...shown,
      isAdmin,
      add: () => this.doNewMaterial(),
      fields: mapped(this.state.matFilters, (value, name) => ({
        value,
        change: onValue((typed) => filterBy(this, { [name]: typed })),
      })),
      kinds: kindChoices(),
      programs: programChoices(this),
      classBox: classBox(this),
      error:
        shown.error && `Chưa tải được danh sách tài liệu: ${shown.error} Danh sách dưới đây có thể chưa đủ.`,
      retry: () => this.retryMaterials(),
      isEmpty: !shown.loading && !shown.error && rows.length === 0,
      rows: rows.map((row) => this.storeRow(row)),
      pager: isAdmin && !shown.error && (list.pageNo > 1 || list.answer?.hasMore) ? list : null,
      previous: () => turnPage(this, 'prev'),
      next: () => turnPage(this, 'next'),
      unindexed: this.storeUnindexed(),
    };
  },
};

const LOADING = 'Đang tải danh sách tài liệu…';

function fromServer(page: Portal) {
  const { rows, answer, pageNo, busy, error, filters } = serverPage(page);
  // The rows of the last page may belong to other filters than those that failed.
  if (error) return { rows: [], error, loading: false, summary: '' };
  const searched = filters.q.trim();
  const summary = [
    `Trang ${pageNo} · ${rows.length} tài liệu trên trang này`,
    answer?.hasMore ? 'còn trang sau' : 'hết danh sách',
    searched &&
      `tìm “${searched}” trên toàn kho theo đầu tên (bỏ dấu), khớp nguyên văn tên đầy đủ, mã nguồn hoặc mã tài liệu`,
    busy && 'đang tải…',
  ];
  return { rows, error, loading: !answer, summary: answer ? dotted(...summary) : LOADING };
}

function narrowedHere({ state: { fbMaterials, fbMaterialsClass, matListErr, matFilters } }: Portal) {
  const all = fbMaterialsClass ? null : fbMaterials;
  if (!all) return { rows: [], error: '', loading: true, summary: LOADING };
  // An archived material keeps the status of a draft.
  const archivedOnly = matFilters.status === 'archived';
  const wanted = { ...matFilters, term: matFilters.q, status: archivedOnly ? '' : matFilters.status };
  const rows = (globalThis.OEMaterials?.filterRows(all, wanted) ?? all).filter(
    (row) => !archivedOnly || row.archived === true,
  );
  const summary =
    rows.length === all.length
      ? `${all.length} tài liệu`
      : `${rows.length} / ${all.length} tài liệu khớp bộ lọc`;
  return { rows, error: matListErr, loading: false, summary: matListErr ? '' : summary };
}

/** Half a code is no class: typing only brings suggestions, until one is picked, Enter is pressed or the box is left. */
function classBox(page: Portal) {
  const suggestions = classChoices(page, 'matFilter');
  const apply = onValue((typed) => page.applyMatFilterClass(typed));
  const suggest = onValue((typed) => page.onClassPickQ('matFilter', typed));
  return {
    value: page.state.matFilterClassDraft,
    suggestions,
    suggest,
    apply,
    onKey: (event: KeyboardEvent) => event.key === 'Enter' && !event.isComposing && apply(event),
    onInput: (event: Event) =>
      onValue((typed) => {
        const how = event instanceof InputEvent ? event.inputType : '';
        const isSuggested = suggestions.some(({ code }) => code === typed.trim().toUpperCase());
        const isPicked = how === 'insertReplacementText' || (!how && isSuggested);
        if (isPicked || !typed.trim()) page.applyMatFilterClass(typed);
        else page.setState({ matFilterClassDraft: typed });
        if (!isPicked) suggest(event);
      })(event),
  };
}

export function updated(page: Portal): void {
  if (page.isAdminNow()) serverPage(page).want();
  // The table comes with the curriculum, and would push the list out of sight again.
  if (!page._isListSought || !['ok', 'error'].includes(page.state.catStatus)) return;
  page._isListSought = false;
  requestAnimationFrame(() => page.scrollToId('oe-mat-list'));
}
