import { fields as fieldsOf } from '../../common/record';
import { text } from '../../common/text';
import type { DataOperations, Row, SignedUser } from '../../provider/contract';
import type { ClassRecord, Session, User } from '../../records';
import type { DateRange } from '../../rules/schedule/view/ranges';
import type { Loaded } from '../frame/records';
import { classIdOf } from '../frame/rights/class-rows';
import { begin, load, reasonOf, type Still } from '../kit/load';
import { readNow, unread } from '../kit/outdated';
import { taughtSince } from '../kit/taught-classes';
import type { Dropped, PageKey, Patch, Portal } from '../portal';

interface State {
  readonly fbSessions: Loaded<Session>;
  /** A day of the week in view. Empty until another week is asked for: today's, also when the page stays open overnight. */
  readonly schedAnchor: string;
  /** The week that was last asked for, as its first and last date. */
  readonly schedRange: string;
  /** Why the week could not be read. */
  readonly schedError: string;
  /** The session whose details are open, and the one that is being changed. */
  readonly schedPick: Row<Session> | null;
  readonly schedEdit: Row<Session> | null;
}

const noneOpen = { schedPick: null, schedEdit: null };

export const state: State = {
  fbSessions: null,
  schedAnchor: '',
  schedRange: '',
  schedError: '',
  ...noneOpen,
};

export const fields = { _schedReq: 0, _isSchedOutdated: unread };

export const methods = {
  /** Reads the week in view. While the same week is read again, its sessions stay; unless after a write, also if that fails. */
  async loadSessions(this: Portal, after?: 'a write'): Promise<void> {
    const rules = globalThis.OEScheduleOps;
    const user = this.signedUser();
    const week = rules?.rangeOf('week', this.state.schedAnchor || rules.todayVn());
    if (!week?.from || !user?.role || !globalThis.OEAuth?.data.listSessionsRange) return;
    // Until a parent's choice is stored, the provider answers for the child before. Without a child it isn't asked.
    if (this._phChoice && this.state.phChild) return;
    const still = begin(this, '_schedReq');
    const schedRange = `${week.from}_${week.to}`;
    this._isSchedOutdated = readNow(this);
    this.setState((now) => ({
      schedRange,
      schedError: '',
      // Emptied by a failure, the week would say that it has no lessons.
      fbSessions:
        now.schedRange === schedRange && (now.fbSessions?.length || !now.schedError) ? now.fbSessions : null,
    }));
    const read = (data: DataOperations) => readWeek(this, data, user, week, still);
    const ask = (data: DataOperations) =>
      read(data).catch((error) => {
        if (!isRefusal(error) || user.role === 'admin') throw error;
        // A class may have ended between the question for the classes and that for their sessions.
        return read(data);
      });
    await load(still, ask, {
      done: (sessions) => showWeek(this, user, week, sessions),
      failed: (error) => showFailure(this, user, error, after),
    });
  },

  /** For `updated`, on pages that tell of the week. Today's may be another one by now. */
  wantSessions(this: Portal): void {
    if (this.state.schedRange && this._isSchedOutdated()) this.loadSessions();
  },

  /** Moves to the week of this date. */
  showWeekOf(this: Portal, date: string): void {
    // Whoever looks at today's week finds the new one there tomorrow.
    const schedAnchor = date === globalThis.OEScheduleOps?.todayVn() ? '' : date;
    this.setState({ schedAnchor }, () => this.loadSessions());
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

type Sessions = readonly Row<Session>[];

async function readWeek(
  page: Portal,
  data: DataOperations,
  user: SignedUser,
  { from, to }: DateRange,
  still: Still,
): Promise<Sessions> {
  const read = async (classIds: readonly ClassRecord['code'][]) => {
    const ticket = page._schedReq;
    globalThis.OERightsWatch?.trace('request-start', { ticket, from, to, classIds });
    const rows = await data.listSessionsRange(from, to, classIds);
    globalThis.OERightsWatch?.trace('response', { ticket, count: rows.length });
    return rows;
  };
  if (user.role === 'admin') return read([]);
  if (page._isClosed) return [];
  if (user.role === 'ph' && !page.state.phChild) {
    page.startRightsWatch();
    return [];
  }

  // Enrolments, assignments and family links change while the tab is open, so the classes are always asked for afresh.
  const fbClasses = await data.myClasses();
  if (!still()) return [];
  const classIds = fbClasses.map(classIdOf);
  page._schedClassIds = globalThis.OEScheduleOps?.classIdsKey(fbClasses) ?? '';
  page.setState(({ fbSessions }) => ({
    fbClasses,
    fbSessions: fbSessions && allowedOf(fbSessions, classIds, user),
  }));
  page.startRightsWatch();
  const asked = user.role === 'gv' ? taughtSince(text(from), fbClasses).map(classIdOf) : classIds;
  return allowedOf(await read(asked), classIds, user);
}

/** A teacher keeps the sessions that are their own, whichever class they belong to. */
function allowedOf(sessions: Sessions, classIds: readonly string[], user: SignedUser | null): Sessions {
  const ownUid = user?.role === 'gv' ? user.uid : '';
  return globalThis.OEScheduleOps?.sessionsAllowed(sessions, classIds, ownUid) ?? [];
}

function showWeek(page: Portal, user: SignedUser, { from, to }: DateRange, sessions: Sessions): void {
  const closed = user.role === 'gv' ? page.panelBuoiMatQuyen(sessions, from, to, user.uid) : null;
  const classIds = [...new Set(sessions.map(({ classId }) => classId))];
  page.resolveStaffNames(sessions);
  page.setState({ ...closed, fbSessions: sessions, schedError: '' }, () => {
    page.ensureClasses(classIds);
    globalThis.OERightsWatch?.trace('dom', { ticket: page._schedReq, count: sessions.length, classIds });
  });
}

function isRefusal(error: unknown): boolean {
  const { code, message } = fieldsOf(error);
  return /permission-denied|insufficient permissions/i.test(text(code) || text(message));
}

/** After a write the old week would offer what no longer stands, and the next change would pass for a colleague's. */
function showFailure(page: Portal, user: SignedUser, error: unknown, after?: 'a write'): void {
  const isRefused = isRefusal(error);
  const schedError = isRefused ? 'Bạn không xem được lịch này.' : reasonOf(error, 'Không tải được lịch.');
  if (isRefused && user.role !== 'admin') page.onTaiKhoanKhoa();
  else page.setState((now) => ({ fbSessions: (!after && !isRefused && now.fbSessions) || [], schedError }));
}

export function started(page: Portal, { role }: SignedUser): void {
  if (role === 'admin') page.loadSessions();
}

export function linkFollowed(page: Portal, to: PageKey): void {
  if (to === 'adminSchedule') page._isSchedOutdated = unread;
}

export function classesLoaded(page: Portal): void {
  page.loadSessions();
}

export function classesChanged(page: Portal): void {
  if (page.state.fbSessions) page.loadSessions();
}

export function classesAllowed(page: Portal, allowed: readonly string[]): Dropped | undefined {
  const { fbSessions } = page.state;
  if (!fbSessions) return undefined;
  const kept = allowedOf(fbSessions, allowed, page.signedUser());
  return kept.length < fbSessions.length ? { patch: { fbSessions: kept } } : undefined;
}

/** A substitute's session can be taken away while the classes stay. */
export function rightsInDoubt(page: Portal, classes: 'same' | 'other'): void {
  const { page: now, schedRange } = page.state;
  if (now === 'adminSchedule' && (classes === 'other' || (page.myRole() === 'gv' && schedRange))) {
    page._isSchedOutdated = unread;
    page.forceUpdate();
  }
}

export function loadsOutdated(page: Portal): void {
  page._schedReq += 1;
}

export const classLost = (): Patch => noneOpen;
export const childChanged = (): Patch => ({ fbSessions: null, ...noneOpen });
