import { text } from '../../../common/text';
import type { OpenedLink } from '../../contract';
import type { Core } from '../core/core';
import { Failure } from '../core/failure';
import { fileGuard } from '../files/files';
import { currentMaterial } from '../files/openable';

const malformed = 'Đường dẫn tải chưa hợp lệ.';

/** Why the address may not leave the app, or null. */
export function linkRefusal(address: unknown): string | null {
  const url = parsed(address);
  if (!url) return malformed;
  const isPlainHttps = url.protocol === 'https:' && url.hostname && !url.username && !url.password;
  return isPlainHttps ? null : 'Dùng đường dẫn HTTPS không chứa tài khoản hoặc mật khẩu.';
}

function parsed(address: unknown): URL | null {
  try {
    return new URL(text(address));
  } catch {
    return null;
  }
}

/** White space, backslashes and control characters, written out or escaped: browsers and hosts read them differently. */
const ambiguous = /[\s\\\p{Cc}]|%(?:[01][\da-f]|7f)/iu;

/** Gives the address of a material that lies elsewhere, for the host to open outside the app. */
export async function openLink(core: Core, id: unknown, still?: () => boolean): Promise<OpenedLink> {
  const check = fileGuard(core, () => currentMaterial(core, id));
  await Promise.resolve();
  const material = check();
  if (still && !still()) throw new Failure('stale', 'Ngữ cảnh mở học liệu đã thay đổi.');
  const { url } = material;
  if (typeof url !== 'string' || !url || ambiguous.test(url)) throw new Error(malformed);
  const reason = linkRefusal(url);
  if (reason) throw new Error(reason);
  check();
  return {
    mode: 'external',
    url,
    id: text(material.id),
    title: text(material.title) || 'Học liệu',
    mime: '',
  };
}
