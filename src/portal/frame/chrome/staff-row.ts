/** Thirteen entries rarely fit into the staff's row, and a plain mouse cannot scroll sideways: arrows lead to the rest. */
import type { Portal } from '../../portal';

export const state = {
  /** Whether entries are out of sight on that side. */
  staffRowBefore: false,
  staffRowAfter: false,
};

export const fields = {
  /** The page and the number of entries for which the row was last placed. */
  _staffRowFor: '',
};

const findRow = () => document.querySelector('.lms-staff-nav-inner');

export function mounted(page: Portal): () => void {
  const resized = () => place(page);
  updated(page);
  addEventListener('resize', resized);
  return () => removeEventListener('resize', resized);
}

export function updated(page: Portal): void {
  const row = findRow();
  const now = row ? `${page.state.page} ${row.childElementCount}` : '';
  if (now === page._staffRowFor) return;
  page._staffRowFor = now;
  place(page);
}

/** The current entry is never among those out of sight. */
function place(page: Portal): void {
  const row = findRow();
  if (row) centreCurrent(row);
  measure(page);
}

function centreCurrent(row: Element): void {
  const current = row.querySelector('[aria-current="page"]');
  if (!current) return;
  const [outer, inner] = [row.getBoundingClientRect(), current.getBoundingClientRect()];
  row.scrollBy({ left: inner.left + inner.width / 2 - (outer.left + outer.width / 2), behavior: 'instant' });
}

function measure(page: Portal): void {
  const { scrollLeft = 0, scrollWidth = 0, clientWidth = 0 } = findRow() ?? {};
  // A zoomed page scrolls by fractions of a pixel and may never quite reach its end.
  const staffRowBefore = scrollLeft > 1;
  const staffRowAfter = scrollLeft + clientWidth < scrollWidth - 1;
  if (staffRowBefore === page.state.staffRowBefore && staffRowAfter === page.state.staffRowAfter) return;
  page.setState({ staffRowBefore, staffRowAfter });
}

/** By less than the row's width, so that no entry is passed over unseen. */
function turn(direction: 1 | -1): void {
  const row = findRow();
  row?.scrollBy({ left: direction * row.clientWidth * 0.7 });
}

export function bindings(page: Portal) {
  const { staffRowBefore, staffRowAfter } = page.state;
  return {
    staffRowBefore,
    staffRowAfter,
    onStaffRowScroll: () => measure(page),
    staffRowBack: () => turn(-1),
    staffRowOn: () => turn(1),
  };
}
