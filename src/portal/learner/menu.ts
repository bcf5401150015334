/** What stands on top of every page of the learner, and on the timetable. */
import { LMS_NAV } from '../kit/tables/learner';
import type { PageKey, Portal } from '../portal';

/** For the part `learner-menu`. */
export function menuOf(page: Portal) {
  const { page: now } = page.state;
  const current: PageKey = now === 'lmsLevel' || now === 'lmsLesson' ? 'lmsCourses' : now;
  return LMS_NAV.map(({ key, label }) => ({
    label,
    current: key === current ? 'page' : 'false',
    go: page.goPage(key),
  }));
}

/** For the part `learner-top`: the menu, and below it the bar on which an administrator chooses whom to look at. */
export function topOf(page: Portal) {
  return { menu: menuOf(page), bar: page.isAdminNow() ? barOf(page) : null };
}

function barOf(page: Portal) {
  const { page: now, lmsViewUid, lmsViewErr } = page.state;
  const learners = globalThis.OELmsView?.learnerUsers(page.hocVienChonDuoc()) ?? [];
  return {
    isHome: now === 'lms',
    error: lmsViewErr,
    retry: () => page.loadLmsViewStudent(lmsViewUid),
    listError: page.learnerSourceError(),
    listAgain: () => page.taiChonHocVien(''),
    learners: learners.map(({ uid, name }) => ({
      name,
      isChosen: uid === lmsViewUid,
      choose: () => page.loadLmsViewStudent(uid),
    })),
    clear: () => page.clearLmsView(),
    leave: page.goPage('adminClasses'),
  };
}

interface Crumb {
  readonly label: string;
  readonly go: (event?: Event) => void;
}

/** For the part `learner-head`. */
export function trailOf(page: Portal, here: string, ...between: Crumb[]) {
  return { links: [{ label: 'Cổng học viên', go: page.goPage('lms') }, ...between], here };
}

export const shows = (page: Portal): boolean =>
  page.state.page === 'adminSchedule' && page.signedUser()?.role === 'hv';

export const bindings = (page: Portal) => ({ lmsNav: menuOf(page) });
