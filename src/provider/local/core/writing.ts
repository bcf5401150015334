import { finite } from '../../../common/number';
import { fields, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { CollectionName, Stored, StoredRow } from './collections';
import { type Core, withKey } from './core';
import { Failure, refusal } from './failure';
import { type Change, change, copy } from './store';

export const staffRoles = ['admin', 'gv'] as const;
export const adminOnly = ['admin'] as const;

/** An independent copy of what a form sent, as it can be stored: fields without a value are gone. */
export function plain(payload: unknown): Unread {
  return fields(JSON.parse(JSON.stringify(payload ?? {})));
}

/** Forms send their fields as typed; every screen reads numbers. */
export function typedNumbers(form: Unread, names: readonly string[]): Unread {
  const typed = names.filter((name) => typeof form[name] === 'string');
  return Object.fromEntries(typed.map((name) => [name, finite(form[name])]));
}

/**
 * Writes one record for a user of these roles, if it is still the same user when the store changes. `along` says what
 * has to change with it.
 */
export async function save<Name extends CollectionName>(
  core: Core,
  collection: Name,
  payload: Stored<Name>,
  roles: readonly string[],
  along: (record: Stored<Name>) => readonly Change[] = () => [],
): Promise<StoredRow<Name>> {
  if (!core.rights.roleNeed(roles)) throw refusal('Vai demo hiện tại không có quyền thao tác này.');
  const unchanged = core.guard('Tài khoản vừa đổi — thử lại.');
  const record: Stored<Name> = JSON.parse(JSON.stringify(payload));
  await Promise.resolve();
  unchanged();
  const id = text(fields(record).id) || core.id(collection);
  const saved = { ...record, id };
  core.commit([change(collection, id, saved), ...along({ ...core.store.get(collection, id), ...saved })]);
  return core.doc(collection, id) ?? withKey(collection, id, saved);
}

/**
 * For writes that wait on the device's files: refuses at once what is not allowed now; the returned check fails when
 * the user, the files or the right have changed since.
 */
export function writeActorGuard(core: Core, check: () => boolean): () => void {
  if (!core.state.user || !check()) throw new Error('Không có quyền ghi tệp demo.');
  const message = 'Quyền hoặc nội dung đã thay đổi — thử lại.';
  const unchanged = core.guard(message);
  return () => {
    unchanged();
    if (!check()) throw new Failure('stale', message);
  };
}

/** What teachers write: each record belongs to a class, to a programme or to its author. */
export type Owned = 'materials' | 'assignments' | 'progressReports';

/** Whether the signed user may change what is stored under this key. */
export function recordWriteAllowed(core: Core, collection: Owned, key: string): boolean {
  const { rights, state } = core;
  const record: Stored<'materials'> | undefined = core.store.get(collection, key);
  if (!record || !rights.roleNeed(staffRoles)) return false;
  if (rights.roleNeed(adminOnly)) return true;
  if (record.classId) return rights.canClass(record.classId);
  return record.programId ? canProgram(core, record.programId) : record.byUid === state.user?.uid;
}

/** Whether one of the programme's classes is the signed user's. */
export function canProgram(core: Core, programId: unknown): boolean {
  const classes = core.store.entries('classes');
  return classes.some(([id, row]) => row.programId === programId && core.rights.canClass(id));
}

/** Lays a patch over an existing record that the user may write. */
export async function changeRecord<Name extends Owned>(
  core: Core,
  collection: Name,
  key: string,
  patch: Stored<Name>,
): Promise<StoredRow<Name>> {
  if (!recordWriteAllowed(core, collection, key)) {
    throw refusal('Không có quyền nội dung demo hoặc nội dung không còn tồn tại.');
  }
  return save(core, collection, { ...copy(patch), id: key }, staffRoles);
}
