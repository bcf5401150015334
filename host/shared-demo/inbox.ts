/** Each account's inbox, and the devices that want to hear of it. */
import type { Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import { type InboxPage, inboxScope, type Notification } from '../../src/provider/shared-demo/protocol';
import type { Centre, Turn } from './centre';
import { type Endpoint, filledText, forbidden, idList, wholeNumber } from './input';
import { wordingFor } from './news';

const devicesPerAccount = 20;

const inboxOf = ({ user }: Turn) => `${user.uid} ${inboxScope(user)}`;

function notifications(turn: Turn, sinceMs = 0): Notification[] {
  const wording = wordingFor(turn.core);
  return turn.own.news.flatMap((news) => {
    const words = news.atMs >= sinceMs && wording(news);
    return words ? { id: news.id, read: news.readIn.includes(inboxOf(turn)), ...words } : [];
  });
}

function refuseOtherChild({ user }: Turn, { selectedStudentUid }: Unread): void {
  if (selectedStudentUid && selectedStudentUid !== user.selectedStudentUid) {
    throw forbidden('Không còn quyền xem thông báo của học viên này.');
  }
}

export const inboxPage: Endpoint = (turn, query): InboxPage => {
  refuseOtherChild(turn, query);
  const all = notifications(turn);
  const unread = all.filter(({ read }) => !read);
  const named = all.filter(({ id }) => id === query.eventId);
  const chosen = query.eventId ? named : query.unread === 'true' ? unread : all;
  const offset = wholeNumber(query.offset ?? 0, 0, Number.MAX_SAFE_INTEGER, 'Trang không hợp lệ.');
  const end = offset + wholeNumber(query.limit ?? 20, 1, 100, 'Trang không hợp lệ.');
  return {
    uid: turn.user.uid,
    scope: inboxScope(turn.user),
    unread: unread.length,
    total: all.length,
    rows: chosen.slice(offset, end),
    nextOffset: end < chosen.length ? end : null,
  };
};

export const markRead: Endpoint = (turn, input) => {
  refuseOtherChild(turn, input);
  const ids = idList(input.ids, 100, 'Danh sách thông báo không hợp lệ.');
  const marked = notifications(turn).flatMap(({ id, read }) => (!read && ids.includes(id) ? id : []));
  if (marked.length > 0) {
    turn.own.news = turn.own.news.map((news) =>
      marked.includes(news.id) ? { ...news, readIn: [...news.readIn, inboxOf(turn)] } : news,
    );
  }
  return { marked: marked.length };
};

/** A device hears of one inbox: the one that it registered for last. */
export const registerDevice: Endpoint = (turn, input) => {
  const { own, user } = turn;
  const token = filledText(input.token, 4096, 'Thiết bị không hợp lệ.');
  if (input.enabled !== true) {
    own.devices = own.devices.filter((row) => row.token !== token || row.uid !== user.uid);
    return { enabled: false };
  }
  refuseOtherChild(turn, input);
  const device = { token, uid: user.uid, selectedStudentUid: text(user.selectedStudentUid) };
  const held = own.devices.find((row) => row.token === token);
  if (held?.uid === device.uid && held.selectedStudentUid === device.selectedStudentUid)
    return { enabled: true };
  const all = [{ ...device, sinceMs: Date.now() }, ...own.devices.filter((row) => row.token !== token)];
  const surplus = all.filter((row) => row.uid === user.uid).slice(devicesPerAccount);
  own.devices = all.filter((row) => !surplus.includes(row));
  return { enabled: true };
};

/**
 * There is no push service here, so the stand-in for the Android host comes and asks with its device's token. Like a
 * real push, the answer only names what is new; its words are for the signed-in page to fetch.
 */
export async function pushMessages(centre: Centre, { token }: Unread) {
  const device = centre.own.devices.find((row) => row.token === token);
  if (!device) return { messages: [] };
  const { result } = await centre.turn(device, (turn) =>
    notifications(turn, device.sinceMs)
      .filter(({ read }) => !read)
      .map(({ id }) => ({ eventId: id, uid: device.uid, scope: inboxScope(turn.user) })),
  );
  return { messages: result };
}
