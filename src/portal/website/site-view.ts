import { filled } from '../../common/record';
import { text } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { SiteContent } from '../../records';
import type { ContentSet, SiteView } from '../../rules/website/content/set';
import type { FactsView } from '../../rules/website/facts/view';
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
    const draft = this.previewedRecord();
    const image = this.sitePreviewBlob(text(draft?.data?.image));
    const file = this.sitePreviewBlob(text(draft?.data?.file));
    const from = [this.state.siteDocs, this._siteHidden, this.siteInfo(), draft, image, file];
    const last = this._siteView;
    if (last && from.every((part, place) => part === last.from[place])) return last.view;
    const view = merged(this, draft && { ...draft, data: withFiles(draft.data, { image, file }) });
    this._siteView = { from, view };
    return view;
  },
};

function merged(page: Portal, draft: Row<SiteContent> | undefined): View {
  const rules = globalThis.OESiteContent;
  const base = page.siteBase();
  const { siteDocs } = page.state;
  if (!rules) return base;
  if (!draft) return rules.apply(base, siteDocs, page._siteHidden);
  const id = rules.docId(draft.type, draft.key);
  const others = filled(siteDocs).filter((row) => rules.docId(row.type, row.key) !== id);
  const hidden = page._siteHidden.filter((other) => other !== id);
  return rules.apply(base, [...others, { ...draft, status: 'published' }], hidden);
}

/** A record without a picture says nothing of one, so that the built-in picture stays. */
function withFiles(data: SiteContent['data'] = {}, files: SiteContent['data']): SiteContent['data'] {
  return { ...data, ...Object.fromEntries(Object.entries(files).filter(([name]) => data[name])) };
}
