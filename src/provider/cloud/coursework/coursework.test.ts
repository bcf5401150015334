/*
 * Exercises handing in, grading and reports through the provider's data methods, against a small
 * cloud whose calls can be refused, delayed or made to lose their answer. The hand-in tests turn
 * on the attempt id in the tab's storage: it decides whether a repeated hand-in is the same one or
 * a new version. Where timing matters, a test holds one call back, changes the account or the
 * record meanwhile, and then lets the call go on. Counted writes show that nothing more was stored
 * than the answers tell.
 */
import { describe, expect, test } from 'vitest';
import { signIn } from '../../../../test/contract/people';
import { contentOf, smallCloud } from '../../../../test/fixtures/cloud-page';

const work = { classId: 'WAY-01', assignmentId: 'a-letter' };
/**
 * The storage key under which this learner's attempt for this assignment is remembered.
 */
const attemptKey = 'oe-sub-attempt:a-letter:demo-hv-b';
const fileOf = (content: string, type = 'text/plain') => new File([content], 'thư.txt', { type });

async function asLearner() {
  const cloud = await smallCloud();
  const versions = () => cloud.list('submissions/a-letter_demo-hv-b/versions');
  return { cloud, versions, ...(await cloud.signedIn('demo-hv-b')) };
}

describe('handing in', () => {
  // Each row hands in again after `Dear` with the file `one`, and its pair is the expected version
  // and whether the first answer is reused. `one` and `two` are three bytes each under the same
  // name, so only a comparison of the bytes tells them apart.
  test.each<readonly [string, string, File | null, readonly [number, boolean]]>([
    ['the same work', 'Dear', fileOf('one'), [1, true]],
    ['an edited text', 'Dear Lan', fileOf('one'), [2, false]],
    ['other bytes of the same name and size', 'Dear', fileOf('two'), [2, false]],
    ['no file any more', 'Dear', null, [2, false]],
  ])('after an answer that never came: %s', async (_, text, file, [version, reused]) => {
    const { data, attempts, versions } = await asLearner();
    const first = await data.submitWork({ ...work, text: 'Dear' }, fileOf('one'));
    // Success has already cleared the remembered id. Putting it back leaves the tab as it would be
    // had the answer never come.
    attempts.set(attemptKey, first.attemptId);
    expect(await data.submitWork({ ...work, text }, file)).toMatchObject({ version, reused });
    expect([versions().length, versions().at(-1)?.text, attempts.size]).toEqual([version, text, 0]);
    const [stored] = await data.listSubmissions(work);
    const opened = stored?.storagePath && (await contentOf((await data.openSubmissionFile(stored)).href));
    // Without a file the stored path is empty, nothing is opened, and both sides are undefined.
    expect(opened ? opened.text : undefined).toBe(await file?.text());
  });

  test('a double click and a lost commit make one version', async () => {
    const { cloud, data, versions } = await asLearner();
    cloud.lose('write', 'submissions');
    const submit = () => data.submitWork({ ...work, text: 'Dear' }, fileOf('one'));
    // Both calls start before either has finished, so they work under the same attempt id, and
    // whichever comes later must find version 1 instead of making a version 2.
    expect(await Promise.all([submit(), submit()])).toMatchObject([{ version: 1 }, { version: 1 }]);
    expect(versions()).toHaveLength(1);
  });

  test('a file that is stored but was never committed is not replaced', async () => {
    const { cloud, data, attempts } = await asLearner();
    const refusal = cloud.refuse('write', 'submissions', { times: Number.POSITIVE_INFINITY });
    await expect(data.submitWork(work, fileOf('one'))).rejects.toHaveProperty('code', 'permission-denied');
    const first = attempts.get(attemptKey);
    refusal.stop();
    const second = await data.submitWork(work, fileOf('two'));
    // Four refused tries of the first hand-in and one commit of the second make 5 writes. The
    // version is still 1 because nothing was committed before. The attempt id differs because the
    // first one's path already holds the bytes of `one`.
    expect([cloud.count('write'), second.version, second.attemptId === first]).toEqual([5, 1, false]);
  });

  test('a file that was saved anew since it was chosen is named as the reason', async () => {
    const { cloud, data } = await asLearner();
    // A browser rejects the read in this way when the file on disk has changed. The upload treats
    // that as zero bytes, hence the message about missing bytes.
    const arrayBuffer = () => Promise.reject(new DOMException('could not be read', 'NotReadableError'));
    const submitting = data.submitWork(work, Object.assign(fileOf('one'), { arrayBuffer }));
    await expect(submitting).rejects.toThrow('Không đọc đủ byte của tệp. Chọn lại tệp rồi thử lại.');
    expect(cloud.count('write')).toBe(0);
  });

  test('another account takes over in mid-write: nothing is stored', async () => {
    const { cloud, provider, data } = await asLearner();
    // Holds the hand-in at its first question to the server, after the learner was noted as the
    // actor but before anything is uploaded or written.
    const slow = cloud.delay('call', 'learnerAssignmentGet');
    const submitting = data.submitWork({ ...work, text: 'Dear' }).catch((error: unknown) => error);
    await slow.reached;
    await signIn(provider, 'demo-hv-a');
    slow.stop();
    expect(await submitting).toMatchObject({
      code: 'stale',
      message: 'Phiên đã đổi. Bài chưa nộp sang tài khoản khác.',
    });
    expect(cloud.count('write')).toBe(0);
  });

  test('a file opens as plain bytes if it could run, only at its stated size, and closes with the sign-out', async () => {
    const { provider, data } = await asLearner();
    await data.submitWork(work, fileOf('<script>'));
    const [stored] = await data.listSubmissions(work);
    const { href } = await data.openSubmissionFile({ ...stored, contentType: 'text/html' });
    expect(await contentOf(href)).toEqual({ type: 'application/octet-stream', text: '<script>' });
    // `<script>` is 8 bytes long, so a stated size of 1 can't match.
    await expect(data.openSubmissionFile({ ...stored, fileSize: 1 })).rejects.toThrow('Tệp không khớp');
    // Not awaited yet: the sign-out has to fall into the middle of this opening. The catch turns
    // the rejection into a value that can be compared below.
    const late = data.openSubmissionFile({ ...stored }).catch((error: unknown) => error);
    await provider.signOut();
    expect([await contentOf(href), await late]).toMatchObject([undefined, { code: 'stale' }]);
  });
});

test('a grade needs a score within the scale, for the version that was read', async () => {
  const cloud = await smallCloud();
  const { data } = await cloud.signedIn('demo-gv');
  const save = (score: number | string) =>
    data.saveGrade({ ...work, studentUid: 'demo-hv-a', version: 2, score }, true);
  // The two blanks must not pass as 0, and the two numbers lie just outside the scale on either
  // side.
  for (const score of ['', '  ', 10.5, -1]) await expect(save(score)).rejects.toThrow('Điểm phải từ 0');
  // A number typed as text is accepted and stored with two decimals: 7.456 becomes 7.46.
  await save('7.456');
  expect(cloud.get('grades/a-letter_demo-hv-a')).toMatchObject({
    score: 7.46,
    version: 2,
    classId: 'WAY-01',
  });

  // The grade is for version 2, and version 3 arrives while the submission is being read. A score
  // of 0 is valid in itself, so only the version can make this fail.
  const slow = cloud.delay('read', 'submissions');
  const saving = save(0);
  await slow.reached;
  cloud.update('submissions/a-letter_demo-hv-a', { version: 3 });
  slow.stop();
  await expect(saving).rejects.toHaveProperty('code', 'work-version-changed');
});

test('a report keeps what the form lacks, and families read it while it is saved again', async () => {
  const cloud = await smallCloud();
  const { data } = await cloud.signedIn('demo-gv');
  const subject = { classId: 'WAY-01', studentUid: 'demo-hv-a', periodKey: '2026-09' };
  const { id } = await data.saveReport({ ...subject, strengths: 'Nói', fromMs: 1 }, true);
  cloud.resetCounts();
  // Leaves out `fromMs`, which must survive from the first save.
  await data.saveReport({ ...subject, strengths: 'Viết' }, true);
  expect(cloud.get(`progressReports/${id}`)).toMatchObject({
    strengths: 'Viết',
    fromMs: 1,
    status: 'published',
  });
  // A single write means that the report never passes through a draft state in which families
  // couldn't read it.
  expect(cloud.count('write', 'progressReports')).toBe(1);
});
