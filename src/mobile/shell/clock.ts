import { hasTurned } from '../../common/vietnam-time';
import type { SessionView } from '../../runtime/phone';
import type { Shell } from './shell';

/**
 * An app may stay open for days. It is painted anew when a day or a lesson has passed: while it is in sight, on the way
 * back to it, and before a tap leads from there to yesterday's lesson.
 */
export function followClock(
  shell: Shell,
  repaint: (how?: { readonly quietly: boolean }) => Promise<void>,
): void {
  const { app, runtime } = shell;
  // Some screens read no timetable; the last one still tells when something begins or ends.
  let lessons: readonly SessionView[] = [];
  const isOutdated = () => {
    const { sessions } = shell.model;
    if (sessions.length > 0) lessons = sessions;
    return hasTurned(shell.paintedAt, lessons);
  };
  const isFree = () => runtime.snapshot().user !== null && !runtime.isBusy() && !runtime.hasUnsavedChanges();

  let isPainting = false;
  async function look(): Promise<void> {
    if (document.hidden || isPainting || !isFree() || !isOutdated()) return;
    isPainting = true;
    await repaint({ quietly: true }).finally(() => {
      isPainting = false;
    });
  }
  setInterval(look, 30_000);
  document.addEventListener('visibilitychange', look);
  window.addEventListener('focus', look);
  // A screen that could not be read is read again.
  window.addEventListener('online', () => app.querySelector<HTMLElement>('[data-retry]')?.click());

  let isRepeated = false;
  async function press(event: MouseEvent): Promise<void> {
    const button =
      event.target instanceof Element && event.target.closest<HTMLElement>('main[aria-busy=false] [data-go]');
    if (isRepeated || !isFree() || !(isPainting || isOutdated())) return;
    if (!button) return look();
    event.preventDefault();
    event.stopImmediatePropagation();
    // Not quietly: on a slow line the tap must be seen to do something.
    const painted = repaint();
    const turn = shell.generation;
    await painted;
    // Whoever has gone elsewhere meanwhile no longer wants this.
    if (turn !== shell.generation) return;
    const alike = [...app.querySelectorAll<HTMLElement>('main [data-go]')].filter(
      ({ textContent }) => textContent === button.textContent,
    );
    const same = alike.find(({ dataset }) => dataset.params === button.dataset.params);
    // It may lead to another lesson now. What says something else is first to be read.
    const [only, another] = alike;
    isRepeated = true;
    (same ?? (another ? undefined : only))?.click();
    isRepeated = false;
  }
  app.addEventListener('click', press, true);
}
