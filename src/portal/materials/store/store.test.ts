/*
 * Runs the portal page against faked server operations and checks what it shows when answers fail,
 * come late or meet a dialog that has since closed. A test passes its operations and starting
 * state to office, acts on the page, and in most cases awaits settled before reading the result.
 * Rules that the page reads from globals are stubbed with the real modules where a test depends on
 * them, so their decisions are exercised too.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { office, settled } from '../../../../test/fixtures/class-office';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import { signIn } from '../../../../test/fixtures/portal-page';
import type { DataOperations, Row } from '../../../provider/contract';
import type { Material } from '../../../records';
import * as coverageRules from '../../../rules/coverage';
import * as waitingRules from '../../../rules/coverage/waiting';
import * as materialRules from '../../../rules/materials';
import * as coverage from '../coverage/dialog';
import * as mapping from '../coverage/mapping';
import * as publishing from '../coverage/publishing';
import * as programs from './programs';

beforeEach(() => {
  // The page looks the waiting rules up on the global object, so the real ones are put there
  // before each test.
  vi.stubGlobal('OEWaitOps', waitingRules);
});

test('a failed look-up of made materials is repeated when the rows change, not at every render', async () => {
  // Forty items leave enough for 36 rows, which is more than the 30 sources one request may carry.
  const items = Array.from({ length: 40 }, (_, no) => ({ p: 'P04', s: `source${no}` }));
  vi.stubGlobal('OE_WAIT_QUEUE', { items });
  const materialsBySource = vi.fn().mockRejectedValue(new Error('unavailable'));
  const page = await office({ materialsBySource }, { waitProgram: 'P04' });
  for (const waitShown of [12, 12, 12, 36, 36]) {
    page.setState({ waitShown });
    await settled(page);
    // The hook is called once more by hand, so each round has an extra chance to repeat the failed
    // request.
    programs.updated(page);
  }
  // The first 12 rows ask once and their repeats ask nothing. Growing to 36 asks for 30 and 6, and
  // the last round adds nothing, although every request was rejected.
  expect(materialsBySource.mock.calls.map(([ids]) => ids.length)).toEqual([12, 30, 6]);
});

test('a count that fails is never shown as 0, and leaves the last one standing', async () => {
  const countMaterials = vi.fn();
  const page = await office({ countMaterials });
  // Changes how the server counts, forces a new count and gives the line that results. The page is
  // kept between calls, so a later line can build on an earlier answer.
  async function lineAfter(count: (filters: object) => Promise<number | null>): Promise<string> {
    countMaterials.mockImplementation(count);
    page.loadAdminMatCounts(true);
    await settled(page);
    return page.storeCountLine();
  }
  const failing = () => Promise.reject(new Error('unavailable'));
  expect(await lineAfter(failing)).toBe('Chưa đếm được kho tài liệu — số để trống, không phải 0.');
  // Only the count without filters gets a number; the published and the indexed counts are null.
  // The total therefore prints and the other figure is a dash.
  expect(await lineAfter(async (filters) => (Object.keys(filters).length ? null : 1200))).toBe(
    '1.200 tài liệu · — đã phát hành',
  );
  // With the indexed count unknown the difference is null, so nothing is claimed about unindexed
  // records.
  expect(page.storeUnindexed()).toBe('');
  expect(await lineAfter(failing)).toBe(
    '1.200 tài liệu · — đã phát hành (lần đếm trước — chưa cập nhật được)',
  );
});

test('the note of one material does not land in the new one that has taken its place', async () => {
  const server = heldAnswers<string, { sourceNote: string }>();
  const page = await office({ getMaterialStaffMeta: server.ask });
  class Field {
    value = '';
  }
  // The note is an instance of the one class that is stubbed for all three form elements, so it
  // passes for any of them.
  const note = new Field();
  for (const element of ['HTMLInputElement', 'HTMLSelectElement', 'HTMLTextAreaElement'])
    vi.stubGlobal(element, Field);
  // Only the source note can be found on this page; every other id gives null.
  vi.stubGlobal('document', { getElementById: (id: string) => (id === 'oe-mat-source-note' ? note : null) });

  page.openMaterialForm({ id: 'm1' });
  page.loadMatStaffMeta();
  // The new form takes m1's place while request 0 is still unanswered.
  page.newMaterialNow();
  await server.answer(0, { sourceNote: 'Của m1' });
  expect([note.value, page.state.matMetaState]).toEqual(['', 'ok']);

  // The counterpart: an answer for the form that is still open does fill the note. Without it, the
  // empty note above could mean that notes are not filled at all.
  page.openMaterialForm({ id: 'm2' });
  page.loadMatStaffMeta();
  await server.answer(1, { sourceNote: 'Của m2' });
  expect(note.value).toBe('Của m2');
});

test('a write whose dialog was closed meanwhile tells the page and leads nowhere', async () => {
  const server = heldAnswers<null, string>();
  const page = await office({}, { modal: 'r4' });
  const write = () =>
    page.r4Write(
      () => server.ask(null),
      (said) => said,
    );
  // Both writes start before any answer, yet the server is asked once. Both resolve to null, so a
  // caller has nothing to go on with after the dialog has closed.
  const [first, second] = [write(), write()];
  page.setState({ modal: '' });
  await server.answer(0, 'Đã phát hành.');
  expect([await first, await second, server.asked.length]).toEqual([null, null, 1]);
  // The outcome must not be lost with the dialog, so it appears as the store's notice.
  expect(page.storeNotice()).toMatchObject({ text: 'Đã phát hành.', tone: 'ok' });
});

test('a publication whose answer was lost is confirmed by the next press, not withdrawn', async () => {
  const material = {
    id: 'm1',
    programId: 'P04',
    classId: 'A1',
    storagePath: 'a.pdf',
    status: 'draft',
  } as const;
  // Acts as the server's memory: the write changes it and both listings copy it.
  const rows: Row<Material>[] = [material];
  const publishMaterial = vi.fn<DataOperations['publishMaterial']>(async (_, on) => {
    // The change is stored before the first call throws, so the server holds a published material
    // while the page sees a failure.
    rows[0] = { ...material, status: on ? 'published' : 'draft' };
    if (publishMaterial.mock.calls.length === 1) throw new TypeError('Failed to fetch');
    return { unchanged: true };
  });
  vi.stubGlobal('OER4', coverageRules);
  vi.stubGlobal('OE_R4_COVERAGE', { programs: { P04: { s: [] } } });
  const page = await office({
    publishMaterial,
    listMaterialsOfProgram: async () => ({ rows: [...rows], capped: false }),
    listMaterialsPage: async () => ({ rows: [...rows], cursor: null, hasMore: false }),
    listMaterialAudit: async () => [],
  });
  page.r4OpenPub(material);
  const press = async () => {
    await settled(page);
    await publishing.bindings(page).recipientCheck.confirm();
    await settled(page);
  };
  await press();
  expect(publishing.bindings(page).recipientCheck.label).toBe('Xác nhận phát hành');
  await press();
  // Both presses ask for publication. Had the second been derived from the stored status, which is
  // published by then, it would have sent false and withdrawn the material.
  expect(publishMaterial.mock.calls.map(([, on]) => on)).toEqual([true, true]);
});

test("a source is told to have a colleague's draft before that gets the session, and shows its words", async () => {
  const source = ['google_abcdefgh', 'ok', 'worksheet', 'Phiếu.pdf', 12];
  const rows: Row<Material>[] = [];
  const made: Row<Material> = {
    id: 'm1',
    kind: 'test',
    title: 'Phiếu của bạn',
    programId: 'P04',
    classId: '',
    sourceId: 'google_abcdefgh',
    sessionNo: 2,
  };
  // Would answer that the material already exists, but the test expects the first save to stop
  // before calling it.
  const mapSourceToSession = vi.fn(async () => ({ id: 'm1', created: false, sessions: [1, 2] }));
  vi.stubGlobal('OER4', coverageRules);
  vi.stubGlobal('OEMaterials', materialRules);
  vi.stubGlobal('OE_R4_COVERAGE', { programs: { P04: { s: [{ no: '1', it: [source] }] } } });
  const page = await office(
    {
      mapSourceToSession,
      materialsBySource: async () => [made],
      listMaterialsOfProgram: async () => ({ rows: [...rows], capped: false }),
    },
    { modal: 'r4' },
  );
  page.r4Open('P04');
  const [item] = coverageRules.queueFor('P04', []);
  if (item) page.r4StartMap(item, 'prog');
  await settled(page);
  // The draft joins the programme's listing only after the mapping form has opened, as if a
  // colleague had made it meanwhile.
  rows.push(made);
  await mapping.bindings(page).sourceMapping?.save();
  await settled(page);
  expect(page.state.r4Notice?.text).toContain('Tên học liệu: “Phiếu của bạn”');
  expect(mapSourceToSession).not.toHaveBeenCalled();
  // The form now carries the draft's own kind and title, so another save starts from the
  // colleague's words.
  expect(mapping.bindings(page).sourceMapping).toMatchObject({
    kind: { value: 'test' },
    title: { value: 'Phiếu của bạn' },
    hasDraft: true,
  });
});

test('an opened file is told of where a form shows it, not on the list', async () => {
  const opened = { matNotice: 'Đã lấy đường dẫn ngoài. Bấm Mở bên dưới form.', matOpenHref: 'https://a.b' };
  const page = await office({}, opened);
  // The notice speaks of a place below the form, so it is held back while no form is open; setting
  // modal to material brings it out unchanged.
  expect(page.storeNotice()).toBeNull();
  page.setState({ modal: 'material' });
  await settled(page);
  expect(page.storeNotice()?.text).toBe(opened.matNotice);
});

test('a table, which a browser saves in place of showing it, gets no frame', async () => {
  vi.stubGlobal('OER4', coverageRules);
  const page = await office({}, { matOpenHref: 'blob:a', matOpenMime: 'text/csv', matOpenName: 'Điểm.csv' });
  // The file has an address and a type, yet it gets no frame and is offered as a download under
  // its own name.
  expect(page.matPreviewVals('mat')).toMatchObject({ kind: 'other', frames: [], download: 'Điểm.csv' });
});

test('a teacher finds archived materials by their flag, for their status is that of a draft', async () => {
  // Both rows have the status of a draft and differ only in the flag, so a comparison of statuses
  // could not pick out b.
  const rows = [{ id: 'a' }, { id: 'b', archived: true }].map((row) => ({
    ...row,
    status: 'draft' as const,
  }));
  vi.stubGlobal('OEMaterials', materialRules);
  // The empty class marks these rows as the store's whole list; with a class there, the list would
  // count as still loading.
  const page = await office({}, { fbMaterials: rows, fbMaterialsClass: '' });
  // The role decides the path: a teacher's rows are narrowed in the page, not fetched by filter.
  signIn({ uid: 'gv1', role: 'gv' });
  page.setState(({ matFilters }) => ({ matFilters: { ...matFilters, status: 'archived' } }));
  await settled(page);
  expect(page.storeList().rows.map(({ id }) => id)).toEqual(['b']);
});

test('what was typed for a write that has failed may still be lost', async () => {
  const page = await office({}, { modal: 'r4', r4View: 'map' });
  page.markEdited();
  await page.r4Write(
    () => Promise.reject(new Error('Buổi này không có trong khóa.')),
    () => '',
  );
  // The failed write saved nothing, so the mark set by markEdited must outlast it.
  expect(page.hasDialogInput()).toBe(true);
});

test('the way back from a form that was typed into asks first', async () => {
  const page = await office({}, { modal: 'r4', r4View: 'map' });
  // The bindings are read at the moment of the call, so the step back belongs to the view then
  // shown.
  const back = () => coverage.bindings(page).coverageDialog.back?.go();
  page.markEdited();
  back();
  // Going back has only raised the question; the view is still the form.
  expect(page.state).toMatchObject({ modalAsk: true, r4View: 'map' });
  // Agreeing carries out the step that was held, which closes the question and leads to the
  // programme view.
  page._question.agreed?.(page);
  expect(page.state).toMatchObject({ modalAsk: false, r4View: 'prog' });
});
