/*
 * Checks what the phone lets a substitute teacher read and record, next to what class teachers, an
 * admin, learners and parents get. Most cases sign a demo user in through `phoneOf`, write rows
 * straight into the core to set the scene, and then ask the provider's operations. Since the
 * operations look rights up anew, a row written halfway through a test changes the next answer.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { phoneOf } from '../../../../test/fixtures/phone-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import type { Core } from '../core/core';

beforeAll(() => loadScripts('cert-ops', 'schedule-ops', 'materials'));

const ids = (rows: readonly { readonly id: string }[]) => rows.map((row) => row.id);

/**
 * Released, unnumbered and open to the whole class by default. `more` is spread last, so a case
 * overrides just the field it is about.
 */
const material = (more: object) => ({
  title: 'Phiếu',
  kind: 'worksheet',
  classId: 'KID-01',
  programId: 'P04',
  status: 'published',
  visibility: 'enrolled',
  ...more,
});

/** demo-gv stands in for one session of KID-01, about the third content. */
function substitute(core: Core) {
  // `k-sub` copies `k-today`, so the two differ in teacher and content while the class is the
  // same. Of the materials, three should open to the substitute; `k-4`, `k-draft` and `k-own` each
  // break one condition: lesson number, release, or not being personal.
  core.commit([
    {
      collection: 'sessions',
      key: 'k-sub',
      record: { ...core.doc('sessions', 'k-today'), staffUid: 'demo-gv', contentSessionNo: 3 },
    },
    { collection: 'materials', key: 'k-3', record: material({ sessionNo: 3 }) },
    {
      collection: 'materials',
      key: 'k-answers',
      record: material({ sessionNo: 3, kind: 'answerKey', visibility: 'teacher' }),
    },
    { collection: 'materials', key: 'k-all', record: material({ sessionNo: null }) },
    { collection: 'materials', key: 'k-4', record: material({ sessionNo: 4 }) },
    { collection: 'materials', key: 'k-draft', record: material({ sessionNo: 3, status: 'draft' }) },
    { collection: 'materials', key: 'k-own', record: material({ sessionNo: 3, studentUid: 'hv-chi' }) },
  ]);
}

async function substituteTeacher() {
  const centre = await phoneOf('demo-gv');
  substitute(centre.core);
  return centre;
}

test('a substitute sees the session and what belongs to it, not the class', async () => {
  const { core, data } = await substituteTeacher();
  // `sessionOnly` marks the class that is listed merely because of the substituted session.
  expect((await data.myClasses()).map((row) => [row.id, Reflect.get(row, 'sessionOnly')])).toEqual([
    ['WAY-01', undefined],
    ['KID-01', true],
  ]);
  expect(await data.sessionById('k-sub')).toMatchObject({ classId: 'KID-01' });
  // Same class, but another teacher's session, so it stays closed.
  expect(await data.sessionById('k-today')).toBeNull();
  expect(ids(await data.listSessionsRange('', '', ['KID-01']))).toEqual(['k-sub']);
  // The answer key is released and belongs to lesson 3, so it opens; `k-all` has no lesson number
  // and opens with any session of the class.
  expect(ids(await data.listMaterials({ classId: 'KID-01' }))).toEqual(['k-3', 'k-answers', 'k-all']);
  expect(await data.listMaterials({ classId: 'KID-01', programId: 'P16' })).toEqual([]);
  expect(await data.listGrades({ classId: 'KID-01' })).toEqual([]);
  // The substitute gets the active enrolments of the class, with the same list as `current` and
  // `all`.
  const learners = [
    { uid: 'demo-hv-b', name: 'Trần Bình', enrollId: 'KID-01_demo-hv-b', status: 'active' },
    { uid: 'hv-chi', name: 'Nguyễn Chi', enrollId: 'KID-01_hv-chi', status: 'active' },
  ];
  expect(await data.rosterForSession('k-sub')).toEqual({ current: learners, all: learners });
  await expect(data.rosterForSession('k-today')).rejects.toMatchObject({
    code: 'demo-only',
    message: 'Không có quyền buổi học.',
  });
  // `done` and `total` stay null and the substitute is the one teacher named, because progress
  // belongs to the class and not to the session.
  const alone = {
    classId: 'KID-01',
    done: null,
    total: null,
    teachers: [{ uid: 'demo-gv', name: 'Lê Thu Giang' }],
  };
  expect(await data.mobileClassSummary('KID-01')).toEqual(alone);

  // Cancelling closes the materials but leaves the class in the list and its summary readable,
  // since those two go by assignment alone.
  core.write('sessions', 'k-sub', { status: 'cancelled' });
  expect(ids(await data.myClasses())).toEqual(['WAY-01', 'KID-01']);
  expect(await data.mobileClassSummary('KID-01')).toEqual(alone);
  expect(await data.listMaterials({ classId: 'KID-01' })).toEqual([]);
});

test('filters still hold for the teacher’s own classes', async () => {
  const { data } = await phoneOf('demo-gv');
  expect(ids(await unchecked(data).listMaterials({ classId: 'WAY-01', kind: 'answerKey' }))).toEqual([
    'm-answers',
  ]);
});

test('a substitute records the one session, for learners who are in the class', async () => {
  // The number 3 passed below is the content of `k-sub`, which is what the write compares with,
  // not a place in the calendar.
  const { core, data } = await substituteTeacher();
  const own = { sessionId: 'k-sub' };
  const attendance = await data.saveAttendance('KID-01', 3, 'hv-chi', { ...own, status: 'Có mặt' });
  expect(attendance).toMatchObject({
    id: 'KID-01_3_hv-chi',
    sessionNo: 3,
    studentUid: 'hv-chi',
    status: 'Có mặt',
  });
  expect(attendance.atMs).toBe(core.environment.now());
  // The number arrives as text here and is read back as a number in the next step; both must find
  // the same log.
  await data.saveSessionLog('KID-01', '3', { ...own, taught: 'Màu sắc' });
  expect(await data.sessionLog('KID-01', 3, own)).toMatchObject({ id: 'KID-01_3', taught: 'Màu sắc' });
  expect(Object.keys(await data.attendanceOf('KID-01', 3, own))).toEqual(['hv-chi']);
  // A session that is not the substitute's own, or no session at all, gives an empty answer
  // instead of an error.
  expect(await data.sessionLog('KID-01', 3, { sessionId: 'k-today' })).toBeNull();
  expect(await data.attendanceOf('KID-01', 3)).toEqual({});

  const refused = 'Không có quyền ghi nhận buổi học này.';
  const save = (sessionNo: number, uid: string, sessionId: string) =>
    data.saveAttendance('KID-01', sessionNo, uid, { sessionId, status: 'Vắng' });
  // One condition fails at a time: the content is 4 instead of 3, the session is another
  // teacher's, the learner is not in the class, and the payload names no session.
  await expect(save(4, 'hv-chi', 'k-sub')).rejects.toThrow(refused);
  await expect(save(3, 'hv-chi', 'k-today')).rejects.toThrow(refused);
  await expect(save(3, 'demo-hv-a', 'k-sub')).rejects.toThrow('Học viên không còn ghi danh lớp.');
  await expect(data.saveSessionLog('KID-01', 3, { taught: 'Khác' })).rejects.toThrow(refused);

  // The save has passed its first check and is waiting when the session goes to another teacher.
  // The second check must then stop it, so the earlier attendance is still there at the end.
  const late = save(3, 'hv-chi', 'k-sub');
  core.write('sessions', 'k-sub', { staffUid: 'gv-hai' });
  await expect(late).rejects.toHaveProperty('code', 'stale');
  expect(core.store.get('attendance', 'KID-01_3_hv-chi')?.status).toBe('Có mặt');
});

test('the summary of a class names who teaches it', async () => {
  const { core, data, signIn } = await phoneOf('demo-admin');
  substitute(core);
  // Progress kept as text is not taken for a number, so `done` comes out as null.
  core.write('classes', 'KID-01', { done: '5' });
  // No user has this uid, so the session adds no teacher to the summary.
  core.write('sessions', 'k-old', { staffUid: 'gone' });
  expect(await data.mobileClassSummary('KID-01')).toEqual({
    classId: 'KID-01',
    done: null,
    total: 24,
    teachers: [
      { uid: 'gv-hai', name: 'Phạm Hải' },
      { uid: 'demo-gv', name: 'Lê Thu Giang' },
    ],
  });
  // An admin passes the rights check even for an unknown class and so learns that it is gone; the
  // learner below is turned away before that.
  await expect(data.mobileClassSummary('gone')).rejects.toThrow('Lớp không còn tồn tại.');
  await signIn('demo-hv-a');
  await expect(data.mobileClassSummary('KID-01')).rejects.toThrow('Không có quyền lớp.');
  await expect(data.rosterForSession('s-today')).rejects.toThrow('Không có quyền buổi học.');
});

test('a session has the standard content of its lesson, a make-up that of the session that it makes up', async () => {
  const { core, data } = await phoneOf('demo-gv');
  // The standard is stored under the id of the session that `makeup1` replaces, and carries no
  // lesson number, so it can be found by that id alone.
  core.write('programs/P16/sessionStandards', 's-cancelled', { title: 'Thời tiết' });
  expect(await data.readSessionStandard('WAY-01', 'makeup1')).toMatchObject({ title: 'Thời tiết' });
  expect(await data.readSessionStandard('WAY-01', 's-today')).toBeNull();
  // This id is no session's, so `s-today` reaches the standard through lesson number 3.
  core.write('programs/P16/sessionStandards', 'P16_demo_3', { sessionNo: 3, content: { sb: 'Nghe' } });
  expect(await data.readSessionStandard('WAY-01', 's-today')).toMatchObject({ content: { sb: 'Nghe' } });
  // One session exists in another class and one does not exist; the refusal is the same for both.
  for (const sessionId of ['k-today', 'gone']) {
    await expect(data.readSessionStandard('WAY-01', sessionId)).rejects.toThrow('Không có quyền buổi học.');
  }
});

test('a parent sees only the materials of the child in view', async () => {
  const { core, data } = await phoneOf('demo-ph');
  const report = (studentUid: string) => ({
    ...material({ classId: 'WAY-01', kind: 'progressReport', visibility: 'personal' }),
    studentUid,
  });
  // Two reports belong to one child each. The third names nobody and must not show up for either.
  core.write('materials', 'r-a', report('demo-hv-a'));
  core.write('materials', 'r-b', report('demo-hv-b'));
  core.write('materials', 'r-nobody', report(''));
  // KID-01 is a class of the second child only, so this material appears after the switch.
  core.write('materials', 'k-all', material({}));
  const seen = async () => ids(await data.listMaterials());
  expect(await seen()).toEqual(['m-greetings', 'm-link', 'r-a']);
  await data.selectChild('demo-hv-b');
  expect(await seen()).toEqual(['m-greetings', 'm-link', 'r-b', 'k-all']);
  // Once the link is revoked even the materials of the whole class are gone, although that child
  // is still selected.
  core.write('familyLinks', 'demo-ph_demo-hv-b', { status: 'revoked' });
  expect(await seen()).toEqual([]);
});
