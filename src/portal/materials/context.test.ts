/*
 * Checks when the materials screens may still use an answer. Beginning a list, a session or an
 * opening gives a ticket, and the answer is written only while that ticket fits the latest
 * request, the signed-in user and the place the page shows. The fake page queues its patches, so
 * most tests read what was written instead of the merged state, and the user is switched through a
 * global. The remaining tests deal with decoding and sealing files and with the texts for
 * failures, which need no page.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import * as context from './context';

type State = Record<string, unknown>;

/** A page whose state changes only after a pause, as in the browser. */
function pageWith(state: State = {}) {
  // setState only queues a patch, and render merges the queue in order. Code that wrote a value
  // and read it straight back from the state would see the old one here.
  const page = {
    state,
    patches: [] as State[],
    setState(patch: State) {
      page.patches.push(patch);
    },
    render() {
      Object.assign(page.state, ...page.patches.splice(0));
    },
  };
  return page;
}

function sign(role: string, uid = 'u1', status = 'signed') {
  // The user is read from this global at the moment of asking, so signing again halfway through a
  // test acts as a change of user.
  Reflect.set(globalThis, 'OEAuth', { state: { status, user: { uid, role } } });
}
// The global outlives a test, so each one starts again as admin u1.
beforeEach(() => sign('admin'));

const ticketOf = (page: ReturnType<typeof pageWith>, scope = {}) => context.beginList(page, scope);

// Each row gives the role, the page's state, the scope of the list, what happens meanwhile and
// whether the list still counts. A state that contradicts the scope from the start is enough to
// drop it. For the learner the class matters only while a learner page is open: 'lmsHome' with
// class B drops a list of A, 'home' doesn't.
test.each<[string, string, State, State, (page: ReturnType<typeof pageWith>) => void, boolean]>([
  ['nothing happened', 'hv', {}, { classId: 'A' }, () => {}, true],
  ['another list was asked for', 'hv', {}, { classId: 'A' }, (page) => context.beginList(page), false],
  ['the page moved on', 'hv', {}, { classId: 'A' }, (page) => context.invalidate(page), false],
  ['the user signed out', 'hv', {}, { classId: 'A' }, () => sign('hv', 'u1', 'anon'), false],
  ['somebody else signed in', 'hv', {}, { classId: 'A' }, () => sign('hv', 'u2'), false],
  ['the teacher changed class', 'gv', { gvClass: 'B' }, { classId: 'A' }, () => {}, false],
  [
    'the learner sees another class',
    'hv',
    { page: 'lmsHome', lmsClassId: 'B' },
    { classId: 'A' },
    () => {},
    false,
  ],
  ['no learner page is open', 'hv', { page: 'home', lmsClassId: 'B' }, { classId: 'A' }, () => {}, true],
  ['the store was left', 'admin', { page: 'adminHome' }, { kind: 'admin' }, () => {}, false],
  ['the store is open', 'admin', { page: 'adminMaterials' }, { kind: 'admin' }, () => {}, true],
  [
    'the parent looks at another child',
    'ph',
    { phChild: 'c2' },
    { kind: 'ph', child: 'c1' },
    () => {},
    false,
  ],
])('a list when %s', (_, role, state, scope, happening, live) => {
  // The role has to be set before the ticket is taken, because the ticket remembers who asked.
  sign(role);
  const page = pageWith(state);
  const ticket = ticketOf(page, scope);
  happening(page);
  expect(context.listLive(page, ticket)).toBe(live);
  expect(context.applyList(page, ticket, [])).toEqual({ applied: live });
  // A dropped answer must write nothing at all, not even an empty patch.
  expect(page.patches).toHaveLength(live ? 1 : 0);
});

// The last column is the matNotice that is written; undefined means that the patch leaves the
// field out. A notice is cleared only if it is the failure of the last list, so 'Đã lưu.' survives
// a reload.
test.each([
  ['a saved notice stays', { matNotice: 'Đã lưu.', matListErr: '' }, '', undefined],
  ['the failure of the last list goes', { matNotice: 'Lỗi', matListErr: 'Lỗi' }, '', ''],
  ['a new notice replaces it', { matNotice: 'Đã lưu.', matListErr: '' }, 'Mới', 'Mới'],
])('in the store, %s', (_, notices, notice, written) => {
  const page = pageWith({ page: 'adminMaterials', ...notices });
  context.applyList(page, ticketOf(page, { kind: 'admin' }), [{ id: 1 }], notice);
  const patch = { fbMaterials: [{ id: 1 }], fbMaterialsClass: '', matListErr: '' };
  expect(page.patches).toEqual([written === undefined ? patch : { ...patch, matNotice: written }]);
});

const partialText = 'Một phần học liệu chưa tải được. Danh sách chỉ gồm phần đã đọc. Bấm Tải lại.';
const deniedText = 'Một lớp không còn cho phép xem học liệu. Danh sách chỉ gồm phần còn đọc được.';
const denied = { rows: [], errorKind: 'denied' } as const;
const failed = { rows: [], errorKind: 'failed' } as const;
/**
 * Neither the empty entry nor the row without an id may reach the list.
 */
const rows = { rows: [{ id: 'm1', classId: 'A' }, null, { id: '' }] };
/**
 * The same id as in the pack above but in another class: the first row found is kept, so the
 * result names class A.
 */
const again = { rows: [{ id: 'm1', classId: 'B' }] };

// One failed pack doesn't spoil the list as long as another brought rows. If packs were both
// refused and failed, the text for failure wins, since loading again may help there. A failure
// with no rows at all is an error, whereas no packs at all simply make an empty list.
test.each([
  [[rows, again], ['A'], '', ''],
  [[denied, rows], ['A'], '', deniedText],
  [[failed, denied, rows], ['A'], partialText, partialText],
  [
    [failed, { rows: [] }],
    [],
    'Không tải được học liệu. Bấm Tải lại.',
    'Không tải được học liệu. Bấm Tải lại.',
  ],
  [[], [], '', ''],
])('a parent’s list of %j', (packs, classes, error, notice) => {
  sign('ph');
  const page = pageWith({ phChild: 'c1' });
  // The scope names no child, so the 'ph:c1' checked below comes from the child in the page's
  // state.
  const ticket = ticketOf(page, { kind: 'ph' });
  const folded = context.foldPhMaterials<{ id: string; classId?: string }>(packs);
  if (folded.ok) context.applyList(page, ticket, folded.rows, folded.notice, folded);
  else context.applyListError(page, ticket, folded.error);
  // Merges the queued patches, as this test reads the state itself.
  page.render();
  expect(page.state).toMatchObject({ fbMaterialsClass: 'ph:c1', matListErr: error, classMatNotice: notice });
  expect(page.state.fbMaterials).toEqual(classes.map((classId) => ({ id: 'm1', classId })));
});

// The code goes before the message: 'unavailable' stays a plain failure although its message
// speaks of permission. 'storage/unauthorized' gets the text about rights but still counts as
// 'failed', because text and kind are decided separately.
test.each([
  [{ code: 'functions/Permission-Denied' }, 'Tài khoản không có quyền với học liệu này.', 'denied'],
  [
    { message: 'Missing or insufficient permissions.' },
    'Tài khoản không có quyền với học liệu này.',
    'denied',
  ],
  [{ code: 'storage/unauthorized' }, 'Tài khoản không có quyền với học liệu này.', 'failed'],
  [{ code: 'unavailable', message: 'permission-denied' }, 'Không tải được học liệu. Bấm Tải lại.', 'failed'],
  [{ code: 'cursor-loop' }, 'Chưa tải hết học liệu. Bấm Tải lại.', 'failed'],
  [{ code: 'stale', message: 'x' }, 'Không tải được học liệu. Bấm Tải lại.', 'failed'],
  [null, 'Không tải được học liệu. Bấm Tải lại.', 'failed'],
])('the list failure %j', (error, text, kind) => {
  expect(context.listErrorText(error)).toBe(text);
  expect(context.notePhClassError(error)).toBe(kind);
});

test('the content of a session is the row, or tells that there is none', () => {
  const page = pageWith();
  const first = context.beginStaff(page, 'sess_1');
  // Beginning the second session outdates the first ticket, even though the first answer would fit
  // its own session.
  const second = context.beginStaff(page, 'sess_2');
  expect(context.applyStaff(page, first, { id: 'sess_1' })).toEqual({ applied: false });
  // A null row is a valid answer and is written as missing; a failure is written as denied. Both
  // keep the id from the ticket, so the page knows which session is meant.
  context.applyStaff(page, second, null);
  context.applyStaffError(page, second);
  context.invalidate(page);
  expect(context.applyStaff(page, second, null)).toEqual({ applied: false });
  expect(page.patches).toEqual([
    { fbStaffSess: { id: 'sess_2', missing: true }, staffSessErr: '' },
    { fbStaffSess: { id: 'sess_2', denied: true }, staffSessErr: 'Không tải được nội dung buổi này.' },
  ]);
});

const file = { id: 'm1', classId: 'A', title: 'Bài 1', storagePath: 'x/y/bai-1.pdf' };
/**
 * The title is empty, so the title shown later has to come from the material's row.
 */
const opened = (href: string) => ({
  mode: 'file',
  href,
  title: '',
  ephemeral: true,
  type: 'application/pdf',
});

test('the file opened last shows; the links of the others are revoked', () => {
  // 'blob:0' is the link of an earlier file that still stands in the class's place.
  const page = pageWith({ classMatOpenHref: 'blob:0', matListErr: 'Lỗi' });
  const revoke = vi.fn();
  const first = context.beginOpen(page, 'class', file);
  // Each destination counts its own openings, so the newer one in 'class' doesn't end this one in
  // 'lesson'.
  const elsewhere = context.beginOpen(page, 'lesson', file);
  const second = context.beginOpen(page, 'class', file);
  // The link was already made when the answer turned out to be too late. It is revoked at once, as
  // no place will hold it.
  expect(context.applyOpen(page, first, opened('blob:1'), revoke)).toEqual({ applied: false, revoked: true });
  expect(context.openLive(page, elsewhere)).toBe(true);
  expect(context.applyOpen(page, second, opened('blob:2'), revoke)).toEqual({ applied: true });
  // 'blob:1' goes because it came too late, 'blob:0' because 'blob:2' takes its place.
  expect(revoke.mock.calls).toEqual([['blob:1'], ['blob:0']]);
  // The list's own failure stays as it is. The file's name is the last part of its path:
  // 'x/y/bai-1.pdf' gives 'bai-1.pdf'.
  expect(page.patches).toEqual([
    {
      ...{
        matListErr: 'Lỗi',
        classMatOpenHref: 'blob:2',
        classMatOpenTitle: 'Bài 1',
        classMatOpenClassId: 'A',
      },
      ...{ classMatOpenMatId: 'm1', classMatOpenBusyId: '', classMatFailId: '', classMatFailText: '' },
      ...{ classMatOpenMime: 'application/pdf', classMatOpenName: 'bai-1.pdf' },
      classMatNotice:
        'Đã tải tệp theo quyền hiện tại. Liên kết nằm ngay trên dòng vừa bấm — hết hiệu lực khi đăng xuất. Tệp đã lưu trên máy không bị xóa.',
    },
  ]);
});

// The address is checked again when it is shown: one that starts with 'javascript:' leaves the
// place empty and gives the failure text.
test.each([
  ['https://a.b', 'https://a.b', 'Đã lấy đường dẫn ngoài. Bấm Mở bên dưới form.'],
  ['javascript:alert(1)', '', 'Không mở được học liệu.'],
  ['', '', 'Không mở được học liệu.'],
])('the outside link %j shows as %j', (href, shown, notice) => {
  const page = pageWith({ page: 'adminMaterials' });
  const ticket = context.beginOpen(page, 'admin', { id: 'm1', sourceType: 'url' });
  context.applyOpen(page, ticket, { mode: 'url', href, ephemeral: false });
  expect(page.patches[0]).toMatchObject({ matOpenHref: shown, matNotice: notice, matOpenMime: 'url' });
});

test.each([
  ['lesson', 'hv', { lmsSession: 3 }],
  ['admin', 'admin', { page: 'adminHome' }],
  ['class', 'gv', { gvClass: 'B' }],
  ['class', 'hv', { lmsClassId: 'B' }],
  ['class', 'ph', { phChild: 'c2' }],
])('an opening in %s is dropped when %s moves to %j', (destination, role, moved) => {
  sign(role);
  // Every field that a case moves has a different value here, so the opening counts before the
  // move and only the move can end it.
  const page = pageWith({
    lmsSession: 0,
    page: 'adminMaterials',
    gvClass: 'A',
    lmsClassId: 'A',
    phChild: 'c1',
  });
  const ticket = context.beginOpen(page, destination, file);
  expect(context.openLive(page, ticket)).toBe(true);
  // Written straight into the state, because a patch through setState would wait for a render.
  Object.assign(page.state, moved);
  expect(context.openLive(page, ticket)).toBe(false);
});

test('a failure marks the row, unless a newer user has the place', () => {
  const page = pageWith();
  const ticket = context.beginOpen(page, 'lesson', file);
  // An error with the code 'stale' writes nothing, but it doesn't use up the ticket: the next
  // failure with the same ticket still marks the row.
  expect(context.applyOpenError(page, ticket, { code: 'stale', message: 'x' })).toEqual({ applied: false });
  context.applyOpenError(page, ticket, null);
  const error = 'Không mở được học liệu.';
  expect(page.patches).toEqual([
    {
      ...{ lessonMatOpenHref: '', lessonMatOpenClassId: '', lessonMatOpenMatId: '', classMatNotice: error },
      ...{ lessonMatOpenBusyId: '', lessonMatFailId: 'm1', lessonMatFailText: error },
    },
  ]);
});

const idle = { label: 'Mở', status: '', href: '', ready: false, busy: false };
const openView = { openId: 'm1', href: 'blob:1' };

// Being busy goes before a link that is already there, so the row offers no old link while a new
// one is fetched. A failure shows on its own row only, and a file opened in another row leaves
// this one idle.
test.each([
  [
    { ...openView, busyId: 'm1' },
    { label: 'Đang mở…', status: 'Đang lấy tệp theo quyền hiện tại.', busy: true },
  ],
  [openView, { status: 'Tệp đã sẵn trên dòng này.', href: 'blob:1', ready: true }],
  [{ openId: 'm1', href: '', failId: 'm1', error: 'Lỗi' }, { status: 'Lỗi' }],
  [{ ...openView, openId: 'm2' }, {}],
])('the open button for %j', (view, chrome) => {
  expect(context.rowOpenChrome('m1', view)).toEqual({ ...idle, ...chrome });
  // A row without an id must not match the empty busyId, or it would look busy while nothing is
  // being opened.
  expect(context.rowOpenChrome('', { busyId: '' })).toEqual(idle);
});

test('a class that was lost closes its files, and its rows stay away until it is allowed again', () => {
  // Three places in different conditions: one with a link for B, one for A without a link, and one
  // with a link but no class.
  const page = pageWith({
    ...{
      classMatOpenClassId: 'B',
      classMatOpenHref: 'blob:b',
      lessonMatOpenClassId: 'A',
      lessonMatOpenHref: '',
    },
    ...{ matOpenClassId: '', matOpenHref: 'blob:m' },
  });
  // Taken while B is still allowed, to see further down that the loss ends it for good.
  const before = context.beginOpen(page, 'class', { id: 'm1', classId: 'B' });
  // B counts as lost because an open place holds it, C because the last argument names it; neither
  // is among the allowed classes. The place without a class is left alone, and B's link is handed
  // back in hrefs.
  expect(context.scrubLostOpens(page, ['A'], false, ['C', 'A'])).toEqual({
    patch: {
      ...{ classMatOpenHref: '', classMatOpenTitle: '', classMatOpenClassId: '', classMatOpenMatId: '' },
      classMatNotice: '',
    },
    hrefs: ['blob:b'],
    dropped: true,
  });
  const list = ['A', 'B', 'C', ''].map((classId) => ({ classId }));
  context.applyList(page, ticketOf(page), list);
  // The later list still brings rows of B and C, and they are filtered out. A row without a class
  // belongs to no lost class and stays.
  expect(page.patches.at(-1)?.fbMaterials).toEqual([{ classId: 'A' }, { classId: '' }]);
  context.scrubLostOpens(page, ['A', 'B', 'C']);
  context.applyList(page, ticketOf(page), list);
  expect(page.patches.at(-1)?.fbMaterials).toEqual(list);
  // Allowing B again brings back its rows, but not an opening that began before the loss.
  expect(context.openLive(page, before)).toBe(false);
  // With true as the third argument something counts as dropped even though A and B, the classes
  // of the open places, are allowed.
  expect(context.scrubLostOpens(page, ['A', 'B'], true).dropped).toBe(true);
});

test('moving to another class empties the class’s and the lesson’s places only', () => {
  const patch = context.droppedOpenPatch();
  expect(Object.keys(patch)).toHaveLength(15);
  // No field of the store's own place, which start with 'mat', may be in the patch, nor the type
  // and name of a file.
  expect(Object.keys(patch).filter((field) => /^mat|Mime$|OpenName$/.test(field))).toEqual([]);
});

/** Answers in turn whether the opening still counts. */
const stillFor = (answers: number) => () => answers-- > 0;
/**
 * Writes type and bytes into the link, so that the expected href shows which type the file was
 * given.
 */
const remember = (bytes: unknown, type: string) => `blob:${type}:${String(bytes)}`;
/**
 * What remains of a file declared as 'text/html' or 'image/svg+xml': it gets the neutral type
 * instead of its own, whereas 'image/png' is kept.
 */
const plainFile = {
  mode: 'file',
  href: 'blob:application/octet-stream:1,2',
  type: 'application/octet-stream',
  ephemeral: true,
};

// The number tells how many checks still find the opening alive. With 0 it ends before a link
// exists, so there is nothing to revoke. With 2 the link has been made by the time a check fails,
// so it must be revoked and reported. 9 is more than enough to finish.
test.each([
  [
    { sourceType: 'url', url: 'https://a' },
    9,
    { mode: 'url', href: 'https://a', title: '', ephemeral: false },
  ],
  [{ sourceType: 'url', url: 'data:text/html,x' }, 9, { error: 'Chưa có tệp hoặc URL.' }],
  [{ title: 'T' }, 9, { error: 'Chưa có tệp hoặc URL.' }],
  [{ storagePath: 'p', contentType: 'text/html', title: 'T' }, 9, { ...plainFile, title: 'T' }],
  [{ storagePath: 'p', contentType: 'image/png' }, 0, { stale: true }],
  [{ storagePath: 'p', contentType: 'image/png' }, 2, { stale: true, revoked: 'blob:image/png:1,2' }],
])('the material %j while the opening counts for %i steps', (row, steps, sealed) => {
  const revoke = vi.fn();
  const answer = context.sealBytes(row, new Uint8Array([1, 2]), stillFor(steps), remember, revoke);
  // A case that ends stale overrides the false that stands in front of it.
  expect(answer).toEqual({ stale: false, ...sealed });
  expect(revoke).toHaveBeenCalledTimes('revoked' in sealed ? 1 : 0);
});

// Empty data means that there is no file, while data that can't be decoded gets its own text.
// 'AQI=' decodes to the bytes 1 and 2.
test.each([
  [
    { mode: 'url', url: 'https://a', title: 'T' },
    { mode: 'url', href: 'https://a', title: 'T', ephemeral: false },
  ],
  [{ mode: 'url', url: 'javascript:x' }, { error: 'Học liệu chưa có tệp.' }],
  [{ mode: 'file', dataBase64: '' }, { error: 'Học liệu chưa có tệp.' }],
  [{ mode: 'file', dataBase64: 'a-b_' }, { error: 'Không đọc được tệp.' }],
  [
    { mode: 'file', dataBase64: 'AQI=', contentType: 'image/svg+xml' },
    { ...plainFile, title: '', bytes: new Uint8Array([1, 2]) },
  ],
  [null, { error: 'Học liệu chưa có tệp.' }],
])('the link answer %j', (answer, opening) => {
  expect(context.openFromLink(answer, null, remember)).toEqual({ stale: false, ...opening });
});

// In turn: nothing, padding alone, a length that is no multiple of four, a single character that
// can't fill a byte, the URL alphabet with '-' and '_', and padding in the middle.
test.each(['', '=', 'AQI', 'A===', 'AQ-_', 'AQ==AQ=='])('%j is no file', (data) => {
  expect(() => context.bytesFromBase64(data)).toThrow('Không đọc được tệp.');
});

test('a file of the greatest size decodes, line breaks and all', () => {
  // Each 'AQID' gives three bytes, so five million of them make 15,000,000, and 'AQ==' adds one
  // more. The line break and the space must not count towards the length.
  const data = `${'AQID'.repeat(5_000_000)}\n AQ==`;
  expect(context.bytesFromBase64(data)).toHaveLength(15_000_001);
});

// A failed precondition is told apart by its reason: 'too-large' has a fixed text, 'not-ended'
// passes on the server's message with the time in it, and without a reason a general text is used.
test.each([
  [{ code: 'functions/permission-denied' }, 'Tài khoản không có quyền mở học liệu này.'],
  [
    { code: 'failed-precondition', details: { reason: 'too-large' } },
    'Tệp quá lớn để mở trực tiếp — liên hệ trung tâm.',
  ],
  [
    { code: 'failed-precondition', details: { reason: 'not-ended' }, message: 'Mở sau 20:00.' },
    'Mở sau 20:00.',
  ],
  [{ code: 'failed-precondition' }, 'Chưa mở được học liệu.'],
  [{ code: 'internal' }, 'Không mở được học liệu.'],
])('the link failure %j', (error, text) => {
  expect(context.linkErrorText(error)).toBe(text);
});
