/** Opens a material that is a link to another site, safely and from within the user's tap. */
import { isRecord } from '../../common/record';

declare global {
  /** Of the Android host: exactly true when it has opened the address outside the app. */
  var __quiloOpenExternal: ((url: string) => unknown) | undefined;
}

/** What is used of a window. */
interface Host {
  open?(url: string, target: string): OpenedPage | null;
  readonly __quiloOpenExternal?: (url: string) => unknown;
}

interface OpenedPage {
  readonly closed: boolean;
  opener: unknown;
  readonly location: { replace(url: string): void };
  close(): void;
}

interface Target {
  readonly mode: 'native' | 'browser' | 'blocked';
  open?(url: string): void;
  close(): void;
}

const invalid = 'Liên kết học liệu không hợp lệ.';
const longest = 8192;
const escapedControl = /%(?:[01][0-9a-f]|7f)/i;

/** The same link, or a failure that says what is wrong with it. */
function validateHttps(value: unknown): string {
  if (typeof value !== 'string' || !value || value.length > longest || value.trim() !== value) {
    throw new Error(invalid);
  }
  const unclean = [...value].some(
    (character) => character <= ' ' || character === '\u007f' || character === '\\',
  );
  if (unclean || escapedControl.test(value) || !/^https:\/\//i.test(value)) {
    throw new Error('Chỉ mở liên kết HTTPS hợp lệ.');
  }
  if (!URL.canParse(value)) throw new Error(invalid);
  const { protocol, hostname, username, password, origin } = new URL(value);
  if (protocol !== 'https:' || !hostname || username || password || origin === 'null') {
    throw new Error('Chỉ mở liên kết HTTPS hợp lệ, không chứa thông tin đăng nhập.');
  }
  return value;
}

/** Must run within the tap: later the browser's pop-up blocker would refuse the new page. */
function prepareOpen(host: Host): Target {
  if (typeof host.__quiloOpenExternal === 'function') return { mode: 'native', close() {} };
  let page: OpenedPage | null | undefined;
  const close = () => {
    if (page && !page.closed) page.close();
  };
  try {
    page = host.open?.('about:blank', '_blank');
    if (page) {
      const opened = page;
      // Without an opener, so that the other site can't steer the app's page.
      opened.opener = null;
      return { mode: 'browser', open: (url) => opened.location.replace(url), close };
    }
  } catch {
    close();
  }
  return { mode: 'blocked', close() {} };
}

async function openMaterial(
  id: string,
  authorize: (id: string) => Promise<unknown>,
  host: Host,
): Promise<unknown> {
  if (typeof id !== 'string' || !id || typeof authorize !== 'function') {
    throw new Error('Không xác định được học liệu cần mở.');
  }
  const target = prepareOpen(host);
  try {
    const material = await authorize(id);
    if (!isRecord(material) || material.mode !== 'external' || material.id !== id) {
      throw new Error('Học liệu không được phép mở hoặc đã thay đổi.');
    }
    const url = validateHttps(material.url);
    if (target.mode === 'blocked') {
      throw new Error('Trình duyệt đã chặn cửa sổ mở liên kết. Cho phép cửa sổ bật lên rồi thử lại.');
    }
    if (target.mode === 'native' && host.__quiloOpenExternal?.(url) !== true) {
      throw new Error('Thiết bị chưa mở được liên kết học liệu.');
    }
    target.open?.(url);
    return material;
  } catch (error) {
    target.close();
    throw error;
  }
}

export default Object.freeze({ validateHttps, prepareOpen, openMaterial });
