/** The chosen person's record: beside the list at the desk, over it on a narrow screen. */
import { keepTabInside } from '../frame/dialog/focus';
import type { Notice } from '../kit/notice';
import type { Pages, Portal } from '../portal';

export const pages: Pages = ['adminStaff', 'adminPeople'];
export const sharesBindings = true;

interface Fields {
  /** Whom and what outcome the panel showed at the last render. */
  _panelShows: { readonly who: string; readonly outcome: Notice | null };
}

export const fields: Fields = { _panelShows: { who: '', outcome: null } };

const panel = () => document.querySelector('.record-panel');

export const methods = {
  /** After a choice, and after a step whose button has gone with it. */
  focusRecordPanel(this: Portal): void {
    this.forceUpdate(() => this.focusNew(panel()));
  },

  closeRecordPanel(this: Portal): void {
    const row = document.querySelector<HTMLElement>('.directory-row[aria-current="true"]');
    // What the panel said was about its person, and may ask for a button that goes with it.
    const closed =
      this.state.page === 'adminStaff'
        ? { staffPick: '', staffOpNotice: null }
        : { peoplePick: '', peopleOpNotice: null };
    this.setState(closed, () => row?.focus());
  },
};

/** Another person's record begins at its top; the outcome of a step stands at its foot and is brought into view. */
export function updated(page: Portal): void {
  const { page: now, staffPick, peoplePick, staffOpNotice, peopleOpNotice } = page.state;
  const [who, outcome] = now === 'adminStaff' ? [staffPick, staffOpNotice] : [peoplePick, peopleOpNotice];
  const last = page._panelShows;
  page._panelShows = { who, outcome };
  if (who !== last.who) panel()?.scrollTo({ top: 0 });
  if (outcome !== last.outcome)
    panel()?.querySelector(':scope > p[role]')?.scrollIntoView({ block: 'nearest' });
}

export function onEscape(page: Portal): (() => void) | undefined {
  return page.state.narrow && panel() ? () => page.closeRecordPanel() : undefined;
}

export function bindings(page: Portal) {
  return {
    closeRecordPanel: () => page.closeRecordPanel(),
    onRecordPanelKey(event: KeyboardEvent): void {
      const drawer = page.state.narrow && panel();
      if (!drawer || event.key !== 'Tab') return;
      // The name has the focus at first and is no stop itself, so going back from it would leave the drawer.
      if (event.shiftKey && document.activeElement?.matches('h2')) drawer.querySelector('button')?.focus();
      keepTabInside(drawer, event);
    },
  };
}
