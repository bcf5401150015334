import { filled } from '../../common/record';
import { text } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { Session } from '../../records';
import { classIdOf } from '../frame/rights/class-rows';
import type { Portal } from '../portal';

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
