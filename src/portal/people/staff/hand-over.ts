/** Before a teacher stops: what stays behind, who takes it, and what the server says to that. */
import { type Change, isSame } from '../../../common/edits';
import type { DataOperations } from '../../../provider/contract';
import type { User } from '../../../records';
import type { StaffRow, StopImpact } from '../../../rules/people/directory/staff';
import { keyedLoad } from '../../kit/keyed-load';
import { type Notice, notice } from '../../kit/notice';
import type { Portal } from '../../portal';
import { learnersIn } from '../directory/record';
import { cachedClasses, hasClassesRead } from './list';

type Pair = Readonly<{ uid: User['uid']; toUid: User['uid'] }>;

export const preview = keyedLoad({
  ask: async (data, pair: Pair) => ({
    pair,
    verdict: await data.callReadOp('staffChangePreview', { kind: 'handover', ...pair }),
  }),
  failure: (error, page) => page.staffOpNotice(error, 'Chưa xem trước được bàn giao.'),
  done: (page) =>
    page.forceUpdate(() => document.getElementById('oe-staff-confirm')?.scrollIntoView({ block: 'end' })),
  failed: (page, error) => page.setState({ staffOpNotice: notice(error, 'danger') }),
});

/** What the server says of the hand-over by now otherwise than the preview, which shows it from then on. */
export async function handOverNews(page: Portal, data: DataOperations, pair: Pair): Promise<Change[]> {
  const view = globalThis.OEStaffChangeView;
  const verdict = await data.callReadOp('staffChangePreview', { kind: 'handover', ...pair });
  const now = view?.summary(verdict);
  const shown = view?.summary(preview(page).answer?.verdict);
  if (!now || isSame(now, shown)) return [];
  preview(page).answer = { pair, verdict };
  return [{ label: 'Ảnh hưởng bàn giao', stored: now.head }];
}

export function askPreview(page: Portal, { uid }: StaffRow): void {
  const { classStaffUid: toUid } = page.state;
  if (!toUid || preview(page).busy) return;
  if (toUid === uid) {
    page.setState({ staffOpNotice: notice('Chọn một giáo viên khác để nhận bàn giao.', 'danger') });
    return;
  }
  page.setState({ staffOpNotice: null });
  preview(page).forget();
  preview(page).want({ uid, toUid });
}

/** A preview speaks only for the two people that it was asked about. */
function verdictFor(page: Portal, { uid }: StaffRow) {
  const { answer } = preview(page);
  return answer?.pair.uid === uid && answer.pair.toUid === page.state.classStaffUid ? answer.verdict : null;
}

/** Unknown until the person's classes have been read: none in the cache is not the same as none. */
function impactOf(page: Portal, { uid }: StaffRow): StopImpact | undefined {
  return hasClassesRead(page, uid)
    ? globalThis.OEPeople?.staffStopImpact({ uid }, cachedClasses(page))
    : undefined;
}

export function isStopBlocked(page: Portal, member: StaffRow): boolean {
  return page.state.classStaffUid ? !verdictFor(page, member)?.ok : impactOf(page, member)?.blocked !== false;
}

export function impactLine(page: Portal, member: StaffRow): string {
  const impact = impactOf(page, member);
  if (!impact) return 'đang tải lớp…';
  if (!impact.blocked) return 'Tài khoản bị khoá ngay khi xác nhận. Buổi đã dạy giữ nguyên người dạy.';
  const upcoming = impact.upcomingCount ? ` và ${impact.upcomingCount} lớp sắp nhận` : '';
  return `Người này còn ${impact.classCount} lớp đang phụ trách với ${learnersIn(page, impact.classes)} lượt học viên${upcoming}. Chọn giáo viên nhận bàn giao, xem ảnh hưởng rồi xác nhận — hoặc đổi giáo viên từng lớp trước.`;
}

export function handOverView(page: Portal, member: StaffRow) {
  const { query, chosen, error, line, rows, foundNobody, more, onQuery, onKey, retry } = page.teacherPicker();
  const verdict = verdictFor(page, member);
  const summary = verdict && globalThis.OEStaffChangeView?.summary(verdict);
  return {
    alone: (impactOf(page, member)?.alone ?? []).map(
      ({ code }) => `${code} — chỉ một mình người này đứng lớp`,
    ),
    receiver: {
      ...{ query, chosen, error, rows, foundNobody, more, onQuery, onKey, retry },
      line: `${line} — để trống nếu không bàn giao (chỉ được khi không còn lớp / buổi).`,
    },
    isOwnReceiver: chosen === member.uid,
    previewLabel: preview(page).busy ? 'Đang kiểm…' : 'Xem ảnh hưởng bàn giao',
    preview: () => askPreview(page, member),
    summary: summary && {
      head: summary.head,
      lines: [...summary.moving, ...summary.conflicts, ...summary.excluded].map(({ line: said }) => said),
      tone: summary.ok ? 'ok' : 'danger',
    },
  };
}

/** Closes the question in the panel, with whatever was chosen for it. */
export function endQuestion(page: Portal, staffOpNotice: Notice | null): void {
  preview(page).forget();
  page.setState({ ...page.resetPickStaff(), classStaffUid: '', staffConfirm: '', staffOpNotice });
  page.focusRecordPanel();
}
