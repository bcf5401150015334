/** What the builder and the library both ask of the course catalogue. */

import type { LibraryItem, Listing } from '../../provider/shared-demo/protocol';
import { html } from '../ui/html';
import { runtime } from './connection';

interface Refusals {
  /** The catalogue changed between two pages. */
  readonly changed: string;
  readonly incomplete: string;
}

/** Every file of a session: those of one activity may stand on two pages. */
export async function wholeSession(
  given: Listing,
  askPage: (page: number) => Promise<Listing>,
  refusals: Refusals,
): Promise<LibraryItem[]> {
  const items: LibraryItem[] = [];
  for (let page = 1; page <= Math.max(1, given.pages ?? 1); page++) {
    const listing = page === (given.page ?? 1) ? given : await askPage(page);
    if (listing.total !== given.total) throw new Error(refusals.changed);
    items.push(...(listing.items ?? []));
  }
  const distinct = new Set(items.map(({ id }) => id)).size;
  if (items.length !== given.total || distinct !== items.length) throw new Error(refusals.incomplete);
  return items;
}

export interface ReceivingClass {
  readonly id: string;
  readonly label: string;
}

/** A substitute teaches one session of a class, and hands it no materials. */
export async function receivingClasses(programId: string): Promise<ReceivingClass[]> {
  const classes = await runtime().read('myClasses');
  return classes
    .filter((row) => row.programId === programId && !row.sessionOnly)
    .map(({ id, code }) => ({ id, label: code || id }));
}

export function classOptions(classes: readonly ReceivingClass[]) {
  return html`<option value="">Chọn lớp</option>
    ${classes.map(({ id, label }) => html`<option value="${id}">${label}</option>`)}`;
}

export const isSlideDeck = (name: string): boolean => /\.pptx?$/i.test(name);
