/**
 * The screens that the editors' scripts paint, by script. The shell carries this file, so it has their titles even when
 * a script is missing; each script keys its painters by its own type of names, and so can neither forget nor misspell one.
 */
import { openFile } from '../files/open-file';
import type { Clicks, Screen } from '../screens/screen';
import { unavailable } from '../screens/unknown';
import { notify } from '../ui/notice';

const certificateClicks: Clicks = {
  async 'data-cert-file'({ runtime, value: id }) {
    if (!openFile(await runtime.read('openCertificate', { id }))) notify('Chưa có tệp chứng nhận.');
  },
};

/** The shell asks the editors first: this `paint` is what shows when none of them answers. */
function editor(title: string, clicks?: Clicks): Screen {
  return { title, paint: unavailable, clicks };
}

const workflowScreens = {
  submission: editor('Nộp bài & lịch sử'),
  attendance: editor('Điểm danh'),
  journal: editor('Nhật ký buổi học'),
  grading: editor('Chấm bài'),
};

const adminScreens = {
  classEdit: editor('Thông tin lớp'),
  enrollment: editor('Ghi danh'),
  family: editor('Liên kết phụ huynh'),
  sessionEdit: editor('Điều phối buổi học'),
};

const contentScreens = {
  certificates: editor('Chứng nhận', certificateClicks),
  certificateEdit: editor('Quản lý chứng nhận'),
  assignmentEdit: editor('Giao bài'),
  materialEdit: editor('Quản trị học liệu'),
  reports: editor('Báo cáo'),
  reportEdit: editor('Báo cáo tiến độ'),
  roster: editor('Danh sách học viên'),
  student: editor('Theo dõi học viên'),
  content: editor('Nội dung website'),
  audit: editor('Nhật ký thay đổi'),
  personEdit: editor('Hồ sơ người dùng'),
};

/** Painted by `QuiloMobileWorkflows`. */
export type WorkflowScreen = keyof typeof workflowScreens;
/** Painted by `QuiloMobileAdmin`. */
export type AdminScreen = keyof typeof adminScreens;
/** Painted by `QuiloMobileContent`, which can also put them inside a list's card. */
export type ContentScreen = keyof typeof contentScreens;

export const editorScreens = { ...workflowScreens, ...adminScreens, ...contentScreens };
