/** The change log: who did what, and when. Nothing is read until it is asked for. */

import { otherActions } from '../../common/centre/audit-actions';
import { isStaffRole } from '../../common/centre/staff-role';
import { hhmm } from '../../common/clock';
import { fields as fieldsOf } from '../../common/record';
import { text } from '../../common/text';
import { DAY_MS, vietnamTime } from '../../common/vietnam-time';
import { dayFirst, dotted } from '../../common/words';
import type { Row } from '../../provider/contract';
import type { AuditEntry } from '../../records';
import type { AuditTarget } from '../../rules/centre/work/audit';
import { begin, load, reasonOf } from '../kit/load';
import { pagedList } from '../kit/paged-list';
import type { Pages, Portal } from '../portal';

export const state = {
  /** Why the object of an entry could not be opened. */
  audOpenErr: '',
};

export const fields = { _audOpenReq: 0 };

export const pages: Pages = ['adminAudit'];

/** The accounts that an entry is about. */
function peopleOf(entry: Row<AuditEntry>): string[] {
  const { uid, studentUid, targetUid } = fieldsOf(entry);
  return [...new Set([uid, studentUid, targetUid].map(text))].filter(Boolean);
}

const entries = pagedList({
  filters: { action: '', byUid: '', from: '', to: '' },
  onDemand: true,
  ask: (data, { action, byUid, from, to }, cursor) => {
    const fromMs = globalThis.OEAdminWork?.dayStartMs(from) ?? null;
    const lastDay = globalThis.OEAdminWork?.dayStartMs(to) ?? null;
    const toMs = lastDay === null ? null : lastDay + DAY_MS;
    return data.listAuditPage({ action, byUid, fromMs, toMs, cursor, limit: 20 });
  },
  failure: (error) => `Không tải được nhật ký: ${reasonOf(error, 'máy chủ chưa trả lời.')}`,
  // The role of the person concerned decides where "Mở hồ sơ" leads.
  done: (page, { rows }) => page.canTenNguoiDung(rows.flatMap((row) => [text(row.byUid), ...peopleOf(row)])),
});

export const methods = {
  async loadAudit(this: Portal, more = false): Promise<void> {
    this.setState({ audOpenErr: '' });
    await (more ? entries(this).more() : entries(this).reload());
  },

  async audOpen(this: Portal, { kind, id }: AuditTarget): Promise<void> {
    const isLatest = begin(this, '_audOpenReq');
    this.setState({ audOpenErr: '' });
    if (kind === 'class') return this.openWorkClass({ id });
    if (kind === 'session') {
      const still = () => isLatest() && this.state.page === 'adminAudit';
      return load(still, (data) => data.sessionById(id), {
        done: (session) =>
          session
            ? this.openWorkSession(session)
            : this.setState({ audOpenErr: `Buổi ${id} không còn tồn tại.` }),
        failed: () => this.setState({ audOpenErr: `Không mở được buổi ${id}.` }),
      });
    }
    this.leaveForWork();
    if (kind !== 'user') return this.goPage(kind === 'cert' ? 'adminCerts' : 'adminMaterials')();
    const role = this.nguoiDung(id)?.role;
    if (isStaffRole(role)) this.openStaffMember(id);
    else this.openPerson(id, role === 'ph' ? 'ph' : 'hv');
  },
};

const openLabels = {
  class: 'Mở lớp',
  session: 'Mở buổi',
  user: 'Mở hồ sơ',
  material: 'Mở kho học liệu',
  cert: 'Mở chứng nhận',
};

const detailNames = {
  classId: 'Lớp',
  fromClassId: 'Từ lớp',
  toClassId: 'Sang lớp',
  programId: 'Khóa',
  result: 'Kết quả',
  status: 'Trạng thái',
  reason: 'Lý do',
};

const statusWords = new Map([
  ['draft', 'nháp'],
  ['published', 'đã công bố'],
  ['archived', 'đã lưu trữ'],
  ['revoked', 'đã thu hồi'],
  ['pending', 'chờ duyệt'],
  ['active', 'đang hiệu lực'],
  ['reserved', 'bảo lưu'],
  ['withdrawn', 'đã rút'],
  ['moved', 'đã chuyển'],
  ['ended', 'đã kết thúc'],
]);

/** The accounts stand by name above them, and a lesson opens beside them. */
function detailsOf(page: Portal, entry: Row<AuditEntry>): string[] {
  const given = fieldsOf(entry);
  return Object.entries(detailNames).flatMap(([key, name]) => {
    const value = text(given[key]).slice(0, 80);
    // A saved person is only named by the record's id.
    if (!value || (key === 'result' && entry.action === 'peopleUpsert')) return [];
    const words = statusWords.get(value) ?? page.roleLabelOf(value);
    return `${name}: ${words.replace(/\d{4}-\d\d-\d\d/g, dayFirst)}`;
  });
}

function timeOf(ms: number | null | undefined): string {
  if (!ms) return 'chưa có thời điểm';
  const { date, minute } = vietnamTime(ms);
  return `${dayFirst(date)} ${hhmm(minute)} (giờ VN)`;
}

const actorOf = (page: Portal, uid: string | undefined) => (uid ? page.personName(uid) || `uid ${uid}` : '—');

function entryRow(page: Portal, entry: Row<AuditEntry>) {
  const rules = globalThis.OEAdminWork;
  const target = rules?.auditTarget(entry);
  const action = text(entry.action);
  return {
    title: otherActions.get(action) ?? rules?.auditLabel(action) ?? action,
    people: dotted(...peopleOf(entry).map((uid) => page.personName(uid))),
    time: timeOf(entry.atMs),
    line: dotted(`Người thực hiện: ${actorOf(page, entry.byUid)}`, ...detailsOf(page, entry)),
    target: target && { label: openLabels[target.kind], open: () => page.audOpen(target) },
    hasActor: Boolean(entry.byUid),
    onlyActor: () => {
      entries(page).filter({ byUid: text(entry.byUid) });
      page.loadAudit();
    },
  };
}

export function bindings(page: Portal) {
  const list = entries(page);
  const { byUid } = list.filters;
  return {
    auditLog: {
      back: page.goPage('adminHome'),
      list,
      actions: globalThis.OEAdminWork?.auditActions() ?? [],
      ask: (event: Event) => {
        event.preventDefault();
        page.loadAudit();
      },
      byUid,
      actor: byUid ? `Người thực hiện: ${actorOf(page, byUid)}` : 'Mọi người thực hiện',
      anyActor: () => {
        list.filter({ byUid: '' });
        // The pressed button goes, and the list waits to be asked for again.
        document.getElementById('oe-aud-go')?.focus();
      },
      error: list.error || page.state.audOpenErr,
      rows: list.rows.map((entry) => entryRow(page, entry)),
    },
  };
}
