/*
 * Asks for confirmation and then cancels the session held in `schedPick`. Opening clears the
 * reason, the last error and the page notice before the dialog is shown. The confirm press hands
 * `schedWrite` the operation, the success text and a check that reads the session anew and lists
 * what changed since it was shown.
 */
import { bound } from '../../kit/form';
import type { Dialogs, Portal } from '../../portal';
import { sessionTime } from '../draft';
import { slotChanges } from './slot';

export const state = { sessReason: '' };

export const dialogs: Dialogs<'sessionCancel'> = {
  sessionCancel: {
    title: 'Hủy buổi học',
    lead: 'Xem hệ quả trước khi hủy.',
    size: 's',
    kicker: 'Lịch học',
    tone: 'danger',
  },
};

export const methods = {
  /** For the session whose details are open. */
  openSessionCancel(this: Portal): void {
    this.setState({ sessReason: '', sessError: '', schedNotice: null });
    this.openModal('sessionCancel');
  },
};

export const shows = (page: Portal): boolean => page.state.modal === 'sessionCancel';

export function bindings(page: Portal) {
  const { schedPick: session, sessReason: reason, schedBusy: busy, sessError: error } = page.state;
  return {
    sessionCancel: session && {
      question: `Hủy buổi ${session.classId} ${sessionTime(session)}?`,
      reason: bound(page, 'sessReason'),
      error,
      busy,
      label: busy ? 'Đang hủy…' : 'Hủy buổi này',
      confirm: () =>
        page.schedWrite(
          { op: 'cancel', payload: { sessionId: session.id, reason } },
          `Đã hủy buổi ${session.classId}. Điểm danh và bài làm giữ nguyên.`,
          async (data) => {
            const now = await data.sessionById(session.id);
            // A session that is called off already is as this press wants it, mostly by its own first try.
            const changes = now ? await slotChanges(page, now, { ...session, status: now.status }) : [];
            // The question is worded from `schedPick`, so storing the fresh copy shows the new
            // time, and the next press compares with that. A session moved to 10:00 is thus
            // refused once and cancelled on the second press.
            if (changes.length > 0) page.setState({ schedPick: now });
            return changes;
          },
        ),
    },
  };
}
