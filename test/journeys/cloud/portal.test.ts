/** The portal in its production form, from the folder for hosting, against the local backend. */
import { expect, test } from 'vitest';
import { newcomer } from '../../../host/backend/seed';
import { newCloud, open } from '../../support/cloud';

test.each([
  ['demo-admin', 'Phan Thanh Hương'],
  ['demo-gv', 'Lê Thu Giang'],
  ['demo-hv-a', 'Trần Hà Anh'],
  ['demo-ph', 'Nguyễn Thu Hà'],
])('%s signs in, is still signed in after a reload, and signs out', async (uid, name) => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn(uid);
  await page.locator('.topbar[data-kind=portal]').getByText(name).first().waitFor();
  await page.reload();
  await page.locator('#oe-go-portal').click();
  await page.getByRole('button', { name: 'Đăng xuất' }).click();
  await page.locator('#oe-go-login').waitFor();
  expect(errors).toEqual([]);
});

test('an account without a role gets no further than the door', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn(newcomer.uid);
  await page.getByText(`Đang đăng nhập: ${newcomer.email}`).waitFor();
  expect(cloud.recordsRead()).toBe(cloud.recordsRead('siteContent'));
});

test('a learner whom the administrator stops loses the open page at once', async () => {
  const cloud = await newCloud();
  const [learner, admin] = await Promise.all([cloud.signIn('demo-hv-a'), cloud.signIn('demo-admin')]);
  await admin.page.evaluate(() => globalThis.OEAuth?.data.adminUpdateUser('demo-hv-a', { active: false }));
  await learner.page
    .getByText(/Tài khoản.+khóa/)
    .first()
    .waitFor();
  expect(cloud.list('auditLog')).toContainEqual(
    expect.objectContaining({ action: 'adminUpdateUser', targetUid: 'demo-hv-a', byUid: 'demo-admin' }),
  );
});

test("a visitor sees the administrator's new article with its uploaded picture", async () => {
  const cloud = await newCloud();
  const { page, errors } = await cloud.signIn('demo-admin', { at: 'adminContent' });
  await page.getByRole('tab', { name: 'Tin tức & thông báo', exact: true }).click();
  await page.locator('#oe-site-add').click();
  await page.getByLabel('Tiêu đề *').fill('Mời ba mẹ dự giờ');
  await page.getByLabel('Ngày hiển thị').fill('05.01.2027');
  await page.getByLabel('Trạng thái').last().selectOption('published');
  await page.getByLabel('Chọn ảnh mới').setInputFiles('assets/brand/quilo-favicon-64.png');
  await page.locator('#oe-site-save').click();
  await page.locator('[data-site-row]', { hasText: 'Mời ba mẹ dự giờ' }).waitFor();

  const visitor = await cloud.visit();
  await visitor.page.goto('/lms/');
  await open(visitor.page, 'news');
  await visitor.page.getByText('Mời ba mẹ dự giờ').first().waitFor();
  const picture = visitor.page.locator('img[src*="site%2Fnews"]').first();
  await picture.scrollIntoViewIfNeeded();
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(64);
  expect([...errors, ...visitor.errors]).toEqual([]);
});

test('a write whose answer is lost succeeds, with one entry in the audit log', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  const entries = cloud.list('auditLog').length;
  cloud.lose('write', 'familyLinks');
  await page.evaluate(() => globalThis.OEAuth?.data.revokeFamilyLink('demo-ph', 'demo-hv-b'));
  expect(cloud.get('familyLinks/demo-ph_demo-hv-b')?.status).toBe('ended');
  expect(cloud.list('auditLog')).toHaveLength(entries + 1);
});
