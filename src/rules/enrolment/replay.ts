import { personFields } from '../../common/centre/person-fields';
import { parseCapacity } from '../../common/centre/seats';
import { fields, isRecord, mapped, type Unread } from '../../common/record';
import { text, trimmed } from '../../common/text';
import { withdrawalStatus } from './decisions';
import { identityOf } from './learner';

/**
 * What a write does, as text: a retry with an equal one gets the first answer again. Stored on the server, so
 * the bodies' key order must stay.
 */
export function opFingerprint(action: unknown, payload: unknown): string {
  return `${text(action)}:${JSON.stringify(fingerprintBody(text(action), fields(payload)))}`;
}

function fingerprintBody(action: string, payload: Unread): Unread {
  const { studentUid, personId } = identityOf(payload);
  const classId = trimmed(payload.classId);
  switch (action) {
    case 'enrollStudent':
      return { classId, studentUid, personId };
    case 'unenrollStudent':
      return { classId, studentUid, personId, status: withdrawalStatus(payload.status) };
    case 'transferStudent':
      return {
        fromClassId: trimmed(payload.fromClassId),
        toClassId: trimmed(payload.toClassId),
        studentUid,
        personId,
      };
    case 'peopleUpsert':
      return {
        peopleId: fieldMark(payload.peopleId),
        kind: fieldMark(payload.kind),
        ...mapped(personFields, (_, field) => fieldMark(payload[field])),
        archived: fieldMark(payload.archived),
      };
    case 'sessionSetContent':
      return {
        sessionId: trimmed(payload.sessionId),
        contentSessionNo: trimmed(payload.contentSessionNo),
      };
    case 'adminAssignRole':
      return {
        email: trimmed(payload.email).toLowerCase(),
        role: trimmed(payload.role),
        name: trimmed(payload.name),
      };
    case 'setClassCapacity': {
      const capacity = parseCapacity(payload.capacity);
      return { classId, capacity: capacity.ok ? String(capacity.value) : trimmed(payload.capacity) };
    }
    default:
      // This fingerprint says nothing of the payload, so a write with it is never taken for a retry.
      return { raw: trimmed(action) };
  }
}

/** In an update, a field that isn't sent, one sent as null and one sent empty mean three things. */
function fieldMark(value: unknown): Unread | null {
  if (value === undefined) return null;
  return value === null ? { n: true } : { t: typeof value, v: trimmed(value) };
}

/** The payload inside a fingerprint; `opaque` when it can't be read back from there. */
export function parseFingerprintBody(
  fingerprint: unknown,
): { readonly opaque: true } | { readonly opaque: false; readonly body: Unread } {
  const [, json] = /^[^:]*:(.*)$/s.exec(text(fingerprint)) ?? [];
  const body = parse(json ?? '');
  return isRecord(body) && !Object.hasOwn(body, 'raw') ? { opaque: false, body } : { opaque: true };
}

function parse(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch {
    return null;
  }
}

type StoredOpMatch =
  | { readonly miss: true }
  | { readonly conflict: true; readonly reason: string }
  | { readonly replay: true; readonly result: unknown };

/** What to do with a write whose operation id may have come before. */
export function matchStoredOp(
  stored: unknown,
  byUid: unknown,
  action: unknown,
  fingerprint: unknown,
): StoredOpMatch {
  if (!isRecord(stored)) return { miss: true };
  if (parseFingerprintBody(stored.fingerprint).opaque)
    return {
      conflict: true,
      reason:
        'operationId đã dùng cho thao tác cũ không đủ dấu vết để thử lại an toàn. Không ghi đè, không báo thành công.',
    };
  const same =
    text(stored.byUid) === text(byUid) &&
    text(stored.action) === text(action) &&
    text(stored.fingerprint) === text(fingerprint);
  if (!same)
    return {
      conflict: true,
      reason: 'operationId đã dùng cho thao tác hoặc người khác. Không ghi đè, không báo thành công.',
    };
  return { replay: true, result: stored.result ?? {} };
}
