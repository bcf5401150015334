import { filled } from '../../../common/record';
import type { PageKey, Pages, Portal } from '../../portal';
import { figures } from './figures';
import { filterBar } from './filters';
import { legend } from './programmes';
import { isFiltered, type WeekView, weekView } from './view';

export const pages: Pages = ['adminSchedule'];

const homes = {
  admin: ['Quản trị', 'adminHome'],
  gv: ['Cổng giáo viên', 'gvHome'],
  hv: ['Cổng học viên', 'lms'],
  ph: ['Cổng phụ huynh', 'phHome'],
} as const satisfies Record<string, readonly [string, PageKey]>;

const forAdmin = {
  lead: 'Buổi học cụ thể theo giờ Việt Nam. Lịch thường lệ ghi trong hồ sơ lớp chỉ để tham khảo.',
  empty: 'Khoảng này chưa có buổi nào. Bấm “Tạo buổi” để xếp lịch.',
  hint: 'Bấm vào buổi để xem chi tiết, sửa, dời, hủy hoặc tạo buổi bù.',
};

const forOthers = {
  lead: 'Lịch buổi học theo giờ Việt Nam. Chỉ hiện lớp bạn được xem.',
  empty: 'Khoảng này chưa có buổi nào.',
  hint: 'Bấm vào buổi để xem chi tiết buổi học.',
};

const wordsOf = (page: Portal) => (page.isAdminNow() ? forAdmin : forOthers);

export function updated(page: Portal): void {
  page.wantSessions();
  // Every write of an administrator empties the class cache, and with it the cards' programmes.
  page.ensureClasses(filled(page.state.fbSessions).map(({ classId }) => classId));
}

export function bindings(page: Portal) {
  const [homeLabel, home] = homes[page.myRole() || 'hv'];
  const view = weekView(page);
  return {
    timetable: {
      homeLabel,
      goHome: page.goPage(home),
      words: wordsOf(page),
      canEdit: page.isAdminNow() && view !== null,
      openSessionNew: () => page.openSessionNew(),
      openSeries: () => page.serOpen(),
      openBulkMove: () => page.bmOpen(),
    },
    timetableWeek: view && week(view),
  };
}

function week(view: WeekView) {
  const { page, rules, anchor, today } = view;
  const { schedError } = page.state;
  const isBlank = !view.isLoading && view.visible.length === 0;
  const isNarrowed = isFiltered(page) && filled(page.state.fbSessions).length > 0;
  const chips = legend(view);
  return {
    range: rules.rangeLabel('week', anchor),
    todayChip: `Hôm nay · ${rules.dayLabel(today)}`,
    previous: () => page.showWeekOf(rules.shiftAnchor('week', anchor, -1)),
    next: () => page.showWeekOf(rules.shiftAnchor('week', anchor, 1)),
    toToday: () => page.showWeekOf(rules.todayVn()),
    retry: () => page.loadSessions(),
    figures: figures(view),
    legend: chips,
    hasLegend: chips.length > 0,
    count: view.isLoading || schedError ? '' : `${view.visible.length} buổi trong khoảng này`,
    filters: filterBar(page),
    error: view.isLoading ? '' : schedError,
    isLoading: view.isLoading,
    isEmpty: isBlank && !schedError,
    nothing: isNarrowed ? 'Không có buổi nào khớp bộ lọc.' : wordsOf(page).empty,
    layout: view.hasSide ? 'oe-stitch-sched__layout--side' : '',
  };
}
