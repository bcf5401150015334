import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Visit } from '../../support/browser';
import { bothForms, onDevice } from '../../support/portal/forms';

async function openWebsite(page: Page): Promise<Page> {
  await page.goto('/lms/');
  return page;
}

/** Opens the editor of the website as an administrator. */
async function openEditor(enter = onDevice): Promise<Visit> {
  const visit = await enter('demo-admin', 1440);
  const { page } = visit;
  await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().click();
  await page.locator('[data-site-row]').first().waitFor();
  return visit;
}

/** Signs out and opens the website anew on the same device. */
async function asVisitor(page: Page): Promise<Page> {
  await page.getByRole('button', { name: 'Đăng xuất' }).click();
  await page.locator('#oe-go-login').waitFor();
  return openWebsite(await page.context().newPage());
}

const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();
const notice = (page: Page) => page.locator('#oe-site-notice');
const openingWords = (page: Page) => page.getByRole('heading', { level: 1 });

test.each(bothForms)('%s, an administrator tries a draft and publishes it', async (_, enter) => {
  const { page, errors } = await openEditor(enter);
  await tab(page, 'Phần đầu trang chủ');
  await page.locator('#oe-site-edit-home-hero').click();
  await page.getByLabel('Tiêu đề — dòng 1').fill('Một câu mới mỗi ngày,');
  await page.getByLabel('Trạng thái').selectOption('draft');
  await page.locator('#oe-site-save').click();
  await expect
    .poll(() => notice(page).textContent())
    .toBe('Đã lưu “Trang chủ — phần đầu” · Nháp — trang dùng nội dung mặc định.');

  await page.locator('[data-site-preview=hero]').click();
  await expect.poll(() => openingWords(page).textContent()).toContain('Một câu mới mỗi ngày,');
  const otherVisitor = await openWebsite(await page.context().newPage());
  await openingWords(otherVisitor).waitFor();
  expect(await openingWords(otherVisitor).textContent()).not.toContain('Một câu mới mỗi ngày,');
  await otherVisitor.close();

  // Back by the portal's own links, the public page is the one that visitors see.
  await page.locator('#oe-go-portal').click();
  await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().click();
  await page.getByRole('link', { name: 'Xem trang công khai ›' }).click();
  await openingWords(page).waitFor();
  expect(await openingWords(page).textContent()).not.toContain('Một câu mới mỗi ngày,');
  await page.locator('#oe-go-portal').click();
  await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().click();

  await page.locator('[data-site-preview=hero]').click();
  await page.getByRole('button', { name: 'Quay lại quản trị' }).click();
  await page.getByRole('button', { name: 'Công bố bản sửa' }).click();
  await expect.poll(() => notice(page).textContent()).toBe('Đã công bố “Trang chủ — phần đầu” lên website.');
  await tab(page, 'Tin tức & thông báo');
  await page.locator('[data-site-toggle=xngayhoikechuyen]').click();
  await expect.poll(() => notice(page).textContent()).toContain('khỏi website (vẫn giữ bản ghi');

  const visitor = await asVisitor(page);
  await expect.poll(() => openingWords(visitor).textContent()).toContain('Một câu mới mỗi ngày,');
  const news = visitor.getByText('Đọc báo cáo RVK: 6 trục năng lực nghĩa là gì?');
  await news.first().waitFor();
  expect(await visitor.getByText('Ngày hội kể chuyện').count()).toBe(0);
  expect(errors).toEqual([]);
});

test('a refused save says what is missing and keeps the form', async () => {
  const { page, errors } = await openEditor();
  await page.getByRole('button', { name: 'Thêm bài viết' }).click();
  await page.getByLabel('Tóm tắt').fill('Mời');
  await page.locator('#oe-site-save').click();
  await expect.poll(() => notice(page).textContent()).toBe('Cần nhập “Tiêu đề”.');
  await page.getByLabel('Tiêu đề *').fill('Mời ba mẹ dự giờ');
  await page.getByLabel('Ngày hiển thị').fill('5.1.2027');
  await page.locator('#oe-site-save').click();
  await expect.poll(() => notice(page).textContent()).toBe('Ngày theo dạng dd.mm.yyyy.');

  await page.getByLabel('Ngày hiển thị').fill('05.01.2027');
  await page.getByLabel('Chọn ảnh mới').setInputFiles({
    name: 'lop.png',
    mimeType: 'image/png',
    buffer: Buffer.from('not read here'),
  });
  await page.getByText('lop.png · 0 KB — sẽ tải lên khi bấm Lưu').waitFor();
  await page.locator('#oe-site-save').click();
  await expect.poll(() => notice(page).textContent()).toMatch(/^Chưa tải được ảnh: .+ bấm Lưu để thử lại\.$/);
  expect(await page.getByLabel('Tiêu đề *').inputValue()).toBe('Mời ba mẹ dự giờ');

  await page.getByRole('button', { name: 'Bỏ ảnh' }).click();
  await page.locator('#oe-site-save').click();
  await expect
    .poll(() => notice(page).textContent())
    .toBe('Đã lưu “Mời ba mẹ dự giờ” · Nháp — không hiện trên website.');
  await page.locator('[data-site-row]', { hasText: 'Mời ba mẹ dự giờ' }).waitFor();
  expect(errors.filter((error) => !error.includes('blob:'))).toEqual([]);
});

test('facts and contact values are saved apart, and a confirmed hotline reaches the visitors', async () => {
  const { page, errors } = await openEditor();
  await tab(page, 'Thông tin công khai');
  const fact = page.locator('[data-fact=hotline]');
  await fact.getByRole('checkbox').check();
  await fact.getByText('Thiếu căn cứ — chưa công bố').waitFor();
  await fact.getByRole('textbox').fill('Giám đốc duyệt 05/01');
  await page.getByLabel('Email tư vấn').last().fill('tuvan');
  const saveContact = page.getByRole('button', { name: 'Lưu thông tin liên hệ' });
  await saveContact.click();
  await expect.poll(() => notice(page).textContent()).toBe('“Email tư vấn” chưa đúng định dạng.');

  await page.getByLabel('Email tư vấn').last().fill('');
  await page.getByLabel('Hotline (cách hiển thị)').fill('024 1234 5678');
  await saveContact.click();
  await expect.poll(() => notice(page).textContent()).toContain('Đã lưu thông tin liên hệ.');
  expect(await fact.getByRole('checkbox').isChecked()).toBe(true);
  expect(await fact.getByRole('textbox').inputValue()).toBe('Giám đốc duyệt 05/01');

  await page.getByLabel('Giờ làm việc').last().fill('7:30 – 20:30');
  await page.getByRole('button', { name: 'Lưu cờ công bố' }).click();
  await expect.poll(() => notice(page).textContent()).toContain('Đã lưu cờ công bố.');
  expect(await page.getByLabel('Giờ làm việc').last().inputValue()).toBe('7:30 – 20:30');
  await saveContact.click();
  await expect.poll(() => notice(page).textContent()).toContain('Đã lưu thông tin liên hệ.');

  // Nobody has touched the field for the number that is dialled.
  await page.getByLabel('Hotline (cách hiển thị)').fill('024 8765 4321');
  await saveContact.click();
  await expect.poll(() => page.getByLabel('Số gọi khi bấm').inputValue()).toBe('02487654321');
  await expect.poll(() => notice(page).textContent()).toContain('Đã lưu thông tin liên hệ.');

  const visitor = await asVisitor(page);
  await visitor.getByText('Hotline 024 8765 4321').first().waitFor();
  await visitor.locator('a[href="tel:02487654321"]').first().waitFor();
  expect(errors).toEqual([]);
});

test('every page of the website names the fee, the article and the campuses that the editor has', async () => {
  const { page, errors } = await openEditor();
  const edit = async (item: string, field: string, text: string) => {
    await page.locator(`#oe-site-edit-${item}`).click();
    await page.getByLabel(field).fill(text);
    await page.locator('#oe-site-save').click();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  };
  await edit('news-n1', 'Tiêu đề *', 'Báo cáo RVK có bảy trục');
  await tab(page, 'Trang khóa học');
  await edit('course-kinder', 'Học phí hiển thị', '7.200.000₫');
  await edit('course-adventure', 'Học phí hiển thị', 'Theo lớp');
  await tab(page, 'Cơ sở');
  await page.locator('[data-site-toggle=td]').click();
  await expect.poll(() => notice(page).textContent()).toContain('Đã ẩn “Quilo Thủ Đức” khỏi website');

  const visitor = await asVisitor(page);
  const main = visitor.getByRole('main');
  const follow = (name: string) =>
    visitor.getByRole('contentinfo').getByRole('link', { name, exact: true }).click();
  await main.getByText('Kids 7.200.000₫').waitFor();
  await main.getByRole('link', { name: 'Xem tất cả 3 cơ sở →' }).click();
  expect(await visitor.getByLabel('Cơ sở muốn tham quan').locator('option').allInnerTexts()).toEqual([
    'Quilo Cầu Giấy · Hà Nội',
    'Quilo Hai Bà Trưng · Hà Nội',
    'Quilo Quận 1 · TP.HCM',
  ]);
  await follow('Học phí & ưu đãi');
  const fees = () => main.locator('.price-fee').allInnerTexts();
  await expect.poll(fees).toEqual(['7.200.000₫', 'Theo lớp', '8.400.000₫', '9.800.000₫', '12.500.000₫']);
  await main.getByRole('tab', { name: 'Trọn lộ trình' }).click();
  await expect.poll(fees).toEqual(['6.336.000₫', 'Theo lớp', '7.392.000₫', '8.624.000₫', '11.000.000₫']);
  await follow('Tin tức & sự kiện');
  await main.getByRole('link', { name: 'Con mang báo cáo về' }).click();
  const further = main.getByRole('navigation', { name: 'Đọc tiếp' }).getByRole('link');
  // The built-in news of a new campus waits for its confirmation.
  expect(await further.allInnerTexts()).toEqual(['Báo cáo RVK có bảy trục', 'Thư viện học liệu Quilo']);
  await further.first().click();
  await main.getByRole('heading', { level: 1, name: 'Báo cáo RVK có bảy trục' }).waitFor();
  expect(errors).toEqual([]);
});

test('a lost save is told as one, and a slow double click does not undo what its first half did', async () => {
  const { page, errors } = await openEditor();
  await page.evaluate(`{
    const data = OEAuth.data;
    globalThis.writes = 0;
    const saveSiteContent = (record) =>
      ++writes === 1 ? Promise.reject(new Error('Mất mạng.')) : data.saveSiteContent(record);
    OEAuth.data = new Proxy(data, { get: (_, name) => (name === 'saveSiteContent' ? saveSiteContent : data[name]) });
  }`);
  const toggle = page.locator('[data-site-toggle=xngayhoikechuyen]');
  await toggle.click();
  await expect
    .poll(() => notice(page).textContent())
    .toBe('Chưa lưu được: Mất mạng. Nội dung trên website chưa đổi.');

  await toggle.click();
  await expect.poll(() => toggle.textContent()).toBe('Công bố');
  await toggle.dispatchEvent('click', { detail: 2 });
  expect(await page.evaluate('writes')).toBe(2);
  expect(errors).toEqual([]);
});

test('every tab can be seen, and the arrow keys go round them', async () => {
  const { page } = await openEditor();
  const outside = await page
    .getByRole('tab')
    .evaluateAll((tabs) => tabs.filter((one) => one.getBoundingClientRect().right > innerWidth).length);
  expect(outside).toBe(0);
  await tab(page, 'Thông tin công khai');
  await page.getByRole('heading', { name: 'Thông tin công khai' }).waitFor();
  await page.keyboard.press('ArrowLeft');
  await expect
    .poll(() => page.locator('[aria-selected=true]:focus').textContent())
    .toBe('Chính sách & điều khoản');
  await page.keyboard.press('ArrowDown');
  await expect
    .poll(() => page.locator('[aria-selected=true]:focus').textContent())
    .toBe('Thông tin công khai');
});
