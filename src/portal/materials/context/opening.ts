/** A material on its way into one of the page's three places: pending, then open or failed. */
import { webLink } from '../../../common/file-types';
import { generation, nextGeneration } from '../../../common/generation';
import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { LearnerRow } from '../../../rules/materials/learner-rows';
import { type ContextTicket, contextNow, type Host, isLost, lossesOf, sameContext, viewOf } from './host';
import type { Applied } from './lists';
import { slotOf } from './slots';

/**
 * A snapshot taken when the opening starts. One part (gen, revokeGen, child, viewClass, page,
 * sessionNo and the inherited context) is compared with the host later; the rest describes the
 * material, so that applyOpen can fill the place without the row.
 */
interface OpenTicket extends ContextTicket {
  readonly dest: string;
  readonly gen: number;
  readonly matId: string;
  readonly classId: string;
  readonly title: string;
  readonly mime: string;
  readonly fileName: string;
  readonly sourceType: string;
  readonly child: string;
  readonly viewClass: string;
  readonly page: string;
  readonly sessionNo: string;
  readonly revokeGen: number;
}

/** What the provider's open operations answer. */
export interface OpenResult {
  readonly mode?: string;
  readonly href?: string;
  readonly title?: string;
  /**
   * Used only when the ticket has no mime of its own.
   */
  readonly type?: string;
  /** An object URL made for this one opening, to be revoked; a link to another site is not. */
  readonly ephemeral?: boolean;
}

type Revoke = ((href: string) => void) | null;
type MaybeTicket = OpenTicket | null | undefined;

/**
 * Call this before the request starts, since it outdates the earlier ticket for the same place. A
 * missing row gives empty texts rather than an error. Without a fileName the last part of
 * storagePath serves, so "a/b/c.pdf" gives "c.pdf".
 */
export function beginOpen(host: Host, dest: string, row: LearnerRow | null | undefined): OpenTicket {
  // Counted per place: a second opening in the lesson place overtakes the first one there but
  // leaves an opening in the class place alive.
  const gen = nextGeneration(host._matOpenGenBy?.[dest]);
  host._matOpenGenBy = { ...host._matOpenGenBy, [dest]: gen };
  const context = contextNow(host);
  const view = viewOf(host);
  const classId = text(row?.classId);
  return {
    ...context,
    dest,
    gen,
    matId: text(row?.id),
    classId,
    title: text(row?.title),
    mime: text(row?.contentType),
    fileName: text(row?.fileName) || (text(row?.storagePath).split('/').at(-1) ?? ''),
    sourceType: text(row?.sourceType),
    child: view.child,
    viewClass: context.role === 'gv' ? view.teacherClass : view.learnerClass,
    page: view.page,
    sessionNo: view.lesson,
    revokeGen: lossesOf(host, classId),
  };
}

/**
 * Both loss checks are needed. If a class is lost and then allowed again, isLost is false once
 * more, but its count has gone from 0 to 1 and the old ticket stays dead. If the class was already
 * lost when the ticket was taken, the counts agree and only isLost stops it.
 */
export function openLive(host: Host, ticket: MaybeTicket): ticket is OpenTicket {
  if (!ticket) return false;
  return (
    ticket.gen === generation(host._matOpenGenBy?.[ticket.dest]) &&
    ticket.revokeGen === lossesOf(host, ticket.classId) &&
    !isLost(host, ticket.classId) &&
    sameContext(host, ticket) &&
    isInView(host, ticket)
  );
}

/**
 * Each place depends on a different part of the view: the lesson place on the lesson, the admin
 * place on the page, the class place on the class that the role looks at. Comparing everything
 * would drop files whose place is still on screen.
 */
function isInView(host: Host, ticket: OpenTicket): boolean {
  const view = viewOf(host);
  const { dest, role, viewClass } = ticket;
  // Comes before the tests by place, because a change of child outdates a parent's opening
  // wherever it was headed.
  if (role === 'ph' && view.child !== ticket.child) return false;
  if (dest === 'lesson') return view.lesson === ticket.sessionNo;
  if (dest === 'admin') return view.page === ticket.page;
  if (dest === 'class' && role === 'gv') return view.teacherClass === viewClass;
  // Reached with dest class only for roles other than gv; of these just hv is held to its class,
  // and any other role or place passes.
  return dest !== 'class' || role !== 'hv' || view.learnerClass === viewClass;
}

/**
 * Returned for the caller to merge, not applied here. It clears the last failure but leaves the
 * link already open in that place untouched; without a ticket the busy mark becomes empty.
 */
export function pendingOpenPatch(dest: string, ticket: MaybeTicket): Record<string, string> {
  const slot = slotOf(dest);
  return { [slot.busyId]: text(ticket?.matId), [slot.failId]: '', [slot.failText]: '' };
}

export function applyOpen(
  host: Host,
  ticket: MaybeTicket,
  result: OpenResult | null | undefined,
  revoke?: Revoke,
): Applied & { readonly revoked?: boolean } {
  const given = text(result?.href);
  // Only an explicit true marks a URL as made for this opening; a missing flag does not.
  const isObjectUrl = result?.ephemeral === true && given !== '';
  if (!openLive(host, ticket)) {
    // A late result is never stored in the state, so this is the last point where its object URL
    // can be released; otherwise it would hold the bytes until the page unloads.
    if (isObjectUrl) revoke?.(given);
    return { applied: false, revoked: isObjectUrl };
  }
  const slot = slotOf(ticket.dest);
  const state = fields(host.state);
  // Object URLs bypass webLink, which is meant for web addresses. If webLink leaves nothing of the
  // address, openedNotice reports a failure instead of a link.
  const href = isObjectUrl || given.startsWith('blob:') ? given : webLink(given);
  const earlier = text(state[slot.href]);
  // The place holds one file, so the URL being replaced is released. The comparison matters when
  // the same URL is applied again: revoking it would break the link about to be shown.
  if (earlier.startsWith('blob:') && earlier !== href) revoke?.(earlier);
  host.setState({
    matListErr: text(state.matListErr),
    [slot.href]: href,
    [slot.title]: text(result?.title) || ticket.title,
    [slot.classId]: ticket.classId,
    [slot.materialId]: ticket.matId,
    [slot.notice]: openedNotice(ticket.dest, href, result?.ephemeral === false),
    [slot.busyId]: '',
    [slot.failId]: '',
    [slot.failText]: '',
    [slot.mime]: ticket.sourceType === 'url' ? 'url' : ticket.mime || text(result?.type),
    [slot.fileName]: ticket.fileName,
  });
  return { applied: true };
}

function openedNotice(dest: string, href: string, isLink: boolean): string {
  if (!href) return 'Không mở được học liệu.';
  // True only for an explicit ephemeral false, so a result without the flag gets the wording for a
  // downloaded file.
  if (isLink)
    return dest === 'admin'
      ? 'Đã lấy đường dẫn ngoài. Bấm Mở bên dưới form.'
      : 'Đã lấy đường dẫn. Liên kết nằm ngay trên dòng vừa bấm.';
  const where = dest === 'admin' ? 'Bấm Mở bên dưới form' : 'Liên kết nằm ngay trên dòng vừa bấm';
  return `Đã tải tệp theo quyền hiện tại. ${where} — hết hiệu lực khi đăng xuất. Tệp đã lưu trên máy không bị xóa.`;
}

export function applyOpenError(host: Host, ticket: MaybeTicket, error: unknown): Applied {
  const { code, message } = fields(error);
  // The place then belongs to a newer user or class.
  if (!openLive(host, ticket) || code === 'stale') return { applied: false };
  const slot = slotOf(ticket.dest);
  const said = text(message) || 'Không mở được học liệu.';
  // The failure is kept with the material's id, which lets rowOpenChrome show the text on that row
  // alone, while the notice serves the whole place.
  host.setState({
    [slot.href]: '',
    [slot.classId]: '',
    [slot.materialId]: '',
    [slot.notice]: said,
    [slot.busyId]: '',
    [slot.failId]: ticket.matId,
    [slot.failText]: said,
  });
  return { applied: true };
}

interface RowOpenChrome {
  readonly label: string;
  readonly status: string;
  readonly href: string;
  readonly ready: boolean;
  readonly busy: boolean;
}

/** How the open button of one row looks. */
export function rowOpenChrome(
  rowId: unknown,
  view?: {
    readonly busyId?: unknown;
    readonly openId?: unknown;
    readonly href?: unknown;
    readonly failId?: unknown;
    readonly error?: unknown;
  } | null,
): RowOpenChrome {
  const id = text(rowId);
  // An empty id matches nothing; otherwise a row without an id would look busy or open whenever
  // the page's fields are empty.
  const isThis = (other: unknown) => id !== '' && text(other) === id;
  const idle = { label: 'Mở', status: '', href: '', ready: false, busy: false };
  // Busy outranks open, and open outranks failed. Reopening "m1" while its earlier file is still
  // there therefore shows the waiting label and no link.
  if (isThis(view?.busyId))
    return { ...idle, label: 'Đang mở…', status: 'Đang lấy tệp theo quyền hiện tại.', busy: true };
  // A matching openId without an href does not count as open; the row then falls through to the
  // failure check.
  if (isThis(view?.openId) && view?.href)
    return { ...idle, status: 'Tệp đã sẵn trên dòng này.', href: text(view.href), ready: true };
  return isThis(view?.failId) ? { ...idle, status: text(view?.error) } : idle;
}
