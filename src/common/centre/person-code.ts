import { text } from '../text';

/** What came over from the centre's old lists has its code as its id. Any other id means nothing to people. */
export function personCode(code: unknown, id: string): string {
  return text(code) || (id.startsWith('cm-') ? id : '');
}
