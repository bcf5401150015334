import { entryOf, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import { COURSES } from '../content/courses';

interface Named {
  readonly key: string;
  readonly label: string;
}

type Title = string | ((data: Unread, row: Named) => string);

const labelled: Title = (_, { label, key }) => label || key;
const ownTitle: Title = ({ title }, { label }) => label || text(title);
const named: Title = ({ name }) => text(name) || '(chưa đặt tên)';
const titled: Title = ({ title }) => text(title) || '(chưa có tiêu đề)';

const titles: Readonly<Record<string, Title>> = {
  home: 'Trang chủ — phần đầu',
  homeblocks: 'Các khối trang chủ',
  progcard: labelled,
  pageimg: labelled,
  news: titled,
  course: (_, { label, key }) => label || entryOf(COURSES, key)?.name || 'Khóa học',
  plan: named,
  promo: ({ value, title }) => dotted(value, title),
  job: titled,
  faq: ({ q }) => text(q) || '(chưa có câu hỏi)',
  campus: named,
  teacher: ({ name, role }) => (name ? dotted(name, role) : text(role) || '(chưa có vai trò)'),
  about: 'Trang Giới thiệu (Về Quilo)',
  eco: 'Trang Hệ sinh thái',
  docpage: 'Trang Tài liệu (phần chữ + khối Bản in thử)',
  docset: named,
  docsetpage: labelled,
  pricing: 'Trang Học phí (phần chữ)',
  contactpage: 'Trang Liên hệ (phần chữ)',
  coursecommon: 'Trang khóa học — phần chung (mọi khóa)',
  hire: 'Trang Tuyển dụng — quyền lợi & quy trình',
  quiz: ownTitle,
  quizres: labelled,
  quizlevel: labelled,
  thanks: ownTitle,
  policy: titled,
};

/** How lists and messages call an item. */
export function siteRowTitle(type: string, data: Unread, row: Named): string {
  const title = entryOf(titles, type) ?? labelled;
  return typeof title === 'string' ? title : title(data, row);
}
