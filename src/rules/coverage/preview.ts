/** How an opened file shows in the page. */
import { plainBytes, typeOfName } from '../../common/file-types';
import { text } from '../../common/text';

type PreviewKind = 'image' | 'pdf' | 'audio' | 'video' | 'text' | 'office' | 'url' | 'other';

export const PREVIEW_NOTE: Readonly<Record<PreviewKind, string>> = {
  image: 'Ảnh xem trực tiếp.',
  pdf: 'PDF xem trực tiếp trong khung bên dưới.',
  audio: 'Bấm phát để nghe.',
  video: 'Bấm phát để xem.',
  text: 'Văn bản xem trực tiếp.',
  office:
    'Tệp Office (Word / PowerPoint / Excel) không xem trực tiếp trên trình duyệt — tải về rồi mở bằng ứng dụng Office.',
  url: 'Tài liệu là đường dẫn ngoài — mở ở tab mới. Trung tâm không thu hồi được nội dung trên trang ngoài.',
  other: 'Định dạng này trình duyệt không hiển thị — tải về để mở.',
};

/** The type that the file came with; the name decides when that says nothing. */
export function mimeOf(contentType: unknown, fileName?: unknown): string {
  const type = (text(contentType).toLowerCase().split(';')[0] ?? '').trim();
  return type && type !== plainBytes ? type : typeOfName(fileName) || type;
}

/** Only what every browser shows by itself; an SVG, for one, may hold scripts and is not an image here. */
const shown: readonly (readonly [PreviewKind, RegExp])[] = [
  ['image', /^image\/(png|jpeg|jpg|webp|gif)$/],
  ['pdf', /^application\/pdf$/],
  ['audio', /^audio\/(mpeg|mp3|ogg|wav|x-wav|webm|aac|mp4)$/],
  ['video', /^video\/(mp4|webm|ogg)$/],
  ['text', /^text\/(plain|csv)$/],
  ['office', /officedocument|msword|ms-powerpoint|ms-excel/],
];

export function previewKind(contentType: unknown, fileName?: unknown, sourceType?: unknown): PreviewKind {
  if (sourceType === 'url') return 'url';
  const type = mimeOf(contentType, fileName);
  return shown.find(([, pattern]) => pattern.test(type))?.[0] ?? 'other';
}
