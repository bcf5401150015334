import { fields } from '../../../common/record';
import { text } from '../../../common/text';

/** In the order in which the change log offers them as a filter. */
const auditTable = new Map([
  ['adminAssignRole', 'Cấp vai trò tài khoản'],
  ['adminRevoke', 'Hạ quyền quản trị'],
  ['adminGrant', 'Cấp quyền quản trị'],
  ['authLock', 'Khóa đăng nhập'],
  ['authUnlock', 'Mở khóa đăng nhập'],
  ['staffHandoverAndStop', 'Bàn giao & ngừng công tác'],
  ['staffRestore', 'Khôi phục hoạt động nhân sự'],
  ['classReassignStaff', 'Đổi / thêm giáo viên lớp'],
  ['classRecordReview', 'Đối chiếu bản ghi lớp'],
  ['setClassCapacity', 'Đặt sức chứa lớp'],
  ['enrollStudent', 'Ghi danh'],
  ['unenrollStudent', 'Rút / bảo lưu ghi danh'],
  ['transferStudent', 'Chuyển lớp'],
  ['familyLinkCreate', 'Liên kết phụ huynh (cũ)'],
  ['familyLinkPropose', 'Đề nghị liên kết phụ huynh'],
  ['familyLinkApprove', 'Duyệt liên kết phụ huynh'],
  ['familyLinkRevoke', 'Thu hồi liên kết phụ huynh'],
  ['familyLink', 'Liên kết phụ huynh (cũ)'],
  ['familyLinkStatus', 'Đổi trạng thái liên kết (cũ)'],
  ['peopleUpsert', 'Lưu hồ sơ học viên / phụ huynh'],
  ['sessionCreate', 'Tạo buổi học'],
  ['sessionMove', 'Sửa / dời buổi'],
  ['sessionCancel', 'Hủy buổi'],
  ['sessionMakeup', 'Tạo buổi bù'],
  ['subSessionRecord', 'Ghi nhận buổi dạy thay'],
  ['sessionPlanSave', 'Lưu nội dung buổi của lớp'],
  ['sessionStandardSave', 'Lưu nội dung chuẩn khóa'],
  ['sessionStaffSave', 'Lưu tài liệu GV của buổi'],
  ['materialSave', 'Lưu học liệu'],
  ['materialPublish', 'Phát hành học liệu'],
  ['materialUnpublish', 'Rút học liệu về nháp'],
  ['materialArchive', 'Lưu trữ học liệu'],
  ['materialRestore', 'Khôi phục học liệu'],
  ['materialLinkSession', 'Gắn học liệu vào buổi'],
  ['materialUnlinkSession', 'Bỏ gắn học liệu khỏi buổi'],
  ['materialLinkClass', 'Gắn học liệu vào lớp'],
  ['materialMapSource', 'Gắn nguồn kho vào buổi'],
  ['siteContentSave', 'Lưu nội dung website'],
]);

/** The only fields of an entry that the log shows. */
const detailKeys = [
  'classId',
  'fromClassId',
  'toClassId',
  'sessionId',
  'studentUid',
  'uid',
  'programId',
  'result',
  'status',
  'reason',
];

export interface AuditTarget {
  readonly kind: 'cert' | 'session' | 'material' | 'class' | 'user';
  readonly id: string;
  /** Only in entries about a session. */
  readonly classId?: string;
}

export function auditLabel(action: unknown): string {
  return auditTable.get(text(action)) ?? `Thao tác “${text(action) || '?'}”`;
}

export function auditActions(): readonly { readonly id: string; readonly label: string }[] {
  return [...auditTable].map(([id, label]) => ({ id, label }));
}

/** What the entry is about, for the link beside it. */
export function auditTarget(entry: unknown): AuditTarget | null {
  const given = fields(entry);
  const first = (...keys: string[]) => keys.map((key) => text(given[key])).find(Boolean) ?? '';
  const classId = first('classId');
  // A class's session plan names a session of the curriculum, which the schedule does not know.
  const sessionId = given.action === 'sessionPlanSave' ? '' : first('sessionId');
  if (sessionId && classId && !first('certId')) return { kind: 'session', id: sessionId, classId };
  const targets: readonly AuditTarget[] = [
    { kind: 'cert', id: first('certId') },
    { kind: 'material', id: first('materialId', 'matId') },
    { kind: 'class', id: first('classId', 'toClassId') },
    { kind: 'user', id: first('uid', 'studentUid', 'targetUid') },
  ];
  return targets.find((target) => target.id) ?? null;
}

export function auditDetail(entry: unknown): string {
  const given = fields(entry);
  return detailKeys
    .filter((key) => typeof given[key] !== 'object' && text(given[key]) !== '')
    .map((key) => `${key}: ${text(given[key]).slice(0, 80)}`)
    .join(' · ');
}
