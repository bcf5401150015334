/** The change log: who changed what, and from what to what. */

import { hhmm } from '../../../common/clock';
import { entryOf, fields, list, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { allPages } from '../../model/all-pages';
import { badge } from '../../ui/blocks';
import { filterSelect } from '../../ui/choices';
import { type Html, html, type Part } from '../../ui/html';
import { own } from '../../ui/own';
import type { ClassesVisit } from '../editor';
import {
  card,
  disclosure,
  dotted,
  filterList,
  heading,
  resultCount,
  searchable,
  stacked,
} from '../parts/blocks';
import { note } from '../parts/form';
import { actionLabels, demoWords, fieldLabels } from './audit-words';

/** What turns the log's ids and codes into words. */
interface Legend {
  /**
   * From a user's uid to the name; a row without a uid is entered under its id.
   */
  readonly names: ReadonlyMap<unknown, unknown>;
  /**
   * From a class id to the class code.
   */
  readonly codes: ReadonlyMap<unknown, unknown>;
  readonly valueLabels: Readonly<Record<string, string>>;
  readonly portalActions: ReadonlyMap<unknown, string>;
}

/**
 * Reads the whole log and all users before drawing, then renders each entry with one shared
 * legend. The words come in as a parameter, so a caller can replace the default ones; lead goes to
 * the heading and the rest into the legend.
 */
export async function auditScreen(
  { read, classes }: ClassesVisit,
  { lead, ...words } = demoWords(),
): Promise<Html> {
  const entries = await allPages((position) => read('listAuditPage', position));
  const users = await allPages((position) => read('listUsersPage', position));
  // Built once for the whole list, so that each entry finds names and codes by key instead of
  // searching the users again.
  const legend = {
    names: new Map(users.map(({ uid, id, name }) => [uid || id, name])),
    codes: new Map(classes.map(({ id, code }) => [id, code])),
    ...words,
  };
  return card(
    filterList({
      head: [heading('Nhật ký thay đổi'), note(lead)],
      search: ['Tìm nhật ký', 'Tìm thao tác, đối tượng hoặc người thực hiện'],
      filters: html`${filterSelect('Thao tác', 'status', 'Tất cả thao tác', Object.entries(actionLabels))}
        <div class="editor-heading">${note(`Tổng cộng ${entries.length} bản ghi`)}${resultCount(`${entries.length} kết quả`)}</div>`,
      rows: entries.map((entry) => logEntry(entry, legend)),
      noMatch: 'Chưa có nhật ký phù hợp.',
    }),
  );
}

/**
 * Entries come in more than one shape, so title, kind and actor each take the first filled field
 * of several. The row is filed under its raw action, whose codes 'create', 'update' and 'delete'
 * are also the values of the filter.
 */
function logEntry(entry: Unread, legend: Legend): Html {
  const { action, summary, targetLabel, targetId, actorName, actorUid } = entry;
  const deed = legend.portalActions.get(action);
  const title = text(entry.entityLabel || summary || deed || entry.type) || 'Thay đổi dữ liệu';
  // 'update' becomes 'Cập nhật'. A known portal action, or a missing one, gets the general 'Thay
  // đổi', since the portal's wording can already serve as the title. An unknown code is shown as
  // it is.
  const kind = entryOf(actionLabels, action) ?? (deed || !action ? 'Thay đổi' : text(action));
  const actor = own(
    actorName || legend.names.get(entry.byUid) || entry.byUid || actorUid,
    'Chưa ghi người thực hiện',
  );
  return searchable(
    [summary || deed, targetLabel, targetId, actorName, actorUid],
    action,
    html`<div class="entry-text">
      <div class="editor-heading"><h3>${title}</h3>${badge(kind)}</div>
      <p>${targetOf(entry, legend)}</p>
      <small class="muted">${stacked(timeOf(entry), actor)}</small>
      ${changes(entry, legend)}
    </div>`,
  );
}

function targetOf(entry: Unread, { codes }: Legend): Part {
  if (entry.entity !== 'sessions') return own(entry.targetLabel || entry.targetId || entry.description);
  // The state after the change is preferred; an entry without one, such as a deletion may be, is
  // described from the state before it.
  const { classId, sessionNo } = fields(entry.after ?? entry.before);
  if (!classId) return 'Buổi học không còn thông tin';
  return dotted(`Lớp ${text(codes.get(classId) || classId)}`, sessionNo ? `Buổi ${text(sessionNo)}` : '');
}

/**
 * Made at the first entry that has a time and kept for the later ones, because constructing a
 * formatter is costly compared with using it.
 */
let clock: Intl.DateTimeFormat | undefined;

function timeOf({ atMs, createdAtMs }: Unread): string {
  const at = Number(atMs || createdAtMs);
  // Written as a negation so that NaN, from a missing or unreadable time, is caught along with 0
  // and negative values; format would throw a RangeError on NaN.
  if (!(at > 0)) return 'Chưa ghi thời gian';
  clock ??= new Intl.DateTimeFormat('vi-VN', {
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
    timeZone: 'Asia/Ho_Chi_Minh',
  });
  return `${clock.format(at)} (giờ Việt Nam)`;
}

/**
 * A field without a label gets a general phrase, so its internal name does not reach the screen.
 */
const labelOf = (field: unknown) => entryOf(fieldLabels, field) ?? 'Thông tin khác';

/**
 * The list of changed fields decides whether there are details at all: when it is empty, nothing
 * is shown even if the entry holds a before or an after.
 */
function changes({ changedFields, before, after }: Unread, legend: Legend): Part {
  const changed = list(changedFields);
  if (changed.length === 0) return '';
  return disclosure('Chi tiết thay đổi', [
    html`<p>Trường đã sửa: ${changed.map(labelOf).join(', ')}</p>`,
    state('Trước thay đổi', before, legend),
    state('Sau thay đổi', after, legend),
  ]);
}

/**
 * Prints every field of the recorded state, not only the changed ones.
 */
function state(title: string, record: unknown, legend: Legend): Html {
  const lines = Object.entries(fields(record)).map(
    ([field, value]) =>
      html`<p><span>${labelOf(field)}</span>: <span>${wordsFor(field, value, legend)}</span></p>`,
  );
  return html`<div class="tile"><h4>${title}</h4>${lines.length > 0 ? lines : note('Chưa có thông tin.')}</div>`;
}

/**
 * Field names are tested before value types, because ids need a lookup that their value alone does
 * not reveal. A filled uid that is not among the users says the person is no longer listed; an
 * empty one says nobody was set. A class id without a known code is shown itself.
 */
function wordsFor(field: string, value: unknown, { names, codes, valueLabels }: Legend): Part {
  if (field === 'staffUid')
    return value ? own(names.get(value), 'Giáo viên không còn trong danh sách') : 'Chưa phân công';
  if (field === 'studentUid')
    return value ? own(names.get(value), 'Học viên không còn trong danh sách') : 'Chưa ghi học viên';
  if (field === 'classId') return own(codes.get(value) || value);
  if (typeof value === 'boolean') return value ? 'Có' : 'Không';
  // Only a number is taken as minutes of the day, so 1080 is passed on as 18 hours. A time stored
  // as text falls through to the general case below.
  if ((field === 'startMin' || field === 'endMin') && typeof value === 'number') return hhmm(value);
  // The status of a roll call is stored in the app's own words.
  return entryOf(valueLabels, value) ?? (field === 'status' ? text(value) : own(value));
}
