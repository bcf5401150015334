import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { fields, list } from '../../../src/common/record';
import { DAY_MS } from '../../../src/common/vietnam-time';
import { type Cloud, newCloud, open } from '../../support/cloud';
import { button, drawn, expectSound, shown } from '../../support/page';
import { dialogOf } from '../../support/portal';
import { rowOf } from '../../support/portal/people';

/** Draws the page again and again, as a turning phone does, until that asks the backend for nothing. */
async function expectRest(cloud: Cloud, page: Page): Promise<void> {
  // One round clears the count, changes the width four times with a drawing after each, and
  // answers how many calls that caused.
  const callsOfRedrawing = async () => {
    cloud.resetCounts();
    for (const width of [900, 1440, 900, 1440]) {
      await page.setViewportSize({ width, height: 900 });
      await drawn(page);
    }
    return cloud.asked.length;
  };
  // Calls left over from loading may fall into the first rounds, so the round is repeated until
  // one passes without a call. A page that asks on each drawing never gets there and fails.
  await expect.poll(callsOfRedrawing).toBe(0);
}

test('a learner gets a mark once it is published, and loses a certificate that is revoked', async () => {
  const cloud = await newCloud();
  // The grade is a draft before the learner signs in, so the first visit shows the page without
  // it; it is published further down while the page is open.
  cloud.update('grades/way-thu-moi_demo-hv-a', { status: 'draft' });
  const { lessons, ...course } = cloud.get('_curricula/P16') ?? {};
  const hw = 'Đọc lại bài đã chữa.\nTrợ giảng xếp bàn theo nhóm.';
  // The course is written back with one lesson changed. For lesson 12 the spread adds the new
  // homework; for the others it spreads false, which adds nothing. The second line of that
  // homework speaks of the assistant and must not reach the learner.
  cloud.set('_curricula/P16', {
    ...course,
    lessons: list(lessons).map((lesson) => ({
      ...fields(lesson),
      ...(fields(lesson).no === '12' && { hw }),
    })),
  });
  const { page, errors } = await cloud.signIn('demo-hv-a', { at: 'lms' });
  await shown(page.locator('#oe-next'), /^WAY-01 · /);
  await shown(page.locator('#oe-lms-figures'), /^6\/10$/);
  await expectRest(cloud, page);
  await page.locator('#oe-lms-milestones a').first().click();
  await page.getByRole('heading', { level: 1, name: /Mock test$/ }).waitFor();
  await shown(page, 'Bài về nhà mở sau Buổi 22.');
  await open(page, 'lms');
  await shown(page.locator('#oe-lms-figures'), /^6\/10$/);

  cloud.update('grades/way-thu-moi_demo-hv-a', { status: 'published' });
  await button(page, 'Xem nội dung khóa học').click();
  await shown(page.locator('#oe-lms-work'), /\(bản 1\): 9\/10/);
  await button(page, 'Xem đề').click();
  await shown(page, 'Máy này không hiện PDF ngay trong trang. Bấm Mở hoặc Tải về.');
  await button(page, 'Nộp bài').click();
  await page.locator('#oe-sub-text').fill('Da Lat.');
  await page.locator('#oe-sub-send').click();
  await shown(page.locator('#oe-lms-work'), /^Đã nộp bản 1\./);
  await expectRest(cloud, page);
  await page.getByRole('link', { name: /^Buổi 12 / }).click();
  await shown(page, 'Đọc lại bài đã chữa.');
  // The first homework line has been seen by now, so a missing second line means it was left out
  // and not that it is still to come.
  expect(await page.getByRole('main').innerText()).not.toContain('xếp bàn');
  const materials = page.locator('#oe-lesson-materials');
  await button(materials, 'Mở tệp trên kho lớp').first().click();
  await shown(materials, 'Tệp đã sẵn trên dòng này.');
  expect(await materials.innerText()).not.toContain('Đáp án kiểm tra');
  await expectRest(cloud, page);

  await open(page, 'lmsProgress');
  const certificate = 'certificates/cert-way-ha-anh';
  await button(page, 'Xem / Tải chứng nhận').click();
  await page.locator('#oe-cert-download').waitFor();
  await expectRest(cloud, page);
  // The certificate is open in its dialog at this moment, so the page has to tell the learner,
  // close the dialog and empty the list.
  cloud.update(certificate, { status: 'revoked' });
  await shown(page, /không còn hiển thị \(trung tâm đã thu hồi\) — đã đóng\./);
  await dialogOf(page).waitFor({ state: 'detached' });
  await shown(page.locator('#oe-lms-certs'), 'Chưa có chứng nhận trên hồ sơ');
  expect(errors).toEqual([]);
});

test('the course that a learner has open comes back with its class, and with a locked account', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-hv-a', { at: 'lms' });
  await shown(page.locator('#oe-next'), /^WAY-01 · /);
  await button(page, 'Xem nội dung khóa học').click();
  const work = page.locator('#oe-lms-work');
  await button(work, 'Xem đề').first().waitFor();
  // Withdrawing the enrolment takes the open course away, and making it active again brings the
  // course back without another click by the learner. The account is locked and unlocked below to
  // the same end.
  cloud.update('enrollments/WAY-01_demo-hv-a', { status: 'withdrawn' });
  await shown(page, /^Lớp WAY-01 vừa được trung tâm cập nhật/);
  await shown(page, 'Chưa ghi danh');
  cloud.update('enrollments/WAY-01_demo-hv-a', { status: 'active' });
  await button(work, 'Xem đề').first().waitFor();
  cloud.update('users/demo-hv-a', { active: false });
  await shown(page, 'Tài khoản đang bị tạm khóa');
  cloud.update('users/demo-hv-a', { active: true });
  await button(work, 'Xem đề').first().waitFor();
  expect(await page.getByRole('main').innerText()).not.toContain('Chưa ghi danh');
  expect(errors).toEqual([]);
});

test('whoever has gone on to the next course reads of that one, and so does the family', async () => {
  const cloud = await newCloud();
  const enrol = (classId: string) =>
    cloud.set(`enrollments/${classId}_demo-hv-a`, { classId, uid: 'demo-hv-a', status: 'active' });
  // An exercise of the other class, due 90 days ago. The parent's page must name the exercise of
  // WAY-01 all the same, as checked at the end.
  const overdue = { classId: 'B2-01', title: 'Bài mùa hè', dueAt: Date.now() - 90 * DAY_MS };
  cloud.set('assignments/b2-he', { ...cloud.get('assignments/way-noi-muon-den'), ...overdue });
  enrol('B2-01');
  const [{ page, errors }, parent] = await Promise.all([
    cloud.signIn('demo-hv-a', { at: 'lms' }),
    cloud.signIn('demo-ph', { at: 'phHome' }),
  ]);
  await shown(page, /^Bạn đang ghi danh 2 lớp\. Đang xem: .* · WAY-01\.$/);
  // The page hears of the change and reads the classes again.
  enrol('KB-01');
  await shown(page, /^Bạn đang ghi danh 3 lớp\. Đang xem: .* · WAY-01\.$/);
  await open(page, 'lmsPath');
  await page.getByRole('link', { name: /WAY.*Bạn đang ở đây/ }).waitFor();
  await shown(parent.page.locator('.ph-attention'), /^Dàn ý nói: nơi em muốn đến · Hạn /);
  expect([...errors, ...parent.errors]).toEqual([]);
});

test("a parent never sees the other child's rows, however late they come, nor a child whose link has ended", async () => {
  const cloud = await newCloud();
  // Grades are held back from the start, so the answer for the first child can arrive after the
  // parent has gone on to the second.
  const slow = cloud.delay('read', 'grades');
  const { page, errors } = await cloud.signIn('demo-ph', { at: 'phHome' });
  const panel = page.getByRole('tabpanel');
  await page.getByRole('tab', { name: /^Bài tập/ }).click();
  await shown(panel, 'Bài tập của Trần Hà Anh');
  // The choice of child must wait until the read of the grades is under way; otherwise no late
  // answer for the first child would be pending.
  await slow.reached;
  await page.locator('#oe-ph-pick-home').click();
  await page.getByRole('option', { name: 'Trần Minh Khôi' }).click();
  await shown(panel, 'Bài tập của Trần Minh Khôi');
  slow.stop();
  await shown(panel, /\(bản 1\): 7\/10/);
  await expectRest(cloud, page);
  // The 7/10 seen above belongs to the child now chosen. Had the late rows of the other child been
  // let in, 9/10 or 6/10 would stand here too.
  expect(await panel.innerText()).not.toMatch(/9\/10|6\/10/);

  await page.getByRole('tab', { name: 'Nhận xét & kết quả' }).click();
  await shown(panel, 'Nhận xét giữa chặng – Trần Minh Khôi');
  expect(await panel.innerText()).not.toContain('Hà Anh');
  await expectSound(page);
  await page.locator('[data-ph-cert-open="cert-hung-bien"]').click();
  await page.locator('#oe-cert-download').waitFor();
  // The link ends while a certificate of that child is open. The page must fall back to the
  // remaining child and drop the certificate with everything else of the other.
  cloud.update('familyLinks/demo-ph_demo-hv-b', { status: 'ended' });
  await shown(page, /^Trung tâm vừa thay đổi liên kết gia đình\./);
  await shown(panel, 'Nhận xét giữa chặng – Trần Hà Anh');
  expect(await page.locator('#oe-cert-download').count()).toBe(0);
  expect(await page.locator('main').innerText()).not.toContain('Minh Khôi');

  // Off their own page, a parent is shown the invented learner.
  await open(page, 'lmsProgress');
  await shown(page, '2/3 chứng nhận đã đạt');
  await expectSound(page);
  await button(page, 'Còn 54% để mở').click();
  await shown(page.locator('#oe-lms-lessons [aria-current=step]'), 'Buổi 14');
  await expectSound(page);

  await open(page, 'phHome');
  // With the second link ended as well no child is left, and the page has to say so instead of
  // keeping the last one.
  cloud.update('familyLinks/demo-ph_demo-hv-a', { status: 'ended' });
  await shown(page, 'Chưa có học viên để theo dõi');
  expect(errors).toEqual([]);
});

test('a parent of two children in two classes reads of each what belongs to that class', async () => {
  const cloud = await newCloud();
  for (const kind of ['submissions', 'grades']) cloud.set(`${kind}/a1-nong-trai_hv-11`, null);
  const { page, errors } = await cloud.signIn('ph-03', { at: 'phHome', width: 360 });
  const panel = page.getByRole('tabpanel');
  const choose = async (name: string) => {
    await page.locator('#oe-ph-pick-home').click();
    await page.getByRole('option', { name }).click();
    await shown(panel, `Bài tập của ${name}`);
  };
  await page.getByRole('tab', { name: /^Bài tập/ }).click();
  await choose('Nguyễn Minh Châu');
  await button(panel, 'Xem đề').click();
  const sheet = panel.getByRole('link', { name: /^Tệp/ });
  // The link is followed inside the page, because an address made there may be readable only
  // there. The type of the answer shows that a real file lies behind it.
  const opened = await sheet.evaluate(
    async (link: HTMLAnchorElement) => (await (await fetch(link.href)).blob()).type,
  );
  expect(opened).toBe('application/pdf');
  await choose('Nguyễn Bảo Nam');
  await shown(panel, 'Chưa có bài');
  // The empty state has been waited for, so these words of the first child's class would be
  // leftovers.
  expect(await panel.innerText()).not.toMatch(/nông trại|thời tiết|A1-07/);
  expect(errors).toEqual([]);
});

test('an administrator reads what one learner sees, and the class page comes to rest', async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'lms' });
  await shown(page, 'Chọn một học viên để xem lớp, bài tập và tiến độ.');
  await page.locator('.hv-pills button').first().waitFor();
  // The bar offers the first learners, and whomever another page has shown.
  await open(page, 'adminPeople');
  await page.locator('#oe-people-q').fill('Trần Hà');
  // The row must have come before going back, since it is this other page that makes the learner
  // known to the bar.
  await rowOf(page, 'u:demo-hv-a').waitFor();
  await open(page, 'lms');
  await button(page, 'Trần Hà Anh').click();
  await shown(page, /^Đang xem hồ sơ chỉ đọc · 1 lớp/);
  await shown(page.locator('#oe-next'), /^WAY-01 · /);
  await shown(page.locator('#oe-lms-milestones'), /Mock test$/);
  await expectSound(page);

  await button(page, 'Xem nội dung khóa học').click();
  const work = page.locator('#oe-lms-work');
  await shown(work, /\(bản 1\): 9\/10/);
  expect(await work.innerText()).not.toMatch(/Thi thử chặng 2|7\/10/);
  // The administrator reads the learner's work without a single button, so nothing can be handed
  // in on the learner's behalf.
  expect(await work.getByRole('button').count()).toBe(0);
  await expectRest(cloud, page);
  await page.getByRole('link', { name: /^Buổi 12 / }).click();
  // The answer key is listed here, while the learner's own view of lesson 12 leaves it out.
  await shown(page.locator('#oe-lesson-materials'), 'Đáp án kiểm tra chặng 1');
  await expectRest(cloud, page);
  expect(errors).toEqual([]);
});
