/** What the editors' screens show around their forms. */
import { entryOf } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { Params } from '../../../runtime/phone';
import type { ScreenName } from '../../../runtime/phone-screens';
import { flag, icon, link } from '../../ui/blocks';
import { type Html, html, type Part } from '../../ui/html';
import { emptyLine, searchField } from '../../ui/parts';

/** Like `own` for a longer text, which keeps its line breaks. */
export function ownParagraph(written: unknown, otherwise = ''): Html {
  return text(written)
    ? html`<p class="attempt-text">${text(written)}</p>`
    : html`<p class="muted">${otherwise}</p>`;
}

const joint = html`<span class="joint"> · </span>`;

/** Parts joined by dots. Each is a text of its own, so that it is translated, or left alone, by itself. */
export function dotted(...parts: readonly (Html | string)[]): Html {
  const shown = parts.filter(Boolean);
  return html`${shown.map((part, index) => html`${index > 0 ? joint : ''}<span class="phrase">${part}</span>`)}`;
}

/** For parts too long to share a phone's line. */
export function stacked(...parts: readonly (Html | string)[]): Html {
  return html`<span class="stacked">${dotted(...parts)}</span>`;
}

/** The first letters of the last two words: a Vietnamese name ends with the given name. */
export function avatar(name: unknown): Html {
  // Without the code that tells namesakes apart.
  const [plain = ''] = trimmed(name).normalize().split(' · ');
  const words = plain.split(/\s+/).slice(-2);
  return html`<span class="avatar" aria-hidden="true" data-no-translate>${words.map(([first]) => first)}</span>`;
}

export function disclosure(title: Part, body: Part, open = false): Html {
  return html`<details class="fold" ${flag('open', open)}>
    <summary><span>${title}</span>${icon('expand_more')}</summary><div class="fold-body">${body}</div>
  </details>`;
}

export function tile(label: string, figure: Part): Html {
  return html`<div class="tile"><b>${figure}</b> <small>${label}</small></div>`;
}

/** A row of a list, found by these words and by its status. */
export function searchable(words: readonly unknown[], status: unknown, body: Part): Html {
  const search = words.map(text).filter(Boolean).join(' ');
  return html`<div class="entry" data-search="${search}" data-status="${text(status)}">${body}</div>`;
}

/** A link as wide as its row. */
export function rowLink(label: Part, screen: ScreenName, params: Params): Html {
  return html`<button type="button" class="row-link" ${link(screen, params)}><span>${label}</span>${icon('chevron_right')}</button>`;
}

/** In the place of a `rowLink` that would lead to a form where there are none. */
export function rowText(label: Part): Html {
  return html`<div class="entry-text"><b>${label}</b></div>`;
}

export function resultCount(words: string): Html {
  return html`<span class="badge" data-filter-count>${words}</span>`;
}

interface FilterList {
  readonly head?: Part;
  readonly search: readonly [name: string, placeholder: string];
  readonly filters?: Part;
  readonly rows: readonly Html[];
  readonly noMatch: string;
  /** Where a list without any row says something else. */
  readonly none?: string;
}

/** A list that the shell filters and cuts into pages. */
export function filterList({ head, search, filters, rows, noMatch, none }: FilterList): Html {
  if (none && rows.length === 0)
    return html`<div class="filter-list">${head}<div class="empty">${none}</div></div>`;
  return html`<div class="filter-list" data-filter-group>
    ${head}${searchField(...search)}${filters}
    <div class="entries">${rows}</div>
    ${emptyLine(noMatch, rows.length > 0)}
  </div>`;
}

export function card(body: Part): Html {
  return html`<section class="card">${body}</section>`;
}

export function heading(title: Part, aside?: Part): Html {
  return html`<div class="editor-heading"><h2>${title}</h2>${aside}</div>`;
}

export const publicationLabels = { draft: 'Bản nháp', published: 'Đã công bố', archived: 'Đã lưu trữ' };

export function publicationLabel(status: unknown): string {
  return entryOf(publicationLabels, status) ?? 'Chưa phát hành';
}
