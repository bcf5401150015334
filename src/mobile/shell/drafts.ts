import { fields } from '../../common/record';
import type { Params } from '../../runtime/phone';
import type { ScreenName } from '../../runtime/phone-screens';
import { askToDiscard } from '../ui/discard';
import { notifyFailure } from '../ui/notice';
import type { Shell } from './shell';

/** Every way of leaving a screen goes through here: it asks before a draft is thrown away. */
export function mayNavigate(shell: Shell, action: () => void): void {
  try {
    action();
  } catch (error) {
    if (fields(error).code === 'unsaved') {
      ask(shell, action);
    } else {
      notifyFailure(error);
    }
  }
}

export function navigate(shell: Shell, screen: ScreenName, params: Params = {}): void {
  mayNavigate(shell, () => shell.runtime.go(screen, params));
}

/** A refused form in which nobody has typed is only kept from being painted over. */
export function losesNothing({ app }: Shell): boolean {
  return app.querySelector('form[data-held]') !== null;
}

function ask(shell: Shell, action: () => void): void {
  shell.stay();
  const discard = () => {
    try {
      shell.runtime.discard();
      action();
    } catch (error) {
      notifyFailure(error);
    }
  };
  if (losesNothing(shell)) discard();
  else shell.stay = askToDiscard(shell.app, () => {}, discard);
}
