import type { ListedAssignment, VersionRow } from '../../../provider/contract';
import type { ClassRecord, Grade, Submission, User } from '../../../records';
import type { Loaded } from '../../frame/records';
import { keptRows, spansClasses } from '../../frame/rights/class-rows';
import { begin, type Flight, isUnderWay, load, reasonOf, type Still } from '../../kit/load';
import { type IsOutdated, readNow, unread } from '../../kit/outdated';
import type { Dropped, Patch, Portal } from '../../portal';
import { type Coursework, fetchWorkForClasses, readHistories, waitThenLoadWork } from './read-coursework';
import { idsOf, type NamedClass } from './rows';

/** The assignments in view, with what was handed in and marked. One set at a time, for every role. */
interface State {
  /** The class whose coursework is loaded or has failed, or a key that spans classes. */
  readonly fbWorkClass: string;
  readonly fbWorkErr: string;
  readonly fbAssignments: readonly ListedAssignment[] | null;
  readonly fbSubmissions: Loaded<Submission>;
  readonly fbGrades: Loaded<Grade>;
  /** The server's sums of each hand-in. Of the `fbSubMissing` that have none, all versions are read in their place. */
  readonly fbSubStats: Coursework['stats'];
  readonly fbSubMissing: number;
  readonly fbSubHistRows: readonly VersionRow[];
  readonly fbSubHistState: '' | 'loading' | 'partial' | 'ok';
  readonly fbSubHistFail: number;
}

export const state: State = {
  fbWorkClass: '',
  fbWorkErr: '',
  fbAssignments: null,
  fbSubmissions: null,
  fbGrades: null,
  fbSubStats: [],
  fbSubMissing: 0,
  fbSubHistRows: [],
  fbSubHistState: '',
  fbSubHistFail: 0,
};

interface Fields {
  /** Raised by whoever wants all answers about coursework dropped. A load raises only its own. */
  _workReq: number;
  _workLoadReq: number;
  _workInflight: Flight | null;
  _isWorkOutdated: IsOutdated;
}

export const fields: Fields = {
  _workReq: 0,
  _workLoadReq: 0,
  _workInflight: null,
  _isWorkOutdated: unread,
};

export const methods = {
  /**
   * For `updated`: reads what isn't held yet, or is outdated. The key is a class's code, or one that spans the given
   * classes: `hvops`, `phw:<child>`, `lmsvops:<learner>`.
   */
  wantWork(this: Portal, key: string, classes?: readonly NamedClass[] | null): void {
    const { fbWorkClass, fbWorkErr, fbSubmissions } = this.state;
    const isHeld = fbWorkClass === key && (fbSubmissions !== null || fbWorkErr !== '');
    if (isUnderWay(this._workInflight, key) || (isHeld && !this._isWorkOutdated())) return;
    this.loadAllClassWork(key, classes);
  },

  /** Reads again, as after a write. A read that still runs may have missed the write, so this one takes its place. */
  async loadAllClassWork(this: Portal, key: string, classes?: readonly NamedClass[] | null): Promise<void> {
    const known = key.startsWith('lmsvops:') ? this.state.lmsViewClasses : this.state.fbClasses;
    const scope = spansClasses(key) ? (classes ?? known) : [{ code: key }];
    if (key && scope && this.signedUser()) await readScope(this, key, idsOf(scope));
  },

  loadClassWork(this: Portal, classId: ClassRecord['code']): Promise<void> {
    return this.loadAllClassWork(classId);
  },

  /** What is held, or on its way, goes: the page's `updated` then asks again. */
  dropWork(this: Portal): void {
    this._workReq += 1;
    this.setState(state);
  },

  /** For the parts `error` and `loading`. After a retry the page's `updated` asks again. */
  workStatus(this: Portal) {
    const { fbWorkErr: error, fbAssignments, page, lmsClassId } = this.state;
    const hasNoClass = page === 'lmsLevel' && !lmsClassId;
    return { error, loading: !error && !fbAssignments && !hasNoClass, retry: () => this.setState(state) };
  },

  /** Why the counts of work on time and late are not complete; null when they are. */
  workStatsGap(this: Portal): string | null {
    const { fbSubMissing: missing, fbSubHistState, fbSubHistFail: failures } = this.state;
    if (missing === 0 || fbSubHistState === 'ok') return null;
    return fbSubHistState === 'partial'
      ? `${failures}/${missing} bài chưa đọc được lịch sử — số đúng hạn/nộp muộn chưa đầy đủ`
      : `đang đọc lịch sử ${missing} bài nộp chưa có tổng hợp`;
  },

  /** Work is on time when any of its versions was, so the statistics need the earlier ones too. */
  subsForStats(this: Portal) {
    const { fbSubmissions, fbSubStats, fbSubHistRows } = this.state;
    return [
      ...(fbSubmissions ?? []),
      ...(globalThis.OEAggOps?.firstRows(fbSubStats) ?? []),
      ...fbSubHistRows,
    ];
  },

  dueLabelFor(this: Portal, { id, dueAtMs }: ListedAssignment, uid: User['uid'] | undefined): string {
    const rules = globalThis.OEAssignOps;
    const versions = this.subsForStats().filter(
      ({ assignmentId, studentUid }) => assignmentId === id && studentUid === uid,
    );
    return rules?.dueLabel(dueAtMs, rules.judgedAt(versions)) ?? '';
  },
};

async function readScope(page: Portal, key: string, classIds: readonly ClassRecord['code'][]): Promise<void> {
  const still = begin(page, '_workLoadReq', '_workReq');
  const flight = { key, still };
  const askedOn = page.state.page;
  const isWanted = () => still() && page.state.page === askedOn;
  page._workInflight = flight;
  page._isWorkOutdated = readNow(page);
  page.setState((now) => (now.fbWorkClass === key ? null : state));
  await load(still, (data) => waitThenLoadWork(data, isWanted, () => fetchWorkForClasses(data, classIds)), {
    // Given up with its page: the page that shows now may want the same.
    done: (work) => (work ? okWork(page, key, work, still) : page.forceUpdate()),
    failed: (error) => failWork(page, key, error),
  });
  if (page._workInflight === flight) page._workInflight = null;
}

/** The key stays, so that the page does not ask again by itself, and so does what was read under it before. */
function failWork(page: Portal, key: string, error: unknown): void {
  const fbWorkErr = reasonOf(error, 'Không tải được bài giao, bài nộp hoặc điểm.');
  page.setState((now) => ({ ...(!now.fbSubmissions && state), fbWorkClass: key, fbWorkErr }));
}

function okWork(page: Portal, key: string, { asgs, subs, grades, stats }: Coursework, still: Still): void {
  const missing = globalThis.OEAggOps?.missingStats(subs, stats) ?? [];
  page.setState({
    ...state,
    fbWorkClass: key,
    fbAssignments: asgs,
    fbSubmissions: subs,
    fbGrades: grades,
    fbSubStats: stats,
    fbSubMissing: missing.length,
    fbSubHistState: missing.length > 0 ? 'loading' : 'ok',
  });
  if (missing.length > 0) loadMissingSubHistory(page, missing, still);
}

function loadMissingSubHistory(page: Portal, missing: Coursework['subs'], still: Still): void {
  load(still, (data) => readHistories(data, missing, still), {
    done: ({ rows, failures }) =>
      page.setState({
        fbSubHistRows: rows,
        fbSubHistFail: failures,
        fbSubHistState: failures > 0 ? 'partial' : 'ok',
      }),
  });
}

export function classesAllowed({ state: now }: Portal, allowed: readonly string[]): Dropped | undefined {
  const { fbWorkClass, fbAssignments, fbSubmissions, fbGrades } = now;
  if (!fbWorkClass || allowed.includes(fbWorkClass)) return undefined;
  if (!spansClasses(fbWorkClass)) return { lost: fbWorkClass, patch: state };
  const kept = fbAssignments && keptRows(fbAssignments, allowed);
  if (!kept || kept.length === fbAssignments.length) return undefined;
  const ids = new Set(kept.map(({ id }) => id));
  const ofKept = ({ assignmentId = '' }: { readonly assignmentId?: string }) => ids.has(assignmentId);
  return {
    patch: {
      fbAssignments: kept,
      fbSubmissions: fbSubmissions?.filter(ofKept) ?? null,
      fbGrades: fbGrades?.filter(ofKept) ?? null,
    },
  };
}

export function classesChanged(page: Portal): void {
  page._workReq += 1;
  page.loadAllClassWork(page.state.fbWorkClass);
}

export function loadsOutdated(page: Portal): void {
  page._workReq += 1;
}

export const childChanged = (): Patch => state;
