/*
 * Checks how the class form tells a colleague's change from the user's own, above all when a write
 * was stored but its answer got lost. There is no real DOM: formOf stubs the element classes and
 * the document, opens the form on class A1 and fills it. A test then types into the fake fields,
 * presses a save method and compares the notice, the calls and the `stored` object that plays the
 * server. The mocks write to `stored` and classesByIds reads from it, so a later read sees earlier
 * writes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { office, settled } from '../../../../test/fixtures/class-office';
import { loadScripts } from '../../../../test/fixtures/globals';
import type { DataOperations } from '../../../provider/contract';
import type { Attendance } from '../../../records';
import type { Portal } from '../../portal';
import { dialogs } from './class-form';

/**
 * Stands in for the DOM's input and textarea classes, so that an instanceof test accepts these
 * objects.
 */
class Field {
  value = '';
}

/** Like the form's selects, it takes any choice. */
class Select extends Field {
  /**
   * Offers just the current value, so whatever was set is also found among the options.
   */
  get options() {
    return [{ value: this.value, text: this.value }];
  }
}

/**
 * Shared by the tests and keyed by full element id; formOf empties and refills it.
 */
const fields = new Map<string, Field>();

/**
 * Takes the id without its prefix. An id that is not in the map changes nothing and raises no
 * error, so a typing mistake shows only in a later expectation.
 */
function type(id: string, value: string): void {
  Object.assign(fields.get(`oe-class-${id}`) ?? {}, { value });
}

beforeEach(() => loadScripts('class-ops'));

/** The form of a class that stands, filled in as its dialog does it. */
async function formOf(stored: object, data: Partial<DataOperations>): Promise<Portal> {
  // `stored` is spread anew at each read, and `data` comes last so that a test can replace any of
  // the default readers.
  const page = await office({
    classesByIds: async () => [{ id: 'A1', code: 'A1', ...stored }],
    roster: async () => ({ current: [], all: [] }),
    listSessionLogs: async () => [],
    listAttendance: async () => [],
    ...data,
  });
  vi.stubGlobal('HTMLInputElement', Field);
  vi.stubGlobal('HTMLSelectElement', Select);
  vi.stubGlobal('HTMLTextAreaElement', Field);
  fields.clear();
  for (const name of ['code', 'sched', 'room', 'capacity']) fields.set(`oe-class-${name}`, new Field());
  for (const name of ['program', 'status']) fields.set(`oe-class-${name}`, new Select());
  const getElementById = (id: string) => fields.get(id) ?? null;
  vi.stubGlobal('document', { getElementById, activeElement: null, body: null });
  await page.openClassForm('A1');
  await settled(page);
  // Called by hand, and only after the reads have settled, so that the fields are filled from the
  // loaded class.
  dialogs.class.fill?.(page);
  return page;
}

/**
 * Gives the notice as it stands once the save and what follows it have settled.
 */
async function pressed(page: Portal, press: () => Promise<void>) {
  await press();
  await settled(page);
  return page.state.classNotice;
}

test('a change whose answer was lost and that is then corrected is stored as it was corrected', async () => {
  const stored = { programId: 'P04', sched: 'Thứ 2', room: 'Sảnh', status: 'open' as const };
  // Stores first and throws after, as when the connection drops on the way back. The call under
  // way is already counted, so length 1 means the first one.
  const updateClass = vi.fn<DataOperations['updateClass']>(async ({ sched }) => {
    stored.sched = String(sched);
    if (updateClass.mock.calls.length === 1) throw new TypeError('Failed to fetch');
  });
  const page = await formOf(stored, { updateClass });
  for (const sched of ['Thứ 5', 'Thứ 6']) {
    type('sched', sched);
    await pressed(page, () => page.doSaveClass());
  }
  // The first value is in the store although its save seemed to fail; the correction must still go
  // out and not be taken for a conflict with it.
  expect(updateClass.mock.calls.map(([{ sched }]) => sched)).toEqual(['Thứ 5', 'Thứ 6']);
  expect(stored.sched).toBe('Thứ 6');
});

test('a class that was taught goes on to another course only when that is confirmed', async () => {
  const updateClass = vi.fn<DataOperations['updateClass']>();
  const rolls: Partial<Attendance>[] = [];
  // Reads `rolls` when called, so a roll added after the form was opened is seen by the save.
  const listAttendance: DataOperations['listAttendance'] = async () =>
    rolls.map((row) => ({ id: '', ...row }));
  const stored = { programId: 'P04', status: 'open' };
  const page = await formOf(stored, { updateClass, listAttendance });
  // The lesson is recorded only after the form was opened, when the attendance list was still
  // empty.
  rolls.push({ classId: 'A1', sessionNo: 1 });
  type('sched', 'Thứ 5');
  await pressed(page, () => page.doSaveClass());
  // A new timetable alone raises no question, even for a class that was taught.
  expect([updateClass.mock.calls.length, page.state.modalAsk]).toEqual([1, false]);

  const again = await formOf(stored, { updateClass, listAttendance });
  type('program', 'P05');
  await pressed(again, () => again.doSaveClass());
  // The count is still 1: nothing is written while the question is open.
  expect([updateClass.mock.calls.length, again.state.modalAsk]).toEqual([1, true]);
  again._question.agreed?.(again);
  // The agreed callback is not awaited, so the test waits for the second call itself.
  await vi.waitUntil(() => updateClass.mock.calls.length === 2);
  expect(updateClass.mock.lastCall).toMatchObject([{ programId: 'P05' }]);
});

test('seats typed with a leading zero are no colleague’s change', async () => {
  const stored = { programId: 'P04', status: 'open', capacity: 12 };
  const setClassCapacity: DataOperations['setClassCapacity'] = async (_, capacity) => {
    stored.capacity = Number(capacity);
    return {};
  };
  const page = await formOf(stored, { setClassCapacity });
  // '015' is stored as the number 15. The second save must recognise that 15 as the form's own
  // value, or it would report a colleague's change instead of storing 16.
  for (const capacity of ['015', '16']) {
    type('capacity', capacity);
    expect(await pressed(page, () => page.doSaveCapacity())).toMatchObject({
      text: 'Đã lưu sức chứa lớp A1.',
    });
  }
  expect(stored.capacity).toBe(16);
});

test('what a button of the form does not write is no colleague’s change, also after a lost answer', async () => {
  const stored = { programId: 'P04', sched: 'Thứ 2', room: 'Sảnh', status: 'open', capacity: 12 };
  const answered = new Set<string>();
  // Throws once per name and is called after the value is stored, so the first write of each kind
  // takes effect but its answer is lost.
  const loseFirst = (name: string) => {
    if (answered.has(name)) return;
    answered.add(name);
    throw new TypeError('Failed to fetch');
  };
  const page = await formOf(stored, {
    async updateClass({ sched }) {
      stored.sched = String(sched);
      loseFirst('class');
    },
    async setClassCapacity(_, capacity) {
      stored.capacity = Number(capacity);
      loseFirst('seats');
      return {};
    },
  });
  // The room is typed but not saved by the seats button, so the stored room still differs from the
  // field when the second press finds 15 already stored.
  type('room', 'Phòng 2');
  type('capacity', '15');
  await pressed(page, () => page.doSaveCapacity());
  const seats = await pressed(page, () => page.doSaveCapacity());
  expect(seats).toMatchObject({ text: 'Đã lưu sức chứa lớp A1.' });

  // Now the other way round: the timetable is to be saved, while 18 seats are only typed. The room
  // goes back to its stored value.
  type('room', 'Sảnh');
  type('sched', 'Thứ 5');
  type('capacity', '18');
  await pressed(page, () => page.doSaveClass());
  const whole = await pressed(page, () => page.doSaveClass());
  expect(whole).toMatchObject({ text: 'Đã cập nhật lớp A1.' });
  // The stored capacity is still 15, which shows that doSaveClass did not write the 18.
  expect(stored).toMatchObject({ sched: 'Thứ 5', capacity: 15 });
});
