/** The script that only those who choose English fetch: the dictionary and its reader. */
import { entryOf } from '../../common/record';
import { onControls, rooms } from './english';
import { translator } from './translator';

export const translate = translator(Object.fromEntries(Object.values(rooms).flatMap(Object.entries)));

/** For a text that may mean something else on a button or beside a field. */
export function translateIn(element: Element, text: string): string {
  const word = entryOf(onControls, text.trim());
  const isOnControl = word && element.closest('button, label') && !element.closest('option, .badge');
  return isOnControl ? text.replace(text.trim(), () => word) : translate(text);
}
