/** How many materials there are. An administrator sees one page of them, so the server counts. */
import { isNumber, numberText } from '../../../common/number';
import { entryOf, filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations } from '../../../provider/contract';
import type { ProgramId } from '../../../records';
import { keyedLoad } from '../../kit/keyed-load';
import type { Pages, Portal } from '../../portal';

export const pages: Pages = ['adminMaterials'];

/**
 * Both requests share the filters and run together. A total may be null, which means unknown and
 * not 0; a rejection of either fails the pair.
 */
async function countOf(data: DataOperations, filters: { programId?: ProgramId }) {
  const [total, published] = await Promise.all([
    data.countMaterials(filters),
    data.countMaterials({ ...filters, status: 'published' }),
  ]);
  return { total, published };
}

const counts = keyedLoad({
  async ask(data, _: 'store', page) {
    const asker = { call: page.catalogCall, user: page.signedUser() };
    // This must be awaited first, because the programme ids on the next line are read from the
    // global it prepares.
    await globalThis.OECatalog?.ensureAux?.(globalThis, { ...asker, part: 'coverageUnits' });
    const programIds = filled(globalThis.OE_COVERAGE_UNITS?.programs).map(({ programId }) => text(programId));
    // Three programmes make nine requests: two for the whole store, one for the indexed and six
    // for the programmes. One rejection fails the whole answer, so old and new figures do not mix.
    const [all, indexed, byProgram] = await Promise.all([
      countOf(data, {}),
      data.countMaterials({ indexedOnly: true }),
      Promise.all(
        programIds.map(async (programId) => [programId, await countOf(data, { programId })] as const),
      ),
    ]);
    // With 1200 in all and 1150 indexed, 50 are left. The counts are separate requests and may
    // disagree when the store changes between them, so the difference is held at 0 or above.
    const legacy = all.total === null || indexed === null ? null : Math.max(0, all.total - indexed);
    return { ...all, legacy, byProg: Object.fromEntries(byProgram) };
  },
  failure: () => 'Chưa đếm được kho tài liệu — số để trống, không phải 0.',
  watch: ['_req'],
});

const figure = (count: number | null | undefined) => (isNumber(count) ? numberText(count) : '—');

/** A teacher's list is whole, so it is counted here. */
function listedCount(
  { state: { fbMaterials, fbMaterialsClass, matListErr } }: Portal,
  programId?: ProgramId,
) {
  // Null means that the whole list is not here: nothing has come yet, or the rows held are those
  // of one class. The lines below then differ from a failed load, whose null figures print as
  // dashes.
  if (!fbMaterials || fbMaterialsClass) return null;
  if (matListErr) return { total: null, published: null };
  const rows = fbMaterials.filter((row) => !programId || row.programId === programId);
  return { total: rows.length, published: rows.filter(({ status }) => status === 'published').length };
}

export const methods = {
  loadAdminMatCounts(this: Portal, force: boolean): void {
    // A forced count starts even while another is under way; an unforced one leaves the running
    // count alone.
    if (this.isAdminNow() && (force || !counts(this).busy)) counts(this).renew('store');
  },

  storeCountLine(this: Portal): string {
    const { answer, error } = counts(this);
    const isAdmin = this.isAdminNow();
    const all = isAdmin ? answer : listedCount(this);
    if (!all) return isAdmin ? error || 'Đang đếm kho tài liệu…' : 'Đang tải kho tài liệu…';
    // An earlier answer outlives a later failure, so its figures stay with this remark. With no
    // earlier answer, the error itself has been returned above.
    const outdated = error ? ' (lần đếm trước — chưa cập nhật được)' : '';
    return `${figure(all.total)} tài liệu · ${figure(all.published)} đã phát hành${outdated}`;
  },

  storeCountOf(this: Portal, programId: ProgramId) {
    const count = this.isAdminNow()
      ? entryOf(counts(this).answer?.byProg ?? {}, programId)
      : listedCount(this, programId);
    return { total: figure(count?.total), published: figure(count?.published) };
  },

  /** How many older records the search by the beginning of a title can't find; empty for none. */
  storeUnindexed(this: Portal): string {
    const legacy = counts(this).answer?.legacy;
    // Both 0 and an unknown number give the empty text.
    return legacy ? figure(legacy) : '';
  },
};

export function updated(page: Portal): void {
  // The key is constant, so calling this after every update does not start a count each time.
  if (page.isAdminNow()) counts(page).want('store');
}
