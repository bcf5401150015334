/** A press is stored, its answer is lost, a colleague undoes it, and the person presses again as the page asks. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { addDays, startOfWeek, todayVn } from '../../../src/rules/schedule';
import { type Cloud, newCloud, open } from '../../support/cloud';
import { button, press, shown } from '../../support/page';
import { chooseClass, dialogOf, fill, pick } from '../../support/portal';
import { choosePerson, panelOf } from '../../support/portal/people';

/**
 * One way to lose an answer, as a row for the tests below. The row says how to bring the page to
 * its last press, what to press, and which answer to drop; the record is then compared with
 * `wanted`, overwritten with `undone`, and the page is expected to say `told`.
 */
interface Undone {
  readonly record: string;
  /** What the demo has otherwise, or lacks. */
  readonly first?: object;
  /**
   * Leaves the page one press short of saving. It runs once for a row while `press` runs several
   * times, so `press` must work again on the same open dialog or form.
   */
  readonly open: (page: Page) => Promise<unknown>;
  readonly press: (page: Page) => Promise<unknown>;
  /**
   * The tests pass on only the first two items and set the number of times themselves.
   */
  readonly lost: Parameters<Cloud['lose']>;
  /**
   * Compared with `toMatchObject`, so only the fields named here count. It must hold after the
   * first press, whose answer is lost, and again at the end unless the row has `refused`.
   */
  readonly wanted: object;
  /**
   * Laid over the record as it stood before the press. It may be empty where putting the earlier
   * record back is already the whole undoing.
   */
  readonly undone: object;
  readonly told: string;
  /** The server refuses it by then, and says why. */
  readonly refused?: string;
}

/**
 * Seven days after the start of this week, which is why `openLesson` goes forward by exactly one
 * week. Change one and the lesson is no longer on the page that opens.
 */
const monday = addDays(startOfWeek(todayVn()), 7);
/**
 * Minutes count from midnight: 360 is 6 × 60, so 06:00, and 420 is 07:00. The row with the old
 * lesson writes the same hours as its `slot`.
 */
const lesson = { classId: 'A3-90', date: monday, startMin: 360, endMin: 420, staffUid: 'gv-3', room: 'Sảnh' };
const words = { title: 'Ngày hội đọc sách', catKey: 'event', lead: 'Mời ba mẹ' };

/**
 * `next` is the selector of the button to press once the lesson is open, so moving, calling off
 * and making up share the same way in.
 */
async function openLesson(page: Page, id: string, next: string): Promise<void> {
  await open(page, 'adminSchedule');
  await button(page, 'Tuần sau').click();
  await page.locator(`#oe-room-sess-${id}`).click();
  await page.locator(next).click();
}

/**
 * Needs the class ZZ-01, which the first test puts in the cloud before it walks the rows.
 */
async function openEnrolment(page: Page): Promise<void> {
  await open(page, 'adminClasses');
  await page.getByRole('searchbox').first().fill('ZZ');
  await chooseClass(page, 'ZZ-01');
  await press(page.locator('#oe-class-panel'), 'Ghi danh');
}

/**
 * The rows run in this order on one cloud and none is cleaned up, so a later row sees what an
 * earlier one left. Both rows on classes/A3-90 rely on fields that don't clash.
 */
const rows: Record<string, Undone> = {
  'a lesson moved': {
    record: 'sessions/early',
    first: { ...lesson, status: 'scheduled' },
    // The new date is two days after `monday`. Dates depend on the day of the run, so `told` stops
    // at the opening quotation mark.
    async open(page) {
      await openLesson(page, 'early', '#oe-sess-edit-open');
      await fill(page, 'sess', { date: addDays(monday, 2) });
    },
    press: (page) => page.locator('#oe-sess-save').click(),
    lost: ['call', 'sessionMove'],
    wanted: { date: addDays(monday, 2) },
    undone: { date: monday },
    told: 'Ngày: “',
  },
  'a campus out of use': {
    record: 'campuses/cs-cg',
    async open(page) {
      await open(page, 'adminSettings');
      await press(page.getByRole('listitem').filter({ hasText: 'Cơ sở Cầu Giấy' }), 'Ngừng dùng');
    },
    press: (page) => press(dialogOf(page), 'Ngừng dùng'),
    lost: ['call', 'catalogSetStatus'],
    wanted: { status: 'inactive' },
    undone: { status: 'active' },
    told: 'Trạng thái: “Đang dùng”',
  },
  "a parent's link": {
    record: 'familyLinks/ph-01_hv-02',
    first: { parentUid: 'ph-01', studentUid: 'hv-02', status: 'active' },
    async open(page) {
      await open(page, 'adminPeople');
      await choosePerson(page, 'u:hv-02', 'Phạm Ngọc Linh');
      await press(panelOf(page), 'Thu hồi');
    },
    press: (page) => press(dialogOf(page), 'Thu hồi liên kết'),
    lost: ['call', 'familyLinkRevoke'],
    wanted: { status: 'ended' },
    undone: { status: 'active' },
    told: 'Liên kết: “Có tài khoản',
  },
  'an article': {
    record: 'siteContent/news__x1',
    first: { status: 'published', order: 1, type: 'news', key: 'x1', data: words },
    async open(page) {
      await open(page, 'adminContent');
      await page.getByRole('tab', { name: 'Tin tức & thông báo', exact: true }).click();
      await page.locator('#oe-site-edit-news-x1').click();
      // Waits until something inside the dialog has the focus, so the title is typed only after
      // the dialog has settled.
      await dialogOf(page).locator(':focus').waitFor();
      await page.locator('#oe-site-f-title').fill('Ngày hội kể chuyện');
    },
    press: (page) => page.locator('#oe-site-save').click(),
    lost: ['write'],
    wanted: { data: { ...words, title: 'Ngày hội kể chuyện' } },
    undone: { data: words },
    told: ': “Ngày hội đọc sách”',
  },
  'a class': {
    record: 'classes/A3-90',
    first: { sched: 'Thứ 2' },
    async open(page) {
      await open(page, 'adminClasses');
      await page.locator('#oe-class-edit-A3-90').click();
      await page.locator('#oe-class-sched').fill('Thứ 3');
    },
    press: (page) => page.locator('#oe-class-save').click(),
    lost: ['write'],
    wanted: { sched: 'Thứ 3' },
    undone: { sched: 'Thứ 2' },
    told: '“Thứ 2”',
  },
  'a second teacher': {
    record: 'classes/A3-90',
    // The press adds a term for gv-5, which the earlier record lacks, so `undone` is empty.
    async open(page) {
      await open(page, 'adminClasses');
      await page.locator('#oe-class-edit-A3-90').click();
      await press(dialogOf(page), 'Đổi / thêm giáo viên…');
      await press(dialogOf(page), 'Thêm đồng giảng');
      await pick(page, 'oe-sc-to', 'Hoàng Tuấn Anh');
      await press(dialogOf(page), 'Xem ảnh hưởng');
      // Both locators must match the same button: it has to carry the label and no longer be
      // marked as disabled, which comes after asking for the effects.
      await button(dialogOf(page), 'Xác nhận thay đổi').and(page.locator('[aria-disabled=false]')).waitFor();
    },
    press: (page) => press(dialogOf(page), 'Xác nhận thay đổi'),
    lost: ['call', 'classReassignStaff'],
    wanted: { staffTerms: { 'gv-5': { role: 'co' } } },
    undone: {},
    told: 'Ảnh hưởng: “',
  },
  "a learner's place": {
    record: 'enrollments/hv-57_ZZ-01',
    async open(page) {
      await openEnrolment(page);
      await pick(page, 'oe-enroll-student', 'Vũ Hoàng Sơn');
    },
    press: (page) => press(dialogOf(page), 'Ghi danh'),
    lost: ['call', 'enrollStudent'],
    wanted: { status: 'active' },
    undone: { status: 'withdrawn' },
    told: 'Ghi danh: “Đã rút”',
  },
  'a certificate': {
    record: 'certificates/both',
    first: {
      ...{ title: 'Giải nhì', studentUid: 'demo-hv-a', classId: 'WAY-01', kind: 'Khác', demo: false },
      contentType: 'application/pdf',
      fileSize: 8,
      issuedAtMs: Date.parse('2026-05-01T00:00+07:00'),
      ...{
        status: 'draft',
        note: '',
        fileVersion: 1,
        fileName: 'giai.pdf',
        filePath: 'certificates/giai.pdf',
      },
    },
    // Ticks the box that goes with publishing. The test ticks it once more before the last press.
    async open(page) {
      await open(page, 'adminCerts');
      await page.locator('#oe-cert-q').fill('Trần Hà');
      await button(page, /^Trần Hà Anh/).click();
      await button(page.locator('[data-cert=both]'), 'Công bố…').click();
      await page.locator('#oe-cert-pub-ok').check();
    },
    press: (page) => page.locator('#oe-cert-pub-do').click(),
    lost: ['call', 'certPublish'],
    wanted: { status: 'published' },
    undone: { status: 'revoked' },
    told: 'Trạng thái: “Đã thu hồi”',
    refused: 'Chỉ công bố được bản nháp.',
  },
};

test('what a colleague has undone after a lost answer is told, and the next press does it', async () => {
  const cloud = await newCloud();
  // A copy of A3-90 with nine places and no learners, so the enrolment row finds room.
  cloud.set('classes/ZZ-01', { ...cloud.get('classes/A3-90'), code: 'ZZ-01', capacity: 9, studentUids: [] });
  const { page } = await cloud.signIn('demo-admin');
  // Path and type match the certificate row, and the eight characters of the content give its
  // `fileSize` of 8.
  const file = {
    path: 'certificates/giai.pdf',
    bytes: Buffer.from('%PDF-1.4'),
    contentType: 'application/pdf',
  };
  cloud.services.files.put(file);
  for (const row of Object.values(rows)) {
    const { record, first, lost, wanted, undone, told, refused } = row;
    if (first) cloud.set(record, { ...cloud.get(record), ...first });
    // Taken after `first` is laid down and before the press, so it is the state a colleague would
    // go back to.
    const before = cloud.get(record);
    await page.reload();
    await row.open(page);
    // Begins only after `open`, so opening the page is not disturbed, and has no limit, so a
    // repeat by the page itself would lose its answer too.
    const broken = cloud.lose(lost[0], lost[1], { times: Number.POSITIVE_INFINITY });
    await row.press(page);
    await shown(page, /chưa rõ (buổi học )?đã lưu hay chưa/);
    // Only the answer went missing: the record has already changed although the page can't tell.
    expect(cloud.get(record)).toMatchObject(wanted);
    broken.stop();
    // Where nothing existed before, as may be with the enrolment, the stored record itself is kept
    // and only marked: its status goes from active to withdrawn.
    cloud.set(record, { ...(before ?? cloud.get(record)), ...undone });

    // This press only brings up what the record says now. For the moved lesson that is the old
    // date, and the press after it moves the lesson again.
    await row.press(page);
    await shown(page, told);
    if (refused) await page.locator('#oe-cert-pub-ok').check();
    // The page isn't waited for here, so the record is polled. The certificate ends differently:
    // it is revoked by now, not a draft, and the press is refused.
    await row.press(page);
    if (refused) await shown(page, refused);
    else await expect.poll(() => cloud.get(record)).toMatchObject(wanted);
  }
});

test('a make-up that a colleague has called off after a lost answer is made once more', async () => {
  const cloud = await newCloud();
  cloud.set('sessions/early', { ...lesson, status: 'cancelled', contentSessionNo: 5 });
  // Reads the cloud anew at each call, so it gives one make-up after the first press and two at
  // the end.
  const makeups = () => cloud.list('sessions').filter(({ makeupOf }) => makeupOf === 'early');
  const { page } = await cloud.signIn('demo-admin');
  await openLesson(page, 'early', '#oe-sess-makeup');
  await fill(page, 'mk', { date: addDays(monday, 1) });
  const makeUp = page.locator('#oe-mk-save');
  const broken = cloud.lose('call', 'sessionMakeup', { times: Number.POSITIVE_INFINITY });
  await makeUp.click();
  await shown(page, /chưa rõ buổi học đã lưu hay chưa/);
  broken.stop();
  // Undoing takes both records: the make-up is cancelled, and the lesson it stands for no longer
  // points to it through `makeupBy`.
  cloud.update(`sessions/${makeups()[0]?.id}`, { status: 'cancelled' });
  cloud.update('sessions/early', { makeupBy: '' });
  await makeUp.click();
  await shown(page, 'Trạng thái: “Đã hủy”');
  await makeUp.click();
  await dialogOf(page).waitFor({ state: 'detached' });
  // Exactly two are expected: the one called off and a new one. Sorting makes the order of the
  // list irrelevant.
  expect(
    makeups()
      .map(({ status }) => status)
      .sort(),
  ).toEqual(['cancelled', 'scheduled']);
});

/** `told` once it is done. */
const alone: Record<string, Omit<Undone, 'undone' | 'refused'>> = {
  'a lesson called off': {
    record: 'sessions/early',
    first: { ...lesson, status: 'scheduled' },
    open: (page) => openLesson(page, 'early', '#oe-sess-cancel-open'),
    press: (page) => page.locator('#oe-sess-cancel-confirm').click(),
    lost: ['call', 'sessionCancel'],
    wanted: { status: 'cancelled' },
    told: 'Đã hủy buổi A3-90',
  },
  'the number of an old lesson': {
    record: 'sessions/old',
    first: { ...lesson, date: addDays(todayVn(), -1), slot: '06:00–07:00', status: 'scheduled' },
    async open(page) {
      await open(page, 'adminHome');
      const unlogged = page.locator('[data-work=noLog]');
      // `all()` doesn't wait for anything, so the list must have its first entry before the
      // buttons for more are collected.
      await unlogged.locator('li').first().waitFor();
      for (const more of await button(unlogged, 'Tải thêm').all()) await more.click();
      await button(unlogged.locator('li', { hasText: /A3-90.+06:00–07:00/ }), 'Ghi nhật ký').click();
      // Typed with a leading zero, yet the record must hold the number 5.
      await page.locator('#oe-logc-no').pressSequentially('05');
    },
    press: (page) => page.locator('#oe-logc-save').click(),
    lost: ['call', 'sessionSetContent'],
    wanted: { contentSessionNo: 5 },
    told: 'Chưa ghi nhận',
  },
  'a second teacher who leaves tomorrow': {
    record: 'classes/A3-90',
    first: { staffUids: ['gv-3', 'gv-5'] },
    async open(page) {
      await open(page, 'adminClasses');
      await page.locator('#oe-class-edit-A3-90').click();
      await press(dialogOf(page), 'Đổi / thêm giáo viên…');
      await press(dialogOf(page), 'Gỡ đồng giảng');
      await page.locator('#oe-sc-from').selectOption('gv-5');
      await press(dialogOf(page), 'Xem ảnh hưởng');
      await button(dialogOf(page), 'Xác nhận thay đổi').and(page.locator('[aria-disabled=false]')).waitFor();
    },
    press: (page) => press(dialogOf(page), 'Xác nhận thay đổi'),
    lost: ['call', 'classReassignStaff'],
    wanted: { staffTerms: { 'gv-5': { until: expect.any(Number) } } },
    told: 'Đã ghi: 0 buổi chuyển',
  },
};

// Nothing touches the record between the two presses here, so the second press must lead straight
// to `told`, without a stop to report a change.
test('whoever is alone and presses again after a lost answer reads of no colleague', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  for (const { record, first, lost, wanted, told, ...row } of Object.values(alone)) {
    cloud.set(record, { ...cloud.get(record), ...first });
    await page.reload();
    await row.open(page);
    const broken = cloud.lose(lost[0], lost[1], { times: Number.POSITIVE_INFINITY });
    await row.press(page);
    await shown(page, /chưa rõ (buổi học )?đã lưu hay chưa/);
    broken.stop();
    await row.press(page);
    await shown(page, told);
    // Read without polling, because `told` appears only when the work is done.
    expect(cloud.get(record)).toMatchObject(wanted);
  }
});
