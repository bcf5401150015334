import type { UserRow } from '../../../provider/contract';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';

const learners = pagedList({
  filters: { q: '' },
  ask: (data, { q }) =>
    q ? data.searchUsersPage({ q, role: 'hv', limit: 25 }) : data.listUsersPage({ role: 'hv', limit: 25 }),
  failure: (error) => globalThis.OEAdminOpsView?.readErrorText(error) ?? 'Máy chủ chưa trả danh sách.',
  done: (page, { rows }) => page.ghiNhoNguoiDung(rows),
  delayMs: 280,
});

/** The learner accounts that the enrolment and material dialogs offer. */
export const methods = {
  /** Those last found come first. */
  hocVienChonDuoc(this: Portal): readonly UserRow[] {
    const { rows } = learners(this);
    const found = new Set(rows.map(({ uid }) => uid));
    return [...rows, ...this.dsNguoiDung().filter(({ uid }) => !found.has(uid))];
  },

  /** For `updated`: reads the first learners, once for each user. */
  wantLearners(this: Portal): void {
    learners(this).want();
  },

  taiChonHocVien(this: Portal, q: string): void {
    learners(this).filter({ q });
  },

  /** The same, after a pause in the typing. */
  hoanLichTimHocVien(this: Portal, q: string): void {
    learners(this).type({ q });
  },

  learnerSourceError(this: Portal): string {
    const { error } = learners(this);
    return error && `Chưa tải được danh sách học viên: ${error}`;
  },
};
