/** The whole programme: its sessions, or the sources that the catalogue names for them. */

import { dotted } from '../../../common/words';
import type { CoverageRow } from '../../../rules/coverage/programs';
import type { QueueItem, SourceLink } from '../../../rules/coverage/queue';
import type { Reason } from '../../../rules/coverage/reasons';
import { type Bound, onValue } from '../../kit/form';
import { tabs } from '../../kit/tabs';
import type { Portal } from '../../portal';
import { course, kindOf, listed, recordsOf, showsView } from './records';

/**
 * Builds the programme view: a summary line and either session rows or a filterable queue of
 * sources. bindings works out only the rows of the open tab, and takes them from globalThis.OER4,
 * so the lists are empty while that is absent. The filters and the number of rows on show live in
 * the page's state, where a change of filter also puts the number back to its first step.
 */
interface State {
  readonly r4Tab: 'sess' | 'queue';
  readonly r4QReason: string;
  readonly r4QTerm: string;
  readonly r4QShown: number;
}

const STEP = 20;

/**
 * The starting values double as the reset that r4FreshCourse returns.
 */
export const state: State = { r4Tab: 'sess', r4QReason: '', r4QTerm: '', r4QShown: STEP };

export const shows = showsView('prog');

/**
 * r4Open spreads this into its patch, so opening a programme starts on the session tab with no
 * filter and 20 rows. The caller's own patch is spread later and can override it.
 */
export const methods = { r4FreshCourse: (): State => state };

const courseTabs = [
  { key: 'sess', label: 'Theo buổi' },
  { key: 'queue', label: 'Nguồn từ kho · hàng chờ' },
] as const;

/**
 * The filter offers the reasons in this order.
 */
const reasons: readonly Reason[] = [
  'ok',
  'kind',
  'oversize',
  'brand',
  'webapp',
  'folder',
  'external',
  'missing',
  'noManifest',
  'shared',
  'dup',
];

function summaryOf(page: Portal): string {
  const sums = globalThis.OER4?.programSummary(page.state.r4Pid, recordsOf(page));
  // Null rows mean that there is nothing to count yet, so the line says loading while the read
  // runs and is blank otherwise.
  if (!sums || sums.rows === null) return course(page).busy ? 'Đang tải…' : '';
  // Null is not zero here: the web records are still unknown, and a count of 0 would be a false
  // statement.
  const web =
    sums.webSessions === null
      ? 'kho web: đang tải'
      : `${sums.webSessions} buổi có bản ghi web · ${sums.publishedSessions} buổi đã phát hành`;
  return `${sums.rows} buổi mục lục · ${sums.withIndex} có mục học liệu · ${sums.withFileSource} có nguồn là tệp · ${sums.withFileOnDisk} có tệp trên kho · ${web}`;
}

function sessionRow(page: Portal, row: CoverageRow, hasRecords: boolean) {
  const { num } = row;
  const figures = [
    `${row.sources} nguồn · ${row.onDisk}/${row.files} tệp có trên kho`,
    hasRecords && `${row.web} bản ghi web`,
    row.published && `${row.published} đã phát hành`,
    row.pending && `${row.pending} chưa có tệp`,
  ];
  // A row with a null number is labelled as supplementary and can't be opened, since the session
  // view is reached by number.
  return {
    label: `${num === null ? 'Bổ trợ' : 'Buổi'} ${row.no}`,
    unit: row.unit || '—',
    figures: dotted(...figures),
    open: num === null ? null : () => page.r4Go('sess', { r4No: num }),
  };
}

function linkLine({ classId, sessions, hasFile, status }: SourceLink): string {
  const where = sessions.length > 0 ? `buổi ${listed(sessions)}` : '(chưa gắn buổi)';
  const standing = status === 'published' ? 'đã phát hành' : 'nháp';
  // The status is named only when there is a file; a link without one reads as having no file,
  // whatever its status.
  return `${classId ? `lớp ${classId}` : 'cấp khóa'} ${where} — ${hasFile ? standing : 'chưa có tệp'}`;
}

function sourceRow(page: Portal, item: QueueItem) {
  const { progLinkId, links } = item;
  return {
    reason: item.reasonLabel,
    tone: item.reason === 'ok' ? 'ok' : 'warn',
    name: item.name,
    about: `${kindOf(item.kind)} · mục lục: buổi ${listed(item.sessions)}`,
    links: links.length > 0 ? `Đang gắn: ${links.map(linkLine).join(' · ')}` : 'Chưa có bản ghi web nào.',
    advice: [item.sharedNote, item.dupNote, item.nextStep].filter(Boolean).join(' '),
    mapLabel: progLinkId ? 'Gắn thêm buổi…' : 'Gắn vào buổi…',
    map: item.canMap ? () => page.r4StartMap(item, 'prog') : null,
    openRecord: progLinkId ? () => page.r4OpenMat(progLinkId) : null,
  };
}

/**
 * The count covers the whole filtered queue, while rows holds only the first part of it. With 45
 * matches, 20 show at first, then 40, then all 45, and hasMore turns false.
 */
function queueView(page: Portal) {
  const rules = globalThis.OER4;
  const { r4Pid, r4QReason, r4QTerm, r4QShown } = page.state;
  const items = rules?.queueFor(r4Pid, recordsOf(page), { reason: r4QReason, term: r4QTerm }) ?? [];
  const filter = (name: 'r4QReason' | 'r4QTerm'): Bound => ({
    value: page.state[name],
    change: onValue((value) => page.setState({ [name]: value, r4QShown: STEP })),
  });
  return {
    reason: filter('r4QReason'),
    reasons: reasons.map((id) => ({ id, label: rules?.REASON_SHORT[id] })),
    term: filter('r4QTerm'),
    count: items.length,
    rows: items.slice(0, r4QShown).map((item) => sourceRow(page, item)),
    hasMore: items.length > r4QShown,
    more: () => page.setState({ r4QShown: r4QShown + STEP }),
  };
}

export function bindings(page: Portal) {
  const rules = globalThis.OER4;
  const { r4Pid, r4Tab } = page.state;
  const records = recordsOf(page);
  const program = rules?.programOf(r4Pid);
  const sessions = r4Tab === 'sess' ? (rules?.sessionRows(r4Pid, records) ?? []) : [];
  return {
    coverageCourse: {
      summary: summaryOf(page),
      isUndeclared: Boolean(program && !program.declared),
      tabs: tabs(courseTabs, r4Tab, (tab) => page.setState({ r4Tab: tab })),
      sessions: sessions.map((row) => sessionRow(page, row, records !== null)),
      // Without the records, every source would claim to have none.
      queue: r4Tab === 'queue' && records ? queueView(page) : null,
    },
  };
}
