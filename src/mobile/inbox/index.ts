/** `QuiloNotifications`: the bell, the inbox behind it, and the way from a tapped Android notification to its screen. */
import { fields } from '../../common/record';
import { text } from '../../common/text';
import type { Notification } from '../../provider/shared-demo/protocol';
import { screenNamed } from '../../runtime/phone-screens';
import type { Inbox } from '../companions';
import { Feed, freshForMs, pageSize } from './feed';
import { isOwnInbox, isSignedIn } from './identity';
import { fromBridge, Push } from './push';
import { askInbox } from './requests';
import { bellMarkup, dialogOf, paintFeed, paintPush, panelMarkup } from './view';

type Navigate = Parameters<Inbox['install']>[1];

/** The screens that a row of the inbox may lead to. */
const targets = ['grading', 'journal', 'progress', 'materials', 'family'];

const push: Push = new Push(() => paintPush(push));
let feed = new Feed(paint);
let seenRevision = -1;
let navigate: Navigate | undefined;
// Whoever is signed in already at the start is met like any other newcomer.
let hasBegun = false;

/** The inbox of whoever is signed in now. */
function current(): Feed {
  if (hasBegun && feed.isCurrent) return feed;
  hasBegun = true;
  feed = new Feed(paint);
  push.forgetRegistration();
  void push.synchronise();
  queueMicrotask(checkPushIntent);
  return feed;
}

export function isCurrent(): boolean {
  return feed.isCurrent;
}

export function bell(): string {
  const shared = globalThis.QuiloSharedDemo;
  if (!shared) return '';
  const shown = current();
  if (shared.revision !== seenRevision) shown.outdate();
  seenRevision = shared.revision;
  queueMicrotask(() => shown.load({ force: false }));
  return bellMarkup(shown).toString();
}

export function panel(): string {
  return panelMarkup().toString();
}

export function paint(): void {
  const shown = current();
  paintPush(push);
  paintFeed(shown);
}

function markBell(open: boolean): void {
  document.querySelector('[data-notifications]')?.setAttribute('aria-expanded', String(open));
}

export function open(): void {
  current().wanted = true;
  markBell(true);
  paint();
  void feed.load();
  globalThis.QuiloAndroidPush?.refresh();
  void push.synchronise({ force: true });
}

export function close(): boolean {
  const dialog = dialogOf();
  const wasOpen = feed.wanted || Boolean(dialog?.open);
  feed.wanted = false;
  dialog?.close();
  markBell(false);
  return wasOpen;
}

export function beforeSignOut(): Promise<void> {
  return push.beforeSignOut();
}

async function follow(from: Feed, { id, target }: Notification): Promise<void> {
  if (!(await from.markRead([id]))) return;
  close();
  navigate?.(screenNamed(target.screen), fields(target.params));
}

function openWith(error: string): void {
  open();
  feed.error = error;
  paint();
}

export async function checkPushIntent(): Promise<void> {
  if (!globalThis.QuiloAndroidPush || !isSignedIn()) return;
  const intent = fromBridge('takeIntent');
  const eventId = text(intent.eventId);
  if (!eventId) return;
  if (!isOwnInbox(intent))
    return openWith('Thông báo thuộc hồ sơ khác. Chọn đúng tài khoản hoặc con để xem.');
  const asking = current();
  try {
    const row = (await askInbox({ eventId })).rows.find(({ id }) => id === eventId);
    if (!asking.isCurrent) return;
    if (row) await follow(asking, row);
    else openWith('Thông báo đã thay đổi hoặc không còn quyền xem.');
  } catch {
    if (asking.isCurrent)
      openWith('Chưa mở được thông báo Android. Kiểm tra kết nối và thử lại trong hộp thông báo.');
  }
}

const clicks: Readonly<Record<string, (shown: Feed, value: string) => unknown>> = {
  'data-inbox-retry': (shown) => shown.load(),
  'data-inbox-filter': (shown, filter) => shown.turnTo(0, filter === 'all' ? 'all' : 'unread'),
  'data-inbox-prev': (shown) => shown.turnTo(shown.offset - pageSize),
  'data-inbox-next'(shown) {
    const next = shown.page?.nextOffset;
    if (typeof next === 'number') void shown.turnTo(next);
  },
  'data-inbox-mark-page'(shown) {
    const ids = shown.page?.rows.flatMap(({ id, read }) => (read ? [] : id)) ?? [];
    if (ids.length > 0) void shown.markRead(ids);
  },
  'data-inbox-open'(shown, id) {
    const row = shown.page?.rows.find((listed) => listed.id === id);
    if (row && targets.includes(text(fields(row.target).screen))) void follow(shown, row);
  },
};

function onClick({ target }: Event): void {
  const button = target instanceof Element ? target.closest('#quilo-notifications button') : null;
  if (!button) return;
  if (button.hasAttribute('data-push-toggle')) return void push.toggle();
  const [attribute, answer] = Object.entries(clicks).find(([name]) => button.hasAttribute(name)) ?? [];
  if (attribute && !current().loading) answer?.(feed, text(button.getAttribute(attribute)));
}

export function install(app: HTMLElement, goTo: Navigate): void {
  navigate = goTo;
  app.addEventListener('click', onClick);
  window.addEventListener('quilo-push-change', () => {
    void push.synchronise({ force: true });
    paintPush(push);
  });
  window.addEventListener('focus', () => {
    globalThis.QuiloAndroidPush?.refresh();
    void push.synchronise();
    void checkPushIntent();
  });
  window.addEventListener('online', () => current().load());
  setInterval(() => !document.hidden && isSignedIn() && current().load(), freshForMs);
  // The tap that started the app may reach the host only after the page has loaded.
  setTimeout(checkPushIntent, 1000);
}
