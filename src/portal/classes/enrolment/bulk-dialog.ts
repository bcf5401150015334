import { entryOf } from '../../../common/record';
import { onTick, onValue } from '../../kit/form';
import { causeOf } from '../../kit/load';
import { pagedList } from '../../kit/paged-list';
import { reveal } from '../../kit/reveal';
import { stopRun } from '../../kit/save';
import type { Portal } from '../../portal';
import {
  type Bulk,
  type BulkRow,
  bulkSig,
  progressText,
  type RowRun,
  runOf,
  runText,
  warningText,
} from './bulk-rows';
import { warningKey } from './clash-lines';

const FIRST_HITS = 20;
const MOST_HITS = 50;

/** Two searches have no common next page, so more is asked for with a higher limit: that is the cursor here. */
const search = pagedList({
  filters: { q: '', opening: '' },
  async ask(data, { q }, cursor) {
    const limit = Number(cursor) || FIRST_HITS;
    const [accounts, people] = q
      ? await Promise.all([
          data.searchUsersPage({ q, role: 'hv', limit }),
          data.searchPeoplePage({ q, limit }),
        ])
      : [];
    const rules = globalThis.OEPicker;
    const rows = rules?.disambiguateLabels(rules.fromEnrollSubjects(accounts?.rows, people?.rows)) ?? [];
    return {
      rows,
      next: rows.length >= limit && limit < MOST_HITS && Math.min(limit + FIRST_HITS, MOST_HITS),
    };
  },
  keyOf: ({ id }) => id,
  failure: (error) => `Chưa tìm được: ${causeOf(error)}`,
  delayMs: 280,
});

export const shows = (page: Portal): boolean => page.state.modal === 'enrollBulk';

export function updated(page: Portal): void {
  const opening = String(page._bulkGen);
  search(page).want(search(page).filters.opening === opening ? {} : { opening, q: '' });
}

const statuses = { ok: 'Hợp lệ', already: 'Đã trong lớp', full: 'Hết chỗ', blocked: 'Bị chặn' };
const tones = { ok: 'ok', fail: 'danger', skip: 'warn' };

function rowOf(page: Portal, bulk: Bulk, row: BulkRow) {
  const { key, status } = row;
  const run = runOf(bulk, row);
  const isOpen = status === 'ok' && run?.state !== 'ok';
  const tick = (change: (row: BulkRow, isOn: boolean) => Partial<BulkRow>) =>
    onTick((isOn) => page.bulkPatchRow(key, (now) => ({ ...now, ...change(now, isOn) })));
  return {
    ...row,
    isOpen,
    label: row.label || key,
    status: entryOf(statuses, status) ?? status,
    noSchedule: status === 'ok' && row.noSchedule,
    warning: status === 'ok' && warningKey(row) ? { text: warningText(row) } : null,
    canContinue: isOpen && row.complete === false,
    run: run && { text: runText(run), tone: entryOf(tones, run.state) ?? 'info' },
    pick: tick((_, isPicked) => ({ isPicked })),
    confirm: tick(({ isPicked }, isConfirmed) => ({ isConfirmed, isPicked: isPicked || isConfirmed })),
    checkOn: () => page.bulkMore(key),
  };
}

function resultOf(page: Portal, bulk: Bulk) {
  const { preview } = bulk;
  if (preview?.sig !== bulkSig(bulk)) return null;
  const runs = preview.rows.flatMap((row) => runOf(bulk, row) ?? []);
  const count = (...states: RowRun['state'][]) => runs.filter(({ state }) => states.includes(state)).length;
  return {
    line: `Lớp ${preview.classId} · ${preview.capacity ? `sức chứa ${preview.capacity}` : 'chưa đặt sức chứa'}`,
    rows: preview.rows.map((row) => rowOf(page, bulk, row)),
    progress:
      runs.length > 0 ? progressText(count('ok'), count('fail'), count('wait', 'run'), count('skip')) : '',
    canRetry: count('fail') > 0 && !bulk.isRunning,
  };
}

function dialogOf(page: Portal, bulk: Bulk) {
  const { classId, sel, isRunning, isChecking } = bulk;
  const hits = search(page);
  const result = resultOf(page, bulk);
  const choose = (next: Bulk['sel']) => {
    if (isRunning) return;
    page.markEdited();
    page.bulkPatch(() => ({ sel: next }));
    document.getElementById('oe-bulk-search')?.focus({ preventScroll: true });
  };
  const offered = hits.rows
    .filter(({ id }) => !sel.some(({ key }) => key === id))
    .map(({ id, label }) => ({
      id,
      label,
      // The next learner moves under the pointer, and must not be taken by the second half of a double click.
      add: ({ detail }: UIEvent) => detail < 2 && choose([...sel, { key: id, label }]),
    }));
  return {
    ...bulk,
    hits,
    offered,
    nobody: hits.empty && hits.filters.q.trim() !== '',
    classField: {
      value: classId,
      change: onValue((typed) => page.bulkPatch(() => ({ classId: typed.trim().toUpperCase() }))),
    },
    chosen: sel.map((learner) => ({
      ...learner,
      remove: ({ detail }: UIEvent) => detail < 2 && choose(sel.filter((other) => other !== learner)),
    })),
    result,
    isStale: bulk.preview !== null && !result,
    waitsForOther: page.state.bulkRunning && !isRunning,
    isCheckOff: !classId || sel.length === 0 || isChecking || isRunning,
    isRunOff: page.state.bulkRunning,
    check: () => page.bulkCheck().then(() => page.forceUpdate(() => reveal('oe-bulk-result'))),
    run: () => page.bulkRun(),
    retry: () => page.bulkRun(true),
    stop: () => stopRun(page, 'bulkRunning'),
  };
}

export function bindings(page: Portal) {
  const { bulk } = page.state;
  return { bulkEnrolment: bulk && dialogOf(page, bulk) };
}
