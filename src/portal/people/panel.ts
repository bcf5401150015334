/** The chosen person's record: beside the list at the desk, over it on a narrow screen. */
import { keepTabInside } from '../frame/dialog/focus';
import type { Pages, Portal } from '../portal';

export const pages: Pages = ['adminStaff', 'adminPeople'];
export const sharesBindings = true;

const panel = () => document.querySelector('.record-panel');

export const methods = {
  /** After a choice, and after a step whose button has gone with it. */
  focusRecordPanel(this: Portal): void {
    this.forceUpdate(() => this.focusNew(panel()));
  },

  closeRecordPanel(this: Portal): void {
    const row = document.querySelector<HTMLElement>('.directory-row[aria-current="true"]');
    this.setState(this.state.page === 'adminStaff' ? { staffPick: '' } : { peoplePick: '' }, () =>
      row?.focus(),
    );
  },
};

export function onEscape(page: Portal): (() => void) | undefined {
  return page.state.narrow && panel() ? () => page.closeRecordPanel() : undefined;
}

export function bindings(page: Portal) {
  return {
    closeRecordPanel: () => page.closeRecordPanel(),
    onRecordPanelKey(event: KeyboardEvent): void {
      const drawer = page.state.narrow && panel();
      if (drawer && event.key === 'Tab') keepTabInside(drawer, event);
    },
  };
}
