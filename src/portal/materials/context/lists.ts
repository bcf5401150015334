/** The material lists: of one class, of a parent's child over all its classes, and of the whole store. */
import { generation, nextGeneration } from '../../../common/generation';
import { fields, filled, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import { type ContextTicket, contextNow, type Host, isLost, lossesOf, sameContext, viewOf } from './host';

export interface ListScope {
  /** `class` when it is missing. */
  readonly kind?: 'class' | 'ph' | 'admin';
  readonly classId?: string;
  readonly child?: string;
}

interface ListTicket extends ContextTicket {
  readonly gen: number;
  readonly kind: 'class' | 'ph' | 'admin';
  readonly classId: string;
  readonly child: string;
  /** Whose list it is, as the page notes it beside the rows. */
  readonly key: string;
  readonly listRevoke: number;
  readonly classRevoke: number;
}

export interface Applied {
  readonly applied: boolean;
}

/** Only the list that was asked for last can be shown, whatever its kind. */
export function beginList(host: Host, scope?: ListScope | null): ListTicket {
  host._matListGen = nextGeneration(host._matListGen);
  const kind = scope?.kind ?? 'class';
  const classId = text(scope?.classId);
  const childInView = viewOf(host).child;
  const child = kind === 'ph' ? text(scope?.child) || childInView : childInView;
  return {
    ...contextNow(host),
    gen: host._matListGen,
    kind,
    classId,
    child,
    key: kind === 'ph' ? `ph:${child}` : classId,
    listRevoke: generation(host._matListRevoke),
    classRevoke: lossesOf(host, classId),
  };
}

export function listLive(host: Host, ticket: ListTicket | null | undefined): ticket is ListTicket {
  if (!ticket) return false;
  return (
    ticket.gen === generation(host._matListGen) &&
    ticket.listRevoke === generation(host._matListRevoke) &&
    ticket.classRevoke === lossesOf(host, ticket.classId) &&
    sameContext(host, ticket) &&
    isInView(host, ticket)
  );
}

function isInView(host: Host, { kind, role, classId, child }: ListTicket): boolean {
  const view = viewOf(host);
  if (kind === 'admin') return view.page === 'adminMaterials';
  if (kind === 'ph' || role === 'ph') return view.child === child;
  if (!classId) return true;
  if (role === 'gv') return view.teacherClass === classId;
  // Outside the learner pages no class is in view that the list could contradict.
  return !view.page.startsWith('lms') || !view.learnerClass || view.learnerClass === classId;
}

export function applyList(
  host: Host,
  ticket: ListTicket | null | undefined,
  rows: Rows<object>,
  notice?: string | null,
  options?: { readonly partial?: boolean } | null,
): Applied {
  if (!listLive(host, ticket)) return { applied: false };
  const said = text(notice);
  const { matNotice, matListErr } = fields(host.state);
  const patch = {
    fbMaterials: filled(rows).filter((row) => !isLost(host, fields(row).classId)),
    fbMaterialsClass: ticket.key,
    matListErr: options?.partial === true ? said || 'Một phần học liệu chưa tải được. Bấm Tải lại.' : '',
  };
  if (ticket.kind !== 'admin') host.setState({ ...patch, classMatNotice: said });
  else if (said) host.setState({ ...patch, matNotice: said });
  // The line also tells how a save or a publication went; only the last list's own failure is outdated.
  else host.setState(matNotice && matNotice === matListErr ? { ...patch, matNotice: '' } : patch);
  return { applied: true };
}

export function applyListError(host: Host, ticket: ListTicket | null | undefined, error: unknown): Applied {
  if (!listLive(host, ticket)) return { applied: false };
  const said = listErrorText(error);
  host.setState({
    fbMaterials: [],
    fbMaterialsClass: ticket.key,
    matListErr: said,
    [ticket.kind === 'admin' ? 'matNotice' : 'classMatNotice']: said,
  });
  return { applied: true };
}

/** A code tells more than a message, which may mention rights for any reason. */
function reasonOf(error: unknown): string {
  const { code, message } = fields(error);
  return text(code || message).toLowerCase();
}

export function listErrorText(error: unknown): string {
  const reason = reasonOf(error);
  if (/permission-denied|insufficient permissions|storage\/unauthorized/.test(reason))
    return 'Tài khoản không có quyền với học liệu này.';
  if (reason.includes('invalid-argument')) return 'Trang học liệu không còn hợp lệ. Bấm Tải lại.';
  if (reason.includes('unauthenticated')) return 'Phiên đã hết. Đăng nhập lại rồi tải học liệu.';
  const { code, message } = fields(error);
  if (code === 'cursor-loop') return text(message) || 'Chưa tải hết học liệu. Bấm Tải lại.';
  return 'Không tải được học liệu. Bấm Tải lại.';
}

export function notePhClassError(error: unknown): 'denied' | 'failed' {
  return /permission-denied|insufficient permissions/.test(reasonOf(error)) ? 'denied' : 'failed';
}

/** What came of the materials of one of the child's classes. */
interface ClassPack<Row> {
  readonly rows?: Rows<Row>;
  readonly errorKind?: 'denied' | 'failed';
}

type FoldedMaterials<Row> =
  | { readonly ok: true; readonly rows: Row[]; readonly notice: string; readonly partial: boolean }
  | { readonly ok: false; readonly error: { readonly code: string; readonly message: string } };

/** One list of all the child's classes; a class that was merely lost does not make it a failure. */
export function foldPhMaterials<Row extends { readonly id?: unknown }>(
  packs: Rows<ClassPack<Row>>,
): FoldedMaterials<Row> {
  const given = filled(packs);
  const failed = given.some((pack) => pack.errorKind === 'failed');
  const denied = given.some((pack) => pack.errorKind === 'denied');
  const byId = new Map<unknown, Row>();
  for (const row of given.flatMap((pack) => filled(pack.rows)))
    if (row.id && !byId.has(row.id)) byId.set(row.id, row);
  const rows = [...byId.values()];
  if (failed && rows.length === 0) return { ok: false, error: { code: 'unavailable', message: 'network' } };
  let notice = '';
  if (failed) notice = 'Một phần học liệu chưa tải được. Danh sách chỉ gồm phần đã đọc. Bấm Tải lại.';
  else if (denied) notice = 'Một lớp không còn cho phép xem học liệu. Danh sách chỉ gồm phần còn đọc được.';
  return { ok: true, rows, notice, partial: failed };
}
