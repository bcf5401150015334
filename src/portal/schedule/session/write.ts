import type { Change } from '../../../common/edits';
import { text } from '../../../common/text';
import type {
  DataOperations,
  Retryable,
  ScheduleAnswer,
  SessionCancelInput,
  SessionCreateInput,
  SessionMoveInput,
} from '../../../provider/contract';
import type { Session } from '../../../records';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { writeError } from '../draft';
import { returnTo, sessionWritten } from './outcome';

type Write =
  | { readonly op: 'create'; readonly payload: SessionCreateInput }
  | { readonly op: 'move'; readonly payload: SessionMoveInput }
  | { readonly op: 'cancel'; readonly payload: SessionCancelInput };

/** What the stored session says by now otherwise than the dialog. One that is yet to be made has no id. */
type Changes = (
  data: DataOperations,
  sessionId: Session['id'] | '',
  isWritten: boolean,
) => Promise<readonly Change[]>;

export const state = {
  schedBusy: false,
  /** Why the session's form or its cancelling was refused. */
  sessError: '',
};

export const methods = {
  /** `ack` confirms the learners' clashes that the last try was refused for. */
  async schedWrite(this: Portal, write: Write, okText: string, changes?: Changes, ack = ''): Promise<void> {
    const dialog = write.op === 'cancel' ? 'sessionCancel' : 'session';
    await save(this, {
      busy: 'schedBusy',
      prefix: 's',
      content: write,
      changes: async (data, { op, payload }, isWritten) =>
        (await changes?.(data, op === 'create' ? '' : payload.sessionId, isWritten)) ?? [],
      corrects: (wanted, stored) =>
        wanted.op === 'create' ? moveOf(wanted.payload, text(stored.id)) : wanted,
      ask: (data, wanted, { opId }) => {
        this.setState({ sessError: '', schedNotice: null });
        return send(data, wanted, { opId, ...(ack && { ackClash: ack }) });
      },
      done: () => sessionWritten(this, dialog, okText),
      failed: (error) => {
        if (this.askClash(error, (key) => this.schedWrite(write, okText, changes, key))) return;
        const sessError = writeError(error);
        if (returnTo(this, dialog, sessError)) this.setState({ sessError });
      },
      reread: () => this.loadSessions('a write'),
    });
  },
};

/** The session was created after all, and something else is wanted now. */
const moveOf = (wanted: SessionCreateInput, sessionId: string): Write => ({
  op: 'move',
  payload: { ...wanted, roomId: wanted.roomId ?? '', sessionId },
});

function send(data: DataOperations, write: Write, attempt: Retryable): Promise<ScheduleAnswer> {
  if (!data.sessionCreate)
    throw new Error('Chưa thực hiện được thao tác này: phần xử lý phía máy chủ chưa sẵn sàng.');
  if (write.op === 'create') return data.sessionCreate({ ...write.payload, ...attempt });
  if (write.op === 'move') return data.sessionMove({ ...write.payload, ...attempt });
  if (write.op === 'cancel') return data.sessionCancel({ ...write.payload, ...attempt });
  throw new Error('Thao tác lịch không hợp lệ.');
}
