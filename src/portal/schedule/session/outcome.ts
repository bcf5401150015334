/** Where the end of a write is told: in its dialog, else on the page. */
import { notice } from '../../kit/notice';
import type { Modal, Portal } from '../../portal';

/** Closes the dialog that wrote, or the warning that stood in its place, and says what was done. */
export function sessionWritten(page: Portal, dialog: Modal, said: string): void {
  if ([dialog, 'clash'].includes(page.state.modal)) page.closeModal('done');
  page.setState({ schedNotice: notice(said), schedPick: null, schedEdit: null });
}

/** Answers whether the dialog is there to show a failure. Where it has gone, the page says it. */
export function returnTo(page: Portal, dialog: Modal, failure: string): boolean {
  const { modal } = page.state;
  if (modal === 'clash') page.openModal(dialog, () => page.markEdited());
  else if (modal !== dialog) page.setState({ schedNotice: notice(failure, 'danger') });
  return modal === 'clash' || modal === dialog;
}
