/*
 * Fills a page that passes the gate but has no screen yet: `shows` decides whether it stands
 * there, `bindings` gives its title.
 */
import type { PageKey, Portal } from '../../portal';
import { STAFF_NAV } from '../chrome/staff-menu';

/** Stands on a page until a feature brings its screen. */
export function shows(page: Portal): boolean {
  const now = page.state.page;
  return now !== 'login' && page.gate() === 'ok' && !page.hasScreen(now);
}

const titles: Partial<Record<PageKey, string>> = {
  lms: 'Góc học tập',
  lmsCourses: 'Khóa học',
  lmsPath: 'Lộ trình học',
  lmsLevel: 'Chương trình học',
  lmsLesson: 'Buổi học',
  lmsProgress: 'Tiến độ học',
  phHome: 'Góc phụ huynh',
  gvClass: 'Lớp học',
  gvSession: 'Buổi dạy',
  adminClass: 'Hồ sơ lớp',
};

export function bindings(page: Portal) {
  const { page: now } = page.state;
  // The staff menu's label goes before `titles`; a page found in neither gets the centre's name.
  const menuEntry = STAFF_NAV.find(({ key }) => key === now);
  return {
    isPlaceholder: true,
    placeholderTitle: menuEntry?.label ?? titles[now] ?? 'Trung tâm Anh ngữ Quilo',
  };
}
