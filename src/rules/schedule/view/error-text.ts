import { failureWords, isUnsure } from '../../../common/outcome';

/** After a lost connection the write may have happened. Its operation id makes it safe to send again. */
export function errorText(error: unknown): string {
  if (isUnsure(error))
    return 'Mất kết nối nên chưa rõ buổi học đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại — hệ thống không tạo buổi trùng.';
  return failureWords(error) || 'Chưa lưu được buổi học.';
}
