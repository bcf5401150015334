/*
 * Checks which stored file a request may open, what comes back, and what happens when the user,
 * the record or the caller's wish changes while the bytes are on their way. `centre` makes a core
 * over an in-memory device, and `attach` adds a record, its description and its bytes where a test
 * needs more than the packaged greeting. A successful open leaves an object URL on the device, so
 * counting those URLs shows whether an overtaken open cleaned up. The last tests turn to finding
 * the bytes and to checking a chosen file.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { fixtureCore, memoryEnvironment, signInFixture } from '../../../../test/fixtures/local-provider';
import type { CollectionName } from '../core/collections';
import type { Core } from '../core/core';
import { change } from '../core/store';
import { demoFileError, demoFileMime, fileOperations, readFileBytes } from './files';

beforeAll(() => loadScripts('cert-ops', 'materials', 'assign-ops'));

/**
 * `fileGuard` gives this same text for a missing user, an unknown id and a record out of reach, so
 * the answer doesn't tell them apart.
 */
const denied = 'Không có quyền tệp demo hoặc nội dung đã thu hồi.';
const stale = { code: 'stale', message: 'Quyền hoặc nội dung đã thay đổi — mở lại tệp.' };

function centre(uid?: string) {
  const environment = memoryEnvironment();
  const core = fixtureCore(uid, environment);
  // `openAssignmentMaterial` reaches `openMaterial` by name through `core.call`, so the operations
  // must be registered on the core as well as returned.
  Object.assign(core.operations, fileOperations(core));
  return { core, environment, data: fileOperations(core) };
}

/** Puts a file on the device and under the record. */
function attach(core: Core, collection: CollectionName, key: string, content: string, mime = 'text/plain') {
  const path = `local-demo/${key}`;
  // `local: true` sends `readFileBytes` to the device instead of a packaged address. The
  // description's key must equal the record's `storagePath`, or the bytes are not found.
  core.commit([
    change(collection, key, { storagePath: path, fileName: `${key}.txt`, contentType: mime }),
    { collection: 'demoFiles', key: path, record: { local: true, name: `${key}.txt`, mime } },
  ]);
  return core.environment.files.write(path, new Blob([content]));
}

test('opens a packaged file for a learner of the class', async () => {
  const { core, environment, data } = centre('demo-hv-a');
  // The path in the request is a decoy: `openMaterial` passes on the id alone and takes the path
  // from the stored record.
  const opened = await data.openMaterial({ id: 'm-greetings', storagePath: 'elsewhere' });
  expect(opened).toEqual({
    mode: 'file',
    ephemeral: true,
    href: 'blob:1',
    type: 'text/plain',
    title: 'Chào hỏi',
    fileName: 'greetings.txt',
    fileSize: 6,
  });
  expect(await environment.blobUrls.get('blob:1')?.text()).toBe('Hello!');
  expect(await data.openAssignmentMaterial('WAY-01', 'a-letter')).toMatchObject({ title: 'Chào hỏi' });
  expect(await data.readStorageText('materials/m-greetings')).toBe('Hello!');
  // The two opens above left an object URL each, while `readStorageText` made none. Dropping the
  // open files has to revoke both.
  core.dropOpenFiles();
  expect(environment.blobUrls.size).toBe(0);
});

test('a request never opens what its user may not see', async () => {
  const cases: [string | undefined, string][] = [
    ['demo-hv-a', 'm-draft'],
    ['demo-hv-a', 'm-answers'],
    ['demo-gv', 'm-archived'],
    ['demo-gv', 'm-link'],
    ['demo-gv', '__proto__'],
    [undefined, 'm-greetings'],
  ];
  for (const [uid, id] of cases) {
    // The `visibility` sent along must not help, and `__proto__` must count as an unknown id
    // rather than reach an inherited object.
    const { data } = centre(uid);
    await expect(data.openMaterial({ id, visibility: 'enrolled' }), id).rejects.toThrow(denied);
  }
  const { data } = centre('demo-hv-a');
  // The class must be the assignment's own. This is refused before the material is looked up,
  // hence the different text.
  await expect(data.openAssignmentMaterial('KID-01', 'a-letter')).rejects.toMatchObject({
    code: 'demo-only',
    message: 'Không có quyền bài giao demo.',
  });
  await expect(data.readStorageText('materials/m-answers')).rejects.toThrow(denied);
  await expect(data.openCertificate({ id: 'cert-old' })).rejects.toThrow(denied);
});

test('opens the asked version of a hand-in', async () => {
  const { core, data } = centre('demo-gv');
  const key = 'a-letter_demo-hv-a';
  await attach(core, 'submissions', key, 'second');
  await attach(core, 'submissionVersions', `${key}_v1`, 'first!');
  const work = { assignmentId: 'a-letter', studentUid: 'demo-hv-a' };

  // Without a version the current one is meant, here 2. A `_v2` ending in the id doesn't choose
  // the version, it only has to agree with it.
  for (const request of [{ id: key }, { ...work }, { ...work, id: key, version: 2 }, { id: `${key}_v2` }]) {
    expect(await data.openSubmissionFile(request), JSON.stringify(request)).toMatchObject({ fileSize: 6 });
  }
  // The hand-in's key, the version's key, the bare number and no id at all are accepted as names
  // for version 1. The file name tells the versions apart, as both contents are six bytes long.
  for (const id of [key, `${key}_v1`, '1', undefined]) {
    const opened = await data.openSubmissionFile({ ...work, id, version: 1 });
    expect(opened.fileName, id).toBe(`${key}_v1.txt`);
  }
  // Versions must be whole numbers from 1 that exist, and an id must fit both the version and the
  // learner named beside it.
  const refused = [
    { ...work, version: 0 },
    { ...work, version: 1.5 },
    { ...work, version: 3 },
    { ...work, version: 1, id: `${key}_v2` },
    { ...work, id: key, studentUid: 'demo-hv-b' },
  ];
  for (const request of refused) {
    await expect(data.openSubmissionFile(request), JSON.stringify(request)).rejects.toThrow(denied);
  }
  // The other learner fails on whose work it is, the parent already on the role.
  for (const uid of ['demo-hv-b', 'demo-ph']) {
    signInFixture(core, uid);
    await expect(data.openSubmissionFile({ id: key }), uid).rejects.toThrow(denied);
  }
  signInFixture(core, 'demo-hv-a');
  expect(await data.readStorageText(`local-demo/${key}_v1`)).toBe('first!');
});

test('an open that was overtaken hands out nothing', async () => {
  const overtaken: [string, (core: Core) => void, object][] = [
    ['other child or user', (core) => core.dropOpenFiles(), stale],
    ['record saved', (core) => core.write('materials', 'm-greetings', { title: 'Mới' }), stale],
    ['record withdrawn', (core) => core.write('materials', 'm-greetings', { archived: true }), stale],
  ];
  for (const [name, happen, error] of overtaken) {
    const { core, environment, data } = centre('demo-gv');
    // Not awaited: the call runs up to its first wait, so the guard has its fingerprint before
    // `happen` changes anything.
    const opening = data.openMaterial({ id: 'm-greetings' });
    happen(core);
    await expect(opening, name).rejects.toMatchObject(error);
    expect([environment.blobUrls.size, core.openFiles.size], name).toEqual([0, 0]);
  }

  const { core, environment, data } = centre('demo-gv');
  // `fileBlob` asks before the read, after it, and once more when the object URL exists. The third
  // answer is the no, so the URL must be revoked and no open file recorded.
  const answers = [true, true, false];
  await expect(
    data.openMaterial({ id: 'm-greetings' }, () => answers.shift() ?? false),
  ).rejects.toMatchObject({ code: 'stale', message: 'Ngữ cảnh mở tệp đã thay đổi.' });
  expect([environment.blobUrls.size, core.openFiles.size]).toEqual([0, 0]);
});

test('an uploaded page or script opens as plain bytes', async () => {
  for (const mime of ['text/html', 'image/svg+xml', 'application/xhtml+xml', 'text/javascript', 'Text/XML']) {
    const { core, environment, data } = centre('demo-gv');
    await attach(core, 'materials', 'm-greetings', '<script>alert(1)</script>', mime);
    const opened = await data.openMaterial({ id: 'm-greetings' });
    const bytes = environment.blobUrls.get('blob:1');
    // The blob's own type matters as much as the returned one, since a browser goes by it when it
    // opens the URL.
    expect([opened, bytes?.type], mime).toMatchObject([
      { type: 'application/octet-stream' },
      'application/octet-stream',
    ]);
  }
});

test('finds the bytes where the description says', async () => {
  const { core, environment } = centre('demo-gv');
  environment.packaged.set('data:text/plain,hi', new Blob(['hi']));
  const describe = (record: object) => core.write('demoFiles', 'p', { assetPath: '', ...record });
  const read = async () => (await readFileBytes(core, 'p')).text();

  await expect(read()).rejects.toMatchObject({ code: 'demo-only' });
  describe({ assetPath: '/demo-files/greetings.txt' });
  expect(await read()).toBe('Hello!');
  // `dataUrl` hands the address over as it stands; otherwise it would get a leading slash and
  // become `/data:text/plain,hi`.
  describe({ assetPath: 'data:text/plain,hi', dataUrl: true });
  expect(await read()).toBe('hi');
  describe({ assetPath: 'gone.txt', dataUrl: false });
  await expect(read()).rejects.toThrow('Không đọc được tệp demo.');
  describe({ local: true });
  await expect(read()).rejects.toThrow('Tệp demo này chưa được lưu trên thiết bị.');
});

test('checks a chosen file with or without the rules', () => {
  const { core, environment } = centre();
  // One byte over the limit: 15 × 1024 × 1024 is 15,728,640, so this is 15,728,641.
  const big = { name: 'a.pdf', size: 15 * 1024 * 1024 + 1 };
  expect(demoFileError(core, big, false)).toBe('Tệp vượt 15 MB. Nén lại hoặc gắn đường dẫn https.');
  expect(demoFileError(core, big, true)).toBe('Tệp vượt 15 MB. Nén lại rồi nộp.');

  // Only the materials rules are taken out, so the calls below pass `false` to reach the built-in
  // `uploadRefusal`.
  const bare = fixtureCore(undefined, {
    ...environment,
    rules: { ...environment.rules, OEMaterials: undefined },
  });
  expect(
    [null, big, { name: 'run.exe', size: 1 }, { name: 'photo', size: 1 }].map((file) =>
      demoFileError(bare, file, false),
    ),
  ).toEqual([
    'Chưa chọn tệp.',
    'Tệp vượt 15 MB.',
    'Định dạng .exe chưa nhận. Dùng PDF, Office, ảnh, nghe/nhìn hoặc TXT.',
    null,
  ]);
  // A given type wins; the name's ending, in either case, counts only when the type is empty.
  expect([demoFileMime('a.PDF', ''), demoFileMime('a.pdf', 'x/y'), demoFileMime('photo', '')]).toEqual([
    'application/pdf',
    'x/y',
    'application/octet-stream',
  ]);
});
