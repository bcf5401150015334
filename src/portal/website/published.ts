import { fields as fieldsOf, list } from '../../common/record';
import { text } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { SiteContent } from '../../records';
import { load } from '../kit/load';
import type { Portal } from '../portal';

interface State {
  /** What administrators have published; null until it has loaded. */
  readonly siteDocs: readonly Row<SiteContent>[] | null;
}

export const state: State = { siteDocs: null };

interface Fields {
  _siteReq: number;
  /** Ids of built-in items that are taken off the website. */
  _siteHidden: readonly string[];
}

export const fields: Fields = { _siteReq: 0, _siteHidden: [] };

export const methods = {
  /** Lays the published records and facts over the built-in website. After a failure all stays as it was. */
  async loadSiteContent(this: Portal): Promise<void> {
    if (!globalThis.OEAuth?.data.publicSiteContent) return;
    this._siteReq += 1;
    const request = this._siteReq;
    // Published content is everyone's, so an answer stays good when another user signs in meanwhile.
    const isLatest = () => request === this._siteReq;
    await load(isLatest, (data) => data.publicSiteContent(), { done: (rows) => publish(this, rows) });
  },
};

function publish(page: Portal, rows: readonly Row<SiteContent>[]): void {
  const factsOf = (key: string) => rows.find((row) => row.type === 'facts' && row.key === key)?.data;
  const rules = globalThis.OESiteContent;
  const facts = factsOf('public');
  const contact = factsOf('contact');
  globalThis.OESiteInfo?.setLive(
    facts ? rules?.factsFor(facts) : null,
    contact ? rules?.contactFor(contact) : null,
  );
  // `siteView` tells changed content by the identity of these lists.
  page._siteHidden = list(fieldsOf(factsOf('hidden')).ids).map(text);
  page.setState({ siteDocs: rows.filter((row) => row.type !== 'facts') });
}
