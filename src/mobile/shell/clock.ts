import { hasTurned } from '../../common/vietnam-time';
import type { SessionView } from '../../runtime/phone';
import type { Shell } from './shell';

/**
 * An app may stay open for days. It is painted anew when a day or a lesson has passed: while it is in sight, on the way
 * back to it, and before a tap there counts, which would open yesterday's lesson.
 */
export function followClock(shell: Shell, repaint: () => Promise<void>): void {
  const { app, runtime } = shell;
  // Some screens read no timetable; the last one still tells when something begins or ends.
  let lessons: readonly SessionView[] = [];
  const isDue = () => {
    const { sessions } = shell.model;
    if (sessions.length > 0) lessons = sessions;
    const isTaken = document.hidden || runtime.isBusy() || runtime.hasUnsavedChanges();
    return runtime.snapshot().user !== null && !isTaken && hasTurned(shell.paintedAt, lessons);
  };

  let painting: Promise<void> | undefined;
  const look = () => {
    if (!painting && isDue())
      painting = repaint().finally(() => {
        painting = undefined;
      });
    return painting;
  };
  setInterval(look, 30_000);
  document.addEventListener('visibilitychange', look);
  window.addEventListener('focus', look);

  let isRepeated = false;
  async function press(event: MouseEvent): Promise<void> {
    const button = event.target instanceof Element && event.target.closest<HTMLElement>('main button');
    const repainted = isRepeated ? undefined : look();
    if (!button || !repainted) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    const { textContent: words } = button;
    await repainted;
    // It may lead to another lesson now. What says something else is first to be read.
    const there = button.isConnected ? [button] : [...app.querySelectorAll<HTMLElement>('main button')];
    const [same, another] = there.filter(({ textContent }) => textContent === words);
    isRepeated = true;
    if (!another) same?.click();
    isRepeated = false;
  }
  app.addEventListener('click', press, true);
}
