import type { Dialogs, Portal } from '../portal';

interface State {
  readonly peopleEditId: string;
  /** Who is being chosen for a family link: the parent or the learner. */
  readonly famSide: 'ph' | 'hv';
  /** The campus or room in the form, and the one that is being stopped or restored. */
  readonly catEdit: { readonly kind: string; readonly id: string } | null;
  readonly catStat: { readonly kind: string; readonly status: string } | null;
}

export const state: State = { peopleEditId: '', famSide: 'ph', catEdit: null, catStat: null };

const place = (kind: string | undefined) => (kind === 'room' ? 'phòng' : 'cơ sở');

export const dialogs: Dialogs<
  | 'staff'
  | 'staffProfile'
  | 'people'
  | 'family'
  | 'familyApprove'
  | 'revoke'
  | 'restore'
  | 'assign'
  | 'catalogEdit'
  | 'catalogStatus'
> = {
  staff: {
    title: 'Thêm nhân sự',
    lead: 'Nhập email để xem người đó đã có tài khoản chưa.',
    size: 's',
    kicker: 'Nhân sự',
  },
  staffProfile: {
    title: 'Hồ sơ nhân sự',
    lead: 'Mã, chức danh, chương trình dạy được, khoảng nhận lớp.',
    size: 'm',
    kicker: 'Nhân sự',
  },
  people: {
    title: ({ state: { peopleEditId } }) => (peopleEditId ? 'Sửa hồ sơ' : 'Thêm hồ sơ'),
    lead: ({ state: { peopleEditId } }) =>
      peopleEditId
        ? 'Đổi họ tên hoặc số điện thoại của hồ sơ đang chọn.'
        : 'Dành cho học viên hoặc phụ huynh chưa có tài khoản đăng nhập.',
    size: 'm',
    kicker: 'Học viên & phụ huynh',
  },
  family: {
    title: ({ state: { famSide } }) => (famSide === 'ph' ? 'Liên kết phụ huynh' : 'Thêm con'),
    lead: 'Chọn hồ sơ rồi xem lại hai bên trước khi lưu.',
    size: 'm',
    kicker: 'Liên kết gia đình',
  },
  familyApprove: {
    title: 'Duyệt liên kết phụ huynh',
    lead: 'Chỉ xác nhận sau khi đã kiểm tra quan hệ với học viên.',
    size: 's',
    kicker: 'Liên kết gia đình',
    tone: 'warn',
  },
  revoke: {
    title: 'Thu hồi liên kết',
    lead: 'Xem hệ quả trước khi thu hồi.',
    size: 's',
    kicker: 'Liên kết gia đình',
    tone: 'danger',
  },
  restore: { title: 'Khôi phục liên kết', size: 's', kicker: 'Liên kết gia đình', tone: 'warn' },
  assign: {
    title: 'Cấp vai trò tài khoản mới',
    lead: 'Tài khoản đăng nhập đã có sẵn — chỉ gán vai trò học viên, phụ huynh hoặc giáo viên.',
    size: 's',
    kicker: 'Phân quyền',
    tone: 'warn',
  },
  catalogEdit: {
    title: ({ state: { catEdit } }) => `${catEdit?.id ? 'Sửa' : 'Thêm'} ${place(catEdit?.kind)}`,
    lead: 'Mã không trùng (phòng: không trùng trong cơ sở). Đổi tên / mã giữ nguyên bản ghi và chống trùng lịch.',
    size: 's',
    kicker: 'Thiết lập',
  },
  catalogStatus: {
    title: ({ state: { catStat } }) =>
      `${catStat?.status === 'inactive' ? 'Ngừng dùng' : 'Khôi phục'} ${place(catStat?.kind)}`,
    lead: 'Không xóa lịch sử; không tự hủy / dời buổi.',
    size: 'm',
    kicker: 'Thiết lập',
    tone: ({ state: { catStat } }) => (catStat?.status === 'inactive' ? 'danger' : 'warn'),
  },
};

export function bindings({ state: { modal } }: Portal) {
  return { modalIsCatEdit: modal === 'catalogEdit', modalIsCatStat: modal === 'catalogStatus' };
}
