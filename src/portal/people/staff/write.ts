/** Changes an account's state or role. Stop and restore are the server's to judge; a promotion is checked here first. */
import { isChangedMeanwhile } from '../../../common/edits';
import type { DataOperations } from '../../../provider/contract';
import type { User } from '../../../records';
import { refusalOf } from '../../kit/load';
import { notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { accountNews } from '../account-news';
import { endQuestion, handOverNews } from './hand-over';
import { cachedClasses, listedAccount, staffList } from './list';

type Uid = User['uid'];
type Employment = Readonly<{ active: boolean; toUid?: Uid }>;

export const methods = {
  staffWrite(this: Portal, uid: Uid, patch: Employment | Readonly<{ role: 'gv' }>, okText: string): void {
    if ('role' in patch) promote(this, uid, okText);
    else changeEmployment(this, uid, patch, okText);
  },
};

function changeEmployment(page: Portal, uid: Uid, change: Employment, okText: string): void {
  const uids = change.toUid ? [uid, change.toUid] : [uid];
  // A class that the person leaves no longer comes when their classes are asked for.
  const codes = cachedClasses(page)
    .filter(({ staffUids, staffTerms }) => uids.some((one) => staffUids?.includes(one) || staffTerms?.[one]))
    .map(({ id }) => id);
  save(page, {
    busy: 'staffOpBusy',
    content: { uid, ...change },
    changes: async (data, { active, toUid }, isWritten) => [
      ...(await accountNews(page, data, listedAccount(page, uid), { active }, staffList(page))),
      // Once carried out, there is nothing left to hand over.
      ...(toUid && !isWritten ? await handOverNews(page, data, { uid, toUid }) : []),
    ],
    ask(data, { active, ...who }, { opId }) {
      page.setState({ staffOpNotice: null });
      return data.callTrustedOp(active ? 'staffRestore' : 'staffHandoverAndStop', { ...who, opId });
    },
    done: () => endQuestion(page, notice(okText)),
    failed(error) {
      const otherwise =
        'Chưa thực hiện được thao tác nhân sự này. Hệ thống đang chờ phần xử lý phía máy chủ.';
      const said = notice(page.staffOpNotice(error, otherwise), 'danger');
      // The question stays for the next press.
      if (isChangedMeanwhile(error)) page.setState({ staffOpNotice: said });
      else endQuestion(page, said);
    },
    reread: () => Promise.all([page.reloadUsers(), page.refreshStaffScope(uids, codes)]),
  });
}

/** Judges by what the account holds now, not by what some page has read earlier. */
async function objection(page: Portal, data: DataOperations, uid: string): Promise<string> {
  const confirmLeaveLearner = page.state.staffConfirmLeave === uid;
  const [classes, links, enrollments] = await Promise.all([
    data.classesOfStaff([uid]),
    data.linksFor([uid]),
    data.listEnrollmentsFor([uid]),
  ]);
  const held = { users: page.dsNguoiDung(), classes, links, enrollments };
  const asked = { uid, patch: { role: 'gv' }, actorUid: page.signedUser()?.uid, confirmLeaveLearner };
  const verdict = globalThis.OEStaffOps?.inspect({ ...held, ...asked });
  return verdict ? (verdict.reasons[0] ?? '') : 'Chưa nối được dịch vụ tài khoản, không lưu được.';
}

function promote(page: Portal, uid: Uid, okText: string): void {
  const refuse = (reason: string) => page.setState({ staffOpNotice: notice(reason, 'danger') });
  save(page, {
    busy: 'staffOpBusy',
    content: uid,
    changes: (data) => accountNews(page, data, page.nguoiDung(uid), { role: 'gv' }),
    async ask(data, _, { still }) {
      page.setState({ staffOpNotice: null });
      const reason = await objection(page, data, uid);
      if (reason || !still()) return reason;
      await data.adminUpdateUser(uid, { role: 'gv' });
      return '';
    },
    done(reason) {
      if (reason) {
        if (/ghi danh|liên kết/.test(reason)) page.setState({ staffConfirmLeave: uid });
        refuse(reason);
        return;
      }
      page.setState({ staffConfirm: '', staffConfirmLeave: '', staffOpNotice: notice(okText) });
      page.closeModal('done');
    },
    failed: (error) => refuse(refusalOf(error, 'Chưa lưu được', 'lỗi không rõ')),
    reread: () => page.reloadUsers(),
  });
}
