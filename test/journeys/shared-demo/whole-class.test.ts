/**
 * A centre at work: everybody at the same time, some over a line that loses answers. Each plays one round;
 * `npm run phones -- 10` has twelve of them go on for ten minutes.
 */
import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Visit } from '../../support/browser';
import { open, type PhoneRole, painted } from '../../support/phone';
import { formsOf } from '../../support/phone/forms';
import { viewerOf } from '../../support/phone/lessons';
import { newSharedDemo } from '../../support/shared-demo';

/**
 * An unset, empty or non-numeric variable ends up as 0, and 0 stands for a single round with the
 * small cast.
 */
const minutes = Number(process.env.QUILO_PHONES_MINUTES) || 0;
/**
 * Ten minutes on top of the time for playing: with 10 minutes set, that is 20 × 60,000 = 1,200,000
 * ms. The test as a whole and the long waits inside it share this limit.
 */
const patience = { timeout: (minutes + 10) * 60_000 };
/** By role, and how many there are in the long run. */
const cast = {
  writers: minutes ? 4 : 2,
  listeners: minutes ? 3 : 1,
  readers: minutes ? 2 : 1,
  teachers: minutes ? 2 : 1,
};

type Demo = Awaited<ReturnType<typeof newSharedDemo>>;

/**
 * The body runs before the clock is looked at, so with 0 minutes there is still exactly one round.
 * A round that has begun is played to its end, even past the deadline. The count that comes back
 * tells the callers how many versions, edits or classes must be stored.
 */
async function inRounds(play: (round: number) => Promise<void>): Promise<number> {
  const end = Date.now() + minutes * 60_000;
  let round = 0;
  do {
    // People look at what they have done before they go on.
    if (round > 0) await setTimeout(8000);
    // Rounds count from 1, and the submission versions and class codes below are derived from that
    // number.
    round += 1;
    await play(round);
  } while (Date.now() < end);
  return round;
}

/** The server does its work; every third time the phone never hears of it. */
async function loseAnswers(page: Page): Promise<void> {
  let answers = 0;
  // The counter belongs to this one page, and the handler stays for as long as the page does.
  await page.route('**/shared-demo/op', async (route) => {
    answers += 1;
    // Requests 1, 4, 7 and so on lose their answer. Starting with the first means that even a run
    // of one round meets a lost answer.
    if (answers % 3 !== 1) return route.continue();
    // The fetch carries the request to the server and waits for the response before the abort.
    // With the abort alone the server would do no work, and there would be nothing in doubt.
    await route.fetch();
    await route.abort();
  });
}

/** Presses until the form is stored. It may be in doubt, but nobody else's work is a reason to refuse it. */
async function store(page: Page, button: string, news: RegExp): Promise<void> {
  // A lost answer leaves the form in doubt, and pressing again has to settle it without storing
  // the work twice.
  for (let presses = 1; ; presses += 1) {
    // The toast of an earlier save would otherwise match at once, and this press would pass
    // without having been answered.
    await page.evaluate(`document.getElementById('toast').textContent = ''`);
    await formsOf(page).button(button).click();
    const outcome = await page.waitForFunction(
      () => {
        // While the form is busy, an error on display may still be that of the previous press, so
        // it counts only once no form is busy. Empty text is falsy and keeps the wait going.
        const form = document.querySelector('form[aria-busy=true]');
        const said = document.querySelector('[data-form-error]')?.textContent;
        return (!form && said) || document.getElementById('toast')?.textContent;
      },
      undefined,
      patience,
    );
    const words = String(await outcome.jsonValue());
    if (news.test(words)) return painted(page);
    // Being in doubt is the one answer that earns another press. A refusal fails at once with its
    // own words, and so does a fifth press that is still in doubt.
    if (presses === 5 || !words.includes('chưa rõ đã lưu hay chưa')) throw new Error(`${button}: ${words}`);
  }
}

/**
 * Several writers play the same role, so each hands in to an assignment of its own. That way round
 * n must give version n, whatever the others do.
 */
async function handIn({ page }: Visit, demo: Demo): Promise<void> {
  const work = {
    classId: 'WAY-01',
    title: 'Nhật ký',
    instructions: 'Viết.',
    maxScore: 10,
    status: 'published',
  };
  const { id } = await demo.write('gv', 'saveAssignment', work);
  // The assignment was written outside this page, so its data is loaded again before the
  // submission is opened.
  await formsOf(page).press('Tải lại dữ liệu demo');
  const wordsOf = (version: number) => `Ngày thứ ${version}`;
  const versions = await inRounds(async (round) => {
    await open(page, 'submission', { id });
    await formsOf(page).box('Nội dung bài nộp').fill(wordsOf(round));
    // The expected number is part of the message: if a retry in round 2 were stored as a second
    // submission, the page would announce version 3 and the test would fail.
    await store(
      page,
      round === 1 ? 'Nộp bài' : 'Nộp phiên bản mới',
      new RegExp(`^Đã nộp phiên bản ${round}\\.$`),
    );
    await open(page, 'home');
  });
  const { submissions = {}, submissionVersions = {} } = (await demo.state()).collections;
  // Rows of both collections are merged by key, and on an equal key the one from submissions wins.
  // The assignment's id at the start of the key keeps other writers' work out.
  const kept = Object.entries({ ...submissionVersions, ...submissions }).filter(([key]) =>
    key.startsWith(String(id)),
  );
  const texts = kept
    .map(([, row]) => row)
    .sort((a, b) => Number(a.version) - Number(b.version))
    .map(({ text }) => text);
  // Three rounds must leave exactly the texts of days 1, 2 and 3, so a version that is missing,
  // doubled or out of order fails here.
  expect(texts).toEqual(Array.from({ length: versions }, (_, index) => wordsOf(index + 1)));
}

/** Fails at once when the viewer has closed by itself. */
async function viewerSays(page: Page, words: string): Promise<void> {
  // A predicate that throws ends the wait immediately, while one that returns false would use up
  // the whole patience before the failure showed.
  await page.waitForFunction(
    (wanted) => {
      const viewer = document.querySelector('dialog.material-viewer-dialog');
      if (!viewer) throw new Error('The viewer has closed by itself.');
      return viewer.textContent?.includes(wanted);
    },
    words,
    { ...patience, polling: 100 },
  );
}

async function hearTest({ page }: Visit): Promise<void> {
  const { button, hurry, press } = viewerOf(page);
  await inRounds(async () => {
    await open(page, 'materials', { classId: 'A3-90', sessionNo: 22 });
    await page.getByRole('button', { name: 'Nghe Movers 2 · Test 1' }).click();
    await button('Tạm dừng').waitFor();
    // In the long run the recordings play through at their own pace.
    if (!minutes) await hurry();
    await viewerSays(page, 'Đã đến cuối danh sách (6 đoạn).');
    await press('Đóng');
  });
}

async function finishLesson({ page }: Visit, newestClass: () => Promise<string>): Promise<void> {
  const { dialog, press } = viewerOf(page);
  await inRounds(async () => {
    // The class is asked for again in each round, so a reader moves on to whatever class was
    // opened last, and waits if there is none yet.
    await open(page, 'materials', { classId: await newestClass(), sessionNo: 5 });
    await page.getByRole('button', { name: 'Mở hoạt động 1' }).click();
    const end = dialog.getByText('Đã đến cuối phần hoạt động.');
    await viewerSays(page, 'Trang 1 / ');
    while (!(await end.isVisible())) {
      // As long as somebody looks at a page.
      await page.waitForTimeout(minutes ? 5000 : 0);
      // The last page may have come in just now, and leads to no other.
      const next = dialog.locator('[data-part=next]:enabled');
      // The short timeout overrides the page's very long default. On the last page no enabled
      // button turns up, the click gives up after a second, and the loop looks for the end again.
      await next.click({ timeout: 1000 }).catch(() => {});
    }
    await press('Về buổi học');
  });
}

async function takeRoll({ page }: Visit, demo: Demo, classId: string): Promise<void> {
  const { sessions = {}, enrollments = {} } = (await demo.state()).collections;
  // ISO dates compare correctly as text, and a bare date sorts before a timestamp of the same day,
  // so today's sessions count as taught. A missing date becomes "undefined", which sorts after the
  // digits and drops out.
  const taught = Object.entries(sessions).filter(
    ([, row]) =>
      row.classId === classId && row.status === 'scheduled' && String(row.date) < new Date().toISOString(),
  );
  // Rounds come back to the same session, and the later mark replaces the earlier one, as it must
  // in the store.
  const marked = new Map<string, string>();
  await inRounds(async (round) => {
    // With three sessions, rounds 1 and 4 meet the same one, first with “Vắng” and then with “Có
    // phép”. An empty list gives no id.
    const [id, session] = taught[round % taught.length] ?? [];
    const mark = round % 2 ? 'Vắng' : 'Có phép';
    await open(page, 'attendance', { id });
    // The list of buttons is taken as it stands, without waiting, so the roll has to be on the
    // page by then.
    for (const button of await page.getByRole('button', { name: mark, exact: true }).all())
      await button.click();
    await store(page, 'Lưu điểm danh', /^Đã lưu điểm danh/);
    marked.set(String(session?.contentSessionNo ?? session?.sessionNo), mark);
  });
  const { attendance = {} } = (await demo.state()).collections;
  const learners = Object.values(enrollments).filter(
    (row) => row.classId === classId && row.status === 'active',
  );
  for (const [no, mark] of marked) {
    const roll = Object.values(attendance).filter(
      (row) => row.classId === classId && String(row.sessionNo) === no,
    );
    // One row with the last mark for each active learner: a lost row makes the count too small,
    // and a doubled one too large.
    expect(
      roll.filter(({ status }) => status === mark),
      `${classId} ${no}`,
    ).toHaveLength(learners.length);
  }
}

/** Opens classes, gives each a lesson from the library, and edits another class in between. */
async function runOffice({ page }: Visit, demo: Demo, opened: (classId: string) => void): Promise<void> {
  const rounds = await inRounds(async (round) => {
    // Round 1 opens KA-101. The pattern in the final check takes two digits after the 1, which is
    // enough for 99 rounds.
    const classId = `KA-${100 + round}`;
    // The order matters: the class has to exist before a learner and a draft can go into it, and
    // the draft before it is published.
    await page.evaluate(`(async () => {
      const { write } = QuiloNavigation;
      const lesson = { programId: 'P01', sessionNo: 5 };
      await write('createClass', { code: '${classId}', programId: 'P01', programName: 'Mẫu giáo', capacity: 5 });
      await write('enrollStudent', '${classId}', 'demo-hv-b');
      const { items } = await QuiloSharedDemo.courseRequest({ ...lesson, q: 'In my school bag worksheet' });
      const file = { assetId: items[0].id, kind: 'worksheet', title: 'In my school bag', description: '' };
      const draft = await QuiloSharedDemo.draftCourseMaterial({ ...lesson, classId: '${classId}', ...file });
      await write('publishMaterial', draft.id, true);
    })()`);
    // Readers hear of the class after its lesson is published, so they don't arrive at an empty
    // one.
    opened(classId);
    await open(page, 'classEdit', { id: 'THRE-02' });
    await formsOf(page).box('Lịch học mô tả').fill(`Ca ${round}`);
    await store(page, 'Lưu lớp', /^Đã lưu lớp/);
  });
  const { classes, materials = {} } = (await demo.state()).collections;
  expect(classes?.['THRE-02']?.sched).toBe(`Ca ${rounds}`);
  const given = Object.values(materials).filter(({ classId }) => /^KA-1\d\d$/.test(String(classId)));
  expect(given).toHaveLength(rounds);
}

test(
  'nobody is refused for another’s work, nothing closes by itself, and all is stored once',
  async () => {
    const demo = await newSharedDemo();
    const visits: Visit[] = [];
    // One after another: a busy machine takes minutes for twelve pages that start at once.
    const join = async (role: PhoneRole, count: number): Promise<Visit[]> => {
      const joined: Visit[] = [];
      while (joined.length < count) joined.push(await demo.phone(role));
      visits.push(...joined);
      return joined;
    };
    const offices = await join('admin', 1);
    const teachers = await join('gv', cast.teachers);
    const writers = await join('hv', cast.writers);
    const listeners = await join('hvB', cast.listeners);
    const readers = await join('hvB', cast.readers);
    // Twelve pages on one machine can be slower than the usual timeout of a click or a wait.
    for (const { page } of visits) page.setDefaultTimeout(patience.timeout);
    // The short run has a single teacher, so there only the first writer loses answers. In the
    // long run the second teacher does too.
    for (const lossy of [writers[0], teachers[1]]) if (lossy) await loseAnswers(lossy.page);

    let newest = '';
    const newestClass = async () => {
      // Readers start together with the office and may ask before the first class is open.
      await expect.poll(() => newest, patience).not.toBe('');
      return newest;
    };
    const opened = (classId: string) => {
      newest = classId;
    };
    // The first teacher has WAY-01 and any other has A1-07. With at most two of them, no roll is
    // kept by two people, and the last mark of each is what must be stored.
    await Promise.all([
      ...offices.map((phone) => runOffice(phone, demo, opened)),
      ...teachers.map((phone, index) => takeRoll(phone, demo, index === 0 ? 'WAY-01' : 'A1-07')),
      ...writers.map((phone) => handIn(phone, demo)),
      ...listeners.map((phone) => hearTest(phone)),
      ...readers.map((phone) => finishLesson(phone, newestClass)),
    ]);
    expect(visits.flatMap(({ errors }) => errors)).toEqual([]);
  },
  patience.timeout,
);
