import { text } from '../../common/text';
import type { Row, SignedUser } from '../../provider/contract';
import type { Session, User } from '../../records';
import type { Loaded } from '../frame/records';
import type { Dropped, PageKey, Patch, Portal } from '../portal';

interface State {
  readonly fbSessions: Loaded<Session>;
  /** A day of the week in view. */
  readonly schedAnchor: string;
  /** The session whose details are open, and the one that is being changed. */
  readonly schedPick: Row<Session> | null;
  readonly schedEdit: Row<Session> | null;
}

const noneOpen = { schedPick: null, schedEdit: null };

export const state: State = { fbSessions: null, schedAnchor: '', ...noneOpen };

export const fields = { _schedReq: 0 };

export const methods = {
  /** Shows the week that was last looked at, or today's. */
  openSchedule(this: Portal): void {
    const today = globalThis.OEScheduleOps?.todayVn() ?? '';
    this.setState(
      ({ schedAnchor }) => ({ schedAnchor: schedAnchor || today }),
      () => this.loadSessions(),
    );
  },

  /**
   * Closes the dialog of a session that the teacher no longer has, judged by the sessions just read for these days. The
   * timetable's loader sets the answer together with them.
   */
  panelBuoiMatQuyen(
    this: Portal,
    sessions: readonly Partial<Session>[],
    from: string,
    to: string,
    uid: User['uid'],
  ): Patch | null {
    const { modal, schedPick, subRec } = this.state;
    const open = modal === 'subRecord' ? subRec?.session : modal === 'sessionView' ? schedPick : null;
    if (!open?.id || open.staffUid !== uid) return null;
    const date = text(open.date);
    if (date < from || date > to) return null;
    const isStill = sessions.some(
      ({ id, staffUid, status }) => id === open.id && staffUid === uid && status !== 'cancelled',
    );
    if (isStill) return null;
    const closed = { ...this.droppedDialog(), schedPick: null };
    const quyenNotice = `Buổi ${text(open.classId)} ngày ${date} không còn giao cho bạn (đã đổi người dạy, dời hoặc hủy) — đã đóng.`;
    return { ...closed, quyenNotice };
  },
};

export function started(page: Portal, { role }: SignedUser): void {
  if (role === 'admin') page.openSchedule();
}

export function linkFollowed(page: Portal, to: PageKey): void {
  if (to === 'adminSchedule') page.openSchedule();
}

export function classesLoaded(page: Portal): void {
  page.loadSessions();
}

/** A teacher keeps the sessions that are their own, whichever class they belong to. */
export function classesAllowed(page: Portal, allowed: readonly string[]): Dropped | undefined {
  const { fbSessions } = page.state;
  const user = page.signedUser();
  const kept = globalThis.OEScheduleOps?.sessionsAllowed(
    fbSessions,
    allowed,
    user?.role === 'gv' ? user.uid : '',
  );
  return fbSessions && kept && kept.length < fbSessions.length ? { patch: { fbSessions: kept } } : undefined;
}

/** A substitute's session can be taken away while the classes stay. */
export function rightsInDoubt(page: Portal, classes: 'same' | 'other'): void {
  const { page: now, fbSessions } = page.state;
  if (now === 'adminSchedule' && (classes === 'other' || (page.myRole() === 'gv' && fbSessions)))
    page.loadSessions();
}

export function loadsOutdated(page: Portal): void {
  page._schedReq += 1;
}

export const classLost = (): Patch => noneOpen;
export const childChanged = (): Patch => ({ fbSessions: null, ...noneOpen });
export const accountClosed = childChanged;
