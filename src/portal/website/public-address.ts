import { trimmed } from '../../common/text';

/**
 * A stored address becomes a link only when it is https or a file of the website's own; otherwise it is empty. `blob:` is
 * a draft's file that the preview has fetched.
 */
export function publicAddress(stored: unknown): string {
  const address = trimmed(stored);
  return /^(?:https:\/\/\S+|blob:\S+|\.\/assets\/[\w./-]+)$/i.test(address) ? address : '';
}
