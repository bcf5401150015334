import { text } from '../../common/text';
import { moreOf, Picker } from '../frame/dialog/picker';
import type { Portal } from '../portal';
import type { ClassPicker } from './stand-ins';

/** What the dialogs that offer accounts and classes search for, and who or what is chosen there. */
export const state = {
  pickStaffQ: '',
  classStaffUid: '',
  pickEnrollClassQ: '',
  pickEnrollHvQ: '',
  enrollStudentId: '',
  pickEnrollToClassQ: '',
  enrollToClassId: '',
  /** Why learners could not be loaded. */
  pickHvErr: '',
};

type Key = keyof typeof state;

export function bindings(page: Portal) {
  const { state } = page;
  const rules = globalThis.OEPicker;
  const choose = (key: Key) => (id: string) => page.setState({ [key]: id });
  const search = (key: Key, askServer: (query: string) => void) => (query: string) => {
    page.setState({ [key]: query });
    askServer(query);
  };
  const classes = (key: ClassPicker) => () => rules?.fromClasses(page.classPickSource(key)) ?? [];
  const nameOfClass = (code: string) => {
    const known = page.classOf(code);
    return known ? text(rules?.classLabel(known)) : '';
  };
  const { classEditCode, pickHvErr } = state;
  const error = pickHvErr && `Chưa tải được danh sách học viên: ${pickHvErr}`;

  return {
    staffPicker: new Picker(page, {
      items: () => rules?.fromUsers(page.nhanSuChonDuoc(), 'gv') ?? [],
      query: state.pickStaffQ,
      chosen: state.classStaffUid,
      none: 'Chưa gán giáo viên',
      search: search('pickStaffQ', (query) => page.schedulePickStaffSearch(query)),
      choose: choose('classStaffUid'),
      more: moreOf,
    }),
    enrollClassPicker: new Picker(page, {
      items: classes('enroll'),
      query: state.pickEnrollClassQ,
      chosen: classEditCode,
      none: 'Chưa chọn lớp',
      search: search('pickEnrollClassQ', (query) => page.onClassPickQ('enroll', query)),
      choose: (code) => page.focusClass(code),
      more: (remain) =>
        moreOf(page.isAdminNow() ? 'lớp khác khớp trên máy chủ (tìm theo đầu mã lớp)' : remain),
      hasMore: () => page.hasMoreClasses('enroll'),
      nameOf: nameOfClass,
    }),
    enrollHvPicker: new Picker(page, {
      items: () => rules?.fromEnrollSubjects(page.hocVienChonDuoc(), state.fbPeople) ?? [],
      query: state.pickEnrollHvQ,
      chosen: state.enrollStudentId,
      none: 'Chưa chọn học viên',
      error,
      search: search('pickEnrollHvQ', (query) => page.hoanLichTimHocVien(query)),
      choose: choose('enrollStudentId'),
      more: (remain) => `Còn ${remain} người nữa. Gõ thêm đầu họ tên hoặc email để tìm đúng người.`,
    }),
    enrollToPicker: new Picker(page, {
      items: classes('enrollTo'),
      query: state.pickEnrollToClassQ,
      chosen: state.enrollToClassId,
      says: 'Đích: ',
      none: 'Chưa chọn lớp đích',
      search: search('pickEnrollToClassQ', (query) => page.onClassPickQ('enrollTo', query)),
      choose: choose('enrollToClassId'),
      nameOf: nameOfClass,
    }),
  };
}
