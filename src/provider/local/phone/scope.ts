/*
 * Wraps the function that decides which stored rows a user gets, once to widen it for a substitute
 * and once to narrow it for learners and parents. Each wrapper takes a scope and returns one of
 * the same shape, so they nest. Rights and user are looked up at every call, so a change of user
 * or of child needs no new wrapper.
 */
import { finite } from '../../../common/number';
import type { Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { CollectionName, Stored } from '../core/collections';
import type { Core } from '../core/core';
import { assignedSessions, contentOf, mobileAssigned } from './session-rights';

type Scope = Core['scope'];

/** Adds what a substitute teacher needs: the sessions themselves and the released common materials of each. */
export function withSubstitutes(core: Core, scope: Scope): Scope {
  return (collection, filters = {}) => {
    const found = scope(collection, filters);
    const isWanted = core.rights.roleNeed(['gv']) ? wantedBySubstitute(core, collection, filters) : undefined;
    return isWanted ? [...found, ...core.rows(collection, isWanted)] : found;
  };
}

/** The test for the rows to add. It passes only other teachers' classes: the user's own are in the scope already. */
function wantedBySubstitute(
  core: Core,
  collection: CollectionName,
  filters: Unread,
): ((row: Unread) => boolean) | undefined {
  const own = new Set(core.rights.myClassIds());
  const isForeign = ({ classId }: Unread) => Boolean(classId) && !own.has(text(classId));
  // An absent or empty filter lets all rows pass for that name.
  const matches = (row: Unread, names: readonly string[]) =>
    names.every((name) => !filters[name] || row[name] === filters[name]);

  if (collection === 'sessions') {
    return (row) => mobileAssigned(core, row) && isForeign(row) && matches(row, ['classId', 'status']);
  }
  if (collection !== 'materials') return undefined;
  // A cancelled session opens no materials, although the `sessions` branch above still shows the
  // session itself.
  const sessions = assignedSessions(core).filter((row) => row.status !== 'cancelled' && isForeign(row));
  if (!sessions.length) return undefined;
  // A session with content 3 opens the class's materials numbered 3 and those with no number, but
  // not number 4.
  return (row) =>
    matches(row, ['classId', 'programId']) &&
    isReleasedToAll(row) &&
    sessions.some(
      (session) =>
        session.classId === row.classId &&
        (text(row.sessionNo) === '' || contentOf(session) === finite(row.sessionNo)),
    );
}

function isReleasedToAll(material: Stored<'materials'>): boolean {
  const { status, published, archived } = material;
  // With `published` true the status need not say so, but draft and archived still hide the
  // material.
  const shows = published === true ? status !== 'draft' && status !== 'archived' : status === 'published';
  return shows && !archived && !isPersonal(material);
}

function isPersonal({ studentUid, visibility, kind }: Stored<'materials'>): boolean {
  return Boolean(studentUid) || visibility === 'personal' || kind === 'progressReport';
}

/** Keeps of the materials only those of the learner in view, so that a parent's other child's stay closed. */
export function ofLearnerInView(core: Core, scope: Scope): Scope {
  return (collection, filters) => {
    const found = scope(collection, filters);
    const { user } = core.state;
    if (collection !== 'materials' || !core.rights.roleNeed(['hv', 'ph'])) return found;
    const learner = user?.role === 'ph' ? user.selectedStudentUid : user?.uid;
    // Without a live link to the child a parent gets nothing, not even materials that name no
    // class.
    if (user?.role === 'ph' && !core.rights.childIds().includes(text(learner))) return [];
    const classes = new Set(core.rights.classIdsFor(learner));
    // A progress report with an empty `studentUid` still counts as personal and so matches no
    // learner.
    return found.filter(
      (row: Stored<'materials'>) =>
        !row.archived &&
        row.status !== 'archived' &&
        (!row.classId || classes.has(text(row.classId))) &&
        (!isPersonal(row) || row.studentUid === learner),
    );
  };
}
