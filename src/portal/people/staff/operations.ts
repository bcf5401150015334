/** Stop, restore, lock and unlock. Each asks first, and only the server decides. */
import type { StaffRow } from '../../../rules/people/directory/staff';
import { refusalOf, tellsAll } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { forgetAttempt, isRunning, save } from '../../kit/save';
import type { Pages, Portal } from '../../portal';
import { accountNews } from '../account-news';
import { endQuestion, handOverView, impactLine, isStopBlocked, preview } from './hand-over';
import { listedAccount, pickedStaff, staffList } from './list';

type Step = 'stop' | 'restore' | 'lock' | 'unlock';

interface State {
  readonly staffConfirm: Step | '';
  readonly staffOpBusy: boolean;
  /** What the last operation did, or why it did nothing. */
  readonly staffOpNotice: Notice | null;
}

export const state: State = { staffConfirm: '', staffOpBusy: false, staffOpNotice: null };
export const pages: Pages = ['adminStaff'];

function question(page: Portal, step: Step, member: StaffRow): readonly [asks: string, means: string] {
  const { name } = member;
  switch (step) {
    case 'stop':
      return [`Ngừng công tác ${name}?`, impactLine(page, member)];
    case 'restore':
      return [
        `Khôi phục hoạt động cho ${name}?`,
        'Người này đăng nhập lại được ngay. Lớp cũ không tự gán lại — phải phân công riêng.',
      ];
    case 'lock':
      return [
        `Khóa đăng nhập ${name}?`,
        'Dừng ngay mọi quyền đọc / ghi, kể cả tab đang mở. Lớp, bài chấm, nhật ký, lịch sử giữ nguyên. Không đổi trạng thái công tác.',
      ];
    case 'unlock':
      return [
        `Mở khóa đăng nhập cho ${name}?`,
        'Trả lại đúng phạm vi trước khi khóa: vai trò, lớp, trạng thái công tác giữ nguyên. Người đã ngừng công tác vẫn không vào được.',
      ];
  }
}

function ask(page: Portal, staffConfirm: Step): void {
  if (isRunning(page, 'staffOpBusy')) return;
  preview(page).forget();
  if (staffConfirm === 'lock' || staffConfirm === 'unlock') forgetAttempt(page, 'staffOpBusy');
  page.setState({ ...page.resetPickStaff(), classStaffUid: '', staffConfirm, staffOpNotice: null }, () => {
    const box = document.getElementById('oe-staff-confirm');
    page.focusNew(box);
    box?.scrollIntoView({ block: 'nearest' });
  });
}

function stop(page: Portal, member: StaffRow): void {
  if (isStopBlocked(page, member)) return;
  const { uid, name } = member;
  const { classStaffUid: toUid } = page.state;
  const receiver = page.personName(toUid) || 'giáo viên đã chọn';
  if (toUid)
    page.staffWrite(uid, { active: false, toUid }, `Đã bàn giao cho ${receiver} và ngừng công tác ${name}.`);
  else page.staffWrite(uid, { active: false }, `Đã ghi nhận ngừng công tác cho ${name}.`);
}

/** After a refusal the question stays: the same press again lets the server finish what is left. */
function changeLock(page: Portal, { uid, name }: StaffRow, locks: boolean): void {
  save(page, {
    busy: 'staffOpBusy',
    prefix: locks ? 'lk' : 'ul',
    content: { uid, locks },
    changes: (data) => accountNews(page, data, listedAccount(page, uid), {}, staffList(page)),
    ask(data, _, { opId }) {
      page.setState({ staffOpNotice: null });
      return data.callTrustedOp(locks ? 'authLock' : 'authUnlock', { uid, opId });
    },
    done: () =>
      endQuestion(
        page,
        notice(
          locks
            ? `Đã khóa đăng nhập ${name}. Phiên đang mở mất quyền ngay.`
            : `Đã mở khóa đăng nhập cho ${name}.`,
        ),
      ),
    failed(error) {
      const said = refusalOf(error, `Chưa ${locks ? 'khóa' : 'mở khóa'} được`, 'lỗi không rõ');
      const advice = tellsAll(error) ? '' : ' — bấm lại để hoàn tất.';
      page.setState({ staffOpNotice: notice(said + advice, 'danger') });
    },
    reread: () => page.reloadUsers(),
  });
}

function confirm(page: Portal, step: Step, member: StaffRow): void {
  const { uid, name } = member;
  if (step === 'stop') stop(page, member);
  else if (step === 'restore')
    page.staffWrite(uid, { active: true }, `Đã khôi phục hoạt động cho ${name}. Lớp cũ không tự gán lại.`);
  else changeLock(page, member, step === 'lock');
}

function questionView(page: Portal, step: Step, member: StaffRow) {
  const [asks, means] = question(page, step, member);
  const { staffOpBusy: busy } = page.state;
  return {
    asks,
    means,
    busy,
    handOver: step === 'stop' ? handOverView(page, member) : null,
    isBlocked: step === 'stop' && !busy && isStopBlocked(page, member),
    confirm: () => confirm(page, step, member),
    later: () => {
      if (!isRunning(page, 'staffOpBusy')) endQuestion(page, null);
    },
  };
}

function operationsView(page: Portal, member: StaffRow) {
  const { staffConfirm: step } = page.state;
  const isLocked = listedAccount(page, member.uid)?.authDisabled === true;
  const isStopped = member.activeState === 'inactive';
  // Done by a colleague, or by a press whose answer was lost.
  const isDone = { stop: isStopped, restore: !isStopped, lock: isLocked, unlock: !isLocked };
  const offer = (label: string, asked: Step) => ({
    label,
    isAsked: step === asked,
    ask: () => ask(page, asked),
  });
  const offers = [isStopped ? offer('Khôi phục hoạt động', 'restore') : offer('Ngừng công tác', 'stop')];
  if (isLocked) offers.push(offer('Mở khóa đăng nhập', 'unlock'));
  else if (member.uid !== page.signedUser()?.uid) offers.push(offer('Khóa đăng nhập', 'lock'));
  return { isLocked, offers, question: step && !isDone[step] ? questionView(page, step, member) : null };
}

export function bindings(page: Portal) {
  const member = pickedStaff(page);
  return { staffOps: member ? operationsView(page, member) : null };
}
