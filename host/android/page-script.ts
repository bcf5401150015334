/**
 * Stands in for the Android host in a browser: `/mobile/?host`. It runs before the page's own scripts, offers what the
 * host offers, and adds a strip with the phone's own keys: Back, keyboard, large text.
 */
const store = 'quilo-host-store';
const account = 'quilo-host-account';
const push = 'quilo-host-push';
const pushToken = 'quilo-host-push-token';

interface Page {
  QuiloMobileBack?(): boolean;
}

interface PushMessage {
  readonly eventId: string;
}

const page: Window & Page = window;
const root = document.documentElement;
root.classList.add('quilo-android');

Object.assign(page, {
  QuiloAndroidHost: {},
  QuiloFileTransfer: {},
  QuiloDemoStore: {
    read: () => JSON.parse(localStorage.getItem(store) ?? 'null'),
    save(value: string | null) {
      localStorage.setItem(store, JSON.stringify({ version: 1, value }));
      return true;
    },
  },
  QuiloDemoAccount: {
    read: () => localStorage.getItem(account),
    save(uid: string) {
      localStorage.setItem(account, uid);
      return true;
    },
  },
  QuiloAndroidPush: {
    bind: (uid: string, scope: string) =>
      say(uid ? `Thông báo đẩy cho ${uid} (${scope})` : 'Tắt thông báo đẩy'),
    status: () => JSON.stringify({ enabled: isPushOn(), allowed: isPushOn(), token: deviceToken() }),
    takeIntent: () => JSON.stringify(tapped.pop() ?? {}),
    enable: () => setPush(true),
    disable: () => setPush(false),
    refresh: () => setPush(isPushOn()),
  },
  __quiloTransfer: transfer,
  __quiloOpenExternal(url: string) {
    page.open(url, '_blank', 'noopener');
    return true;
  },
  __quiloSetLanguage: (language: string) => say(`Ngôn ngữ của máy: ${language}`),
});

function isPushOn(): boolean {
  return localStorage.getItem(push) === 'on';
}

function setPush(on: boolean): void {
  localStorage.setItem(push, on ? 'on' : 'off');
  page.dispatchEvent(new Event('quilo-push-change'));
}

function deviceToken(): string {
  const token = localStorage.getItem(pushToken) ?? crypto.getRandomValues(new Uint32Array(4)).join('-');
  localStorage.setItem(pushToken, token);
  return token;
}

const tapped: PushMessage[] = [];
const banner = document.createElement('button');
banner.textContent = 'Thông báo mới';
banner.hidden = true;

/** No push service reaches a browser, so the shared demo's server is asked. The newest message waits in the strip. */
async function receivePush(): Promise<void> {
  const { endpoint } = Object(globalThis.QuiloSharedDemoConfig);
  let messages: readonly PushMessage[] = [];
  if (endpoint && isPushOn()) {
    const body = JSON.stringify({ token: deviceToken() });
    ({ messages = [] } = await (await fetch(`${endpoint}/push-messages`, { method: 'POST', body })).json());
  }
  banner.hidden = messages.length === 0;
  banner.onclick = () => {
    tapped.push(...messages.slice(0, 1));
    banner.hidden = true;
    // A tap brings the app to the front.
    page.dispatchEvent(new Event('focus'));
  };
}

// A server that is away is asked again the next time.
setInterval(() => receivePush().catch(() => {}), 3000);

/** The host shows files outside the page, so that none of them runs in it; here the browser saves them. */
function transfer(href: string, fileName: string, type: string, mode: string): void {
  const link = document.createElement('a');
  link.href = href;
  link.download = fileName;
  link.click();
  say(`${mode === 'preview' ? 'Mở' : 'Lưu'} ${fileName} (${type})`);
}

/** A phone's keyboard comes up with the field that is being typed in. */
function showKeyboard(on: boolean): void {
  if (root.classList.contains('ime-open') === on) return;
  root.classList.toggle('ime-open', on);
  page.dispatchEvent(new Event('quilo-ime-change'));
}

const textField =
  'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=file], [type=date])';
const isTyping = () => document.activeElement?.matches(textField) ?? false;
document.addEventListener('focusin', () => {
  if (isTyping()) showKeyboard(true);
});
// Like the phone's, it goes once the tap that took the focus is over: the page must not move under the finger.
document.addEventListener('focusout', () => setTimeout(() => showKeyboard(isTyping()), 300));

const keys: readonly (readonly [label: string, press: () => void])[] = [
  ['Quay lại', () => page.QuiloMobileBack?.() || say('Thoát ứng dụng')],
  ['Bàn phím', () => showKeyboard(!root.classList.contains('ime-open'))],
  ['Chữ lớn', () => root.classList.toggle('large-text')],
];

const strip = document.createElement('div');
const line = document.createElement('output');

function say(text: string): void {
  line.textContent = text;
}

document.addEventListener('DOMContentLoaded', () => {
  // Out of reach of the page's styles.
  const shadow = strip.attachShadow({ mode: 'open' });
  const style = document.createElement('style');
  style.textContent = `:host { position: fixed; z-index: 99; top: 0; right: 0; left: 0; display: flex; gap: 4px;
      height: 26px; background: #111a48; color: #fff; font: 12px/26px system-ui; }
    button { border: 0; background: none; color: inherit; font: inherit; text-decoration: underline; cursor: pointer; }
    output { flex: 1; overflow: hidden; white-space: nowrap; text-overflow: ellipsis; text-align: right; padding: 0 8px; }`;
  const buttons = keys.map(([label, press]) => {
    const button = document.createElement('button');
    button.textContent = label;
    // A key of the phone takes no focus from the page.
    button.addEventListener('pointerdown', (event) => event.preventDefault());
    button.addEventListener('click', press);
    return button;
  });
  shadow.append(style, ...buttons, banner, line);
  document.body.append(strip);
  root.style.setProperty('--safe-top', '26px');
});

export {};
