/** Learners with what may be done to their enrolment, for the part `learner-rows`. Most changes ask first, on the row. */
import type { RosterRow } from '../../../provider/contract';
import type { Portal } from '../../portal';

export const learnerKey = ({ key, personId, uid }: RosterRow): string =>
  key || (personId ? `person:${personId}` : uid);

const labels = {
  withdrawn: { button: 'Rút', confirm: 'Xác nhận rút' },
  reserved: { button: 'Bảo lưu', confirm: 'Xác nhận bảo lưu' },
  restore: { button: 'Khôi phục', confirm: 'Xác nhận khôi phục' },
} as const;

export interface Change {
  readonly kind: keyof typeof labels;
  /** Without one, the first click sends. */
  readonly question?: { readonly text: string; readonly decline: string };
  readonly send: () => void;
}

const focus = (id: string) => document.getElementById(id)?.focus({ preventScroll: id === 'oe-roster-start' });

export function learnerRow(page: Portal, row: RosterRow, state: string, changes: readonly Change[]) {
  const key = learnerKey(row);
  const { rosterAsk, enrollBusy } = page.state;
  const buttonId = ({ kind }: Change) => `oe-roster-${kind}-${key}`;
  const send = (change: Change) => {
    change.send();
    // The row is about to leave its list, and would take the keyboard's place with it.
    focus('oe-roster-start');
  };
  const ask = ({ kind }: Change) =>
    page.setState({ rosterAsk: `${kind}:${key}`, enrollNotice: null }, () => focus('oe-roster-decline'));
  const asked = changes.find(({ kind }) => rosterAsk === `${kind}:${key}`);
  return {
    key: row.enrollId,
    name: row.name,
    state,
    buttons: changes.map((change) => ({
      id: buttonId(change),
      label: labels[change.kind].button,
      isOff: enrollBusy,
      press: () => enrollBusy || (change.question ? ask : send)(change),
    })),
    question: asked?.question && {
      ...asked.question,
      confirm: labels[asked.kind].confirm,
      style: asked.kind === 'withdrawn' ? 'lms-btn-err' : 'lms-btn-navy',
      agree: () => send(asked),
      leave: () => page.setState({ rosterAsk: '' }, () => focus(buttonId(asked))),
    },
  };
}
