/*
 * Drives the timetable screen in a browser page, as a teacher, an administrator or a learner, and
 * reads back what the list, the week and the month show. Each test starts a page of its own with
 * newPhone, signs in and then opens the timetable, so none leans on another. Totals and ranges are
 * mostly noted before a step and compared after it. Two tests first multiply the sessions through
 * crowded, which changes the answer before the screen opens.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { changeAnswer, earlyMorning, newPhone, open, painted, signIn, tab } from '../../support/phone';

test('the calendars follow the filters and come back as they were left', async () => {
  const { page, errors, title } = await newPhone(earlyMorning);
  await signIn(page, 'gv');
  await tab(page, 'Lịch dạy').click();
  await painted(page);
  expect(await title()).toBe('Lịch học');
  // The name must be exact: by default a role name also matches as a part of a longer one, so
  // “Tháng” could find a button that merely contains it.
  const mode = (name: string) => page.getByRole('button', { name, exact: true });
  const count = page.locator('[data-month-count]');
  // Taken before any filter is set, so it is the total that must return whenever a filter is gone.
  const all = await page.locator('[data-filter-count]').textContent();

  await mode('Tháng').click();
  const whole = await count.textContent();
  // The search has to change the month's count; that clearing it restores the count is checked
  // below, together with the way back to today.
  await page.getByLabel('Tìm lịch').fill('kindergarten');
  expect(await count.textContent()).not.toBe(whole);
  await page.getByLabel('Tìm lịch').fill('');
  // Leaves both the month and the chosen day, so that “Hôm nay” has two things to undo.
  await page.getByLabel('Tháng sau').click();
  await page.locator('.month-day').first().click();
  // The month's own "today" goes there and filters nothing.
  await mode('Hôm nay').click();
  // The single time range in the day's detail must agree with the “1 buổi” in the label of the
  // pressed day, and the unchanged filter count shows that no filter was set.
  expect([
    await count.textContent(),
    await page.locator('.month-day[aria-pressed=true]').getAttribute('aria-label'),
    await page.locator('[data-day-detail] .calendar-event b').allTextContents(),
    await page.locator('[data-filter-count]').textContent(),
  ]).toEqual([
    whole,
    expect.stringContaining(' · 1 buổi · Hôm nay'),
    [expect.stringMatching(/^\d\d:\d\d – \d\d:\d\d$/)],
    all,
  ]);

  await mode('Tuần').click();
  const range = page.locator('[data-week-range]');
  const thisWeek = await range.textContent();
  await page.getByLabel('Tuần sau').click();
  expect(await range.textContent()).not.toBe(thisWeek);
  // In the week, unlike the month, “Hôm nay” does filter: one session is left, although the range
  // is the same as before.
  await mode('Hôm nay').click();
  expect([await range.textContent(), await page.locator('[data-week-count]').textContent()]).toEqual([
    thisWeek,
    '1 buổi trong tuần',
  ]);
  // Another day than the filtered one brings the others back.
  await page.locator('[data-week-day][aria-pressed=false]').first().click();
  expect(await page.locator('[data-filter-count]').textContent()).toBe(all);

  // A lesson is opened from a week other than the current one, as a screen that was merely built
  // afresh would show this week and pass unnoticed.
  await page.getByLabel('Tuần sau').click();
  const nextWeek = await range.textContent();
  await page.locator('.week-day .week-event').first().click();
  await painted(page);
  await page.getByRole('button', { name: 'Quay lại' }).click();
  await painted(page);
  expect(await range.textContent()).toBe(nextWeek);
  expect(await mode('Tuần').getAttribute('aria-pressed')).toBe('true');
  expect(errors).toEqual([]);
});

test('on a wide screen the week comes first, lessons at once side by side', async () => {
  const { page } = await newPhone(earlyMorning);
  // The width is set before the timetable opens and no mode is pressed, so the week has to appear
  // by itself.
  await page.setViewportSize({ width: 1280, height: 900 });
  await signIn(page, 'admin');
  await open(page, 'schedule');
  const boxes = await page
    .locator('.week-day.today .week-event')
    .evaluateAll((all) =>
      all.map((one) => [one.querySelector('span')?.textContent, one.style.left, one.style.width]),
    );
  // Two lessons at once share the width, 100% / 2 = 50% each, the second starting at 50%; the next
  // pair starts again at 0%.
  expect(boxes).toEqual([
    ['A3-02', '0%', '50%'],
    ['PREA-04', '50%', '50%'],
    ['B5-02', '0%', '50%'],
    ['WAY-01', '50%', '50%'],
  ]);
});

test('"Xem tất cả" leads back to the page of today, a search to the first', async () => {
  const { page } = await newPhone(earlyMorning);
  await signIn(page, 'gv');
  await open(page, 'schedule');
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const count = page.locator('[data-filter-count]');
  const all = await count.textContent();

  await press('Hôm nay');
  expect(await count.textContent()).toBe('1 kết quả');
  await press('Xem tất cả');
  expect(await count.textContent()).toBe(all);
  expect(await page.locator('h3.today').isVisible()).toBe(true);

  // “WAY-01” has more than one page of results, and the range 1–10 shows that the pager stands on
  // the first.
  await page.getByLabel('Tìm lịch').fill('WAY-01');
  expect(await page.locator('.ux-pager-count').textContent()).toMatch(/^1–10 .+ Trang 1/);
});

/** The administrator's timetable with each session so many times at once. */
async function crowded(page: Page, times: number): Promise<void> {
  await signIn(page, 'admin');
  // The function travels as source text, so the number is written into it. Each copy gets its
  // index added to the id: with two, way01s05 becomes way01s050 and way01s051, which keeps ids
  // distinct.
  await changeAnswer(
    page,
    'listSessionsRange',
    `(rows) => rows.flatMap((row) => Array.from({ length: ${times} }, (_, copy) => ({ ...row, id: row.id + copy })))`,
  );
  await open(page, 'schedule');
}

test.each([360, 1440])('at %i px, time and class of sessions that overlap can be read', async (width) => {
  const { page } = await newPhone(earlyMorning);
  await page.setViewportSize({ width, height: 900 });
  await crowded(page, 2);
  await page.getByRole('button', { name: 'Tuần', exact: true }).click();
  // Measured before the fonts are loaded, the lines would have the widths of a fallback font.
  await page.evaluate('document.fonts.ready');
  // A line counts as cut if its text is wider than its own box, or if the box reaches past the
  // right or bottom edge of the event around it.
  const lines = await page.locator('.week-day .week-event > :is(b, span)').evaluateAll((all) =>
    all.map((line) => ({
      text: line.textContent,
      isCut:
        line.scrollWidth > line.clientWidth ||
        line.getBoundingClientRect().right > (line.parentElement?.getBoundingClientRect().right ?? 0) ||
        line.getBoundingClientRect().bottom > (line.parentElement?.getBoundingClientRect().bottom ?? 0),
    })),
  );
  // evaluateAll does not wait and gives an empty list when nothing matches, which would pass the
  // next check without measuring anything.
  expect(lines.length).toBeGreaterThan(10);
  expect(lines.filter(({ isCut }) => isCut)).toEqual([]);
  // One pixel more than the viewport would let the whole page scroll sideways.
  expect(await page.evaluate('document.documentElement.scrollWidth')).toBe(width);
});

test.each(['hv', 'gv', 'admin'] as const)(
  '%s: the timetable opens at its top with the page of today, and comes back as it was left',
  async (role) => {
    const { page } = await newPhone(earlyMorning);
    await signIn(page, role);
    await open(page, 'schedule');
    // The focus belongs on the heading, not on today's entry, even though the list opens at
    // today's page.
    expect(await page.evaluate('[scrollY, document.activeElement.localName]')).toEqual([0, 'h1']);
    expect(await page.locator('h3.today').isVisible()).toBe(true);

    // The page has to be at least 40 pixels taller than the viewport, or the browser would stop
    // the scroll short.
    await page.evaluate('scrollTo(0, 40)');
    await open(page, 'profile');
    await open(page, 'schedule');
    expect(await page.evaluate('scrollY')).toBe(40);
  },
);

test('only the cards that show are filled, whether the pager or a filter brings them', async () => {
  const { page, errors } = await newPhone(earlyMorning);
  await crowded(page, 10);
  const count = (selector: string) => page.locator(`.agenda-card${selector}`).count();
  const cards = async () => ({
    shown: await count(':visible:has(.btn)'),
    filled: await count(':not(:empty)'),
  });
  expect(await cards()).toEqual({ shown: 10, filled: 10 });
  await page.getByLabel('Xem trang sau của danh sách').click();
  // Cards filled earlier keep their content when hidden: 10 + 10 here, and 10 more once the search
  // brings others.
  expect(await cards()).toEqual({ shown: 10, filled: 20 });
  await page.getByLabel('Tìm lịch').fill('WAY-01');
  expect(await cards()).toEqual({ shown: 10, filled: 30 });
  expect(errors).toEqual([]);
});

test('without the pager’s script every card is filled', async () => {
  // Reads give undefined and the empty setter swallows an assignment, so a script that sets this
  // global neither succeeds nor throws.
  const { page } = await newPhone(() =>
    Object.defineProperty(window, 'QuiloUsability', { get() {}, set() {} }),
  );
  await signIn(page, 'hv');
  await open(page, 'schedule');
  // More than the ten cards of one page, so cards beyond the first page are covered too.
  expect(await page.locator('.agenda-card').count()).toBeGreaterThan(10);
  expect(await page.locator('.agenda-card:empty').count()).toBe(0);
});
