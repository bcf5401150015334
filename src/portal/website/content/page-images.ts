/*
 * Builds the list of picture places on the website, each with a key, a label, a description and,
 * where there is one, an image. `position` shapes each entry; an empty `image` also leaves
 * `credit` empty, because `&&` then returns the empty string itself. Places for courses and
 * document sets are derived from `COURSES` and `DOC_SETS`, so a new entry there gains a place by
 * itself.
 */
import { COURSES } from './courses';
import { DOC_SETS } from './documents';

/** A place for a picture. Without one, the page shows an empty frame; `alt` describes the picture that is wanted. */
const position = (key: string, label: string, alt: string, image = '') => ({
  key,
  label,
  image,
  alt,
  credit: image && 'Tranh: Quilo',
  creditHref: '',
});

/**
 * Descriptions looked up by the keys of `COURSES`. The type accepts any string as a key, so a
 * misspelt one still compiles and its course falls back to an empty `alt`.
 */
const coursePictures: Readonly<Record<string, string>> = {
  kinder: 'Các bé mẫu giáo hát theo cô, tay làm động tác',
  adventure: 'Học viên tiểu học đóng vai nhân vật trong truyện',
  discovery: 'Nhóm học viên ghi lại kết quả một thí nghiệm',
  ielts: 'Học viên luyện nói theo cặp, trước mặt là thẻ câu hỏi',
  ai: 'Học viên so câu trả lời của máy với sách',
  stem: 'Mô hình cầu giấy do học viên lắp',
  corp: 'Nhóm nhân viên tập trình bày trong phòng họp',
  study: 'Học viên và gia đình xem lịch nộp hồ sơ du học',
};

/**
 * The same lookup for the keys of `DOC_SETS`; add a line here along with a new set, or its picture
 * has no description.
 */
const setPictures: Readonly<Record<string, string>> = {
  kinder: 'Sách tranh và thẻ hình bày trên thảm',
  adventure: 'Truyện ngắn và phiếu kể chuyện đã viết',
  discovery: 'Vở dự án có hình vẽ và ghi chú của học viên',
  ielts: 'Bài viết đã chấm, lỗi được khoanh và chú thích',
};

/**
 * Fixed places come first, then courses, then sets, each group in the order of its source object.
 * The prefixes keep keys apart where both sources use the same one: 'kinder' from `DOC_SETS`
 * becomes 'docset-kinder', beside 'course-kinder'.
 */
export const PAGEIMGS_BASE = [
  position(
    'band',
    'Trang chủ — dải ảnh lớn giữa trang',
    'Học viên và thầy cô Quilo đứng cạnh nhau, đủ mọi lứa tuổi',
    './assets/images/band.svg',
  ),
  position(
    'campus',
    'Trang chủ — ảnh cơ sở',
    'Tranh vẽ dãy phố có trung tâm Quilo ở giữa',
    './assets/images/campus.svg',
  ),
  position('eco-hero', 'Hệ sinh thái — ảnh đầu trang', 'Con kể cho ba mẹ nghe chuyện vừa học ở lớp'),
  position('eco-rvk', 'Hệ sinh thái — ảnh trụ cột RVK', 'Ba mẹ cùng con đọc báo cáo tiến độ'),
  position('eco-stem', 'Hệ sinh thái — ảnh trụ cột STEM', 'Học viên thả thử chiếc thuyền giấy tự gấp'),
  position('eco-ai', 'Hệ sinh thái — ảnh trụ cột AI Coach', 'Màn hình luyện nói của Quilo AI Coach'),
  position('eco-school', 'Hệ sinh thái — ảnh trụ cột Quilo in School', 'Giờ tiếng Anh ở một trường hợp tác'),
  position('campus-map', 'Trang Cơ sở — ảnh / bản đồ hệ thống', 'Bản đồ các cơ sở Quilo'),
  position('price-hero', 'Trang Học phí — ảnh đầu trang', 'Học vụ giải thích bảng phí cho phụ huynh'),
  position('jobs-hero', 'Trang Tuyển dụng — ảnh đầu trang', 'Giáo viên soạn bài cùng nhau'),
  position('contact-map', 'Trang Liên hệ — ảnh bản đồ vị trí', 'Bản đồ đường đến cơ sở'),
  ...Object.entries(COURSES).map(([key, { name }]) =>
    position(`course-${key}`, `Trang khóa học — ${name}`, coursePictures[key] ?? ''),
  ),
  ...Object.entries(DOC_SETS).map(([key, { name }]) =>
    position(`docset-${key}`, `Chi tiết bộ tài liệu — ${name}`, setPictures[key] ?? ''),
  ),
];
