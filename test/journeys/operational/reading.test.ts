/** Each role reads its own part of a centre that is larger than one page of any list, and changes nothing. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { centreSeed } from '../../../host/backend/seed';
import { READ_CALLABLES, READ_METHODS } from '../../../src/provider/read-only/policy';
import { accessibilityFaults } from '../../support/axe';
import { type Cloud, newCloud } from '../../support/cloud';
import { follow, open, said, tab } from '../../support/phone';
import { signInToWindow } from '../../support/phone/operational';

/**
 * Built anew by each test that needs it, so changed records and recorded requests do not reach the
 * next test.
 */
const largeCentre = () => newCloud(centreSeed({ accounts: 120, familyLinks: 60 }));
/**
 * Rows that a search has taken from view fall out of the count.
 */
const shownRows = (page: Page) => page.locator('main [data-search]:visible');
/**
 * Looks for a toast that is on now, so one left from an earlier step would satisfy it too; a loop
 * has to clear it between rounds.
 */
const readOnlyToast = (page: Page) =>
  page.locator('#toast.on', { hasText: 'chế độ xác minh chỉ đọc' }).waitFor();

/** The page itself may not ask for the curriculum; the provider does, to find a lesson. */
const reads = [...READ_CALLABLES, 'staffCatalog', 'certificateFile', 'learnerWorkFile'];

/**
 * Lets through only what is known to read: a call counts as a write as soon as one of its names is
 * not in `reads`. A new callable therefore fails these tests until it is listed.
 */
function writesOf({ asked }: Cloud) {
  return asked.filter(
    ({ kind, names }) => kind === 'write' || (kind === 'call' && names.some((name) => !reads.includes(name))),
  );
}

/** What the press on a tab has read. */
async function readFor(cloud: Cloud, page: Page, name: string): Promise<string[]> {
  // `asked` only grows here, so its old length marks where this tab begins: with 3 requests before
  // and 5 after, the last two are the answer. A name asked for twice appears twice.
  const before = cloud.asked.length;
  await openTab(page, name);
  return cloud.asked.slice(before).flatMap(({ names }) => names);
}

async function openTab(page: Page, name: string): Promise<string> {
  await tab(page, name).click();
  return said(page);
}

/** Presses a button, and answers what the Android host was given: a file's size or a link. A failure answers its toast. */
async function givenToHost(page: Page, name: string): Promise<unknown> {
  // The hooks must be in place before the press. `given` is left undeclared to become a global
  // that the later call can read, and the block ends in null because evaluating to the promise
  // would wait for a press that has not come. Whichever of the three happens first settles it; the
  // others are then ignored.
  await page.evaluate(`{
    given = new Promise((resolve) => {
      __quiloTransfer = async (href) => resolve((await (await fetch(href)).blob()).size);
      __quiloOpenExternal = (url) => (resolve(url), true);
      new MutationObserver(() => resolve(toast.textContent)).observe(toast, { childList: true });
    });
    null;
  }`);
  await page.getByRole('button', { name }).first().click();
  return page.evaluate('given');
}

test('an administrator reads every page of every list', async () => {
  const cloud = await largeCentre();
  // Set before signing in. An id that begins with zz sorts late, so a list read in order of id and
  // stopped after its first page would be short of this link.
  cloud.set('familyLinks/zz-last', { parentUid: 'demo-ph', studentUid: 'hv-11', status: 'pending' });
  const { page, errors } = await signInToWindow(cloud, 'demo-admin');
  const pending = cloud.list('familyLinks').filter(({ status }) => status === 'pending');
  expect(await page.getByRole('heading', { name: 'Liên kết phụ huynh' }).count()).toBe(pending.length);
  expect(await accessibilityFaults(page)).toEqual([]);

  // Compared as sets because a list of several pages asks for the same name again and again; what
  // counts is that nothing but `users` is read.
  expect(new Set(await readFor(cloud, page, 'Nhân sự'))).toEqual(new Set(['users']));
  expect(await shownRows(page).count()).toBe(cloud.list('users').length);
  // Capitals must not matter to the search.
  await page.getByLabel('Tìm hồ sơ').fill('TRẦN HÀ ANH');
  expect(await shownRows(page).count()).toBe(1);

  await openTab(page, 'Quản lý');
  expect(await follow(page, 'Mở Nhật ký thay đổi')).toContain(
    `Tổng cộng ${cloud.list('auditLog').length} bản ghi`,
  );
  // The badges show the stored action as it is, so every kind in the log has to turn up, and no
  // other.
  expect(new Set(await shownRows(page).locator('.badge').allTextContents())).toEqual(
    new Set(cloud.list('auditLog').map(({ action }) => action)),
  );
  const moves = cloud.list('auditLog').filter(({ action }) => action === 'sessionMove');
  await page.getByLabel('Tìm nhật ký').fill('sessionmove');
  expect(await shownRows(page).count()).toBe(moves.length);
  // The log stores only a uid, while the search below is by the person's name, so the rows have to
  // carry the name that belongs to it.
  const byAdmin = cloud.list('auditLog').filter(({ byUid }) => byUid === 'demo-admin');
  await page.getByLabel('Tìm nhật ký').fill('phan thanh hương');
  expect(await shownRows(page).count()).toBe(byAdmin.length);
  await page.getByRole('button', { name: 'Quay lại' }).click();
  await follow(page, 'Mở Học liệu');
  expect(await shownRows(page).count()).toBe(cloud.list('materials').length);
  await open(page, 'assignments');
  expect(await shownRows(page).count()).toBe(cloud.list('assignments').length);

  await open(page, 'student', { classId: 'WAY-01', uid: 'demo-hv-a' });
  // The screen must show these rows and no others: session 3 with status absent reads "Buổi 3 ·
  // absent". Both sides are sorted, so the order on screen is not tested.
  const own = cloud
    .list('attendance')
    .filter((row) => row.classId === 'WAY-01' && row.studentUid === 'demo-hv-a');
  expect((await shownRows(page).locator('b', { hasText: 'Buổi' }).allInnerTexts()).sort()).toEqual(
    own.map((row) => `Buổi ${row.sessionNo} · ${row.status}`).sort(),
  );
  expect([errors, writesOf(cloud)]).toEqual([[], []]);
});

test('no click, forged submit or console call sends a write', async () => {
  const cloud = await newCloud();
  const { page } = await signInToWindow(cloud, 'demo-admin', 1440);
  const approve = page.locator('button[data-go=family]').first();
  expect(await approve.isVisible()).toBe(false);
  // Playwright will not click a hidden button, so the event is sent to it directly, as a script in
  // the page could do.
  await approve.dispatchEvent('click');
  await readOnlyToast(page);
  expect(await page.locator('main').getAttribute('data-screen')).toBe('home');

  const forms = [
    ['classEdit', { id: 'WAY-01' }],
    ['personEdit', { uid: 'demo-gv' }],
    ['journal', { id: 'way01s16' }],
  ] as const;
  for (const [screen, params] of forms) {
    await open(page, screen, params);
    const form = page.locator('form[data-editor]').first();
    expect(await form.isVisible()).toBe(false);
    // Takes away the toast of the round before; otherwise the wait below would pass even if this
    // submit had been let through in silence.
    await page.evaluate('toast.className = ""');
    await form.dispatchEvent('submit');
    await readOnlyToast(page);
    // The submit is stopped before the form reports anything of its own.
    expect(await form.locator('[data-form-error]').textContent()).toBe('');
  }

  // A read's answer must not carry the database's client, and the policy cannot be taken off.
  expect(await page.evaluate("Object.keys(OEAuth.data._workScope('users', { classId: 'x' }))")).toEqual([
    'rows',
  ]);
  await expect(page.evaluate('QuiloOperational.dispose()')).rejects.toThrow('chế độ chỉ đọc');
  // Evaluated strings run in sloppy mode, where deleting a fixed property answers false instead of
  // throwing; `Reflect.set` answers false for one that cannot be written.
  expect(
    await page.evaluate("[delete OEAuth.__quiloOperationalProvider, Reflect.set(OEAuth, 'data', {})]"),
  ).toEqual([false, false]);

  // Calls each function of `OEAuth.data` that is not a known read, all with the same arguments,
  // then three other ways to change something. A refusal gives its code and a success gives
  // 'done', which would show up in the set of codes below.
  const codes = await page.evaluate<unknown[]>(`Promise.all([
    ...Object.keys(OEAuth.data)
      .filter((name) => typeof OEAuth.data[name] === 'function' && !${JSON.stringify(READ_METHODS)}.includes(name))
      .map((name) => OEAuth.data[name]('WAY-01', 1, 'demo-hv-a', { status: 'absent' })),
    QuiloNavigation.write('setClassCapacity', 'WAY-01', 30),
    OEAuth.resetPassword('quan-tri@quilo.example'),
    OEAuth.data.callReadOp('sessionCancel', { sessionId: 'way01s16', reason: 'x', opId: 'x' }),
  ].map((answer) => answer.then(() => 'done', ({ code }) => code)))`);
  // Guards the check after it, which would prove little if the filter had left only a few methods.
  expect(codes.length).toBeGreaterThan(90);
  // A Set keeps the order in which values first came, so the general refusal has to appear before
  // the one for callables.
  expect([...new Set(codes)]).toEqual(['quilo/read-only', 'quilo/read-only-callable']);
  expect(writesOf(cloud)).toEqual([]);
});

test('a teacher reads their classes, and of a substituted one the single session', async () => {
  const cloud = await largeCentre();
  // Stood in for last week, which tells no learners any more.
  cloud.update('sessions/a302s01', { staffUid: 'demo-gv' });
  const { page, errors } = await signInToWindow(cloud, 'demo-gv', 768);
  expect(await accessibilityFaults(page)).toEqual([]);
  await follow(page, 'Chấm ngay');
  expect(await follow(page, /^Chấm /)).toMatch(/Đang chấm phiên bản \d · .*Lịch sử bài nộp/s);

  // Both classes: a lesson, and the make-up that teaches the lesson of a cancelled session.
  await open(page, 'journal', { id: 'way01s08' });
  expect(await said(page)).toContain('Đọc True / False / Not Given');
  await open(page, 'journal', { id: 'a107bu1' });
  expect(await said(page)).toContain('Quần áo của con');

  const read = await readFor(cloud, page, 'Lịch dạy');
  // Not made a set, so the teacher's classes must be asked for exactly once; the three names
  // filtered out may come any number of times.
  expect(read.filter((name) => !['sessions', 'curriculum', 'users'].includes(name))).toEqual(['gvMyClasses']);
  // A newly opened tab starts at its top, wherever the screen before it was scrolled to.
  expect(await page.evaluate('scrollY')).toBe(0);
  await page.getByLabel('Lớp học').selectOption('KA-03');
  const substituted = cloud
    .list('sessions')
    .filter((row) => row.classId === 'KA-03' && row.staffUid === 'demo-gv');
  // The order is compared as well, and any session of this class that the teacher does not take
  // would fail here.
  expect(await shownRows(page).evaluateAll((rows) => rows.map((row) => row.dataset.session))).toEqual(
    substituted.map(({ id }) => id),
  );
  expect(await follow(page, /^Xem buổi \d/)).not.toContain('Bài tập của lớp');
  // The screen has to say why there is no journal, as an empty one would look like a lesson
  // without records.
  expect(await follow(page, 'Nhật ký')).toContain(
    'Chưa có API đọc nhật ký và điểm danh theo quyền buổi dạy thay.',
  );
  await open(page, 'classes', { id: 'KA-03' });
  expect(await page.locator('.actions button').allInnerTexts()).toEqual(['Học liệu']);
  expect([errors, writesOf(cloud)]).toEqual([[], []]);
});

test('a learner reads their results and opens their files', async () => {
  const cloud = await largeCentre();
  const { page, errors } = await signInToWindow(cloud, 'demo-hv-a');
  const home = await said(page);
  // A learner may not read who their teachers are.
  expect(home).toContain('Giáo viên: Giáo viên');
  // At least one lesson must be completed: 7/24 matches and 0/24 does not. The `s` flag lets the
  // dot run across line breaks.
  expect(home).toMatch(/Đã hoàn thành: [1-9]\d*\/24 buổi.*\d+\/\d+ bản ghi có đi học/s);
  expect(await accessibilityFaults(page)).toEqual([]);
  await follow(page, 'Chứng nhận');
  // A failure would answer the text of the toast, which is not a number and so fails this
  // comparison.
  expect(await givenToHost(page, 'Mở tệp chứng nhận')).toBeGreaterThan(0);

  await openTab(page, 'Trang chủ');
  await follow(page, 'Kho học liệu');
  expect(await accessibilityFaults(page)).toEqual([]);
  await page.getByLabel('Tìm học liệu').fill('Đề cương');
  // The material can be found in the list, but opening it is refused for this class, and the
  // reason reaches the learner.
  expect(await givenToHost(page, 'Mở / tải tệp')).toBe('Học liệu chưa được mở cho lớp này.');
  await page.getByLabel('Tìm học liệu').fill('Three thin thinkers');
  expect(await givenToHost(page, 'Mở / tải tệp')).toBeGreaterThan(0);
  await page.getByLabel('Tìm học liệu').fill('');
  expect(await givenToHost(page, 'Mở liên kết học liệu: Bảng âm tương tác')).toBe(
    'https://example.com/phonemic-chart',
  );

  // Needs a submission with a stored file. If there were none, the button looked for below would
  // not exist and the test would fail there.
  const work = cloud.list('submissions').find((row) => row.studentUid === 'demo-hv-a' && row.storagePath);
  await open(page, 'submission', { id: work?.assignmentId });
  expect(await givenToHost(page, `Mở tệp ${work?.fileName}`)).toBe(work?.fileSize);
  // Two steps back are handled in the page, from the submission and from the library; the third
  // answers false as nothing is left. The visit to the certificates came before the home tab was
  // pressed and no longer counts.
  expect(await page.evaluate('[QuiloMobileBack(), QuiloMobileBack(), QuiloMobileBack()]')).toEqual([
    true,
    true,
    false,
  ]);
  expect([errors, writesOf(cloud)]).toEqual([[], []]);
});

test('a parent has the children of active links alone, and the choice stays in the page', async () => {
  const cloud = await largeCentre();
  // A third link that is only pending, so the home screen still has to speak of two approved
  // profiles.
  cloud.set('familyLinks/demo-ph_hv-11', { parentUid: 'demo-ph', studentUid: 'hv-11', status: 'pending' });
  const { page, errors } = await signInToWindow(cloud, 'demo-ph');
  const known = cloud.list('attendance').filter((row) => row.studentUid === 'demo-hv-a').length;
  expect(await said(page)).toMatch(new RegExp(`2 hồ sơ đã duyệt.*Tính trên ${known} bản ghi điểm danh`, 's'));
  expect(await accessibilityFaults(page)).toEqual([]);

  // Ended while the page is open, so the next tab has to notice it rather than go on with the
  // child chosen before.
  cloud.update('familyLinks/demo-ph_demo-hv-a', { status: 'ended' });
  expect(await openTab(page, 'Kết quả')).toContain('Chọn con đã được duyệt liên kết trên Trang chủ');
  expect(await follow(page, 'Về Trang chủ')).toContain('1 hồ sơ đã duyệt');
  await page.getByRole('button', { name: 'Trần Minh Khôi' }).click();
  await page.getByText('Dữ liệu của Trần Minh Khôi').waitFor();
  expect(await openTab(page, 'Lớp của con')).toMatch(/Đang xem\s+Trần Minh Khôi/);
  await open(page, 'certificates');
  expect(await said(page)).toContain('Kể chuyện trước khán giả');
  expect(await givenToHost(page, 'Mở tệp chứng nhận')).toBeGreaterThan(0);

  await openTab(page, 'Tài khoản');
  await page.getByRole('button', { name: 'Đăng xuất / đổi vai' }).click();
  await page.locator('#operational-login-form').waitFor();
  // The stored choice is still the first child although the other one was picked, so the picking
  // was never written.
  expect([errors, writesOf(cloud), cloud.get('users/demo-ph')?.selectedStudentUid]).toEqual([
    [],
    [],
    'demo-hv-a',
  ]);
});
