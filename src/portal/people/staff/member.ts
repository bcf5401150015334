/** One member of the staff in the panel. */
import type { StaffClassRow, StaffRow } from '../../../rules/people/directory/staff';
import type { Portal } from '../../portal';
import { classCard, classLine, dayOf, factsOf, learnersIn } from '../directory/record';
import { joined, toneOf } from '../directory/table';
import { cachedClasses, hasClassesRead, staffRoleLabel } from './list';

export function memberView(page: Portal, member: StaffRow) {
  const isRead = hasClassesRead(page, member.uid);
  const card = (row: StaffClassRow, ...lines: string[]) => classCard(page, row.code, row.programName, lines);
  return {
    name: member.name,
    state: member.activeLabel,
    tone: toneOf(member.activeState),
    load: isRead ? loadLine(page, member) : 'đang tải lớp…',
    facts: factsOf({
      'Vai trò': staffRoleLabel(member.role),
      Email: member.email,
      'Điện thoại': member.phone,
      'Mã hệ thống': member.uid,
      'Cập nhật hồ sơ': dayOf(member.updatedAt),
    }),
    hasNoClass: isRead && member.classCount === 0,
    classes: member.classes.map((row) => card(row, classLine(page, row), taughtLine(row))),
    upcoming: member.upcoming.map((row) => card(row, startLine(row))),
    ended: member.ended.map((row) => card(row)),
    mismatch: isRead ? mismatchLine(page, member) : '',
  };
}

function loadLine(page: Portal, { classCount, classes, upcomingCount }: StaffRow): string {
  return joined(
    classCount
      ? `${classCount} lớp đang phụ trách · ${learnersIn(page, classes)} lượt học viên đang theo học`
      : 'Chưa phụ trách lớp nào',
    upcomingCount > 0 && `${upcomingCount} lớp sắp nhận`,
  );
}

function taughtLine({ done, logged }: StaffClassRow): string {
  if (done === null) return 'Chưa có số buổi trong hồ sơ lớp';
  return joined(`Đã dạy ${done} buổi`, logged !== null && logged !== done && `mới ghi nhật ký ${logged}`);
}

function startLine({ fromMs }: StaffClassRow): string {
  const day = globalThis.OEStaffChangeView?.vnDate(fromMs) || '?';
  return `Nhận từ ${day} (giờ Việt Nam) — chưa có quyền với lớp trước ngày đó`;
}

function mismatchLine(page: Portal, { uid }: StaffRow): string {
  const account = page.nguoiDung(uid);
  const found = account && globalThis.OEPeople?.staffClassMismatch(account, cachedClasses(page));
  if (!found?.differs) return '';
  return `Hồ sơ người dùng còn ghi ${found.onlyListed.join(', ') || '—'}; danh sách lớp không có tên người này.`;
}
