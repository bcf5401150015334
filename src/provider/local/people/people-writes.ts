/*
 * Creates and changes people records, each write going through `save` with administrators only. A
 * name sent along also refreshes the search name. `peopleUpsert` changes a record when an id is
 * given; otherwise it uses `opId` to recognise a repeated request and return the record already
 * made.
 */
import { fields, type Unread } from '../../../common/record';
import { fold } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { adminOnly, plain, save } from '../core/writing';

/** What administrators write about people, with or without an account. */
export function peopleWrites(core: Core) {
  return {
    async createPerson(payload) {
      return save(core, 'people', searchable(plain(payload)), adminOnly);
    },

    async updatePerson(peopleId, patch) {
      if (!peopleId) throw refusal('Thiếu hồ sơ cần sửa.');
      // `id` comes last so that an id inside the patch cannot move the write to another record.
      return save(core, 'people', { ...searchable(plain(patch)), id: peopleId }, adminOnly);
    },

    async peopleUpsert(payload) {
      const { peopleId, opId, ...person } = plain(payload);
      const id = peopleId || person.id;
      const made = id || !opId ? undefined : madeBefore(core, opId, person);
      if (made) return { ...made, peopleId: made.id, idempotent: true };
      // Storing `opId` as `requestId` is what lets `madeBefore` find this record when the request
      // comes again.
      const record: Unread = id ? { id } : { requestId: opId };
      const stored = await save(core, 'people', { ...searchable(person), ...record }, adminOnly);
      return { ...stored, peopleId: stored.id };
    },
  } satisfies Partial<DataOperations>;
}

/** A changed name also renews `nameNoMark`, by which people are searched. */
function searchable(person: Unread): Unread {
  return person.name === undefined ? person : { ...person, nameNoMark: fold(person.name) };
}

/** The record of an earlier try whose answer was lost. */
function madeBefore(core: Core, opId: unknown, person: Unread) {
  // Other users get no record from here and go on to `save`, which receives the same role list.
  if (!core.rights.roleNeed(adminOnly)) return undefined;
  const [made] = core.rows('people', (row) => fields(row).requestId === opId);
  // Only the fields sent now are compared, so fields added to the record since do not matter, but
  // a sent field whose stored value has changed is refused.
  if (made && Object.entries(person).some(([name, value]) => fields(made)[name] !== value))
    throw refusal('Mã thao tác đã dùng cho nội dung khác.');
  return made;
}
