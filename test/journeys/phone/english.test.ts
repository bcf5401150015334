/*
 * Switches the phone app to English and looks for Vietnamese labels left over, for names or stored
 * values that were wrongly translated, and for a page shown before its dictionary is there. An
 * inspector is shown one state after another and remembers each leftover label with the state it
 * was first seen in; tests assert on its list at the end. The walk through the screens feeds on
 * itself: links found on one screen add further routes. Labels belong to the interface and change
 * with the language, while records and what people have typed must stay as they were.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { mayOpen, screenNames } from '../../../src/runtime/phone-screens';
import { accessibilityFaults } from '../../support/axe';
import { changeAnswer, earlyMorning, newPhone, open, painted, signIn } from '../../support/phone';
import { pageTexts, switchLanguage, vietnameseLabels } from '../../support/phone/english';
import { formsOf } from '../../support/phone/forms';
import { viewerOf } from '../../support/phone/lessons';
import { newSharedDemo } from '../../support/shared-demo';

/** All that the device keeps, but for the language and the lesson that was looked at last. */
const records = (page: Page) =>
  page.evaluate(() =>
    Object.entries(localStorage)
      .filter(([key]) => !/language|resume/.test(key))
      .sort(),
  );

/** The links on the screen, each under the name of its kind: one class, session or person stands for all. */
function linksOn(page: Page): Promise<[kind: string, go: string][]> {
  return page.locator('main [data-go]').evaluateAll((links) =>
    links.map(({ dataset: { go, params = '{}' } }): [string, string] => {
      const given = JSON.parse(params);
      // The first part names the kind by target, parameter names and mode, leaving the values out.
      // A link to session with {"id":"way01s05"} has the kind 'session id ', so links to other
      // sessions share it and only one of them is followed.
      return [`${go} ${Object.keys(given)} ${given.mode ?? ''}`, `QuiloNavigation.go('${go}', ${params})`];
    }),
  );
}

/** Collects the Vietnamese labels of each state that it is shown. */
function inspector(page: Page) {
  // Keeps the first state for each label. A leftover in the navigation, which is seen on many
  // screens, is thus reported once.
  const found = new Map<string, string>();
  return {
    async look(state: string) {
      await painted(page);
      for (const label of await vietnameseLabels(page)) if (!found.has(label)) found.set(label, state);
    },
    found: () => [...found].map(([label, state]) => `${state}: ${label}`),
  };
}

test.each(['hv', 'ph', 'gv', 'admin'] as const)(
  '%s: every screen and editor is English, and switching back changes nothing',
  async (role) => {
    const { page, errors } = await newPhone(earlyMorning);
    await signIn(page, role);
    // Taken before the language is switched, to be compared with what the device holds after the
    // whole walk and the return to Vietnamese.
    const before = await records(page);
    await switchLanguage(page, 'en');
    const { look, found } = inspector(page);

    const named = screenNames.filter((screen) => mayOpen(role, screen));
    // The two spaces at the end are deliberate: linksOn builds the same key for a link without
    // parameters, so such a link is recognised as a screen already on the list.
    const routes = new Map(named.map((screen) => [`${screen}  `, `QuiloNavigation.go('${screen}')`]));
    // The map grows while it is walked.
    for (const [kind, go] of routes) {
      await page.evaluate(go);
      await look(kind);
      for (const [other, link] of await linksOn(page)) if (!routes.has(other)) routes.set(other, link);
    }
    // Guards the walk itself: if no links were being found, only the named screens would be
    // visited and the test would pass without having looked further.
    expect(routes.size).toBeGreaterThan(named.length + 3);
    await open(page, 'schedule');
    for (const view of ['Week', 'Month', 'List']) {
      await formsOf(page).press(view);
      await look(view);
    }
    // Either direction will do, whichever button is enabled at the place where the list opens.
    await page
      .getByRole('button', { name: /^(Next|Previous) page of the list/, disabled: false })
      .first()
      .click();
    await look('another page of the timetable');
    expect(found()).toEqual([]);

    await open(page, 'home');
    await switchLanguage(page, 'vi');
    // The texts as they stand after translating back in place. Leaving for the profile and
    // returning draws the same screen anew in Vietnamese, and the two must agree.
    const restored = await pageTexts(page);
    await open(page, 'profile');
    await open(page, 'home');
    expect(restored).toEqual(await pageTexts(page));
    expect(await records(page)).toEqual(before);
    expect(errors).toEqual([]);
  },
);

test('the viewer, the inbox, the course builder and the library are English too', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  const { press, button } = formsOf(page);
  const { look, found } = inspector(page);
  await switchLanguage(page, 'en');
  await button('Notifications').click();
  await page.getByText(/\d+ unread/).waitFor();
  await look('inbox');
  await page.keyboard.press('Escape');

  await open(page, 'materials', { classId: 'PREA-90', sessionNo: 14 });
  await look('class materials');
  await press('Listen to check');
  // The player has to have its content before it is inspected; either form of the text shows that
  // it has.
  await viewerOf(page).says(/^(Word \d+ \/ 12|Repeat)/);
  await look('word player');
  await viewerOf(page).press('Close');

  await open(page, 'materials');
  await look('courses');
  await page.getByRole('button', { name: /Build/ }).first().click();
  await button('Add activity').waitFor();
  await look('builder');
  await open(page, 'materials', { classId: 'KA-90' });
  await press('Syllabus lessons');
  await page.getByRole('dialog').getByRole('button', { name: 'Close the library' }).waitFor();
  // Waits for the catalogue to replace its loading text. Inspected earlier, the library would pass
  // without its entries having been seen.
  await page.getByText('Loading the catalogue…').waitFor({ state: 'hidden' });
  await look('library');
  expect(found()).toEqual([]);
  expect(errors).toEqual([]);
});

test('what is written in English is stored as ever, and a failed save leaves its button in either language', async () => {
  const { page, errors } = await newPhone();
  const { box, button, press, save, refused } = formsOf(page);
  await signIn(page, 'gv');
  await switchLanguage(page, 'en');
  await open(page, 'attendance', { id: 'way01s05' });
  const statuses = page.getByRole('combobox', { name: /^Status of / });
  // The choice is made by its English label, but the rows read back below must contain the
  // Vietnamese value 'Có phép'.
  for (const status of await statuses.all()) await status.selectOption({ label: 'Excused' });
  await save('Save attendance', 'Attendance saved for');
  const marks = "OEAuth.data.listAttendance({ classId: 'WAY-01', sessionNo: 5 })";
  expect(await page.evaluate(`${marks}.then((rows) => rows.map((row) => row.status))`)).toContain('Có phép');

  await open(page, 'assignmentEdit', { classId: 'WAY-01' });
  // The same word is "Classes" in the navigation.
  await formsOf(page).choice('Class').waitFor();
  await box('Assignment title').fill('Bài tập về nhà');
  // After the refusal the language is changed twice with the form still open. The alert and the
  // button must follow it each time, and the title typed before must survive, because the last
  // save succeeds without typing it again.
  await refused('Save assignment', 'Enter a title and instructions, and choose a class.');
  await page.evaluate("QuiloI18n.setLanguage('vi')");
  await button('Lưu bài giao').waitFor();
  await page.getByRole('alert').getByText('Nhập tên bài, yêu cầu và chọn lớp.').waitFor();
  await page.evaluate("QuiloI18n.setLanguage('en')");
  await box('Instructions').fill('Lưu');
  await save('Save assignment', 'Assignment saved.');
  // The dictionary knows this title, but it is the teacher's.
  await page.getByRole('searchbox', { name: 'Search assignments' }).fill('Bài tập về nhà');
  await page.getByRole('heading', { name: 'Bài tập về nhà', exact: true }).waitFor();

  // An editor inside the list: its draft locks the filters, and its save keeps the list.
  await open(page, 'materials', { classId: 'WAY-01' });
  await press('Edit & publish');
  await box('Material name').fill('Phiếu bài tập');
  expect(await page.getByRole('searchbox', { name: 'Search materials' }).isDisabled()).toBe(true);
  await save('Save material', 'Material saved as a draft.');
  await page.getByRole('searchbox', { name: 'Search materials' }).fill('Phiếu bài tập');
  await page.getByRole('heading', { name: 'Phiếu bài tập', exact: true }).waitFor();
  expect(errors).toEqual([]);
});

test('a name that begins like a label is nowhere translated', async () => {
  const { page } = await newPhone(earlyMorning);
  await signIn(page, 'admin');
  // "Trang 7" is "Page 7".
  await changeAnswer(
    page,
    'listUsersPage',
    "(list) => ({ ...list, rows: list.rows.map((row) => ({ ...row, name: 'Trang Anh' })) })",
  );
  await switchLanguage(page, 'en');
  const expectName = async () => {
    // Searches the markup and not the visible text, so labels held in attributes are covered too.
    // If the name is nowhere, match gives null and the set is empty, which fails as surely as a
    // 'Page Anh' would.
    const named = (await page.locator('main').innerHTML()).match(/(Trang|Page) Anh/g);
    expect([...new Set(named)]).toEqual(['Trang Anh']);
  };
  await open(page, 'people');
  // The verb is translated and the name after it is not. Waiting for this also ensures that the
  // list is drawn before the markup is searched.
  await page.getByRole('button', { name: 'Open Trang Anh' }).first().waitFor();
  await expectName();
  await open(page, 'enrollment', { id: 'WAY-01' });
  await page.getByText('Enrol a new student').first().click();
  await page.getByRole('searchbox', { name: 'Search students' }).fill('trang');
  await expectName();
  await open(page, 'session', { id: 'way01s05' });
  await expectName();
  await open(page, 'schedule');
  for (const view of ['Week', 'Month', 'List']) {
    await formsOf(page).press(view);
    await expectName();
  }
});

test('only those who choose English fetch it, and they never see the page in Vietnamese', async () => {
  // Runs in the page at each load, so told starts empty again after a reload. The language is
  // stored only if none is there, which lets the choice made during the test survive.
  const { page, errors } = await newPhone(() => {
    const told: string[] = [];
    Object.assign(window, { told, __quiloSetLanguage: (language: string) => told.push(language) });
    if (!localStorage.getItem('quilo-language-v1')) localStorage.setItem('quilo-language-v1', 'EN');
  });
  const title = () => page.locator('h1').innerText();
  const toggle = page.getByRole('switch', { name: 'English / Tiếng Việt' });
  await toggle.waitFor();
  // The stored 'EN' in capitals does not count as a choice of English, so the page opens in
  // Vietnamese.
  expect((await title()).trim()).toBe('Đăng nhập');
  // The comma lets one expression make the call and then report on the dictionary: an unknown
  // language must not fetch it.
  expect(await page.evaluate("QuiloI18n.setLanguage('fr'), typeof QuiloEnglish")).toBe('undefined');

  await toggle.press('Space');
  await expect.poll(title).toMatch(/^Sign in\sto/);
  expect(await toggle.isChecked()).toBe(true);
  expect(await page.evaluate('[told, document.documentElement.lang]')).toEqual([['en'], 'en']);
  expect(await accessibilityFaults(page)).toEqual([]);

  // Holds the dictionary back. The promise is fulfilled when the request arrives, with a function
  // that lets it go on, so the test can look at the page in between.
  const held = new Promise<() => Promise<void>>((resolve) => {
    void page.route('**/english.js*', (route) => resolve(() => route.continue()), { times: 1 });
  });
  // Waits only for the document. The default is to wait for the load event, which the script held
  // back here could keep from coming.
  await page.reload({ waitUntil: 'domcontentloaded' });
  await page.locator('#quilo-login-form').waitFor();
  const opacity = () => page.evaluate('getComputedStyle(document.body).opacity');
  // The form counts as visible to Playwright even at opacity 0, so the wait above passes while a
  // person still sees nothing. No Vietnamese is shown before the dictionary arrives.
  expect(await opacity()).toBe('0');
  await (await held)();
  await expect.poll(opacity).toBe('1');
  // After the reload the remembered language is applied without being reported again, so told is
  // empty.
  expect([await vietnameseLabels(page), await page.evaluate('told'), errors]).toEqual([[], [], []]);

  // Without the dictionary the app still opens.
  await page.route('**/english.js*', (route) => route.abort());
  await page.reload();
  await page.getByRole('button', { name: 'Đăng nhập' }).waitFor();
  // With the dictionary blocked, the body must not stay hidden: the page shows in Vietnamese and
  // the switch stands at off.
  expect([await opacity(), await toggle.isChecked()]).toEqual(['1', false]);
});
