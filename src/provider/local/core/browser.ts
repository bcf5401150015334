import { isRecord, type Unread } from '../../../common/record';
import type { Environment } from './environment';

/** What an offline provider finds in a browser page. */
export function browserEnvironment(files: Environment['files']): Environment {
  return {
    device: {
      read: (key) => localStorage.getItem(key),
      write: (key, value) => localStorage.setItem(key, value),
      remove: (key) => localStorage.removeItem(key),
    },
    files,
    async fetchFile(address, signal) {
      const response = await fetch(address, { signal });
      if (!response.ok) throw new Error(`${address}: ${response.status}`);
      return response.blob();
    },
    urls: {
      create: (bytes) => URL.createObjectURL(bytes),
      revoke: (url) => URL.revokeObjectURL(url),
    },
    rules: globalThis,
    now: Date.now,
    random: Math.random,
    announce: (detail) => void window.dispatchEvent(new CustomEvent('oe-auth', { detail })),
  };
}

/** What the page finds when the demo data did not load: no operation at all, and no page that asks for one. */
export const unavailable = {
  state: { status: 'error', mode: 'offline', error: 'Chưa nạp được dữ liệu demo.' },
  data: {},
  pageRoles: {},
  isProtected: () => false,
  can: () => false,
};

/**
 * The shipped records, or null. The page's scripts count on a provider that is ready when its script has run, so the
 * request holds them up.
 */
export function loadDemoData(address = '/demo-data.json'): Unread | null {
  try {
    const request = new XMLHttpRequest();
    request.open('GET', address, false);
    request.send();
    const data: unknown = request.status === 200 ? JSON.parse(request.responseText) : null;
    return isRecord(data) ? data : null;
  } catch {
    return null;
  }
}
