import type { FamilyLink } from '../../records';
import type { Loose } from '../record';
import { text } from '../text';

/**
 * Whom a family link joins: `u:` and a uid, `p:` and the id of a people record, or nothing. A contact link has no uid in
 * its fields, so that it lets nobody read; an account on one of its sides stands only in its id.
 */
export function linkSides(link: Loose<FamilyLink>): { parent: string; student: string } {
  const id = text(link.id);
  const [parentRecord, studentRecord] = [text(link.parentPersonId), text(link.studentPersonId)];
  const parentUid = text(link.parentUid) || between(id, 'pl_u', `__p${studentRecord}`);
  const studentUid = text(link.studentUid) || between(id, `pl_p${parentRecord}__u`, '');
  const keyOf = (record: string, uid: string) => (record ? `p:${record}` : uid && `u:${uid}`);
  return { parent: keyOf(parentRecord, parentUid), student: keyOf(studentRecord, studentUid) };
}

/** The uids and record ids on its two sides. */
export function linkedIds(link: Loose<FamilyLink>): string[] {
  return Object.values(linkSides(link)).flatMap((key) => key.slice(2) || []);
}

function between(id: string, start: string, end: string): string {
  return id.startsWith(start) && id.endsWith(end) ? id.slice(start.length, id.length - end.length) : '';
}
