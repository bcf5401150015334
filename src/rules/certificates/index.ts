/** The life of a certificate: draft, published, revoked. The page, the phone and the providers all decide by this. */
import { numeric } from '../../common/number';
import { fields, type Loose } from '../../common/record';
import { text, trimmed, unmarked } from '../../common/text';
import { UPLOAD_MAX, UPLOAD_MAX_BYTES } from '../../common/upload';
import { vietnamMidnight, vietnamTime } from '../../common/vietnam-time';
import type { Certificate } from '../../records';

type Maybe<T> = T | null | undefined;
type AnyCertificate = Maybe<Loose<Certificate>>;

export type CertificateState = 'draft' | 'published' | 'revoked' | 'legacy' | 'unknown';
export type CertificateCheck = { readonly ok: true } | { readonly ok: false; readonly reason: string };
export type CertificateForm = Pick<
  Certificate,
  'studentUid' | 'classId' | 'title' | 'kind' | 'note' | 'demo' | 'issuedAtMs'
>;

export const MAX_BYTES = UPLOAD_MAX_BYTES;

/** The accepted media types and the ending that a stored file gets. */
export const TYPES: Readonly<Record<string, string>> = {
  'application/pdf': 'pdf',
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/webp': 'webp',
};

/** A certificate that names no kind is of the first. */
export const KINDS = ['Hoàn thành khóa', 'Hoàn thành chặng', 'Tham gia chương trình', 'Khác'] as const;

/** What learners and parents may read. Authors, reasons and history stand in a private record. */
export const PUBLIC_KEYS = [
  'studentUid',
  'classId',
  'programId',
  'title',
  'kind',
  'issuedAtMs',
  'note',
  'demo',
  'status',
  'fileVersion',
  'filePath',
  'fileName',
  'contentType',
  'fileSize',
  'publishedAtMs',
  'updatedAtMs',
] as const;

export const ACTIONS = ['certSave', 'certAttach', 'certPublish', 'certRevoke'] as const;

/** The only fields that the form may send: a score, a band or a percentage never stands on a certificate. */
const FORM_KEYS: readonly string[] = [
  'certId',
  'studentUid',
  'classId',
  'title',
  'kind',
  'issuedAt',
  'note',
  'demo',
  'opId',
];

const STATE_LABELS: Readonly<Record<CertificateState, string>> = {
  draft: 'Nháp — học viên chưa thấy',
  published: 'Đã công bố',
  revoked: 'Đã thu hồi',
  legacy: 'Bản cũ (đang hiển thị)',
  unknown: 'Trạng thái lạ — ẩn',
};

const HISTORY_LABELS = new Map([
  ['create', 'Tạo nháp'],
  ['edit', 'Sửa thông tin'],
  ['file', 'Tải tệp'],
  ['replaceFile', 'Thay tệp'],
  ['publish', 'Công bố'],
  ['revoke', 'Thu hồi'],
]);

const ok: CertificateCheck = { ok: true };

function refuse(reason: string): { readonly ok: false; readonly reason: string } {
  return { ok: false, reason };
}

export function statusOf(c: AnyCertificate): CertificateState {
  if (!c) return 'unknown';
  // Certificates from before the lifecycle existed have no status; they were on show and stay so.
  if (c.status === undefined) return 'legacy';
  return c.status === 'draft' || c.status === 'published' || c.status === 'revoked' ? c.status : 'unknown';
}

export function learnerVisible(c: AnyCertificate): boolean {
  return ['published', 'legacy'].includes(statusOf(c));
}

export function stateLabel(c: AnyCertificate): string {
  return STATE_LABELS[statusOf(c)];
}

/** 00:00 in Vietnam of a day that exists, or null. */
export function dateToMs(d: unknown): number | null {
  const date = trimmed(d);
  const ms = vietnamMidnight(date);
  return date && msToDate(ms) === date ? ms : null;
}

export function msToDate(ms: unknown): string {
  return typeof ms === 'number' ? vietnamTime(ms).date : '';
}

export function normalize(
  p: unknown,
): { readonly ok: true; readonly value: CertificateForm } | { readonly ok: false; readonly reason: string } {
  const form = fields(p);
  const foreign = Object.keys(form).filter((key) => !FORM_KEYS.includes(key));
  if (foreign.length) return refuse(`Trường không được phép: ${foreign.join(', ')}.`);
  const studentUid = trimmed(form.studentUid);
  if (!studentUid) return refuse('Chọn học viên.');
  if (!/^[A-Za-z0-9_-]{1,128}$/.test(studentUid)) return refuse('Mã học viên không hợp lệ.');
  const classId = trimmed(form.classId).toUpperCase();
  if (!classId) return refuse('Chọn lớp.');
  if (!/^[A-Z0-9_-]{1,40}$/.test(classId)) return refuse('Mã lớp không hợp lệ.');
  const title = trimmed(form.title);
  if (!title) return refuse('Nhập tên chứng nhận.');
  if (title.length > 160) return refuse('Tên chứng nhận tối đa 160 ký tự.');
  const kind = trimmed(form.kind) || KINDS[0];
  if (kind.length > 60) return refuse('Loại chứng nhận tối đa 60 ký tự.');
  const note = trimmed(form.note);
  if (note.length > 500) return refuse('Ghi chú tối đa 500 ký tự.');
  const issuedAtMs = dateToMs(form.issuedAt);
  if (issuedAtMs === null) return refuse('Ngày cấp phải là ngày hợp lệ (YYYY-MM-DD).');
  return {
    ok: true,
    value: { studentUid, classId, title, kind, note, demo: form.demo === true, issuedAtMs },
  };
}

export function fileExt(type: unknown): string {
  const key = text(type);
  return (Object.hasOwn(TYPES, key) && TYPES[key]) || '';
}

/** A name to read in a download folder: marks are folded, other characters become hyphens. */
export function safeName(name: unknown, type: unknown): string {
  const folded = unmarked(trimmed(name).replace(/\.[A-Za-z0-9]+$/, ''))
    .replace(/[^A-Za-z0-9_-]+/g, '-')
    .replace(/^-+|(?<!-)-+$/g, '')
    .slice(0, 60);
  return `${folded || 'chung-nhan'}.${fileExt(type) || 'bin'}`;
}

export function filePath(
  certId: Certificate['id'],
  version: number,
  name: string,
  tag?: Maybe<string>,
): string {
  return `certificates/${certId}/v${version}${tag ? `-${tag}` : ''}/${name}`;
}

/** Where a chosen file waits until it is attached. */
export function uploadPath(certId: Certificate['id'], uploadId: string, type: unknown): string {
  return `certificates-upload/${certId}/${uploadId}.${fileExt(type) || 'bin'}`;
}

export function checkFile(
  meta: Maybe<{ readonly contentType?: unknown; readonly size?: unknown }>,
): CertificateCheck {
  if (!fileExt(meta?.contentType)) return refuse('Chỉ nhận PDF hoặc ảnh PNG / JPG / WEBP.');
  const size = numeric(meta?.size);
  if (!(size > 0)) return refuse('Tệp rỗng.');
  return size > MAX_BYTES ? refuse(`Tệp tối đa ${UPLOAD_MAX}.`) : ok;
}

export function canEdit(c: AnyCertificate): boolean {
  return ['draft', 'published'].includes(statusOf(c));
}

export function canAttach(c: AnyCertificate): boolean {
  return canEdit(c);
}

export function canPublish(c: AnyCertificate): CertificateCheck {
  if (statusOf(c) !== 'draft') return refuse('Chỉ công bố được bản nháp.');
  if (numeric(c?.fileVersion) > 0) return ok;
  return refuse('Chưa có tệp chứng nhận — tải tệp lên trước khi công bố.');
}

export function canRevoke(c: AnyCertificate, reason: unknown): CertificateCheck {
  if (!learnerVisible(c)) return refuse('Chỉ thu hồi được chứng nhận đang hiển thị.');
  const given = trimmed(reason);
  if (!given) return refuse('Nhập lý do thu hồi (chỉ quản trị thấy).');
  return given.length > 300 ? refuse('Lý do tối đa 300 ký tự.') : ok;
}

export type PublicCertificate = Partial<Certificate> & {
  readonly id: Certificate['id'];
  readonly state: CertificateState;
};

export function publicView(id: Certificate['id'], c: Maybe<Partial<Certificate>>): PublicCertificate {
  const shown = PUBLIC_KEYS.filter((key) => c?.[key] !== undefined).map((key) => [key, c?.[key]]);
  return { id, ...Object.fromEntries(shown), state: statusOf(c) };
}

/**
 * Tells a repeated write from another one under the same operation id. Providers store and compare this text: the
 * order of the keys, and numbers and flags as such, are part of it.
 */
export function opFingerprint(action: unknown, data: unknown): string {
  return `${text(action)}:${JSON.stringify(fingerprintBody(text(action), fields(data)))}`;
}

function fingerprintBody(action: string, data: Readonly<Record<string, unknown>>): Record<string, unknown> {
  const certId = trimmed(data.certId);
  switch (action) {
    case 'certSave':
      return {
        certId,
        studentUid: trimmed(data.studentUid),
        classId: trimmed(data.classId).toUpperCase(),
        title: trimmed(data.title),
        kind: trimmed(data.kind),
        issuedAt: trimmed(data.issuedAt),
        note: trimmed(data.note),
        demo: data.demo === true,
      };
    case 'certAttach':
      return {
        certId,
        version: numeric(data.version),
        uploadPath: trimmed(data.uploadPath),
        fileName: trimmed(data.fileName),
      };
    case 'certPublish':
      return { certId };
    case 'certRevoke':
      return { certId, reason: trimmed(data.reason) };
    default:
      return { raw: trimmed(action) };
  }
}

/** "Thay tệp · bản tệp v2 · 2025-03-04 05:06", with the time as it was stored. */
export function historyLine(h: unknown): string {
  const event = fields(h);
  const action = text(event.action);
  return [
    HISTORY_LABELS.get(action) ?? action,
    event.version ? `bản tệp v${text(event.version)}` : '',
    event.reason ? `lý do: ${text(event.reason)}` : '',
    text(event.at).slice(0, 16).replace('T', ' '),
  ]
    .filter(Boolean)
    .join(' · ');
}
