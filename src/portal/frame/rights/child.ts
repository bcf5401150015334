import { fields as fieldsOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { User } from '../../../records';
import type { Portal } from '../../portal';

interface State {
  readonly familyNotice: string;
  /** The child whose link was just lost, until it is back or another is chosen. */
  readonly phLostChildUid: User['uid'];
}

export const state: State = { familyNotice: '', phLostChildUid: '' };

interface Fields {
  /** The child that this window itself chose last; hearing of it again is no news. */
  _phPickUid: User['uid'];
}

export const fields: Fields = { _phPickUid: '' };

export function actorChanged(page: Portal): State {
  page._phPickUid = '';
  return state;
}

interface Options {
  /** The choice came from elsewhere and is recorded already. */
  readonly skipWrite?: boolean;
  readonly familyNotice?: string;
  /** Those that the provider has just refused one after the other. */
  readonly refused?: readonly User['uid'][];
}

/** All that is shown of one child, before anything is loaded. */
export const noChildData = {
  fbProgress: null,
  phChildUser: null,
  fbClasses: null,
  fbMaterials: null,
  fbMaterialsClass: '',
  fbAssignments: null,
  fbSubmissions: null,
  fbGrades: null,
  fbWorkClass: '',
  fbWorkErr: '',
  asgPickId: '',
  fbAttendance: null,
  fbReports: null,
  fbCertificates: null,
  fbSessionLogs: null,
  fbOpsKey: '',
  fbOpsErr: '',
  fbSessions: null,
  phSchedRows: null,
};

export const methods = {
  /** Shows one child in the parents' portal. */
  async loadChildProgress(this: Portal, uid: User['uid'], options: Options = {}): Promise<void> {
    const data = globalThis.OEAuth?.data;
    if (!data || !uid) return;
    for (const counter of ['_req', '_opsReq', '_workReq', '_schedReq'] as const) this[counter] += 1;
    const request = this._req;
    const still = () => request === this._req && this.liveAuth().status === 'signed';
    this._schedClassIds = '';
    globalThis.OEMatCtx?.invalidate(this);
    this.setState((now) => {
      const isLost = now.phLostChildUid === uid;
      const notice = options.skipWrite && !isLost ? now.familyNotice : '';
      return {
        ...noChildData,
        ...globalThis.OEMatCtx?.droppedOpenPatch(),
        phChild: uid,
        familyNotice: options.familyNotice ?? notice,
        phLostChildUid: isLost ? '' : now.phLostChildUid,
      };
    });
    if (options.skipWrite) {
      rememberChild(uid);
    } else {
      this._phPickUid = uid;
      try {
        await data.selectChild(uid);
      } catch {
        if (still()) this.phLinkMatHieuLuc(uid, undefined, options.refused);
        return;
      }
      if (!still()) return;
    }
    // From here on this child's classes are the ones that count.
    this.startRightsWatch();

    let isDenied = false;
    const orNothing = (error: unknown) => {
      isDenied ||= isRefusal(error);
      return null;
    };
    const [fbProgress, phChildUser, classes] = await Promise.all([
      data.progressOf(uid).catch(orNothing),
      data.userOf(uid).catch(orNothing),
      data.myClasses().catch(orNothing),
    ]);
    if (!still()) return;
    if (isDenied) {
      this.phLinkMatHieuLuc(uid, undefined, options.refused);
      return;
    }
    const fbClasses = classes ?? [];
    if (phChildUser?.name) this._tenCon[uid] = phChildUser.name;
    this.setState(
      ({ fbLinks }) => ({
        fbProgress,
        phChild: uid,
        phChildUser,
        fbClasses,
        fbLinks:
          fbLinks?.map((link) => ({
            ...link,
            childName: link.childName || this.phTenCon(link.studentUid),
          })) ?? null,
      }),
      () => {
        this.loadOpsData(`ph:${uid}`);
        this.loadSessions();
      },
    );
    const ids = fbClasses.map(({ code, id }) => code ?? id);
    const phSchedRows =
      ids.length > 0 && data.listSessionsRange
        ? await data.listSessionsRange('', '', ids).catch(() => [])
        : [];
    if (still()) this.setState({ phSchedRows });
  },
};

/** The provider's own record of the user follows what another window has chosen. */
export function rememberChild(uid: User['uid']): void {
  const user = globalThis.OEAuth?.state.user;
  if (user) Object.assign(user, { selectedStudentUid: uid });
}

function isRefusal(error: unknown): boolean {
  const { code, message } = fieldsOf(error);
  return /permission-denied|insufficient permissions/i.test(`${text(code)} ${text(message)}`);
}

type Members = Fields & typeof methods;
declare module '../../portal' {
  interface PortalState extends State {}
  interface PortalMembers extends Members {}
}
