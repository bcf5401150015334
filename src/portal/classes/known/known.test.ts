/*
 * Checks what the portal remembers of classes, people, enrolments and rosters, and how it words
 * failures. Most tests hold the server's answers back and release them by the number of the call,
 * which lets them ask again in between, answer out of order or answer too late. `server.asked`
 * then shows which keys really went out.
 */
import { expect, test, vi } from 'vitest';
import { office, otherUser, settled } from '../../../../test/fixtures/class-office';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import { unconfirmed } from '../../../common/outcome';
import type { ClassRow, Roster, Row, ShortUser } from '../../../provider/contract';
import type { Enrollment } from '../../../records';
import { started } from './class-cache';

const admin = () => globalThis.OEAuth?.state.user ?? expect.unreachable();

test('a class is asked for once; after a write it is asked for again, and reads as before meanwhile', async () => {
  const server = heldAnswers<readonly string[], ClassRow[]>();
  const page = await office({ classesByIds: server.ask }, { classById: { A: { id: 'A', capacity: 9 } } });
  // 'A' is cached, and the repeated 'B' and the empty code are dropped, so the first call carries
  // 'B' and 'GONE'. The next line adds just 'C', since 'B' is already on its way.
  page.ensureClasses(['A', 'B', 'B', '', 'GONE']);
  page.ensureClasses(['B', 'C']);
  await server.answer(0, [{ id: 'B' }]);
  await server.refuse(1, 'unavailable');
  await settled(page);
  // 'C' alone goes out again, because its read failed. 'GONE' was answered without a row and stays
  // marked as asked.
  page.ensureClasses(['A', 'B', 'C', 'GONE']);
  expect(server.asked).toEqual([['B', 'GONE'], ['C'], ['C']]);

  // Ends the current load while the third call is open, so its late 'C' must not enter the emptied
  // cache. The capacity 9 then comes from `_formerClasses`, and 'GONE' may be asked for once more.
  page._req += 1;
  started(page, admin());
  await server.answer(2, [{ id: 'C' }]);
  await settled(page);
  expect([page.state.classById, page.lastKnownClass('A')?.capacity]).toEqual([{}, 9]);
  page.ensureClasses(['A', 'GONE']);
  expect(server.asked.at(-1)).toEqual(['A', 'GONE']);
});

test('a teacher’s classes that could not be read are asked for again only after a hand-over', async () => {
  const server = heldAnswers<readonly string[], ClassRow[]>();
  const page = await office(
    { classesOfStaff: server.ask, classesByIds: async () => [] },
    { classById: { OLD: { id: 'OLD' } } },
  );
  page.ensureStaffClasses(['gv1']);
  await server.refuse(0, '');
  await settled(page);
  page.ensureStaffClasses(['gv1']);
  expect([server.asked.length, page.state.staffClsErr]).toEqual([1, 'Chưa tải được lớp phụ trách.']);

  // Not awaited yet: the promise settles only after call 1 is answered below, so waiting here
  // would hang. 'OLD' is reread first, and as it comes back empty it leaves the cache.
  const refreshed = page.refreshStaffScope(['gv1'], ['OLD']);
  await settled(page);
  await server.answer(1, [{ id: 'NEW' }]);
  await refreshed;
  expect(page.state).toMatchObject({ staffClsDone: { gv1: true }, staffClsErr: '' });
  expect(page.state.classById).toEqual({ NEW: { id: 'NEW' } });
});

test('the name book keeps what a short row lacks, asks for nobody twice and ends with its user', async () => {
  const short = (uid: string, name: string): ShortUser => ({
    uid,
    name,
    email: '',
    role: 'gv',
    active: true,
    classes: [],
  });
  const server = heldAnswers<readonly string[], ShortUser[]>();
  const page = Object.assign(await office({ usersByIds: server.ask }), { reloadStaff: vi.fn() });
  page.ghiNhoNguoiDung([{ uid: 'gv1', name: 'Châu', phone: '0901' }]);
  await settled(page);
  // Looking up a name is what sends the first call: 'gv2' and 'gone' are unknown, read as empty
  // and are asked for together.
  expect(['gv1', 'gv2', 'gone'].map((uid) => page.personName(uid))).toEqual(['Châu', '', '']);
  await server.answer(0, [short('gv2', 'Yến')]);
  await settled(page);
  page.canTenNguoiDung(['gv2', 'gone']);
  page.reloadUsers();
  await server.answer(1, [short('gv1', 'Minh Châu')]);
  await settled(page);
  expect(server.asked).toEqual([
    ['gv2', 'gone'],
    ['gv1', 'gv2', 'gone'],
  ]);
  // The short row brings a new name but no phone, so the phone has to survive from the fuller row.
  expect(page.nguoiDung('gv1')).toMatchObject({ name: 'Minh Châu', phone: '0901' });

  page.canTenNguoiDung(['gv3']);
  // The user changes before call 2 is answered, so 'gv3' must not appear in the next user's book.
  await otherUser(page);
  await server.answer(2, [short('gv3', 'Việt')]);
  await settled(page);
  expect(page.dsNguoiDung()).toEqual([]);
});

test('an enrolment is filed under its account and its people record; a failed read is not repeated', async () => {
  const server = heldAnswers<readonly string[], Row<Enrollment>[]>();
  const page = await office({ listEnrollmentsFor: server.ask });
  const row = { id: 'e1', uid: 'u1', personId: 'p1' };
  page.ensureEnrollFor(['u1', 'p1', 'u2']);
  await server.answer(0, [row]);
  page.ensureEnrollFor(['u3']);
  await server.refuse(1, '');
  await settled(page);
  // Sends nothing: 'u1' is filed, and 'u3' stays marked as asked after its failure. 'u2' has an
  // empty list, which tells "read, none found" from "not read".
  page.ensureEnrollFor(['u1', 'u3']);
  expect(page.state.fbEnrollByUid).toEqual({ u1: [row], p1: [row], u2: [] });
  expect([server.asked.length, page.state.enrollLoadErr]).toEqual([2, 'Chưa tải được ghi danh.']);
});

test('the class chosen on the list does not keep the teacher’s page from its own roster', async () => {
  const server = heldAnswers<string, Roster>();
  const page = await office({ roster: server.ask }, { classEditCode: 'A', gvClass: 'B' });
  const rosterOf = (name: string): Roster => ({ current: [{ uid: name, name, enrollId: name }], all: [] });
  page.loadClassRoster('A');
  page.setState({ page: 'gvClass' });
  page.loadClassRoster('B');
  await settled(page);
  // The answers come in reverse, so the roster of 'A' arrives last and would replace that of 'B'
  // if the later answer simply won.
  await server.answer(1, rosterOf('Bình'));
  await server.answer(0, rosterOf('An'));
  await settled(page);
  expect([page.state.fbRosterClass, page.state.fbRoster?.[0]?.name]).toEqual(['B', 'Bình']);
});

const lost = 'Chưa lưu được. Mất kết nối tới máy chủ — kiểm tra mạng rồi thử lại.';

// The first row loses its prefix and its bracketed number. "internal [0]" with its code reads as a
// lost connection, while a bare "INTERNAL" gets the caller's own sentence, as null does.
test.each([
  [
    { message: 'FirebaseError: Lớp đã đủ chỗ. [400]', code: 'functions/failed-precondition' },
    'Lớp đã đủ chỗ.',
  ],
  [{ message: 'permission-denied' }, 'Tài khoản này không có quyền làm thao tác này.'],
  [{ message: 'Failed to fetch' }, lost],
  [{ message: 'internal [0]', code: 'functions/internal' }, lost],
  [unconfirmed(null), unconfirmed(null).message],
  [{ message: 'INTERNAL' }, 'Chưa lưu được.'],
  [null, 'Chưa lưu được.'],
])('the failure %j reads %j', async (error, said) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect((await office({})).staffOpNotice(error, 'Chưa lưu được.')).toBe(said);
});
