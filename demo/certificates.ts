/*
 * Builds the demo certificates, their PDF files and the private history of each from one table.
 * For each item `certificates` yields two records: the certificate itself and, under a longer key,
 * its creation data and events. Both are derived from the same item, so the times in `certificate`
 * and `history` have to agree. The shared `Files` object receives a PDF for every item that has an
 * English line.
 */
import type { Certificate, User } from '../src/records';
import { filePath, normalize, safeName } from '../src/rules/certificates';
import type { Calendar } from './calendar';
import { classPlans } from './classes';
import { pdf } from './courses/print/pdf';
import type { Files } from './files';
import { accepted } from './places';

/**
 * What the table states about one certificate. An empty `english` means that no file has been
 * uploaded yet, which leaves the file fields blank and the `file` event out.
 */
interface Item {
  readonly id: Certificate['id'];
  readonly studentUid: User['uid'];
  readonly classId: string;
  readonly title: string;
  readonly kind: string;
  readonly note?: string;
  /** The line under the learner's name. */
  readonly english: string;
  /** Days before today. */
  readonly issued: number;
  /** Absent on a certificate from before they had a status. */
  readonly status?: Certificate['status'];
  /**
   * Unlike `issued`, `day` is a calendar offset and therefore negative: issued 60 and day -52 mean
   * revoked eight days after the issue.
   */
  readonly revoked?: { readonly day: number; readonly reason: string };
}

const items: readonly Item[] = [
  {
    id: 'cert-way-ha-anh',
    studentUid: 'demo-hv-a',
    classId: 'WAY-01',
    title: 'Hoàn thành chặng 1 – IELTS Waystage',
    kind: 'Hoàn thành chặng',
    english: 'has completed Stage 1 of the IELTS Waystage course.',
    note: 'Trao trước lớp ở buổi 13.',
    issued: 8,
    status: 'published',
  },
  {
    id: 'cert-hung-bien',
    studentUid: 'demo-hv-b',
    classId: 'WAY-01',
    title: 'Kể chuyện trước khán giả',
    kind: 'Tham gia chương trình',
    english: 'told a story on stage at the Quilo Story Day.',
    issued: 160,
  },
  {
    id: 'cert-b2-phuong-thao',
    studentUid: 'hv-48',
    classId: 'B2-01',
    title: 'Hoàn thành khóa B2',
    kind: 'Hoàn thành khóa',
    english: 'has completed the B2 course of 48 lessons.',
    issued: 60,
    status: 'published',
  },
  {
    id: 'cert-b2-dinh-phuc',
    studentUid: 'hv-49',
    classId: 'B2-01',
    title: 'Hoàn thành khóa B2',
    kind: 'Hoàn thành khóa',
    english: '',
    note: 'Chờ học bù hai buổi cuối rồi mới tải tệp.',
    issued: 3,
    status: 'draft',
  },
  {
    id: 'cert-b2-duc-thang',
    studentUid: 'hv-51',
    classId: 'B2-01',
    title: 'Hoàn thành khóa B2',
    kind: 'Hoàn thành khóa',
    english: 'has completed the B2 course of 49 lessons.',
    issued: 60,
    status: 'revoked',
    revoked: { day: -52, reason: 'In sai số buổi của khóa. Đã hẹn gia đình đổi bản mới.' },
  },
];

/**
 * `revokeReason` is empty unless the certificate was revoked. The events in `history` run from
 * oldest to newest.
 */
interface PrivateMeta {
  readonly createdAtMs: number;
  readonly createdBy: User['uid'];
  readonly revokeReason: string;
  readonly history: readonly Readonly<Record<string, string | number>>[];
}

type StoredCertificate = Certificate | PrivateMeta;

/** Each certificate and, beside it, what only administrators read. */
export function certificates(
  calendar: Calendar,
  files: Files,
  users: Readonly<Record<User['uid'], User>>,
): Record<string, StoredCertificate> {
  return Object.fromEntries(
    items.flatMap((item): [string, StoredCertificate][] => [
      [item.id, certificate(calendar, files, item, users[item.studentUid]?.name ?? '')],
      [`${item.id}/private/meta`, history(calendar, item)],
    ]),
  );
}

function certificate(calendar: Calendar, files: Files, item: Item, learner: string): Certificate {
  const { id, studentUid, classId, title, kind, note, english, issued, status } = item;
  const form = { studentUid, classId, title, kind, note, issuedAt: calendar.day(-issued), demo: true };
  const name = safeName(`Chứng nhận ${learner}`, 'application/pdf');
  // Version 1 in the path matches `fileVersion` below and the `file` event in the history; change
  // all three together.
  const file = english
    ? files.add(filePath(id, 1, name), name, drawing(learner, english, calendar.day(-issued)))
    : undefined;
  // A missing status is left out altogether, not stored as undefined, and brings no
  // `publishedAtMs` either. A revoked certificate keeps its time of publication, while
  // `updatedAtMs` moves to the day it was revoked.
  return {
    id,
    ...accepted(normalize(form)),
    programId: classPlans[classId]?.programId ?? '',
    ...(status && { status }),
    fileVersion: file ? 1 : 0,
    filePath: file?.storagePath ?? '',
    fileName: file?.fileName ?? '',
    contentType: file?.contentType ?? '',
    fileSize: file?.fileSize ?? 0,
    ...(status && status !== 'draft' && { publishedAtMs: calendar.at(-issued, '17:30') }),
    updatedAtMs: calendar.at(item.revoked?.day ?? -issued, '17:30'),
  };
}

function drawing(learner: string, english: string, date: string): Buffer {
  const lines = [
    english,
    '',
    '',
    '',
    `Certificate of the Quilo English Centre, Hanoi, ${date}`,
    'Phan Thanh Hương',
  ];
  return pdf('certificate', [{ kicker: 'Chứng nhận · Certificate', title: learner, lines }]);
}

/**
 * Events are added in order of time: created at 16:40, file ten minutes later at 16:50, published
 * at 17:30, revoked on its own day. `cert-b2-duc-thang` gets all four, `cert-hung-bien` without a
 * status only the first two, and the draft without a file just `create`.
 */
function history(calendar: Calendar, { english, issued, status, revoked }: Item): PrivateMeta {
  const createdAtMs = calendar.at(-issued, '16:40');
  // `more` carries what only some events have, the file version or the reason for revoking.
  const event = (action: string, atMs: number, more: Readonly<Record<string, string | number>> = {}) => ({
    action,
    byUid: 'demo-admin',
    at: new Date(atMs).toISOString(),
    ...more,
  });
  return {
    createdAtMs,
    createdBy: 'demo-admin',
    revokeReason: revoked?.reason ?? '',
    history: [
      event('create', createdAtMs),
      ...(english ? [event('file', createdAtMs + 600_000, { version: 1 })] : []),
      ...(status && status !== 'draft' ? [event('publish', calendar.at(-issued, '17:30'))] : []),
      ...(revoked ? [event('revoke', calendar.at(revoked.day, '17:30'), { reason: revoked.reason })] : []),
    ],
  };
}
