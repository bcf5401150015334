import type { ProviderState, SignedUser } from '../../../provider/contract';
import { begin, load, reasonOf, type Still } from '../../kit/load';
import type { Portal, PortalState as State } from '../../portal';

interface Fields {
  /** What the administrator's lists have asked for already, by id, and how far they have read. */
  _clsAsk: Record<string, 1>;
  _staffClsAsk: Record<string, 1>;
  _linkAsk: Record<string, 1>;
  _enrollAsk: Record<string, 1>;
  _famCursors: unknown[];
  _peopleCursor: unknown;
}

const unasked = (): Fields => ({
  _clsAsk: {},
  _staffClsAsk: {},
  _linkAsk: {},
  _enrollAsk: {},
  _famCursors: [null],
  _peopleCursor: null,
});

export const fields: Fields = unasked();

export const methods = {
  /** What each role's portal needs at once; the rest is loaded by the screens. Runs again after an administrator's writes. */
  loadPortalData(this: Portal, { status, user }: ProviderState): void {
    if (status !== 'signed' || !user) return;
    const still = begin(this, '_req');
    this.startRightsWatch();
    if (user.role !== 'ph') this.stopFamilyWatch();
    if (user.role === 'admin') startAdmin(this, still);
    else this.startUserWatch();
    if (user.role === 'gv' || user.role === 'hv') startClasses(this, still, user.role);
    if (user.role === 'ph') startFamily(this, still, user);
  },
};

function startClasses(page: Portal, still: Still, role: SignedUser['role']): void {
  load(still, (data) => data.myClasses(), {
    done: (fbClasses) =>
      page.setState({ fbClasses }, () => {
        if (role === 'hv') page.loadOpsData('hv');
        page.loadSessions();
      }),
    failed: (error) => console.warn('Classes:', error),
  });
}

/** The centre's records are never loaded as a whole: every screen asks for the page that it shows. */
function startAdmin(page: Portal, still: Still): void {
  page.stopUserWatch();
  Object.assign(page, unasked());
  const emptied = {
    fbClasses: [],
    classById: {},
    classPageKey: '',
    classCounts: null,
    clsHits: {},
    staffClsDone: {},
    fbLinks: [],
    linkDone: {},
    famPageRows: null,
    famPageNo: 1,
    famPageMore: false,
    famPageLoaded: false,
    famLinkTotal: null,
    fbEnrollByUid: {},
    enrollLoadErr: '',
  };
  page.setState({ ...emptied }, () => {
    page.openSchedule();
    page.reloadStaff();
    page.loadPeopleTotals();
    if (page.state.page === 'adminMaterials') page.loadMaterials('');
    page.lamMoiTongHop();
  });
  loadPeople(page, still);
}

function loadPeople(page: Portal, still: Still): void {
  const show = (fbPeople: State['fbPeople'], peopleHasMore: boolean, peopleLoadError: string) => {
    const people = { fbPeople, peopleHasMore, peopleLoadError };
    page.setState(people);
  };
  if (!globalThis.OEAuth?.data.listPeoplePage) {
    show([], true, 'Chưa có phân trang hồ sơ — không coi trang đầu là toàn kho.');
    return;
  }
  load(still, (data) => data.listPeoplePage({ limit: 50 }), {
    done: ({ rows, done, cursor }) => {
      page._peopleCursor = cursor ?? null;
      page.nhoHoSo(rows);
      show(rows, !done, '');
    },
    failed: (error) => show([], false, reasonOf(error, 'Không tải được hồ sơ nghiệp vụ.')),
  });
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
        else page.setState({ fbProgress: null, phChild: '', phChildUser: null, fbClasses: [] });
      },
      failed: (error) => console.warn('Family links:', error),
    },
  );
}

type Members = Fields & typeof methods;
declare module '../../portal' {
  interface PortalMembers extends Members {}
}
