import { isUnsure } from '../../../common/outcome';
import { fields } from '../../../common/record';
import { text, trimmed } from '../../../common/text';

const lostConnection =
  /failed to fetch|networkerror|network request failed|unavailable|deadline-exceeded|aborted|^internal$|^internal \[/i;

/** After a lost connection the write may have happened. Its operation id makes it safe to send again. */
export function errorText(error: unknown): string {
  const { message, code } = fields(error);
  const raw = trimmed(text(message) || code);
  if (
    isUnsure(error) ||
    lostConnection.test(raw) ||
    /internal|unavailable|deadline-exceeded/i.test(text(code))
  )
    return 'Mất kết nối nên chưa rõ buổi học đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại — hệ thống không tạo buổi trùng.';
  return raw.replace(/\s*\[\d+\]$/, '') || 'Chưa lưu được buổi học.';
}
