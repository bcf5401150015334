/*
 * Supplies the starting state and the frame texts of the material form and of the dialog of
 * materials by session, together with the learner picker. Titles and leads are worked out from the
 * page's state, so a change of view or of the edited record changes the wording without reopening
 * anything. The picker works in a circle: its callbacks write the search text and the chosen
 * learner into that state, and the next call of `bindings` reads them back.
 */
import { entryOf } from '../../common/record';
import type { Question } from '../frame/dialog/dialog';
import { moreOf, Picker } from '../frame/dialog/picker';
import type { Dialogs, Portal } from '../portal';

export const state = {
  matEditId: '',
  /** The learner that a personal material is for, and the search for one. */
  matStudentUid: '',
  pickMatHvQ: '',
  /** The view and the programme in the dialog of materials by session. */
  r4View: '',
  r4Pid: '',
};

/**
 * Views without an entry, such as "prog" and "sess", get the general title with the programme's
 * name.
 */
const coverageTitles = {
  mat: 'Chi tiết tài liệu',
  pub: 'Kiểm người nhận trước khi phát hành',
  map: 'Gắn nguồn từ kho vào buổi',
};
/**
 * Looked up apart from the titles: "mat" has a title of its own but falls back to the general
 * lead.
 */
const coverageLeads = {
  pub: 'Xem ai sẽ nhận trước khi ghi. Giáo án, đáp án không bao giờ tới học viên / phụ huynh.',
  map: 'Tạo bản nháp cấp khóa chưa có tệp, hoặc gắn thêm buổi cho bản có sẵn. Không tải tệp tự động.',
};

export const dialogs: Dialogs<'material' | 'r4'> = {
  material: {
    title: ({ state: { matEditId } }) => (matEditId ? 'Sửa học liệu' : 'Thêm học liệu'),
    lead: 'Lưu trước, phát hành sau khi đã đính tệp hoặc đường dẫn.',
    size: 'l',
    kicker: 'Học liệu',
  },
  r4: {
    title: (page) =>
      entryOf(coverageTitles, page.state.r4View) ?? `Học liệu theo buổi · ${page.progName(page.state.r4Pid)}`,
    lead: ({ state: { r4View } }) =>
      entryOf(coverageLeads, r4View) ??
      'Mục lục, nguồn trong kho, bản ghi web và trạng thái phát hành — tách riêng từng cột.',
    size: 'l',
    kicker: 'Học liệu',
  },
};

/** For `askDiscard`, before the material form is emptied for a new one. */
export const beforeNewMaterial: Question = {
  name: 'newMaterial',
  title: 'Bỏ thay đổi để tạo mục mới?',
  text: 'Mục đang sửa có thay đổi chưa lưu. Tạo mục mới sẽ bỏ các thay đổi này.',
  keep: 'Tiếp tục sửa',
  discard: 'Bỏ và tạo mục mới',
  agreed: (page) => page.newMaterialNow(),
};

export function bindings(page: Portal) {
  const { pickMatHvQ, matStudentUid } = page.state;
  return {
    matHvPicker: new Picker(page, {
      // The list is empty while `OEPicker` is not there.
      items: () => globalThis.OEPicker?.fromUsers(page.hocVienChonDuoc(), 'hv') ?? [],
      query: pickMatHvQ,
      chosen: matStudentUid,
      none: 'Chưa chọn học viên',
      error: page.learnerSourceError(),
      search: (query) => {
        // The typed text is stored first, so the picker can show it whatever becomes of the
        // search.
        page.setState({ pickMatHvQ: query });
        page.hoanLichTimHocVien(query);
      },
      // The form's choices read the same field as `studentUid`, so picking a learner here counts
      // as a change to the material.
      choose: (uid) => page.setState({ matStudentUid: uid }),
      more: moreOf,
    }),
  };
}
