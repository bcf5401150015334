import { afterEach, beforeEach, expect, test } from 'vitest';
import type { CoverageItem } from '../../curriculum-tables';
import * as coverage from './index';

const item = (
  sourceId: string,
  reason = 'ok',
  kind = 'slide',
  name = `${sourceId}.pdf`,
  bytes = 10,
): CoverageItem => [sourceId, reason, kind, name, bytes];

beforeEach(() => {
  globalThis.OE_R4_COVERAGE = {
    generatedAt: '',
    reasons: {},
    programs: {
      P01: {
        col: { rows: 4, withIndex: 3, withFileSource: 2, withFileOnDisk: 1 },
        declared: 8,
        s: [
          { id: 'a', no: '3', unit: 'Unit 1', it: [item('s1'), item('s2', 'webapp', '', '', -1)] },
          {
            id: 'b',
            no: '8',
            unit: 'Unit 2',
            it: [item('s1', 'kind', '', 'later'), item('s3', 'missing', '', '', -1)],
          },
          { id: 'c', no: 'extra', unit: '', it: [item('s1')] },
        ],
      },
    },
  };
});
afterEach(() => {
  globalThis.OE_R4_COVERAGE = undefined;
});

test('without coverage nothing is known of the catalogue, the records still count', () => {
  globalThis.OE_R4_COVERAGE = undefined;
  expect([coverage.programOf('P01'), coverage.catalogSessionsOf('P01', 's1')]).toEqual([null, null]);
  expect([coverage.sessionRows('P01', []), coverage.queueFor('P01', [])]).toEqual([[], []]);
  expect(coverage.programSummary('P01', [{ sessionNo: 2, status: 'published' }, { archived: true }])).toEqual(
    {
      ...{ rows: null, withIndex: null, withFileSource: null, withFileOnDisk: null, declared: null },
      ...{ webSessions: 1, publishedSessions: 1, webTotal: 1, publishedTotal: 1 },
    },
  );
});

test('the summary counts sessions, and leaves the records unknown until they are loaded', () => {
  expect(coverage.programSummary('P01', null)).toEqual({
    ...{ rows: 4, withIndex: 3, withFileSource: 2, withFileOnDisk: 1, declared: 8 },
    ...{ webSessions: null, publishedSessions: null, webTotal: null, publishedTotal: null },
  });
});

test('each session with its sources and records', () => {
  const records = [
    { sourceId: 's1', status: 'published', storagePath: 'p' },
    { sourceId: 's9', sessionNo: 8 },
  ];
  expect(coverage.sessionRows('P01', records)).toEqual([
    {
      ...{ id: 'a', no: '3', num: 3, unit: 'Unit 1', sources: 2, files: 1, onDisk: 1, ready: 1 },
      ...{ reasons: { ok: 1, webapp: 1 }, web: 1, published: 1, pending: 0 },
    },
    {
      ...{ id: 'b', no: '8', num: 8, unit: 'Unit 2', sources: 2, files: 2, onDisk: 1, ready: 0 },
      ...{ reasons: { kind: 1, missing: 1 }, web: 2, published: 1, pending: 1 },
    },
    {
      ...{ id: 'c', no: 'extra', num: null, unit: '', sources: 1, files: 1, onDisk: 1, ready: 1 },
      ...{ reasons: { ok: 1 }, web: 0, published: 0, pending: 0 },
    },
  ]);
});

test('links by hand start from the sessions that the catalogue gave', () => {
  expect(coverage.sessionsOf({ sessionNo: 3, alsoSessionNos: [5, '3', 0, 'x', 2] })).toEqual([2, 3, 5]);
  expect(coverage.unlinkPatch({}, 4, [2, 4, 7])).toEqual({
    sessionNo: 2,
    alsoSessionNos: [7],
    sessionsExplicit: true,
  });
  expect(coverage.linkPatch({ sessionNo: 5, alsoSessionNos: [3] }, 9, [1])).toEqual({
    ...{ sessionNo: 5, alsoSessionNos: [3, 9], sessionsExplicit: true },
  });
  const unlinked = coverage.unlinkPatch({ sessionNo: 5 }, '5', null);
  expect(unlinked).toEqual({ sessionNo: null, alsoSessionNos: [], sessionsExplicit: true });
  expect(coverage.inSession(unlinked, 5, true)).toBe(false);
  expect(coverage.inSession({ sourceId: 's1' }, 5, true)).toBe(true);
});

test('the queue lists a source once, with every session and record', () => {
  const [first] = coverage.queueFor('P01', [
    { id: 'm1', sourceId: 's1', sessionNo: 3 },
    { id: 'm2', sourceId: 's1', classId: 'K1', storagePath: 'p', status: 'published', title: 'T' },
  ]);
  expect(first).toEqual({
    ...{
      sourceId: 's1',
      reason: 'ok',
      kind: 'slide',
      name: 's1.pdf',
      bytes: 10,
      sessions: ['3', '8', 'extra'],
    },
    ...{
      shared: true,
      dup: false,
      state: 'mapped',
      progLinkId: 'm1',
      uncoveredSessions: ['8'],
      canMap: true,
    },
    ...{ reasonLabel: 'Sẵn sàng nhập', nextStep: 'Gắn vào buổi rồi tải tệp từ kho lên.' },
    ...{ sharedNote: coverage.NEXT_STEP.shared, dupNote: '' },
    links: [
      { id: 'm1', classId: '', status: 'draft', hasFile: false, title: '', explicit: true, sessions: [3] },
      {
        id: 'm2',
        classId: 'K1',
        status: 'published',
        hasFile: true,
        title: 'T',
        explicit: false,
        sessions: [3, 8],
      },
    ],
  });
});

test.each([
  [{ reason: 'shared' }, ['s1']],
  [{ reason: 'dup' }, []],
  [{ reason: 'missing' }, ['s3']],
  [{ state: 'open' }, ['s1', 's2', 's3']],
  [{ sessionNo: 8 }, ['s1', 's3']],
  [{ term: ' S1.PDF ' }, ['s1']],
  [{ reason: 'missing', term: 's1' }, []],
])('the queue filtered by %j', (filter, sources) => {
  expect(coverage.queueFor('P01', [], filter).map(({ sourceId }) => sourceId)).toEqual(sources);
});

const source = { sourceId: 's1', reason: 'ok', kind: 'slide', name: ' Bài 1 ', sessions: ['3'] };

test.each([
  [null, '3', 'Thiếu nguồn.'],
  [
    { ...source, reason: 'missing' },
    '3',
    `Nguồn này không gắn thành tệp được: ${coverage.NEXT_STEP.missing}`,
  ],
  [{ ...source, reason: 'new' }, '3', 'Nguồn này không gắn thành tệp được: new'],
  [source, 'extra', 'Chọn buổi theo lộ trình (số buổi).'],
  [source, '4', 'Khóa không có buổi 4 theo lộ trình.'],
  [{ ...source, kind: '' }, '3', 'Chọn nhóm học liệu.'],
  [{ ...source, name: ' ' }, '3', 'Nhập tên học liệu.'],
])('no draft of %j at session %j', (from, sessionNo, error) => {
  expect(coverage.mapDraft('P01', from, sessionNo)).toEqual({ error });
});

test('a draft takes the given words and tells when the catalogue has the source elsewhere', () => {
  expect(coverage.mapDraft('P01', source, '8', 'worksheet', 'x'.repeat(250))).toEqual({
    payload: {
      ...{
        kind: 'worksheet',
        title: 'x'.repeat(200),
        description: '',
        programId: 'P01',
        classId: '',
        sessionNo: 8,
      },
      ...{ sourceType: 'upload', sourceId: 's1', sourceNote: '', pendingFile: true },
    },
    outsideCatalog: true,
  });
});

test.each([
  ['application/octet-stream', 'a.PDF', 'application/pdf', 'pdf'],
  ['Text/Plain; charset=utf-8', 'a.pdf', 'text/plain', 'text'],
  ['', 'a.docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'office'],
  ['image/svg+xml', 'a.png', 'image/svg+xml', 'other'],
  ['application/octet-stream', 'a', 'application/octet-stream', 'other'],
  [null, null, '', 'other'],
])('a file of type %j named %j', (type, name, mime, kind) => {
  expect(coverage.mimeOf(type, name)).toBe(mime);
  expect(coverage.previewKind(type, name)).toBe(kind);
  expect(coverage.previewKind(type, name, 'url')).toBe('url');
});

test('whom a publication reaches, and what still stops it', () => {
  expect(coverage.publishScope({ kind: 'worksheet', sourceId: 'url_abcdef' })).toEqual({
    staffOnly: false,
    lines: [
      'Học viên lớp (chưa gắn).',
      'Phụ huynh đang theo dõi học viên của lớp.',
      'Giáo viên lớp và quản trị.',
    ],
    blockers: [
      'Chưa gắn lớp — tài liệu cấp khóa chỉ tới học viên khi gắn một lớp cụ thể.',
      'Chưa có tệp trên kho — tải tệp lên trước khi phát hành.',
    ],
    needsRights: true,
  });
  const stored = { classId: 'A1', storagePath: 'p', sourceId: 'google_abcdef', sessionNo: 4 };
  expect(coverage.publishScope({ ...stored, kind: 'answerKey' })).toEqual({
    staffOnly: true,
    lines: ['Chỉ giáo viên lớp A1 và quản trị. Học viên, phụ huynh không thấy.', 'Hiện ở buổi 4 của lớp.'],
    blockers: [],
    needsRights: false,
  });
  expect(coverage.publishScope({ ...stored, kind: 'slide' }, { hv: 0, ph: 2 }).lines.slice(0, 2)).toEqual([
    'Học viên lớp A1 — 0 học viên.',
    'Phụ huynh đang theo dõi học viên của lớp — 2 phụ huynh.',
  ]);
});
