import { describe, expect, test } from 'vitest';
import type { DataOperations, Provider, ProviderState } from '../../src/provider/contract';
import type { Role } from '../../src/records';

/** Gives a fresh provider over the small centre of `local/fixture.ts`, with nobody signed in. */
export type CreateProvider = () => Provider | Promise<Provider>;

type Uid = 'demo-admin' | 'demo-gv' | 'demo-hv-a' | 'demo-hv-b' | 'demo-ph';

async function signIn(provider: Provider, uid: Uid): Promise<DataOperations> {
  const account = provider.seedAccounts.find((row) => row.uid === uid);
  await provider.signIn(account?.email ?? '', provider.seedPassword);
  return provider.data;
}

const ids = (rows: readonly { readonly id?: string }[]) => rows.map((row) => row.id).sort();

/** What every provider of the system does, also one that only reads. */
export function describeProvider(name: string, create: CreateProvider): void {
  describe(`${name}: the provider object`, () => {
    test('signs in and out and tells its listeners', async () => {
      const provider = await create();
      const heard: (readonly [ProviderState['status'], string | undefined])[] = [];
      const stop = provider.subscribe(({ status, user }) => heard.push([status, user?.uid]));
      expect(heard).toEqual([['anon', undefined]]);

      await signIn(provider, 'demo-gv');
      expect(provider.state).toMatchObject({
        status: 'signed',
        error: '',
        user: { uid: 'demo-gv', role: 'gv', name: 'Lê Thu Giang', roleLabel: 'Giáo viên' },
      });
      expect(provider.state.user).not.toHaveProperty('password');
      expect(heard.at(-1)).toEqual(['signed', 'demo-gv']);

      stop();
      stop();
      const last = heard.length;
      await provider.signOut();
      expect(provider.state).toMatchObject({ status: 'anon', user: null });
      expect(heard).toHaveLength(last);
    });

    test('refuses a wrong password and says why', async () => {
      const provider = await create();
      const [account] = provider.seedAccounts;
      const refused = provider.signIn(account?.email ?? '', provider.seedPassword.toUpperCase());
      await expect(refused).rejects.toMatchObject({
        code: expect.any(String),
        message: expect.stringMatching(/./),
      });
      expect(provider.state).toMatchObject({ status: 'anon', user: null });
    });

    test('opens to each role its pages, and the website to all', async () => {
      const provider = await create();
      const open = () => Object.keys(provider.pageRoles).filter((page) => provider.can(page));
      expect(Object.keys(provider.pageRoles)).toHaveLength(23);
      expect([open(), provider.can('contact'), provider.isProtected('contact')]).toEqual([[], true, false]);
      expect([provider.can('constructor'), provider.isProtected('adminRoles')]).toEqual([true, true]);

      const family = ['lmsProgress', 'lmsPath', 'lmsLevel', 'adminSchedule'];
      const teaching = ['lmsLesson', 'gvHome', 'gvClass', 'gvSession', 'adminMaterials'];
      const pages: readonly (readonly [Uid, readonly string[]])[] = [
        ['demo-hv-a', ['lms', 'lmsCourses', 'lmsLesson', ...family]],
        ['demo-ph', ['phHome', ...family]],
        ['demo-gv', [...teaching, ...family]],
        ['demo-admin', Object.keys(provider.pageRoles)],
      ];
      for (const [uid, expected] of pages) {
        await signIn(provider, uid);
        expect(open().sort()).toEqual([...expected].sort());
      }
      expect(provider.knownRoles).toEqual(['hv', 'ph', 'gv', 'admin'] satisfies Role[]);
    });

    test('the table of operations can be awaited and its members replaced', async () => {
      const provider = await create();
      expect(await Promise.resolve(provider.data)).toBe(provider.data);
      const myClasses = async () => [{ id: 'mine' }];
      Object.assign(provider.data, { myClasses });
      expect(await provider.data.myClasses()).toEqual([{ id: 'mine' }]);
      expect(Object.keys(provider.data)).toContain('myClasses');
    });
  });

  describe(`${name}: who reads what`, () => {
    const classId = 'WAY-01';
    const everyClass = ['KID-01', 'WAY-01'];
    const published = ['m-archived', 'm-greetings'];
    test.each<
      readonly [Uid, { classes: string[]; assignments: string[]; grades: string[]; materials: string[] }]
    >([
      [
        'demo-admin',
        {
          classes: everyClass,
          assignments: ['a-draft', 'a-letter'],
          grades: ['a-letter_demo-hv-a'],
          materials: ['m-answers', 'm-draft', ...published],
        },
      ],
      [
        'demo-gv',
        {
          classes: ['WAY-01'],
          assignments: ['a-draft', 'a-letter'],
          grades: ['a-letter_demo-hv-a'],
          materials: ['m-answers', 'm-draft', ...published],
        },
      ],
      [
        'demo-hv-a',
        {
          classes: ['WAY-01'],
          assignments: ['a-letter'],
          grades: ['a-letter_demo-hv-a'],
          materials: ['m-greetings'],
        },
      ],
      [
        'demo-hv-b',
        { classes: everyClass, assignments: ['a-letter'], grades: [], materials: ['m-greetings'] },
      ],
      [
        'demo-ph',
        {
          classes: ['WAY-01'],
          assignments: ['a-letter'],
          grades: ['a-letter_demo-hv-a'],
          materials: ['m-greetings'],
        },
      ],
    ])('%s', async (uid, expected) => {
      const data = await signIn(await create(), uid);
      expect({
        classes: ids(await data.myClasses()),
        assignments: ids(await data.listAssignments({ classId })),
        grades: ids(await data.listGrades({ classId })),
        materials: ids(await data.listMaterials({ classId })),
      }).toEqual({ ...expected, materials: [...expected.materials].sort() });
    });

    test('learners see that an assignment has a file, and which certificates are theirs', async () => {
      const provider = await create();
      const learner = await signIn(provider, 'demo-hv-a');
      expect(await learner.listAssignments({ classId })).toMatchObject([
        { id: 'a-letter', hasMaterial: true },
      ]);
      expect(ids(await learner.listCertificates({ studentUid: 'demo-hv-a' }))).toEqual(['cert-a']);
      const other = await signIn(provider, 'demo-hv-b');
      // Certificates from before the lifecycle have no status and stay visible.
      expect(ids(await other.listCertificates({ studentUid: 'demo-hv-b' }))).toEqual(['cert-old']);
    });

    test('accounts are for staff; others read their own and their children', async () => {
      const provider = await create();
      const wanted = ['demo-hv-a', 'hv-chi', 'nobody'];
      const learner = await signIn(provider, 'demo-hv-a');
      expect(ids(await learner.usersByIds(wanted))).toEqual(['demo-hv-a']);
      await expect(learner.userOf('hv-chi')).rejects.toHaveProperty('code');
      const parent = await signIn(provider, 'demo-ph');
      expect(ids(await parent.usersByIds(wanted))).toEqual(['demo-hv-a']);
      const teacher = await signIn(provider, 'demo-gv');
      expect(await teacher.usersByIds(wanted)).toEqual([
        {
          id: 'demo-hv-a',
          uid: 'demo-hv-a',
          name: 'Trần An',
          email: 'demo-hv-a@quilo.example',
          role: 'hv',
          active: true,
          classes: ['WAY-01'],
        },
        {
          id: 'hv-chi',
          uid: 'hv-chi',
          name: 'Nguyễn Chi',
          email: 'hv-chi@quilo.example',
          role: 'hv',
          active: true,
          classes: ['KID-01'],
        },
      ]);
    });

    test('a class with its learners, its week and its work', async () => {
      const data = await signIn(await create(), 'demo-admin');
      const current = await data.classRosterPage(classId, 'current', '', null);
      expect(current).toMatchObject({ active: 3, next: null });
      expect(current.rows.map(({ key, name }) => [key, name]).sort()).toEqual([
        ['demo-hv-a', 'Trần An'],
        ['demo-hv-b', 'Trần Bình'],
        ['person:pe-dung', 'Vũ Dung'],
      ]);
      expect((await data.classRosterPage(classId, 'current', 'tran b')).rows).toHaveLength(1);
      expect((await data.classRosterPage(classId, 'history')).rows).toMatchObject([
        { key: 'hv-chi', status: 'withdrawn', enrollId: 'WAY-01_hv-chi' },
      ]);

      const week = await data.listSessionsRange('2026-09-21', '2026-09-27', [classId]);
      expect(ids(week)).toEqual(['makeup1', 's-cancelled', 's-today']);
      expect(await data.classWorkStats(classId, ['a-letter'])).toMatchObject({
        stats: { 'a-letter': { submitted: 1, toGrade: 1, draftGrades: 0, published: 1, missing: 2 } },
      });
      expect(await data.classSeatsFor(['WAY-01', 'KID-01'])).toEqual({ 'WAY-01': 3, 'KID-01': 2 });
    });

    test('the website reads its content before anybody has signed in', async () => {
      const { data } = await create();
      expect(ids(await data.publicSiteContent())).toEqual(['facts__public']);
    });
  });
}

/** What a provider that writes does as well: each change is seen by those whom it concerns, and only by them. */
export function describeWrites(name: string, create: CreateProvider): void {
  describe(`${name}: what one writes and others read`, () => {
    const classId = 'WAY-01';

    test('homework, from the assignment to the grade', async () => {
      const provider = await create();
      const titles = async (data: DataOperations) =>
        (await data.listAssignments({ classId })).map((row) => row.title);

      let teacher = await signIn(provider, 'demo-gv');
      const form = {
        title: 'Bài nghe',
        classId,
        sessionNo: 3,
        maxScore: 10,
        instructions: 'Nghe và trả lời',
      };
      const { id } = await teacher.saveAssignment(form);
      expect(await titles(await signIn(provider, 'demo-hv-b'))).not.toContain('Bài nghe');

      teacher = await signIn(provider, 'demo-gv');
      await teacher.publishAssignment(id, true);
      const learner = await signIn(provider, 'demo-hv-b');
      expect(await titles(learner)).toContain('Bài nghe');
      const work = { assignmentId: id, classId };
      expect(await learner.submitWork({ ...work, text: 'Lần một' })).toMatchObject({ version: 1 });
      expect(await learner.submitWork({ ...work, text: 'Lần hai' })).toMatchObject({ version: 2 });

      teacher = await signIn(provider, 'demo-gv');
      const [submission] = await teacher.listSubmissions({ classId, assignmentId: id });
      expect(submission).toMatchObject({ studentUid: 'demo-hv-b', text: 'Lần hai', version: 2 });
      const earlier = await teacher.listSubmissionVersions({ id: '', ...submission }, { all: true });
      expect(earlier).toMatchObject([{ text: 'Lần một', version: 1 }]);
      const grade = { assignmentId: id, studentUid: 'demo-hv-b', version: 2, score: 8, comment: 'Tốt' };
      await teacher.saveGrade(grade, false);
      const gradesOf = async (uid: Uid) =>
        (await (await signIn(provider, uid)).listGrades({ classId }))
          .filter((row) => row.assignmentId === id)
          .map(({ score, comment }) => ({ score, comment }));
      expect(await gradesOf('demo-hv-b')).toEqual([]);
      await (await signIn(provider, 'demo-gv')).saveGrade(grade, true);
      expect(await gradesOf('demo-hv-b')).toEqual([{ score: 8, comment: 'Tốt' }]);
      expect(await gradesOf('demo-ph')).toEqual([{ score: 8, comment: 'Tốt' }]);
      expect(await gradesOf('demo-hv-a')).toEqual([]);
    });

    test('attendance and the log of a session', async () => {
      const provider = await create();
      const teacher = await signIn(provider, 'demo-gv');
      const sessionId = 's-today';
      await Promise.all(
        ['demo-hv-a', 'demo-hv-b'].map((uid, index) =>
          teacher.saveAttendance(classId, 3, uid, { status: index ? 'Vắng' : 'Có mặt', note: '', sessionId }),
        ),
      );
      await teacher.saveSessionLog(classId, 3, { taught: 'Số đếm', homework: 'Trang 12', sessionId });
      expect(await teacher.attendanceOf(classId, 3)).toMatchObject({
        'demo-hv-a': { status: 'Có mặt', sessionId },
        'demo-hv-b': { status: 'Vắng', sessionId },
      });
      const learner = await signIn(provider, 'demo-hv-a');
      expect(await learner.sessionLog(classId, 3)).toMatchObject({ taught: 'Số đếm', homework: 'Trang 12' });
      await expect(learner.saveSessionLog(classId, 3, { taught: 'Khác' })).rejects.toHaveProperty('code');
    });

    test('a learner joins, leaves and returns', async () => {
      const data = await signIn(await create(), 'demo-admin');
      const roster = async () => (await data.roster('KID-01')).current.map((row) => row.key).sort();
      await data.setClassCapacity('KID-01', 3);
      await data.enrollStudent('KID-01', 'demo-hv-a');
      expect(await roster()).toEqual(['demo-hv-a', 'demo-hv-b', 'hv-chi']);
      await data.unenrollStudent('KID-01', 'demo-hv-a');
      expect(await roster()).toEqual(['demo-hv-b', 'hv-chi']);
      await data.enrollStudent('KID-01', 'demo-hv-a');
      expect(await roster()).toEqual(['demo-hv-a', 'demo-hv-b', 'hv-chi']);
    });

    test('the timetable refuses a clash, and a make-up takes the place of a cancelled session', async () => {
      const data = await signIn(await create(), 'demo-admin');
      const place = { classId, staffUid: 'demo-gv', roomId: 'room-101', start: '18:00', end: '19:30' };
      const clash = data.sessionCreate({ ...place, date: '2026-09-29', opId: 'op-clash' });
      await expect(clash).rejects.toMatchObject({ code: 'failed-precondition', conflicts: ['s-next'] });

      const created = await data.sessionCreate({ ...place, date: '2026-10-06', opId: 'op-create' });
      expect(await data.sessionCreate({ ...place, date: '2026-10-06', opId: 'op-create' })).toEqual(created);
      await data.sessionCancel({ sessionId: created.id, reason: 'Giáo viên ốm', opId: 'op-cancel' });
      const makeup = await data.sessionMakeup({
        ...place,
        fromSessionId: created.id,
        date: '2026-10-07',
        contentSessionNo: 6,
        opId: 'op-makeup',
      });
      expect(makeup.id).toMatch(/^[A-Za-z0-9]+$/);
      expect(await data.sessionById(created.id)).toMatchObject({ status: 'cancelled', makeupBy: makeup.id });
      expect(await data.sessionById(makeup.id)).toMatchObject({ status: 'scheduled', makeupOf: created.id });
    });

    test('a certificate, from the draft to its revocation', async () => {
      const provider = await create();
      let admin = await signIn(provider, 'demo-admin');
      const form = { classId, studentUid: 'demo-hv-a', title: 'Hoàn thành', issuedAt: '2026-09-21' };
      const { certId } = await admin.certSave({ ...form, opId: 'op-save' });
      const file = new File(['%PDF'], 'chung-nhan.pdf', { type: 'application/pdf' });
      const uploadPath = await admin.certUpload(certId, file);
      await admin.certAttach({ certId, uploadPath, version: 1, fileName: file.name, opId: 'op-attach' });
      const seen = async () => ids(await (await signIn(provider, 'demo-ph')).listCertificates({}));
      expect(await seen()).not.toContain(certId);

      admin = await signIn(provider, 'demo-admin');
      await admin.certPublish({ certId, opId: 'op-publish' });
      expect(await seen()).toContain(certId);
      const opened = await provider.data.openCertificate({ id: certId });
      expect(opened).toMatchObject({ mode: 'file', type: 'application/pdf', fileSize: 4 });
      provider.revokeOpenBlob(opened.href);

      admin = await signIn(provider, 'demo-admin');
      await admin.certRevoke({ certId, reason: 'Sai tên', opId: 'op-revoke' });
      expect(await seen()).not.toContain(certId);
    });

    test('a parent reads a child from the approval of the link until its end', async () => {
      const provider = await create();
      const pair = ['u:demo-ph', 'u:hv-chi'] as const;
      const sees = async () => ids(await (await signIn(provider, 'demo-ph')).usersByIds(['hv-chi']));
      expect(await sees()).toEqual([]);
      await (await signIn(provider, 'demo-admin')).familyLinkApprove(...pair);
      expect(await sees()).toEqual(['hv-chi']);
      await provider.data.selectChild('hv-chi');
      expect(provider.state.user?.selectedStudentUid).toBe('hv-chi');
      expect(ids(await provider.data.myClasses())).toEqual(['KID-01']);

      const admin = await signIn(provider, 'demo-admin');
      const [link] = await admin.linksFor(['hv-chi']);
      expect(await admin.familyLinkRevoke(link?.id ?? '')).toMatchObject({ status: 'ended' });
      expect(await sees()).toEqual([]);
      expect(await provider.data.myClasses()).toEqual([]);
    });
  });
}
