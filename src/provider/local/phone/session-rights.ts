import { finite } from '../../../common/number';
import { text } from '../../../common/text';
import type { Stored } from '../core/collections';
import type { Core } from '../core/core';

/**
 * A teacher may stand in for a single session of somebody else's class. That opens the session and what belongs to it,
 * never the class.
 */
export function mobileAssigned(core: Core, session: Stored<'sessions'> | undefined): boolean {
  return core.rights.roleNeed(['gv']) && session?.staffUid === core.state.user?.uid;
}

export function mobileTeaching(core: Core, session: Stored<'sessions'> | undefined): boolean {
  return session !== undefined && (core.rights.canClass(session.classId) || mobileAssigned(core, session));
}

export function assignedSessions(core: Core): Stored<'sessions'>[] {
  const sessions = core.store.entries('sessions').map(([, row]) => row);
  return sessions.filter((row) => mobileAssigned(core, row));
}

/** Which of the programme's sessions is taught. */
export function contentOf({ contentSessionNo, sessionNo }: Stored<'sessions'>): number | null {
  return finite(text(contentSessionNo) || text(sessionNo));
}
