import { fields, isRecord, list } from '../../common/record';
import { collapsed } from '../../common/text';

/**
 * The clashes that learners would get from one date of a new class, and the rooms to check by hand, as plain
 * lines. Takes the server's preview as it comes; the lines are for showing as text.
 */
export function wizardWarningLines(preview: unknown): string[] {
  const { rows, roomReview } = fields(preview);
  const clashes = list(rows)
    .filter(isRecord)
    .flatMap((row) => {
      const name = wizardText(row.name) || wizardText(row.personKey) || 'Học viên';
      return list(row.conflicts).map((conflict) => `${name}: ${wizardConflictDescription(conflict)}`);
    });
  const rooms = list(roomReview)
    .map(wizardText)
    .filter(Boolean)
    .map((detail) => `Cần đối chiếu phòng — ${detail}`);
  return [...clashes, ...rooms];
}

function wizardConflictDescription(conflict: unknown): string {
  const { date, slot, classId, otherClassId, otherSlot } = fields(conflict);
  const target = words(
    vietnameseDate(wizardText(date)),
    wizardText(slot),
    wizardText(classId) && `(lớp ${wizardText(classId)})`,
  );
  const other = wizardText(otherClassId)
    ? words('trùng lớp', wizardText(otherClassId), wizardText(otherSlot))
    : wizardText(otherSlot) && `trùng giờ ${wizardText(otherSlot)}`;
  if (target && other) return `${target} ${other}`;
  if (target) return `${target} (trùng lịch; thiếu thông tin buổi còn lại)`;
  if (other) return `${other} (thiếu thông tin ngày / buổi đã chọn)`;
  return 'xung đột lịch (thiếu thông tin ngày, giờ hoặc lớp)';
}

function wizardText(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? collapsed(value) : '';
}

function words(...parts: readonly string[]): string {
  return parts.filter(Boolean).join(' ');
}

function vietnameseDate(date: string): string {
  return date.replace(/^(\d{4})-(\d{2})-(\d{2})$/, '$3/$2/$1');
}
