/** What the tabs of a class's workspace have in common. */

import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import { causeOf } from '../../kit/load';
import type { Portal } from '../../portal';

export const tabLabels = {
  overview: 'Tổng quan',
  students: 'Học viên',
  sched: 'Lịch',
  staff: 'Giáo viên',
  mat: 'Học liệu',
  rec: 'Điểm danh & nhật ký',
  work: 'Bài tập & kết quả',
} as const;

export type TabKey = keyof typeof tabLabels;

export const isTab = (key: unknown): key is TabKey => entryOf(tabLabels, key) !== undefined;

export const showsTab =
  (tab: TabKey) =>
  (page: Portal): boolean =>
    page.state.page === 'adminClass' &&
    page.isAdminNow() &&
    page.state.cw.classId !== '' &&
    page.state.cw.tab === tab;

/** A tab is read again on every visit, after every write and whenever a dialog has closed over it. */
export const tabRead = {
  failure: (error: unknown) => `Không tải được (chưa phải “không có dữ liệu”): ${causeOf(error)}`,
  watch: ['_req', '_cwReq'],
} as const;

/** The handler of a way to another page, from which a link leads back to this tab. */
export const leaving = (page: Portal, go: () => void) => (): void => {
  const { classId, tab } = page.state.cw;
  page.setState({ cwReturn: { classId, tab } });
  go();
};

export function whenOf({ date, slot, startMin, endMin }: Row<Session>): string {
  const rules = globalThis.OEScheduleOps;
  return `${rules?.dayLabel(text(date))} ${slot || rules?.slotLabel(startMin, endMin)}`;
}

export const isHeld = ({ status }: Row<Session>): boolean => status !== 'cancelled';

export const kindOf = (session: Row<Session>): string => (isHeld(session) ? text(session.kind) : 'cancelled');
