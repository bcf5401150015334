/*
 * Exercises the learner, staff and file functions end to end on a demo centre that each test
 * builds for itself with `cloudCentre()`. A test changes records with `patch`, calls as a given
 * user, and reads failures through `refusalOf`, whose code is `none` when the call succeeds. Many
 * checks ask the same question before and after one change, so the order of the steps carries the
 * proof. The last test drives a certificate through its whole life, where each step needs the one
 * before it.
 */
import { describe, expect, it } from 'vitest';
import { cloudCentre, refusalOf, turnClock } from '../../../test/fixtures/cloud-centre';

const classId = 'WAY-01';

describe('what a learner gets', () => {
  it('opens a material and shows the homework when their session has ended', async () => {
    const learner = cloudCentre().as('demo-hv-a');
    const { rows } = await learner('learnerMaterialList', { classId });
    // The whole list is searched as one string, so a leak in any field of any row fails: ids,
    // storage paths, links, or titles of papers meant for teachers.
    expect(JSON.stringify(rows)).not.toMatch(/m-way|enrolled\/|https|Đáp án|Giáo án|Nhận xét|bản cũ|thi thử/);
    // Rows carry no record id, so the sheet is picked by its session number. The `{}` fallback
    // leaves `ref` undefined if none matches.
    const { ref } = rows.find(({ sessionNos }) => sessionNos?.[0] === 15) ?? {};
    // Index 14 is session 15, the same session as the sheet above.
    const homework = async () => (await learner('learnerCatalog', { classId })).program?.sessions?.[14]?.hw;
    turnClock(0, '20:59');
    expect((await refusalOf(learner('learnerMaterialLink', { classId, ref }))).details).toEqual({
      reason: 'not-ended',
    });
    expect(await homework()).toBe('');
    // The boundary is exact: at 20:59 the session still runs, and at 21:00 it already counts as
    // ended.
    turnClock(0, '21:00');
    expect(await learner('learnerMaterialLink', { classId, ref })).toMatchObject({
      dataBase64: expect.stringMatching(/^JVBERi/),
    });
    expect(await homework()).not.toBe('');
  });

  it.each([
    ['an answer key', 'm-way-dap-an', {}],
    ["another learner's report", 'm-bao-cao-minh-khoi', {}],
    ['a sheet that was taken back', 'm-way-bieu-do', { status: 'draft' }],
    [
      'a sheet whose path names an answer key',
      'm-way-bieu-do',
      { storagePath: 'answers/WAY-01/m-way-dap-an/dap-an-chang-1.txt' },
    ],
  ])('does not open %s through an assignment', async (_, materialId, change) => {
    const { as, patch } = cloudCentre();
    const open = () => as('demo-hv-a')('learnerMaterialLink', { classId, assignmentId: 'a1' });
    patch('assignments/a1', { classId, status: 'published', materialId: 'm-way-bieu-do' });
    // This first call must succeed. It shows that the assignment does open a sheet, so the later
    // refusal comes from the change alone.
    await open();
    patch('assignments/a1', { materialId });
    // The draft sheet drops out in `sharedWith`. The sheet with the `answers/` path is still
    // shared and fails only at the folder check in `opened`.
    patch(`materials/${materialId}`, change);
    await expect(open()).rejects.toThrow('Học liệu chưa có tệp.');
  });

  it('lists every published assignment over its pages, without what is for the teacher', async () => {
    const { as, patch } = cloudCentre();
    for (let no = 0; no < 60; no++) {
      // Number 0 is the only draft, which leaves 59 of the 60 to be listed.
      patch(`assignments/n${no}`, { classId: 'B5-02', status: no ? 'published' : 'draft', rubric: 'secret' });
    }
    const first = await as('hv-57')('learnerAssignmentList', { classId: 'B5-02' });
    const second = await as('hv-57')('learnerAssignmentList', { classId: 'B5-02', cursor: first.cursor });
    expect(new Set([...first.rows, ...second.rows].map(({ id }) => id)).size).toBe(59);
    // 59 rows take two pages: the first ends with a cursor, the second with null.
    expect([first.cursor?.slice(0, 2), second.cursor]).toEqual(['a_', null]);
    expect(JSON.stringify(first)).not.toContain('secret');
    // A draft asked for by id is answered with `ok: false`, not with a refusal.
    expect(await as('hv-57')('learnerAssignmentGet', { classId: 'B5-02', assignmentId: 'n0' })).toEqual({
      ok: false,
    });
  });
});

it('takes a source off the waiting queue when a material holds its file', async () => {
  const { admin, patch } = cloudCentre();
  const queue = async () =>
    JSON.stringify(await admin('staffCatalogAux', { part: 'waitQueue', programId: 'P16' }));
  const sourceId = 'google_P16_lesson5_5';
  // The material names the source but has no path yet, so `hasFile` keeps the source in the queue
  // until the next patch.
  patch('materials/new', { sourceId, programId: 'P16', sourceType: 'upload' });
  expect(await queue()).toContain(sourceId);
  patch('materials/new', { storagePath: 'programs/P16/new/a.pdf' });
  expect(await queue()).not.toContain(sourceId);
});

it("keeps a hand-in's file for good, and shows it to its learner, parent and teacher only", async () => {
  const { file, patch } = cloudCentre();
  patch('assignments/a1', { classId, status: 'published' });
  const body = new Uint8Array([1, 2, 3]);
  const names = { class: classId, assignment: 'a1', attempt: 't1', 'file-name': 'b%C3%A0i.txt' };
  const send = (uid: string, other = {}) => {
    const headers = Object.entries({ ...names, ...other }).map(([name, value]) => [`x-quilo-${name}`, value]);
    return file(uid, 'learnerWorkFile', { method: 'POST', headers: Object.fromEntries(headers), body });
  };
  // The path is made of class, assignment, learner, attempt and file name; the encoded `à` ends up
  // as `_`.
  const storagePath = 'work/WAY-01/a1/demo-hv-a/a/t1/b_i.txt';
  expect(await send('demo-hv-a')).toEqual({ json: { ok: true, fileSize: 3, storagePath } });
  // Sending the same attempt and name again is refused, so the first file stays as it was.
  expect((await refusalOf(send('demo-hv-a'))).details).toEqual({ code: 'work-file-exists' });
  expect((await refusalOf(send('demo-hv-a', { attempt: '../x' }))).code).toBe('invalid-argument');
  expect((await refusalOf(send('demo-ph'))).code).toBe('permission-denied');

  // Both submissions point at the first learner's file. That lets the last check show that owning
  // a submission is not enough to read a path that belongs to somebody else.
  for (const studentUid of ['demo-hv-a', 'hv-01']) {
    patch(`submissions/a1_${studentUid}`, { classId, assignmentId: 'a1', studentUid });
    patch(`submissions/a1_${studentUid}/versions/1`, { storagePath });
  }
  const read = async (uid: string, owner = 'demo-hv-a') => {
    const headers = { 'x-quilo-submission': `a1_${owner}`, 'x-quilo-version': '1' };
    return (await refusalOf(file(uid, 'learnerWorkFile', { headers }))).code;
  };
  for (const uid of ['demo-hv-a', 'demo-ph', 'demo-gv']) expect(await read(uid)).toBe('none');
  for (const uid of ['hv-01', 'ph-04', 'gv-1']) expect(await read(uid)).toBe('permission-denied');
  expect(await read('hv-01', 'hv-01')).toBe('not-found');
});

it('shows a certificate to its family from its publication to its revocation', async () => {
  const { admin, as, file, files, documents } = cloudCentre();
  const form = { studentUid: 'hv-05', classId, title: 'Chặng 1', issuedAt: '2026-09-20' };
  const { certId } = await admin('certSave', form);
  const uploadPath = `certificates-upload/${certId}/u1.pdf`;
  files.put({ path: uploadPath, bytes: new Uint8Array([37, 80]), contentType: 'application/pdf' });
  await admin('certAttach', { certId, uploadPath, version: 1 });
  // Attaching takes the upload away from its temporary path.
  expect(files.has(uploadPath)).toBe(false);

  const open = (uid: string, version = '1') =>
    refusalOf(
      file(uid, 'certificateFile', {
        headers: { 'x-quilo-certificate': certId, 'x-quilo-version': version },
      }),
    );
  // Listing and opening are checked as a pair, because both must change together at publication
  // and at revocation.
  const seen = async (uid: string) => [
    (await as(uid)('certList')).rows.some(({ id }) => id === certId),
    (await open(uid)).code === 'none',
  ];
  expect(await seen('ph-04')).toEqual([false, false]);
  await admin('certPublish', { certId });
  expect([await seen('ph-04'), await seen('hv-01')]).toEqual([
    [true, true],
    [false, false],
  ]);
  expect((await open('hv-05', '0')).details).toEqual({ code: 'certificate-changed' });
  await admin('certRevoke', { certId, reason: 'Nhầm tên' });
  expect(await seen('ph-04')).toEqual([false, false]);
  // Four changes were made: save, attach, publish and revoke. The stamp and the history both count
  // 4.
  expect(documents.get('certStamps/hv-05')).toEqual({ n: 4 });
  expect((await admin('certHistory', { certId })).history).toHaveLength(4);
});
