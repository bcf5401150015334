/** What a dialog shows of a stored session, to tell when a colleague has changed it. */
import { Editing } from '../../../common/editing';
import { type Change, newsIn } from '../../../common/edits';
import { text } from '../../../common/text';
import { dayFirst } from '../../../common/words';
import type { DataOperations, Row, SessionPlace } from '../../../provider/contract';
import type { Session } from '../../../records';
import type { SessionForm } from '../../../rules/schedule/booking/form';
import { perActor } from '../../kit/actor';
import type { Portal } from '../../portal';
import { draftOf } from '../draft';

/** The room is one field, whether it comes from the catalogue or was typed. No form changes the status. */
type Slot = Omit<SessionForm, 'room'> & { readonly place: string; readonly status: string };

const labels: Readonly<Record<keyof Slot, string>> = {
  classId: 'Lớp',
  date: 'Ngày',
  start: 'Bắt đầu',
  end: 'Kết thúc',
  staffUid: 'Giáo viên',
  place: 'Phòng',
  status: 'Trạng thái',
};

const placeKey = ({ roomId, room }: SessionPlace): string => text(roomId) || text(room).trim();

const statusOf = ({ status }: Row<Session>) => text(globalThis.OEScheduleOps?.statusLabel(status));

function slotOf(session: Row<Session>): Slot {
  const { room: _, ...times } = draftOf(session);
  return { ...times, place: placeKey(session), status: statusOf(session) };
}

function describeSlot(page: Portal, name: keyof Slot, session: Row<Session>): Change {
  const { staffUid, ...times } = draftOf(session);
  const words = {
    ...times,
    date: dayFirst(times.date),
    staffUid: page.staffNameOf(staffUid),
    place: page.placeShort(session),
    status: statusOf(session),
  };
  return { label: labels[name], stored: words[name] };
}

/** For a dialog without fields. */
export async function slotChanges(
  page: Portal,
  stored: Row<Session>,
  shown: Row<Session>,
): Promise<Change[]> {
  // The colleague may have chosen somebody whom the page has not met.
  await page.resolveStaffNames([stored]);
  return newsIn(slotOf(stored), slotOf(shown)).map((name) => describeSlot(page, name, stored));
}

/**
 * For a form that plans a session: it shows the session as a colleague has left it, where nobody typed. `show` takes those
 * fields, and `room` among them only where that is another.
 */
export const slotEditing = (
  show: (page: Portal, fields: Partial<SessionForm>, session: Row<Session>) => void,
) =>
  perActor((page) => {
    let now: Row<Session> = { id: '' };
    const slots = new Editing<Slot>(
      (name) => describeSlot(page, name, now),
      ({ place, status: _, ...times }) =>
        show(page, { ...times, ...(place !== undefined && { room: draftOf(now).room }) }, now),
    );
    return {
      fill: (session: Row<Session> | null) => slots.fill(slotOf(session ?? { id: '' })),
      isCalledOff: () => now.status === 'cancelled',
      /** Without an id, of a new session. */
      async changes(
        data: DataOperations,
        id: Session['id'],
        typed: Omit<SessionForm, 'room'> & SessionPlace,
        isWritten: boolean,
      ) {
        const { roomId, campusId: _, room, ...times } = typed;
        const stored = id ? await data.sessionById(id) : null;
        now = stored ?? now;
        await page.resolveStaffNames([now]);
        const wanted = { ...times, place: placeKey({ roomId, room }) };
        return slots.changes(wanted, stored && slotOf(stored), isWritten);
      },
    };
  });
