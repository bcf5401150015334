import type { Portal } from '../portal';

export const fields = { _hourH: 0 };

export const shows = ({ state }: Portal): boolean => state.page === 'adminSchedule';

/** The timetable's hours are lower on narrow screens; when that changes, the same hour stays at the top. */
export function updated(page: Portal): void {
  const before = page._hourH;
  page._hourH = page.state.narrow ? 96 : 112;
  if (!before || before === page._hourH) return;
  const grid = document.getElementById('oe-sched-scroller');
  grid?.scrollTo({ top: (grid.scrollTop * page._hourH) / before, behavior: 'instant' });
}
