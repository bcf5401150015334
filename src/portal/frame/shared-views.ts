import { filled } from '../../common/record';
import { text } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { Material, Session } from '../../records';
import type { Portal } from '../portal';
import { classIdOf } from './rights/rights-watch';

/** What several screens derive from the loaded records, and so show alike. */
export const methods = {
  /** The children whose records a parent may see. */
  activeChildren(this: Portal): number {
    return globalThis.OEPhView?.activeLinks(this.state.fbLinks).length ?? 0;
  },

  /** The materials that the child in view can open by now; null while that can't be told. */
  childMaterials(this: Portal): readonly Row<Material>[] | null {
    const { fbMaterials, phChild, phSchedRows } = this.state;
    const schedule = globalThis.OEScheduleOps;
    const all = globalThis.OEPhView?.learnerMatsForChild(
      fbMaterials,
      phChild,
      globalThis.OEMaterials?.isStaffKind,
    );
    if (!fbMaterials || !all) return null;
    const rows = all.filter(({ visibility }) => visibility !== 'personal');
    // The server has already decided about these, and tells no more of them.
    const isOpaque = (row: object) => 'opaque' in row && Boolean(row.opaque);
    const opaque = rows.filter(isOpaque);
    if (!phSchedRows || !schedule) return opaque.length > 0 ? opaque : null;
    const released = schedule.releasedRows(rows, phSchedRows, schedule.todayVn(), schedule.nowMinVn());
    return rows.filter((row) => isOpaque(row) || released.includes(row));
  },
};

export function bindings(page: Portal) {
  const { narrow, page: now } = page.state;
  const role = page.myRole();
  const next = now === 'gvHome' && role === 'gv' ? nextSession(page) : null;
  return {
    opsLeadOn: !narrow,
    gvNextOn: next !== null,
    gvNextLine: next ? sessionLine(page, next) : '',
    gvTodoOn: now === 'gvHome' && (role === 'gv' || role === 'admin') && hasMissingLogs(page),
  };
}

function nextSession({ state }: Portal): Row<Session> | null {
  const rules = globalThis.OEScheduleOps;
  return rules?.nextUpcoming(state.fbSessions, rules.todayVn(), rules.nowMinVn()) ?? null;
}

function sessionLine(page: Portal, session: Row<Session>): string {
  const day = text(session.date).split('-').reverse().join('/');
  const time = globalThis.OEScheduleOps?.slotLabel(session.startMin, session.endMin);
  const place = page.placeShort(session);
  return [session.classId || 'Buổi', day, time, place && `Phòng ${place}`].filter(Boolean).join(' · ');
}

/** Also while that isn't known yet, so that the block doesn't jump in late. */
function hasMissingLogs({ state }: Portal): boolean {
  const { fbAttendance, fbSessionLogs, fbClasses, fbOpsErr } = state;
  if (!fbAttendance || !fbSessionLogs || fbOpsErr) return true;
  const progress = globalThis.OEProgressOps?.classLiveProgress;
  return filled(fbClasses).some(
    (row) => progress && progress(fbAttendance, fbSessionLogs, { classId: classIdOf(row) }).missingLog > 0,
  );
}

type Members = typeof methods;
declare module '../portal' {
  interface PortalMembers extends Members {}
}
