import { expect, test } from 'vitest';
import { Timestamp } from '../../../host/backend/store/values';
import { ids } from '../../../test/contract/people';
import { contentOf, smallCloud } from '../../../test/fixtures/cloud-page';
import { text } from '../../common/text';
import type { Cursor, UserPatch } from '../contract';

async function asAdmin() {
  const cloud = await smallCloud();
  return { cloud, ...(await cloud.signedIn('demo-admin')) };
}

test('an account edit refuses what only the server may weigh', async () => {
  const { cloud, data } = await asAdmin();
  const refusals: readonly (readonly [string, UserPatch, string])[] = [
    ['hv-chi', { email: 'a@quilo.example' }, 'Không được sửa trường "email" ở màn này'],
    ['hv-chi', {}, 'Không có gì để lưu'],
    ['nobody', { name: 'A' }, 'Không tìm thấy hồ sơ tài khoản'],
    ['demo-admin', { role: 'gv' }, 'Không thể hạ hoặc khóa quản trị'],
    ['demo-gv', { active: false }, 'Chưa ngừng được giáo viên'],
    ['demo-gv', { role: 'ph' }, 'Không đổi vai trò giáo viên'],
    ['hv-chi', { role: 'admin' }, 'Không cấp vai trò quản trị'],
  ];
  for (const [uid, patch, reason] of refusals)
    await expect(data.adminUpdateUser(uid, patch)).rejects.toThrow(reason);
  await data.adminUpdateUser('demo-ph', { active: false });
  expect(cloud.audited('adminUpdateUser')).toMatchObject([{ targetUid: 'demo-ph', keys: ['active'] }]);
});

test('a family link and its audit entry are written together, or not at all', async () => {
  const { cloud, data } = await asAdmin();
  const link = () => cloud.get('familyLinks/demo-ph_hv-chi')?.status;
  cloud.refuse('write', 'auditLog');
  await expect(data.createFamilyLink('demo-ph', 'hv-chi')).rejects.toHaveProperty(
    'code',
    'permission-denied',
  );
  expect(link()).toBe('pending');
  await data.createFamilyLink('demo-ph', 'hv-chi');
  expect([link(), cloud.audited('familyLink').length]).toEqual(['active', 1]);
  await expect(data.revokeFamilyLink('demo-ph', 'nobody')).rejects.toHaveProperty('code');
  await data.revokeFamilyLink('demo-ph', 'hv-chi');
  expect([link(), cloud.audited('familyLinkStatus').length]).toEqual(['ended', 1]);
});

test('the links of accounts with people who have none are read only when they are asked for', async () => {
  const { cloud, data } = await asAdmin();
  const contacts = {
    'pl_udemo-ph__pp1': { parentPersonId: '', studentPersonId: 'p1' },
    'pl_udemo-ph2__pp1': { parentPersonId: '', studentPersonId: 'p1' },
    'pl_pp2__uhv-chi': { parentPersonId: 'p2', studentPersonId: '' },
    pl_pp2__pp1: { parentPersonId: 'p2', studentPersonId: 'p1' },
  };
  for (const [id, people] of Object.entries(contacts))
    cloud.set(`familyLinks/${id}`, { kind: 'contact', ...people });
  const found = async (wanted: string[], contactsOf?: 'ph' | 'hv') =>
    ids((await data.linksFor(wanted, contactsOf)).filter(({ id }) => id in contacts));
  expect(await found(['demo-ph', 'hv-chi'])).toEqual([]);
  expect(await found(['demo-ph'], 'ph')).toEqual(['pl_udemo-ph__pp1']);
  expect(await found([], 'hv')).toEqual(['pl_pp2__uhv-chi']);
  expect(await found(['p2'])).toEqual(['pl_pp2__pp1', 'pl_pp2__uhv-chi']);
});

test('a class is known again by whoever has just made it, and taken for everybody else', async () => {
  const { cloud, data } = await asAdmin();
  const made = (createKey?: string) => data.createClass({ code: 'MOI-01', programId: 'P16', createKey });
  for (let tries = 0; tries < 2; tries++) await made('op1');
  for (const key of ['op2', undefined]) await expect(made(key)).rejects.toThrow('Mã lớp đã tồn tại.');
  expect(cloud.audited('classCreate')).toHaveLength(1);
});

test('the change log loses no entry at a page border within one millisecond', async () => {
  const { cloud, data } = await asAdmin();
  // Against the order of their ids, which would else make up for a time that is a microsecond off.
  const newestFirst = [...'abcdefgh'];
  for (const id of newestFirst) {
    cloud.set(`auditLog/${id}`, {
      action: 'close',
      at: new Timestamp(1_700_000_000_000_900 - id.charCodeAt(0)),
    });
  }
  const seen: string[] = [];
  let cursor: Cursor;
  do {
    const page = await data.listAuditPage({ action: 'close', fromMs: 1_700_000_000_000, limit: 1, cursor });
    seen.push(...page.rows.map(({ id }) => id));
    // As a page may keep it.
    cursor = JSON.parse(JSON.stringify(page.next));
  } while (cursor);
  expect(seen).toEqual(newestFirst);
});

test('rooms are paged by name and found by code', async () => {
  const { cloud, data } = await asAdmin();
  for (const number of [1, 2, 3, 4, 5, 6])
    cloud.set(`rooms/r${number}`, { nameKey: 'phong', codeKey: `p${number}` });
  const first = await data.listCatalogPage({ kind: 'room', limit: 1 });
  const second = await data.listCatalogPage({ kind: 'room', limit: 1, after: first.after });
  expect([first.after, ids(second.rows), second.done]).toEqual([{ v: 'phong', id: 'r5' }, ['r6'], true]);
  expect(ids((await data.listCatalogPage({ kind: 'room', q: 'P 3' })).rows)).toEqual(['r3']);
});

test('two administrators who take down built-in items at once hide both', async () => {
  const { cloud, data } = await asAdmin();
  const colleague = await cloud.signedIn('demo-admin');
  const item = (key: string, status: 'archived' | 'published') => ({
    type: 'news',
    key,
    status,
    builtin: true,
    data: { title: 'Khai giảng' },
  });
  const hidden = () => cloud.get('siteContent/facts__hidden')?.data;
  const slow = cloud.delay('read', 'siteContent');
  const first = data.saveSiteContent(item('one', 'archived'));
  await slow.reached;
  await colleague.data.saveSiteContent(item('two', 'archived'));
  slow.stop();
  await first;
  expect(hidden()).toEqual({ ids: ['news__two', 'news__one'] });
  await data.saveSiteContent(item('two', 'published'));
  expect([hidden(), cloud.audited('siteContentSave').length]).toEqual([{ ids: ['news__one'] }, 3]);
});

test('the retry of a save keeps what a colleague has changed on the website since', async () => {
  const { cloud, data } = await asAdmin();
  const item = { type: 'news', key: 'one', data: { title: 'Khai giảng' }, status: 'published' } as const;
  const stored = () => cloud.get('siteContent/news__one');
  await data.saveSiteContent({ ...item, opId: 'first', order: 4 });
  await data.saveSiteContent({ ...item, data: { title: 'Khai giảng sớm' }, order: 5 });
  await data.saveSiteContent({ ...item, opId: 'first', order: 4 });
  expect(stored()).toMatchObject({ data: { title: 'Khai giảng sớm' }, order: 5 });
});

test('the newest item of the website is read however many came before it', async () => {
  const { cloud, data } = await asAdmin();
  const news = Array.from({ length: 600 }, (_, at) => `news__${String(at).padStart(3, '0')}`);
  cloud.services.documents.commit(
    news.map((id, at) => ({ path: `siteContent/${id}`, data: { status: at % 2 ? 'published' : 'draft' } })),
  );
  const listed = (rows: readonly { readonly id: string }[]) =>
    ids(rows).filter((id) => /^news__\d/.test(text(id)));
  expect(listed(await data.publicSiteContent())).toEqual(news.filter((_, at) => at % 2));
  expect(listed(await data.adminSiteContent())).toEqual(news);
});

test('a picture for the website is checked, and its address carries no token', async () => {
  const { data } = await asAdmin();
  const picture = new File(['PNG'], 'a.png', { type: 'image/png' });
  await expect(data.uploadSiteImage('docpage', 'one', picture)).rejects.toThrow('Tệp cần là PDF.');
  await expect(data.uploadSiteImage('news', '../one', picture)).rejects.toThrow('Mã nội dung không hợp lệ.');
  const { url } = await data.uploadSiteImage('news', 'one', picture);
  expect(url).toMatch(/\/o\/site%2Fnews%2Fone%2F\w+\.png\?alt=media$/);
  expect(await contentOf(await data.siteImageBlob(url))).toEqual({ type: 'image/png', text: 'PNG' });
});
