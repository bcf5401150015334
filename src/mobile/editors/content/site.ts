/** Articles, pages and notices of the demo's website. */
import { entryOf, fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { Row } from '../../../provider/contract';
import type { SiteContent } from '../../../records';
import { btn } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { isShared, refuse, requireFilled, type Saved, type Saving, type Visit } from '../editor';
import {
  card,
  dotted,
  filterList,
  filterSelect,
  heading,
  own,
  publicationLabel,
  publicationLabels,
  rowLink,
  searchable,
} from '../parts/blocks';
import { type Choice, field, form, note, publishChoices, select, textArea } from '../parts/form';

const kindLabels = { article: 'Bài viết', page: 'Trang thông tin', notice: 'Thông báo' };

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

function itemEntry(item: Row<SiteContent>): Html {
  const { id, status } = item;
  // The portal's items keep their words under `data`; their id tells a reader nothing.
  const title = item.title || fields(item).name || item.data?.title || item.data?.q || id;
  return searchable(
    [title],
    status,
    rowLink(dotted(own(title), publicationLabel(status)), 'content', { id }),
  );
}

function itemForm(item?: Row<SiteContent>): Html {
  const kind = item?.kind || 'article';
  const kept: readonly Choice[] = entryOf(kindLabels, kind) ? [] : [[kind, 'Mục hiện có']];
  return form(
    'siteContent',
    { id: item?.id ?? '' },
    [
      field('Tiêu đề', 'title', item?.title),
      select('Loại nội dung', 'kind', [...Object.entries(kindLabels), ...kept], kind),
      textArea('Nội dung', 'body', item?.body || fields(item).content),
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
  const { write, context, value } = saving;
  requireFilled(saving, ['title', 'body'], 'Nhập tiêu đề và nội dung.');
  const chosen = value('publish');
  await write('saveSiteContent', {
    ...(context.id ? { id: text(context.id) } : {}),
    title: value('title'),
    kind: value('kind'),
    body: value('body'),
    status: chosen === 'published' || chosen === 'archived' ? chosen : 'draft',
  });
  return { message: 'Đã lưu nội dung demo.', route: { screen: 'content', params: {} } };
}
