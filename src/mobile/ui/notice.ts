import { failureWords } from '../../common/outcome';

let timer: ReturnType<typeof setTimeout> | undefined;

/** Shows a line over the page for four seconds; an empty one hides it at once. */
export function notify(message: string): void {
  const line = document.getElementById('toast');
  if (!line) return;
  clearTimeout(timer);
  line.textContent = message;
  raise(line);
  line.classList.toggle('on', message !== '');
  if (message) timer = setTimeout(() => line.classList.remove('on'), 4000);
}

/** Lifts the toast above an open dialog. Older browsers cannot, and show it behind the dialog. */
function raise(line: HTMLElement): void {
  if (!('showPopover' in line)) return;
  line.popover = 'manual';
  line.hidePopover();
  line.showPopover();
}

export function messageOf(error: unknown, otherwise = 'Chưa thực hiện được. Thử lại.'): string {
  return failureWords(error) || otherwise;
}

export function notifyFailure(error: unknown): void {
  notify(messageOf(error));
}
