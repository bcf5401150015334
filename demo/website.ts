import type { SiteContent } from '../src/records';
import { checkData, clean, docId } from '../src/rules/website/content';
import type { Calendar } from './calendar';

interface Item extends Pick<SiteContent, 'type' | 'key' | 'status' | 'data'> {
  /** Days before today. */
  readonly written: number;
}

function items(calendar: Calendar): readonly Item[] {
  const shownDate = (day: number): string => calendar.day(day).split('-').reverse().join('.');
  return [
    {
      type: 'news',
      key: 'xngayhoikechuyen',
      status: 'published',
      written: 9,
      data: {
        title: 'Ngày hội kể chuyện: mỗi bạn một câu chuyện hai phút',
        catKey: 'event',
        date: shownDate(-9),
        lead: 'Học viên từ 6 tuổi kể câu chuyện của mình bằng tiếng Anh, có thể dùng rối tay, tranh vẽ hoặc nhạc cụ.',
        body: 'Chương trình diễn ra tại cơ sở Cầu Giấy, mỗi phần kể dài khoảng hai phút. Các bạn đăng ký với giáo viên của lớp.\n\nKhông có giải nhất. Mỗi người kể nhận một lá thư phản hồi viết tay từ một bạn lớn hơn.\n\nPhụ huynh ngồi nghe ở hàng ghế sau, xin tắt chuông và không nhắc lời.',
        facts: 'Từ 6 tuổi\nHai phút cho mỗi câu chuyện\nĐăng ký với giáo viên lớp',
      },
    },
    {
      type: 'news',
      key: 'xlichnghile',
      status: 'draft',
      written: 2,
      data: {
        title: 'Lịch nghỉ lễ và các buổi học bù',
        catKey: 'notice',
        date: '',
        lead: 'Bản nháp: chờ chốt ngày quay lại học của khối mầm non.',
        body: 'Các lớp nghỉ theo lịch chung. Buổi rơi vào ngày nghỉ được xếp bù trong hai tuần sau đó.',
      },
    },
    {
      type: 'faq',
      key: 'xhocbu',
      status: 'published',
      written: 40,
      data: {
        q: 'Lớp nghỉ lễ thì con có được học bù không?',
        a: 'Có. Khi cả lớp nghỉ, trung tâm xếp buổi bù với đúng nội dung đã lỡ. Ngày giờ của buổi bù có trên lịch ở cổng học viên.',
      },
    },
    {
      type: 'job',
      key: 'xtrogiangmamnon',
      status: 'archived',
      written: 33,
      data: {
        title: 'Trợ giảng lớp mầm non',
        loc: 'Cơ sở Cầu Giấy',
        type: 'Bán thời gian · 4 buổi mỗi tuần',
        tags: 'Thích làm việc với trẻ 4 – 6 tuổi\nHát và vận động tự tin\nTiếng Anh giao tiếp tốt',
      },
    },
  ];
}

export function siteContent(calendar: Calendar): Record<SiteContent['id'], SiteContent> {
  return Object.fromEntries(
    items(calendar).map(({ type, key, status, data, written }) => {
      const refusal = checkData(type, data);
      if (refusal) throw new Error(`${type} ${key}: ${refusal}`);
      const id = docId(type, key);
      const at = calendar.at(-written, '10:30');
      const record = { id, type, key, status, data: clean(type, data), order: at, byUid: 'demo-admin' };
      return [id, { ...record, updatedAtMs: at }];
    }),
  );
}
