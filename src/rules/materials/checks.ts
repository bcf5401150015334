/*
 * Judges a chosen file, a link, a form and a stored record, and answers with the refusal to show,
 * or null when nothing stands against them. Each check stops at its first fault, so the order of
 * the lines decides which refusal is seen. The form check is the looser one: it lets a slide be
 * saved without a class, while the publish check demands one before learners can see it. The file
 * limit depends on EDITION and is settled when the module loads.
 */
import { isStaffKind } from '../../common/centre/material-kinds';
import type { Loose } from '../../common/record';
import { text, trimmed } from '../../common/text';
import { type ChosenFile, UPLOAD_MAX, UPLOAD_MAX_BYTES, uploadRefusal } from '../../common/upload';
import type { Material, Program } from '../../records';
import { KINDS, kindOf } from './kinds';
import type { MaterialForm } from './record';

/** The phone keeps its files on the device or sends them in parts, so it takes larger ones than the portal. */
const limit =
  EDITION === 'phone'
    ? { bytes: 100 * 1024 * 1024, refusal: 'Tệp vượt 100 MB. Chia tệp thành các phần nhỏ hơn.' }
    : { bytes: UPLOAD_MAX_BYTES, refusal: `Tệp vượt ${UPLOAD_MAX}. Nén lại hoặc gắn đường dẫn https.` };

export const MAX_BYTES: number = limit.bytes;

export function checkFile(file: ChosenFile | null | undefined): string | null {
  return uploadRefusal(file, limit.bytes, limit.refusal);
}

export function checkUrl(url: unknown): string | null {
  const link = trimmed(url);
  if (!link) return 'Chưa nhập URL.';
  return /^https:\/\//i.test(link) ? null : 'URL ngoài phải bắt đầu bằng https://';
}

/** Why the form can't be saved, or null. */
export function checkMeta(
  payload: MaterialForm | null | undefined,
  programs: readonly Loose<Program>[] | null | undefined,
): string | null {
  if (!payload || !kindOf(payload.kind)) return `Chọn một trong ${KINDS.length} nhóm học liệu.`;
  if (!trimmed(payload.title)) return 'Nhập tên học liệu.';
  if (trimmed(payload.sourceNote).length > 400) return 'Ghi chú nguồn tối đa 400 ký tự.';
  // Unlike the other texts, the description is measured untrimmed: a blank followed by 1000
  // letters counts 1001 and is refused.
  if (text(payload.description).length > 1000) return 'Mô tả tối đa 1000 ký tự.';
  if (trimmed(payload.sourceId).length > 80) return 'Mã nguồn tối đa 80 ký tự.';
  const programId = trimmed(payload.programId);
  // Without a programme list nothing can match, so the form is refused rather than let through.
  if (!programs?.some(({ id }) => id === programId)) return 'Khóa phải nằm trong danh mục 19 khóa.';
  // The link counts only for the source type url; a url left over in an upload form doesn't block
  // saving.
  const linkRefusal = payload.sourceType === 'url' ? checkUrl(payload.url) : null;
  if (linkRefusal) return linkRefusal;
  const studentUid = trimmed(payload.studentUid);
  if (payload.kind !== 'progressReport')
    return studentUid ? 'Chỉ progress report cá nhân mới gắn học viên.' : null;
  // A template passes here even with a learner filled in. Any other report needs both learner and
  // class.
  if (payload.isTemplate === true || (studentUid && trimmed(payload.classId))) return null;
  return 'Báo cáo cá nhân cần chọn lớp và học viên. Mẫu thì đánh dấu đây là mẫu.';
}

/** Why the stored record can't be published, or null. */
export function checkPublish(record: Loose<Material> | null | undefined): string | null {
  if (!record) return 'Không có mục lục.';
  const { kind, visibility, classId, sourceType } = record;
  if (isStaffKind(kind)) {
    // Visibility is judged before the class, so a lesson plan that lacks both gets this refusal
    // first.
    if (visibility !== 'teacher') return 'Giáo án và đáp án chỉ dành giáo viên hoặc quản trị.';
    if (!classId) return 'Giáo án và đáp án cần gắn lớp trước khi phát hành.';
  }
  if (visibility === 'enrolled' && !classId) return 'Phát hành cho học viên cần gắn lớp.';
  if (kind === 'progressReport') {
    // Only a strict true makes a template; any other value is held to the rules of a personal
    // report.
    if (record.isTemplate === true) {
      if (visibility !== 'teacher' || !classId)
        return 'Mẫu báo cáo cần visibility teacher và gắn lớp trước khi phát hành.';
    } else if (visibility !== 'personal' || !classId || !record.studentUid) {
      return 'Báo cáo cá nhân cần visibility personal, lớp và studentUid trước khi phát hành.';
    }
  }
  if (sourceType === 'upload' && !record.storagePath) return 'Chưa có tệp trên kho. Tải lại rồi phát hành.';
  if (sourceType === 'url' && !record.url) return 'Thiếu URL liên kết.';
  return null;
}
