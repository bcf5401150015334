/** The old staff record of one session, read when a teacher opens the session. */
import { generation, nextGeneration } from '../../../common/generation';
import { type ContextTicket, contextNow, type Host, sameContext } from './host';
import type { Applied } from './lists';

/**
 * Keeps a late answer from overwriting the state of a session opened after it. beginStaff hands
 * out a ticket before the read, and applyStaff or applyStaffError takes it back with the outcome.
 * Both write only while the ticket is live, and otherwise return applied: false and leave the
 * state alone.
 */
interface StaffTicket extends ContextTicket {
  readonly gen: number;
  readonly sessionKey: string;
}

export function beginStaff(host: Host, sessionKey: string): StaffTicket {
  // Moving the generation on retires the earlier ticket, even one for the same session.
  host._staffSessGen = nextGeneration(host._staffSessGen);
  return { ...contextNow(host), gen: host._staffSessGen, sessionKey };
}

function isLive(host: Host, ticket: StaffTicket | null | undefined): ticket is StaffTicket {
  return ticket?.gen === generation(host._staffSessGen) && sameContext(host, ticket);
}

export function applyStaff(
  host: Host,
  ticket: StaffTicket | null | undefined,
  row: object | null | undefined,
): Applied {
  if (!isLive(host, ticket)) return { applied: false };
  // A null row still yields an object, marked missing under the ticket's key, and clears an
  // earlier error.
  host.setState({ fbStaffSess: row ?? { id: ticket.sessionKey, missing: true }, staffSessErr: '' });
  return { applied: true };
}

export function applyStaffError(host: Host, ticket: StaffTicket | null | undefined): Applied {
  if (!isLive(host, ticket)) return { applied: false };
  host.setState({
    fbStaffSess: { id: ticket.sessionKey, denied: true },
    staffSessErr: 'Không tải được nội dung buổi này.',
  });
  return { applied: true };
}
