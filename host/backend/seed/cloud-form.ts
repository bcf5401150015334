/** The demo's records, which are written for the offline provider, where and how the cloud keeps them. */
import { calendarOf } from '../../../demo/calendar';
import { isNumber } from '../../../src/common/number';
import { list, type Unread } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import { canonStatus } from '../../../src/rules/progress/status';
import type { Write } from '../store/documents';
import { Timestamp } from '../store/values';
import type { Collections } from './growth';

/** Joins a class as co-teacher in a week, and has no right to it until then. */
export const laterTeacher = { uid: 'gv-5', email: 'hoang.tuan.anh@quilo.example', classId: 'B5-02', days: 7 };

type Placing = (id: string, record: Unread) => Write[];

const derived: Placing = () => [];
const auditEntry: Placing = (id, record) => [{ path: `auditLog/${id}`, data: stamped(record, 'at') }];

function version(_: string, { status, ...record }: Unread): Write[] {
  const submission = `submissions/${text(record.assignmentId)}_${text(record.studentUid)}`;
  return [{ path: `${submission}/versions/${text(record.version)}`, data: stamped(record, 'submittedAt') }];
}

/** The collections that do not simply keep their place. */
const placings: Readonly<Record<string, Placing>> = {
  audit: auditEntry,
  materialAudit: auditEntry,
  aggSessions: derived,
  demoFiles: derived,
  sessionPrivate: (id, data) => [{ path: `sessions/${id}/private/meta`, data }],
  certificates: (id, data) => [{ path: `certificates/${id}`, data }],
  submissionVersions: version,
  submissions: (id, record) => [{ path: `submissions/${id}`, data: timed(record) }, ...version(id, record)],
  classes: (id, record) => [
    { path: `classes/${id}`, data: id === laterTeacher.classId ? withLaterTeacher(record) : record },
  ],
  users: (id, record) => [{ path: `users/${id}`, data: timed(registered(id, record)) }],
  attendance(id, record) {
    const updatedAt = Timestamp.fromMillis(Number(record.updatedAtMs ?? record.atMs));
    return [{ path: `attendance/${id}`, data: { ...record, status: canonStatus(record.status), updatedAt } }];
  },
  attendanceEdits: (id, { attendanceId, prevStatus, nextStatus, note, byUid, at }) => [
    {
      path: `attendance/${text(attendanceId)}/edits/${id}`,
      data: { prevStatus: canonStatus(prevStatus), nextStatus: canonStatus(nextStatus), note, byUid, at },
    },
  ],
};

export function cloudForm(collections: Collections): Write[] {
  return Object.entries(collections).flatMap(([collection, records]) => {
    const inPlace: Placing = (id, record) => [{ path: `${collection}/${id}`, data: timed(record) }];
    const place = placings[collection] ?? inPlace;
    // A document's id is its key, and only `status` says whether it is published.
    return Object.entries(records).flatMap(([key, { id, published, ...record }]) => place(key, record));
  });
}

function timed(record: Unread): Unread {
  const updatedAtMs = record.updatedAtMs ?? record.submittedAtMs ?? record.publishedAtMs;
  return stamped({ ...record, updatedAtMs }, 'submittedAt', 'publishedAt', 'updatedAt');
}

/** With a timestamp in the place of each of these times in milliseconds. */
function stamped(record: Unread, ...names: readonly string[]): Unread {
  const result = { ...record };
  for (const name of names) {
    const millis = result[`${name}Ms`];
    if (isNumber(millis)) result[name] = Timestamp.fromMillis(millis);
    delete result[`${name}Ms`];
  }
  return result;
}

/** What the cloud's accounts have beyond the demo's: the day they were last changed, and a learner's code. */
function registered(uid: string, account: Unread): Unread {
  const studentCode = uid.replace('demo-', '').toUpperCase();
  const updatedAtMs = calendarOf().at(-60, '09:00');
  return { ...account, updatedAtMs, ...(account.role === 'hv' && { studentCode }) };
}

function withLaterTeacher(record: Unread): Unread {
  const main = text(list(record.staffUids)[0]);
  return {
    ...record,
    staffUids: [main, laterTeacher.uid],
    staffTerms: {
      [main]: { from: null, until: null, role: 'main' },
      [laterTeacher.uid]: { from: calendarOf().at(laterTeacher.days, '00:00'), until: null, role: 'co' },
    },
  };
}
