import type { Portal } from '../portal';

export const state = {
  /** Set while an administrator looks after an entry of the home page's to-do lists on another page. */
  workBack: false,
};

export function bindings(page: Portal) {
  const { page: now, workBack } = page.state;
  return {
    workBackOn: workBack && now !== 'adminHome' && page.isAdminNow(),
    onWorkBack: () =>
      page.setState({ page: 'adminHome', workBack: false, ...page.droppedDialog() }, () =>
        page.loadAllWork(),
      ),
  };
}
