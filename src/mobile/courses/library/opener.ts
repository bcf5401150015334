/** All of the course library that a phone starts with. The dialog is for staff alone, who fetch it with their first press. */

import { loadScript } from '../../lessons/load-script';
import { notifyFailure } from '../../ui/notice';

document.addEventListener('click', ({ target }) => {
  const trigger = target instanceof Element && target.closest<HTMLElement>('[data-course-library]');
  if (trigger && globalThis.QuiloSharedDemo) open(trigger).catch(notifyFailure);
});

async function open(trigger: HTMLElement): Promise<void> {
  if (!globalThis.QuiloCourseLibraryDialog) await loadScript('course-library-dialog');
  await globalThis.QuiloCourseLibraryDialog?.open(trigger);
}
