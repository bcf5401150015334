import { entryOf } from '../../../common/record';
import type { Dialog, DialogKind, Portal } from '../../portal';

/** `grade:` of `grade:A1`; the rest is the id of the record that the dialog is about. */
const kindOf = (modal: string): string => modal.replace(/:.*/s, ':');
export const dialogId = (modal: string): string => modal.slice(kindOf(modal).length);

/** For a dialog's own feature: `export const shows = opens('session');` */
export function opens(...wanted: readonly DialogKind[]): (page: Portal) => boolean {
  return ({ state }) => wanted.some((kind) => kind === kindOf(state.modal));
}

/** A dialog as its feature declares it. */
export const dialogFor = (page: Portal, modal: string): Dialog | undefined =>
  entryOf(page.allDialogs(), kindOf(modal));

export const openDialog = (page: Portal): Dialog | undefined => dialogFor(page, page.state.modal);

export function openKind(page: Portal): DialogKind | undefined {
  const isKnown = (kind: string): kind is DialogKind => Object.hasOwn(page.allDialogs(), kind);
  return [kindOf(page.state.modal)].find(isKnown);
}

export function headingOf(page: Portal) {
  const { title = '', lead = '', size = 'm', kicker = '', tone = '' } = openDialog(page) ?? {};
  const read = (words: string | ((page: Portal) => string)) =>
    typeof words === 'string' ? words : words(page);
  return { title: read(title), lead: read(lead), size, kicker, tone: read(tone) };
}

type Flags = {
  readonly [Kind in DialogKind as `modalIs${Capitalize<Kind extends `${infer Name}:` ? Name : Kind>}`]: boolean;
};

/** `modalIsSession` and its like: which form stands in the dialog. One about a record needs that record's id. */
export function kindFlags(page: Portal): Flags;
export function kindFlags(page: Portal): object {
  const { modal } = page.state;
  const open = modal.endsWith(':') ? '' : kindOf(modal);
  const flagOf = (kind: string) => `modalIs${kind.charAt(0).toUpperCase()}${kind.slice(1).replace(':', '')}`;
  return Object.fromEntries(Object.keys(page.allDialogs()).map((kind) => [flagOf(kind), kind === open]));
}
