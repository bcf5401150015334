/*
 * Exercises the room picker against an office with two rooms and a single campus. The first test
 * follows one choice from opening to the fields that a write sends; the second opens on a room
 * that is no longer offered and expects its id to survive with a note.
 */
import { expect, test } from 'vitest';
import { office, settled } from '../../../../test/fixtures/class-office';
import type { PlaceRow } from '../../../provider/contract';

/**
 * `r2` names a campus that the campus list does not return, so the picker has to leave it out.
 */
const rooms: PlaceRow[] = [
  { id: 'r1', campusId: 'c1', code: 'P1', name: 'Phòng 1', capacity: 12, status: 'active' },
  { id: 'r2', campusId: 'stopped', code: 'P2', name: 'Phòng 2', status: 'active' },
];

const desk = () =>
  office(
    {
      // Null for any id but `old` is what makes `gone` a missing room.
      getCatalogDoc: async (_, id) => (id === 'old' ? { id, name: 'Phòng cũ', status: 'inactive' } : null),
      listCatalogPage: async ({ kind }) => ({
        rows: kind === 'room' ? rooms : [{ id: 'c1', code: 'CG', name: 'Cầu Giấy' }],
        done: true,
        after: null,
      }),
    },
    {
      classById: {
        FULL: { id: 'FULL', studentUids: Array(15).fill('hv') },
        BIG: { id: 'BIG', capacity: 16 },
      },
    },
  );

test('offers the rooms of active campuses, warns of a small one, and answers only the dialog that opened it', async () => {
  const page = await desk();
  page.pkOpen('sess', null, 'Sân sau');
  await settled(page);
  const { rows, line } = page.pkVals();
  expect([line, ...rows.map(({ label }) => label)]).toEqual([
    'Phòng ghi tay: Sân sau — chưa gắn danh mục',
    'Cầu Giấy · Phòng 1 (P1) · 12 chỗ',
  ]);
  // The pick brings 12 seats. FULL has 15 learners, BIG only a capacity of 16, so each gets a
  // different warning.
  rows[0]?.pick();
  await settled(page);
  expect(page.pkRoomFields('sess')).toEqual({ roomId: 'r1', campusId: 'c1' });
  expect(page.pkVals('FULL').notes).toContain('Sĩ số lớp hiện tại 15 vượt sức chứa phòng 12');
  expect(page.pkVals('BIG').notes).toBe('Sức chứa lớp 16 lớn hơn sức chứa phòng 12 — chỉ cảnh báo.');

  // There is one choice for the whole page: opening for `ser` takes it from `sess`, which then
  // gets null.
  page.pkOpen('ser');
  await settled(page);
  expect([page.pkRoomFields('sess'), page.pkRoomFields('ser')]).toEqual([null, { roomId: '' }]);
});

test.each([
  ['old', 'Phòng này đang ngừng dùng'],
  ['gone', 'Phòng không còn trong danh mục'],
])('the room %j stays chosen, with a note', async (roomId, note) => {
  const page = await desk();
  page.pkOpen('sess', { roomId, campusId: 'c1' });
  await settled(page);
  expect([page.pkRoomFields('sess')?.roomId, page.pkVals().notes]).toEqual([
    roomId,
    expect.stringContaining(note),
  ]);
});
