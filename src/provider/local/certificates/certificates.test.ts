import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import {
  fixtureCore,
  fixtureNow,
  memoryEnvironment,
  signInFixture,
} from '../../../../test/fixtures/local-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import { certificateOperations } from './certificates';

beforeAll(() => loadScripts('cert-ops'));

const form = { studentUid: 'demo-hv-a', classId: 'way-01', title: 'Hoàn thành A1', issuedAt: '2026-09-21' };
const pdf = (content = '%PDF') => new File([content], 'Chứng nhận Đỗ.pdf', { type: 'application/pdf' });

function centre(uid = 'demo-admin') {
  const environment = memoryEnvironment();
  const core = fixtureCore(uid, environment);
  return { core, environment, data: certificateOperations(core) };
}

type Centre = ReturnType<typeof centre>;

async function withFile({ data }: Centre, certId: string, version = 1): Promise<void> {
  const uploadPath = await data.certUpload(certId, pdf());
  await data.certAttach({ certId, version, uploadPath, opId: `attach-${certId}-${version}` });
}

test('a certificate from draft to revocation', async () => {
  const { core, environment, data } = centre();
  const { certId } = await data.certSave({ ...form, opId: 'save-1' });
  expect(core.doc('certificates', certId)).toEqual({
    id: certId,
    studentUid: 'demo-hv-a',
    classId: 'WAY-01',
    programId: 'P16',
    title: 'Hoàn thành A1',
    kind: 'Hoàn thành khóa',
    note: '',
    demo: false,
    issuedAtMs: Date.UTC(2026, 8, 20, 17),
    status: 'draft',
    fileVersion: 0,
    updatedAtMs: fixtureNow,
  });
  await expect(data.certPublish({ certId, opId: 'early' })).rejects.toThrow(
    'Chưa có tệp chứng nhận — tải tệp lên trước khi công bố.',
  );

  const uploadPath = await data.certUpload(certId, pdf());
  const attached = await data.certAttach({ certId, version: 1, uploadPath, opId: 'attach' });
  expect(attached.version).toBe(1);
  expect(attached.filePath).toMatch(
    new RegExp(`^certificates/${certId}/v1-file-\\w+-\\w+/Chung-nhan-Do\\.pdf$`),
  );
  expect(await environment.bytes.get(attached.filePath)?.text()).toBe('%PDF');

  await data.certPublish({ certId, opId: 'publish' });
  expect(core.store.get('certificates', certId)).toMatchObject({
    status: 'published',
    publishedAtMs: fixtureNow,
    fileSize: 4,
  });
  core.openFiles.set(environment.urls.create(pdf()), 'a.pdf');
  await data.certRevoke({ certId, reason: ' Sai tên ', opId: 'revoke' });
  expect([core.store.get('certificates', certId)?.status, environment.blobUrls.size]).toEqual(['revoked', 0]);

  const event = { byUid: 'demo-admin', at: new Date(fixtureNow).toISOString() };
  expect(await data.certHistory(certId)).toEqual({
    history: [
      { ...event, action: 'create' },
      { ...event, action: 'file', version: 1 },
      { ...event, action: 'publish' },
      { ...event, action: 'revoke', reason: 'Sai tên' },
    ],
    revokeReason: 'Sai tên',
    createdAtMs: fixtureNow,
  });
  await expect(data.certSave({ ...form, certId })).rejects.toThrow('sửa chứng nhận đã thu hồi');
  await expect(data.certUpload(certId, pdf())).rejects.toThrow('Chứng nhận không được thay tệp.');
});

test('a retry answers as before and changes nothing', async () => {
  const { core, data } = centre();
  const count = () => core.store.entries('certificates').length;
  const saved = await data.certSave({ ...form, opId: 'save' });
  const before = count();
  expect([await data.certSave({ ...form, opId: 'save' }), count()]).toEqual([saved, before]);

  const uploadPath = await data.certUpload(saved.certId, pdf());
  const attach = { ...saved, version: 1, uploadPath, opId: 'attach' };
  const attached = await data.certAttach(attach);
  expect(await data.certAttach(attach)).toEqual(attached);

  await data.certPublish({ ...saved, opId: 'publish' });
  expect(await data.certPublish({ ...saved, opId: 'publish' })).toEqual({ ok: true });
  const history = (await data.certHistory(saved.certId)).history;
  expect(history.map((event) => Reflect.get(Object(event), 'action'))).toEqual(['create', 'file', 'publish']);
  await expect(data.certRevoke({ ...saved, reason: 'x', opId: 'publish' })).rejects.toThrow(
    'Mã thao tác đã dùng với dữ liệu khác.',
  );
});

test('refusals', async () => {
  const { core, data } = centre();
  const certId = 'cert-draft';
  core.write('certificates', certId, { fileVersion: 0 });
  const uploadPath = await data.certUpload(certId, pdf());
  const attach = { certId, version: 1, uploadPath, opId: 'a' };
  const cases: [string, () => Promise<unknown>][] = [
    ['Trường không được phép: programId.', () => unchecked(data).certSave({ ...form, programId: 'P16' })],
    ['Học viên chưa ghi danh lớp này.', () => data.certSave({ ...form, classId: 'KID-01' })],
    ['Học viên chưa ghi danh lớp này.', () => data.certSave({ ...form, studentUid: 'demo-gv' })],
    ['Không tìm thấy chứng nhận.', () => data.certSave({ ...form, certId: 'gone' })],
    [
      'Không đổi phạm vi hoặc sửa chứng nhận đã thu hồi.',
      () => data.certSave({ ...form, certId, studentUid: 'demo-hv-b' }),
    ],
    ['Mã chứng nhận không hợp lệ.', () => data.certHistory('cert-a/private/meta')],
    ['Chỉ nhận PDF hoặc ảnh PNG / JPG / WEBP.', () => unchecked(data).certUpload(certId, new Blob(['x']))],
    ['Thiếu mã thao tác chứng nhận.', () => data.certAttach({ ...attach, opId: '' })],
    ['Mã thao tác không hợp lệ.', () => data.certAttach({ ...attach, opId: 'a b' })],
    ['Phiên bản tệp không khớp — đọc lại rồi thử.', () => data.certAttach({ ...attach, version: 2 })],
    [
      'Phiên bản tệp không khớp — đọc lại rồi thử.',
      () => unchecked(data).certAttach({ ...attach, version: '1' }),
    ],
    [
      'Tệp tạm không thuộc chứng nhận này.',
      () => data.certAttach({ ...attach, certId: 'cert-a', version: 2 }),
    ],
    [
      'Lý do tối đa 300 ký tự.',
      () => data.certRevoke({ certId: 'cert-a', opId: 'r', reason: 'x'.repeat(301) }),
    ],
    ['Chỉ thu hồi được chứng nhận đang hiển thị.', () => data.certRevoke({ certId, opId: 'r', reason: 'x' })],
  ];
  const before = core.store.text();
  for (const [message, run] of cases) await expect(run(), message).rejects.toThrow(message);
  expect(core.store.text()).toBe(before);

  signInFixture(core, 'demo-gv');
  await expect(data.certSave(form)).rejects.toThrow('Chỉ quản trị demo được sửa chứng nhận.');
  await expect(data.certHistory(certId)).rejects.toThrow();
});

test('a withdrawn learner may still get a certificate', async () => {
  const { data } = centre();
  expect(await data.certSave({ ...form, studentUid: 'hv-chi' })).toHaveProperty('certId');
});

test('what happens during a wait on the files is noticed', async () => {
  const sample = centre();
  const { core, environment, data } = sample;
  const { certId } = await data.certSave(form);
  const uploadPath = await data.certUpload(certId, pdf());
  const attach = (opId: string) => data.certAttach({ certId, version: 1, uploadPath, opId });
  const race = await Promise.allSettled([attach('one'), attach('two')]);
  expect(race.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  expect(race[1]).toMatchObject({ reason: { message: 'Chứng nhận vừa thay đổi phiên bản.' } });

  const publishing = data.certPublish({ certId, opId: 'publish' });
  core.write('certificates', certId, { fileVersion: 2 });
  await expect(publishing).rejects.toThrow('Tệp hiện tại không khớp chứng nhận — đọc lại rồi thử.');

  const uploading = data.certUpload(certId, pdf());
  signInFixture(core, 'demo-gv');
  await expect(uploading).rejects.toThrow('Chỉ quản trị demo được sửa chứng nhận.');
  // The upload and its attached copy; what failed gave its room back.
  expect(environment.bytes.size).toBe(2);

  signInFixture(core, 'demo-admin');
  const before = core.store.text();
  environment.full = true;
  await expect(data.certRevoke({ certId: 'cert-a', reason: 'x', opId: 'r' })).rejects.toMatchObject({
    code: 'demo-storage-failed',
  });
  expect(core.store.text()).toBe(before);
});

test('a published certificate takes a new file and stays published', async () => {
  const sample = centre();
  const { core, data } = sample;
  await withFile(sample, 'cert-a', 2);
  expect(core.store.get('certificates', 'cert-a')).toMatchObject({ status: 'published', fileVersion: 2 });
  expect((await data.certHistory('cert-a')).history).toMatchObject([{ action: 'replaceFile', version: 2 }]);
});

test('lists by state', async () => {
  const { data } = centre();
  const ids = async (state?: string) =>
    (await unchecked(data).listCertificatesPage({ state })).rows.map(({ id }) => id);
  expect(await ids('legacy')).toEqual(['cert-old']);
  expect(await ids()).toEqual(['cert-a', 'cert-old', 'cert-draft', 'cert-revoked']);
});
