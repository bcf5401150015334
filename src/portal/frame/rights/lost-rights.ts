import { fields, filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { Session, User } from '../../../records';
import type { Portal, PortalState } from '../../portal';
import { classIdOf } from './rights-watch';

interface State {
  /** Why something has gone from the page. Stays until it is closed. */
  readonly quyenNotice: string;
}
export const state: State = { quyenNotice: '' };

/** What it says of one user's classes is nothing for the next. Who was locked out still reads why. */
export function actorChanged(page: Portal): Partial<State> {
  return page.signedUser() ? { quyenNotice: '' } : {};
}

type Patch = Partial<PortalState>;

export const methods = {
  /** What the state becomes when only these classes are still allowed; empty when nothing on the page is lost. */
  goBoLopMatQuyen(this: Portal, allowed: readonly string[]): Patch {
    const now = this.state;
    if (allowed.length === 0 && !now.fbClasses) return {};
    const isOpen = (id: string) => allowed.includes(id);
    const lost: string[] = [];
    const patch: Patch = {};
    const take = (id: string, cleared: object) => {
      lost.push(id);
      Object.assign(patch, cleared);
    };

    if (now.lmsClassId && !isOpen(now.lmsClassId))
      take(now.lmsClassId, { lmsClassId: '', lmsProgramId: '', lmsSession: null, ...this.dongHopNop() });
    if (isParentKey(now.fbWorkClass)) Object.assign(patch, keptWork(now, allowed));
    else if (now.fbWorkClass && !isOpen(now.fbWorkClass)) take(now.fbWorkClass, noWork);
    if (isParentKey(now.fbMaterialsClass)) Object.assign(patch, keptMaterials(this, allowed));
    else if (now.fbMaterialsClass && !isOpen(now.fbMaterialsClass))
      take(now.fbMaterialsClass, {
        fbMaterials: null,
        fbMaterialsClass: '',
        ...this.gopMoMatQuyen(allowed, [now.fbMaterialsClass]),
      });
    const isTeaching = now.page === 'gvClass' || now.page === 'gvSession';
    const isListed = filled(now.fbClasses).some((row) => classIdOf(row) === now.gvClass);
    if (now.gvClass && (isTeaching || isListed) && !isOpen(now.gvClass)) {
      const next = filled(now.fbClasses).map(classIdOf).find(isOpen) ?? '';
      take(now.gvClass, { gvClass: next, ...noClassRecords, ...(isTeaching && noOpenSession) });
    }

    const [first] = lost;
    if (first === undefined) return patch;
    this.invalidateChildLoads();
    return { ...patch, ...this.droppedDialog(), ...noSelection, quyenNotice: this.cauLopKhongCon(first) };
  },

  /** Closes the opened materials of classes that are no longer allowed. */
  gopMoMatQuyen(this: Portal, allowed: readonly string[], removed: readonly string[]): object {
    const isKnownEmpty = allowed.length === 0;
    const scrubbed = globalThis.OEMatCtx?.scrubLostOpens(this, allowed, isKnownEmpty, removed);
    for (const href of scrubbed?.hrefs ?? []) globalThis.OEAuth?.revokeOpenBlob(href);
    return scrubbed?.patch ?? {};
  },

  cauLopKhongCon(this: Portal, id: string): string {
    const known = filled(this.state.fbClasses).find((row) => row.id === id || row.code === id);
    const ownId = id.includes(':') || id.length > 32 ? '' : id;
    const label = text(known?.code) || text(fields(known).name) || ownId;
    return (
      `${label ? `Lớp ${label}` : 'Một lớp'} vừa được trung tâm cập nhật nên không còn trong danh sách của bạn. ` +
      'Nội dung của lớp đã được đóng lại. Nếu bạn cho là nhầm, liên hệ trung tâm giúp mình nhé.'
    );
  },

  /**
   * For the timetable's loader, which merges it into its own update: closes the dialog of a session that a teacher was to
   * take over and that, by what was just read of these days, is no longer theirs.
   */
  panelBuoiMatQuyen(
    this: Portal,
    sessions: readonly Partial<Session>[],
    from: string,
    to: string,
    uid: User['uid'],
  ): Patch | null {
    const { modal, schedPick } = this.state;
    const substitute = fields(fields(this.state).subRec).session;
    const open = fields(modal === 'subRecord' ? substitute : modal === 'sessionView' && schedPick);
    if (!open.id || open.staffUid !== uid) return null;
    const date = text(open.date);
    if (date < from || date > to) return null;
    const isStill = sessions.some(
      ({ id, staffUid, status }) => id === open.id && staffUid === uid && status !== 'cancelled',
    );
    if (isStill) return null;
    const closed = { ...this.droppedDialog(), subRec: null, schedPick: null };
    const quyenNotice = `Buổi ${text(open.classId)} ngày ${date} không còn giao cho bạn (đã đổi người dạy, dời hoặc hủy) — đã đóng.`;
    return { ...closed, quyenNotice };
  },

  /** Closes all that the portal shows, for an account that may no longer see it. */
  onTaiKhoanKhoa(this: Portal, message = ''): void {
    const patch = {
      ...this.goBoLopMatQuyen([]),
      ...this.droppedDialog(),
      fbClasses: [],
      fbSessions: null,
      fbAssignments: null,
      fbSubmissions: null,
      fbGrades: null,
      fbMaterials: null,
      quyenNotice:
        message || 'Tài khoản vừa bị khóa nên cổng đã đóng nội dung. Liên hệ trung tâm nếu bạn cho là nhầm.',
    };
    this.invalidateChildLoads();
    this.setState(patch);
  },
};

const isParentKey = (id: string) => globalThis.OERightsWatch?.parentCacheKey(id) ?? /^phw?:/.test(id);

const noWork = {
  fbWorkClass: '',
  fbAssignments: null,
  fbSubmissions: null,
  fbGrades: null,
  fbWorkErr: '',
  asgPickId: '',
  gradeDraft: {},
};
const noClassRecords = { fbRoster: null, fbAttendance: null, fbSessionLogs: null };
const noOpenSession = {
  page: 'gvHome',
  gvSessionNo: 0,
  gvSessPick: '',
  gvMakeupSid: '',
  gvLogKey: '',
  gvSessLoad: 'idle',
  gvSaved: false,
};
const noSelection = {
  ...noClassRecords,
  schedPick: null,
  schedEdit: null,
  schedCluster: null,
  fbReports: null,
  fbCertificates: null,
};

type Rowed = { readonly classId?: string };

/** A child's rows of several classes in one list: those of lost classes go. */
function kept<Row extends Rowed>(
  rows: readonly Row[] | null,
  allowed: readonly string[],
): readonly Row[] | null {
  const keep = globalThis.OERightsWatch?.keepClassRow;
  return rows && keep ? rows.filter((row) => keep(row, allowed, allowed.length === 0)) : rows;
}

function keptWork(
  { fbAssignments, fbSubmissions, fbGrades }: PortalState,
  allowed: readonly string[],
): Patch {
  const rows = kept(fbAssignments, allowed);
  if (!rows || rows.length === fbAssignments?.length) return {};
  const ids = new Set(rows.map(({ id }) => id));
  const ofKept = ({ assignmentId = '' }: { readonly assignmentId?: string }) => ids.has(assignmentId);
  return {
    fbAssignments: rows,
    fbSubmissions: fbSubmissions?.filter(ofKept) ?? null,
    fbGrades: fbGrades?.filter(ofKept) ?? null,
  };
}

function keptMaterials(page: Portal, allowed: readonly string[]): Patch {
  const { fbMaterials } = page.state;
  const rows = kept(fbMaterials, allowed);
  if (!rows || rows.length === fbMaterials?.length) return {};
  const removed = filled(fbMaterials).flatMap((row) => (rows.includes(row) ? [] : [text(row.classId)]));
  return { fbMaterials: rows, ...page.gopMoMatQuyen(allowed, removed) };
}

type Members = typeof methods;
declare module '../../portal' {
  interface PortalState extends State {}
  interface PortalMembers extends Members {}
}
