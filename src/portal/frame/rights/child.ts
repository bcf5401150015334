import { isUnsure } from '../../../common/outcome';
import { fields as fieldsOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { User } from '../../../records';
import type { Patch, Portal } from '../../portal';

interface State {
  readonly familyNotice: string;
  /** The child whose link was just lost, until it is back or another is chosen. */
  readonly phLostChildUid: User['uid'];
}

export const state: State = { familyNotice: '', phLostChildUid: '' };

interface Fields {
  /** The child that was last chosen in this window, so that the provider's echo of the choice is ignored. */
  _phPickUid: User['uid'];
  /** A choice on its way to the provider. Until it is stored, the provider answers for the child before. */
  _phChoice: Promise<void> | null;
}

export const fields: Fields = { _phPickUid: '', _phChoice: null };

export function actorChanged(page: Portal): State {
  page._phPickUid = '';
  page._phChoice = null;
  return state;
}

interface Options {
  /** The choice came from elsewhere and is recorded already. */
  readonly skipWrite?: boolean;
  readonly familyNotice?: string;
  /** The children that the provider has just refused, which are not tried again. */
  readonly refused?: readonly User['uid'][];
}

/** The page without a child's records: the frame's own, and those of every feature. */
export function withoutChild(page: Portal): Patch {
  return {
    fbProgress: null,
    phChildUser: null,
    fbClasses: null,
    phSchedRows: null,
    ...page.droppedDialog(),
    ...page.patchOfFeatures(({ childChanged }) => childChanged?.(page)),
  };
}

export const methods = {
  /** Shows one child in the parents' portal. */
  async loadChildProgress(this: Portal, uid: User['uid'], options: Options = {}): Promise<void> {
    const data = globalThis.OEAuth?.data;
    if (!data || !uid) return;
    this.invalidateChildLoads();
    const request = this._req;
    const still = () => request === this._req && this.liveAuth().status === 'signed';
    this._schedClassIds = '';
    const emptied = withoutChild(this);
    this.setState((now) => {
      const isLost = now.phLostChildUid === uid;
      const notice = options.skipWrite && !isLost ? now.familyNotice : '';
      return {
        ...emptied,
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
        await store(this, () => (still() ? data.selectChild(uid) : undefined));
      } catch (error) {
        if (!still()) return;
        if (!isUnsure(error)) {
          this.phLinkMatHieuLuc(uid, undefined, options.refused);
          return;
        }
        // A broken line says nothing about the link, and only the next visit needs the stored choice.
        rememberChild(uid);
      }
      if (!still()) return;
    }
    // The watch of the classes now follows this child.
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
      () => this.askFeatures(({ classesLoaded }) => classesLoaded?.(this)),
    );
  },
};

/** One choice after the other: else an earlier one that is stored late would come back as another window's. */
async function store(page: Portal, choose: () => Promise<void> | undefined): Promise<void> {
  const before = page._phChoice;
  const choice = (async () => {
    await before?.catch(() => {});
    await choose();
  })();
  page._phChoice = choice;
  try {
    await choice;
  } finally {
    if (page._phChoice === choice) page._phChoice = null;
  }
}

/** Notes another window's choice in the provider's copy of the user, without storing it again. */
export function rememberChild(uid: User['uid']): void {
  const user = globalThis.OEAuth?.state.user;
  if (user) Object.assign(user, { selectedStudentUid: uid });
}

function isRefusal(error: unknown): boolean {
  const { code, message } = fieldsOf(error);
  return /permission-denied|insufficient permissions/i.test(`${text(code)} ${text(message)}`);
}
