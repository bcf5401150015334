/** Each programme's materials at a glance, and under one of them the sources that still wait to become materials. */
import { filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { ListedMaterial } from '../../../provider/contract';
import type { ProgramId } from '../../../records';
import type { WaitItem } from '../../../rules/coverage/waiting/queue';
import { onValue } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import type { Pages, Portal } from '../../portal';
import { declaredSessions, programLabel } from '../choices';

const STEP = 12;
const SOURCES_PER_REQUEST = 30;

/**
 * These go back together when another programme or reason is chosen: a queue that had grown to 36
 * rows starts at 12 again, without its old notice.
 */
const unfiltered = { waitReason: '', waitShown: STEP, waitNotice: '' };

export const state = { waitProgram: '', ...unfiltered };

export const pages: Pages = ['adminMaterials'];

/** The curriculum cache keeps the answer. Without it the figures stay "…". */
const coverage = keyedLoad({ ask: (_, __: 'all', page) => page.loadR4Cov(''), failure: () => 'failed' });

/** The materials that were made from the waiting sources on screen. */
const made = keyedLoad({
  // The ids are split to keep each request to 30: 36 ids become requests of 30 and 6, sent
  // together and joined into one list. If one fails, the whole look-up fails.
  async ask(data, sourceIds: readonly string[]) {
    const requests = [];
    for (let start = 0; start < sourceIds.length; start += SOURCES_PER_REQUEST)
      requests.push(data.materialsBySource(sourceIds.slice(start, start + SOURCES_PER_REQUEST)));
    return (await Promise.all(requests)).flat();
  },
  failure: () => 'failed',
});

const allowedOf = (page: Portal) =>
  globalThis.OEWaitOps?.allowedProgramIds(page.myRole(), page.state.fbClasses);

/**
 * Both the look-up in updated and the queue on screen take their rows from here, so materials are
 * sought for just the rows shown. Without a chosen programme the queue is empty.
 */
function waiting(page: Portal) {
  const rules = globalThis.OEWaitOps;
  const { waitProgram: programId, waitReason: reason, waitShown } = page.state;
  const items = programId ? rules?.itemsFor({ programId, reason, allowedProgramIds: allowedOf(page) }) : [];
  return rules?.pageOf(items, waitShown, STEP) ?? { rows: [], total: 0, remain: 0 };
}

export function updated(page: Portal): void {
  if (!page.isAdminNow()) return;
  coverage(page).want('all');
  const sourceIds = waiting(page).rows.map(({ sourceId }) => sourceId);
  // The array is new at each update, but the same ids are not asked for again, even after a
  // failure. Null stands for nothing to look up.
  made(page).want(sourceIds.length > 0 ? sourceIds : null);
}

export const methods = {
  /** The curriculum cache was emptied or is tried again. */
  dropCoverageRequest(this: Portal): void {
    // This only forgets; the asking is left to updated, which wants the same key after an
    // administrator's next update.
    coverage(this).forget();
  },

  /** The store has changed, and a waiting source may have its material now. */
  loadWaitMats(this: Portal): Promise<void> {
    // The ids on screen may be unchanged while their materials are not, and want would then keep
    // the old answer. Hence a reload.
    return made(this).reload();
  },

  storePrograms(this: Portal) {
    const allowed = allowedOf(this);
    const waits = globalThis.OEWaitOps?.sumProgramCounts(allowed).byProgram ?? {};
    // Without a list of allowed programmes none is held back. A programme that has no entry among
    // the waiting counts gets 0.
    const rows = filled(globalThis.OE_COVERAGE_UNITS?.programs).flatMap(({ programId: id, rowsRead }) =>
      id && (!allowed || allowed.includes(id)) ? [programRow(this, id, rowsRead, waits[id] ?? 0)] : [],
    );
    const isAdmin = this.isAdminNow();
    // An administrator's table may be empty because the curriculum is still on its way, so it is
    // called empty only once that has loaded.
    return { rows, isAdmin, isEmpty: rows.length === 0 && (!isAdmin || this.state.catStatus === 'ok') };
  },
};

function programRow(page: Portal, id: ProgramId, rowsRead: unknown, waits: number) {
  const name = page.progName(id);
  const isOpen = page.state.waitProgram === id;
  const lessons = globalThis.OE_SESSIONS_CATALOG?.programs?.[id]?.sessions;
  // This count is used when the catalogue has no sessions for the programme. If it is missing as
  // well, rowsRead is turned into a number: "24" gives 24, and text that is no number gives 0.
  const declared = declaredSessions(id);
  const columns = globalThis.OER4?.programOf(id)?.col;
  return {
    ...page.storeCountOf(id),
    id,
    name,
    openStandard: () => page.openStdPick(id),
    openSessions: () => page.r4Open(id),
    openSources: () => page.r4Open(id, 'prog', { r4Tab: 'queue' }),
    sessions: lessons
      ? text(globalThis.OESessions?.catalogCount(lessons, declared).label)
      : `${declared ?? (Number(rowsRead) || 0)} buổi`,
    withIndex: columns?.withIndex ?? '…',
    withFile: columns?.withFileSource ?? '…',
    onDisk: columns?.withFileOnDisk ?? '…',
    waits,
    isOpen,
    // The name begins with the words on the button, for those who press it by voice.
    toggleName: `Cần xử lý ${waits}: ${isOpen ? 'Thu' : 'Mở'} ${waits} mục cần xử lý của ${name}`,
    // One id is held for the open queue, so opening a second programme closes the first.
    toggle: () => showQueue(page, isOpen ? '' : id),
    queue: isOpen ? queueView(page) : null,
  };
}

function showQueue(page: Portal, waitProgram: ProgramId): void {
  // The position is read before the queue opens or closes and changes the height of the page, and
  // is restored once the new state is rendered.
  const top = scrollY;
  page.setState({ waitProgram, ...unfiltered }, () => scrollTo({ top, behavior: 'instant' }));
}

function queueView(page: Portal) {
  const rules = globalThis.OEWaitOps;
  const { waitProgram, waitReason, waitShown, waitNotice, catStatus, fbClasses, fbMaterials } = page.state;
  const isAdmin = page.isAdminNow();
  // A queue that has arrived without items is still defined; only undefined means that there is
  // none to read.
  const hasQueue = globalThis.OE_WAIT_QUEUE !== undefined;
  // A queue already held stays usable when the curriculum fails later, so a failure counts only
  // without one.
  const hasFailed = isAdmin && !hasQueue && catStatus === 'error';
  // A teacher's queue depends on the classes, which decide the allowed programmes, so it waits for
  // those.
  const loading = isAdmin ? !hasQueue && !hasFailed : !fbClasses;
  const { rows, total, remain } = waiting(page);
  const why = waitReason ? rules?.reasonLabel(waitReason) : 'mọi lý do';
  // The order matters. An administrator without a queue reads that it is loading, until loading
  // fails; a teacher without one reads that it is missing, even while classes load.
  const lead = () => {
    if (isAdmin && loading) return 'Đang tải hàng chờ…';
    if (!hasQueue) return 'Chưa có hàng chờ. Bấm Tải lại; không dùng danh sách mẫu.';
    if (loading) return 'Đang tải khóa được phép…';
    return `${total} mục · ${page.progName(waitProgram)} · ${why}. Tài liệu trong kho ở cột riêng — không trộn với nguồn chưa nhập.`;
  };
  // An administrator's fbMaterials is one page of the store and may lack a match, so the look-up
  // by source is used. A teacher's list needs no such request.
  const materials = isAdmin ? made(page).answer : fbMaterials;
  return {
    program: programLabel(page, waitProgram),
    lead: lead(),
    // Focus goes to the programme's toggle first, because the button pressed here disappears with
    // the queue and would take the focus with it.
    close: () => {
      document.getElementById(`oe-wait-toggle-${waitProgram}`)?.focus();
      showQueue(page, '');
    },
    error: hasFailed ? 'Không tải được hàng chờ. Đây không phải danh sách trống.' : '',
    retry: () => page.retryCatalog(),
    loading,
    reasons: rules?.REASON_OPTS ?? [],
    reason: {
      value: waitReason,
      change: onValue((reason) => page.setState({ ...unfiltered, waitReason: reason })),
    },
    // The notice has to follow the spread, whose empty waitNotice would otherwise replace it.
    clearReason: () => page.setState({ ...unfiltered, waitNotice: 'Đã xóa lọc lý do.' }),
    notice: waitNotice,
    isEmpty: hasQueue && !loading && total === 0,
    rows: rows.flatMap((item) => waitingRow(page, item, materials) ?? []),
    remain,
    // Going from 12 to 24 also changes the ids on screen, so updated then looks up the materials
    // again.
    more: () => page.setState({ waitShown: waitShown + STEP }),
  };
}

/** Nothing here takes a source off the queue: only the server does, when it builds the queue anew. */
function waitingRow(page: Portal, item: WaitItem, materials: readonly ListedMaterial[] | null) {
  const shown = globalThis.OEWaitOps?.decorate(item, { role: page.myRole(), materials });
  if (!shown) return null;
  const { material, title, programId, sessionNo, sourceId } = shown;
  const labelOf = (action: string) => shown.actions.find(({ id }) => id === action)?.label ?? '';
  return {
    ...shown,
    materialLabel: labelOf('openMaterial'),
    sourceLabel: labelOf('openSource'),
    formLabel: labelOf('openForm'),
    // An item without a material does nothing here. For an administrator the form is opened before
    // the file. The item stays in the queue, and the notice says so.
    openMaterial: () => {
      if (!material) return;
      if (page.isAdminNow()) page.openMaterialForm(material);
      page.openPublishedMaterial(material, 'admin')();
      page.setState({ waitNotice: 'Đã mở chi tiết tài liệu có trong kho. Chưa đánh dấu đã xử lý.' });
    },
    openForm: () => {
      page.openMaterialForm({ title, programId, sessionNo, sourceNote: sourceId });
      page.setState({ waitNotice: 'Đã điền khóa và buổi từ bản đồ. Chưa lưu — xem không phải đã xử lý.' });
    },
  };
}
