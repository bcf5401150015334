/** The class list's filter by teacher, who is searched for on the server. */
import { dotted } from '../../../common/words';
import type { UserRow } from '../../../provider/contract';
import { reasonOf } from '../../kit/load';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';

const teachers = pagedList({
  filters: { q: '' },
  ask: (data, { q }, cursor) => {
    const query = { role: 'gv', limit: 25, cursor };
    return q ? data.searchUsersPage({ ...query, q }) : data.listUsersPage(query);
  },
  keyOf: ({ uid }) => uid,
  done: (page, { rows }) => page.ghiNhoNguoiDung(rows),
  failure: (error) => reasonOf(error, 'Không tải được giáo viên. Đóng rồi mở lại bộ lọc để thử lại.'),
});

const labelOf = ({ name, email, active }: UserRow) =>
  dotted(name || email || 'Chưa có tên', name && email, active === false && 'đã khóa');

export function closeTeacherFilter(page: Portal): void {
  page.setState({ classTeacherOpen: false });
  document.getElementById('oe-class-teacher')?.focus();
}

export function teacherFilter(page: Portal, chosen: string, filterBy: (uid: string) => void) {
  const { classTeacherOpen: isOpen, classListStaffLabel } = page.state;
  const list = teachers(page);
  const pickClassTeacher = (uid: string, label: string) => {
    page.setState({ classListStaffLabel: uid && label });
    closeTeacherFilter(page);
    filterBy(uid);
  };
  const option = (uid: string, label: string) => ({
    uid,
    label,
    isChosen: uid === chosen,
    pick: () => pickClassTeacher(uid, label),
  });
  return {
    list,
    isOpen,
    label: (chosen && classListStaffLabel) || 'Lọc giáo viên được phân công',
    options: [option('', 'Mọi giáo viên'), ...list.rows.map((row) => option(row.uid, labelOf(row)))],
    status: list.error || (list.busy ? 'Đang tìm…' : list.empty ? 'Không có giáo viên phù hợp.' : ''),
    toggle() {
      page.setState({ classTeacherOpen: !isOpen }, () =>
        document.getElementById('oe-class-teacher-search')?.focus(),
      );
      if (!isOpen) list.reload();
    },
  };
}
