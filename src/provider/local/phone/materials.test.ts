/*
 * Tests materials along their way: which links open outside the app, which forms are refused when
 * saved, and which materials can be published. Records and bytes are written straight into the
 * store and the memory environment, past the checks, so that a row can hold what a form could not
 * save. The expected message then tells which check refused it.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { phoneOf } from '../../../../test/fixtures/phone-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';

beforeAll(() => loadScripts('materials'));

const malformed = 'Đường dẫn tải chưa hợp lệ.';
const notHttps = 'Dùng đường dẫn HTTPS không chứa tài khoản hoặc mật khẩu.';

test('a link opens outside the app, if it is plain https', async () => {
  const { core, data } = await phoneOf('demo-gv');
  // A letter such as 'à' and an escaped space are both allowed, and the address comes back as it
  // was written, not as the URL parser would encode it.
  const url = 'https://example.com/bài?x=%20y';
  // `write` lays the new fields over the record, which is why the title 'Video' is still there
  // below.
  core.write('materials', 'm-link', { url });
  expect(await data.openMaterial({ id: 'm-link' })).toEqual({
    mode: 'external',
    url,
    id: 'm-link',
    title: 'Video',
    mime: '',
  });
  await expect(data.openMaterial({ id: 'm-link' }, () => false)).rejects.toMatchObject({
    code: 'stale',
    message: 'Ngữ cảnh mở học liệu đã thay đổi.',
  });

  // The rows before 'example.com' are empty or hold a space, a backslash or a control character,
  // and are refused before parsing. 'example.com' gets past that but has no scheme, so it can't be
  // parsed. The last three are proper URLs that break the rule of plain HTTPS without an account.
  for (const [address, message] of [
    ['', malformed],
    [' https://example.com', malformed],
    ['https://example.com/a b', malformed],
    ['https://example.com\\@evil.example', malformed],
    ['https://example.com/%0Ax', malformed],
    ['https://example.com/%7f', malformed],
    ['https://exa\u0000mple.com', malformed],
    ['example.com', malformed],
    ['http://example.com', notHttps],
    ['javascript:alert(1)', notHttps],
    ['https://user@example.com', notHttps],
  ] as const) {
    core.write('materials', 'm-link', { url: address });
    await expect(data.openMaterial({ id: 'm-link' }), address).rejects.toThrow(message);
  }
  // The address is good again, so it is the archived record that is refused, before its address is
  // looked at.
  core.write('materials', 'm-link', { url, archived: true });
  await expect(data.openMaterial({ id: 'm-link' })).rejects.toThrow(
    'Không có quyền tệp demo hoặc nội dung đã thu hồi.',
  );
});

test('refuses to save a material that does not fit its class', async () => {
  const { core, data, signIn } = await phoneOf('demo-gv');
  // A copy of a stored material, made personal to one learner, for the last two rows below that
  // try to move it.
  core.write('materials', 'm-personal', {
    ...core.doc('materials', 'm-greetings'),
    visibility: 'personal',
    studentUid: 'demo-hv-a',
  });
  const form = { title: 'Phiếu', kind: 'worksheet', classId: 'WAY-01', programId: 'P16' };
  const link = { ...form, sourceType: 'url' };
  const outside = 'Buổi học không nằm trong chương trình của lớp.';
  const moved = 'Không đổi lớp hoặc người nhận của tài liệu cá nhân.';
  // The rows follow the order of the checks: class, session, link, and then the learner of a
  // personal material. For the sessions, '37' is one too many, 0 is one too few and 1.5 is not
  // whole. The last two send a single changed field, so the rest must come from the stored record.
  for (const [payload, message] of [
    [{ ...form, classId: 'KID-01' }, 'Không có quyền sửa học liệu của lớp này.'],
    [{ ...form, sessionNo: '37' }, outside],
    [{ ...form, sessionNo: 0 }, outside],
    [{ ...form, sessionNo: 1.5 }, outside],
    [{ ...link, url: 'không phải' }, malformed],
    [{ ...link, url: 'https://a:b@example.com' }, notHttps],
    [{ id: 'm-personal', studentUid: 'demo-hv-b' }, moved],
    [{ id: 'm-personal', visibility: 'enrolled' }, moved],
  ] as const) {
    await expect(unchecked(data).saveMaterial(payload), JSON.stringify(payload)).rejects.toThrow(message);
  }
  // 36 is the last session that is allowed, and the text is saved as a number.
  expect(await unchecked(data).saveMaterial({ ...form, sessionNo: '36' })).toMatchObject({ sessionNo: 36 });
  // Only opening looks at the characters.
  expect(await unchecked(data).saveMaterial({ ...link, url: ' https://example.com' })).toMatchObject({
    status: 'draft',
  });
  // The form fits its class, as the save above showed, so only the learner's role is left to
  // refuse it.
  await signIn('demo-hv-a');
  await expect(unchecked(data).saveMaterial(form)).rejects.toThrow('Không có quyền sửa học liệu.');
});

test('publishes only what learners can open', async () => {
  const { core, data, environment, provider } = await phoneOf('demo-gv');
  const path = 'local-demo/m-draft';
  // Writes the record, the description of its file and the bytes together. The defaults fit each
  // other, 3 bytes for a stated 3, so `more` or `size` can spoil just one thing.
  const prepare = (more: object, size = 3) => {
    core.write('materials', 'm-draft', {
      title: 'Phiếu',
      sourceType: 'upload',
      storagePath: path,
      fileSize: 3,
      status: 'draft',
      ...more,
    });
    core.write('demoFiles', path, { local: true });
    environment.bytes.set(path, new Blob(['x'.repeat(size)]));
  };
  const broken = 'Tệp học liệu thiếu hoặc không khớp.';
  // 'nowhere' has no description, 2 bytes don't match the stated 3, and 0 bytes are refused
  // although no size is stated.
  for (const [more, size, message] of [
    [{ title: ' ' }, 3, 'Học liệu chưa có tên.'],
    [{ sourceType: 'url', url: '' }, 3, 'Thêm đường dẫn tải trước khi phát hành.'],
    [{ storagePath: 'nowhere' }, 3, 'Thêm tệp hoặc đường dẫn tải trước khi phát hành.'],
    [{}, 2, broken],
    [{ fileSize: null }, 0, broken],
  ] as const) {
    prepare(more, size);
    await expect(data.publishMaterial('m-draft', true), message).rejects.toThrow(message);
    expect(core.store.get('materials', 'm-draft')?.status).toBe('draft');
  }
  // Without a stated size the 3 bytes have nothing to match and are enough. A link is published
  // without a look at the file.
  for (const more of [{}, { fileSize: null }, { sourceType: 'url', url: 'https://example.com' }]) {
    prepare(more);
    expect(await data.publishMaterial('m-draft', true)).toMatchObject({ status: 'published' });
  }
  expect(await data.publishMaterial('m-draft', false)).toMatchObject({ status: 'draft' });
  // An unknown id is refused even for withdrawing, where the other tests are skipped.
  await expect(data.publishMaterial('gone', false)).rejects.toThrow('Không có quyền phát hành học liệu.');

  prepare({});
  // Not awaited on purpose: the call is waiting for the file when the next line changes the title,
  // so the record no longer equals the one from before the read.
  const changed = data.publishMaterial('m-draft', true);
  core.write('materials', 'm-draft', { title: 'Khác' });
  await expect(changed).rejects.toHaveProperty('code', 'stale');
  // This call starts from the changed title, so that doesn't matter any more; now it is the user
  // who is gone after the read.
  const signedOut = data.publishMaterial('m-draft', true);
  await provider.signOut();
  await expect(signedOut).rejects.toHaveProperty('code', 'stale');
  expect(core.store.get('materials', 'm-draft')?.status).toBe('draft');
});
