import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../test/fixtures/globals';
import { portalPage, signIn } from '../../../test/fixtures/portal-page';
import type { Patch } from '../portal';
import { bindings } from './home';

beforeAll(() =>
  loadScripts('ph-view', 'progress-ops', 'assign-ops', 'materials', 'schedule-ops', 'cert-ops'),
);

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

test('a mark that was stored as its Vietnamese label is listed too', async () => {
  const fbAttendance = JSON.parse(
    '[{"id":"W1_3_an","classId":"W1","sessionNo":3,"studentUid":"an","status":"Đi muộn"}]',
  );
  expect((await summary({ fbAttendance }))?.attendance?.classes).toEqual([
    { code: 'W1', rows: [{ text: 'Buổi 3 · Đi muộn', tone: 'warn' }] },
  ]);
});

test('the newest review is quoted, whichever the provider answers first', async () => {
  const fbReports = [
    { ...review, suggest: 'Đọc to', publishedAtMs: 1 },
    { ...review, id: 'r2', periodKey: '2026-12', suggest: 'x'.repeat(91), publishedAtMs: 2 },
  ];
  expect((await summary({ fbReports }))?.review?.line).toBe(`Kỳ 2026-12 · ${'x'.repeat(90)}`);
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
