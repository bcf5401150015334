/** Two of the four barriers against a write. The style rules hide the ways to one, and the provider refuses it. */
import { navigate } from '../../mobile/shell/drafts';
import { notify } from '../../mobile/ui/notice';
import type { Params } from '../../runtime/phone';
import type { ScreenName } from '../../runtime/phone-screens';
import { writeOnlyScreens } from '../write-only';
import type { Shell } from './shell';

const readOnly = 'Ứng dụng đang ở chế độ xác minh chỉ đọc. Không thể lưu hoặc thay đổi dữ liệu.';

export function navigateToRead(shell: Shell, screen: ScreenName, params: Params): void {
  if (writeOnlyScreens.includes(screen)) notify(readOnly);
  else navigate(shell, screen, params);
}

/** To be installed before every other listener to a submit: none of them hears of an editor's form. */
export function blockSubmissions(app: HTMLElement): void {
  const block = (event: Event) => {
    if (!(event.target instanceof Element) || !event.target.closest('form[data-editor]')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    notify(readOnly);
  };
  app.addEventListener('submit', block, true);
}
