import type { ProviderState, SignedUser } from '../../../provider/contract';
import { begin, load, reasonOf, type Still } from '../../kit/load';
import type { Portal } from '../../portal';

interface State {
  /** Why the user's classes or children could not be read. Without them each page would say that there are none. */
  readonly startError: string;
}

export const state: State = { startError: '' };
export const actorChanged = (): State => state;

export const methods = {
  /** What each role's portal needs at once; the rest is loaded by the screens. Runs again after an administrator's writes. */
  loadPortalData(this: Portal, { status, user }: ProviderState): void {
    if (status !== 'signed' || !user) return;
    const still = begin(this, '_req');
    this.setState({ startError: '' });
    this.startRightsWatch();
    if (user.role !== 'ph') this.stopFamilyWatch();
    if (user.role === 'admin') startAdmin(this);
    else this.startUserWatch();
    if (user.role === 'gv' || user.role === 'hv') startClasses(this, still);
    if (user.role === 'ph') startFamily(this, still, user);
    this.askFeatures(({ started }) => started?.(this, user, still));
  },
};

function startClasses(page: Portal, still: Still): void {
  load(still, (data) => data.myClasses(), {
    done: (fbClasses) => page.showClasses(fbClasses),
    failed: (error) => tellFailure(page, error),
  });
}

/** The centre's records are never loaded as a whole: every screen asks for the page that it shows. */
function startAdmin(page: Portal): void {
  page.stopUserWatch();
  page.setState({ fbClasses: [], fbLinks: [] });
}

function startFamily(page: Portal, still: Still, user: SignedUser): void {
  page.startFamilyWatch();
  load(
    still,
    async (data) => {
      const links = (await data.myFamilyLinks()).filter(({ status }) => status === 'active');
      const children = await Promise.all(
        links.map(({ studentUid = '' }) => data.userOf(studentUid).catch(() => null)),
      );
      return links.map((link, place) => ({ ...link, childName: children[place]?.name ?? '' }));
    },
    {
      done: (fbLinks) => {
        const linked = fbLinks.flatMap(({ studentUid }) => studentUid || []);
        const saved = page.signedUser()?.selectedStudentUid ?? user.selectedStudentUid;
        const child = [saved, page.state.phChild, linked[0]].find((uid) => uid && linked.includes(uid));
        page.setState({ fbLinks });
        if (child) page.loadChildProgress(child);
        else page.showClasses([], { fbProgress: null, phChild: '', phChildUser: null });
      },
      failed: (error) => tellFailure(page, error),
    },
  );
}

function tellFailure(page: Portal, error: unknown): void {
  page.setState({ startError: reasonOf(error, 'Máy chủ chưa trả lời. Thử lại sau ít phút.') });
}
