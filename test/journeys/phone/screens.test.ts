import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPhone, painted, signIn, tab } from '../../support/phone';

/** Six in the morning in Vietnam: the lessons of the day are still to come. */
function earlyMorning(): void {
  const [hour, day] = [3_600_000, 86_400_000];
  const now = Math.floor((Date.now() + 7 * hour) / day) * day - hour;
  Date.now = () => now;
}

const screensOf = {
  hv: ['home', 'classes', 'schedule', 'assignments', 'progress'],
  ph: ['home', 'classes', 'schedule', 'assignments', 'progress'],
  gv: ['home', 'classes', 'schedule', 'assignments'],
  admin: ['home', 'classes', 'schedule', 'assignments', 'people', 'management'],
} as const;
type Role = keyof typeof screensOf;
const roles: readonly Role[] = ['hv', 'ph', 'gv', 'admin'];

async function open(page: Page, screen: string, params: object = {}): Promise<void> {
  await page.evaluate(`QuiloNavigation.go('${screen}', ${JSON.stringify(params)})`);
  await painted(page);
}

/** Taps as a hand does: what is tapped must be there and uncovered. */
async function press(page: Page, ...names: readonly string[]): Promise<void> {
  for (const name of names) {
    await page.locator('#app').getByRole('button', { name }).first().click();
    await painted(page);
  }
}

const days: readonly [role: Role, what: string, taps: readonly string[], seen: string][] = [
  ['hv', 'today’s lesson', ['Xem chi tiết buổi học'], 'Nội dung buổi 15'],
  ['hv', 'the next homework', ['Xem & nộp bài'], 'Chưa nộp'],
  ['hv', 'the progress', ['Xem kết quả'], 'Nhận xét từng buổi'],
  ['ph', 'the other child’s lesson', ['Trần Minh Khôi', 'Xem buổi học'], 'Nội dung buổi 15'],
  ['ph', 'the results', ['Kết quả'], 'Nhận xét từng buổi'],
  ['gv', 'today’s lesson', ['Mở buổi'], 'Nội dung buổi 15'],
  ['gv', 'the day', ['Lịch dạy', 'Hôm nay'], 'Xem buổi 15'],
  ['admin', 'the day', ['Điều phối', 'Hôm nay'], 'Xem buổi 15'],
  ['admin', 'the next lesson', ['Mở '], 'Điều chỉnh lịch'],
];

test.each(days)('%s finds %s in two taps', async (role, _, taps, seen) => {
  const { page, errors } = await newPhone(earlyMorning);
  await signIn(page, role);
  await press(page, ...taps);
  await page.locator('main').getByText(seen).filter({ visible: true }).first().waitFor();
  expect(errors).toEqual([]);
});

test('the home screens say what waits', async () => {
  const { page, errors } = await newPhone(earlyMorning);
  const said = async (role: Role) => {
    await signIn(page, role);
    const badges = await page.locator('main .badge').allTextContents();
    await page.evaluate('OEAuth.signOut()');
    return badges;
  };
  expect(await said('hv')).toEqual(['Hôm nay']);
  expect(await said('ph')).toEqual([expect.stringMatching(/^(Thứ|Chủ)/), 'Đã công bố']);
  expect(await said('admin')).toEqual([
    'Dữ liệu trên máy',
    '3 tác vụ',
    'Chờ duyệt',
    'Chưa xếp bù',
    'Chưa xếp bù',
  ]);
  expect(errors).toEqual([]);
});

test('work handed in anew waits for its result again', async () => {
  const { page } = await newPhone(earlyMorning);
  await signIn(page, 'hv');
  await tab(page, 'Bài tập').click();
  await painted(page);
  const states = page.locator('.assignment-list-card .badge:last-child');
  expect(await states.allTextContents()).toEqual(['Đã có kết quả', 'Đã nộp · chờ kết quả', 'Chưa nộp']);
  await page.getByLabel('Trạng thái').selectOption('Chưa nộp');
  expect(await page.locator('main .btn:visible').allTextContents()).toEqual(['Xem yêu cầu & nộp bài']);
});

/** Every text that a person may have typed comes back with markup in it. */
function markedRecords(): void {
  const typed =
    /^(name|programName|title|room|sched|instructions|note|comment|strengths|improve|suggest|phone)$/;
  const mark = (value: unknown, key = ''): unknown => {
    if (typeof value === 'string') return typed.test(key) ? `<hack>"'>${value}` : value;
    if (Array.isArray(value)) return value.map((item) => mark(item));
    if (typeof value !== 'object' || value === null) return value;
    return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, mark(item, name)]));
  };
  let runtime: { create(auth: { data: object }): unknown } | undefined;
  Object.defineProperty(window, 'QuiloMobileRuntime', {
    get: () => runtime,
    set(given: NonNullable<typeof runtime>) {
      const create: typeof given.create = (auth) => {
        const data = new Proxy(auth.data, {
          get: (target, name) => {
            const operation = Reflect.get(target, name);
            return async (...sent: unknown[]) => mark(await operation(...sent));
          },
        });
        return given.create(
          new Proxy(auth, { get: (target, name) => (name === 'data' ? data : Reflect.get(target, name)) }),
        );
      };
      runtime = { ...given, create };
    },
  });
}

test.each(roles)(
  '%s: markup in the records shows as text, and no screen is wider than the phone',
  async (role) => {
    const { page, errors } = await newPhone(markedRecords);
    await signIn(page, role);
    const classId = await page.evaluate<string>(`OEAuth.data.myClasses().then(([row]) => row.id)`);
    const id = await page.evaluate<string>(
      `OEAuth.data.listSessionsRange('', '', []).then((rows) => rows.find((row) => row.makeupBy).id)`,
    );
    const look = async (name: string) => ({
      name,
      marked: (await page.locator('main').textContent())?.includes(`<hack>"'>`) ?? false,
      elements: await page.locator('hack').count(),
      width: await page.evaluate('document.documentElement.scrollWidth'),
    });
    const sound = (name: string) => ({ name, marked: name !== 'management', elements: 0, width: 360 });

    for (const screen of screensOf[role]) {
      await open(page, screen);
      expect(await look(screen)).toEqual(sound(screen));
    }
    await open(page, 'classes', { id: classId });
    expect(await look('one class')).toEqual(sound('one class'));
    await open(page, 'session', { id });
    expect(await look('session')).toEqual(sound('session'));
    await open(page, 'schedule');
    for (const view of ['Tuần', 'Tháng']) {
      await page.getByRole('button', { name: view, exact: true }).click();
      expect(await look(view)).toEqual(sound(view));
    }
    expect(errors).toEqual([]);
  },
);

test('the calendars follow the filters and come back as they were left', async () => {
  const { page, errors } = await newPhone(earlyMorning);
  await signIn(page, 'gv');
  await tab(page, 'Lịch dạy').click();
  await painted(page);
  const mode = (name: string) => page.getByRole('button', { name, exact: true });
  const count = page.locator('[data-month-count]');
  const all = await page.locator('[data-filter-count]').textContent();

  await mode('Tháng').click();
  const whole = await count.textContent();
  await page.getByLabel('Tìm lịch').fill('kindergarten');
  expect(await count.textContent()).not.toBe(whole);
  await page.getByLabel('Tìm lịch').fill('');
  await page.getByLabel('Tháng sau').click();
  await page.locator('.month-day').first().click();
  // The month's own "today" goes there and filters nothing.
  await mode('Hôm nay').click();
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
  await mode('Hôm nay').click();
  expect([await range.textContent(), await page.locator('[data-week-count]').textContent()]).toEqual([
    thisWeek,
    '1 buổi trong tuần',
  ]);
  // Another day than the filtered one brings the others back.
  await page.locator('[data-week-day][aria-pressed=false]').first().click();
  expect(await page.locator('[data-filter-count]').textContent()).toBe(all);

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
  await page.setViewportSize({ width: 1280, height: 900 });
  await signIn(page, 'admin');
  await open(page, 'schedule');
  const boxes = await page
    .locator('.week-day.today .week-event')
    .evaluateAll((all) =>
      all.map((one) => [one.querySelector('span')?.textContent, one.style.left, one.style.width]),
    );
  expect(boxes).toEqual([
    ['A3-02', '0%', '50%'],
    ['PREA-04', '50%', '50%'],
    ['WAY-01', '0%', '100%'],
  ]);
});
