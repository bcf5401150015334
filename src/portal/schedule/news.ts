import type { Notice } from '../kit/notice';
import type { Portal } from '../portal';

interface State {
  /** How the last write ended. Sessions are changed from several pages, so it floats over whichever is in view. */
  readonly schedNews: Notice | null;
}

export const state: State = { schedNews: null };

export const shows = (page: Portal): boolean => page.state.schedNews !== null;

export const entered = (page: Portal): void => page.setState(state);

export function bindings(page: Portal) {
  const { schedNews } = page.state;
  return { sessionNews: schedNews && { ...schedNews, dismiss: () => page.setState(state) } };
}
