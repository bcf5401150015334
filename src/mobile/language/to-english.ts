/** The script that only those who choose English fetch: the dictionary and its reader. */
import { entryOf } from '../../common/record';
import { meaningsByPlace, rooms } from './english';
import { translator } from './translator';

export const translate = translator(Object.fromEntries(Object.values(rooms).flatMap(Object.entries)));

/** No text has it, so it comes through a translation as it went in. */
const placeholder = '\uE000';

/** Translates what stands around somebody's own words. "Trang" is a name as well as a page. */
export function translateAround(text: string, ownWords: string): string {
  const at = text.lastIndexOf(ownWords);
  if (at < 0) return translate(text);
  const frame = text.slice(0, at) + placeholder + text.slice(at + ownWords.length);
  return translate(frame).replace(placeholder, () => ownWords);
}

/** For a text that names somebody, or may mean something else where it stands. */
export function translateIn(element: Element, text: string): string {
  const ownWords = element.getAttribute('data-own-words');
  if (ownWords) return translateAround(text, ownWords);
  const core = text.trim();
  for (const [selector, words] of meaningsByPlace) {
    const word = entryOf(words, core);
    if (word && element.closest(selector)) return text.replace(core, () => word);
  }
  return translate(text);
}
