import { text } from '../../../common/text';

const MOST = 4000;

/**
 * The server cuts a longer text, and a field with a `maxlength` would cut what is pasted, both without a word. So the
 * fields of a lesson's texts take all, and the press is refused.
 */
export function refuseLong(texts: object): void {
  const long = Object.values(texts)
    .map(text)
    .find(({ length }) => length > MOST);
  if (long) throw new Error(`Mỗi ô tối đa ${MOST} ký tự, ô “${long.slice(0, 30)}…” có ${long.length}.`);
}
