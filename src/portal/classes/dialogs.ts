import type { ClassRecord } from '../../records';
import type { Dialogs, Portal } from '../portal';

interface State {
  /** The class that the class and enrolment page works on. */
  readonly classEditCode: ClassRecord['code'];
  /** The change of a class's teachers that is being prepared. */
  readonly sc: { readonly classId: ClassRecord['code'] } | null;
}

export const state: State = { classEditCode: '', sc: null };

export const dialogs: Dialogs<'class' | 'classWizard' | 'enroll' | 'enrollBulk' | 'staffChange'> = {
  class: {
    title: ({ state: { classEditCode } }) => (classEditCode ? `Sửa lớp ${classEditCode}` : 'Tạo lớp mới'),
    lead: 'Mã lớp, khóa học, giáo viên chủ nhiệm, lịch và phòng.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
    tellsOfSaving: true,
  },
  classWizard: {
    title: 'Tạo lớp mới (4 bước)',
    lead: 'Lùi / tiến giữ nháp; chỉ bước cuối mới ghi. Hủy trước khi xác nhận không ghi gì.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
  },
  enroll: {
    title: 'Ghi danh học viên',
    lead: 'Chọn lớp và học viên, hoặc chuyển lớp cho học viên đang học.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
  },
  enrollBulk: {
    title: 'Ghi danh nhiều học viên',
    lead: 'Chọn nhiều hồ sơ → Kiểm tra từng dòng → ghi các dòng đã chọn.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
  },
  staffChange: {
    title: ({ state: { sc } }) => ['Đổi / thêm giáo viên', sc?.classId].filter(Boolean).join(' · '),
    lead: 'Chọn kiểu thay đổi và ngày hiệu lực, xem ảnh hưởng rồi mới xác nhận. Buổi đã dạy giữ người đã dạy.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
    tone: 'warn',
  },
};

export function bindings({ state: { modal } }: Portal) {
  return { modalIsBulk: modal === 'enrollBulk', modalIsWizard: modal === 'classWizard' };
}
