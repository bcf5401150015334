import { filled } from '../../common/record';
import { text } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { SiteContent } from '../../records';
import type { ContentSet, SiteView } from '../../rules/website/content/set';
import type { FactsView } from '../../rules/website/facts/view';
import { derived } from '../kit/derived';
import type { Portal } from '../portal';
import { builtinContent } from './content';

/** Without the content module there is the built-in website alone. */
type View = ContentSet & Partial<SiteView>;

export const methods = {
  /** What the centre has confirmed of itself: every claim on the website is one of these texts or follows a switch. */
  siteInfo(): Partial<FactsView> {
    return globalThis.OESiteInfo?.live() ?? {};
  },

  /** The website as built in, before any published record. */
  siteBase(this: Portal): ContentSet {
    return builtinContent(this.siteInfo());
  },

  /** The website's texts as this visitor sees them. Every screen asks at every render. */
  siteView(this: Portal): View {
    return view(this);
  },
};

const view = derived(
  (page) => [page.state.siteDocs, page._siteHidden, page.siteInfo(), ...Object.values(preview(page))],
  (page) => {
    const { draft, ...files } = preview(page);
    return merged(page, draft && { ...draft, data: withFiles(draft.data, files) });
  },
);

function preview(page: Portal) {
  const draft = page.previewedRecord();
  const blobOf = (path: unknown) => page.sitePreviewBlob(text(path));
  return { draft, image: blobOf(draft?.data?.image), file: blobOf(draft?.data?.file) };
}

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
