import { describe, expect, test } from 'vitest';
import { emptyServices } from '../services';
import { type Data, Timestamp } from '../store/values';
import { mayReadFile, mayWriteFile } from './files';
import { mayGet, mayQuery, mayWrite } from './judge';
import { Rights } from './rights';

const day = 86_400_000;
const term = (from: number | null, until: number | null) => ({ from, until, role: 'main' });
const work = { assignmentId: 'essay', classId: 'A', studentUid: 'an', version: 1, text: 'Hello' };
const report = { classId: 'A', visibility: 'personal', isTemplate: false, studentUid: 'an' };

const centre: Readonly<Record<string, Data>> = {
  'users/admin': { role: 'admin' },
  'users/teacher': { role: 'gv', active: true },
  'users/coming': { role: 'gv' },
  'users/former': { role: 'gv' },
  'users/stopped': { role: 'gv', active: false },
  'users/locked': { role: 'admin', authDisabled: true },
  'users/an': { role: 'hv' },
  'users/binh': { role: 'hv' },
  'users/left': { role: 'hv' },
  'users/mother': { role: 'ph' },
  'users/unlinked': { role: 'ph' },
  'classes/A': {
    programId: 'P01',
    staffUids: ['teacher', 'coming', 'stopped'],
    staffTerms: {
      teacher: term(null, null),
      stopped: term(null, null),
      coming: term(Date.now() + day, null),
      former: term(null, Date.now() - day),
    },
  },
  'classes/B': { programId: 'P02', staffUids: ['former'] },
  'enrollments/A_an': { classId: 'A', uid: 'an', status: 'active' },
  'enrollments/A_binh': { classId: 'A', uid: 'binh', status: 'active' },
  'enrollments/A_left': { classId: 'A', uid: 'left', status: 'withdrawn' },
  'enrollments/A_person': { classId: 'A', personId: 'p1', status: 'active' },
  'familyLinks/mother_an': { parentUid: 'mother', studentUid: 'an', status: 'active' },
  'familyLinks/unlinked_an': { parentUid: 'unlinked', studentUid: 'an', status: 'ended' },
  'sessions/s1': { classId: 'A', staffUid: 'former' },
  'sessions/s1/private/meta': { cancelReason: 'Ill' },
  'attendance/A_1_an': { classId: 'A', studentUid: 'an' },
  'assignments/essay': { classId: 'A', status: 'published' },
  'assignments/draft': { classId: 'A', status: 'draft' },
  'submissions/essay_an': work,
  'grades/essay_an': { ...work, status: 'published' },
  'grades/essay_binh': { ...work, studentUid: 'binh', status: 'draft' },
  'materials/slides': { classId: 'A', visibility: 'enrolled', status: 'published' },
  'materials/plan': { classId: '', programId: 'P01', visibility: 'teacher' },
  'materials/report': { ...report, status: 'published' },
  'materials/unsent': { ...report, status: 'draft' },
  'certificates/older': { classId: 'A', studentUid: 'an', filePath: 'certificates/older/a.pdf' },
  'certificates/revoked': {
    status: 'revoked',
    classId: 'A',
    studentUid: 'an',
    filePath: 'certificates/revoked/a.pdf',
  },
  'certificates/c1': {
    studentUid: 'an',
    classId: 'B',
    status: 'published',
    filePath: 'certificates/c1/v2/a.pdf',
  },
  'siteContent/news__open': { status: 'published' },
  'siteContent/news__draft': { status: 'draft' },
  'auditLog/e1': { byUid: 'admin', at: Timestamp.fromMillis(Date.now() - day) },
  'auditLog/just': { action: 'setRole', byUid: 'admin', at: Timestamp.fromMillis(Date.now() - 1) },
  '_accounts/an': { hash: 'secret' },
};

const { documents } = emptyServices();
documents.commit(Object.entries(centre).map(([path, data]) => ({ path, data })));

const everybody = [...documents.list('users').map(([uid]) => uid), 'visitor'];
const all = everybody.join(' ');

/** Every case names all who may, so it also says that nobody else does. */
function whoMay(judge: (who: Rights, uid: string) => boolean): string {
  const callerOf = (uid: string) => (uid === 'visitor' ? null : { uid, email: '' });
  return everybody.filter((uid) => judge(new Rights(documents, callerOf(uid)), uid)).join(' ');
}

test.each([
  ['users/an', 'admin teacher an mother'],
  ['users/left', 'admin teacher left'],
  ['users/stopped', 'admin teacher coming former stopped'],
  ['classes/A', 'admin teacher an binh mother'],
  ['classes/B', 'admin former'],
  ['sessions/s1', 'admin teacher former an binh mother'],
  ['sessions/s1/private/meta', 'admin'],
  ['assignments/essay', 'admin teacher'],
  ['grades/essay_an', 'admin teacher an mother'],
  ['grades/essay_binh', 'admin teacher'],
  ['grades/none_an', 'admin teacher coming former'],
  ['submissions/none_an', 'admin teacher coming former an'],
  ['submissions/essay_an/versions/9', 'admin teacher coming former an'],
  ['materials/slides', 'admin teacher'],
  ['materials/plan', 'admin teacher'],
  ['materials/report', 'admin teacher an mother'],
  ['materials/unsent', 'admin teacher'],
  ['siteContent/news__open', all],
  ['siteContent/news__draft', 'admin'],
  ['auditLog/e1', 'admin'],
  ['_accounts/an', ''],
])('%s is read by: %s', (path, readers) => {
  expect(whoMay((who) => mayGet(who, path))).toBe(readers);
});

test.each<[string, Data, string]>([
  ['grades', {}, 'admin'],
  ['grades', { classId: 'A' }, 'admin teacher'],
  ['grades', { classId: ['A', 'B'] }, 'admin'],
  ['grades', { classId: 'A', studentUid: 'an' }, 'admin teacher'],
  ['grades', { classId: 'A', studentUid: 'an', status: 'published' }, 'admin teacher an mother'],
  ['grades', { studentUid: ['an', 'binh'], status: 'published' }, 'admin'],
  ['attendance', { classId: 'A', studentUid: 'left' }, 'admin teacher left'],
  ['attendance/A_1_an/edits', {}, 'admin teacher'],
  ['submissions/essay_an/versions', { classId: 'A', studentUid: 'an' }, 'admin teacher an mother'],
  ['enrollments', { uid: 'an' }, 'admin an mother'],
  ['enrollments', { uid: '' }, 'admin'],
  ['familyLinks', { parentUid: 'unlinked' }, 'admin unlinked'],
  ['sessions', { classId: 'A' }, 'admin teacher an binh mother'],
  ['sessions', { staffUid: 'former' }, 'admin former'],
  ['materials', { programId: 'P01' }, 'admin'],
  ['classes', {}, 'admin'],
  ['users', {}, 'admin'],
  ['users', { __name__: ['users/an', 'users/binh'] }, 'admin teacher'],
  ['users', { __name__: 'siteContent/news__open' }, 'admin'],
  ['siteContent', { status: 'published' }, all],
  ['siteContent', {}, 'admin'],
  ['_accounts', {}, ''],
])('%s where %j is asked by: %s', (collection, where, readers) => {
  const filters = Object.entries(where).map(([name, value]) => ({
    field: [name],
    op: Array.isArray(value) ? 'IN' : 'EQUAL',
    value,
  }));
  expect(whoMay((who) => mayQuery(who, { collection, filters }))).toBe(readers);
});

test('a range fixes no value, however narrow it is', () => {
  const filters = ['GREATER_THAN_OR_EQUAL', 'LESS_THAN_OR_EQUAL'].map((op) => ({
    field: ['classId'],
    op,
    value: 'A',
  }));
  expect(whoMay((who) => mayQuery(who, { collection: 'grades', filters }))).toBe('admin');
});

describe('writes', () => {
  const time = Timestamp.fromMillis(Date.now());
  /** Stands for the writer's own uid. */
  const me = Symbol('me');
  const handIn = (patch: Data, id = 'essay_an', version = 2) => {
    const data = { ...work, version, submittedAt: time, ...patch };
    return { [`submissions/${id}`]: data, [`submissions/${id}/versions/${version}`]: data };
  };

  test.each<[string, Readonly<Record<string, Data | null>>, string]>([
    ['choosing a child', { 'users/mother': { selectedStudentUid: 'an' } }, 'mother'],
    ["choosing another's child", { 'users/mother': { selectedStudentUid: 'binh' } }, ''],
    ['stopping a learner', { 'users/an': { active: false } }, 'admin'],
    ['stopping a teacher', { 'users/teacher': { active: false } }, ''],
    ['making an administrator', { 'users/an': { role: 'admin' } }, ''],
    ['unlocking a sign-in', { 'users/locked': { authDisabled: false } }, ''],
    ["a class's room", { 'classes/A': { room: '201' } }, 'admin'],
    ["a class's teachers", { 'classes/A': { staffUids: [] } }, ''],
    ['an enrolment', { 'enrollments/A_left': { status: 'active' } }, ''],
    ['a family link', { 'familyLinks/unlinked_an': { status: 'active', byUid: me } }, 'admin'],
    ['attendance', { 'attendance/A_1_an': { status: 'late', byUid: me } }, 'admin teacher'],
    ["attendance in another's name", { 'attendance/A_1_an': { byUid: 'coming' } }, ''],
    ['attendance moved to another class', { 'attendance/A_1_an': { classId: 'B', byUid: me } }, ''],
    ["a log in another class's place", { 'sessionLogs/B_1': { classId: 'A', byUid: me } }, ''],
    ['removing attendance', { 'attendance/A_1_an': null }, ''],
    ['the next version of work', handIn({}), 'an'],
    ['a version out of turn', handIn({}, 'essay_an', 3), ''],
    ['work dated back', handIn({ submittedAt: new Timestamp(0) }), ''],
    ['work that brings its own time along', handIn({ submittedAtMs: 0 }), ''],
    ['work whose text is none', handIn({ text: { toString: 1 } }), ''],
    ["work with another's file", handIn({ storagePath: 'work/A/essay/binh/a/t1/x.txt' }), ''],
    ['work for a draft', handIn({ assignmentId: 'draft' }, 'draft_an', 1), ''],
    ["work in a parent's own name", handIn({ studentUid: 'mother' }, 'essay_mother', 1), ''],
    ['work after leaving', handIn({ studentUid: 'left' }, 'essay_left', 1), ''],
    ['work without its history', { 'submissions/essay_an': { version: 2, submittedAt: time } }, ''],
    ['a grade', { 'grades/essay_an': { score: 9, byUid: me } }, 'admin teacher'],
    ['a grade of another version', { 'grades/essay_an': { version: 2, byUid: me } }, ''],
    ['an audit entry', { 'auditLog/e2': { action: 'setRole', byUid: me, at: time } }, 'admin'],
    ['an audit entry dated back', { 'auditLog/e2': { action: 'setRole', byUid: me, at: 0 } }, ''],
    ['an audit entry with two times', { 'auditLog/e2': { byUid: me, at: time, atMs: 0 } }, ''],
    ['rewriting the audit log', { 'auditLog/e1': { byUid: me, at: time } }, ''],
    ['an audit entry sent twice', { 'auditLog/just': { at: time } }, 'admin'],
    ['a fresh audit entry reworded', { 'auditLog/just': { action: 'classUpdate', at: time } }, ''],
    [
      "a material's file",
      { 'materials/slides': { storagePath: 'enrolled/A/slides/a', byUid: me } },
      'admin teacher',
    ],
    ["another class's file", { 'materials/slides': { storagePath: 'answers/B/key/a', byUid: me } }, 'admin'],
    ['the website', { 'siteContent/news__draft': { status: 'published', byUid: me } }, 'admin'],
    ['an aggregate', { 'aggClassSeats/A': { active: 0 } }, ''],
  ])('%s', (_, patches, writers) => {
    const allowed = whoMay((who, uid) => {
      const afterCommit = (path: string) => {
        const patch = patches[path];
        if (patch === undefined) return centre[path];
        return patch ? { ...centre[path], ...patch, ...(patch.byUid === me && { byUid: uid }) } : undefined;
      };
      return Object.keys(patches).every((path) => mayWrite(who, path, afterCommit, time));
    });
    expect(allowed).toBe(writers);
  });
});

test.each([
  ['enrolled/A/slides/a.pdf', 'admin teacher', 'admin teacher'],
  ['answers/B/key/a.pdf', 'admin former', 'admin former'],
  ['draft/plan/a.pdf', 'admin teacher', 'admin'],
  ['personal/A/an/report/a.pdf', 'admin teacher an mother', 'admin teacher'],
  ['personal/A/an/unsent/a.pdf', 'admin teacher', 'admin teacher'],
  ['work/A/essay/an/a/t1/a.pdf', 'admin teacher an mother', 'an'],
  ['work/A/essay/mother/a/t1/a.pdf', 'admin teacher', ''],
  ['work/A/draft/an/a/t1/a.pdf', 'admin teacher an mother', ''],
  ['certificates/c1/v2/a.pdf', 'admin former an mother', ''],
  ['certificates/older/a.pdf', 'admin teacher an mother', ''],
  ['certificates/revoked/a.pdf', 'admin teacher', ''],
  ['certificates/c1/v1/a.pdf', 'admin', ''],
  ['site/news/open/a.pdf', all, 'admin'],
  ['site/news/draft/a.pdf', 'admin', 'admin'],
  ['constructor/a.pdf', 'admin', ''],
])('the file %s is read by: %s; written by: %s', (path, readers, writers) => {
  const file = { path, bytes: new Uint8Array(1), contentType: 'application/pdf' };
  expect(whoMay((who) => mayReadFile(who, path))).toBe(readers);
  expect(whoMay((who) => mayWriteFile(who, file, false))).toBe(writers);
});

test.each([
  ['work that is there already', 'work/A/essay/an/a/t1/a.pdf', 'application/pdf', 1, true],
  ['a picture that can run', 'site/news/open/a.svg', 'image/svg+xml', 1, false],
  ['a picture of more than 5 MB', 'site/news/open/a.png', 'image/png', 5 * 1024 * 1024 + 1, false],
])('nobody uploads %s', (_, path, contentType, size, exists) => {
  expect(whoMay((who) => mayWriteFile(who, { path, bytes: new Uint8Array(size), contentType }, exists))).toBe(
    '',
  );
});
