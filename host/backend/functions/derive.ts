/** What follows from a commit. Each value is computed anew from its sources, never adjusted by a difference. */
import { list, type Unread } from '../../../src/common/record';
import { fold, text } from '../../../src/common/text';
import type { CollectionName, Stored } from '../../../src/provider/local/core/collections';
import { figuresFor } from '../../../src/provider/local/core/figures';
import { activeCount, docKey, pairSessionKeys, submissionStats } from '../../../src/rules/centre/aggregates';
import * as progress from '../../../src/rules/progress';
import { activeUids } from '../../../src/rules/staff';
import { type Change, type Derive, type Documents, splitPath, type Write } from '../store/documents';
import type { Data } from '../store/values';
import { inMillis } from './ground/draft';

export const derive: Derive = (changes, documents) => {
  const changed = (collection: string) => changes.filter(({ path }) => splitPath(path)[0] === collection);
  const newClasses = changed('classes').flatMap(({ path, before }) => (before ? [] : splitPath(path)[1]));
  const submissions = changes.flatMap(({ path }) => /^submissions\/([^/]+)/.exec(path)?.[1] ?? []);
  const lessons = ['attendance', 'sessionLogs', 'sessions'].flatMap(changed);
  const teachers = changed('classes').flatMap(({ before, after }) => [
    ...list(before?.staffUids),
    ...list(after?.staffUids),
  ]);
  return [
    ...lessonsHeld(documents, valuesOf(lessons, 'classId')),
    ...[...new Set(teachers)].flatMap((uid) => classesOfTeacher(documents, text(uid))),
    ...valuesOf(changed('attendance'), 'classId').flatMap((classId) => recordedSessions(documents, classId)),
    ...[...valuesOf(changed('enrollments'), 'classId'), ...newClasses].map((id) => seats(documents, id)),
    ...[...new Set(submissions)].map((id) => handIns(documents, id)),
    ...valuesOf(changed('certificates'), 'studentUid').map((uid) => certificateStamp(documents, uid)),
    ...changed('materials').flatMap(searchKeys),
  ];
};

/** Before the change and after it: a record that moves leaves one aggregate and joins another. */
function valuesOf(changes: readonly Change[], field: string): string[] {
  const values = changes.flatMap(({ before, after }) => [text(before?.[field]), text(after?.[field])]);
  return [...new Set(values)].filter((value) => value && !value.includes('/'));
}

/** How far a class and its learners have come, as an offline provider works it out. */
function lessonsHeld(documents: Documents, classIds: readonly string[]): Write[] {
  if (classIds.length === 0) return [];
  const sources = { store: { entries }, environment: { rules: { OEProgressOps: progress } } };
  return (['classes', 'enrollments'] as const).flatMap((collection) => {
    const figuresOf = figuresFor(collection, sources);
    return documents.list(collection).flatMap(([id, row]) => {
      const isTouched = classIds.includes(text(collection === 'classes' ? id : row.classId));
      return isTouched ? [{ path: `${collection}/${id}`, data: { ...row, ...figuresOf(id, row) } }] : [];
    });
  });

  function entries<Name extends CollectionName>(name: Name): [string, Stored<Name>][];
  function entries(name: string): [string, Unread][] {
    const own = documents.list(name).filter(([, { classId }]) => classIds.includes(text(classId)));
    return own.map(([id, data]) => [id, inMillis(data)]);
  }
}

/** The account names the classes that a teacher has today. */
function classesOfTeacher(documents: Documents, uid: string): Write[] {
  const account = documents.get(`users/${uid}`);
  if (account?.role !== 'gv') return [];
  const held = documents.list('classes').filter(([, row]) => activeUids(row, Date.now()).includes(uid));
  return [{ path: `users/${uid}`, data: { ...account, classes: held.map(([id]) => id) } }];
}

function ofClass(documents: Documents, collection: string, classId: string): Data[] {
  return documents.list(collection).flatMap(([, row]) => (row.classId === classId ? [row] : []));
}

function recordedSessions(documents: Documents, classId: string): Write[] {
  const attendance = ofClass(documents, 'attendance', classId);
  const refs = new Map(ofClass(documents, 'aggSessions', classId).map(({ key }) => [text(key), 0]));
  for (const learner of new Set(attendance.map(({ studentUid }) => studentUid))) {
    const own = attendance.filter(({ studentUid }) => studentUid === learner);
    for (const key of pairSessionKeys(own, classId, progress)) refs.set(key, (refs.get(key) ?? 0) + 1);
  }
  return Array.from(refs, ([key, count]) => ({
    path: `aggSessions/${docKey(key)}`,
    data: count ? { key, classId, refs: count } : null,
  }));
}

function seats(documents: Documents, classId: string): Write {
  const active = activeCount(ofClass(documents, 'enrollments', classId));
  return { path: `aggClassSeats/${docKey(classId)}`, data: { classId, active } };
}

function handIns(documents: Documents, id: string): Write {
  const versions = documents.list(`submissions/${id}/versions`).map(([, row]) => row);
  return {
    path: `submissionStats/${id}`,
    data: submissionStats(documents.get(`submissions/${id}`), versions),
  };
}

function certificateStamp(documents: Documents, uid: string): Write {
  const path = `certStamps/${uid}`;
  return { path, data: { n: Number(documents.get(path)?.n ?? 0) + 1 } };
}

function searchKeys({ path, after }: Change): Write[] {
  if (!after) return [];
  const keys = { titleNoMark: fold(after.title), bindKey: after.classId ? 'class' : 'program' };
  return [{ path, data: { ...after, ...keys } }];
}
