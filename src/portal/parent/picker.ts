/** Which child a parent looks at: on their own page, and above the timetable. */
import { tabAt } from '../../common/tab-keys';
import type { Portal } from '../portal';

/** For the part `child-picker`. */
export function childPicker(page: Portal, buttonId: string) {
  const { fbLinks, phChild, phPickOpen: isOpen, narrow } = page.state;
  const chips = globalThis.OEPhView?.childChips(fbLinks, phChild) ?? [];
  const shown = chips.find(({ selected }) => selected) ?? chips[0];
  const linked = chips.length > 1 ? `${chips.length} con được liên kết` : '';
  const close = () => page.setState({ phPickOpen: false }, () => page.restoreOverlayFocus(buttonId));
  const open = () => page.setState({ phPickOpen: true }, () => options('[aria-selected="true"]')[0]?.focus());
  return {
    id: buttonId,
    name: shown?.name ?? 'Chưa chọn con',
    initials: shown?.initials ?? '—',
    label: `Đang xem ${shown?.name ?? 'chưa chọn con'}${linked && `. Bấm để đổi trong ${linked}.`}`,
    count: narrow ? '' : linked,
    isOpen,
    toggle: isOpen ? close : open,
    close,
    onKey(event: KeyboardEvent) {
      if (event.key !== 'Tab') return moveFocus(event);
      // The next stop may lie under the open list.
      event.preventDefault();
      close();
    },
    children: chips.map((chip) => ({
      ...chip,
      choose: () => {
        close();
        page.loadChildProgress(chip.uid);
      },
    })),
  };
}

const options = (which = '') => [
  ...document.querySelectorAll<HTMLElement>(`.ph-list [role="option"]${which}`),
];

const asInRow: Readonly<Record<string, string>> = { ArrowDown: 'ArrowRight', ArrowUp: 'ArrowLeft' };

function moveFocus(event: KeyboardEvent): void {
  const all = options();
  const from = all.findIndex((option) => option.matches(':focus'));
  const place = tabAt(asInRow[event.key] ?? event.key, from, all.length);
  if (place === undefined) return;
  event.preventDefault();
  all.at(place)?.focus();
}

export const shows = (page: Portal): boolean =>
  page.state.page === 'adminSchedule' && page.signedUser()?.role === 'ph';

export function bindings(page: Portal) {
  return {
    scheduleChild: {
      picker: page.activeChildren() > 0 ? childPicker(page, 'oe-ph-pick') : null,
      notice: page.state.familyNotice,
    },
  };
}
