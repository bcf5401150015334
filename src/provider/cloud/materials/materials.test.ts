import { expect, test } from 'vitest';
import { contentOf, smallCloud } from '../../../../test/fixtures/cloud-page';

const form = {
  kind: 'worksheet',
  title: 'Phiếu',
  programId: 'P16',
  classId: 'WAY-01',
  sourceType: 'upload',
} as const;
const file = new File(['Xin chào'], 'phiếu.txt', { type: 'text/plain' });

async function asAdmin() {
  const cloud = await smallCloud();
  cloud.set('classes/WAY-02', { code: 'WAY-02', programId: 'P16', staffUids: [], studentUids: [] });
  const { data } = await cloud.signedIn('demo-admin');
  const content = async (id: string) => {
    const opened = await data.openMaterial({ ...cloud.get(`materials/${id}`), id });
    return opened.mode === 'file' && (await contentOf(opened.href))?.text;
  };
  return { cloud, data, content };
}

test('the staff’s note is never on the material, and a half-done save is completed under its id', async () => {
  const { cloud, data, content } = await asAdmin();
  const input = { ...form, sourceId: 'source-1', sourceNote: 'Chỉ nội bộ' };
  cloud.refuse('write', 'staffMeta');
  const { materialId: id, partial } = await data.saveMaterial(input, file).catch((error) => error);
  expect([partial, JSON.stringify(cloud.get(`materials/${id}`))]).toEqual([
    'upload',
    expect.not.stringContaining('nội bộ'),
  ]);
  cloud.refuse('file');
  await expect(data.saveMaterial({ ...input, id }, file)).rejects.toMatchObject({
    partial: 'upload',
    materialId: id,
  });
  await data.saveMaterial({ ...input, id }, file);
  expect(await data.getMaterialStaffMeta(id)).toMatchObject({
    sourceNote: 'Chỉ nội bộ',
    originalFileName: 'phiếu.txt',
  });
  expect([await content(id), await data.countMaterials()]).toEqual(['Xin chào', 6]);
});

test('a file that was saved anew since it was chosen is named as the reason, and nothing is stored', async () => {
  const { cloud, data } = await asAdmin();
  const slice = () => ({ arrayBuffer: () => Promise.reject(new DOMException('', 'NotReadableError')) });
  const saving = data.saveMaterial(form, Object.assign(new File(['a'], 'a.txt'), { slice }));
  await expect(saving).rejects.toThrow('Không đọc đủ byte của tệp. Chọn lại tệp rồi thử lại.');
  expect(cloud.count('write')).toBe(0);
});

test('a note gives the material its source’s code, none of its words, and can be emptied', async () => {
  const { cloud, data } = await asAdmin();
  const link = { ...form, sourceType: 'url', url: 'https://example.com/a' } as const;
  const coded = await data.saveMaterial({ ...link, sourceNote: 'Bản gốc google_12345678, chưa xin phép' });
  const { id } = await data.saveMaterial({ ...link, sourceNote: 'Chưa xin phép tác giả' });
  expect([coded.id, id].map((key) => cloud.get(`materials/${key}`)?.sourceId)).toEqual([
    'google_12345678',
    '',
  ]);
  await data.saveMaterial({ ...link, id, sourceNote: '' });
  expect(await data.getMaterialStaffMeta(id)).toMatchObject({ sourceNote: '' });
});

test('an edit keeps the file, and takes it along to another class', async () => {
  const { cloud, data, content } = await asAdmin();
  const { id } = await data.saveMaterial({ ...form, sourceId: 'source-1' }, file);
  expect([await data.publishMaterial(id, true), await data.publishMaterial(id, true)]).toEqual([
    { unchanged: false },
    { unchanged: true },
  ]);
  await data.saveMaterial({ ...form, id, classId: 'way-02' });
  expect(cloud.get(`materials/${id}`)).toMatchObject({
    classId: 'WAY-02',
    status: 'published',
    sourceId: 'source-1',
    fileSize: file.size,
    storagePath: expect.stringMatching(/^enrolled\/WAY-02\//),
  });
  expect([await content(id), (await data.listMaterialAudit(id)).length]).toEqual(['Xin chào', 4]);
});

test('a class copy is made once, and gets its file at the next try', async () => {
  const { cloud, data, content } = await asAdmin();
  const source = await data.saveMaterial({ ...form, classId: '', sessionNo: 3 }, file);
  const id = `lnk_${source.id}_WAY-02`;
  cloud.refuse('file');
  await expect(data.linkMaterialToClass(source.id, 'WAY-02')).rejects.toMatchObject({
    partial: 'upload',
    materialId: id,
  });
  expect(await data.linkMaterialToClass(source.id, 'way-02', 7)).toEqual({
    id,
    existed: true,
    hasFile: true,
    pendingFile: false,
    sessions: [3, 7],
  });
  expect(await content(id)).toBe('Xin chào');
  await expect(data.linkMaterialToClass(source.id, 'KID-01')).rejects.toThrow(
    'thuộc khóa P04, không phải P16',
  );
  await expect(data.linkMaterialToClass('m-answers', 'WAY-02')).rejects.toThrow('không chép sang lớp');
});

test('a waiting source becomes one draft, however many lessons it serves', async () => {
  const { data } = await asAdmin();
  const map = (sessionNo: number) =>
    data.mapSourceToSession({ ...form, classId: '', sourceId: 'ab-c', sessionNo });
  const id = 'map_P16_abc_1rzjr';
  expect([await map(9), await map(3)]).toEqual([
    { id, created: true, sessions: [9] },
    { id, created: false, sessions: [3, 9] },
  ]);
  expect(await data.linkMaterialSession(id, 9, false)).toEqual({ unchanged: false, sessions: [3] });
  expect(await data.materialsBySource(['ab-c'])).toMatchObject([{ id, sessionNo: 3 }]);
});

test('what its form has given to others since is not taken for the class’s copy or the course’s draft', async () => {
  const { cloud, data } = await asAdmin();
  const source = { ...form, classId: '', sessionNo: 3, sourceId: 'ab-c' };
  const { id } = await data.mapSourceToSession(source);
  const copy = await data.linkMaterialToClass(id, 'WAY-01');
  cloud.update(`materials/${copy.id}`, { classId: 'WAY-02' });
  await expect(data.linkMaterialToClass(id, 'WAY-01', 5)).rejects.toThrow('nay thuộc lớp WAY-02');
  cloud.update(`materials/${id}`, { classId: 'WAY-01' });
  await expect(data.mapSourceToSession({ ...source, sessionNo: 5 })).rejects.toThrow('nay thuộc lớp WAY-01');
  expect([copy.id, id].map((key) => cloud.get(`materials/${key}`)?.alsoSessionNos ?? [])).toEqual([[], []]);
});

test('the store’s search puts an exact id first, under the same filters', async () => {
  const { data } = await asAdmin();
  const search = (q: string, more = {}) => data.listMaterialsPage({ q, ...more });
  expect(await search('m-archived', { status: 'archived' })).toMatchObject({
    exact: 1,
    rows: [{ exactMatch: true }],
  });
  expect(await search('m-draft', { status: 'archived' })).toMatchObject({ exact: 0, rows: [] });
  expect(await search('Chào hỏi')).toMatchObject({ exact: 0, search: true, rows: [{ id: 'm-greetings' }] });
});

test('plans and standards link only the materials that fit them', async () => {
  const { data } = await asAdmin();
  const lesson = { sessionId: 'P16-1', sessionNo: '' };
  const plan = (materialId: string) =>
    data.saveSessionPlan({
      ...lesson,
      classId: 'WAY-01',
      mode: 'standard',
      custom: { sb: 'Bài 1' },
      staffLinks: [{ materialId }, { materialId }],
    });
  await expect(plan('m-greetings')).rejects.toThrow('“Chào hỏi” là học liệu cho học viên');
  expect(await plan('m-answers')).toEqual({ mode: 'standard', links: 1 });
  const stored = await data.getSessionPlan('WAY-01', 'P16-1');
  expect([stored?.custom, stored?.hasCustom, stored?.sessionNo]).toEqual([{ sb: 'Bài 1' }, true, null]);

  const standard = (...staffLinks: string[]) =>
    data.saveSessionStandard({ ...lesson, programId: 'P16', content: { hw: 'Trang 2' }, staffLinks });
  await expect(standard('m-answers')).rejects.toHaveProperty('code', 'class-bound');
  await standard();
  expect(await data.listSessionStandards('P16')).toEqual(['P16-1']);
  expect(await data.getSessionStandardAdmin('P16', 'P16-1')).toMatchObject({
    exists: true,
    content: { hw: 'Trang 2', sb: '' },
  });

  await data.saveSessionStaff({ sessionId: 'P16-1', classId: 'WAY-01', esl: 'Trò chơi' });
  await expect(data.saveSessionStaff({ sessionId: 'P16-1', classId: 'WAY-02' })).rejects.toMatchObject({
    code: 'wrong-class',
    classId: 'WAY-01',
  });
});
