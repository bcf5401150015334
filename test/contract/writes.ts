import { describe, expect, test } from 'vitest';
import { canonStatus } from '../../src/rules/progress/status';
import { type CreateProvider, ids, signIn, titles, type Uid, uids } from './people';
import { describeScreenWrites } from './screen-writes';

/** What a provider that writes does as well: each change is seen by those whom it concerns, and only by them. */
export function describeWrites(name: string, create: CreateProvider): void {
  describe(`${name}: what one writes and others read`, () => {
    const classId = 'WAY-01';

    test('homework, from the assignment to the grade', async () => {
      const provider = await create();

      let teacher = await signIn(provider, 'demo-gv');
      const form = {
        title: 'Bài nghe',
        classId,
        sessionNo: 3,
        maxScore: 10,
        instructions: 'Nghe và trả lời',
      };
      const { id } = await teacher.saveAssignment(form);
      expect(titles(await (await signIn(provider, 'demo-hv-b')).listAssignments({ classId }))).not.toContain(
        'Bài nghe',
      );

      teacher = await signIn(provider, 'demo-gv');
      await teacher.publishAssignment(id, true);
      const learner = await signIn(provider, 'demo-hv-b');
      expect(titles(await learner.listAssignments({ classId }))).toContain('Bài nghe');
      const work = { assignmentId: id, classId };
      expect(await learner.submitWork({ ...work, text: 'Lần một' })).toMatchObject({ version: 1 });
      expect(await learner.submitWork({ ...work, text: 'Lần hai' })).toMatchObject({ version: 2 });

      teacher = await signIn(provider, 'demo-gv');
      const submission = (await teacher.listSubmissions({ classId })).find((row) => row.assignmentId === id);
      expect(submission).toMatchObject({ studentUid: 'demo-hv-b', text: 'Lần hai', version: 2 });
      const earlier = await teacher.listSubmissionVersions({ id: '', ...submission }, { all: true });
      expect(earlier).toContainEqual(expect.objectContaining({ text: 'Lần một', version: 1 }));
      const grade = { assignmentId: id, studentUid: 'demo-hv-b', version: 2, score: 8, comment: 'Tốt' };
      await expect(teacher.saveGrade({ ...grade, version: 1 }, true)).rejects.toMatchObject({
        code: 'work-version-changed',
      });
      await teacher.saveGrade(grade, false);
      const gradesOf = async (uid: Uid) =>
        (await (await signIn(provider, uid)).listGrades({ classId }))
          .filter((row) => row.assignmentId === id)
          .map(({ score, comment }) => ({ score, comment }));
      expect(await gradesOf('demo-hv-b')).toEqual([]);
      await (await signIn(provider, 'demo-gv')).saveGrade(grade, true);
      expect(await gradesOf('demo-hv-b')).toEqual([{ score: 8, comment: 'Tốt' }]);
      await (await signIn(provider, 'demo-ph')).selectChild('demo-hv-b');
      expect(await gradesOf('demo-ph')).toEqual([{ score: 8, comment: 'Tốt' }]);
      expect(await gradesOf('demo-hv-a')).toEqual([]);

      // What was handed in would be found in neither class.
      const admin = await signIn(provider, 'demo-admin');
      const moved = admin.saveAssignment({ ...form, id, classId: 'KID-01' });
      await expect(moved).rejects.toThrow('Không đổi lớp sau khi tạo bài.');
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
      const marks = Object.entries(await teacher.attendanceOf(classId, 3));
      expect(marks.map(([uid, mark]) => [uid, canonStatus(mark.status), mark.sessionId]).sort()).toEqual([
        ['demo-hv-a', 'present', sessionId],
        ['demo-hv-b', 'absent', sessionId],
      ]);
      expect(await teacher.sessionLog(classId, 3)).toMatchObject({ taught: 'Số đếm', homework: 'Trang 12' });
      const learner = await signIn(provider, 'demo-hv-a');
      expect(ids(await learner.listAttendance({ classId }))).toEqual([
        'WAY-01_1_demo-hv-a',
        'WAY-01_3_demo-hv-a',
      ]);
      await expect(learner.saveSessionLog(classId, 3, { taught: 'Khác' })).rejects.toHaveProperty('code');
    });

    test('a second day of one lesson number leaves the records of the first alone', async () => {
      const data = await signIn(await create(), 'demo-admin');
      const first = { sessionId: 's-today', status: 'Vắng', note: 'Ốm', taught: 'Số đếm' };
      await data.saveAttendance(classId, 3, 'demo-hv-a', first);
      await data.saveSessionLog(classId, 3, first);
      const { id: sessionId } = await data.sessionCreate({
        classId,
        date: '2026-10-06',
        start: '18:00',
        end: '19:30',
        contentSessionNo: 3,
        opId: 'op-second',
      });
      const second = { sessionId, status: 'Có mặt', note: '', taught: 'Màu sắc' };
      const another = 'đã nối với một buổi lịch khác — không đổi được.';
      await expect(data.saveAttendance(classId, 3, 'demo-hv-a', second)).rejects.toThrow(another);
      await expect(data.saveSessionLog(classId, 3, second)).rejects.toThrow(another);
      const marks = await data.attendanceOf(classId, 3);
      expect(marks['demo-hv-a']).toMatchObject({ sessionId: 's-today', note: 'Ốm' });
      expect(await data.sessionLog(classId, 3)).toMatchObject({ sessionId: 's-today', taught: 'Số đếm' });
      // A correction that names no day keeps it.
      await data.saveAttendance(classId, 3, 'demo-hv-a', { status: 'Có phép', sessionId: '' });
      await expect(data.saveAttendance(classId, 3, 'demo-hv-a', second)).rejects.toThrow(another);
    });

    test('a learner joins, leaves and returns', async () => {
      const data = await signIn(await create(), 'demo-admin');
      const roster = async () => uids((await data.roster('KID-01')).current);
      // The two classes meet at the same hour today, of which the cloud would warn.
      await data.sessionCancel({ sessionId: 'k-today', reason: 'Nghỉ lễ', opId: 'op-cancel' });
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
      await expect(clash).rejects.toMatchObject({ code: expect.stringContaining('failed-precondition') });

      const created = await data.sessionCreate({ ...place, date: '2026-10-06', opId: 'op-create' });
      expect(await data.sessionCreate({ ...place, date: '2026-10-06', opId: 'op-create' })).toMatchObject(
        created,
      );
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
      const row = (await provider.data.listCertificates({})).find(({ id }) => id === certId);
      const opened = await provider.data.openCertificate({ ...row, id: certId });
      expect(opened).toMatchObject({ type: 'application/pdf', fileName: 'chung-nhan.pdf' });
      provider.revokeOpenBlob(opened.href);

      admin = await signIn(provider, 'demo-admin');
      await admin.certRevoke({ certId, reason: 'Sai tên', opId: 'op-revoke' });
      expect(await seen()).not.toContain(certId);
    });

    test('a parent reads a child from the approval of the link until its end', async () => {
      const provider = await create();
      const pair = ['u:demo-ph', 'u:hv-chi'] as const;
      const sees = async () => uids(await (await signIn(provider, 'demo-ph')).usersByIds(['hv-chi']));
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
      expect(await provider.data.myClasses().catch(() => [])).toEqual([]);
    });
  });

  describeScreenWrites(name, create);
}
