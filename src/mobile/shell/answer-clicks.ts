import { fields } from '../../common/record';
import type { Params } from '../../runtime/phone';
import type { Clicks } from '../screens/screen';
import { notifyFailure } from '../ui/notice';
import { mayNavigate } from './drafts';
import { refuseDraft, type Shell } from './shell';

/** The buttons that do the same on the phone and in the read-only window. */
export function commonClicks(shell: Shell): Clicks {
  return {
    'data-back': ({ runtime }) => mayNavigate(shell, () => runtime.back()),
    'data-child': ({ runtime, value: uid }) =>
      mayNavigate(shell, () => {
        refuseDraft(runtime);
        runtime.selectChild(uid).catch(notifyFailure);
      }),
  };
}

/** Of the attributes that a button carries, the first one that the tables know decides. */
export function answerClicks({ app, runtime }: Shell, tables: readonly Clicks[]): void {
  const answers = tables.flatMap((clicks) => Object.entries(clicks));
  app.addEventListener('click', async (event) => {
    const button = event.target instanceof Element ? event.target.closest('button') : null;
    const found = answers.find(([attribute]) => button?.hasAttribute(attribute));
    if (!button || !found) return;
    const [attribute, answer] = found;
    try {
      await answer({ app, runtime, button, value: button.getAttribute(attribute) ?? '' });
    } catch (error) {
      notifyFailure(error);
    }
  });
}

export function paramsOf({ dataset }: HTMLButtonElement): Params {
  return fields(JSON.parse(dataset.params || '{}'));
}
