/** An old dated session that names no lesson gets its number before its log can be written. */

import { text } from '../../../common/text';
import { dayFirst } from '../../../common/words';
import type { DataOperations, Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { numberTaken, sessionsWithNumber } from '../../kit/class-sessions';
import { form } from '../../kit/form';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';

interface State {
  readonly logcSession: Row<Session> | null;
  readonly logcErr: string;
  readonly logcBusy: boolean;
}

export const state: State = { logcSession: null, logcErr: '', logcBusy: false };

export const dialogs: Dialogs<'logContent'> = {
  logContent: {
    title: 'Chọn nội dung buổi',
    lead: 'Buổi cũ chưa gắn số nội dung — chọn trước khi ghi nhật ký.',
    size: 's',
    kicker: 'Giảng dạy',
    fill: () => choice.fill(),
    closed: () => ({ logcSession: null }),
  },
};

export const shows = opens('logContent');

const choice = form({ no: 'oe-logc-no' });

export const methods = {
  openLogContent(this: Portal, session: Row<Session>): void {
    this.setState({ logcSession: session, logcErr: '' });
    this.openModal('logContent');
  },

  async logcSave(this: Portal): Promise<void> {
    const { logcSession: session } = this.state;
    const no = choice.read().no.trim();
    if (!session) return;
    // Past the catalogue's end the session's page would show, and write to, the last lesson.
    if (!/^\d+$/.test(no) || Number(no) > (lastLessonOf(this, session) || Number.POSITIVE_INFINITY)) {
      this.setState({ logcErr: 'Chọn số buổi nội dung theo mục lục khóa (không tự đoán).' });
      return choice.refuse('no');
    }
    await save(this, {
      busy: 'logcBusy',
      // As it is stored: beside "07" the 7 would be a colleague's.
      content: { no: text(Number(no)) },
      // An administrator may have chosen another one in the meantime.
      changes: async (data, typed, isWritten) => {
        const now = await data.sessionById(session.id);
        const changes = choice.changes(typed, { no: now?.contentSessionNo }, isWritten);
        if (changes.length === 0) await refuseTaken(data, session, Number(typed.no));
        return changes;
      },
      ask: (data, typed, { opId }) => data.sessionSetContent(session.id, Number(typed.no), opId),
      done: ({ contentSessionNo }) =>
        this.openRecordFromSched({ ...session, contentSessionNo: contentSessionNo ?? Number(no) }),
      failed: (error) => this.setState({ logcErr: this.staffOpNotice(error, 'Chưa gắn được nội dung.') }),
    });
  },
};

/** The server knows only the numbers of the sessions that take place. A cancelled one with records is made up instead. */
async function refuseTaken(data: DataOperations, { id, classId }: Row<Session>, no: number): Promise<void> {
  const sessions = await sessionsWithNumber(data, text(classId));
  const others = sessions.filter(
    (other) => other.id !== id && other.contentSessionNo === no && !other.makeupBy,
  );
  const missed = others.find(({ status }) => status === 'cancelled');
  if (missed)
    throw new Error(
      `Buổi ${no} ngày ${dayFirst(missed.date)} đã nghỉ nhưng có điểm danh hoặc nhật ký. Hủy buổi này, rồi tạo buổi bù từ buổi đã nghỉ.`,
    );
  if (others.length > 0) throw new Error(numberTaken(no));
}

function lastLessonOf(page: Portal, session: Row<Session> | null) {
  const rules = globalThis.OESessions;
  return rules?.catalogSessionMax(rules.rowsForProgram(page.classOf(session?.classId)?.programId));
}

export function updated(page: Portal): void {
  page.ensureClasses([page.state.logcSession?.classId]);
}

export function bindings(page: Portal) {
  const { logcSession: session, logcErr: error, logcBusy: busy } = page.state;
  const most = lastLessonOf(page, session);
  return {
    contentChoice: session && {
      classId: session.classId,
      day: dayFirst(session.date),
      hint: most
        ? `Khóa của lớp có ${most} buổi theo mục lục. Không chọn được số đã gắn cho buổi khác của lớp.`
        : 'Nhập số buổi nội dung theo lộ trình của lớp.',
      error,
      busy,
      save: () => page.logcSave(),
    },
  };
}
