import { fields } from '../../common/record';
import type { DataOperations } from '../contract';
import type { Core, StoredRow } from './core';
import { page } from './paging';

/** A contact link names its people without an account, and the people page asks by their ids. */
const sides = ['parentUid', 'studentUid', 'parentPersonId', 'studentPersonId'];

/** Who is linked to whom. The links' writes stand in `family-links.ts`. */
export function familyReads(core: Core) {
  const { rights } = core;

  const links = (filters: unknown) => {
    const { status } = fields(filters);
    return core
      .rows('familyLinks')
      .map(handedLink)
      .filter((link) => !status || link.status === status);
  };

  return {
    myFamilyLinks: async () => rights.links(),
    async linksFor(uids) {
      if (!rights.identityAdmin()) return [];
      const wanted = new Set<unknown>(rights.identityIds(uids));
      return core.rows('familyLinks', (row) => sides.some((side) => wanted.has(row[side]))).map(handedLink);
    },
    listFamilyLinksPage: async (filters) => page(links(filters), filters),
    countFamilyLinks: async (filters) => links(filters).length,
  } satisfies Partial<DataOperations>;
}

/** Stored links say `revoked` where every screen asks for `ended`. */
export function handedLink(link: StoredRow): StoredRow {
  return link.status === 'revoked' ? { ...link, status: 'ended' } : link;
}
