import type { SessionContext } from '../../../provider/contract';
import type { Session } from '../../../records';
import { begin, load } from '../../kit/load';
import type { Portal, PortalState } from '../../portal';

interface State {
  /** The cancelled sessions and the make-ups behind `fbAttendance`, which decide what counts. Null while unknown. */
  readonly fbAttSess: Readonly<Record<Session['id'], SessionContext>> | null;
}

export const state: State = { fbAttSess: null };

interface Fields {
  _attSessSeq: number;
  /** The very list that was last asked about: a session may be cancelled while the rows stay as many. */
  _attSessRows: object | null;
  /** Whose records that list was of. */
  _attSessKey: string;
}

export const fields: Fields = { _attSessSeq: 0, _attSessRows: null, _attSessKey: '' };

export const methods = {
  syncAttSessions(this: Portal): void {
    const { fbAttendance, fbOpsKey } = this.state;
    // The teachers' home counts sessions, whatever became of them, in every class that was ever taught.
    const rows = fbOpsKey.startsWith('staffsum') ? null : fbAttendance;
    if (rows === this._attSessRows) return;
    // While the same records are read again, their figures stay.
    if (this.state.fbAttSess && !(rows && fbOpsKey === this._attSessKey)) this.setState(state);
    this._attSessRows = rows;
    this._attSessKey = fbOpsKey;
    const still = begin(this, '_attSessSeq');
    if (!rows) return;
    const ids = classesIn(rows);
    load(still, async (data) => (ids.length > 0 ? data.attendanceSessionContext(ids) : {}), {
      done: (fbAttSess) => this.setState({ fbAttSess }),
    });
  },

  attStates(this: Portal) {
    const { fbAttendance, fbAttSess } = this.state;
    return (fbAttSess && globalThis.OEProgressOps?.classifyAttendance(fbAttendance, fbAttSess)) ?? null;
  },
};

function classesIn(rows: NonNullable<PortalState['fbAttendance']>): string[] {
  return [...new Set(rows.flatMap(({ classId }) => classId || []))].sort();
}

export function updated(page: Portal): void {
  page.syncAttSessions();
}
