import { filled, type Loose, type Rows } from '../../common/record';
import { text } from '../../common/text';
import { initials } from '../../common/words';
import type { FamilyLink } from '../../records';

/** The page adds the child's name once it knows it. */
type Link = Loose<FamilyLink> & { readonly childName?: unknown };

export function initialsOf(name: unknown): string {
  return initials(name) || '?';
}

/** Only an active link lets a parent see the child. */
export function activeLinks<Row extends Link>(links: Rows<Row>): Row[] {
  return filled(links).filter((link) => link.studentUid && link.status === 'active');
}

function activeUids(links: Rows<Link>): readonly string[] {
  return activeLinks(links).map((link) => text(link.studentUid));
}

export function pickChildUid(links: Rows<Link>, savedUid: unknown): string {
  const uids = activeUids(links);
  return uids.find((uid) => uid === text(savedUid)) ?? uids[0] ?? '';
}

/** What to do when another window of the parent has chosen a child. Nothing is written back. */
export function remoteChildAction(
  remoteUid: unknown,
  localUid: unknown,
  links: Rows<Link>,
): { action: 'keep' | 'clear' } | { action: 'load'; uid: string } {
  const remote = text(remoteUid);
  const local = text(localUid);
  if (!remote || !activeUids(links).includes(remote)) return { action: local ? 'clear' : 'keep' };
  return remote === local ? { action: 'keep' } : { action: 'load', uid: remote };
}

interface ChildChip {
  readonly uid: string;
  readonly name: string;
  readonly initials: string;
  readonly selected: boolean;
}

export function childChips(links: Rows<Link>, selectedUid: unknown): ChildChip[] {
  const chips = new Map<string, ChildChip>();
  for (const link of activeLinks(links)) {
    const uid = text(link.studentUid);
    // A uid says nothing to a parent, so it never stands in for the name.
    const name = text(link.childName) || 'Đang tải tên';
    if (!chips.has(uid))
      chips.set(uid, { uid, name, initials: initialsOf(name), selected: uid === text(selectedUid) });
  }
  return [...chips.values()];
}

export function rowsForChild<Row extends { readonly studentUid?: unknown }>(
  rows: Rows<Row>,
  childUid: unknown,
): Row[] {
  const uid = text(childUid);
  return uid ? filled(rows).filter((row) => text(row.studentUid) === uid) : [];
}

export function linksState(links: Rows<Link>): 'loading' | 'empty' | 'ready' {
  if (!links) return 'loading';
  return activeLinks(links).length ? 'ready' : 'empty';
}

interface ChildData {
  readonly childUid?: unknown;
  readonly opsErr?: unknown;
  readonly workErr?: unknown;
  readonly classes?: unknown;
  readonly assignments?: unknown;
  readonly attendance?: unknown;
}

export function childDataState(data: ChildData): 'idle' | 'error' | 'loading' | 'ready' {
  if (!data.childUid) return 'idle';
  if (data.opsErr || data.workErr) return 'error';
  return data.classes && data.assignments && data.attendance ? 'ready' : 'loading';
}

export function canMutateWork(role: unknown): boolean {
  return role === 'hv';
}

export function isPhPortal(page: unknown, role: unknown): boolean {
  return page === 'phHome' && role === 'ph';
}

export function childChipStyle(selected: unknown): string {
  const colours = selected
    ? 'background:var(--ql-teal);border-color:var(--ql-teal);color:var(--ql-white)'
    : 'background:var(--ql-white);border-color:var(--ql-line-strong);color:var(--ql-muted)';
  return `display:inline-flex;align-items:center;gap:8px;min-height:44px;padding:6px 16px 6px 8px;border:1.5px solid;border-radius:999px;font-weight:600;${colours}`;
}
