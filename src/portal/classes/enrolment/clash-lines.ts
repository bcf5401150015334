/** A learner in two classes at one hour, in words. */
import type { ClashCheck, EnrollPreviewRow, SessionClashes } from '../../../provider/contract';
import { causeOf } from '../../kit/load';

type Clash = ClashCheck['conflicts'][number];

export function describeClash(clash: Clash): string {
  return globalThis.OEStudentClash?.describe(clash) ?? `${clash.date} ${clash.slot} / ${clash.otherClassId}`;
}

/** The key that confirms the row's warning; empty where there is nothing to confirm. */
export const warningKey = ({ ack, clashKey }: EnrollPreviewRow): string => ack || clashKey || '';

/** Why a check that was continued says nothing about the timetable. */
export const uncheckedReason = (row: EnrollPreviewRow | undefined): string =>
  `${row?.reason || row?.status || 'không đọc được'} — chưa phải “không trùng”.`;

export const uncheckedError = (error: unknown): string =>
  `Kiểm tiếp lỗi (chưa phải “không trùng”): ${causeOf(error)}`;

/** For one learner who joins a class. */
export function clashEnrollView(check: Partial<ClashCheck> & { readonly name?: string }) {
  const { conflicts = [], total = 0, name, range, scanned, complete, checkedTo = '' } = check;
  const lines = conflicts.map((clash) => `${name || 'Học viên'}: ${describeClash(clash)}`);
  if (total > conflicts.length) lines.push(`… và ${total - conflicts.length} buổi khác.`);
  const scope = [
    `Phạm vi kiểm: ${range?.allFuture ? 'toàn bộ buổi tương lai đã có của lớp đích, ' : ''}từ ${range?.from ?? ''}`,
    range?.to && ` đến ${range.to}`,
    scanned && ` — đã đọc ${scanned} buổi`,
    '.',
    complete === false &&
      ` CHƯA kiểm đủ — mới tới ngày ${checkedTo} (giới hạn vận hành); phần sau chưa đọc, không phải “không trùng”.`,
  ];
  return { lines, scope: scope.filter(Boolean).join('') };
}

/** For all learners of a session that is planned. */
export function sessionClashes({ rows = [], roomReview = [] }: Partial<SessionClashes>) {
  return {
    lines: [
      ...rows.flatMap(({ name, personKey, conflicts }) =>
        conflicts.map((clash) => `${name || personKey}: ${describeClash(clash)}`),
      ),
      ...roomReview.map((room) => `Cần đối chiếu phòng — ${room}`),
    ],
    scope: 'Phạm vi kiểm: đúng ngày / giờ đang chọn, các lớp khác mà học viên đang học.',
  };
}
