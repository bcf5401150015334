import { entryOf, filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { ShortUser, UserRow } from '../../../provider/contract';
import type { User } from '../../../records';
import { type Asked, claim, whileSignedIn } from '../../kit/asking';
import { load } from '../../kit/load';
import type { Patch, Portal } from '../../portal';

type Uid = User['uid'];

/** `khongDocDuoc`: the account is gone, or not for this user to read. */
export type KnownUser = UserRow & { readonly khongDocDuoc?: true };

interface State {
  /** The name book: the accounts that some list has answered or some screen has asked for. */
  readonly fbUserMap: Readonly<Record<Uid, KnownUser>>;
}

export const state: State = { fbUserMap: {} };

interface Fields {
  readonly _dangHoiUid: Asked;
  readonly _namesDue: Set<Uid>;
}

export const fields: Fields = { _dangHoiUid: new Map(), _namesDue: new Set() };

export const methods = {
  nguoiDung(this: Portal, uid: Uid | null | undefined): KnownUser | null {
    return entryOf(this.state.fbUserMap, uid) ?? null;
  },

  dsNguoiDung(this: Portal): readonly KnownUser[] {
    return Object.values(this.state.fbUserMap);
  },

  /** Every list of accounts enters its rows here; `extra` is set in the same render. */
  ghiNhoNguoiDung(this: Portal, rows: readonly KnownUser[], extra?: Patch): void {
    const accounts = rows.filter(({ uid }) => uid);
    if (accounts.length > 0 || extra)
      this.setState(({ fbUserMap }) => ({ ...extra, fbUserMap: withRows(fbUserMap, accounts) }));
  },

  /** Asks, in one call, for those that are neither known nor on their way, and those that are outdated. */
  async canTenNguoiDung(this: Portal, uids: readonly (Uid | null | undefined)[]): Promise<void> {
    const asked = this._dangHoiUid;
    const missing = claim(this, uids, this.state.fbUserMap, asked);
    if (missing.length === 0) return;
    await load(whileSignedIn(this), (data) => data.usersByIds(missing), {
      done: (rows) => enterShort(this, rows, missing),
      failed: () => {
        for (const uid of missing) asked.delete(uid);
      },
    });
  },

  /** After a change of accounts. */
  async reloadUsers(this: Portal): Promise<void> {
    this.reloadStaff();
    const uids = Object.keys(this.state.fbUserMap);
    if (uids.length === 0) return;
    await load(whileSignedIn(this), (data) => data.usersByIds(uids), {
      done: (rows) => enterShort(this, rows, []),
    });
  },

  /** Empty until the name is known. Bindings may call it: what one render lacks is asked for in one call. */
  personName(this: Portal, uid: Uid | null | undefined): string {
    if (!uid) return '';
    const learner = filled(this.state.fbRoster).find((row) => row.uid === uid);
    if (learner?.name) return learner.name;
    const known = this.nguoiDung(uid);
    askSoon(this, uid);
    return text(known?.name) || text(known?.email);
  },

  /** Never the uid, which means nothing to the reader. */
  teacherName(this: Portal, uid: Uid): string {
    return this.personName(uid) || 'Giáo viên';
  },
};

/** Whoever could not be read may be a learner of the class that has come. */
export function classesChanged(page: Portal): void {
  const book = Object.entries(page.state.fbUserMap);
  const readable = book.filter(([, row]) => !row.khongDocDuoc);
  if (readable.length === book.length) return;
  for (const [uid, row] of book) if (row.khongDocDuoc) page._dangHoiUid.delete(uid);
  page.setState({ fbUserMap: Object.fromEntries(readable) });
}

function askSoon(page: Portal, uid: Uid): void {
  const due = page._namesDue;
  if (due.size === 0)
    queueMicrotask(() => {
      if (page._namesDue === due) page.canTenNguoiDung([...due]);
      due.clear();
    });
  due.add(uid);
}

/** A short row knows no phone number or birthday, so it keeps those of the row that it renews. */
function enterShort(page: Portal, rows: readonly ShortUser[], asked: readonly Uid[]): void {
  page.setState(({ fbUserMap }) => {
    const unreadable = asked
      .filter((uid) => !entryOf(fbUserMap, uid))
      .map((uid): KnownUser => ({ uid, name: '', email: '', khongDocDuoc: true }));
    const renewed = rows.map(({ role, ...row }) => {
      const { khongDocDuoc: _, ...held }: Partial<KnownUser> = entryOf(fbUserMap, row.uid) ?? {};
      return { ...held, ...row, role: role || undefined };
    });
    return { fbUserMap: withRows(fbUserMap, [...unreadable, ...renewed]) };
  });
}

function withRows(book: State['fbUserMap'], rows: readonly KnownUser[]): State['fbUserMap'] {
  return { ...book, ...Object.fromEntries(rows.map((row) => [row.uid, row])) };
}
