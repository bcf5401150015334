/** The building blocks of the screens. Their markup is what the clicks, the list filter and the pager read. */

import { text, trimmed } from '../../common/text';
import { vietnamDayText } from '../../common/vietnam-time';
import type { Params, SessionView } from '../../runtime/phone';
import type { ScreenName } from '../../runtime/phone-screens';
import { edition } from '../edition';
import type { Model, PhoneClass } from '../model';
import { escaped, Html, html, type Part, trusted } from './html';
import type { IconName } from './icons';
import { naming, own } from './own';

export function icon(name: IconName): Html {
  return html`<span class="icon" aria-hidden="true">${name}</span>`;
}

/** The attributes that make a button of any look a link. Every link comes from here, so its screen's name is checked. */
export function link(screen: ScreenName, params?: Params): Html {
  return html`data-go="${screen}"${params ? html` data-params="${JSON.stringify(params)}"` : ''}`;
}

/** Styles: `line` outlined, `teal`, `full` as wide as the card. */
export function btn(label: string, screen: ScreenName, params: Params = {}, style = ''): Html {
  return html`<button type="button" class="${trimmed(`btn ${style}`)}" ${link(screen, params)}>${label}</button>`;
}

/** For something new in a filtered list: once a filter is changed, its form begins with the class shown then. */
export function newBtn(label: string, screen: ScreenName, params: Params = {}, style = ''): Html {
  return html`<button type="button" class="${trimmed(`btn ${style}`)}" data-in-chosen-place ${link(screen, params)}>${label}</button>`;
}

export function badge(label: string, style: '' | 'amber' | 'teal' | 'ink' = ''): Html {
  return html`<span class="${trimmed(`badge ${style}`)}">${label}</span>`;
}

export function empty(message: string): Html {
  return html`<div class="empty">${message}</div>`;
}

export function row(title: string, sub: Part, screen?: ScreenName, params: Params = {}): Html {
  return rowOf(title, sub, screen ? opener(title, link(screen, params)) : '');
}

/** A row whose title is somebody's name. */
export function personRow(name: string, sub: Part, uid: string): Html {
  return rowOf(own(name), sub, opener(name, html`${link('personEdit', { uid })} ${naming(name)}`));
}

function opener(title: string, attributes: Html): Html {
  return html`<button type="button" class="iconbtn" aria-label="Mở ${title}" ${attributes}>${icon('chevron_right')}</button>`;
}

function rowOf(title: Part, sub: Part, open: Part): Html {
  return html`<div class="row"><div class="body"><b>${title}</b><small>${sub}</small></div>${open}</div>`;
}

export function section(title: string, body: Part): Html {
  return html`<div class="heading"><h2>${title}</h2></div><section class="card">${body}</section>`;
}

export interface HistoryItem {
  readonly html: Html;
  readonly search: string;
}

export function historyList(title: string, items: readonly HistoryItem[]): Html {
  return section(
    title,
    html`<div data-filter-group>
      <input class="search" type="search" data-filter aria-label="Tìm ${title}" placeholder="Tìm trong ${title.toLowerCase()}">
      ${items.map(searchable)}
      <div class="empty" data-filter-empty ${hiddenWhen(items.length > 0)}>Không có kết quả phù hợp.</div>
    </div>`,
  );
}

/** Writes the search text onto the item's outermost element, whatever that is. */
function searchable({ html: item, search }: HistoryItem): Html {
  return new Html(
    item.toString().replace(/<[a-z][\w-]*/i, (tag) => `${tag} data-search="${escaped(search)}"`),
  );
}

/** The attribute `hidden`, or nothing. */
export function hiddenWhen(hidden: boolean): Html {
  return trusted(hidden ? 'hidden' : '');
}

/** An attribute without a value, such as `disabled` or `open`, or nothing. */
export function flag(name: 'checked' | 'disabled' | 'open' | 'readonly' | 'selected', isSet: boolean): Html {
  return trusted(isSet ? name : '');
}

export function shortcut(label: string, name: IconName, screen: ScreenName): Html {
  return html`<button type="button" class="shortcut" ${link(screen)}>${icon(name)}<span>${label}</span></button>`;
}

export function displayDay(day: unknown): string {
  const date = text(day);
  if (!date) return 'Chưa có ngày';
  const noon = /^\d{4}-\d\d-\d\d$/.test(date) ? Date.parse(`${date}T12:00:00+07:00`) : Number.NaN;
  return Number.isNaN(noon) ? date : vietnamDayText(noon);
}

const noTeacher = 'Chưa phân công giáo viên';

/** A session's room or teacher: somebody's words, unless ours stand in for them. */
export function ownFact(words: string): Html {
  const isOurs = [noTeacher, edition.unnamedTeacher, 'Chưa phân công', 'Chưa có phòng'].includes(words);
  return isOurs ? own('', words) : own(words);
}

export function sessionTeacher(
  { staff, people }: Pick<Model, 'staff' | 'people'>,
  session: Pick<SessionView, 'staffUid'>,
  ofClass?: Pick<PhoneClass, 'staffUids'>,
): string {
  const uid = session.staffUid || ofClass?.staffUids?.[0];
  if (!uid) return noTeacher;
  const known = staff.find((one) => one.uid === uid) ?? people.find((one) => one.uid === uid);
  return known?.name || edition.unnamedTeacher;
}

export function readableClassLabel({ classes }: Pick<Model, 'classes'>, id: string): string {
  const found = classes.find((row) => row.id === id);
  return [found?.name, found?.code, found?.programName].map(trimmed).find(Boolean) ?? 'Lớp học';
}
