/*
 * Goes through the screens of the four roles and checks what a person finds there: the day's work
 * within two taps, the right badges, and lists that belong to the right child. Other tests bend
 * the data before it reaches the screens, either by wrapping the runtime before the app creates it
 * or through changeAnswer, and then look for markup turned into elements, overflow and broken
 * lists. Tests about the day pass earlyMorning to newPhone.
 */
import { expect, test } from 'vitest';
import { changeAnswer, earlyMorning, newPhone, open, painted, signIn, tab, tap } from '../../support/phone';

const screensOf = {
  hv: ['home', 'classes', 'schedule', 'assignments', 'progress'],
  ph: ['home', 'classes', 'schedule', 'assignments', 'progress'],
  gv: ['home', 'classes', 'schedule', 'assignments'],
  admin: ['home', 'classes', 'schedule', 'assignments', 'people', 'management'],
} as const;
type Role = keyof typeof screensOf;
/**
 * The type only checks that these names exist. A role added to screensOf but forgotten here would
 * go untested without a compile error.
 */
const roles: readonly Role[] = ['hv', 'ph', 'gv', 'admin'];

/**
 * The taps run in order and the last column is the text that must then be visible in main. For
 * example, a parent taps "Trần Minh Khôi", then "Xem buổi học", and has to see "Nội dung buổi 15".
 */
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
  await tap(page.locator('#app'), ...taps);
  await page.locator('main').getByText(seen).filter({ visible: true }).first().waitFor();
  expect(errors).toEqual([]);
});

test('the home screens say what waits', async () => {
  const { page, errors } = await newPhone(earlyMorning);
  // The roles share one page, so each signs out again before the next signs in; the calls must
  // stay one after another.
  const said = async (role: Role) => {
    await signIn(page, role);
    const badges = await page.locator('main .badge').allTextContents();
    await page.evaluate('OEAuth.signOut()');
    return badges;
  };
  expect(await said('hv')).toEqual(['Hôm nay']);
  // The first badge starts with the name of a weekday, which changes with the date, so only its
  // beginning is compared.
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
  // A card can hold several badges; the last one carries the state of the work.
  const states = page.locator('.assignment-list-card .badge:last-child');
  expect(await states.allTextContents()).toEqual(['Đã có kết quả', 'Đã nộp · chờ kết quả', 'Chưa nộp']);
  await page.getByLabel('Trạng thái').selectOption('Chưa nộp');
  expect(await page.locator('main .btn:visible').allTextContents()).toEqual(['Xem yêu cầu & nộp bài']);
});

/** Every text that a person may have typed comes back with markup in it. */
function markedRecords(): void {
  // The pattern is anchored at both ends, so only fields with exactly these names are marked; ids,
  // dates and states keep their values and the app can still work with them.
  const typed =
    /^(name|programName|title|room|sched|instructions|note|comment|strengths|improve|suggest|phone)$/;
  // Walks a record to its leaves, passing down the name of the field. A title "Test" becomes
  // <hack>"'>Test while an id stays as it is. Strings directly inside an array get no name and
  // remain unmarked. The mark holds a tag and both kinds of quote, so it would break out of
  // unescaped text and attributes alike.
  const mark = (value: unknown, key = ''): unknown => {
    if (typeof value === 'string') return typed.test(key) ? `<hack>"'>${value}` : value;
    if (Array.isArray(value)) return value.map((item) => mark(item));
    if (typeof value !== 'object' || value === null) return value;
    return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, mark(item, name)]));
  };
  let runtime: { create(auth: { data: object }): unknown } | undefined;
  // The runtime is not there yet when this runs, so an accessor waits for the app to assign it and
  // stores a copy whose create is wrapped.
  Object.defineProperty(window, 'QuiloMobileRuntime', {
    get: () => runtime,
    set(given: NonNullable<typeof runtime>) {
      const create: typeof given.create = (auth) => {
        // Reading a property of data gives a function that calls the real operation and marks its
        // awaited answer. Other properties of auth pass through unchanged.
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
    // Picks a session that has a makeupBy value; without such a row in the data the lookup itself
    // throws.
    const id = await page.evaluate<string>(
      `OEAuth.data.listSessionsRange('', '', []).then((rows) => rows.find((row) => row.makeupBy).id)`,
    );
    // The three findings belong together: the mark must be readable as text, must not have become
    // a hack element, and must not have pushed the document beyond the width of the phone.
    const look = async (name: string) => ({
      name,
      marked: (await page.locator('main').textContent())?.includes(`<hack>"'>`) ?? false,
      elements: await page.locator('hack').count(),
      width: await page.evaluate('document.documentElement.scrollWidth'),
    });
    // management is the one screen expected to show no marked text. The comparison is exact, so a
    // mark appearing there would fail as well.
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

test('one spoilt assignment leaves the list to the class', async () => {
  const { page, errors } = await newPhone();
  await signIn(page, 'hv');
  // The first row gets an object for its title and a due time of 1e20 ms, far beyond the 8.64e15
  // ms a JavaScript Date can hold.
  await changeAnswer(
    page,
    'listAssignments',
    `(rows) => rows.map((row) => row.id === rows[0].id ? { ...row, title: { vi: 'x' }, dueAtMs: 1e20 } : row)`,
  );
  await open(page, 'assignments');
  const cards = page.locator('.assignment-list-card');
  // All three cards must still be drawn. The spoilt one comes last, its title turned into the
  // plain text of an object and its due time treated as not set.
  expect([
    await cards.count(),
    await cards.last().locator('h3, .fact:first-child span:last-child').allTextContents(),
  ]).toEqual([3, ['[object Object]', 'Chưa đặt hạn nộp']]);
  // The home screen is visited with the same spoilt row, and must show no alert.
  await tab(page, 'Trang chủ').click();
  await painted(page);
  expect([await page.getByRole('alert').count(), errors]).toEqual([0, []]);
});

test('a parent sees the sessions and homework of the child in view, and none of the other’s', async () => {
  const { page } = await newPhone();
  await signIn(page, 'ph');
  // The phone's own provider leaves the other child's class out already; the shell must not count on that.
  const withOtherChild = `(rows) => [...rows, { ...rows[0], id: 'other', classId: 'KA-03' }]`;
  // The added row copies the first one but carries another id and the class KA-03, so only its
  // class tells it apart.
  await changeAnswer(page, 'listSessionsRange', withOtherChild);
  await changeAnswer(page, 'listAssignments', withOtherChild);
  for (const screen of ['schedule', 'assignments'] as const) {
    await open(page, screen);
    const classes = await page
      .locator('[data-search]')
      .evaluateAll((all) => all.map(({ dataset }) => dataset.class));
    // The set folds repeated classes into one. A row of KA-03 would add a second entry, and an
    // empty screen would leave none, so both fail.
    expect([screen, ...new Set(classes)]).toEqual([screen, 'WAY-01']);
  }
});
