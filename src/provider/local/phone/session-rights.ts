import { finite } from '../../../common/number';
import type { Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { Core } from '../core/core';

/**
 * A teacher may stand in for a single session of somebody else's class. That opens the session and what belongs to it,
 * never the class.
 */
export function isAssigned(core: Core, session: Unread | undefined): boolean {
  return core.rights.roleNeed(['gv']) && session?.staffUid === core.state.user?.uid;
}

export function isTeaching(core: Core, session: Unread | undefined): boolean {
  return session !== undefined && (core.rights.canClass(session.classId) || isAssigned(core, session));
}

export function assignedSessions(core: Core): Unread[] {
  const sessions = core.store.entries('sessions').map(([, row]) => row);
  return sessions.filter((row) => isAssigned(core, row));
}

/** Which of the programme's sessions is taught. */
export function contentOf({ contentSessionNo, sessionNo }: Unread): number | null {
  return finite(text(contentSessionNo) || text(sessionNo));
}
