import type { Notice } from '../kit/notice';
import type { Portal } from '../portal';

interface State {
  /** How the last write ended. Sessions are changed from several pages, so it floats over whichever is in view. */
  readonly schedNotice: Notice | null;
}

export const state: State = { schedNotice: null };

export const shows = (page: Portal): boolean => page.state.schedNotice !== null;

export const entered = (page: Portal): void => page.setState(state);

export function bindings(page: Portal) {
  const { schedNotice } = page.state;
  return { sessionNews: schedNotice && { ...schedNotice, dismiss: () => page.setState(state) } };
}
