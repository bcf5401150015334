import type { Unread } from '../../../common/record';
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
      return save(core, 'people', { ...searchable(plain(patch)), id: peopleId }, adminOnly);
    },

    async peopleUpsert(payload) {
      const { peopleId, ...person } = plain(payload);
      const stored = await save(
        core,
        'people',
        { ...searchable(person), id: peopleId || person.id },
        adminOnly,
      );
      return { ...stored, peopleId: stored.id };
    },
  } satisfies Partial<DataOperations>;
}

/** A changed name also renews `nameNoMark`, by which people are searched. */
function searchable(person: Unread): Unread {
  return person.name === undefined ? person : { ...person, nameNoMark: fold(person.name) };
}
