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
/**
 * So Chromium, Firefox and Safari word a request or a script that did not come through. Its class tells nothing: a fault
 * in the program is a `TypeError` too.
 */
const brokenRequest = new RegExp(
  'failed to fetch|networkerror|network error|input stream|load failed|connection was lost|appears to be offline|' +
    'could not connect|timed out|aborted|dynamically imported module|importing a module script',
  'i',
);

function parts(error: unknown) {
  const { message, code } = fields(error);
  return {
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
  const { words, code } = parts(error);
  if (code === 'unconfirmed') return true;
  return !isVietnamese(words) && (lostAnswers.includes(code) || brokenRequest.test(words));
}

/** The failure's own words where they are the centre's, else ours by its code; '' for one that says nothing to a person. */
export function failureWords(error: unknown): string {
  const { words, code } = parts(error);
  if (isVietnamese(words)) return words;
  return entryOf(wordsByCode, code) ?? (brokenRequest.test(words) ? offline : '');
}

/** What stands in the place of a write's lost answer. It is safe to press again: the write keeps its identity. */
export function unconfirmed(
  cause: unknown,
  message = 'Mất kết nối nên chưa rõ đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại.',
): Error {
  if (cause instanceof Error && parts(cause).code === 'unconfirmed') return cause;
  return Object.assign(new Error(message, { cause }), { code: 'unconfirmed' });
}
