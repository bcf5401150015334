import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { monday, session, timetablePage } from '../../../../test/fixtures/timetable';
import { familyClass, shortProgramme } from './programmes';
import * as screen from './screen';
import * as table from './table';
import * as today from './today';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(`${monday}T18:30+07:00`) }));
afterEach(() => void vi.useRealTimers());

const fbSessions = [
  session('a'),
  session('b', { room: ' p2 ', classId: 'B1', startMin: 1140, staffUid: 'gv2' }),
  session('after', { startMin: 1170, endMin: 1260, makeupOf: 'missed' }),
  session('missed', { room: 'P10', status: 'cancelled', makeupBy: 'after' }),
  session('beside', { room: 'P10', classId: 'C1', startMin: 480, endMin: 1100, staffUid: '' }),
  session('listed', { roomId: 'r2', campusId: 'cg', campusLabel: 'Cầu Giấy', date: '2026-10-06' }),
  session('nowhere', { room: '', startMin: 1200, endMin: 1260, staffUid: 'gv2' }),
  session('nowhere2', { room: '', startMin: 1200, endMin: 1260, staffUid: '' }),
];
const schedStaffNames = { gv1: 'Lê Thu Giang', gv2: 'Yến' };
const pageWith = (state = {}) =>
  timetablePage('admin', {}, { fbSessions, schedStaffNames, narrow: false, ...state });

test('rooms stand in natural order, and only held sessions that overlap in a real room clash', async () => {
  const rooms = table.bindings(await pageWith()).weekTable?.rooms ?? [];
  expect(
    rooms.map(({ label, count, cells }) => [
      `${label} / ${count} buổi`,
      ...cells.flatMap(({ cards }) => cards.map(({ tag, clashes }) => (clashes ? 'clash' : tag))),
    ]),
  ).toEqual([
    ['Cầu Giấy · P2 / 1 buổi', ''],
    ['P2 / 3 buổi', 'clash', 'clash', 'Học bù'],
    ['P10 / 1 buổi', '', 'Nghỉ · có bù'],
    ['Chưa gắn phòng / 2 buổi', '', ''],
  ]);
  expect(rooms[1]?.cells[0]?.cards[0]?.name).toBe(
    'Thứ hai 5/10 · 18:00–19:30 · A1 · P2 · Lê Thu Giang · Theo lịch · trùng phòng',
  );
});

test('today shows what runs, then what comes, then what is over', async () => {
  const { weekToday } = today.bindings(await pageWith());
  expect(weekToday?.rooms.map(({ label }) => label)).toEqual([
    'P2, Đang học, lớp A1, 18:00–19:30 — mở buổi',
    'Chưa gắn phòng, Tiếp theo 20:00, lớp A1, 20:00–21:00 — mở buổi',
    'P10, Hết ca hôm nay, lớp C1, 08:00–18:20 — mở buổi',
  ]);
  expect(weekToday?.teachers.map(({ initials, line, pill }) => [initials, line, pill])).toEqual([
    ['LG', '2 buổi · A1', 'Đang dạy'],
    ['Y', '2 buổi · B1, A1', 'Tiếp theo 19:00'],
  ]);
});

test.each([
  [{ fbSessions: null }, 'Đang tải lịch…'],
  [{ fbSessions: [], schedError: 'Máy chủ bận.' }, 'Máy chủ bận.'],
  [{ fbSessions: [], schedAnchor: '2026-10-12' }, 'Hôm nay nằm ngoài khoảng đang xem.'],
  [{ fbSessions: [fbSessions[3]] }, 'Hôm nay không còn buổi nào đang học (1 buổi đã nghỉ).'],
  [{ schedCampus: 'cg' }, 'Hôm nay không có buổi nào khớp bộ lọc.'],
])('a day without sessions says why: %#', async (state, message) => {
  expect(today.bindings(await pageWith(state)).weekToday?.message).toBe(message);
});

test.each([
  [{}, [7, 3, 2, '1 / 1']],
  [{ schedRoom: 'txt:p2' }, [3, 2, 2, '0 / 1']],
  [{ schedCampus: '__none', schedStaff: 'gv1' }, [2, 1, 1, '1 / 1']],
  [{ schedProgram: 'P05', classById: { B1: { id: 'B1', programId: 'P05' } } }, [1, 1, 1, '0 / 0']],
  [{ fbSessions: [], schedError: 'Máy chủ bận.' }, ['—', '—', '—', '—']],
])('the figures follow the filters, and an unread week has none: %j', async (state, values) => {
  const { clock, classes, people, swap } =
    screen.bindings(await pageWith(state)).timetableWeek?.figures ?? {};
  expect([clock, classes, people, swap].map((figure) => figure?.value)).toEqual(values);
});

test.each([
  ['P03', 'Kindergarten C - 72 buổi', 'kids', 'Kinder C'],
  ['P08', 'B1', 'b', 'B1'],
  ['P14', 'IELTS PRE-A', 'pre', 'IELTS PRE-A'],
  ['P16', 'IELTS WAYSTAGE 4.5', 'ielts', 'Waystage 4.5'],
  ['P00', '', 'other', 'P00'],
])('the programme %s "%s" is of the family %s and called %s', async (id, name, family, label) => {
  const page = await pageWith();
  Object.assign(globalThis, { OE_PROGRAMS: [{ id, name }] });
  expect([familyClass(id), shortProgramme(page, id)]).toEqual([`oe-stitch-sched__fam--${family}`, label]);
});
