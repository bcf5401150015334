import { describe, expect, test } from 'vitest';
import { type CreateProvider, ids, signIn, titles } from './people';

const classId = 'WAY-01';

/** What the dialogs save. */
export function describeScreenWrites(name: string, create: CreateProvider): void {
  describe(`${name}: what the dialogs save`, () => {
    test('a class is made once and edited', async () => {
      const data = await signIn(await create(), 'demo-admin');
      const form = { code: 'NEW-01', programId: 'P16', sched: 'Thứ hai', status: 'recruiting' } as const;
      await data.createClass({ ...form, staffUid: 'demo-gv' });
      await expect(data.createClass(form)).rejects.toHaveProperty('message');
      await data.updateClass({ ...form, id: form.code, sched: 'Thứ ba', status: 'studying' });
      expect(await data.classesByIds([form.code])).toMatchObject([
        { code: 'NEW-01', sched: 'Thứ ba', status: 'studying', staffUids: ['demo-gv'] },
      ]);
    });

    test('people and accounts', async () => {
      const data = await signIn(await create(), 'demo-admin');
      const { id } = await data.createPerson({ kind: 'hv', name: 'Đặng Én', requestId: 'first' });
      await data.updatePerson(id, { phone: '0912345678' });
      expect((await data.searchPeoplePage({ q: 'dang en' })).rows).toMatchObject([
        { id, name: 'Đặng Én', phone: '0912345678' },
      ]);
      await data.adminUpdateUser('hv-chi', { name: 'Nguyễn Linh Chi' });
      expect(await data.userOf('hv-chi')).toMatchObject({
        uid: 'hv-chi',
        name: 'Nguyễn Linh Chi',
        role: 'hv',
      });
    });

    test('a material reaches learners from its publication until it is archived', async () => {
      const provider = await create();
      const admin = () => signIn(provider, 'demo-admin');
      const seen = async () => (await signIn(provider, 'demo-hv-a')).listMaterials({ classId });
      const form = { kind: 'worksheet', title: 'Phiếu 1', programId: 'P16', classId, sessionNo: 1 } as const;
      const file = new File(['Xin chào'], 'phiếu.txt', { type: 'text/plain' });
      const { id } = await (await admin()).saveMaterial({ ...form, sourceType: 'upload' }, file);
      expect(titles(await seen())).not.toContain(form.title);

      await (await admin()).publishMaterial(id, true);
      const row = (await seen()).find(({ title }) => title === form.title);
      expect(await provider.data.openMaterial({ id, ...row })).toMatchObject({
        mode: 'file',
        title: form.title,
      });

      await (await admin()).archiveMaterial(id, true);
      expect(titles(await seen())).not.toContain(form.title);
    });

    test('a learner’s file is opened by the teacher', async () => {
      const provider = await create();
      const file = new File(['Dear Lan'], 'thư.txt', { type: 'text/plain' });
      await (await signIn(provider, 'demo-hv-b')).submitWork({ classId, assignmentId: 'a-letter' }, file);
      const teacher = await signIn(provider, 'demo-gv');
      const work = (await teacher.listSubmissions({ classId })).find((row) => row.studentUid === 'demo-hv-b');
      expect(work).toMatchObject({ fileName: 'thư.txt', fileSize: 8, version: 1 });
      expect(await teacher.openSubmissionFile({ ...work })).toMatchObject({ mode: 'file', ephemeral: true });
    });

    test('a report reaches the family once it is published', async () => {
      const provider = await create();
      const report = { classId, studentUid: 'demo-hv-a', periodKey: '2026-09', strengths: 'Nghe tốt' };
      const seen = async () => ids(await (await signIn(provider, 'demo-ph')).listReports({ classId }));
      const { id } = await (await signIn(provider, 'demo-gv')).saveReport(report, false);
      expect(await seen()).not.toContain(id);
      await (await signIn(provider, 'demo-gv')).saveReport(report, true);
      expect(await seen()).toContain(id);
    });
  });
}
