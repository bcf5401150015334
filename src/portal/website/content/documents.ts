/*
 * Holds the words and colours for the course-material sets, for the page that presents them
 * together and for the page of each one. `DOC_SETS` is the source of the names: `setPage` puts
 * them into the detail labels, so a set is renamed in one place. The tones are renamed on the way
 * in, a tone's `accent` becoming a set's `ink`, while the cover colour is written out separately.
 * `satisfies` checks each set against `DocumentSet` yet keeps the four keys known to the compiler.
 */
import type { DocumentSet } from '../../../rules/website/content/set';
import { kids, mint, navy, teal } from './tones';

/** `accent` is the colour of a set's cover, `ink` that of words on its soft ground. */
export const DOC_SETS = {
  kinder: {
    name: 'Kindergarten',
    tag: '4 – 6 tuổi',
    accent: 'var(--ql-kids)',
    soft: kids.soft,
    ink: kids.accent,
    desc: 'Sách tranh, thẻ hình, bài hát và trang tô chữ. Con chỉ vào tranh là có chuyện để nói.',
    count: '3 cấp độ · 216 buổi',
  },
  adventure: {
    name: 'Adventure',
    tag: '6 – 9 tuổi',
    accent: 'var(--ql-mint-line)',
    soft: mint.soft,
    ink: mint.accent,
    desc: 'Truyện ngắn theo chủ đề, phiếu kể chuyện và bài luyện âm cuối để nghe lại ở nhà.',
    count: '4 cấp độ · 192 buổi',
  },
  discovery: {
    name: 'Discovery',
    tag: '9 – 12 tuổi',
    accent: 'var(--ql-teal)',
    soft: teal.soft,
    ink: teal.accent,
    desc: 'Bài đọc khoa học và đời sống, khung viết đoạn văn, hướng dẫn từng bước cho dự án nhóm.',
    count: '6 cấp độ · 288 buổi',
  },
  ielts: {
    name: 'IELTS',
    tag: '12 tuổi trở lên',
    accent: 'var(--ql-navy)',
    soft: navy.soft,
    ink: navy.accent,
    desc: 'Bài luyện bốn kỹ năng theo mức điểm, bài viết mẫu có chú thích và sổ ghi lỗi cá nhân.',
    count: '6 cấp độ · 176 buổi',
  },
} satisfies Readonly<Record<string, DocumentSet>>;

/**
 * `notes` is one string of four lines, each made of a heading, a bar and a sentence, so a line
 * break inside an entry would read as a further note. `proofTitle` promises five printed pages and
 * `proofBody` names exactly five, so the two change together.
 */
export const DOCPAGE_BASE = {
  kicker: 'Thư viện học liệu',
  title: 'Mở cặp sách của con ra xem',
  lead: 'Mỗi chặng có một bộ học liệu riêng, nối từ vựng và kỹ năng của chặng trước. Chọn một bộ để biết trong đó có gì.',
  notes: [
    'Sách giấy cho trẻ nhỏ | Các bé mẫu giáo và tiểu học viết, tô, dán trên giấy thật.',
    'File nghe ở nhà | Con nghe lại bài hát và hội thoại đã học trên cổng học viên.',
    'Bài về nhà vừa đủ | Phần lớn phiếu bài tập làm xong trong mười lăm phút.',
    'Bản quyền | Học liệu dành cho học viên đang học, xin đừng đăng lại hoặc sao chép để bán.',
  ].join('\n'),
  proofShow: 'show',
  proofTitle: 'Lật thử năm trang in',
  proofBody: 'Bìa sách, đề cương, báo cáo tháng, phiếu bài tập và chứng nhận của một cấp độ mẫu.',
  proofLabel: 'Mở bản in thử',
  proofLink: '',
  file: '',
};

/**
 * Only `label` depends on the argument: 'Adventure' gives 'Chi tiết bộ Adventure'. The rest is the
 * same for each set, and `chips` packs three labels into one string parted by line breaks.
 */
const setPage = (name: string) => ({
  label: `Chi tiết bộ ${name}`,
  chips: 'Sách in\nFile nghe\nPhiếu về nhà',
  portalTitle: 'Con đang học ở Quilo?',
  portalBody: 'Đăng nhập cổng học viên để mở tài liệu của từng buổi, nghe lại bài và nộp bài tập.',
  ctaTitle: 'Xem sách rồi, mời con vào lớp',
  ctaBody: 'Một buổi học thử cho ba mẹ thấy thầy cô dùng những trang sách này thế nào.',
});

/**
 * The keys repeat those of `DOC_SETS` by hand, so a new set needs its own line here too. The names
 * are read while the module loads, which is why this stands below both `DOC_SETS` and `setPage`.
 */
export const DOCSETPAGE_BASE = {
  kinder: setPage(DOC_SETS.kinder.name),
  adventure: setPage(DOC_SETS.adventure.name),
  discovery: setPage(DOC_SETS.discovery.name),
  ielts: setPage(DOC_SETS.ielts.name),
};
