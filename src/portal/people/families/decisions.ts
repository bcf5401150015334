/** Approves, revokes or restores one link. Restoring proposes it anew: there is no way round the verification. */
import { opens } from '../../frame/dialog/kinds';
import { onTick } from '../../kit/form';
import type { Dialogs, Portal } from '../../portal';
import { hasLinkRules, type Pair } from './rows';

type Decision = 'familyApprove' | 'revoke' | 'restore';

interface State {
  readonly famPair: Pair | null;
  readonly famVerified: boolean;
}

export const state: State = { famPair: null, famVerified: false };
export const shows = opens('familyApprove', 'revoke', 'restore');

const look = { size: 's', kicker: 'Liên kết gia đình' } as const;

export const dialogs: Dialogs<Decision> = {
  familyApprove: {
    ...look,
    title: 'Duyệt liên kết phụ huynh',
    lead: 'Chỉ xác nhận sau khi đã kiểm tra quan hệ với học viên.',
    tone: 'warn',
  },
  revoke: { ...look, title: 'Thu hồi liên kết', lead: 'Xem hệ quả trước khi thu hồi.', tone: 'danger' },
  restore: { ...look, title: 'Khôi phục liên kết', tone: 'warn' },
};

export const methods = {
  openFamilyDecision(this: Portal, kind: Decision, famPair: Pair): void {
    this.setState({ famPair, famVerified: false, famError: '' });
    this.openModal(kind);
  },
};

function wording(modal: string, { parentName, studentName, kind }: Pair) {
  const both = `giữa ${parentName} và ${studentName}`;
  if (modal === 'familyApprove')
    return {
      write: 'approve',
      asks: `${parentName} ↔ ${studentName}`,
      effect:
        'Liên kết chờ duyệt chưa cấp quyền. Sau khi duyệt, phụ huynh có tài khoản sẽ xem được dữ liệu học tập của học viên.',
      label: 'Duyệt liên kết',
      busyLabel: 'Đang lưu…',
      okText: 'Đã duyệt liên kết. Phụ huynh có thể xem dữ liệu học viên theo quyền hiện có.',
    } as const;
  if (modal === 'revoke')
    return {
      write: 'revoke',
      asks: `Thu hồi liên kết ${both}?`,
      effect: globalThis.OEFamilyOps?.revokeText(kind) ?? '',
      label: 'Thu hồi liên kết',
      busyLabel: 'Đang thu hồi…',
      okText: `Đã thu hồi liên kết ${both}.`,
    } as const;
  return {
    write: 'create',
    asks: `Khôi phục liên kết ${both}?`,
    effect: 'Liên kết sẽ trở lại danh sách chờ xác minh. Quản trị cần duyệt lại trước khi cấp quyền xem.',
    label: 'Khôi phục liên kết',
    busyLabel: 'Đang khôi phục…',
    okText: `Đã gửi lại chờ xác minh ${both}.`,
  } as const;
}

function decisionView(page: Portal, pair: Pair) {
  const { modal, famVerified, famBusy: busy, famError: error } = page.state;
  const { write, asks, effect, label, busyLabel, okText } = wording(modal, pair);
  const isOff = busy || !hasLinkRules() || (write === 'approve' && !famVerified);
  return {
    asks,
    effect,
    approves: write === 'approve',
    revokes: write === 'revoke',
    isVerified: famVerified,
    verify: onTick((isTicked) => page.setState({ famVerified: isTicked })),
    cancelLabel: write === 'approve' ? 'Hủy' : 'Để sau',
    label: busy ? busyLabel : label,
    look: write === 'revoke' ? 'lms-btn-err' : 'lms-btn-navy',
    busy,
    isOff,
    error,
    confirm(): void {
      if (!isOff) page.familyWrite(write, pair, okText);
    },
  };
}

export function bindings(page: Portal) {
  const { famPair } = page.state;
  return { familyDecision: famPair && decisionView(page, famPair) };
}
