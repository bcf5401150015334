import { newId } from '../../../common/id';
import { fields as fieldsOf } from '../../../common/record';
import { text } from '../../../common/text';
import type {
  DataOperations,
  ScheduleAnswer,
  SessionCancelInput,
  SessionCreateInput,
  SessionMoveInput,
} from '../../../provider/contract';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { writeError } from '../draft';
import { returnTo, sessionWritten } from './outcome';

type Write =
  | { readonly op: 'create'; readonly payload: SessionCreateInput }
  | { readonly op: 'move'; readonly payload: SessionMoveInput }
  | { readonly op: 'cancel'; readonly payload: SessionCancelInput };

export const state = {
  schedBusy: false,
  /** Why the session's form or its cancelling was refused. */
  sessError: '',
};

export const fields = {
  /**
   * Outlives a failure even when the form is changed, unlike the kit's: a session whose answer was lost and whose time
   * was then corrected must not be created a second time.
   */
  _schedOpId: '',
};

export const methods = {
  /** `ack` confirms the learners' clashes that the last try was refused for. */
  async schedWrite(this: Portal, write: Write, okText: string, ack = ''): Promise<void> {
    const dialog = write.op === 'cancel' ? 'sessionCancel' : 'session';
    await save(this, {
      busy: 'schedBusy',
      content: write,
      ask: (data) => {
        this._schedOpId ||= newId('s', 6);
        this.setState({ sessError: '', schedNotice: null });
        return send(data, write, { opId: this._schedOpId, ...(ack && { ackClash: ack }) });
      },
      done: () => {
        this._schedOpId = '';
        sessionWritten(this, dialog, okText);
      },
      failed: (error) => {
        const sessError = writeError(error);
        if (/already-exists|operationId đã dùng/i.test(`${text(fieldsOf(error).code)} ${sessError}`)) {
          this._schedOpId = '';
          // The earlier try was stored after all: the week behind the dialog should show it.
          this.loadSessions();
        }
        if (this.askClash(error, (key) => this.schedWrite(write, okText, key))) return;
        if (returnTo(this, dialog, sessError)) this.setState({ sessError });
      },
    });
  },
};

function send(data: DataOperations, write: Write, attempt: { opId: string }): Promise<ScheduleAnswer> {
  if (!data.sessionCreate)
    throw new Error('Chưa thực hiện được thao tác này: phần xử lý phía máy chủ chưa sẵn sàng.');
  if (write.op === 'create') return data.sessionCreate({ ...write.payload, ...attempt });
  if (write.op === 'move') return data.sessionMove({ ...write.payload, ...attempt });
  if (write.op === 'cancel') return data.sessionCancel({ ...write.payload, ...attempt });
  throw new Error('Thao tác lịch không hợp lệ.');
}
