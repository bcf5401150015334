/*
 * Answers the clicks of the read-only shell from one list of handler tables: the ones it shares
 * with the phone shell, its own, and those that the screens bring. Its own `data-go` handler sends
 * buttons outside a `nav` through `navigateToRead`, which turns the write-only screens away with a
 * notice.
 */
import { openFile } from '../../mobile/files/open-file';
import type { Click, Clicks } from '../../mobile/screens/screen';
import { answerClicks, commonClicks, paramsOf } from '../../mobile/shell/answer-clicks';
import { mayNavigate } from '../../mobile/shell/drafts';
import { notify } from '../../mobile/ui/notice';
import { screenNamed } from '../../runtime/phone-screens';
import { screens } from '../screens';
import { navigateToRead } from './barriers';
import { render } from './paint';
import type { Shell } from './shell';

export function listenToClicks(shell: Shell): void {
  const own: Clicks = {
    'data-go': (click) => follow(shell, click),
    'data-signout': ({ runtime }) => runtime.signOut(),
    'data-retry': () => render(shell),
    'data-operational-retry': () => location.reload(),
    'data-cert-file': openCertificate,
  };
  answerClicks(shell, [
    commonClicks(shell),
    own,
    ...Object.values(screens).map(({ clicks }) => clicks ?? {}),
  ]);
}

/**
 * A button inside a `nav` opens a tab, which takes no params; elsewhere the params are read off
 * the button itself.
 */
function follow(shell: Shell, { runtime, button, value }: Click): void {
  const screen = screenNamed(value);
  if (button.closest('nav')) mayNavigate(shell, () => runtime.openTab(screen));
  else navigateToRead(shell, screen, paramsOf(button));
}

/** The cloud needs the whole record. It is listed afresh, so that a file which was replaced meanwhile opens too. */
async function openCertificate({ runtime: { read }, value: id }: Click): Promise<void> {
  // An id that is no longer listed skips the second read and ends in the same notice as a record
  // without a file that opens.
  const listed = (await read('listCertificates', {})).find((row) => row.id === id);
  if (!listed || !openFile(await read('openCertificate', listed))) notify('Chưa có tệp chứng nhận.');
}
