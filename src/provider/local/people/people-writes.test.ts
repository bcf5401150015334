/*
 * Checks that people records are created, changed and retried without duplicates, and that a patch
 * cannot redirect a write to another record. The number of stored people is taken after the first
 * write, so any extra record made by a later call would show.
 */
import { expect, test } from 'vitest';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';
import { unchecked } from '../../../../test/fixtures/unchecked';

test('a people record is made once and then changed', async () => {
  const { core, data } = offlineCentre();
  const created = await data.peopleUpsert({ opId: 'c1', kind: 'hv', name: 'Đỗ Én', phone: '' });
  // The search name follows from the name: 'Đỗ Én' becomes 'do en', without marks or capitals.
  expect(created).toMatchObject({ peopleId: created.id, name: 'Đỗ Én', nameNoMark: 'do en' });
  const people = core.store.entries('people').length;
  // The patch sends no name, so the stored one must survive the change.
  const changed = await unchecked(data).peopleUpsert({ peopleId: created.id, archived: true });
  expect(changed).toMatchObject({ peopleId: created.id, name: 'Đỗ Én', archived: true });
  expect(core.store.entries('people')).toHaveLength(people);
});

test('the key of the call wins over an id inside the patch', async () => {
  const { core, data } = offlineCentre();
  // The ids in the patch belong to two other records, whose names are checked at the end to be
  // untouched.
  const patch = { id: 'pe-dung', uid: 'demo-gv', name: 'Tên Mới' };
  expect(await data.updatePerson('pe-giang', patch)).toMatchObject({
    id: 'pe-giang',
    nameNoMark: 'ten moi',
  });
  expect(await data.adminUpdateUser('hv-chi', patch)).toMatchObject({ uid: 'hv-chi', name: 'Tên Mới' });
  expect(core.store.get('people', 'pe-dung')?.name).toBe('Vũ Dung');
  expect(core.store.get('users', 'demo-gv')?.name).toBe('Lê Thu Giang');
});

test('a new record that is sent again is not made twice', async () => {
  const { core, data } = offlineCentre();
  const person = { opId: 'c1', kind: 'hv', name: 'Đỗ Én' } as const;
  const { peopleId } = await data.peopleUpsert(person);
  const people = core.store.entries('people').length;
  expect(await data.peopleUpsert(person)).toMatchObject({ peopleId, idempotent: true });
  // The same `opId` with another name is refused, not taken as a retry or a change.
  await expect(data.peopleUpsert({ ...person, name: 'Đỗ Yến' })).rejects.toThrow('nội dung khác');
  expect(core.store.entries('people')).toHaveLength(people);
});
