/**
 * What happened, and whom it concerns. A piece of news only names its records. Who sees it and what it says is read from
 * them each time, so a withdrawn mark or an ended family link takes its notification along.
 */

import { randomUUID } from 'node:crypto';
import { entryOf, filled, type Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import { dotted } from '../../src/common/words';
import type { CollectionName } from '../../src/provider/local/core/collections';
import type { Core } from '../../src/provider/local/core/core';
import type { Notification, SharedState } from '../../src/provider/shared-demo/protocol';

export interface News {
  readonly id: string;
  readonly kind: keyof typeof kinds | 'plan';
  /** Newer news of a topic takes the place of the older. */
  readonly topic: string;
  /** Of the records; a plan has none, and brings `plan` instead. */
  readonly keys: readonly string[];
  readonly plan?: Readonly<{ classId: string; sessionNo: number; title: string }>;
  readonly atMs: number;
  readonly byUid: string;
  /** The inboxes in which it has been read. */
  readonly readIn: readonly string[];
}

type Wording = Omit<Notification, 'id' | 'read'>;

interface Kind {
  /** The record is news when this turns into another text that is not empty. */
  edition(row: Unread): string;
  topic?(row: Unread): string;
  /** Asked only of records that the user may see. */
  concerns(core: Core, row: Unread): boolean;
  wording(core: Core, row: Unread, count: number): Wording;
}

const mostNews = 2000;

export function learnerInView({ state: { user } }: Core): string {
  if (user?.role === 'hv') return user.uid;
  return user?.role === 'ph' ? text(user.selectedStudentUid) : '';
}

const isPublished = (row: Unread) => row.status === 'published' && row.published !== false && !row.archived;
const isOfLearner = (core: Core, row: Unread) =>
  learnerInView(core) !== '' && row.studentUid === learnerInView(core);
const isInClass = (core: Core, classId: unknown) =>
  core.rights.classIdsFor(learnerInView(core)).includes(text(classId));
const assignmentOf = (core: Core, row: Unread) =>
  core.store.get('assignments', text(row.assignmentId))?.title;

function nameOf({ store }: Core, uid: unknown, personId?: unknown): unknown {
  return (store.get('users', text(uid)) ?? store.get('people', text(personId)))?.name;
}

function lessonOf({ classId, sessionNo }: Unread): Pick<Wording, 'target'> & { place: string } {
  return {
    place: dotted(classId, sessionNo ? `Buổi ${sessionNo}` : ''),
    target: { screen: 'materials', params: sessionNo ? { classId, sessionNo } : { classId } },
  };
}

const kinds = {
  grades: {
    edition: (row) => (isPublished(row) ? JSON.stringify([row.version, row.score, row.comment]) : ''),
    concerns: isOfLearner,
    wording: (core, row) => ({
      task: false,
      title: 'Đã có điểm và nhận xét',
      detail: dotted(assignmentOf(core, row), row.classId),
      target: { screen: 'progress', params: { tab: 'grades' } },
    }),
  },
  progressReports: {
    edition: (row) => (isPublished(row) ? 'published' : ''),
    concerns: isOfLearner,
    wording: (_, row) => ({
      task: false,
      title: 'Đã có báo cáo tiến độ',
      detail: dotted(row.classId, row.periodKey),
      target: { screen: 'progress', params: { tab: 'reports' } },
    }),
  },
  materials: {
    edition: (row) => (isPublished(row) ? 'published' : ''),
    // A listening set is one piece of news, not twenty.
    topic: (row) => dotted(row.classId, row.sessionNo, row.studentUid),
    concerns: (core, row) => isInClass(core, row.classId),
    wording(_, row, count) {
      const { place, target } = lessonOf(row);
      const detail = dotted(place, count > 1 ? `${count} học liệu` : row.title);
      return { task: false, title: 'Học liệu mới', detail, target };
    },
  },
  submissions: {
    edition: (row) => text(row.version),
    concerns: (core) => core.rights.roleNeed(['gv']),
    wording(core, row) {
      const grade = core.store.get('grades', text(row.id));
      const task = !grade || !isPublished(grade) || grade.version !== row.version;
      return {
        task,
        title: task ? 'Bài nộp cần chấm' : 'Bài nộp đã chấm',
        detail: dotted(nameOf(core, row.studentUid), assignmentOf(core, row), row.classId),
        target: { screen: 'grading', params: { id: row.assignmentId, studentUid: row.studentUid } },
      };
    },
  },
  familyLinks: {
    edition: (row) => (row.status === 'pending' ? 'pending' : ''),
    concerns: (core, row) => core.rights.identityAdmin() && row.status === 'pending',
    wording: (core, row) => ({
      task: true,
      title: 'Liên kết phụ huynh chờ duyệt',
      detail: dotted(
        nameOf(core, row.parentUid, row.parentPersonId),
        nameOf(core, row.studentUid, row.studentPersonId),
      ),
      target: { screen: 'family', params: { id: row.id } },
    }),
  },
} satisfies { [Name in CollectionName]?: Kind };

const isKind = (name: string): name is keyof typeof kinds => Object.hasOwn(kinds, name);

function piece(kind: News['kind'], topic: string, keys: readonly string[], byUid: string): News {
  return { id: randomUUID(), kind, topic: `${kind} ${topic}`, keys, atMs: Date.now(), byUid, readIn: [] };
}

export function planNews({ classId, sessionNo, title }: NonNullable<News['plan']>, byUid: string): News {
  return { ...piece('plan', dotted(classId, sessionNo), [], byUid), plan: { classId, sessionNo, title } };
}

export function withNews(news: readonly News[], fresh: readonly News[]): readonly News[] {
  let all = news;
  for (const newer of fresh) {
    const older = all.find(({ topic }) => topic === newer.topic);
    const keys = [...new Set([...newer.keys, ...(older?.keys ?? [])])];
    all = [{ ...newer, keys }, ...all.filter((row) => row !== older)];
  }
  return all.slice(0, mostNews);
}

interface Write {
  readonly before: Pick<SharedState, 'collections'>;
  readonly after: SharedState;
  readonly uid: string;
}

export function newsAfter(news: readonly News[], { before, after, uid }: Write): readonly News[] {
  const fresh = Object.keys(kinds)
    .filter(isKind)
    .flatMap((name) => {
      const { edition, topic }: Kind = kinds[name];
      return Object.entries(after.collections[name] ?? {})
        .filter(
          ([key, row]) =>
            edition(row) && edition(row) !== edition(entryOf(before.collections[name], key) ?? {}),
        )
        .map(([key, row]) => piece(name, topic?.(row) ?? key, [key], uid));
    });
  return withNews(news, fresh);
}

/** A new centre begins with what waits for its staff: work without a mark, and links to approve. */
export function firstNews(state: SharedState): readonly News[] {
  const { grades = {}, submissions = {} } = state.collections;
  const marked = Object.fromEntries(
    Object.entries(submissions).filter(([key]) => Object.hasOwn(grades, key)),
  );
  const before = { collections: { ...state.collections, submissions: marked, familyLinks: {} } };
  return newsAfter([], { before, after: state, uid: '' });
}

/** Puts news into words for the signed user; nothing where it is not theirs, or their own doing. */
export function wordingFor(core: Core): (news: News) => Wording | undefined {
  const visible = new Map<string, Map<string, Unread>>();
  const rowsOf = (kind: keyof typeof kinds): Map<string, Unread> => {
    const rows = visible.get(kind) ?? new Map<string, Unread>(core.scope(kind).map((row) => [row.id, row]));
    visible.set(kind, rows);
    return rows;
  };
  return ({ kind, keys, plan, byUid }) => {
    if (byUid === core.state.user?.uid) return undefined;
    if (kind === 'plan') {
      if (!plan || !isInClass(core, plan.classId)) return undefined;
      const { place, target } = lessonOf(plan);
      return { task: false, title: 'Lộ trình buổi học mới', detail: dotted(place, plan.title), target };
    }
    const { concerns, wording }: Kind = kinds[kind];
    const rows = filled(keys.map((key) => rowsOf(kind).get(key))).filter((row) => concerns(core, row));
    return rows[0] && wording(core, rows[0], rows.length);
  };
}
