/*
 * Picks at most three ticker lines: the edited ones if there are any, otherwise those from the
 * site info.
 */
import type { Portal } from '../../portal';

export function shows(page: Portal): boolean {
  return page.chrome().showMktTicker;
}

export function bindings(page: Portal) {
  const { HOMEBLOCKS } = page.siteView();
  // Without the global, the edit counts as empty.
  const edited = HOMEBLOCKS.cms ? (globalThis.OESiteContent?.lines(HOMEBLOCKS.ticker) ?? []) : [];
  const { ticker = ['Lộ trình từ mẫu giáo đến IELTS'] } = page.siteInfo();
  return { tickerLines: (edited.length > 0 ? edited : ticker).slice(0, 3) };
}
