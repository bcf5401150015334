/** A person's family links, as their record shows them. */
import { linkedIds, linkSides } from '../../../common/centre/link-sides';
import type { Change } from '../../../common/edits';
import { filled } from '../../../common/record';
import { collation } from '../../../common/text';
import type { DataOperations, FamilyKey, Row } from '../../../provider/contract';
import type { FamilyLink } from '../../../records';
import type { DirectoryRow } from '../../../rules/people/directory/directory';
import type { Portal } from '../../portal';

/** A link as its dialogs ask about it. */
export interface Pair {
  readonly link: Row<FamilyLink>;
  readonly kind: 'auth' | 'contact';
  /**
   * Both keys carry a two-character mark, `p:` before the id of a people record or `u:` before an
   * account's uid, and `nameOfKey` relies on that length.
   */
  readonly parentKey: FamilyKey;
  readonly studentKey: FamilyKey;
  readonly parentName: string;
  readonly studentName: string;
}

/**
 * Keyed by the kind of the person in the panel, while `sought` is the kind at the other end: a
 * learner's panel (`hv`) looks for `ph`. `familyView` picks the add button's id and action by
 * `sought`.
 */
const WORDS = {
  hv: {
    title: 'Phụ huynh đã liên kết',
    addLabel: 'Liên kết phụ huynh',
    none: 'Chưa có liên kết phụ huynh.',
    sought: 'ph',
  },
  ph: { title: 'Con đã liên kết', addLabel: 'Thêm con', none: 'Chưa liên kết con nào.', sought: 'hv' },
} as const;

/** Without these scripts a dialog could not say what a link means, so it offers nobody and writes nothing. */
export const hasLinkRules = (): boolean =>
  Boolean(globalThis.OEPeople && globalThis.OEPicker && globalThis.OEFamilyOps);

const inVietnamese = collation('vi');

/**
 * Keeps the keys with this mark and cuts it off, so `p:a` and `u:b` give `a` for the mark `p:`.
 * Order and duplicates stay as they came.
 */
const idsOf = (keys: readonly FamilyKey[], mark: string) =>
  keys.filter((key) => key.startsWith(mark)).map((key) => key.slice(mark.length));

export const recordIdsOf = (keys: readonly FamilyKey[]): string[] => idsOf(keys, 'p:');
export const uidsOf = (keys: readonly FamilyKey[]): string[] => idsOf(keys, 'u:');
export const sidesOf = (links: readonly Row<FamilyLink>[]): FamilyKey[] =>
  links.flatMap((link) => Object.values(linkSides(link)));

/**
 * Returns a phrase to show in every case, never an empty name. A key that is only its mark, such
 * as `u:`, leaves no id and is answered before either list is searched.
 */
export function nameOfKey(page: Portal, key: FamilyKey): string {
  const id = key.slice(2);
  if (!id) return 'Không rõ hồ sơ';
  if (key.startsWith('p:')) {
    const record = page.state.fbPeople?.find((row) => row.id === id);
    return record ? record.name || 'Chưa có tên' : 'Hồ sơ không còn trong danh sách';
  }
  const account = page.nguoiDung(id);
  if (!account || account.khongDocDuoc) return 'Tài khoản không còn trong danh sách';
  return account.name || account.email || 'Chưa có tên';
}

/** For a button beside a link: how it stands by now. What the button asks for is no news. */
export async function linkNews(
  data: DataOperations,
  shown: Row<FamilyLink>,
  asked: FamilyLink['status'],
  isWritten = false,
): Promise<(Change & { readonly link: Row<FamilyLink> })[]> {
  // The link is read again through the ids at its ends, and the answer may hold further links of
  // the same people, so it is picked out by its own id.
  const link = (await data.linksFor(linkedIds(shown))).find(({ id }) => id === shown.id);
  // With a link shown as pending and `active` asked for, a stored `ended` is news, but a stored
  // `active` is not. A stored `pending` is news only when `isWritten` is set, because an unchanged
  // status then means the write did not show. A link that is gone gives no news.
  return !link || link.status === asked || (link.status === shown.status && !isWritten)
    ? []
    : [{ label: 'Liên kết', stored: meaning(link), link }];
}

/**
 * Every kind other than `contact` counts as `auth`, so a link without a kind does too.
 */
export function pairOf(page: Portal, link: Row<FamilyLink>): Pair {
  const { parent, student } = linkSides(link);
  return {
    link,
    kind: link.kind === 'contact' ? 'contact' : 'auth',
    parentKey: parent,
    studentKey: student,
    parentName: nameOfKey(page, parent),
    studentName: nameOfKey(page, student),
  };
}

/** The held links of a learner or a parent, each with the key of the person at its other end. */
export function linksOf(page: Portal, key: FamilyKey, kind: 'hv' | 'ph') {
  if (!key) return [];
  return filled(page.state.fbLinks).flatMap((link) => {
    const { parent, student } = linkSides(link);
    // The same link is read from either end: for a learner the student side must match the key and
    // the parent is the relative, for a parent the reverse. A link with nobody at the other end is
    // dropped.
    const [own, other] = kind === 'hv' ? [student, parent] : [parent, student];
    return own === key && other ? [{ link, other }] : [];
  });
}

/**
 * Pending is tested before the kind, so a contact link that awaits approval is also described as
 * pending. An ended link keeps the line of its kind behind a prefix.
 */
function meaning({ status, kind }: Row<FamilyLink>): string {
  if (status === 'pending') return 'Chờ quản trị xác minh và duyệt — chưa có quyền xem';
  const line =
    kind === 'contact'
      ? 'Chưa có tài khoản · chỉ là liên hệ, chưa xem được dữ liệu'
      : 'Có tài khoản · xem được dữ liệu học tập của con';
  return status === 'ended' ? `Đã thu hồi · ${line}` : line;
}

function relativeView(page: Portal, link: Row<FamilyLink>, other: FamilyKey, isChild: boolean) {
  const decide = (label: string, kind: 'familyApprove' | 'revoke' | 'restore') => ({
    label,
    // The pair is built at the press, so the dialog gets the names known by then, though the link
    // is the one this row was drawn from.
    take: () => page.openFamilyDecision(kind, pairOf(page, link)),
  });
  // An ended link offers only restoring and any other offers revoking. For a pending one, approval
  // is put in front, giving approve, then revoke.
  const steps = link.status === 'ended' ? [decide('Khôi phục', 'restore')] : [decide('Thu hồi', 'revoke')];
  if (link.status === 'pending') steps.unshift(decide('Xác minh và duyệt', 'familyApprove'));
  if (isChild) steps.push({ label: 'Mở hồ sơ →', take: () => page.openPerson(other, 'hv') });
  return { name: nameOfKey(page, other), line: meaning(link), status: link.status, steps };
}

export function familyView(page: Portal, { rowId, kind }: DirectoryRow) {
  const { famHistOpen } = page.state;
  const { title, addLabel, none, sought } = WORDS[kind];
  const relatives = linksOf(page, rowId, kind)
    .map(({ link, other }) => relativeView(page, link, other, kind === 'ph'))
    .sort((a, b) => inVietnamese(a.name, b.name));
  const current = relatives.filter(({ status }) => status === 'active' || status === 'pending');
  const history = relatives.filter(({ status }) => status === 'ended');
  return {
    title,
    addLabel,
    addId: `oe-open-link-${sought}`,
    add: () => (sought === 'ph' ? page.openLinkParent() : page.openLinkChild()),
    none: current.length === 0 && page.knowsLinksOf(rowId) ? none : '',
    current,
    history,
    isHistoryOpen: famHistOpen,
    historyLabel: `${famHistOpen ? 'Ẩn lịch sử liên kết' : 'Xem lịch sử liên kết đã thu hồi'} (${history.length})`,
    // Flips the value read when this view was built, so the view has to be built again before
    // another press can turn it back.
    toggleHistory: () => page.setState({ famHistOpen: !famHistOpen }),
  };
}
