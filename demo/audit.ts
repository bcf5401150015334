/*
 * Turns a fixed table of office actions into audit entries whose times are counted from the day of
 * the demo. `audit` numbers the rows by position, converts day and clock through the calendar and
 * lays the details flat beside the common fields. The table repeats ids and days that other demo
 * tables own: the revocation at -52, 17:30 is also in the history of `cert-b2-duc-thang`. A change
 * there has to be carried over here by hand.
 */
import type { AuditEntry } from '../src/records';
import type { Calendar } from './calendar';

/**
 * One action: -22 with "20:10" means ten past eight in the evening, Vietnam time, 22 days ago. The
 * last element is needed only when somebody other than `demo-admin` acted, as with the material
 * that `demo-gv` published.
 */
type Entry = readonly [
  day: number,
  clock: string,
  action: string,
  details: Readonly<Record<string, string | number | boolean>>,
  byUid?: string,
];

/** The office's last weeks, oldest first. */
const entries: readonly Entry[] = [
  [-55, '10:12', 'transferStudent', { fromClassId: 'KB-01', toClassId: 'A1-07', studentUid: 'hv-15' }],
  [-55, '10:15', 'transferStudent', { fromClassId: 'KB-01', toClassId: 'A1-07', studentUid: 'hv-21' }],
  [-52, '17:30', 'certRevoke', { certId: 'cert-b2-duc-thang', classId: 'B2-01', studentUid: 'hv-51' }],
  [-49, '09:40', 'transferStudent', { fromClassId: 'THRE-02', toClassId: 'WAY-01', studentUid: 'hv-09' }],
  [-42, '08:55', 'setClassCapacity', { classId: 'KA-03', result: '10' }],
  [-41, '16:03', 'enrollStudent', { classId: 'KA-03', studentUid: 'hv-28' }],
  [-40, '11:20', 'siteContentSave', { contentId: 'faq__xhocbu', status: 'published' }],
  [-33, '09:25', 'siteContentSave', { contentId: 'job__xtrogiangmamnon', status: 'archived' }],
  [-30, '18:20', 'unenrollStudent', { classId: 'A1-07', studentUid: 'hv-33', status: 'withdrawn' }],
  [-26, '14:30', 'sessionStandardSave', { programId: 'P16', sessionId: 'P16_demo_8', links: 1 }],
  [-22, '20:10', 'sessionCancel', { sessionId: 'way01s09', classId: 'WAY-01', reason: 'Giáo viên ốm' }],
  [-22, '20:45', 'sessionMakeup', { sessionId: 'way01bu1', classId: 'WAY-01' }],
  [-20, '10:45', 'unenrollStudent', { classId: 'THRE-02', studentUid: 'hv-55', status: 'reserved' }],
  [-18, '17:10', 'unenrollStudent', { classId: 'THRE-02', studentUid: 'hv-56', status: 'withdrawn' }],
  [-18, '21:05', 'sessionCancel', { sessionId: 'a107s12', classId: 'A1-07', reason: 'Cắt điện cả khu' }],
  [-17, '16:05', 'sessionCancel', { sessionId: 'ka03s08', classId: 'KA-03', reason: 'Khử khuẩn phòng' }],
  [-17, '16:20', 'sessionMakeup', { sessionId: 'ka03bu1', classId: 'KA-03' }],
  [-16, '18:00', 'sessionCancel', { sessionId: 'ka03bu1', classId: 'KA-03', reason: 'Các bé chưa khỏi' }],
  [-12, '13:50', 'peopleUpsert', { result: 'cm-hv-014' }],
  [-10, '15:45', 'classReassignStaff', { classId: 'A1-07', uid: 'gv-2', result: 'Đồng giảng' }],
  [-9, '10:30', 'siteContentSave', { contentId: 'news__xngayhoikechuyen', status: 'published' }],
  [-8, '17:30', 'certPublish', { certId: 'cert-way-ha-anh', classId: 'WAY-01', studentUid: 'demo-hv-a' }],
  [-6, '11:05', 'unenrollStudent', { classId: 'PREA-04', studentUid: 'hv-42', status: 'reserved' }],
  [-5, '09:30', 'sessionCancel', { sessionId: 'a107s17', classId: 'A1-07', reason: 'Trường đi dã ngoại' }],
  [-5, '09:40', 'sessionMakeup', { sessionId: 'a107bu1', classId: 'A1-07' }],
  [
    -5,
    '20:15',
    'materialPublish',
    { materialId: 'm-way-the-noi', classId: 'WAY-01', rightsChecked: true },
    'demo-gv',
  ],
  [-4, '09:10', 'enrollStudent', { classId: 'PREA-04', studentUid: 'hv-41' }],
  [-3, '16:25', 'sessionPlanSave', { classId: 'WAY-01', sessionId: 'P16_demo_15', mode: 'custom', links: 1 }],
  [-2, '10:30', 'siteContentSave', { contentId: 'news__xlichnghile', status: 'draft' }],
  [-2, '14:05', 'sessionCancel', { sessionId: 'b502s06', classId: 'B5-02', reason: 'Rào đường sửa cống' }],
  [-2, '14:15', 'sessionMakeup', { sessionId: 'b502bu1', classId: 'B5-02' }],
  [-1, '08:50', 'sessionMove', { sessionId: 'ka03s13', classId: 'KA-03', result: 'Cô Giang dạy thay' }],
  [-1, '16:20', 'familyLinkPropose', { uid: 'ph-09', studentUid: 'hv-14', status: 'pending' }],
];

/**
 * Ids follow the order of the table, so a row inserted in the middle renumbers all rows after it;
 * a newer action belongs at the end.
 */
export function audit(calendar: Calendar): Record<AuditEntry['id'], AuditEntry> {
  return Object.fromEntries(
    entries.map(([day, clock, action, details, byUid = 'demo-admin'], index) => {
      // Index 0 becomes `log-001`. The padding makes the ids sort like the rows, up to 999 of
      // them.
      const id = `log-${String(index + 1).padStart(3, '0')}`;
      // The details are spread last, so they must not contain `id`, `action`, `byUid` or `atMs`:
      // such a key would replace the common field.
      return [id, { id, action, byUid, atMs: calendar.at(day, clock), ...details }];
    }),
  );
}
