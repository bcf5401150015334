/** The change log: who did what, and when. Nothing is read until it is asked for. */

import { isStaffRole } from '../../common/centre/staff-role';
import { hhmm } from '../../common/clock';
import { fields as fieldsOf } from '../../common/record';
import { text } from '../../common/text';
import { DAY_MS, vietnamTime } from '../../common/vietnam-time';
import { dotted } from '../../common/words';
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

/**
 * The counter behind `begin` in `audOpen`; it is not part of the state that shows.
 */
export const fields = { _audOpenReq: 0 };

export const pages: Pages = ['adminAudit'];

/** The accounts that an entry is about. */
function peopleOf(entry: Row<AuditEntry>): string[] {
  // One account in two roles counts once: an entry whose `uid` equals its `studentUid` gives a
  // single name. Empty ids are dropped.
  const { uid, studentUid, targetUid } = fieldsOf(entry);
  return [...new Set([uid, studentUid, targetUid].map(text))].filter(Boolean);
}

const entries = pagedList({
  filters: { action: '', byUid: '', from: '', to: '' },
  onDemand: true,
  ask: (data, { action, byUid, from, to }, cursor) => {
    const fromMs = globalThis.OEAdminWork?.dayStartMs(from) ?? null;
    const lastDay = globalThis.OEAdminWork?.dayStartMs(to) ?? null;
    // The end is the start of the last day plus a day, so the same date in `from` and `to` spans
    // 24 hours. A null must stay null here, for null plus `DAY_MS` would be a moment in 1970.
    const toMs = lastDay === null ? null : lastDay + DAY_MS;
    return data.listAuditPage({ action, byUid, fromMs, toMs, cursor, limit: 20 });
  },
  failure: (error) => `Không tải được nhật ký: ${reasonOf(error, 'máy chủ chưa trả lời.')}`,
  // The role of the person concerned decides where "Mở hồ sơ" leads.
  done: (page, { rows }) => page.canTenNguoiDung(rows.flatMap((row) => [text(row.byUid), ...peopleOf(row)])),
});

export const methods = {
  // With `more` the list goes on from where it is, otherwise it starts over. The earlier open
  // error is cleared because `bindings` shows it in the same place as the list's own.
  async loadAudit(this: Portal, more = false): Promise<void> {
    this.setState({ audOpenErr: '' });
    await (more ? entries(this).more() : entries(this).reload());
  },

  // Classes and sessions have openers of their own. The other kinds first leave through
  // `leaveForWork` and then go to a page or to a person.
  async audOpen(this: Portal, { kind, id }: AuditTarget): Promise<void> {
    const isLatest = begin(this, '_audOpenReq');
    this.setState({ audOpenErr: '' });
    if (kind === 'class') return this.openWorkClass({ id });
    if (kind === 'session') {
      // The answer counts only while the log is still the page, so a reader who has moved on isn't
      // pulled away to a session.
      const still = () => isLatest() && this.state.page === 'adminAudit';
      return load(still, (data) => data.sessionById(id), {
        // An empty answer means that the session is gone, while a failed read says nothing about
        // that, hence two messages.
        done: (session) =>
          session
            ? this.openWorkSession(session)
            : this.setState({ audOpenErr: `Buổi ${id} không còn tồn tại.` }),
        failed: () => this.setState({ audOpenErr: `Không mở được buổi ${id}.` }),
      });
    }
    this.leaveForWork();
    // `goPage` returns a handler, which is why its result is called at once.
    if (kind !== 'user') return this.goPage(kind === 'cert' ? 'adminCerts' : 'adminMaterials')();
    // The role comes from what the page holds about the person, which the list's `done` asks for.
    // A role that is neither staff nor `ph`, or is missing, opens as `hv`.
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

/**
 * Zero counts as missing too, not as the first moment of 1970.
 */
function timeOf(ms: number | null | undefined): string {
  if (!ms) return 'chưa có thời điểm';
  const { date, minute } = vietnamTime(ms);
  return `${date} ${hhmm(minute)} (giờ VN)`;
}

/**
 * Falls back from the name to the bare uid, and to a dash when the entry names nobody.
 */
const actorOf = (page: Portal, uid: string | undefined) => (uid ? page.personName(uid) || `uid ${uid}` : '—');

/**
 * The rules are a global that may be absent; the row then shows the raw action, and without a
 * target it has nothing to open.
 */
function entryRow(page: Portal, entry: Row<AuditEntry>) {
  const rules = globalThis.OEAdminWork;
  const target = rules?.auditTarget(entry);
  return {
    title: rules?.auditLabel(entry.action) ?? text(entry.action),
    people: dotted(...peopleOf(entry).map((uid) => page.personName(uid))),
    time: timeOf(entry.atMs),
    line: dotted(`Người thực hiện: ${actorOf(page, entry.byUid)}`, rules?.auditDetail(entry)),
    target: target && { label: openLabels[target.kind], open: () => page.audOpen(target) },
    hasActor: Boolean(entry.byUid),
    // Sets the filter and loads at once, unlike `anyActor` below, which only clears it.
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
      // Without `preventDefault` the browser would submit the form itself and leave the page.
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
