/** The certificates of one learner or one class. The whole stock is never read. */
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { CertificateRow } from '../../../provider/contract';
import type { User } from '../../../records';
import { onValue } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { notice } from '../../kit/notice';
import { pagedList } from '../../kit/paged-list';
import type { Pages, Portal } from '../../portal';
import { dayAt } from '../words';

interface Search {
  /** The chosen learner, for whom a new certificate is made. */
  readonly pickUid: User['uid'];
  readonly pickName: string;
  readonly classQ: string;
  readonly err: string;
  readonly notice: string;
}

export const state: { readonly cert: Search } = {
  cert: { pickUid: '', pickName: '', classQ: '', err: '', notice: '' },
};

export const pages: Pages = ['adminCerts'];

const learners = pagedList({
  filters: { q: '' },
  delayMs: 280,
  ask: async (data, { q }) => ({
    rows: q ? (await data.searchUsersPage({ q, role: 'hv', limit: 10 })).rows : [],
  }),
  failure: () => 'Chưa tìm được học viên trên máy chủ.',
});

const certificates = pagedList({
  filters: { studentUid: '', classId: '', state: '' },
  onDemand: true,
  ask: (data, { studentUid, classId, state }, cursor) =>
    data.listCertificatesPage({
      limit: 20,
      ...(studentUid ? { studentUid } : { classId }),
      ...(state && { state }),
      ...(cursor !== null && { cursor }),
    }),
  failure: (error) => reasonOf(error, 'Không tải được chứng nhận.'),
});

export const methods = {
  certPatch(this: Portal, patch: Partial<Search>): void {
    this.setState(({ cert }) => ({ cert: { ...cert, ...patch } }));
  },

  certSearch(this: Portal, q: string): void {
    if (this.state.cert.err) this.certPatch({ err: '' });
    learners(this).type({ q });
  },

  async certLoad(this: Portal, more = false): Promise<void> {
    const list = certificates(this);
    if (list.filters.studentUid || list.filters.classId) await (more ? list.more() : list.reload());
  },

  /** After a write, what shows is read again. A page that shows nothing yet turns to the certificate's learner. */
  async certSaved(this: Portal, studentUid: User['uid']): Promise<void> {
    const list = certificates(this);
    if (!list.filters.studentUid && !list.filters.classId) list.filter({ studentUid });
    await list.refresh();
  },

  certLearnerName(this: Portal, uid: User['uid'] | undefined): string {
    const { pickUid, pickName } = this.state.cert;
    return (uid === pickUid && pickName) || this.personName(uid) || 'Học viên';
  },
};

/** Rows of another scope must not stand under the new one's heading while it loads. */
function show(page: Portal, filters: { studentUid: string; classId: string } | { state: string }): void {
  page.certPatch({ err: '', notice: '' });
  certificates(page).forget();
  certificates(page).filter(filters);
  page.certLoad();
}

function chooseLearner(page: Portal, pickUid: User['uid'], pickName: string): void {
  page.certPatch({ pickUid, pickName });
  learners(page).forget();
  learners(page).clearFilters();
  show(page, { studentUid: pickUid, classId: '' });
  // The button that was pressed goes with the hits.
  document.getElementById('oe-cert-new')?.focus();
}

function chooseClass(page: Portal): void {
  const classId = page.state.cert.classQ.trim();
  if (!classId) {
    page.certPatch({ err: 'Nhập mã lớp.' });
    return;
  }
  page.certPatch({ pickUid: '', pickName: '' });
  show(page, { studentUid: '', classId });
}

const tones = { draft: 'warn', published: 'ok', revoked: 'danger', legacy: 'info', unknown: 'plain' };

function certificateRow(page: Portal, row: CertificateRow) {
  const rules = globalThis.OECertOps;
  const status = rules?.statusOf(row) ?? 'unknown';
  const offers = [
    [Boolean(row.filePath) && status !== 'revoked', 'Xem tệp', () => page.certOpen(row)],
    [rules?.canEdit(row), 'Sửa / thay tệp', () => page.certOpenForm(row)],
    [status === 'draft', 'Công bố…', () => page.certAct('pub', row)],
    [rules?.learnerVisible(row), 'Thu hồi…', () => page.certAct('rev', row)],
    [true, 'Lịch sử', () => page.certAct('hist', row)],
  ] as const;
  return {
    id: row.id,
    title: row.title || '(chưa có tên)',
    isSample: row.demo === true,
    state: text(rules?.stateLabel(row)),
    tone: tones[status],
    line: dotted(
      page.certLearnerName(row.studentUid),
      `Lớp ${row.classId || '—'}`,
      `Ngày cấp ${dayAt(row.issuedAtMs) || '—'}`,
      row.kind,
      row.filePath ? `tệp v${row.fileVersion || 1}` : 'CHƯA có tệp',
    ),
    actions: offers.flatMap(([isOffered, label, run]) => (isOffered ? [{ label, run }] : [])),
  };
}

function scopeLine(page: Portal): string {
  const { studentUid, classId } = certificates(page).filters;
  if (classId) return `Chứng nhận của lớp ${classId}`;
  if (studentUid) return `Chứng nhận của ${page.state.cert.pickName || 'học viên'}`;
  return 'Tìm học viên hoặc nhập mã lớp để xem chứng nhận (không tải cả kho).';
}

export function bindings(page: Portal) {
  const { cert } = page.state;
  const list = certificates(page);
  const search = learners(page);
  const hits = search.error ? [] : (globalThis.OEPicker?.fromUsers(search.rows, 'hv') ?? []);
  return {
    certificates: {
      back: page.goPage('adminHome'),
      search: { value: search.filters.q, change: onValue((q) => page.certSearch(q)) },
      hits: hits.map(({ id, label, name }) => ({
        label,
        choose: () => chooseLearner(page, id, name || label),
      })),
      hasHits: hits.length > 0,
      hasNoHit: search.empty && search.filtered,
      classCode: {
        value: cert.classQ,
        change: onValue((code) => page.certPatch({ classQ: code.toUpperCase(), err: '' })),
      },
      byClass: (event: Event) => {
        event.preventDefault();
        chooseClass(page);
      },
      state: { value: list.filters.state, change: onValue((state) => show(page, { state })) },
      add: () => page.certOpenForm(),
      scope: scopeLine(page),
      error: cert.err || search.error,
      notice: cert.notice ? notice(cert.notice) : null,
      list,
      rows: list.rows.map((row) => certificateRow(page, row)),
    },
  };
}
