/** What the office keeps: the website, certificates and materials. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { fields } from '../../../src/common/record';
import { type Cloud, newCloud, open } from '../../support/cloud';
import { button, shown } from '../../support/page';
import { closeDialog, dialogOf, pdf } from '../../support/portal';
import { expectOneRecord } from '../../support/portal/lost-answer';
import { openClass, openLesson } from '../../support/portal/teaching';
import {
  type Edit,
  expectNoStaleRetry,
  expectPressedAsShown,
  expectStoredAsShown,
  news,
} from '../../support/portal/together';

async function openSite(page: Page, tab: string): Promise<void> {
  await open(page, 'adminContent');
  await page.getByRole('tab', { name: tab, exact: true }).click();
}

const record = { status: 'published', order: 1, byUid: 'demo-admin' };
const words = { title: 'Ngày hội đọc sách', catKey: 'event', lead: 'Mời ba mẹ' };
const lead = 'Vào cửa tự do';
const storedArticle = { ...record, type: 'news', key: 'x1', data: words };

const article = (page: Page): Edit => ({
  async open() {
    await openSite(page, 'Tin tức & thông báo');
    await page.locator('#oe-site-edit-news-x1').click();
    await dialogOf(page).locator(':focus').waitFor();
  },
  record: 'siteContent/news__x1',
  theirs: { status: 'archived', data: { ...words, lead } },
  field: 'oe-site-f-title',
  mine: ['Ngày hội kể chuyện', { data: { title: 'Ngày hội kể chuyện' } }],
  clash: [{ data: { ...words, lead, title: 'Ngày hội sách' } }, '“Ngày hội sách”'],
  save: () => page.locator('#oe-site-save').click(),
  lost: ['write'],
});

test('two administrators change one article, and take down the one that they see', async () => {
  const cloud = await newCloud();
  const path = 'siteContent/news__x1';
  cloud.set(path, storedArticle);
  const { page } = await cloud.signIn('demo-admin');
  await expectStoredAsShown(cloud, page, article(page));

  const toggle = page.locator('[data-site-toggle=x1]');
  await shown(page.locator('[data-site-row=x1]'), 'Ngày hội kể chuyện');
  cloud.update(path, { data: words });
  await toggle.click();
  await shown(page.locator('#oe-site-notice'), 'Tiêu đề: “Ngày hội đọc sách”');
  await shown(page.locator('[data-site-row=x1]'), 'Ngày hội đọc sách');
  expect(cloud.get(path)).toMatchObject({ status: 'published', data: words });
  await toggle.click();
  await shown(page.locator('#oe-site-notice'), 'khỏi website');
  expect(cloud.get(path)).toMatchObject({ status: 'archived', data: words });
});

test('the picture that a colleague has chosen stands in the open dialog before it is saved', async () => {
  const cloud = await newCloud();
  const path = 'siteContent/news__x1';
  const pictured = (name: string) => ({ ...words, image: `./assets/images/article-${name}.svg` });
  cloud.set(path, { ...storedArticle, data: pictured('rvk') });
  const { page } = await cloud.signIn('demo-admin');
  await article(page).open();
  const picture = page.getByAltText('Ảnh hiện tại');
  expect(await picture.getAttribute('src')).toBe(pictured('rvk').image);
  await page.locator('#oe-site-f-lead').fill(lead);

  cloud.update(path, { data: pictured('stem') });
  await page.locator('#oe-site-save').click();
  await shown(page.locator('#oe-site-notice'), 'Ảnh bài viết: “tệp mới”');
  await expect.poll(() => picture.getAttribute('src')).toBe(pictured('stem').image);
  await page.locator('#oe-site-save').click();
  await dialogOf(page).waitFor({ state: 'detached' });
  expect(cloud.get(path)).toMatchObject({ data: { ...pictured('stem'), lead } });
});

test('a new article whose answer was lost is corrected, not made twice', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  await openSite(page, 'Tin tức & thông báo');
  await page.locator('#oe-site-add').click();
  await dialogOf(page).locator(':focus').waitFor();
  await expectOneRecord(cloud, page, {
    field: 'oe-site-f-title',
    typed: ['Mời ba mẹ dự giò', 'Mời ba mẹ dự giờ'],
    save: () => page.locator('#oe-site-save').click(),
    lost: ['write'],
    made: () =>
      cloud.list('siteContent').flatMap(({ data }) => {
        const { title } = fields(data);
        return String(title).startsWith('Mời ba mẹ') ? [title] : [];
      }),
  });
});

test('two administrators confirm different facts of the website, and change its contact values', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  async function openFacts(): Promise<void> {
    await openSite(page, 'Thông tin công khai');
    await page.locator('#oe-site-facts-save').waitFor();
  }
  const fact = (evidence: string) => ({ verified: false, evidence });
  const zalo = fact('Nhóm chính thức');
  const hotlineHours = '7:30 – 20:30';
  for (const key of ['public', 'contact'])
    cloud.set(`siteContent/facts__${key}`, { ...record, type: 'facts', key, data: {} });
  await expectStoredAsShown(cloud, page, {
    open: openFacts,
    record: 'siteContent/facts__public',
    theirs: { data: { zalo } },
    field: 'oe-fact-e-hotline',
    mine: ['Giám đốc duyệt', { data: { hotline: fact('Giám đốc duyệt'), zalo } }],
    clash: [{ data: { hotline: fact('Lễ tân báo'), zalo } }, '“Chưa công bố · Lễ tân báo”'],
    save: () => page.locator('#oe-site-facts-save').click(),
    saved: () => shown(page, /^Đã lưu cờ công bố/),
  });
  await expectStoredAsShown(cloud, page, {
    open: openFacts,
    record: 'siteContent/facts__contact',
    theirs: { data: { hotlineHours } },
    field: 'oe-contact-hotlineDisplay',
    mine: ['024 1234 5678', { data: { hotlineDisplay: '024 1234 5678', hotlineHours } }],
    clash: [
      { data: { hotlineDisplay: '024 8765 4321', hotlineHours } },
      'Hotline (cách hiển thị): “024 8765 4321”',
    ],
    save: () => page.locator('#oe-site-contact-save').click(),
    saved: () => shown(page, /^Đã lưu thông tin liên hệ/),
  });
});

async function openCertificates(page: Page): Promise<void> {
  await open(page, 'adminCerts');
  await page.locator('#oe-cert-q').fill('Trần Hà');
  await button(page, /^Trần Hà Anh/).click();
}

function setCertificate(cloud: Cloud): string {
  const [learner] = cloud.list('users').filter(({ name }) => name === 'Trần Hà Anh');
  const path = 'certificates/both';
  cloud.set(path, {
    ...{
      studentUid: learner?.id,
      classId: 'WAY-01',
      title: 'Giải nhất',
      kind: 'Khác',
      note: '',
      demo: false,
    },
    ...{ issuedAtMs: Date.parse('2026-05-01T00:00+07:00'), status: 'draft', fileVersion: 0 },
  });
  return path;
}

const certificate = (page: Page): Edit => ({
  async open() {
    await openCertificates(page);
    await button(page.locator('[data-cert=both]'), 'Sửa / thay tệp').click();
  },
  record: 'certificates/both',
  theirs: { note: 'Vòng thành phố' },
  field: 'oe-cert-title',
  mine: ['Giải nhì', { title: 'Giải nhì' }],
  clash: [{ title: 'Giải ba' }, 'Tên chứng nhận: “Giải ba”'],
  save: () => page.locator('#oe-cert-save').click(),
  saved: () => shown(dialogOf(page), 'Đã lưu thông tin chứng nhận.'),
  lost: ['call', 'certSave'],
});

test('two administrators change one certificate and its file', async () => {
  const cloud = await newCloud();
  const path = setCertificate(cloud);
  const { page } = await cloud.signIn('demo-admin');
  const save = () => page.locator('#oe-cert-save').click();
  await expectStoredAsShown(cloud, page, certificate(page));

  cloud.update(path, { fileVersion: 1, fileName: 'giai-ba.pdf', note: 'Vòng quận' });
  await page.locator('#oe-cert-file').setInputFiles(pdf('giai-nhi.pdf'));
  await save();
  await shown(dialogOf(page), 'Tệp: “giai-ba.pdf”');
  expect(await page.locator('#oe-cert-note').inputValue()).toBe('Vòng quận');
  await save();
  await shown(dialogOf(page), 'Đã lưu và gắn tệp (bản v2).');
  expect(cloud.get(path)).toMatchObject({ title: 'Giải nhì', fileName: 'giai-nhi.pdf' });

  // Nobody vouches for what they have not seen.
  await closeDialog(page);
  await button(page.locator('[data-cert=both]'), 'Công bố…').click();
  await page.locator('#oe-cert-pub-ok').check();
  cloud.update(path, { title: 'Giải khuyến khích' });
  await page.locator('#oe-cert-pub-do').click();
  await shown(dialogOf(page), news);
  await shown(dialogOf(page), 'Giải khuyến khích');
  expect(cloud.get(path)).toMatchObject({ status: 'draft' });
  await page.locator('#oe-cert-pub-ok').check();
  await page.locator('#oe-cert-pub-do').click();
  await shown(page.locator('#oe-cert-notice'), 'Đã công bố: Giải khuyến khích');

  // Nor is a certificate taken back whose file was just put right.
  await button(page.locator('[data-cert=both]'), 'Thu hồi…').click();
  await page.locator('#oe-cert-reason').fill('Sai tên');
  cloud.update(path, { fileVersion: 3, fileName: 'dung-ten.pdf' });
  await page.locator('#oe-cert-rev-do').click();
  await shown(dialogOf(page), 'Tệp: “dung-ten.pdf · bản v3”');
  expect(cloud.get(path)).toMatchObject({ status: 'published' });
  await page.locator('#oe-cert-rev-do').click();
  await shown(page.locator('#oe-cert-notice'), 'Đã thu hồi: Giải khuyến khích');
});

test('a certificate and its file, each with a lost answer and then corrected, are one', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin');
  const dialog = dialogOf(page);
  const save = () => page.locator('#oe-cert-save').click();
  const made = () => cloud.list('certificates').filter(({ title }) => String(title).startsWith('Giải'));
  await openCertificates(page);
  await page.locator('#oe-cert-new').click();
  await page.locator('#oe-cert-cls').fill('way-01');
  await expectOneRecord(cloud, page, {
    field: 'oe-cert-title',
    typed: ['Giải nhât', 'Giải nhất'],
    save,
    saved: () => shown(dialog, 'Đã lưu thông tin chứng nhận.'),
    lost: ['call', 'certSave'],
    made: () => made().map(({ title }) => title),
  });

  const broken = cloud.lose('call', 'certAttach', { times: Number.POSITIVE_INFINITY });
  await page.locator('#oe-cert-file').setInputFiles(pdf('giai-nhat.pdf'));
  await save();
  await shown(dialog, 'chưa rõ tệp đã gắn hay chưa');
  broken.stop();
  await page.locator('#oe-cert-file').setInputFiles(pdf('giai-nhat-co-dau.pdf'));
  await save();
  await shown(dialog, 'Đã bỏ tệp chờ gắn trước đó, dùng tệp mới chọn. Đã lưu và gắn tệp (bản v2).');
  expect(made()).toMatchObject([{ fileName: 'giai-nhat-co-dau.pdf', fileVersion: 2 }]);
});

const worksheet = (page: Page, id: string): Edit => ({
  async open() {
    await open(page, 'adminMaterials');
    await page.locator('#oe-mat-q').fill(id);
    await page.locator(`#oe-mat-edit-${id}`).click();
    await page.locator('#oe-mat-title:focus').waitFor();
    await page.locator('#oe-mat-source-note:enabled').waitFor();
  },
  record: `materials/${id}`,
  theirs: { sessionNo: 3, status: 'draft' },
  field: 'oe-mat-title',
  mine: ['Phiếu điền từ', { title: 'Phiếu điền từ' }],
  clash: [{ title: 'Phiếu nối từ' }, 'Tên học liệu: “Phiếu nối từ”'],
  save: () => page.locator('#oe-mat-save').click(),
  saved: () => shown(dialogOf(page), 'Đã lưu tài liệu và tệp.'),
});

test('two administrators change one material', async () => {
  const cloud = await newCloud();
  const [material] = cloud
    .list('materials')
    .filter(({ classId, storagePath, status }) => classId && storagePath && status === 'published');
  const { page } = await cloud.signIn('demo-admin');
  await expectStoredAsShown(cloud, page, worksheet(page, String(material?.id)));

  cloud.update(`materials/${material?.id}`, { status: 'draft' });
  await closeDialog(page);
  await page.locator('#oe-mat-q').fill('Phiếu điền');
  await button(page.locator(`[data-material="${material?.id}"]`), 'Phát hành').click();
  await shown(dialogOf(page), `Học viên lớp ${material?.classId}`);
  cloud.update(`materials/${material?.id}`, { classId: 'A1-07' });
  await page.locator('#oe-r4-publish').click();
  await shown(dialogOf(page), 'Lớp: “A1-07”');
  await shown(dialogOf(page), 'Học viên lớp A1-07');
  expect(cloud.get(`materials/${material?.id}`)).toMatchObject({ status: 'draft' });
  await page.locator('#oe-r4-publish').click();
  await shown(dialogOf(page), 'Đã phát hành.');
});

test('a picked file stays with its form, though a colleague has given the material an address', async () => {
  const cloud = await newCloud();
  const draft = { kind: 'worksheet', title: 'Phiếu nối từ', programId: 'P16', status: 'draft' };
  const path = 'materials/m-both';
  cloud.set(path, { ...draft, sourceType: 'upload', storagePath: 'a/phieu.pdf', fileName: 'phieu.pdf' });
  const { page } = await cloud.signIn('demo-admin', { at: 'adminMaterials' });
  await page.locator('#oe-mat-q').fill('m-both');
  await page.locator('#oe-mat-edit-m-both').click();
  await page.locator('#oe-mat-title:focus').waitFor();
  await page.locator('#oe-mat-source-note:enabled').waitFor();
  await page.locator('#oe-mat-file').setInputFiles(pdf('phieu-moi.pdf'));
  cloud.update(path, { sourceType: 'url', url: 'https://quilo.example/phieu' });
  await page.locator('#oe-mat-save').click();
  await shown(dialogOf(page), 'Nguồn: “Gắn đường dẫn https”');
  await page.locator('#oe-mat-save').click();
  await shown(dialogOf(page), 'Đã lưu tài liệu và tệp.');
  expect(cloud.get(path)).toMatchObject({ sourceType: 'upload', url: '', fileName: 'phieu-moi.pdf' });
});

test('a button acts on the material that its row or view shows', async () => {
  const cloud = await newCloud();
  const path = 'materials/m-row';
  cloud.set(path, {
    ...{ title: 'Phiếu 1', kind: 'worksheet', programId: 'P16', classId: 'WAY-01', sessionNo: 2 },
    ...{ sourceType: 'url', url: 'https://quilo.example/1', status: 'published' },
  });
  const { page } = await cloud.signIn('demo-admin');
  const dialog = dialogOf(page);
  const row = page.locator('[data-material=m-row]');
  async function openStore(): Promise<void> {
    await open(page, 'adminMaterials');
    await page.locator('#oe-mat-q').fill('m-row');
    await shown(page, /^Trang 1 · 1 tài liệu/);
  }
  const inRow = (name: string, done: RegExp, stored: object) => ({
    ...{ open: openStore, at: row, done: row.getByText(done), stored },
    press: () => button(row, name).click(),
  });
  const restored = inRow('Khôi phục', /^Nháp$/, { archived: false });
  const ofLesson = page.locator('#oe-sess-mats li', { has: page.locator('#oe-sess-mat-edit-m-row') });
  const inLesson = (name: string, done: RegExp, stored: object) => ({
    async open() {
      await open(page, 'gvHome');
      await openClass(page, 'WAY-01');
      await openLesson(page, 2);
    },
    ...{ at: ofLesson, done: page.getByText(done), stored },
    press: () => button(ofLesson, name).click(),
  });
  const inSession = dialog.locator('li', { hasText: 'Phiếu bài tập · Lớp WAY-01' }).first();
  await expectPressedAsShown(cloud, page, path, [
    inRow('Rút về nháp', /^Nháp$/, { status: 'draft' }),
    inRow('Lưu trữ', /^Đã lưu trữ$/, { archived: true }),
    restored,
    inLesson('Phát hành', /^Đã phát hành “/, { status: 'published' }),
    inLesson('Lưu trữ', /^Đã lưu trữ “/, { archived: true }),
    restored,
    {
      async open() {
        await open(page, 'adminMaterials');
        await button(page.locator('[data-program=P16]'), 'Theo buổi').click();
        await button(dialog, 'Mở buổi').nth(1).click();
      },
      at: inSession,
      press: () => button(inSession, 'Gỡ khỏi buổi').click(),
      done: dialog.getByText('hiện không gắn buổi nào'),
      stored: { sessionNo: null },
    },
  ]);
});

test('after a lost answer, no save undoes what a colleague has written since', async () => {
  const cloud = await newCloud();
  cloud.set('siteContent/news__x1', storedArticle);
  setCertificate(cloud);
  const [material] = cloud.list('materials').filter(({ classId, storagePath }) => classId && storagePath);
  const { page } = await cloud.signIn('demo-admin');
  for (const edit of [article(page), certificate(page), worksheet(page, String(material?.id))]) {
    await expectNoStaleRetry(cloud, page, edit);
    await page.reload();
  }
});

test('a material that was stored without its file is corrected, not made twice', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-admin', { at: 'adminMaterials' });
  const made = () => cloud.list('materials').filter(({ title }) => String(title).startsWith('Phiếu đ'));
  await page.locator('#oe-mat-add').click();
  await page.locator('#oe-mat-title:focus').waitFor();
  await page.locator('#oe-mat-title').fill('Phiếu điền tù');
  await page.locator('#oe-mat-program').selectOption('P16');
  await page.locator('#oe-mat-file').setInputFiles(pdf('phieu.pdf'));
  cloud.refuse('file');
  await page.locator('#oe-mat-save').click();
  await shown(dialogOf(page), 'chưa tải được tệp lên kho');
  await page.locator('#oe-mat-title').fill('Phiếu điền từ');
  await page.locator('#oe-mat-file').setInputFiles(pdf('phieu-14.pdf'));
  await page.locator('#oe-mat-save').click();
  await shown(dialogOf(page), 'Đã lưu tài liệu và tệp.');
  expect(made()).toMatchObject([{ title: 'Phiếu điền từ', fileName: 'phieu-14.pdf' }]);
});
