import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage, type Visit } from '../../support/browser';
import { drawn } from '../../support/page';

const phone = { width: 360, height: 740 };

/** A visitor on the home page, who has put the demo's own bar away. */
async function visit(as: Parameters<typeof newPage>[0]): Promise<Visit> {
  const visitor = await newPage(as);
  await visitor.page.goto('/lms/');
  await visitor.page.getByLabel('Đóng bộ chọn tài khoản demo').click();
  return visitor;
}

async function follow(page: Page, name: string): Promise<void> {
  await page.getByRole('contentinfo').getByRole('link', { name, exact: true }).click();
  await drawn(page);
}

async function heading(page: Page): Promise<string> {
  await drawn(page);
  return page.getByRole('heading', { level: 1 }).innerText();
}

test('a parent on a phone finds a programme, its fee and the way to the centre within three taps', async () => {
  const { page, errors } = await visit(phone);
  await page.getByRole('link', { name: /4 – 6 tuổi.*Xem lộ trình/ }).click();
  expect(await heading(page)).toBe('Kindergarten');
  expect(await page.getByRole('main').innerText()).toContain('6.900.000₫');

  const bar = page.getByRole('navigation', { name: 'Liên hệ nhanh' });
  await bar.getByRole('link', { name: 'Đặt lịch' }).click();
  expect(await heading(page)).toBe('Ghé thăm một buổi học');
  expect(await page.evaluate('scrollY')).toBe(0);

  // Nothing dials or opens a chat that the centre has not confirmed.
  await page.evaluate('OESiteInfo.setLive(null, null, { demoFill: false })');
  await page.getByRole('button', { name: 'Mở menu' }).click();
  await page
    .getByRole('dialog', { name: 'Menu trang' })
    .getByRole('link', { name: /^Học phí/ })
    .click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(await page.getByRole('main').innerText()).toContain('Học phí công bố sau khi trung tâm xác nhận.');
  expect(await page.getByRole('main').innerText()).not.toContain('₫');
  await bar.getByRole('link', { name: 'Gọi' }).click();
  expect(await heading(page)).toBe('Liên hệ khi kênh đã sẵn sàng');
  expect(errors).toEqual([]);
});

test('the quiz proposes a programme, remembers its answers and leads to the chosen campus', async () => {
  const { page, errors } = await visit(phone);
  await follow(page, 'Tìm lộ trình phù hợp');
  const answer = (name: RegExp) => page.getByRole('button', { name }).click();
  await page.getByRole('button', { name: /^12 – 17 tuổi/ }).dblclick();
  await answer(/^Khá, cần nâng cao/);
  await answer(/Câu trước/);
  expect(await page.getByRole('button', { pressed: true }).innerText()).toContain('Khá, cần nâng cao');
  await answer(/^Đã có chứng chỉ/);
  await answer(/^IELTS hoặc du học/);
  await answer(/^Quilo Thủ Đức/);
  expect(await page.locator('#oe-quiz-res-name').innerText()).toBe('IELTS');
  expect(await page.locator('#oe-quiz-res-level').innerText()).toBe('Chặng nâng cao · Mastery');
  await page.getByRole('link', { name: 'Đặt lịch tại Quilo Thủ Đức' }).click();
  await page.getByRole('button', { name: '09:00' }).click();
  await page.getByText('Đang xem: Quilo Thủ Đức · 09:00 — form chưa gửi đi.').waitFor();
  await follow(page, 'Tìm lộ trình phù hợp');
  await page.getByText('Gợi ý cho bạn').waitFor();
  expect(errors).toEqual([]);
});

test('partners are named once the centre has confirmed them', async () => {
  const { page } = await visit({});
  const partners = page.getByRole('region', { name: /[Đđ]ối tác/ });
  expect(await partners.innerText()).toBe('Đối tác kiểm định sẽ hiện logo khi có quyền sử dụng.');
  await page.evaluate(`OESiteInfo.setLive({ partners: { verified: true, evidence: 'Hợp đồng 2026' } })`);
  await follow(page, 'Học phí & ưu đãi');
  await page
    .getByRole('banner')
    .getByRole('link', { name: /^Quilo/ })
    .click();
  await partners.getByText('Kiểm định & đối tác').waitFor();
  expect(await partners.getByRole('listitem').count()).toBe(6);
});

test('no form pretends to send anything while nobody receives it', async () => {
  const { page, errors } = await visit({});
  const seen: Record<string, unknown> = {};
  for (const [name, link] of Object.entries({
    home: '',
    campus: 'Hệ thống cơ sở',
    careers: 'Tuyển dụng giáo viên',
  })) {
    if (link) await follow(page, link);
    const form = page.locator('main form');
    await form.getByLabel('Họ và tên').fill('Đỗ Thanh Hằng');
    await form.getByLabel('Họ và tên').press('Enter');
    seen[name] = [
      await form.getByRole('button').count(),
      await form.getByText('Thông tin trên form chưa được gửi đi').count(),
      await form.getByLabel('Họ và tên').inputValue(),
    ];
  }
  const closed = [0, 1, 'Đỗ Thanh Hằng'];
  expect(seen).toEqual({ home: closed, campus: closed, careers: closed });
  expect(errors).toEqual([]);
});

test('blocks come into view as the reader reaches them, the header gives way and returns', async () => {
  const { page, errors } = await visit({ motion: true });
  const teachers = page.locator('#giao-vien article').first();
  const opacity = () => teachers.evaluate((element) => getComputedStyle(element).opacity);
  const headerTop = () =>
    page.getByRole('banner').evaluate((element) => Math.round(element.getBoundingClientRect().top));
  await expect.poll(() => page.locator('h1 [data-shown]').count()).toBe(3);
  expect(await opacity()).toBe('0');

  await page.getByRole('banner').getByRole('link', { name: 'Giáo viên' }).click();
  await expect.poll(opacity).toBe('1');
  await expect.poll(headerTop).toBeLessThan(-60);
  await page.mouse.move(700, 400);
  await page.mouse.wheel(0, -200);
  await expect.poll(headerTop).toBe(0);
  await page.getByRole('button', { name: 'Lên đầu trang' }).click();
  await expect.poll(() => page.evaluate('scrollY')).toBe(0);
  expect(errors).toEqual([]);
});

test('whoever wants no motion sees everything at once', async () => {
  const { page } = await visit(phone);
  await page.getByRole('contentinfo').waitFor();
  expect(await page.locator('[data-reveal]:not([data-shown])').count()).toBe(0);
  const report = page.locator('figure', { hasText: 'Ví dụ một báo cáo RVK' });
  expect(await report.locator('[data-bar]').first().getAttribute('style')).toContain('88%');
});

test('every page holds together at 360 px', async () => {
  const { page, errors } = await visit(phone);
  const widths: Record<string, unknown> = {};
  const measure = async (name: string) => {
    await drawn(page);
    widths[name] = await page.evaluate(
      `[document.documentElement.scrollWidth, document.querySelectorAll('h1').length]`,
    );
  };
  await measure('home');
  const links = await page.getByRole('contentinfo').getByRole('link').allInnerTexts();
  // The social networks' links have no text of their own.
  const pages = links.filter((name) => name && !/^(Cổng|Quản trị|Đội ngũ)/.test(name));
  for (const name of pages) {
    await follow(page, name);
    await measure(name);
  }
  await follow(page, 'Tin tức & sự kiện');
  await page.locator('main a', { hasText: 'Đọc báo cáo RVK' }).click();
  await measure('article');
  await follow(page, 'Tài liệu & học liệu');
  await page.getByRole('link', { name: /Discovery.*Xem chi tiết/ }).click();
  await measure('document set');
  expect(widths).toEqual(Object.fromEntries(Object.keys(widths).map((name) => [name, [360, 1]])));
  expect(Object.keys(widths).length).toBeGreaterThan(20);
  expect(errors).toEqual([]);
});
