/** The staff's part of one lesson from before plans and standards. The learner's lesson page shows it to staff too. */
import type { Row } from '../../../provider/contract';
import type { StaffCurriculum } from '../../../records';
import type { Portal } from '../../portal';

/** `missing`: there is none. `denied`: it could not be read. */
type StaffRecord = Row<StaffCurriculum> & Readonly<{ missing?: true; denied?: true }>;

interface State {
  readonly fbStaffSess: StaffRecord | null;
  readonly staffSessErr: string;
}

export const state: State = { fbStaffSess: null, staffSessErr: '' };

export const fields = { _staffSessAsked: '' };

export const methods = {
  /** Null until the record of this row of the catalogue has been answered. */
  staffSessionOf(this: Portal, sessionId: string | undefined): StaffRecord | null {
    const held = this.state.fbStaffSess;
    return sessionId && (held?.id === `sess_${sessionId}` || held?.sessionId === sessionId) ? held : null;
  },

  /** For `updated`: asks once for each row. */
  async loadStaffSession(this: Portal, sessionId: string | undefined): Promise<void> {
    const data = globalThis.OEAuth?.data;
    const context = globalThis.OEMatCtx;
    if (!data || !context || !sessionId || !this.signedUser()) return;
    if (this.staffSessionOf(sessionId) || this._staffSessAsked === sessionId) return;
    this._staffSessAsked = sessionId;
    const ticket = context.beginStaff(this, `sess_${sessionId}`);
    await data.getCurriculum(ticket.sessionKey).then(
      (record) => context.applyStaff(this, ticket, record),
      () => context.applyStaffError(this, ticket),
    );
    // An answer that came too late is asked for again by the next render, if the page still wants it.
    if (this._staffSessAsked === sessionId) this._staffSessAsked = '';
    this.forceUpdate();
  },
};
