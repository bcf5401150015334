import { entryOf, isRecord, list } from '../record';

/** Whether the page opens only to some roles, and so is no part of the website. */
export function isListed(pageRoles: unknown, page: unknown): boolean {
  return isRecord(pageRoles) && Boolean(entryOf(pageRoles, page));
}

export function rolesOf(pageRoles: unknown, page: unknown): readonly unknown[] {
  return isRecord(pageRoles) ? list(entryOf(pageRoles, page)) : [];
}
