/** What a failure says: whether the server has refused, and in which words a person reads it. */
import { entryOf, fields } from './record';
import { text } from './text';

const offline = 'Không kết nối được máy chủ. Kiểm tra mạng rồi thử lại.';
const forbidden = 'Tài khoản không có quyền với dữ liệu này.';

/** By the code of whichever client has failed, without the service's name before it. */
const wordsByCode: Readonly<Record<string, string>> = {
  unavailable: offline,
  'deadline-exceeded': offline,
  'network-request-failed': offline,
  'retry-limit-exceeded': offline,
  'permission-denied': forbidden,
  unauthorized: forbidden,
  unauthenticated: 'Phiên đăng nhập đã hết. Đăng nhập lại để tiếp tục.',
};

/** With these codes a client tells that no answer came. */
const lostAnswers = [
  ...['internal', 'unavailable', 'deadline-exceeded', 'cancelled', 'unknown'],
  ...['network-request-failed', 'retry-limit-exceeded', 'unconfirmed'],
];
/** So the platform calls a request that broke off, ran out of time or came back unreadable. */
const brokenRequests = ['TypeError', 'SyntaxError', 'AbortError', 'TimeoutError', 'NetworkError'];

function parts(error: unknown) {
  const { name, message, code } = fields(error);
  return {
    name: text(name),
    words: text(message)
      .replace(/^FirebaseError:\s*/, '')
      .replace(/\s*\[\d+\]\s*$/, ''),
    code: text(code).replace(/^[a-z]+\//, ''),
  };
}

/** Some letter of a Vietnamese sentence always carries a mark; the words of the platform and its libraries have none. */
const isVietnamese = (words: string): boolean => /[^\p{ASCII}]/u.test(words.replace(/[\p{P}\p{S}]/gu, ''));

/** Whether the answer of a write was lost, so that nobody knows if it is stored. A refusal comes in the server's words. */
export function isUnsure(error: unknown): boolean {
  const { name, words, code } = parts(error);
  if (code === 'unconfirmed') return true;
  return !isVietnamese(words) && (lostAnswers.includes(code) || brokenRequests.includes(name));
}

/** The failure's own words where they are the centre's, else ours by its code; '' for one that says nothing to a person. */
export function failureWords(error: unknown): string {
  const { name, words, code } = parts(error);
  if (isVietnamese(words)) return words;
  return entryOf(wordsByCode, code) ?? (brokenRequests.includes(name) ? offline : '');
}

/** What stands in the place of a write's lost answer. It is safe to press again: the write keeps its identity. */
export function unconfirmed(
  cause: unknown,
  message = 'Mất kết nối nên chưa rõ đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại.',
): Error {
  if (cause instanceof Error && parts(cause).code === 'unconfirmed') return cause;
  return Object.assign(new Error(message, { cause }), { code: 'unconfirmed' });
}
