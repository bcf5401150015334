/** Articles, pages and notices of the demo's website. */

import { entryOf, fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { Row } from '../../../provider/contract';
import type { SiteContent } from '../../../records';
import { btn } from '../../ui/blocks';
import { type Choice, filterSelect } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { isShared, refuse, requireFilled, type Saved, type Saving, type Visit } from '../editor';
import {
  card,
  dotted,
  filterList,
  heading,
  publicationLabel,
  publicationLabels,
  rowLink,
  searchable,
} from '../parts/blocks';
import { field, form, note, publishChoices, select, textArea } from '../parts/form';

/**
 * The kinds offered in the form. A stored item may have another, which `itemForm` then adds.
 */
const kindLabels = { article: 'Bài viết', page: 'Trang thông tin', notice: 'Thông báo' };

/**
 * One screen with three states: an `id` opens that item, `new` an empty form, and neither gives
 * the list. The `id` is tested first and wins if both are set.
 */
export async function siteScreen({ read, params }: Visit): Promise<Html> {
  const items = await read('adminSiteContent');
  if (params.id)
    return itemForm(items.find(({ id }) => id === params.id) ?? refuse('Nội dung không còn tồn tại.'));
  if (params.new) return itemForm();
  return html`${btn('Thêm nội dung website', 'content', { new: true }, 'full')}
    ${card(
      filterList({
        head: heading('Nội dung website'),
        search: ['Tìm nội dung website', 'Tìm tiêu đề'],
        filters: filterSelect('Trạng thái', 'status', 'Tất cả trạng thái', Object.entries(publicationLabels)),
        rows: items.map(itemEntry),
        noMatch: 'Chưa có nội dung phù hợp.',
      }),
    )}`;
}

/** The portal's items keep their words under `data`, a question and its answer under names of their own. */
function dataKeys({ data }: Row<SiteContent>) {
  // The first key that holds a string wins, even an empty string. Data with `q` and `a` gives the
  // title key `q` and the body key `a`; an item without `data` gives undefined for both.
  const keyAmong = (...keys: string[]) => keys.find((key) => typeof data?.[key] === 'string');
  return { title: keyAmong('title', 'q', 'name'), body: keyAmong('body', 'a') };
}

/** A vacancy or a campus is made of fields that only the portal edits. A text typed here would show nowhere. */
function takesBody(item?: Row<SiteContent>): boolean {
  // An item without `data`, and a new one, keeps its text in its own `body` field and so takes
  // one.
  return !item?.data || dataKeys(item).body !== undefined;
}

function wordsOf(item: Row<SiteContent>) {
  const { title, body } = dataKeys(item);
  // The ternaries choose by the key, not by its value, so an empty body under `data` stays empty
  // and is not replaced by the item's own. An empty title does fall back, to the name and at last
  // to the id, which leaves the list with something to show.
  return {
    title: (title ? item.data?.[title] : item.title) || fields(item).name || item.id,
    body: body ? item.data?.[body] : item.body || fields(item).content,
  };
}

/** What keeps the website in step with an edit of one of the portal's items. */
function editedData(item: Row<SiteContent> | undefined, title: string, body: string) {
  // Returns an object to spread into the write; without stored `data` it adds no such key.
  if (!item?.data) return {};
  // Only keys that are already there get new words, and the rest is copied unchanged. With the
  // title New and the body Y, `{ q: 'Old', a: 'X', order: 3 }` becomes `{ q: 'New', a: 'Y', order:
  // 3 }`. The stored row itself is not altered.
  const keys = dataKeys(item);
  return {
    data: {
      ...item.data,
      ...(keys.title && { [keys.title]: title }),
      ...(keys.body && { [keys.body]: body }),
    },
  };
}

function itemEntry(item: Row<SiteContent>): Html {
  const { id, status } = item;
  const { title } = wordsOf(item);
  return searchable(
    [title],
    status,
    rowLink(dotted(own(title), publicationLabel(status)), 'content', { id }),
  );
}

function itemForm(item?: Row<SiteContent>): Html {
  const kind = item?.kind || item?.type || 'article';
  const words = item && wordsOf(item);
  // Without its own choice, a kind outside `kindLabels` could not stay selected, and saving would
  // change it. For a kind `campus` this adds one pair with `campus` as the value, which
  // `saveSiteItem` passes on as it is.
  const kept: readonly Choice[] = entryOf(kindLabels, kind) ? [] : [[kind, 'Mục hiện có']];
  return form(
    'siteContent',
    { id: item?.id ?? '' },
    [
      field('Tiêu đề', 'title', words?.title),
      select('Loại nội dung', 'kind', [...Object.entries(kindLabels), ...kept], kind),
      takesBody(item) ? textArea('Nội dung', 'body', words?.body) : '',
      select('Trạng thái', 'publish', [...publishChoices, ['archived', 'Lưu trữ']], item?.status),
      note(
        isShared()
          ? 'Cập nhật dữ liệu demo chung cho web và app. Không phát hành lên website thật.'
          : 'Chỉ cập nhật dữ liệu demo tại thiết bị. Không phát hành lên website thật.',
      ),
    ],
    'Lưu nội dung',
  );
}

export async function saveSiteItem(saving: Saving): Promise<Saved> {
  const { read, write, context, has, value } = saving;
  const chosen = value('publish');
  // `has` tells a body that the form did not show from one left empty. The first is saved as an
  // empty string and not required; `editedData` then finds no body key, so nothing under `data` is
  // overwritten.
  const body = has('body') ? value('body') : '';
  // Read anew at the save, so that the edit is merged into the `data` stored now and not into what
  // was painted earlier.
  const stored = (await read('adminSiteContent')).find(({ id }) => id === context.id);
  requireFilled(saving, has('body') ? ['title', 'body'] : ['title'], 'Nhập tiêu đề và nội dung.');
  // For a new item the `id` key is left out altogether, not sent empty. A status other than
  // `published` or `archived` is saved as `draft`.
  await write('saveSiteContent', {
    ...editedData(stored, value('title'), body),
    ...(context.id ? { id: text(context.id) } : {}),
    title: value('title'),
    kind: value('kind'),
    body,
    status: chosen === 'published' || chosen === 'archived' ? chosen : 'draft',
  });
  return { message: 'Đã lưu nội dung demo.', route: { screen: 'content', params: {} } };
}
