/** The server by its protocol. It stands on the built site, so its tests run with the journeys. */
import { readFileSync } from 'node:fs';
import { request } from 'node:http';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { password } from '../../../demo/settings';
import { tokenFor } from '../../../host/shared-demo/tokens';
import { encoded } from '../../../host/signing';
import type { Unread } from '../../../src/common/record';
import type { CoursePlan, InboxPage, Listing } from '../../../src/provider/shared-demo/protocol';
import { emailOf, type PhoneRole } from '../../support/phone';
import { type SharedServer, sharedServer } from '../../support/shared-server';

const inline = (name: string, bytes: Buffer, type = 'text/plain') => ({
  $file: { name, type, base64: bytes.toString('base64') },
});

const titles = async (demo: SharedServer, role: PhoneRole, child = '') =>
  (await demo.ask<InboxPage>(role, `/notifications?selectedStudentUid=${child}`)).rows.map(
    (row) => row.title,
  );

test('a forged or expired token, or that of a stopped account, gets nothing', async () => {
  const demo = await sharedServer();
  const { key } = JSON.parse(readFileSync(join(demo.folder, 'records.json'), 'utf8'));
  const own = await demo.token('hv');
  const status = async (token: string) => (await demo.send(token, '/state')).status;
  const forged = `${encoded({ uid: 'demo-admin', expiresAtMs: Date.now() * 2 })}.${own.split('.')[1]}`;
  const refused = [
    '',
    'x',
    '.',
    forged,
    tokenFor('another key', 'demo-admin'),
    tokenFor(key, 'demo-admin', 0),
  ];
  expect(await Promise.all(refused.map(status))).toEqual(refused.map(() => 401));
  expect(await status(tokenFor(key, 'demo-admin'))).toBe(200);
  expect((await demo.send('', '/login', { email: emailOf('hv'), password: 'sai' })).status).toBe(401);

  await demo.restart();
  expect(await status(own)).toBe(200);
  await demo.write('admin', 'adminUpdateUser', 'demo-hv-a', { active: false });
  expect(await status(own)).toBe(401);
  expect((await demo.send('', '/login', { email: emailOf('hv'), password })).status).toBe(401);
});

test('a foreign page that points its name at this machine cannot sign in', async () => {
  const { origin } = await sharedServer();
  const statusAs = (host: string) =>
    new Promise((resolve) =>
      request(`${origin}/shared-demo/login`, { method: 'POST', headers: { host } }, (response) =>
        resolve(response.resume().statusCode),
      ).end(JSON.stringify({ email: emailOf('admin'), password })),
    );
  const hosts = ['localhost.example', 'localhost:8080', '10.0.2.2:8080'];
  expect(await Promise.all(hosts.map(statusAs))).toEqual([403, 200, 200]);
});

test('a write is refused only for a record that another has changed since', async () => {
  const demo = await sharedServer();
  await demo.write('admin', 'setClassCapacity', 'THRE-02', 3);
  const { revision } = await demo.state();
  const op = async (role: PhoneRole, method: string, ...args: unknown[]) => {
    const response = await demo.send(await demo.token(role), '/op', { revision, method, args });
    const { error = '', conflicts } = await response.json();
    return [response.status, conflicts ?? error];
  };
  const mark = (studentUid: string, score: number) => ({
    assignmentId: 'way-thu-moi',
    studentUid,
    version: 1,
    score,
  });
  expect(await op('gv', 'saveGrade', mark('demo-hv-a', 7))).toEqual([200, '']);
  expect(await op('admin', 'saveGrade', mark('demo-hv-b', 8))).toEqual([200, '']);
  expect(await op('admin', 'saveGrade', mark('demo-hv-a', 8))).toEqual([
    409,
    ['grades/way-thu-moi_demo-hv-a'],
  ]);
  // Both add to the class's list of learners. The last seat goes to the first.
  expect(await op('admin', 'enrollStudent', 'THRE-02', 'demo-hv-a')).toEqual([200, '']);
  expect(await op('admin', 'enrollStudent', 'THRE-02', 'demo-hv-b')).toEqual([400, 'Lớp đã đủ sức chứa.']);
  expect(await op('admin', 'setClassCapacity', 'THRE-02', 4)).toEqual([200, '']);
  expect(await op('admin', 'enrollStudent', 'THRE-02', 'demo-hv-b')).toEqual([200, '']);
  const { classes, grades } = (await demo.state()).collections;
  expect(classes?.['THRE-02']?.studentUids).toEqual(expect.arrayContaining(['demo-hv-a', 'demo-hv-b']));
  expect(grades?.['way-thu-moi_demo-hv-a']?.score).toBe(7);
});

test('a write that comes again is answered as before', async () => {
  const demo = await sharedServer();
  const { revision } = await demo.state();
  const [before] = [Object.keys((await demo.state()).collections.assignments ?? {})];
  const save = (role: PhoneRole, title: string, operation: object) => {
    const args = [{ classId: 'WAY-01', title, maxScore: 10 }];
    return demo.ask(role, '/op', { revision, method: 'saveAssignment', args, ...operation });
  };
  const made = async () => {
    const { assignments = {} } = (await demo.state()).collections;
    return Object.entries(assignments).flatMap(([id, { title }]) => (before.includes(id) ? [] : title));
  };
  const first = await save('gv', 'Thu', { opId: 'page.1' });
  await demo.restart();
  expect((await save('gv', 'Thu', { opId: 'page.1' })).result).toEqual(first.result);
  expect(await made()).toEqual(['Thu']);
  // Another account's ids are its own.
  await save('admin', 'Văn phòng', { opId: 'page.1' });
  expect(await made()).toEqual(['Thu', 'Văn phòng']);
  await expect(save('gv', 'Thư', { opId: '../x y' })).rejects.toThrow(/^400/);

  // Corrected after its answer was lost: what has arrived stands, and what is still on its way comes too late.
  expect((await save('gv', 'Thu', { opId: 'page.1', recalled: true })).result).toEqual(first.result);
  for (const recalled of [true, undefined]) {
    await expect(save('gv', 'Thu muon', { opId: 'page.2', recalled })).rejects.toThrow(/^404/);
  }
  expect(await made()).toEqual(['Thu', 'Văn phòng']);
});

test('of two writes to one record one is made, and a refused one changes nothing', async () => {
  const demo = await sharedServer();
  const { revision } = await demo.state();
  const token = await demo.token('admin');
  const capacity = (seats: number) =>
    demo.send(token, '/op', { revision, method: 'setClassCapacity', args: ['WAY-01', seats] });
  const answers = await Promise.all([capacity(30), capacity(31)]);
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 409]);
  expect(await demo.ask('hv', `/state?revision=${revision + 1}`)).toEqual({ unchanged: true });

  const before = await demo.state();
  const refusals: [PhoneRole, string, ...unknown[]][] = [
    ['hv', 'setRole', 'demo-hv-a', 'admin'],
    ['gv', 'publishMaterial', 'm-ka-90-1-1', false],
    ['gv', 'saveAssignment', { classId: 'WAY-01', title: 'x', maxScore: 10, byUid: { toString: 1 } }],
    ['hv', 'submitWork', { classId: 'WAY-01', assignmentId: 'way-thu-moi' }, { name: 'a.txt', size: 1 }],
    ['admin', 'listPeople'],
    ['admin', 'setPrototypeOf'],
    ['gv', 'saveMaterial', { classId: 'WAY-01' }, inline('a.txt', Buffer.alloc(512 * 1024 + 1))],
    ['gv', 'saveAssignment', { classId: 'WAY-01', title: 'x'.repeat(3_000_000) }],
  ];
  for (const [role, method, ...args] of refusals) {
    await expect(demo.write(role, method, ...args), method).rejects.toThrow(/^400 /);
  }
  expect(await demo.state()).toEqual(before);
});

test('a file goes only to whom its record opens', async () => {
  const demo = await sharedServer();
  const work = { classId: 'WAY-01', title: 'Thư', maxScore: 10, status: 'published' };
  const { id: assignmentId } = await demo.write('gv', 'saveAssignment', work);
  const handIn = { assignmentId, classId: 'WAY-01' };
  await demo.write('hv', 'submitWork', handIn, inline('thu.txt', Buffer.from('Dear Ngan')));
  const personal = {
    classId: 'WAY-01',
    title: 'Riêng',
    kind: 'progressReport',
    programId: 'P16',
    visibility: 'personal',
    studentUid: 'hv-01',
  };
  const ofOtherFamily = await demo.write(
    'gv',
    'saveMaterial',
    personal,
    inline('a.txt', Buffer.from('riêng')),
  );
  await demo.write('gv', 'publishMaterial', ofOtherFamily.id, true);
  await demo.restart();

  const read = async (role: PhoneRole, path: unknown, child = '') => {
    const query = new URLSearchParams({ path: String(path), selectedStudentUid: child });
    const response = await demo.send(await demo.token(role), `/file?${query}`);
    return response.ok ? response.text() : response.status;
  };
  const handedIn = (await demo.state()).collections.submissions?.[`${assignmentId}_demo-hv-a`]?.storagePath;
  const roles = ['hv', 'gv', 'hvB', 'ph'] as const;
  expect(await Promise.all(roles.map((role) => read(role, handedIn)))).toEqual([
    'Dear Ngan',
    'Dear Ngan',
    403,
    403,
  ]);
  expect(await Promise.all(roles.map((role) => read(role, ofOtherFamily.storagePath, 'hv-01')))).toEqual([
    403,
    'riêng',
    403,
    403,
  ]);
  expect(await read('admin', '../records.json')).toBe(403);
  await expect(demo.ask('ph', '/notifications?selectedStudentUid=hv-01')).rejects.toThrow(/^403/);
  await expect(demo.ask('hv', '/course-library')).rejects.toThrow(/^403/);
});

test('a certificate gets its file and is published, with a restart in between', async () => {
  const demo = await sharedServer();
  const { certificates = {} } = (await demo.state()).collections;
  const [certId, draft] = Object.entries(certificates).find(([, row]) => row.status === 'draft') ?? [];
  const file = inline('a.pdf', Buffer.from('%PDF-1.4'), 'application/pdf');
  const uploadPath = await demo.write('admin', 'certUpload', certId, file);
  const version = Number(draft?.fileVersion ?? 0) + 1;
  await demo.write('admin', 'certAttach', { certId, uploadPath, version, opId: 'attach' });
  await demo.restart();
  expect(await demo.write('admin', 'certPublish', { certId, opId: 'publish' })).toEqual({ ok: true });
});

test('an upload takes its own parts, in order and no more than it announced', async () => {
  const demo = await sharedServer();
  const source = { programId: 'P16', sessionNo: 3, rightsConfirmed: true, name: 'bài.txt', size: 6 };
  const unfit = [
    { size: 0 },
    { size: 100 * 1024 * 1024 + 1 },
    { name: 'a.html' },
    { rightsConfirmed: 1 },
    { programId: 'P01' },
  ];
  for (const change of unfit) {
    await expect(demo.ask('gv', '/course-source-start', { ...source, ...change })).rejects.toThrow(/^40[03]/);
  }
  const { id } = await demo.ask('gv', '/course-source-start', source);
  const part = (role: PhoneRole, offset: number, content: string) =>
    demo.ask(role, '/material-upload-chunk', new Blob([content]), {
      'x-upload-id': id,
      'x-upload-offset': offset,
    });
  expect(await part('gv', 0, 'abc')).toEqual({ offset: 3 });
  // Its answer was lost.
  expect(await part('gv', 0, 'abc')).toEqual({ offset: 3 });
  await expect(part('gv', 0, 'ab')).rejects.toThrow(/^400/);
  await expect(part('gv', 3, 'defg')).rejects.toThrow(/^400/);
  await expect(part('admin', 3, 'def')).rejects.toThrow(/^404/);
  await expect(demo.ask('gv', '/course-source-commit', { id })).rejects.toThrow('Cloud chưa nhận đủ tệp.');
  await part('gv', 3, 'def');
  const item = await demo.ask('gv', '/course-source-commit', { id });
  expect((await demo.ask<Listing>('gv', '/course-library?programId=P16&sessionNo=3&q=bai')).items).toEqual([
    item,
  ]);
});

test('a built course reaches a class as it was published, without what is for teachers', async () => {
  const demo = await sharedServer();
  const programId = `C-${crypto.randomUUID()}`;
  const course = { programId, name: 'Giao tiếp', sessions: 30 };
  await expect(demo.ask('gv', '/course-create', course)).rejects.toThrow(/^403/);
  await demo.ask('admin', '/course-create', course);
  await demo.ask('admin', '/course-create', course);
  const { courses, sessions } = await demo.ask<Listing>('gv', `/course-library?programId=${programId}`);
  expect(courses.filter(({ custom }) => custom)).toEqual([
    { programId, name: 'Giao tiếp', sourceSessions: 30, custom: true, readOnly: true },
  ]);
  expect(sessions).toHaveLength(30);

  const { id: classId } = await demo.write('admin', 'createClass', { code: 'GT-01', programId, capacity: 5 });
  await demo.write('admin', 'enrollStudent', classId, 'demo-hv-a');
  const lesson = { programId, sessionNo: 31 };
  const { id } = await demo.ask('admin', '/course-source-start', {
    ...lesson,
    rightsConfirmed: true,
    name: 'a.txt',
    size: 1,
  });
  await demo.ask('admin', '/material-upload-chunk', new Blob(['a']), {
    'x-upload-id': id,
    'x-upload-offset': 0,
  });
  const { id: assetId } = await demo.ask('admin', '/course-source-commit', { id });
  const activity = {
    id: 'a1',
    title: 'Đọc',
    type: 'reading',
    instruction: '',
    audience: 'learner',
    assetIds: [assetId],
  };
  const activities = [activity, { ...activity, id: 'a2', title: 'Đáp án', audience: 'teacher' }];
  const plan = await demo.ask<CoursePlan>('admin', '/course-plan-save', {
    ...lesson,
    revision: 0,
    title: 'Chào hỏi',
    activities,
  });
  await expect(demo.ask('admin', '/course-plan-save', { ...plan, revision: 0 })).rejects.toThrow(/^409/);
  await demo.ask('admin', '/course-plan-publish', { ...lesson, revision: 1, classId });
  await demo.ask('admin', '/course-plan-save', { ...plan, title: 'Còn đang soạn' });
  const draft = await demo.commit('admin', '/material-library-draft', {
    ...lesson,
    classId,
    assetId,
    title: 'Đọc',
    kind: 'worksheet',
  });

  const seenBy = async (role: PhoneRole) =>
    (await demo.ask(role, `/class-lesson-plan?classId=${classId}&sessionNo=31`)).plan;
  const shown = (materialIds: unknown[]) => ({
    title: 'Chào hỏi',
    objective: '',
    guidance: '',
    activities: [{ title: 'Đọc', instruction: '', materialIds }],
  });
  expect(await seenBy('hv')).toEqual(shown([]));
  await demo.write('admin', 'publishMaterial', draft.id, true);
  await demo.restart();
  expect([await seenBy('hv'), await seenBy('hvB'), await seenBy('gv')]).toEqual([
    shown([draft.id]),
    null,
    null,
  ]);
  expect(await titles(demo, 'hv')).toEqual(['Học liệu mới', 'Lộ trình buổi học mới']);
  expect(await titles(demo, 'hvB')).toEqual([]);
});

test('a set is drafted whole or not at all, once, and with its transcript', async () => {
  const demo = await sharedServer();
  const lesson = { programId: 'P06', sessionNo: 22, classId: 'A3-02' };
  const { items = [] } = await demo.ask<Listing>('admin', '/course-library?programId=P06&sessionNo=22');
  const held = Object.values((await demo.state()).collections.materials ?? {});
  const tracks = held.filter(
    (row) => row.classId === 'A3-90' && /^Movers 2 · Test 1 · /.test(String(row.title)),
  );
  const assetIds = tracks.map(({ sourceId }) => sourceId);
  expect(items.length).toBeGreaterThan(0);
  const draft = (ids: unknown[]) =>
    demo.commit<Unread[]>('admin', '/material-library-draft', {
      ...lesson,
      assetIds: ids,
      kind: 'slide',
      title: 'Test',
    });

  await expect(draft([...assetIds, 'gone'])).rejects.toThrow(/^404/);
  await demo.write('admin', 'setClassCapacity', 'WAY-01', 30);
  expect(Object.values((await demo.state()).collections.materials ?? {})).toEqual(held);

  const rows = await draft(assetIds);
  const copied = ({ sourceId, fileName, fileSize, sha256, contentType, cloudStored }: Unread) => [
    sourceId,
    fileName,
    fileSize,
    sha256,
    contentType,
    cloudStored,
  ];
  const transcript = held.filter((row) => row.fileName === 'Movers_2_Test_1_transcript.txt');
  expect(rows.map(copied)).toEqual(expect.arrayContaining([...tracks, ...transcript].map(copied)));
  expect(await draft(assetIds)).toEqual(rows);

  await demo.commit('admin', '/material-library-publish-set', {
    ...lesson,
    ids: rows.slice(0, tracks.length).map(({ id }) => id),
  });
  const { materials = {} } = (await demo.state()).collections;
  expect(rows.map(({ id }) => materials[String(id)]?.status)).toEqual(rows.map(() => 'published'));
});

test('a notification is read inbox by inbox, and goes with its record', async () => {
  const demo = await sharedServer();
  const grade = { assignmentId: 'way-thu-moi', studentUid: 'demo-hv-a', version: 1, score: 7 };
  await demo.write('gv', 'saveGrade', grade, true);
  const mark = ['Đã có điểm và nhận xét'];
  expect([await titles(demo, 'ph', 'demo-hv-a'), await titles(demo, 'ph', 'demo-hv-b')]).toEqual([mark, []]);

  const { rows } = await demo.ask<InboxPage>('hv', '/notifications');
  await demo.ask('hv', '/notification-read', { ids: rows.map(({ id }) => id) });
  expect(await demo.ask('hv', '/notifications?unread=true')).toMatchObject({ unread: 0, total: 1, rows: [] });
  expect(await demo.ask('ph', '/notifications?selectedStudentUid=demo-hv-a')).toMatchObject({ unread: 1 });
  expect(await demo.ask('hvB', `/notifications?eventId=${rows[0]?.id}`)).toMatchObject({ rows: [] });

  await demo.write('gv', 'saveGrade', grade, false);
  expect(await titles(demo, 'hv')).toEqual([]);
});
