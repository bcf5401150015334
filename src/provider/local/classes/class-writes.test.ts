/*
 * Runs the class writes of the offline provider, each test on its own `offlineCentre`, and checks
 * both the answered record and what the store keeps afterwards. Accepted forms are followed
 * through their normalising: the code is trimmed and upper-cased, one teacher becomes a list, and
 * a place is spread over the record. Refused forms are checked by their message or code, and by
 * stored values that must stay as they were.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { fixtureNow } from '../../../../test/fixtures/local-provider';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';
import { unchecked } from '../../../../test/fixtures/unchecked';

// `checkForm` returns early without `OEClassOps`, so the refusals of bad codes and programmes need
// these rules before the first test runs.
beforeAll(() => loadScripts('programs', 'class-ops'));

test('the form that sends only a code makes, edits and fills one class', async () => {
  const { core, data } = offlineCentre();
  const classes = core.store.entries('classes').length;
  const place = { roomId: 'room-101', campusId: 'campus-1', room: 'Phòng 101', campusLabel: 'Cơ sở Một' };
  // With no `id` in the form, ' way-02 ' becomes both the code and the key `WAY-02`. The empty
  // `room` loses to the one in `place`, which is spread later.
  const form = { code: ' way-02 ', programId: 'P16', staffUid: 'demo-gv', sched: 'Thứ 2', room: '', place };
  const created = await data.createClass(form);
  expect(created).toEqual({
    id: 'WAY-02',
    code: 'WAY-02',
    programId: 'P16',
    programName: globalThis.OE_PROGRAMS?.find(({ id }) => id === 'P16')?.name,
    staffUids: ['demo-gv'],
    studentUids: [],
    status: 'open',
    sched: 'Thứ 2',
    ...place,
    updatedAtMs: fixtureNow,
  });

  // A `place` of null still counts as sent, so the three place fields are blanked while the typed
  // `room` stays. The empty `staffUid` is dropped and leaves the teacher list alone.
  await unchecked(data).updateClass({
    code: 'WAY-02',
    staffUid: '',
    sched: 'Thứ 3',
    room: 'Sân',
    place: null,
  });
  expect(await data.setClassCapacity('way-02', '12')).toEqual({
    ...created,
    sched: 'Thứ 3',
    room: 'Sân',
    roomId: '',
    campusId: '',
    campusLabel: '',
    capacity: 12,
  });
  expect(core.store.entries('classes')).toHaveLength(classes + 1);
  await expect(data.createClass(form)).rejects.toMatchObject({ message: 'Mã lớp đã tồn tại.' });
});

test('a class keeps the status and the teachers that the form gives', async () => {
  const { data } = offlineCentre();
  expect(await unchecked(data).createClass({ id: 'x1', programId: 'P16' })).toMatchObject({
    id: 'x1',
    status: 'open',
    staffUids: [],
  });
  const given = { code: 'X2', programId: 'P16', status: 'draft', staffUids: ['gv-hai'] };
  expect(await unchecked(data).createClass(given)).toMatchObject(given);
});

// The empty text is refused here although the class forms accept it: `setClassCapacity` hands its
// value straight to `parseCapacity`.
test.each(['abc', '0', '2.5', '', Number.NaN])('refuses the capacity %j', async (capacity) => {
  const { core, data } = offlineCentre();
  await expect(data.setClassCapacity('WAY-01', capacity)).rejects.toMatchObject({ code: 'demo-only' });
  expect(core.store.get('classes', 'WAY-01')?.capacity).toBe(4);
});

test('the class forms may leave the seats open, and keep no other text for them', async () => {
  const { core, data } = offlineCentre();
  expect(await unchecked(data).createClass({ code: 'X3', programId: 'P16', capacity: '12' })).toMatchObject({
    capacity: 12,
  });
  expect(await unchecked(data).createClass({ code: 'X4', programId: 'P16', capacity: '' })).toMatchObject({
    capacity: '',
  });
  await expect(
    unchecked(data).createClass({ code: 'X5', programId: 'P16', capacity: 'abc' }),
  ).rejects.toThrow('Sức chứa không hợp lệ.');
  await expect(unchecked(data).updateClass({ code: 'X3', capacity: 'abc' })).rejects.toThrow(
    'Sức chứa không hợp lệ.',
  );
  expect(core.store.get('classes', 'X3')?.capacity).toBe(12);
  expect(core.store.get('classes', 'X5')).toBeUndefined();
});

test.each([
  ['way 12/x', 'P16', 'Mã lớp không hợp lệ.'],
  ['WAY-12', '', 'Khóa không nằm trong danh mục 19 khóa.'],
])('no class %j of the programme %j is stored', async (code, programId, message) => {
  const { core, data } = offlineCentre();
  const before = core.store.text();
  await expect(data.createClass({ code, programId })).rejects.toThrow(message);
  // An edit is checked for its programme as soon as it names one, even an empty one. An edit
  // without `programId` skips that check.
  await expect(data.updateClass({ code: 'WAY-01', programId: '' })).rejects.toThrow('Khóa không nằm');
  expect(core.store.text()).toBe(before);
});
