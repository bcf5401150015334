import { isStaffKind } from '../../common/centre/material-kinds';
import { newId as idWithTime } from '../../common/id';
import { finite } from '../../common/number';
import { fields, type Loose } from '../../common/record';
import { text, trimmed } from '../../common/text';
import { storageName } from '../../common/upload';
import type { Material, User } from '../../records';
import { visibilityOf } from './kinds';

/** What a material form sends. `sourceNote` is for staff only and kept apart from the record. */
export type MaterialForm = Loose<Material & { readonly sourceNote: string }>;

/** `kind` stays as the form gave it; `checkMeta` has refused the unknown ones. */
interface NewMaterial extends Omit<Material, 'id' | 'kind'> {
  readonly kind: string;
}

export function newId(): string {
  return idWithTime('m', 6);
}

export function buildCreateData(payload: MaterialForm, uid: User['uid']): NewMaterial {
  const isTemplate = payload.isTemplate === true;
  const visibility = visibilityOf(payload.kind, isTemplate);
  const sourceType = payload.sourceType === 'url' ? 'url' : 'upload';
  return {
    kind: text(payload.kind),
    title: trimmed(payload.title),
    description: trimmed(payload.description).slice(0, 1000),
    programId: trimmed(payload.programId),
    classId: trimmed(payload.classId),
    sessionNo: finite(payload.sessionNo),
    status: 'draft',
    visibility,
    sourceType,
    storagePath: text(payload.storagePath),
    url: sourceType === 'url' ? trimmed(payload.url) : '',
    fileName: text(payload.fileName),
    fileSize: finite(payload.fileSize) ?? 0,
    contentType: text(payload.contentType),
    sourceId: sourceIdOf(payload),
    studentUid: visibility === 'personal' ? trimmed(payload.studentUid) : '',
    isTemplate,
    templateLabel: isTemplate ? 'Mẫu — chưa phải báo cáo học viên' : '',
    byUid: uid,
  };
}

/** The folder says who may read the file; the storage rules go by it. */
export function storagePath(meta: Loose<Material>, fileName: unknown): string {
  return `${folderOf(meta)}/${text(meta.id)}/${storageName(fileName)}`;
}

function folderOf(meta: Loose<Material>): string {
  const { kind } = meta;
  const classId = text(meta.classId);
  const isReport = kind === 'progressReport';
  if (isStaffKind(kind) || (isReport && meta.isTemplate === true)) {
    if (!classId) return 'draft';
    return `${kind === 'answerKey' ? 'answers' : 'staff'}/${classId}`;
  }
  if (isReport) return `personal/${classId || '_none'}/${text(meta.studentUid)}`;
  if (classId) return `enrolled/${classId}`;
  return meta.programId ? `programs/${meta.programId}` : 'draft';
}

/** The file's id in the centre's source store when the text holds one, else the bare file name. */
export function sourceIdOf(payload: MaterialForm): string {
  const raw = (text(payload.sourceId) || text(payload.sourceNote) || text(payload.fileName)).trim();
  const sourceId = /google_[A-Za-z0-9_-]{8,}/.exec(raw)?.[0];
  return (sourceId ?? afterFolders(raw)).slice(0, 80);
}

/** Of a note of several lines, the first with a slash names the file; what follows it stays. */
function afterFolders(raw: string): string {
  const lineEnd = raw.indexOf('\n', raw.search(/[/\\]/));
  const until = lineEnd < 0 ? raw.length : lineEnd;
  return raw.slice(Math.max(raw.lastIndexOf('/', until), raw.lastIndexOf('\\', until)) + 1);
}

export function staffNoteOf(payload: MaterialForm | null | undefined): string {
  return trimmed(payload?.sourceNote).slice(0, 400);
}

interface StoreFilter {
  readonly term?: string;
  readonly programId?: string;
  readonly classId?: string;
  readonly kind?: string;
  readonly status?: string;
  /** Bound to a class, or to a programme only. */
  readonly bind?: string;
  readonly relation?: string;
}

/** The rows of the materials store that a filter leaves. Marks count: "de cuong" does not find "Đề cương". */
export function filterRows<Row extends object>(
  rows: readonly Row[] | null | undefined,
  filter?: StoreFilter | null,
): Row[] {
  const { bind, relation, ...wanted } = filter ?? {};
  const term = trimmed(wanted.term).normalize().toLowerCase();
  return (rows ?? []).filter((candidate) => {
    const row = fields(candidate);
    for (const field of ['programId', 'classId', 'kind', 'status'] as const)
      if (wanted[field] && row[field] !== wanted[field]) return false;
    if (bind === 'program' && row.classId) return false;
    if (bind === 'class' && !row.classId) return false;
    if (relation && text(row.relation) !== relation) return false;
    const searched = [row.title, row.fileName, row.kind, row.sourceId, row.sourceNote];
    return !term || searched.map(text).join(' ').normalize().toLowerCase().includes(term);
  });
}
