/*
 * Turns the codes of material kinds, availability and waiting entries into the Vietnamese words
 * shown for them. The exported functions take an unknown value and answer a code they do not find
 * with a general text. Two of them share `labelIn`; the third looks in the common table of
 * material kinds.
 */
import { materialKinds } from '../../common/centre/material-kinds';
import { entryOf } from '../../common/record';
import { text } from '../../common/text';
import { UPLOAD_MAX } from '../../common/upload';

/**
 * Codes of availability and of action stand here side by side. Some, such as `index_only`, are
 * also in the table below with another wording, so the choice of function matters.
 */
const availabilityLabels = {
  local_file: 'Có tệp trong kho',
  external_link: 'Có liên kết',
  login_required: 'Cần đăng nhập',
  needs_access_check: 'Cần kiểm tra quyền truy cập',
  unverified: 'Chưa xác minh',
  missing: 'Thiếu tệp',
  local_unimported: 'Có tệp kho, chưa đưa vào lớp',
  open_url: 'Mở liên kết',
  login_url: 'Cần đăng nhập',
  open_lms: 'Mở tệp trên kho',
  index_only: 'Có danh mục, chưa mở được tệp',
  staff_queue: 'Đang bổ sung',
  collection: 'Bộ tài liệu tham khảo',
  webapp_link: 'Liên kết bài trên web',
  webapp_login: 'Bài trên web, cần đăng nhập',
};

const waitLabels = {
  wait_kind: 'Chưa rõ loại tài liệu',
  wait_missing: 'Chưa có tệp',
  wait_oversize: `Tệp quá ${UPLOAD_MAX}`,
  wait_webapp: 'Bài trên web, không phải tệp buổi',
  wait_not_file: 'Không phải tệp buổi học',
  wait_brand: 'Không thuộc học liệu buổi',
  wait_other: 'Cần bổ sung học liệu',
  folder_ref: 'Bộ tài liệu tham khảo',
  webapp_link: 'Liên kết bài trên web',
  webapp_login: 'Bài trên web, cần đăng nhập',
  mapped_file: 'Đã gắn tệp kho',
  mapped_pilot: 'Đã nhập thử',
  local_unimported: 'Có tệp kho, chưa đưa vào lớp',
  index_only: 'Có danh mục, chưa có tệp',
  course_level: 'Tài liệu chung của khóa',
};

export function kindLabel(kind: unknown): string {
  return entryOf(materialKinds, kind)?.label ?? 'Chưa rõ loại tài liệu';
}

export function availabilityLabel(code: unknown): string {
  return labelIn(availabilityLabels, code, 'Chưa rõ');
}

export function waitLabel(code: unknown): string {
  return labelIn(waitLabels, code, 'Cần bổ sung học liệu');
}

/**
 * The Map holds only the entries listed, so a code such as `constructor` gets the fallback and not
 * a member inherited from Object.
 */
function labelIn(labels: Readonly<Record<string, string>>, code: unknown, otherwise: string): string {
  return new Map(Object.entries(labels)).get(text(code)) ?? otherwise;
}
