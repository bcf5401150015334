/*
 * Works out, for one material record, who would see it once published and what still stands in the
 * way. The staff-only decision comes first, because both the reader lines and the rights question
 * depend on it; the blockers are found independently of it. The code only reads the record and
 * builds Vietnamese sentences for display, so acting on a blocker is left to the caller.
 */
import { isStaffKind } from '../../common/centre/material-kinds';
import { text } from '../../common/text';
import { hasFile, type MaterialRecord } from './records';

interface PublishScope {
  readonly staffOnly: boolean;
  /** Who will see the material, and where. */
  readonly lines: readonly string[];
  readonly blockers: readonly string[];
  /** The file came from the old library: somebody must vouch for the right to use it. */
  readonly needsRights: boolean;
}

/** Learners and parents of the record's class; null while they are not counted. */
interface Audience {
  readonly hv?: number | null;
  readonly ph?: number | null;
}

export function publishScope(
  record: MaterialRecord | null | undefined,
  audience?: Audience | null,
): PublishScope {
  const staffOnly = isStaffKind(record?.kind) || record?.isTemplate === true;
  const where = text(record?.sessionNo);
  // The rights question needs a source id that starts with one of the two prefixes plus at least
  // six more id characters, so "url_abc" doesn't raise it.
  return {
    staffOnly,
    lines: [...readers(record, staffOnly, audience), ...(where ? [`Hiện ở buổi ${where} của lớp.`] : [])],
    blockers: blockersOf(record),
    needsRights: !staffOnly && /^(google_|url_)[A-Za-z0-9_-]{6}/.test(text(record?.sourceId)),
  };
}

/**
 * The two checks are independent: a null record gets both blockers.
 */
function blockersOf(record: MaterialRecord | null | undefined): string[] {
  const blockers: string[] = [];
  if (!record?.classId)
    blockers.push('Chưa gắn lớp — tài liệu cấp khóa chỉ tới học viên khi gắn một lớp cụ thể.');
  if (!hasFile(record))
    blockers.push(
      record?.sourceType === 'url' ? 'Thiếu URL.' : 'Chưa có tệp trên kho — tải tệp lên trước khi phát hành.',
    );
  return blockers;
}

function readers(
  record: MaterialRecord | null | undefined,
  staffOnly: boolean,
  audience: Audience | null | undefined,
): string[] {
  const classId = text(record?.classId) || '(chưa gắn)';
  // This must precede the visibility test, or a personal record of a staff kind would promise a
  // learner access.
  if (staffOnly) return [`Chỉ giáo viên lớp ${classId} và quản trị. Học viên, phụ huynh không thấy.`];
  if (record?.visibility === 'personal') return ['Đúng một học viên và phụ huynh của học viên đó.'];
  return [
    `Học viên lớp ${classId}${counted(audience?.hv, 'học viên')}.`,
    `Phụ huynh đang theo dõi học viên của lớp${counted(audience?.ph, 'phụ huynh')}.`,
    'Giáo viên lớp và quản trị.',
  ];
}

function counted(count: number | null | undefined, people: string): string {
  // Zero is a real count and is shown; just a missing count leaves the sentence bare.
  return count === null || count === undefined ? '' : ` — ${count} ${people}`;
}
