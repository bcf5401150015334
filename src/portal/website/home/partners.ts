import type { Pages, Portal } from '../../portal';

export const pages: Pages = ['home'];

/** This installation's, as its contacts are. They show once the centre has confirmed that it may name them. */
const partners = [
  'Hội đồng Khảo thí Ô Ly',
  'Viện Kiểm định Thước Kẻ',
  'Nhà sách Bút Chì',
  'Thư viện Thiếu nhi Vở Mới',
  'Trường Tiểu học Bảng Xanh',
  'Trường THCS Cặp Sách',
];

export function bindings(page: Portal) {
  const { partnerOk, partnersCaption } = page.siteInfo();
  return { partnersCaption, partners: partnerOk ? partners : [] };
}
