import { filled } from '../../common/record';
import { text } from '../../common/text';
import type { ContentSet, SiteView } from '../../rules/site-content/set';
import type { FactsView } from '../../rules/site-info/view';
import type { Portal } from '../portal';
import { builtinContent } from './content';

/** Without the content module there is the built-in website alone. */
type View = ContentSet & Partial<SiteView>;

interface Fields {
  /** The last view and what it was made from. */
  _siteView: { readonly from: readonly unknown[]; readonly view: View } | null;
}

export const fields: Fields = { _siteView: null };

export const methods = {
  /** What the centre has confirmed of itself: every claim on the website is one of these texts or follows a switch. */
  siteInfo(): Partial<FactsView> {
    return globalThis.OESiteInfo?.live() ?? {};
  },

  /** The website as built in, before any published record. */
  siteBase(this: Portal): ContentSet {
    return builtinContent(this.siteInfo());
  },

  /**
   * The website's texts as this visitor sees them. Every screen asks at every render, so the records are merged only
   * when one of them, the facts or the preview is another object than before.
   */
  siteView(this: Portal): View {
    const { siteDocs } = this.state;
    const draft = this.previewedRecord();
    const pictures = ['image', 'file'].map((name) => this.sitePreviewBlob(text(draft?.data[name])));
    const from = [siteDocs, this._siteHidden, this.siteInfo(), draft, ...pictures];
    const last = this._siteView;
    if (last && from.every((part, place) => part === last.from[place])) return last.view;
    const view = this.mergedView(pictures);
    this._siteView = { from, view };
    return view;
  },

  mergedView(this: Portal, [image = '', file = '']: readonly string[]): View {
    const rules = globalThis.OESiteContent;
    const base = this.siteBase();
    if (!rules) return base;
    const draft = this.previewedRecord();
    if (!draft) return rules.apply(base, this.state.siteDocs, this._siteHidden);
    const { data, type, key } = draft;
    const own = { ...(data.image ? { image } : {}), ...(data.file ? { file } : {}) };
    const others = filled(this.state.siteDocs).filter((row) => row.type !== type || row.key !== key);
    return rules.apply(
      base,
      [...others, { ...draft, status: 'published' as const, data: { ...data, ...own } }],
      this._siteHidden.filter((id) => id !== rules.docId(type, key)),
    );
  },
};

type Members = Fields & typeof methods;
declare module '../portal' {
  interface PortalMembers extends Members {}
}
