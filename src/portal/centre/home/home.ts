/** The administrator's home: the counts and the tiles. The week, the to-do lists and the conflicts stand beside it. */

import { entryOf } from '../../../common/record';
import {
  ADMIN_ALERTS,
  ADMIN_FUNNEL,
  ADMIN_LOG,
  ADMIN_STATS,
  ADMIN_STOCK,
} from '../../kit/tables/staff-samples';
import type { Pages, Portal } from '../../portal';
import { modules } from './modules';

export const pages: Pages = ['adminHome'];

export const methods = {
  // Reads everything beside the counts again, all at once, and settles when the slowest is done.
  // The counts are not part of it; the page's reload button asks for them separately.
  async loadAllWork(this: Portal): Promise<void> {
    // A new kind of work list has to be named here too, or the reload button will pass it over.
    const lists = (['today', 'noStaff', 'noLog', 'toGrade'] as const).map((kind) => this.loadWork(kind));
    await Promise.all([...lists, this.loadHomeWeek(), this.loadScheduleConflicts()]);
  },
};

/**
 * Only states what the page needs and leaves it to each loader whether to read, unlike
 * loadAllWork, which asks for a fresh read. Without the administrator's role nothing is wanted.
 */
export function updated(page: Portal): void {
  if (!page.isAdminNow()) return;
  page.wantWorkLists();
  page.wantHomeWeek();
  page.wantScheduleConflicts();
}

/**
 * Looks by the key of a card. A key not listed here gets the school icon with no unit or chip. The
 * empty chip of sessionLogCount is filled in by counts.
 */
const cardLooks = {
  classCount: { icon: 'school', unit: 'lớp', chip: 'Mọi trạng thái lớp' },
  studentCount: { icon: 'groups', unit: 'học viên', chip: 'Ghi danh còn hiệu lực' },
  sessionLogCount: { icon: 'edit_note', unit: 'nhật ký', chip: '' },
  publishedReportCount: { icon: 'monitoring', unit: 'báo cáo', chip: 'HV / PH xem được' },
};

const alertIcons = { recordedSessionCount: 'how_to_reg', publishedReportCount: 'monitoring' };

/**
 * The one notice of the view goes to `failure` when a retry is offered and to `news` otherwise,
 * never to both. While the view's script is absent, all of it falls back to empty texts and lists.
 */
function counts(page: Portal) {
  const { fbAdminOps, adminOpsState: status, adminOpsErr: error, adminOpsAt: at } = page.state;
  const view = globalThis.OEAdminOpsView?.homeView(fbAdminOps, { status, error, at });
  // Takes the first alert by its place, not by its key, so this depends on the order in which
  // homeView lists them.
  const [attended] = view?.alerts ?? [];
  return {
    failure: view?.retry ? view.notice : '',
    news: view && !view.retry ? view.notice : '',
    aggNote: view?.aggNote ?? '',
    cards: (view?.cards ?? []).map(({ key, label, n, pending }) => {
      const { icon = 'school', unit = '', chip = '' } = entryOf(cardLooks, key) ?? {};
      // The log card borrows the text of that first alert as its chip, but only once the alert's
      // number is no longer pending.
      const recorded = key === 'sessionLogCount' && attended && !attended.pending ? attended.t : '';
      return { label, n, pending, icon, unit, chip: chip || recorded };
    }),
    recordedTitle: 'Việc đã ghi nhận',
    recorded: (view?.alerts ?? []).map(({ key, t, meta }) => ({
      t,
      meta,
      icon: entryOf(alertIcons, key) ?? 'assignment',
    })),
    samples: null,
  };
}

/** For the local preview, which opens the staff's pages without an account. */
const sampleCounts = () => ({
  failure: '',
  news: '',
  aggNote: '',
  cards: ADMIN_STATS.map(({ label, n }) => ({
    label,
    n,
    pending: false,
    icon: 'school',
    unit: '',
    chip: '',
  })),
  recordedTitle: 'Hoạt động gần đây',
  recorded: ADMIN_ALERTS.map(({ t, meta }) => ({ t, meta, icon: 'assignment' })),
  samples: { funnel: ADMIN_FUNNEL, stock: ADMIN_STOCK, log: ADMIN_LOG },
});

/**
 * Real counts go to an administrator and samples to anyone else; the lists, week and conflicts are
 * bound in both cases, and `showsWork` tells whether to show them.
 */
export function bindings(page: Portal) {
  const isAdmin = page.isAdminNow();
  const isCounting = page.state.adminOpsState === 'loading';
  // Does nothing while a count is under way. The `true` forces a read even where the counts are
  // already there or have failed.
  const recount = () => !isCounting && page.loadAdminOps('home', true);
  return {
    centreHome: {
      ...(isAdmin ? counts(page) : sampleCounts()),
      // They begin below the first screen, whose words need not wait for them.
      showsWork: isAdmin && page.state.isPainted,
      isCounting,
      recount,
      recountLabel: isCounting ? 'Đang thử lại…' : 'Thử lại',
      // Neither call is awaited: the lists and the counts load side by side, and each reports its
      // own failure.
      reload: () => {
        page.loadAllWork();
        recount();
      },
      reloadWork: () => page.loadAllWork(),
      openReports: page.goPage('adminReports'),
      addClass: () => page.openClassForm('', 'oe-open-class'),
      // The anchor is cleared first, so the schedule does not open on a date left from an earlier
      // visit.
      openSchedule: (event: Event) => {
        page.setState({ schedAnchor: '' });
        page.goPage('adminSchedule')(event);
      },
      week: page.homeWeekView(),
      lists: page.workLists(),
      today: page.todaysSessions(),
      conflicts: page.conflictView(),
      modules: modules.map(([key, label, about]) => ({
        label,
        about,
        mark: label.charAt(0),
        open: page.goPage(key),
      })),
    },
  };
}
