import { fields, list } from '../../common/record';
import { trimmed } from '../../common/text';

/**
 * Two writes with the same fingerprint are one operation, sent again. Stored ones are compared as text, so the
 * order of the keys may not change. Every payload of an unknown action has the same one.
 */
export function opFingerprint(action: string, data?: unknown): string {
  return `${action}:${JSON.stringify(bodyOf(action, data))}`;
}

function bodyOf(action: string, data: unknown): Readonly<Record<string, string>> {
  const given = fields(data);
  const texts = (...keys: string[]) => Object.fromEntries(keys.map((key) => [key, trimmed(given[key])]));
  switch (action) {
    case 'staffHandoverAndStop':
      return texts('uid', 'toUid');
    case 'staffRestore':
    case 'authLock':
    case 'authUnlock':
    case 'adminRevoke':
      return texts('uid');
    case 'classReassignStaff': {
      const mode = trimmed(given.mode) || 'replace';
      return { ...texts('classId'), mode, ...texts('toUid', 'fromUid', 'effectiveFrom') };
    }
    case 'classRecordReview': {
      const items = list(given.items)
        .map(fields)
        .map((item) => [trimmed(item.path), trimmed(item.v), trimmed(item.sessionId)]);
      return { ...texts('classId'), items: JSON.stringify(items) };
    }
    case 'subSessionRecord':
      return {
        ...texts('sessionId', 'sessionNo', 'taught', 'homework', 'generalNote'),
        attendance: JSON.stringify(given.attendance ?? {}),
      };
    default:
      return { raw: action };
  }
}
