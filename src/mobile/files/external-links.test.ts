import { expect, test, vi } from 'vitest';
import links from './external-links';

const invalid = 'Liên kết học liệu không hợp lệ.';
const notHttps = 'Chỉ mở liên kết HTTPS hợp lệ.';
const withLogin = 'Chỉ mở liên kết HTTPS hợp lệ, không chứa thông tin đăng nhập.';

test.each([
  ['no text', 5, invalid],
  ['blank at its end', 'https://a.vn/ ', invalid],
  ['too long', `https://a.vn/${'x'.repeat(8180)}`, invalid],
  ['no address', 'https://', invalid],
  ['blank inside', 'https://a.vn/b c', notHttps],
  ['tab inside', 'https://a.vn/\tb', notHttps],
  ['backslash', 'https://a.vn\\@b.vn', notHttps],
  ['escaped line end', 'https://a.vn/%0A', notHttps],
  ['script', 'javascript:alert(1)', notHttps],
  ['not encrypted', 'http://a.vn', notHttps],
  ['user name', 'https://an@a.vn/', withLogin],
])('refuses a link: %s', (_, link, message) => {
  expect(() => links.validateHttps(link)).toThrow(message);
});

test('a link opens in the page that the tap has opened, which no failure leaves behind', async () => {
  const url = 'https://a.vn/Bài?x=%20';
  const openWith = async (material: unknown, host: object = {}) => {
    const page = { closed: false, opener: 'app', close: vi.fn(), location: { replace: vi.fn() } };
    const shown = links.openMaterial('m', async () => material, {
      open: () => page,
      ...host,
    });
    const result = await shown.then(
      () => 'opened',
      (error) => error.message,
    );
    return [result, page.opener, page.location.replace.mock.calls.flat(), page.close.mock.calls.length];
  };
  const material = { mode: 'external', id: 'm', url };
  expect(await openWith(material)).toEqual(['opened', null, [url], 0]);
  expect(await openWith({ ...material, id: 'other' })).toEqual([
    'Học liệu không được phép mở hoặc đã thay đổi.',
    null,
    [],
    1,
  ]);
  expect(await openWith(material, { open: () => null })).toEqual([
    expect.stringContaining('Trình duyệt đã chặn cửa sổ'),
    'app',
    [],
    0,
  ]);
  expect(await openWith(material, { __quiloOpenExternal: () => true })).toEqual(['opened', 'app', [], 0]);
  expect(await openWith(material, { __quiloOpenExternal: () => 'true' })).toEqual([
    'Thiết bị chưa mở được liên kết học liệu.',
    'app',
    [],
    0,
  ]);
});
