import { entryOf } from '../../../common/record';
import { tabs } from '../../kit/tabs';
import type { Pages, Portal } from '../../portal';

interface State {
  /** `facts` or a content type. */
  readonly siteTab: string;
}

export const state: State = { siteTab: 'news' };

export const pages: Pages = ['adminContent'];

/** Whoever is back from a preview, by whatever way, sees the website as visitors do. */
export const entered = (page: Portal): void => page.setState({ sitePreview: null });

/** The page of the website's editor. Its tabs are filled by `items` and `facts`. */
export function bindings(page: Portal) {
  const { TYPES, ORDER = [] } = globalThis.OESiteContent ?? {};
  // The part in brackets explains the type on its own page; on a tab it only takes room.
  const short = (type: string) => (entryOf(TYPES, type)?.label ?? type).replace(/ \([^()]*\)$/, '');
  const all = [
    { key: 'facts', label: 'Thông tin công khai' },
    ...ORDER.map((type) => ({ key: type, label: short(type) })),
  ];
  return {
    siteEditorOn: true,
    siteTabs: tabs(all, page.state.siteTab, (siteTab) =>
      page.setState({ siteTab, siteQ: '', siteNotice: null }),
    ),
  };
}
