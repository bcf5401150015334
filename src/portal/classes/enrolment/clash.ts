/*
 * Turns a refused write into a dialog that lists the clashes and lets the user send the write
 * again, continue an unfinished check, or go back. askClash stores the warning with its retry
 * callback in clashAsk and opens the dialog; clashGo hands the stored key to that callback.
 * clashContinue asks for a new preview and replaces lines, scope, key and continuation together,
 * so the key that is sent belongs to the lines on screen. Closing the dialog drops clashAsk.
 */
import { fields as fieldsOf } from '../../../common/record';
import type { ClashWarning, EnrollPreviewRow, EnrollWarning } from '../../../provider/contract';
import { begin, load, reasonOf } from '../../kit/load';
import type { Dialogs, Modal, Portal } from '../../portal';
import { clashEnrollView, sessionClashes, uncheckedError, uncheckedReason, warningKey } from './clash-lines';

/**
 * Limits only what bindings hands to the dialog; the state keeps the whole list, so `more` can
 * count the rest.
 */
const MAX_LINES = 40;

/** Where a check that could not read the whole timetable goes on. */
type Continuation = Pick<
  EnrollWarning,
  'classId' | 'fromClassId' | 'personKey' | 'name' | 'through' | 'checkedTo'
>;

interface ClashAsk {
  readonly lead: string;
  readonly lines: readonly string[];
  readonly scope: string;
  readonly key: string;
  readonly cont: Continuation | null;
  readonly contBusy: boolean;
  /** The dialog whose write was refused. Whoever declines will want to choose another hour or class there. */
  readonly askedFrom: Modal | '';
  /** Sends the refused write again. Whoever asked closes this dialog when that write ends. */
  readonly retry: (key: string) => void;
}

interface State {
  readonly clashAsk: ClashAsk | null;
}

export const state: State = { clashAsk: null };

/**
 * clashContinue begins its load under this counter and askClash raises it, because show writes
 * back the whole earlier ask and a late answer would otherwise replace a newer warning.
 */
export const fields = { _clashReq: 0 };

export const dialogs: Dialogs<'clash'> = {
  clash: {
    title: 'Cảnh báo trùng lịch học viên',
    lead: 'Chưa ghi gì. Xem các buổi trùng rồi quyết định.',
    size: 's',
    kicker: 'Lớp & ghi danh',
    tone: 'warn',
    leadsBackTo: ({ state: { clashAsk } }) => clashAsk?.askedFrom ?? '',
    closed: () => ({ clashAsk: null }),
  },
};

/**
 * Only the `clash` flag is tested; the shape of the remaining details is taken from the type.
 */
const isWarning = (details: unknown): details is ClashWarning => Boolean(fieldsOf(details).clash);

export const methods = {
  clashOf(error: unknown): ClashWarning | null {
    const { details } = fieldsOf(error);
    return isWarning(details) ? details : null;
  },

  /** Shows the warning in the place of the open dialog. Answers false when the error is no such warning. */
  askClash(this: Portal, error: unknown, retry: ClashAsk['retry']): boolean {
    const warning = this.clashOf(error);
    if (!warning) return false;
    const isEnrolment = warning.kind === 'enroll';
    // Read before openModal changes it. When a retry is refused again, the open dialog is already
    // `clash`, so askedFrom is carried over from the previous ask; otherwise the way back would
    // lead to this same dialog.
    const { modal, clashAsk } = this.state;
    this._clashReq += 1;
    // Only an enrolment warning with `complete` exactly false can be continued; a missing
    // `complete` gives no continuation.
    this.setState({
      clashAsk: {
        ...(isEnrolment ? clashEnrollView(warning) : sessionClashes(warning)),
        lead: reasonOf(error, ''),
        key: warning.ack || warning.key || '',
        cont: isEnrolment && warning.complete === false ? warning : null,
        contBusy: false,
        askedFrom: modal === 'clash' ? (clashAsk?.askedFrom ?? '') : modal,
        retry,
      },
    });
    this.openModal('clash');
    return true;
  },

  clashGo(this: Portal): void {
    const { clashAsk } = this.state;
    // The key may be empty, in which case the retry goes out without a confirmation.
    if (!this.modalBusy()) clashAsk?.retry(clashAsk.key);
  },

  /** The server reads from today again, so a clean later part never hides an earlier clash. */
  async clashContinue(this: Portal): Promise<void> {
    const asked = this.state.clashAsk;
    if (!asked?.cont || asked.contBusy) return;
    const { cont } = asked;
    // Patches the ask as it was at the start, so a patch that leaves out contBusy also sets it
    // back to false. If the dialog was closed meanwhile, clashAsk is null and stays null.
    const show = (patch: Partial<ClashAsk>) =>
      this.setState(({ clashAsk }) => ({ clashAsk: clashAsk && { ...asked, ...patch } }));
    show({ contBusy: true });
    await load(
      begin(this, '_clashReq'),
      (data) => data.enrollPreview(cont.classId, [cont.personKey], '', cont.through, cont.fromClassId),
      {
        // One learner was asked about, so only the first row counts. A missing row is treated like
        // one that is not `ok`: the old lines, key and continuation stay, and the scope says that
        // the check did not succeed.
        done: ({ rows: [row] }) =>
          show(
            row?.status === 'ok'
              ? continued(asked.lead, cont, row)
              : { scope: `${asked.scope} Kiểm tiếp: ${uncheckedReason(row)}` },
          ),
        failed: (error) => show({ scope: `${asked.scope} ${uncheckedError(error)}` }),
      },
    );
  },
};

/**
 * Gives the part of the ask that a successful check replaces; askedFrom and retry stay as they
 * were.
 */
function continued(lead: string, cont: Continuation, row: EnrollPreviewRow): Partial<ClashAsk> {
  const { lines, scope } = clashEnrollView({ ...row, name: cont.name });
  const { complete, total, through = '', checkedTo = '' } = row;
  const isOpen = complete === false;
  // `total` goes first because `lines` may hold a closing line that is no clash: 1 conflict out of
  // 10 gives 2 lines, but the sentence must say 10.
  const found = `Học viên ${cont.name} trùng lịch ${total || lines.length} buổi${isOpen ? ' (chưa kiểm đủ)' : ''} — xem và xác nhận để tiếp tục.`;
  // Finding nothing in a part of the timetable proves nothing about the rest, so the earlier lead
  // stays until the check is complete.
  const clean = isOpen ? lead : 'Đã kiểm hết lịch: không trùng.';
  return {
    lead: lines.length > 0 ? found : clean,
    lines,
    scope,
    key: warningKey(row),
    cont: isOpen ? { ...cont, through, checkedTo } : null,
  };
}

export const shows = (page: Portal): boolean => page.state.modal === 'clash';

export function bindings(page: Portal) {
  // Without an ask, `clash` is null. hasLines and `more` are taken from the whole list, not from
  // the part that is cut off for display.
  const { clashAsk } = page.state;
  return {
    clash: clashAsk && {
      ...clashAsk,
      hasLines: clashAsk.lines.length > 0,
      lines: clashAsk.lines.slice(0, MAX_LINES),
      more: Math.max(0, clashAsk.lines.length - MAX_LINES),
      busy: page.modalBusy(),
      confirm: () => page.clashGo(),
      checkOn: () => page.clashContinue(),
    },
  };
}
