import { entryOf } from '../../../common/record';
import { tabAt } from '../../../common/tab-keys';
import type { Pages, Portal } from '../../portal';

interface State {
  /** `facts` or a content type. */
  readonly siteTab: string;
}

export const state: State = { siteTab: 'news' };

export const fields = { _siteTabShown: '' };

export const pages: Pages = ['adminContent'];

const currentTab = () => document.querySelector<HTMLElement>('.editor-tabs [aria-selected="true"]');

/** Few of the tabs fit; the current one is never among those out of sight. */
export function updated(page: Portal): void {
  const { siteTab } = page.state;
  if (siteTab === page._siteTabShown) return;
  page._siteTabShown = siteTab;
  currentTab()?.scrollIntoView({ behavior: 'instant', block: 'nearest', inline: 'center' });
}

export function entered(page: Portal): void {
  page._siteTabShown = '';
}

/** The page of the website's editor. Its tabs are filled by `items` and `facts`. */
export function bindings(page: Portal) {
  const { TYPES, ORDER = [] } = globalThis.OESiteContent ?? {};
  // The part in brackets explains the type on its own page; on a tab it only takes room.
  const short = (type: string) => (entryOf(TYPES, type)?.label ?? type).replace(/ \([^()]*\)$/, '');
  const tabs = [
    { key: 'facts', label: 'Thông tin công khai' },
    ...ORDER.map((type) => ({ key: type, label: short(type) })),
  ];
  const pick = (siteTab: string, then?: () => void) =>
    page.setState({ siteTab, siteQ: '', siteNotice: '', siteNoticeError: false }, then);
  const current = tabs.findIndex(({ key }) => key === page.state.siteTab);
  return {
    siteEditorOn: true,
    siteTabs: tabs.map(({ key, label }, place) => ({
      key,
      label,
      isCurrent: place === current,
      tabIndex: place === current ? 0 : -1,
      pick: () => pick(key),
    })),
    onSiteTabKey: (event: KeyboardEvent) => {
      const next = tabs.at(tabAt(event.key, current, tabs.length) ?? current);
      if (!next || next === tabs[current]) return;
      event.preventDefault();
      pick(next.key, () => currentTab()?.focus());
    },
  };
}

type Members = typeof fields;
declare module '../../portal' {
  interface PortalState extends State {}
  interface PortalMembers extends Members {}
}
