/**
 * What a centre's server keeps up to date in the records themselves: how many sessions a class has had, which classes
 * an account is in. On a device nobody does, so it is worked out from its sources whenever the record is read.
 */
import { groupedBy } from '../../../common/lists';
import { isNumber } from '../../../common/number';
import { list, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { sessionKeysOf } from '../../../rules/progress/keys';
import type { CollectionName } from './collections';
import type { Environment } from './environment';
import type { Store } from './store';

interface Sources {
  readonly store: Pick<Store, 'entries'>;
  readonly environment: Pick<Environment, 'rules'>;
}

type FiguresOf = (key: string, record: Unread) => object;

const figures: { readonly [Name in CollectionName]?: (sources: Sources) => FiguresOf } = {
  classes: sessionsTaught,
  enrollments: sessionsAttended,
  users: classesOfAccount,
};

export function figuresFor(collection: CollectionName, sources: Sources): FiguresOf {
  return figures[collection]?.(sources) ?? (() => ({}));
}

const rowsOf = <Name extends CollectionName>({ store }: Sources, collection: Name) =>
  store.entries(collection).map(([, row]) => row);

function sessionsTaught(sources: Sources): FiguresOf {
  const sessions = sources.store.entries('sessions');
  const off = new Set(sessions.flatMap(([id, { status }]) => (status === 'cancelled' ? id : [])));
  // What was written before a session was called off stays on record, and its make-up has its own.
  const isHeld = ({ sessionId }: Unread) => !off.has(text(sessionId));
  const logs = rowsOf(sources, 'sessionLogs').filter(isHeld);
  const logsOf = groupedBy(logs, ({ classId }) => classId);
  const attendance = rowsOf(sources, 'attendance').filter(isHeld);
  const recordsOf = groupedBy([...attendance, ...logs], ({ classId }) => classId);
  // The stored number may know of sessions from before the records begin.
  const atLeast = (name: string, stored: unknown, rows: typeof logs = []) =>
    rows.length > 0 && isNumber(stored) ? { [name]: Math.max(sessionKeysOf(rows).size, stored) } : {};
  return (key, { done, logged }) => ({
    ...atLeast('done', done, recordsOf.get(key)),
    ...atLeast('logged', logged, logsOf.get(key)),
  });
}

function sessionsAttended(sources: Sources): FiguresOf {
  const { OEProgressOps: rules } = sources.environment.rules;
  if (!rules) return () => ({});
  const sessions = Object.fromEntries(sources.store.entries('sessions'));
  const attendance = sources.store.entries('attendance').map(([id, row]) => ({ ...row, id }));
  const marksOf = groupedBy(attendance, ({ classId, studentUid }) => `${classId}_${studentUid}`);
  return (_, { classId, uid, personId }) => {
    const marks = marksOf.get(`${classId}_${uid || personId}`);
    return marks ? { done: rules.summarizeAttendance(marks, { sessions }).present } : {};
  };
}

/** Accounts are mostly read one by one, so nothing is sorted ahead for them. */
function classesOfAccount({ store }: Sources): FiguresOf {
  return (key, { role }) => {
    if (role === 'gv') {
      const classes = store.entries('classes').filter(([, { staffUids }]) => list(staffUids).includes(key));
      return { classes: classes.map(([id]) => id) };
    }
    if (role !== 'hv') return {};
    const joined = store
      .entries('enrollments')
      .filter(([, { uid, status }]) => uid === key && status === 'active');
    return { classes: joined.map(([, { classId }]) => text(classId)) };
  };
}
