import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { office, otherUser, settled } from '../../../test/fixtures/class-office';
import { heldAnswers } from '../../../test/fixtures/held-answers';
import type { CentreCounts, NamedSession } from '../../provider/contract';
import * as overviewRules from '../../rules/centre/overview';
import * as workRules from '../../rules/centre/work';
import * as certificateRules from '../../rules/certificates';
import * as scheduleRules from '../../rules/schedule';
import * as audit from './audit';
import * as certificates from './certificates/list';
import * as steps from './certificates/steps';
import * as home from './home/home';
import * as reports from './reports';

beforeEach(() => {
  vi.stubGlobal('OEAdminOpsView', overviewRules);
  vi.stubGlobal('OEAdminWork', workRules);
  vi.stubGlobal('OEScheduleOps', scheduleRules);
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const onDay = (date: string) => vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${date}T05:00:00Z`) });

describe('the counts', () => {
  async function counted() {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const server = heldAnswers<string, CentreCounts>();
    const page = await office(
      { adminOps: () => server.ask('home'), adminOpsByScreen: server.ask },
      { page: 'adminHome' },
    );
    const shown = () => home.bindings(page).centreHome;
    return { server, page, shown, figures: () => shown().cards.map(({ n }) => n) };
  }

  test('are dashes after a failure, wait for the retry, and stay when a reload fails', async () => {
    const { server, page, shown, figures } = await counted();
    page.loadAdminOps();
    page.loadAdminOps();
    await server.refuse(0, 'unavailable');
    await page.loadAdminOps();
    expect([server.asked, figures()]).toEqual([['home'], ['—', '—', '—', '—']]);

    shown().recount();
    await server.answer(1, { screen: 'home', classCount: 1200, studentCount: 0 });
    shown().recount();
    await server.refuse(2, 'unavailable');
    expect(figures()).toEqual(['1.200', '0', '—', '—']);
    expect(shown().failure).toMatch(/^Chưa cập nhật được số liệu: Mất kết nối tới máy chủ\./);
  });

  test('that come after another administrator has signed in are dropped', async () => {
    const { server, page } = await counted();
    page.loadAdminOps();
    await otherUser(page);
    await server.answer(0, { screen: 'home', classCount: 3 });
    expect(page.state).toMatchObject({ fbAdminOps: null, adminOpsState: 'idle', cert: { pickUid: '' } });
  });
});

describe('a to-do list', () => {
  const session = (no: number): NamedSession => ({
    id: `s${no}`,
    sessionId: `s${no}`,
    classId: 'A1-07',
    date: '2026-08-11',
    staffName: '',
  });

  async function listOf(count: number) {
    const all = Array.from({ length: count }, (_, no) => session(no));
    const adminWork = vi.fn().mockImplementation(async (_, cursor) => ({
      rows: cursor ? all.slice(8) : all.slice(0, 8),
      next: !cursor && count > 8 ? 8 : null,
    }));
    const page = await office({ adminWork });
    await page.loadWork('noLog');
    return { page, list: () => page.workLists().find(({ kind }) => kind === 'noLog') };
  }

  test.each([
    [11, '8+', 'Còn 5+ mục — bấm “Tải thêm” để xem'],
    [5, '5', 'Còn 2 mục — bấm “Tải thêm” để xem'],
  ])('of %i rows shows three, and all of them when more are asked for', async (total, count, rest) => {
    const { page, list } = await listOf(total);
    expect(list()).toMatchObject({ count, rest, hasMore: true, rows: { length: 3 } });
    await list()?.more();
    await settled(page);
    expect(list()).toMatchObject({ count: String(total), rest: '', hasMore: false, rows: { length: total } });
  });

  test('says why a make-up without a lesson number has no log to open', async () => {
    const { page, list } = await listOf(1);
    page.openWorkLog({ ...session(1), kind: 'makeup', makeupOf: 's0' });
    await settled(page);
    expect(list()?.error).toMatch(/^Buổi bù của lớp A1-07 ngày 11\/08\/2026 chưa gắn số nội dung/);
    expect(page.state).toMatchObject({ modal: '', workBack: false });
  });
});

test('one session beside a day of forty still has its bar', async () => {
  onDay('2026-08-13');
  const sessions = [
    ...Array.from({ length: 40 }, (_, no) => ({ id: `s${no}`, date: '2026-08-12' })),
    { id: 'held', date: '2026-08-13' },
    { id: 'off', date: '2026-08-13', status: 'cancelled' as const },
  ];
  const page = await office({ listSessionsRange: async () => sessions });
  await page.loadHomeWeek();
  const { chart, span } = page.homeWeekView();
  expect(chart?.days.map(({ heldHeight }) => heldHeight)).toEqual([0, 0, 100, 6, 0, 0, 0]);
  expect(chart?.days[3]).toMatchObject({ label: 'T5 (nay)', title: '13/08/2026: 1 buổi, 1 đã nghỉ' });
  expect([span, chart?.total]).toEqual(['10/08 – 16/08/2026', 41]);
});

describe('a class report', () => {
  test('gets its further pages for its own class and period, whatever was typed since', async () => {
    const period = { classId: 'WAY-01', from: '2026-07-01', to: '2026-07-31' };
    const first = { ...period, summary: {}, students: { rows: [{ uid: 'a' }], next: 'a', total: 2 } };
    const adminReport = vi
      .fn()
      .mockResolvedValueOnce(first)
      .mockResolvedValueOnce({ rows: [{ uid: 'b' }], next: null, total: 2 });
    const page = await office({ adminReport });
    for (const [conditions, part] of [
      [period],
      [{ classId: 'A1-07', to: '2026-09-30' }, 'students'],
    ] as const) {
      page.repPatch(conditions);
      await settled(page);
      await page.loadReport(part);
    }
    await settled(page);
    expect(adminReport).toHaveBeenLastCalledWith({ ...period, limit: 25, part: 'students', cursor: 'a' });
    const shown = page.state.rep.data;
    expect(shown?.students).toEqual({ rows: [{ uid: 'a' }, { uid: 'b' }], next: null, total: 2 });
  });

  test.each([
    ['2027-01-31', '2026-12-01', '2026-12-31'],
    ['2028-03-31', '2028-02-01', '2028-02-29'],
  ])('on %s takes the month before as %s to %s', async (today, from, to) => {
    onDay(today);
    const page = await office({});
    reports.bindings(page).classReport.lastMonth();
    await settled(page);
    expect(page.state.rep).toMatchObject({ from, to });
  });
});

test("the change log takes a day from one Vietnam midnight to the next, and opens a plan's class", async () => {
  const plan = { id: 'e1', action: 'sessionPlanSave', classId: 'WAY-01', sessionId: 'P16_3', atMs: null };
  const graded = { id: 'e2', action: 'gradeSave', status: 'draft', atMs: Date.parse('2025-03-01T16:05Z') };
  const listAuditPage = vi.fn().mockResolvedValue({ rows: [plan, graded], next: null });
  const page = await office({ listAuditPage });
  audit.bindings(page).auditLog.list.filter({ from: '2025-03-01', to: '2025-03-01' });
  await page.loadAudit();
  expect(listAuditPage.mock.calls).toMatchObject([
    [{ fromMs: Date.parse('2025-02-28T17:00Z'), toMs: Date.parse('2025-03-01T17:00Z') }],
  ]);
  expect(audit.bindings(page).auditLog.rows).toMatchObject([
    { time: 'chưa có thời điểm', target: { label: 'Mở lớp' } },
    {
      title: 'Thao tác “gradeSave”',
      time: '2025-03-01 23:05 (giờ VN)',
      line: 'Người thực hiện: — · status: draft',
    },
  ]);
});

test('once a draft far down is published, it leaves the list of drafts, and the others keep their places', async () => {
  vi.stubGlobal('OECertOps', certificateRules);
  const draft = { studentUid: 'hv1', classId: 'A1', filePath: 'f', status: 'draft' } as const;
  const row = { ...draft, id: 'c2' };
  const certPublish = vi.fn().mockResolvedValue({ ok: true });
  const page = await office({
    listCertificatesPage: async ({ cursor } = {}) => {
      const later = [row, { ...draft, id: 'c3' }].slice(certPublish.mock.calls.length);
      return cursor ? { rows: later, next: null } : { rows: [{ ...draft, id: 'c1' }], next: 1 };
    },
    listCertificates: async () => [row],
    certPublish,
  });
  const { list } = certificates.bindings(page).certificates;
  list.filter({ classId: 'A1', state: 'draft' });
  await list.reload();
  await list.more();
  page.certAct('pub', row);
  page.setState(({ certAct }) => ({ certAct: certAct && { ...certAct, ok: true } }));
  await settled(page);
  await page.certActDo();
  await settled(page);
  expect(list.rows.map(({ id }) => id)).toEqual(['c1', 'c3']);
});

test('a revocation whose answer was lost stands, whatever reason the next press gives', async () => {
  vi.stubGlobal('OECertOps', certificateRules);
  const certRevoke = vi
    .fn()
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockResolvedValue({ ok: true });
  const page = await office({ certRevoke, listCertificates: vi.fn().mockResolvedValue([]) });
  page.certAct('rev', { id: 'c1', title: 'Giải nhất' });
  for (const reason of ['Nhầm tến', 'Nhầm tên']) {
    page.setState(({ certAct }) => ({ certAct: certAct && { ...certAct, reason } }));
    await settled(page);
    await page.certActDo();
    await settled(page);
  }
  expect(certRevoke.mock.calls.map(([{ reason }]) => reason)).toEqual(['Nhầm tến', 'Nhầm tến']);
  expect(page.state.cert.notice).toBe('Đã thu hồi từ lần bấm trước, giữ lý do đã ghi khi đó: Giải nhất');
});

test('a file whose attachment was refused is attached as it was uploaded, unless another one is chosen', async () => {
  vi.stubGlobal('OECertOps', certificateRules);
  for (const control of ['Input', 'Select', 'TextArea']) vi.stubGlobal(`HTML${control}Element`, class {});
  const certUpload = vi.fn(async (_: string, { name }: File) => `staged/${name}`);
  const certAttach = vi
    .fn()
    .mockRejectedValueOnce(new Error('Máy chủ đang bận.'))
    .mockRejectedValueOnce(new Error('Máy chủ đang bận.'))
    .mockResolvedValue({ version: 1 });
  const row = { id: 'c1', studentUid: 'hv1', classId: 'A1', status: 'draft' } as const;
  const page = await office({ certUpload, certAttach, listCertificates: async () => [row] });
  page.certOpenForm(row);
  const saved = async () => {
    await settled(page);
    await page.certSaveFlow();
    await settled(page);
    return [page.state.certForm?.err, page.state.certForm?.notice];
  };
  page.certFormPatch({ pickedFile: new File(['1'], 'a.pdf') });
  expect(await saved()).toEqual([
    'Đã lưu thông tin nhưng tệp CHƯA gắn xong: Máy chủ đang bận. — bấm Lưu lại (giữ nguyên tệp) để gắn tiếp đúng bản đã tải, không tạo chứng nhận thứ hai.',
    '',
  ]);
  await saved();
  expect(certUpload).toHaveBeenCalledTimes(1);
  expect(certAttach.mock.calls[1]).toEqual(certAttach.mock.calls[0]);

  page.certFormPatch({ pickedFile: new File(['2'], 'b.pdf') });
  expect(await saved()).toEqual([
    '',
    'Đã bỏ tệp chờ gắn trước đó, dùng tệp mới chọn. Đã lưu và gắn tệp (bản v1).',
  ]);
  expect(certAttach).toHaveBeenLastCalledWith(
    expect.objectContaining({ uploadPath: 'staged/b.pdf', version: 1 }),
  );
});

test("a certificate's history is told in Vietnam time", async () => {
  vi.stubGlobal('OECertOps', certificateRules);
  const history = [{ action: 'publish', at: '2026-03-01T18:30:00.000Z' }];
  const page = await office({ certHistory: vi.fn().mockResolvedValue({ history }) });
  page.certAct('hist', { id: 'c1' });
  await settled(page);
  expect(steps.bindings(page).certificateStep?.history.lines).toEqual(['Công bố · 2026-03-02 01:30']);
});
