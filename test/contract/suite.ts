import { describe, expect, test } from 'vitest';
import type { ProviderState } from '../../src/provider/contract';
import type { Role } from '../../src/records';
import { type CreateProvider, ids, signIn, titles, type Uid, uids } from './people';
import { describeScreenReads } from './screen-reads';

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
      expect([...provider.knownRoles].sort()).toEqual(['admin', 'gv', 'hv', 'ph'] satisfies Role[]);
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
    const published = ['Đã cất', 'Chào hỏi'];
    test.each<
      readonly [Uid, { classes: string[]; assignments: string[]; grades: string[]; materials: string[] }]
    >([
      [
        'demo-admin',
        {
          classes: everyClass,
          assignments: ['a-draft', 'a-letter'],
          grades: ['a-letter_demo-hv-a'],
          materials: ['Đáp án', 'Bản nháp', ...published],
        },
      ],
      [
        'demo-gv',
        {
          classes: ['WAY-01'],
          assignments: ['a-draft', 'a-letter'],
          grades: ['a-letter_demo-hv-a'],
          materials: ['Đáp án', 'Bản nháp', ...published],
        },
      ],
      [
        'demo-hv-a',
        {
          classes: ['WAY-01'],
          assignments: ['a-letter'],
          grades: ['a-letter_demo-hv-a'],
          materials: ['Chào hỏi'],
        },
      ],
      ['demo-hv-b', { classes: everyClass, assignments: ['a-letter'], grades: [], materials: ['Chào hỏi'] }],
      [
        'demo-ph',
        {
          classes: ['WAY-01'],
          assignments: ['a-letter'],
          grades: ['a-letter_demo-hv-a'],
          materials: ['Chào hỏi'],
        },
      ],
    ])('%s', async (uid, expected) => {
      const data = await signIn(await create(), uid);
      expect({
        classes: ids(await data.myClasses()),
        assignments: ids(await data.listAssignments({ classId })),
        grades: ids(await data.listGrades({ classId })),
        materials: titles(await data.listMaterials({ classId })),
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
      const seenBy = async (uid: Uid) => {
        const data = await signIn(provider, uid);
        // One by one: the cloud refuses a whole look-up that names somebody out of reach.
        const found = await Promise.all(
          ['demo-hv-a', 'demo-hv-b', 'nobody'].map((id) => data.usersByIds([id])),
        );
        return uids(found.flat());
      };
      expect(await seenBy('demo-hv-a')).toEqual(['demo-hv-a']);
      await expect(provider.data.userOf('hv-chi')).rejects.toHaveProperty('code');
      expect(await seenBy('demo-ph')).toEqual(['demo-hv-a', 'demo-hv-b']);
      expect(await seenBy('demo-gv')).toEqual(['demo-hv-a', 'demo-hv-b']);
      const admin = await signIn(provider, 'demo-admin');
      expect(await admin.usersByIds([' hv-chi', 'hv-chi', '', 'nobody'])).toMatchObject([
        {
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

  describeScreenReads(name, create);
}

export { describeWrites } from './writes';
