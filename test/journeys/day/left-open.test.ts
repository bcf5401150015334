/** Pages that stay open over the end of a lesson, a night, a week or an update of the site. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { DAY_MS } from '../../../src/common/vietnam-time';
import { dayFirst } from '../../../src/common/words';
import type { PageKey } from '../../../src/portal/pages';
import { addDays, todayVn } from '../../../src/rules/schedule';
import { newPage } from '../../support/browser';
import { comeBack, itIs } from '../../support/clock';
import { type Cloud, newCloud, open } from '../../support/cloud';
import { button, shown } from '../../support/page';
import { newPhone, painted, said, signIn, tab } from '../../support/phone';
import { signInToWindow } from '../../support/phone/operational';
import { dialogOf, enterAs, goTo } from '../../support/portal';
import { readTab, wednesday } from '../../support/portal/day';
import { mark, openClass } from '../../support/portal/teaching';

/**
 * The other days are counted from this Wednesday, so Sunday closes its week and Monday opens the
 * next one. A step from Sunday to Monday therefore crosses a day and a week at once.
 */
const thursday = addDays(wednesday, 1);
const sunday = addDays(wednesday, 4);
const monday = addDays(wednesday, 5);

/** Before the centre's own lessons begin. */
function planLesson(cloud: Cloud, id: string, date: string, no: number): void {
  // Times are minutes since midnight: 360 is 06:00 and 420 is 07:00. The tests set their clocks
  // around these two, for instance 05:50 and 06:05, or 06:50 and 07:01.
  const lesson = { classId: 'WAY-01', staffUid: 'demo-gv', status: 'scheduled', contentSessionNo: no };
  cloud.set(`sessions/${id}`, { ...lesson, date, startMin: 360, endMin: 420 });
}

/**
 * The rendered text of the main part, line by line. It is a single reading that doesn't wait for
 * loading to finish, so callers have to poll or compare.
 */
const linesOf = async (page: Page) => (await page.locator('main').innerText()).split('\n');

/** The page that stood open says what it says to somebody who has only just come. */
async function expectFresh(cloud: Cloud, page: Page, uid: string, key: PageKey): Promise<void> {
  // The second sign-in starts from nothing at the same page key, so its text is what the clock and
  // the records give now.
  const fresh = await cloud.signIn(uid, { at: key });
  // Lines that stand on one page but not on the other, looked for in both directions. Both pages
  // are read again at each poll, since either may still be loading. Order and repeated lines don't
  // count: a line shown twice on one page and once on the other passes.
  const differing = async () => {
    const [old, now] = await Promise.all([linesOf(page), linesOf(fresh.page)]);
    return [...old.filter((line) => !now.includes(line)), ...now.filter((line) => !old.includes(line))];
  };
  await expect.poll(differing).toEqual([]);
}

test('a teacher finds the lesson of the hour, and what was typed before it began', async () => {
  // Half past six lies within the first lesson, 06:00 to 07:00, so the button has to lead to
  // lesson 21. The second lesson is a day away at the same hour.
  await itIs(wednesday, '06:30');
  const cloud = await newCloud();
  planLesson(cloud, 'first', wednesday, 21);
  planLesson(cloud, 'second', thursday, 22);
  const { page, errors } = await cloud.signIn('demo-gv');
  await openClass(page, 'WAY-01');
  await button(page, 'Điểm danh & ghi nhật ký').click();
  await shown(page.getByRole('tablist'), 'Điểm danh');
  await shown(page, /^Buổi 21$/);
  await page.getByRole('link', { name: '‹ Lớp WAY-01' }).click();

  // Ten minutes before Thursday's lesson. The page is neither reloaded nor told of a return, so
  // the press itself has to find lesson 22 instead of yesterday's 21.
  await itIs(thursday, '05:50');
  await button(page, 'Điểm danh & ghi nhật ký').click();
  await shown(page, /^Buổi 22$/);
  await shown(page.locator('#oe-gv-log-sum'), 'Chưa ghi nhận');
  await page.locator('#oe-gv-tab-attend').click();
  // This mark is made before the lesson begins and saved only after 06:00. The "(1)" on the save
  // button further down shows that it outlived the return.
  await mark(page, 0, 'Vắng').click();
  await page.locator('#oe-gv-log-open').click();
  await dialogOf(page).locator(':focus').waitFor();
  await page.locator('#oe-gv-taught').fill('Hỏi và chỉ đường');

  await itIs(thursday, '06:05');
  // The lesson has begun five minutes ago and the dialog is still open with unsaved text. Whatever
  // the return refreshes must leave that field alone.
  await comeBack(page);
  expect(await page.locator('#oe-gv-taught').inputValue()).toBe('Hỏi và chỉ đường');
  await page.locator('#oe-gv-log-save').click();
  // The dialog has to be gone before the roll behind it is saved.
  await dialogOf(page).waitFor({ state: 'detached' });
  await button(page, 'Lưu điểm danh (1)').click();
  await shown(page, 'Đã lưu điểm danh 1 học viên.');
  // Both records must carry the id of Thursday's lesson. Had the page held on to the lesson it
  // first opened, they would name "first" and number 21.
  expect(cloud.get('sessionLogs/WAY-01_22')).toMatchObject({ sessionId: 'second' });
  expect(cloud.list('attendance').filter(({ sessionId }) => sessionId === 'second')).toMatchObject([
    { sessionNo: 22, status: 'absent' },
  ]);
  expect(errors).toEqual([]);
});

test('an administrator finds the new day, and the new week', async () => {
  await itIs(sunday, '21:00');
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminHome' });
  await shown(page, `Lịch hôm nay (${dayFirst(sunday)})`);
  // The check over the whole range has to be finished before the night passes, so that the later
  // texts come from the return and not from the first load.
  await shown(page, 'Đã đối chiếu đủ khoảng này.');
  const timetable = await cloud.signIn('demo-admin', { at: 'adminSchedule' });
  await shown(timetable.page, /^\d+ buổi trong khoảng này$/);

  await itIs(monday, '07:30');
  await comeBack(page);
  await shown(page, `Lịch hôm nay (${dayFirst(monday)})`);
  await expectFresh(cloud, page, 'demo-admin', 'adminHome');
  await timetable.page.getByRole('heading', { level: 1 }).click();
  await comeBack(timetable.page);
  await expectFresh(cloud, timetable.page, 'demo-admin', 'adminSchedule');

  // One more day on, and this time without a return to the window: going to the timetable and back
  // within the portal must be enough to bring the new date.
  await itIs(addDays(monday, 1), '07:30');
  await goTo(page, 'Lịch học');
  await goTo(page, 'Quản trị trung tâm');
  await shown(page, `Lịch hôm nay (${dayFirst(addDays(monday, 1))})`);
  expect([...errors, ...timetable.errors]).toEqual([]);
});

/** The morning's lesson has its roll, its log and all that comes of it, and the evening's begins later. */
function recordLesson(cloud: Cloud): void {
  // The fields shared by the records tie them to the session with the id "morning", which has to
  // be planned beforehand. The roll and the report add the learner; the log and the homework
  // belong to the class.
  const lesson = { classId: 'WAY-01', sessionNo: 21, sessionId: 'morning', byUid: 'demo-gv' };
  const learner = { ...lesson, studentUid: 'demo-hv-a' };
  cloud.set('attendance/WAY-01_21_demo-hv-a', { ...learner, status: 'late', atMs: Date.now() });
  cloud.set('sessionLogs/WAY-01_21', { ...lesson, taught: 'Hỏi và chỉ đường' });
  const homework = { ...lesson, title: 'Bản đồ khu phố', dueAtMs: Date.now() + 5 * DAY_MS, maxScore: 10 };
  cloud.set('assignments/ban-do', { ...homework, status: 'published', publishedAt: new Date() });
  const report = { ...learner, periodKey: '2027-01', strengths: 'Phát âm rõ.', status: 'published' };
  cloud.set('progressReports/hoi-duong', { ...report, publishedAt: new Date() });
  // The evening lesson moves to 20:00 until 21:30 (1200 and 1290 minutes), which is still ahead
  // when the pages are looked at again at 15:00.
  cloud.update('sessions/way01s15', { startMin: 1200, endMin: 1290 });
}

/** Everything has been read. */
const settled = (page: Page) =>
  expect
    .poll(async () => {
      // Settled means that two readings a second and a half apart are the same and that no line
      // says it is loading. The second condition matters on a slow answer, where a loading text
      // could stand unchanged through both readings.
      const before = await linesOf(page);
      await page.waitForTimeout(1500);
      const isSame = before.join() === (await linesOf(page)).join();
      return isSame && !before.some((line) => /Đang tải/.test(line));
    })
    .toBe(true);

/** Answers which texts have been missing for a moment since, or stood there only for one. */
async function watchFlicker(page: Page): Promise<() => Promise<string[]>> {
  // The list of states lives in the page and goes on growing there; the test holds just a handle
  // to it. A reload would take the list away, so the page has to stay open until the answer is
  // asked for.
  const watched = await page.evaluateHandle(() => {
    // Only elements without child elements are read, so a text isn't counted again for each box
    // around it.
    const texts = () => document.querySelectorAll('main :not(:has(*), script, style)');
    const said = () => [...new Set([...texts()].map(({ textContent }) => textContent))];
    const states = [said()];
    const watch = { childList: true, characterData: true, subtree: true };
    // The observer sits on the body although the texts are sought in main, so it goes on working
    // if main itself is replaced. It is called once for a batch of changes, and what is noted is
    // the state after that batch.
    new MutationObserver(() => states.push(said())).observe(document.body, watch);
    return states;
  });
  return async () => {
    const states = await watched.jsonValue();
    // The first and the last state decide what counts. Say the states are A B, then B X, then A C:
    // A is in the first and last but was missing between, and X is in neither, so both are
    // reported. B left for good and C came to stay, so neither is a flicker. With a single state
    // nothing is reported.
    const [before = [], after = []] = [states.at(0), states.at(-1)];
    const lasting = before.filter((line) => after.includes(line));
    const known = [...before, ...after];
    const flickers = states.flatMap((state) => [
      ...lasting.filter((line) => !state.includes(line)),
      ...state.filter((line) => !known.includes(line)),
    ]);
    return [...new Set(flickers)];
  };
}

test('whoever comes back in the afternoon reads what was recorded since, and nothing flickers', async () => {
  await itIs(wednesday, '12:00');
  const cloud = await newCloud();
  planLesson(cloud, 'morning', wednesday, 21);
  // Without a written timetable the parent reads of the next lesson.
  cloud.update('classes/WAY-01', { sched: '' });
  const stay = async (uid: string, key: PageKey) => {
    const { page, errors } = await cloud.signIn(uid, { at: key });
    // Watching starts after the first load has settled; otherwise its loading texts would belong
    // to the first state or pass for flickers.
    await settled(page);
    const expectNow = () => expectFresh(cloud, page, uid, key);
    return { page, key, errors, expectNow, flickers: await watchFlicker(page) };
  };
  const visits = await Promise.all([
    stay('demo-ph', 'phHome'),
    stay('demo-hv-a', 'lms'),
    stay('demo-hv-a', 'lmsProgress'),
    stay('demo-gv', 'gvHome'),
    stay('demo-gv', 'gvClass'),
  ]);
  // The records arrive while the five pages stand open and watched, and the pages are told of a
  // return only after the clock has moved on to 15:00.
  recordLesson(cloud);
  await itIs(wednesday, '15:00');
  await Promise.all(visits.map(({ page }) => comeBack(page)));
  // This has to come before the flickers are asked for. It waits until each page has caught up,
  // and the last state is taken as the final one: asked too early, a loading text could pass for
  // lasting.
  await Promise.all(visits.map(({ expectNow }) => expectNow()));
  expect(await Promise.all(visits.map(({ flickers }) => flickers()))).toEqual(visits.map(() => []));

  // The way by another page is a return too, and the week that was looked at there changes nothing at home.
  const homes = visits.filter(({ key }) => key !== 'lmsProgress' && key !== 'gvClass');
  // Three pages are left: those of the parent, the learner and the teacher. Each goes to the
  // timetable and turns to the next week, so that a week other than the current one has been read
  // on that device.
  await Promise.all(
    homes.map(async ({ page }) => {
      await open(page, 'adminSchedule');
      await button(page, 'Tuần sau').click();
      await shown(page, /^\d+ buổi trong khoảng này$/);
    }),
  );
  // The changes are made while the homes are out of sight: a new line in the report, and the
  // evening lesson ten minutes later, at 20:10. Opening the home again must show both without a
  // reload.
  cloud.update('progressReports/hoi-duong', { suggest: 'Đọc to mỗi tối.' });
  cloud.update('sessions/way01s15', { startMin: 1210 });
  await Promise.all(homes.map(({ page, key }) => open(page, key)));
  await Promise.all(homes.map(({ expectNow }) => expectNow()));
  expect(visits.flatMap(({ errors }) => errors)).toEqual([]);
});

test("a lesson's materials open at its end", async () => {
  await itIs(wednesday, '06:50');
  const cloud = await newCloud();
  planLesson(cloud, 'first', wednesday, 21);
  // The material hangs on lesson 21 alone, which ends at 07:00. The list of further lessons is
  // emptied so that none of them can open it earlier.
  cloud.update('materials/m-way-bieu-do', { sessionNo: 21, alsoSessionNos: [] });
  const learner = await cloud.signIn('demo-hv-a');
  await learner.page.getByRole('link', { name: /^Xem toàn bộ/ }).click();
  const parent = await cloud.signIn('demo-ph');
  await readTab(parent.page, 'Học liệu');
  const row = (page: Page) => page.locator('li.lms-row', { hasText: 'biểu đồ thư viện' });
  for (const { page } of [learner, parent]) {
    // The status has to be awaited first. Counting buttons doesn't wait, so on a row that isn't
    // drawn yet the count would be zero and prove nothing.
    await row(page).getByRole('status').waitFor();
    expect(await button(row(page), 'Mở').count()).toBe(0);
  }
  // One minute past the end of the lesson. The return alone has to bring the button, for the
  // learner and for the parent.
  await itIs(wednesday, '07:01');
  for (const { page } of [learner, parent]) {
    await comeBack(page);
    await button(row(page), 'Mở').waitFor();
  }
  expect([...learner.errors, ...parent.errors]).toEqual([]);
});

test('a device that wakes up without a line keeps what it shows, and follows once it has one', async () => {
  await itIs(wednesday, '21:00');
  const cloud = await newCloud();
  const [admin, learner] = await Promise.all([
    cloud.signIn('demo-admin', { at: 'adminHome' }),
    cloud.signIn('demo-hv-a', { at: 'lms' }),
  ]);
  const visits = [admin, learner];
  // Both pages must have finished loading before the line is cut, or there would be nothing for
  // them to keep.
  await shown(admin.page, 'Đã đối chiếu đủ khoảng này.');
  await button(learner.page, 'Mở buổi học').waitFor();
  for (const { page } of visits) await page.context().setOffline(true);
  await itIs(thursday, '05:30');
  for (const { page } of visits) await comeBack(page);
  // The mark for today has moved to Thursday while there is no network, so it has to come from the
  // device's own clock.
  await shown(admin.page, 'T5 (nay)');
  // The rights are refreshed a moment after the return.
  await learner.page.waitForTimeout(1000);
  // An alert counts only if it has text. The expected value holds one empty list per page: neither
  // may complain about the missing line.
  const failures = visits.map(({ page }) => page.locator('main [role=alert]:not(:empty)').allInnerTexts());
  expect(await Promise.all(failures)).toEqual([[], []]);
  await button(learner.page, 'Mở buổi học').waitFor();

  // No return to the window follows here. Having the line again must be enough for both pages to
  // catch up with Thursday.
  for (const { page } of visits) await page.context().setOffline(false);
  await shown(admin.page, `Lịch hôm nay (${dayFirst(thursday)})`);
  await expectFresh(cloud, learner.page, 'demo-hv-a', 'lms');
  // Requests that failed while the line was cut leave their own messages in the browser; these are
  // expected and set aside, and any other error still fails the test.
  expect(
    [...admin.errors, ...learner.errors].filter((said) => !/ERR_INTERNET_DISCONNECTED/.test(said)),
  ).toEqual([]);
});

test("without a network the administrator's home shows the device's own records", async () => {
  const { page, errors } = await newPage();
  // The script runs before the page's own, so the page finds itself offline from its first line
  // on. The network isn't really cut.
  await page.addInitScript(() => Object.defineProperty(navigator, 'onLine', { value: false }));
  await enterAs(page, 'demo-admin');
  await shown(page, 'Đã đối chiếu đủ khoảng này.');
  await shown(page, /^Tuần này có \d+ buổi/);
  await shown(page, `Lịch hôm nay (${dayFirst(todayVn())})`);
  expect(errors).toEqual([]);
});

test('a page at rest asks for nothing as the minutes pass', async () => {
  await itIs(wednesday, '12:00');
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-hv-a');
  await button(page, 'Mở buổi học').waitFor();
  // Waiting here takes real time and lets the calls of the start pass before the counts go back to
  // zero.
  await page.waitForTimeout(3000);
  cloud.resetCounts();
  // Three minutes of the page's clock run at once and set off whatever timers fall due. The real
  // second afterwards gives a request they started time to be counted.
  await page.clock.runFor(180_000);
  await page.waitForTimeout(1000);
  expect(cloud.count('call', 'learnerCatalog')).toBe(0);

  // Nor is the timetable read after short glances at another window.
  for (const _ of ['one', 'another']) {
    // Each glance lasts twenty seconds of the page's clock before the window loses focus and gets
    // it back. The count below has run since the reset, so it covers the three minutes as well.
    await page.clock.runFor(20_000);
    await page.evaluate(() => dispatchEvent(new Event('blur')));
    await comeBack(page);
    await page.waitForTimeout(1000);
  }
  expect(cloud.count('read', 'sessions')).toBe(0);
});

test('a session that has ended in the night says so; one that was ended needs no word', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-gv');
  const notice = page.locator('#oe-quyen-notice');
  // Signing out from a script, without the button, stands for a session that ends by itself.
  await page.evaluate('OEAuth.signOut()');
  await shown(notice, 'Phiên đăng nhập đã hết.');
  await open(page, 'login');
  await cloud.fillSignIn(page, 'demo-gv');
  await expect.poll(() => notice.innerText()).toBe('');
  await page.getByRole('button', { name: 'Đăng xuất' }).click();
  // The sign-out has to be complete before the notice is read. It is empty beforehand too, so
  // reading it at once would prove nothing.
  await page.waitForFunction(() => !globalThis.OEAuth?.state.user);
  expect(await notice.innerText()).toBe('');
  expect(errors).toEqual([]);
});

test('a page goes on working after the site was replaced by another release', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.visit();
  await page.goto('/lms/');
  await open(page, 'login');
  // Nothing that it has loaded fits what the new release would hand it.
  await page.route('**/vendor/**', (route) => route.abort());
  // The page was loaded before the route was blocked, so signing in and drawing the
  // administrator's home must manage without fetching anything more from the vendor folder.
  await cloud.fillSignIn(page, 'demo-admin');
  await shown(page, /^\d+ buổi đã điểm danh$/);
  await shown(page, /^Lịch hôm nay \(/);
});

const rollButton = (page: Page) => page.locator('main').getByRole('button', { name: /Điểm danh/ });

/** The home as it stands, with the lesson that its roll leads to. */
const homeOf = async (page: Page) => [await said(page), await rollButton(page).getAttribute('data-params')];

async function expectHomeAsAfterReload(page: Page): Promise<void> {
  // The text and the lesson behind the roll button are both compared, as the same words could hide
  // a button that leads to an old lesson.
  const stood = await homeOf(page);
  await page.reload();
  expect(await homeOf(page)).toEqual(stood);
}

test('the phone opens the roll of the next lesson, not of the one that was next yesterday', async () => {
  await itIs(todayVn(), '05:30');
  const { page, errors } = await newPhone();
  await signIn(page, 'gv');
  const [, yesterdays] = await homeOf(page);
  await itIs(addDays(todayVn(), 7), '05:30');
  // A week has passed and the home still shows last week's button. The press must work out the
  // lesson anew instead of using the parameters it was drawn with.
  await rollButton(page).click();
  await page.getByRole('heading', { name: 'Điểm danh' }).waitFor();
  const opened = await page.evaluate('JSON.stringify(QuiloNavigation.snapshot().route.params)');
  expect(opened).not.toBe(yesterdays);
  await tab(page, 'Trang chủ').click();
  // The button's parameters are kept as JSON text, so they can be compared directly with those of
  // the opened route.
  expect((await homeOf(page))[1]).toBe(opened);

  await itIs(addDays(todayVn(), 7), '05:30');
  // The home is already the current screen here; pressing its own tab must still renew it.
  await tab(page, 'Trang chủ').click();
  await expect.poll(async () => (await homeOf(page))[1]).not.toBe(opened);
  await expectHomeAsAfterReload(page);

  await tab(page, 'Lịch').click();
  await page.getByPlaceholder('Tìm lớp, giáo viên, phòng').fill('way');
  // A word typed into the search must outlive a return on another day, though the timetable around
  // it is drawn again.
  await itIs(addDays(todayVn(), 1), '05:30');
  await comeBack(page);
  await painted(page);
  expect(await page.getByPlaceholder('Tìm lớp, giáo viên, phòng').inputValue()).toBe('way');
  expect(errors).toEqual([]);
});

test("the phone's timetable opens on today, whether it was left or stood open", async () => {
  await itIs(sunday, '21:00');
  const { page, errors } = await newPhone();
  await signIn(page, 'gv');
  const range = page.locator('[data-week-range]');
  const mode = (name: string) => button(page, name).click();
  // The range is recognised by its beginning: the first five characters of the date, then the
  // dash.
  const weekOf = (day: string) => new RegExp(`^${dayFirst(day).slice(0, 5)} – `);
  // Whether the visible part of the list reaches the given day or a later one. The dates are
  // compared as text, and an entry without a date counts as the empty text, which comes before
  // them.
  const lists = (day: string) =>
    page
      .locator('.agenda-day:visible')
      .evaluateAll(
        (days, wanted) => days.some((one) => (one.getAttribute('data-agenda-day') ?? '') >= wanted),
        day,
      );
  await tab(page, 'Lịch').click();
  await mode('Hôm nay');
  await page.getByPlaceholder('Tìm lớp, giáo viên, phòng').fill('way');
  await mode('Tuần');
  // Six days before Sunday is the Monday on which that week begins.
  await shown(range, weekOf(addDays(sunday, -6)));
  await tab(page, 'Trang chủ').click();

  await itIs(monday, '05:30');
  await tab(page, 'Lịch').click();
  await shown(range, weekOf(monday));
  expect(await page.getByPlaceholder('Tìm lớp, giáo viên, phòng').inputValue()).toBe('way');

  // Stood open: the press itself already counts for the new day.
  await itIs(addDays(monday, 7), '05:30');
  // The clock is now a week past the Monday last shown. Counted from the new day, the next week
  // begins 14 days after that Monday; counted from the week on the screen it would be 7.
  await page.getByLabel('Tuần sau').click();
  await shown(range, weekOf(addDays(monday, 14)));
  await mode('Danh sách');
  // Turning back a page leaves just days before today in view, which the next check confirms.
  // Without it, the list reaching today after the return would show nothing new.
  await page.getByLabel('Xem trang trước của danh sách').click();
  const today = addDays(monday, 8);
  expect(await lists(today)).toBe(false);
  await itIs(today, '05:30');
  await comeBack(page);
  await expect.poll(() => lists(today)).toBe(true);
  await mode('Tháng');
  await shown(page.locator('[data-day-detail]'), `Lịch ngày ${dayFirst(today)}`);
  expect(errors).toEqual([]);
});

test('the read-only window tells of today', async () => {
  await itIs(wednesday, '05:30');
  const cloud = await newCloud();
  const { page, errors } = await signInToWindow(cloud, 'demo-gv');
  const before = await said(page);
  await itIs(addDays(wednesday, 7), '05:30');
  await tab(page, 'Trang chủ').click();
  // The old text has to be gone before the new one is kept for comparison, or the reload would be
  // measured against last week's screen.
  await expect.poll(() => said(page)).not.toBe(before);
  const stood = await said(page);
  await page.reload();
  await expect.poll(() => said(page)).toBe(stood);

  // The tap is seen to do something on a slow line, and is forgotten by whoever goes elsewhere meanwhile.
  await itIs(addDays(wednesday, 8), '05:30');
  // The delay is set before the press, so the call is held back while the loading text is looked
  // for and another tab is chosen.
  const slow = cloud.delay('call', 'gvMyClasses');
  await button(page, 'Mở buổi').click();
  await shown(page, 'Đang tải…');
  await slow.reached;
  await tab(page, 'Cá nhân').click();
  slow.stop();
  await painted(page);
  // The answer has come by now, but it must not pull the user away from the profile to the lesson
  // asked for earlier.
  expect(await page.evaluate('QuiloNavigation.snapshot().route.screen')).toBe('profile');
  await tab(page, 'Trang chủ').click();
  await button(page, 'Mở buổi').click();
  await page.getByRole('heading', { name: 'Buổi học' }).waitFor();

  // A screen that still loads at midnight.
  const late = cloud.delay('call', 'gvMyClasses');
  await tab(page, 'Trang chủ').click();
  await late.reached;
  // The day changes while the answer is still held back. Once it is let go, the screen must finish
  // with a lesson to open instead of staying on its loading text.
  await itIs(addDays(wednesday, 9), '05:30');
  await comeBack(page);
  late.stop();
  await button(page, 'Mở buổi').waitFor();
  expect(errors).toEqual([]);
});

test("without a line, the read-only window calls yesterday's lesson no longer today's", async () => {
  await itIs(wednesday, '05:30');
  const cloud = await newCloud();
  planLesson(cloud, 'first', wednesday, 21);
  const { page } = await signInToWindow(cloud, 'demo-hv-a');
  // The pattern runs across line breaks, from the word for today to the hours of the lesson
  // planned above.
  expect(await said(page)).toMatch(/Hôm nay.+06:00 – 07:00/s);
  cloud.disconnect();
  await itIs(thursday, '05:30');
  await comeBack(page);
  await expect.poll(() => said(page)).not.toContain('06:00 – 07:00');
  // The button shows that the screen still offers a lesson, not that it merely dropped
  // yesterday's.
  await button(page, 'Xem chi tiết buổi học').waitFor();
});
