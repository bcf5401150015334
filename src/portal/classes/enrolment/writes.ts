import type { Change } from '../../../common/edits';
import type {
  DataOperations,
  EndStatus,
  EnrollAnswer,
  EnrollOptions,
  LearnerKey,
} from '../../../provider/contract';
import type { ClassRecord, Enrollment } from '../../../records';
import { tellsAll } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { enrolmentStates, unreadRoster } from '../words';

type Code = ClassRecord['code'];
type Status = Enrollment['status'];

interface State {
  /** One change of an enrolment at a time, from whichever screen. */
  readonly enrollBusy: boolean;
  /** Shows in the enrolment dialog while that is open, else beside the roster. */
  readonly enrollNotice: Notice | null;
  /** The one row that waits for its second click, as `withdrawn:key`. */
  readonly rosterAsk: string;
}

export const state: State = { enrollBusy: false, enrollNotice: null, rosterAsk: '' };

interface Write {
  /** The class in view, of which the outcome speaks. */
  readonly classId: Code;
  readonly key: LearnerKey;
  /** How the enrolment stands on a learner's row, for its buttons. */
  readonly shown?: Status | undefined;
  /** What becomes of it, in this class or the one that the learner goes to. */
  readonly asked: Status;
  readonly toClassId?: Code;
  /** What tells this operation from others. A confirmed clash is still the same one. */
  readonly content: readonly string[];
  readonly ask: (data: DataOperations, options: EnrollOptions) => Promise<EnrollAnswer>;
  /** `confirmed` is empty, or says that a warning was confirmed. */
  readonly done: (confirmed: string, answer: EnrollAnswer) => string;
  /** Where a refusal names the learner. */
  readonly refusal?: string;
  readonly fallback: string;
  readonly closesDialog?: true;
}

async function send(page: Portal, write: Write, ackClash = ''): Promise<void> {
  const end = (outcome: Notice, closesDialog = false) => {
    const { modal, classEditCode } = page.state;
    // An answer must not speak for a class that was chosen meanwhile.
    if (classEditCode === write.classId) page.setState({ enrollNotice: outcome });
    if (modal === 'clash' || (modal === 'enroll' && closesDialog)) page.closeModal('done');
  };
  await save(page, {
    busy: 'enrollBusy',
    content: write.content,
    changes: (data, _, isWritten) => enrolmentNews(data, write, isWritten),
    ask(data, _, { opId }) {
      page.setState({ enrollNotice: null, rosterAsk: '' });
      return write.ask(data, { opId, ...(ackClash && { ackClash }) });
    },
    done(answer) {
      if (page.state.modal === 'enroll') page.markClean();
      end(notice(write.done(ackClash && ' (đã xác nhận cảnh báo trùng lịch)', answer)), write.closesDialog);
    },
    failed(error) {
      if (page.askClash(error, (key) => send(page, write, key))) return;
      const reason = page.staffOpNotice(error, write.fallback);
      const lead = write.refusal && !tellsAll(error) ? `${write.refusal}: ` : '';
      end(notice(lead + reason, 'danger'));
    },
    reread: () => page.afterClassWrite(write.classId),
  });
}

export async function enrolmentNews(
  data: DataOperations,
  { classId, toClassId = classId, key, shown, asked }: Omit<Write, 'content' | 'ask' | 'done' | 'fallback'>,
  isWritten: boolean,
): Promise<Change[]> {
  if (!shown && !isWritten) return [];
  const rows = await data.listEnrollmentsFor([key.replace(/^person:/, '')]);
  const status = rows.find((row) => row.classId === toClassId)?.status;
  return !status || status === asked || (status === shown && !isWritten)
    ? []
    : [{ label: 'Ghi danh', stored: enrolmentStates[status] }];
}

const enrolling = (
  classId: Code,
  key: LearnerKey,
): Pick<Write, 'classId' | 'key' | 'asked' | 'content' | 'ask'> => ({
  classId,
  key,
  asked: 'active',
  content: ['enrol', classId, key],
  ask: (data, options) => data.enrollStudent(classId, key, options),
});

export const methods = {
  runEnroll(this: Portal, classId: Code, key: LearnerKey, shown?: Status): Promise<void> {
    return send(this, {
      ...enrolling(classId, key),
      shown,
      done: (confirmed, { already }) =>
        already
          ? `Học viên đã ghi danh ${classId} — không tạo bản thứ hai.`
          : `Đã ghi danh vào ${classId}${confirmed}.`,
      fallback: 'Không ghi danh được. Kiểm tra lại lớp, sức chứa và học viên.',
      closesDialog: true,
    });
  },

  restoreRoster(this: Portal, classId: Code, key: LearnerKey, name: string): Promise<void> {
    return send(this, {
      ...enrolling(classId, key),
      shown: 'reserved',
      done: (confirmed) =>
        `Đã khôi phục ${name} vào lớp ${classId}${confirmed}. Điểm, bài nộp, điểm danh giữ nguyên.`,
      refusal: `Chưa khôi phục được ${name}`,
      fallback: 'Không khôi phục được.',
    });
  },

  runTransfer(this: Portal, classId: Code, toClassId: Code, key: LearnerKey): Promise<void> {
    return send(this, {
      classId,
      toClassId,
      key,
      asked: 'active',
      content: ['transfer', classId, toClassId, key],
      ask: (data, options) => data.transferStudent(classId, toClassId, key, options),
      done: (confirmed) => `Đã chuyển sang ${toClassId}${confirmed}.`,
      fallback: 'Không chuyển được. Ghi danh nguồn được giữ nếu thao tác thất bại.',
    });
  },

  /** Withdraws a learner, or reserves their place. Grades, work and attendance stay. */
  confirmRosterChange(
    this: Portal,
    classId: Code,
    key: LearnerKey,
    status: EndStatus,
    texts: { readonly okText: string; readonly errText: string; readonly shown?: Status },
  ): Promise<void> {
    return send(this, {
      classId,
      key,
      shown: texts.shown,
      asked: status,
      content: [status, classId, key],
      ask: (data, options) => data.unenrollStudent(classId, key, status, options),
      done: () => texts.okText,
      fallback: texts.errText,
    });
  },

  /** It only informs: whether there is a seat is for the server to say. */
  enrollSeatLabel(this: Portal): string {
    const { classEditCode: code, fbRosterClass, fbRoster, rosterReadError } = this.state;
    if (!code) return 'Chọn lớp nguồn trước.';
    if (fbRosterClass !== code || !fbRoster) return 'Đang đọc sĩ số…';
    if (rosterReadError) return unreadRoster(code);
    const capacity = this.lastKnownClass(code)?.capacity;
    return `Lớp ${code}: ${fbRoster.length} đang học ${capacity ? `/ ${capacity} sức chứa` : '· chưa cấu hình sức chứa'}.`;
  },
};
