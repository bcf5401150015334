/*
 * Tests the certificate viewer and the stamp watch together on one portal page with a stubbed
 * provider. `watching` signs a user in, starts the watch and hands back its callbacks, so a test
 * can move the stamp or refuse the watch by hand. Held answers let a test choose the order in
 * which files and lists arrive, and `revoked` records the file addresses that were released.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { heldAnswers } from '../../../../test/fixtures/held-answers';
import { portalPage, rendered, signIn } from '../../../../test/fixtures/portal-page';
import type {
  CertificateRow,
  DataOperations,
  OpenedCertificate,
  SignedUser,
} from '../../../provider/contract';
import { bindings } from './viewer';

// The stub offers just enough of `document` for dialogs to open and close without a browser.
beforeAll(async () => {
  await loadScripts('cert-ops');
  vi.stubGlobal('document', { activeElement: null, body: null, getElementById: () => null });
});

const row: CertificateRow = {
  id: 'c1',
  studentUid: 'an',
  title: 'Chặng 1',
  fileVersion: 1,
  filePath: 'c1.pdf',
};
const file = (href: string) => ({ href, title: '', type: 'application/pdf', fileName: 'c1.pdf' });

/**
 * The user object is handed to `signIn` as it is, which lets the parent's test change the recorded
 * child later.
 */
async function watching(user: Partial<SignedUser> = { uid: 'an', role: 'hv' }) {
  const files = heldAnswers<CertificateRow, OpenedCertificate>();
  const lists = heldAnswers<unknown, CertificateRow[]>();
  const stop = vi.fn();
  const revoked: string[] = [];
  const watch = vi.fn<DataOperations['watchCertStamp']>(() => stop);
  signIn(user, { openCertificate: files.ask, listCertificates: lists.ask, watchCertStamp: watch });
  Object.assign(globalThis.OEAuth ?? {}, { revokeOpenBlob: (href: string) => revoked.push(href) });
  const page = await portalPage({ phChild: 'an' });
  page.startCertWatch();
  // The first argument is the learner's uid and is skipped; the next two are the callbacks for a
  // new stamp and for an error.
  const [, stamp, fail] = watch.mock.calls[0] ?? [];
  return { page, files, lists, watch, stop, revoked, stamp, fail };
}

test('a file that comes too late is released at once, the one that shows when the dialog closes', async () => {
  const { page, files, revoked } = await watching();
  page.certOpen(row);
  page.certOpen({ ...row, id: 'c2' });
  // The second request is answered first. The first answer then finds its request outdated, so
  // 'blob:1' is revoked at once while 'blob:2' stays on show.
  await files.answer(1, file('blob:2'));
  await files.answer(0, file('blob:1'));
  expect([page.state.certView?.href, revoked]).toEqual(['blob:2', ['blob:1']]);
  page.closeModal();
  await rendered(page);
  expect([page.state.certView, revoked]).toEqual([null, ['blob:1', 'blob:2']]);
});

test.each([true, false])(
  'a PDF gets a frame only where the browser can fill it: %s',
  async (pdfViewerEnabled) => {
    vi.stubGlobal('navigator', { pdfViewerEnabled });
    const { page, files } = await watching();
    page.certOpen(row);
    await files.answer(0, file('blob:1'));
    const { isFrame, elsewhere } = bindings(page).certificateViewer ?? {};
    // Frame and hint exclude each other: with a PDF viewer the hint is empty, without one the
    // frame is off and the hint has words.
    expect([isFrame, elsewhere === '']).toEqual([pdfViewerEnabled, pdfViewerEnabled]);
  },
);

// The last case also adds a second certificate, which shows that a changed list alone doesn't
// close the viewer; the open row must have gone or changed its `fileVersion`.
test.each<[name: string, now: CertificateRow[], notice: string]>([
  ['revoked', [], 'Chứng nhận “Chặng 1” không còn hiển thị (trung tâm đã thu hồi) — đã đóng.'],
  [
    'replaced',
    [{ ...row, fileVersion: 2 }],
    'Chứng nhận “Chặng 1” vừa được thay tệp — mở lại để xem bản mới.',
  ],
  ['left as it was', [row, { ...row, id: 'c2' }], ''],
])('the stamp moves, and the open certificate was %s', async (_, now, notice) => {
  const { page, files, lists, stamp } = await watching();
  page.certOpen(row);
  await files.answer(0, file('blob:1'));
  // The first stamp is only the starting point and the repeated 4 is no change, so no list is
  // asked for until 5 arrives.
  stamp?.(4);
  stamp?.(4);
  expect(lists.asked).toEqual([]);
  stamp?.(5);
  await lists.answer(0, now);
  expect(page.state).toMatchObject({
    quyenNotice: notice,
    modal: notice ? '' : 'certView',
    fbCertificates: now,
  });
});

test('a refused watch closes the viewer and is not tried again', async () => {
  const { page, files, watch, stop, fail, revoked } = await watching();
  page.certOpen(row);
  await files.answer(0, file('blob:1'));
  fail?.(Object.assign(new Error('Từ chối'), { code: 'permission-denied' }));
  await rendered(page);
  // The refused watch keeps its key, so this call returns early: still one `watch` call and one
  // `stop`.
  page.startCertWatch();
  expect([watch.mock.calls.length, stop.mock.calls.length, revoked]).toEqual([1, 1, ['blob:1']]);
  expect(page.state.quyenNotice).toBe('Chứng nhận không còn mở được với quyền hiện tại — đã đóng.');
});

test("a parent's watch waits for the recorded choice, and the last child's answer changes nothing", async () => {
  const parent: Partial<SignedUser> = { uid: 'ph', role: 'ph', selectedStudentUid: 'an' };
  const { page, lists, watch, stamp } = await watching(parent);
  stamp?.(1);
  stamp?.(2);
  // The page now shows 'binh' while the parent's record still names 'an', so the watch waits. The
  // list asked for at stamp 2 belongs to the old key, and its late answer is dropped.
  page.setState({ phChild: 'binh' });
  await rendered(page);
  page.startCertWatch();
  await lists.answer(0, [row]);
  expect(page.state.fbCertificates).toBeNull();
  Object.assign(parent, { selectedStudentUid: 'binh' });
  page.startCertWatch();
  expect(watch.mock.calls.map(([uid]) => uid)).toEqual(['an', 'binh']);
  // 'arm' for 'an', 'wait' while record and page disagree, 'arm' again for 'binh'.
  expect(page._certTrace.map(({ step }) => step)).toEqual(['arm', 'wait', 'arm']);
});
