/** What a dialog shows of a stored session, to tell when a colleague has changed it. */
import { type Change, newsIn } from '../../../common/edits';
import { text } from '../../../common/text';
import { dayFirst } from '../../../common/words';
import type { Row, SessionPlace } from '../../../provider/contract';
import type { Session } from '../../../records';
import type { SessionForm } from '../../../rules/schedule/booking/form';
import type { Portal } from '../../portal';
import { draftOf } from '../draft';

/** The room is one field, whether it comes from the catalogue or was typed. */
export type Slot = Omit<SessionForm, 'room'> & { readonly place: string };

const labels: Readonly<Record<keyof Slot, string>> = {
  classId: 'Lớp',
  date: 'Ngày',
  start: 'Bắt đầu',
  end: 'Kết thúc',
  staffUid: 'Giáo viên',
  place: 'Phòng',
};

export const placeKey = ({ roomId, room }: SessionPlace): string => text(roomId) || text(room).trim();

export function slotOf(session: Row<Session>): Slot {
  const { room: _, ...times } = draftOf(session);
  return { ...times, place: placeKey(session) };
}

export function describeSlot(page: Portal, name: keyof Slot, session: Row<Session>): Change {
  const { staffUid, ...times } = draftOf(session);
  const words = {
    ...times,
    date: dayFirst(times.date),
    staffUid: page.staffNameOf(staffUid),
    place: page.placeShort(session),
  };
  return { label: labels[name], stored: words[name] };
}

/** For a dialog without fields. */
export const slotChanges = (page: Portal, stored: Row<Session>, shown: Row<Session>): Change[] =>
  newsIn(slotOf(stored), slotOf(shown)).map((name) => describeSlot(page, name, stored));
