import { filled } from '../../../common/record';
import type { DataOperations } from '../../../provider/contract';
import type { Attendance, Certificate, ClassRecord, ProgressReport, SessionLog } from '../../../records';
import type { AggregateAttendance } from '../../../rules/centre/aggregates';
import type { Loaded } from '../../frame/records';
import { begin, type Flight, isUnderWay, load, reasonOf } from '../../kit/load';
import { type IsOutdated, readNow, unread } from '../../kit/outdated';
import type { Patch, Portal } from '../../portal';
import { eachOnce, idsOf, type NamedClass } from './rows';

type Code = ClassRecord['code'];

interface Records {
  readonly fbAttendance: Loaded<Attendance>;
  /** Only staff read logs; for others the list is empty. */
  readonly fbSessionLogs: Loaded<SessionLog>;
  readonly fbReports: Loaded<ProgressReport>;
  readonly fbCertificates: Loaded<Certificate>;
}

/** What is recorded of the classes in view. One set at a time, for teachers, learners and parents alike. */
interface State extends Records {
  /** Whose records these are; empty while none are loaded. */
  readonly fbOpsKey: string;
  /** The classes that they were read of, or failed for. */
  readonly fbOpsIds: readonly Code[];
  readonly fbOpsErr: string;
}

const noRecords: Records = { fbAttendance: null, fbSessionLogs: null, fbReports: null, fbCertificates: null };

export const state: State = { fbOpsKey: '', fbOpsIds: [], fbOpsErr: '', ...noRecords };

interface Fields {
  _opsReq: number;
  _opsInflight: Flight | null;
  _isOpsOutdated: IsOutdated;
  _reportsReq: number;
}

export const fields: Fields = { _opsReq: 0, _opsInflight: null, _isOpsOutdated: unread, _reportsReq: 0 };

export const methods = {
  /**
   * For `updated`: reads what isn't held yet, or is outdated. The keys are `hv`, `ph:<child>`, `lmsv:<learner>`,
   * `staffops:<class>` and those of the teachers' home.
   */
  async loadOpsData(this: Portal, key: string, classes?: readonly NamedClass[] | null): Promise<void> {
    const scope = classes ?? (key.startsWith('lmsv:') ? this.state.lmsViewClasses : this.state.fbClasses);
    if (!scope) return;
    const isStaff = this.myRole() === 'gv' || this.myRole() === 'admin';
    const isLearner = !this._isClosed && !isStaff && key !== 'ph:';
    await want(this, key, idsOf(scope), {
      ask: (data, ids) => readRecords(data, ids, { isStaff, isLearner }),
      failure: 'Không tải được điểm danh, nhật ký, báo cáo hoặc chứng nhận.',
    });
  },

  /** The records of one class, which the teacher's home may have read with those of the others. */
  wantClassRecords(this: Portal, code: Code): void {
    const isHeld = this.state.fbOpsKey === 'staffops' && holds(this.state, [code]);
    this.loadOpsData(isHeld ? 'staffops' : `staffops:${code}`, [{ code }]);
  },

  staffSumKey(this: Portal): string {
    return this.isAdminNow() ? `staffsum:${idsOf(this.classPickSource('gvHome')).join()}` : 'staffsum';
  },

  /** The teachers' home counts sessions from the server's aggregate; while that is half-built, from the records themselves. */
  async loadStaffSummary(this: Portal): Promise<void> {
    const classes = this.classPickSource('gvHome');
    const key = this.staffSumKey();
    const fallbackKey = key.replace('staffsum', this.isAdminNow() ? 'staffopsall' : 'staffops');
    if (familyOf(this.state.fbOpsKey) === familyOf(fallbackKey))
      return this.loadOpsData(fallbackKey, classes);
    await want(this, key, idsOf(classes), {
      ask: readSummary,
      failure: 'Không tải được tiến độ các lớp.',
      otherwise: () => this.loadOpsData(fallbackKey, classes),
    });
  },

  /** After a report was saved. */
  async loadClassReports(this: Portal, classId: Code): Promise<void> {
    const isLatest = begin(this, '_reportsReq', '_opsReq');
    const still = () => isLatest() && this.state.gvClass === classId;
    await load(still, (data) => data.listReports({ classId }), {
      // The other classes' reports stay: their pages may use the same set.
      done: (rows) =>
        this.setState(({ fbReports }) => ({
          fbReports: [...(fbReports ?? []).filter((row) => row.classId !== classId), ...rows],
        })),
      failed: (error) =>
        this.setState({ fbReports: null, fbOpsErr: reasonOf(error, 'Không tải được báo cáo tiến độ.') }),
    });
  },

  /** After a write, or a failure: the page's `updated` then asks again. */
  dropOpsData(this: Portal): void {
    this._opsReq += 1;
    this.setState(state);
  },

  /** For the parts `error` and `loading`. */
  opsStatus(this: Portal) {
    const { fbOpsErr: error, fbAttendance } = this.state;
    return { error, loading: !error && !fbAttendance, retry: () => this.dropOpsData() };
  },
};

/** An administrator's keys name the classes on the home page, which grow page by page. */
const familyOf = (key: string) => key.replace(/^(staffsum|staffopsall):.*/, '$1:');

function holds({ fbAttendance, fbOpsErr, fbOpsIds }: State, ids: readonly Code[]): boolean {
  return (fbAttendance !== null || fbOpsErr !== '') && ids.every((id) => fbOpsIds.includes(id));
}

interface Reader {
  /** Null when the records can't be had this way. */
  readonly ask: (data: DataOperations, ids: readonly Code[]) => Promise<Records | null>;
  readonly otherwise?: () => void;
  readonly failure: string;
}

/** What is held under the same key stays on screen. Until that is outdated, only further classes are read. */
async function want(page: Portal, key: string, ids: readonly Code[], reader: Reader): Promise<void> {
  const held = page.state;
  const asked = `${key} ${ids.join()}`;
  const isOutdated = page._isOpsOutdated();
  if (
    !page.signedUser() ||
    (held.fbOpsKey === key && holds(held, ids) && !isOutdated) ||
    isUnderWay(page._opsInflight, asked)
  )
    return;
  const kept = held.fbAttendance && familyOf(held.fbOpsKey) === familyOf(key) ? held : state;
  const others = kept.fbOpsIds.filter((id) => !isOutdated || !ids.includes(id));
  const missing = ids.filter((id) => !others.includes(id));
  const flight = { key: asked, still: begin(page, '_opsReq') };
  const scope = { fbOpsKey: key, fbOpsIds: [...others, ...missing], fbOpsErr: '' };
  page._opsInflight = flight;
  page._isOpsOutdated = readNow(page);
  if (kept === state) page.setState({ ...state, fbOpsKey: key });
  await load(flight.still, (data) => reader.ask(data, missing), {
    done: (read) =>
      read
        ? page.setState({ ...scope, ...joined(kept, others, read) })
        : page.setState(state, reader.otherwise),
    failed(error) {
      const fbOpsErr = reasonOf(error, reader.failure);
      const stands = ids.every((id) => kept.fbOpsIds.includes(id));
      page.setState(stands ? { fbOpsErr } : { ...scope, ...noRecords, fbOpsErr });
    },
  });
  // After the next render, so that no `updated` finds neither the mark nor what follows from the answer.
  page.forceUpdate(() => {
    if (page._opsInflight === flight) page._opsInflight = null;
  });
}

/** The records of the other classes, and those that were read. */
function joined(kept: Records, others: readonly Code[], read: Records): Records {
  const both = <Row extends { readonly id: string; readonly classId?: Code }>(
    old: readonly Row[] | null,
    added: readonly Row[] | null,
  ) => added && eachOnce([...filled(old).filter(({ classId = '' }) => others.includes(classId)), ...added]);
  return {
    fbAttendance: both(kept.fbAttendance, read.fbAttendance),
    fbSessionLogs: both(kept.fbSessionLogs, read.fbSessionLogs),
    fbReports: both(kept.fbReports, read.fbReports),
    fbCertificates: both(kept.fbCertificates, read.fbCertificates),
  };
}

async function readRecords(
  data: DataOperations,
  ids: readonly Code[],
  { isStaff, isLearner }: { readonly isStaff: boolean; readonly isLearner: boolean },
): Promise<Records> {
  const ofAll = async <Row>(list: (scope: { classId: Code }) => Promise<Row[]>) =>
    (await Promise.all(ids.map((classId) => list({ classId })))).flat();
  const [fbAttendance, fbReports, fbCertificates, fbSessionLogs] = await Promise.all([
    ofAll((scope) => data.listAttendance(scope)),
    ofAll((scope) => data.listReports(scope)),
    // A learner keeps those of the classes that are over.
    isLearner ? data.listCertificates({}) : ofAll((scope) => data.listCertificates(scope)),
    isStaff ? ofAll((scope) => data.listSessionLogs(scope)) : [],
  ]);
  return { fbAttendance, fbReports, fbCertificates, fbSessionLogs };
}

async function readSummary(data: DataOperations, ids: readonly Code[]): Promise<Records | null> {
  const rules = globalThis.OEAggOps;
  if (!rules || !(await data.aggState?.())?.attReady) return null;
  const { agg, logs } = ids.length > 0 ? await data.classSessionSummary(ids) : { agg: [], logs: [] };
  return { ...noRecords, fbAttendance: rules.sessionRowsFromAgg(agg).map(asAttendance), fbSessionLogs: logs };
}

/** An aggregate's key holds the number as text. */
function asAttendance({ sessionNo, ...row }: AggregateAttendance) {
  return sessionNo === undefined ? row : { ...row, sessionNo: Number(sessionNo) };
}

export const classesChanged = (page: Portal): void => page.dropOpsData();

export function loadsOutdated(page: Portal): void {
  page._opsReq += 1;
}

/** The key goes with the records, or the page would take them for loaded and never ask again. */
export const classLost = (): Patch => state;
export const childChanged = (): Patch => state;
