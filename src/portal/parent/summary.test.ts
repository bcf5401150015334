import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { loadScripts } from '../../../test/fixtures/globals';
import { portalPage, signIn } from '../../../test/fixtures/portal-page';
import type { Row } from '../../provider/contract';
import type { Session } from '../../records';
import type { Patch } from '../portal';
import * as children from './children';
import { bindings } from './home';

beforeAll(() =>
  loadScripts('ph-view', 'progress-ops', 'assign-ops', 'materials', 'schedule-ops', 'cert-ops'),
);

const lessonAt = (startMin: number, endMin: number) => ({
  id: `${startMin}`,
  classId: 'W1',
  date: '2026-03-05',
  startMin,
  endMin,
});

async function summary(state: Patch) {
  signIn({ uid: 'ph', role: 'ph' });
  const page = await portalPage({
    fbLinks: [{ id: 'ph_an', studentUid: 'an', status: 'active', childName: 'An' }],
    phChild: 'an',
    ...{ fbAttendance: [], fbReports: [], fbGrades: [], fbMaterials: [], phSchedRows: [] },
    ...state,
  });
  return bindings(page).parentHome.child?.summary;
}

const review = { id: 'r', studentUid: 'an', status: 'published', periodKey: '2026-11' } as const;

test.each<[name: string, state: Patch, cards: number, folded: string]>([
  ['nothing at all', {}, 3, ''],
  ['a review alone', { fbReports: [review] }, 1, 'Học liệu, Lớp & điểm danh'],
  [
    "a draft, and another child's review",
    {
      fbReports: [
        { ...review, status: 'draft' },
        { ...review, studentUid: 'binh' },
      ],
    },
    3,
    '',
  ],
  ['records that still load', { fbAttendance: null, fbMaterials: null }, 2, 'Nhận xét & kết quả'],
  ['materials that failed', { fbReports: [review], matListErr: 'Mất mạng.' }, 2, 'Lớp & điểm danh'],
])('cards without data fold into one sentence: %s', async (_, state, cards, folded) => {
  const shown = await summary(state);
  expect([shown?.review, shown?.materials, shown?.attendance].filter(Boolean)).toHaveLength(cards);
  expect(/mục (.*?)\./.exec(shown?.note ?? '')?.[1] ?? '').toBe(folded);
});

test('a lesson with leave is told beside the figure, and a mark that was stored as its label is listed', async () => {
  const fbAttendance = JSON.parse(
    `[{"id":"W1_3_an","classId":"W1","sessionNo":3,"studentUid":"an","status":"Đi muộn"},
      {"id":"W1_4_an","classId":"W1","sessionNo":4,"studentUid":"an","status":"excused"},
      {"id":"W1_4_binh","classId":"W1","sessionNo":4,"studentUid":"binh","status":"excused"}]`,
  );
  expect((await summary({ fbAttendance }))?.attendance).toMatchObject({
    line: '1/2 buổi có mặt · 1 buổi nghỉ có phép',
    classes: [{ code: 'W1', rows: [{ text: 'Buổi 3 · Đi muộn', tone: 'warn' }] }],
  });
});

test('the first piece of work is named, the others are counted', async () => {
  const fbAssignments = ['Thư', 'Sơ đồ', 'Dàn ý'].map((id) => ({
    id,
    title: id,
    status: 'published' as const,
  }));
  expect((await summary({ fbAssignments, fbSubmissions: [] }))?.attention).toEqual({
    heading: 'Còn 3 bài chưa nộp',
    text: 'Thư · Không hạn nộp và 2 bài khác',
  });
});

test.each<[name: string, sessions: Row<Session>[], next: string]>([
  ['one under way', [lessonAt(600, 700), lessonAt(700, 800)], 'Đang học: Thứ năm 5/3 · 11:40–13:20'],
  ['one to come', [lessonAt(1080, 1170)], 'Buổi tới: Thứ năm 5/3 · 18:00–19:30'],
  ["another class's", [{ ...lessonAt(1080, 1170), classId: 'W2' }], 'Chưa có buổi học sắp tới'],
])("a child's class names its next lesson beside the usual hours: %s", async (_, sessions, next) => {
  vi.setSystemTime('2026-03-05T12:00:00+07:00');
  onTestFinished(() => void vi.useRealTimers());
  signIn({ uid: 'ph', role: 'ph' }, { listSessionsRange: async () => sessions });
  const page = await portalPage({
    fbLinks: [{ id: 'ph_an', studentUid: 'an', status: 'active', childName: 'An' }],
    phChild: 'an',
    fbClasses: [{ id: 'W1', code: 'W1', sched: 'T5 18:00' }],
  });
  const line = () => bindings(page).parentHome.child?.classes[0];
  expect(line()?.next).toBe('Đang xem lịch…');
  children.updated(page);
  await expect.poll(line).toMatchObject({ next, sched: 'T5 18:00' });
});
