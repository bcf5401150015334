import { empty } from '../ui/blocks';
import type { Html } from '../ui/html';
import type { Screen } from './screen';

/** Where a link leads whose screen this version of the app does not have. */
export const unknown: Screen = { title: 'Quilo', paint: unavailable };

export function unavailable(): Html {
  return empty('Màn thao tác này đang được chuyển sang giao diện mới. Chưa thể lưu từ bản này.');
}
