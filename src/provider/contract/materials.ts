import type {
  AuditEntry,
  ClassRecord,
  Material,
  MaterialKind,
  MaterialStaffMeta,
  ProgramId,
} from '../../records';
import type { LearnerMaterial } from '../../rules/materials/learner-rows';
import type { Choice, ClassScope, Cursor, FormNumber, OfflineEcho, Page, Paging, Row } from './shapes';

/** In the cloud, learners and parents get a class's materials as `opaque` rows: a `ref` in place of path and link. */
export type ListedMaterial = Row<Material & Omit<LearnerMaterial, keyof Material>>;

/** With `programId`, staff get the programme's own materials too. */
export type MaterialScope = ClassScope & Readonly<{ programId?: ProgramId }>;

export type MaterialFilters = Readonly<{
  kind?: Choice<MaterialKind>;
  programId?: ProgramId;
  classId?: ClassRecord['code'];
  status?: Choice<Material['status'] | 'archived'>;
}>;

/** `bind`: only those of a class, or only those of a whole programme. */
export type MaterialQuery = MaterialFilters &
  Paging &
  Readonly<{ q?: string; bind?: Choice<'class' | 'program'> }>;

/** The cloud puts `exact` matches of id, title or source before the first page of a search. */
export type MaterialPage = Page<Row<Material> & { readonly exactMatch?: true }> &
  Readonly<{ exact?: number; search?: boolean }>;

/** The phone's editor writes these with the material. The cloud works them out itself. */
type PhoneMaterialFields = Partial<Pick<Material, 'visibility' | 'status' | 'published'>>;

/**
 * Without an `id` it makes a new draft, and also with one that no material has yet: the portal names a new one itself, so
 * that saving again after a lost answer makes no second.
 */
export type MaterialInput = Pick<Material, 'kind' | 'title' | 'programId'> &
  Partial<
    Pick<
      Material,
      'id' | 'description' | 'classId' | 'sourceType' | 'url' | 'sourceId' | 'studentUid' | 'isTemplate'
    >
  > &
  PhoneMaterialFields &
  Readonly<{
    sessionNo?: FormNumber | null;
    /** For staff only; it is kept apart from the material. */
    sourceNote?: string;
    /** The form could not read the stored note, so its empty field says nothing. */
    keepStaffMeta?: boolean;
    /** A draft of a known source, whose file comes later. */
    pendingFile?: boolean;
  }>;

/** `existingId`: the programme's material that was already made from this source. */
export type SourceMapInput = MaterialInput &
  Readonly<{ sourceId: string; sessionNo: FormNumber; existingId?: Material['id'] }>;

/** `auditFailed`: the publication stands, but the change log did not get it. */
export type PublishAnswer = Partial<Material> & Readonly<{ unchanged?: boolean; auditFailed?: true }>;

/** The lesson numbers that a material serves after the change. */
type Bound = Readonly<{ sessions: readonly number[] }>;
export type SessionLinkAnswer = Bound & Readonly<{ unchanged: boolean }>;
export type ClassCopyAnswer = Bound &
  Readonly<{ id: Material['id']; existed: boolean; hasFile: boolean; pendingFile: boolean }>;
export type SourceMapAnswer = Bound & Readonly<{ id: Material['id']; created: boolean }>;

export type MaterialAuditRow = Row<
  Pick<AuditEntry, 'action' | 'byUid' | 'atMs'> &
    Pick<Material, 'classId' | 'sessionNo'> &
    Readonly<{ rightsChecked: boolean }>
>;

export type ProgramMaterialsCursor = Readonly<{
  classId: ClassRecord['code'];
  programId: ProgramId;
  after: Material['id'];
}>;

/** More follow while it is `truncated`. `reason` says why the teacher gets none. */
export type ProgramMaterialsPage = Readonly<{
  rows: readonly Row<Material>[];
  truncated: boolean;
  cursor: ProgramMaterialsCursor | null;
  reason?: string;
}>;

/** Asks the server for one page of a list of one class; the first has no cursor. */
export type ClassPageQuery = Readonly<{ classId: ClassRecord['code']; cursor?: Cursor }>;

/** What the server lists for a learner or parent. An empty cursor ends the list; an empty page does not. */
export type LearnerPage<T> = Readonly<{
  ok?: boolean;
  classId?: ClassRecord['code'];
  rows: readonly T[];
  cursor: string | null;
}>;

export type ServedMaterial = Pick<LearnerMaterial, 'ref'> & Partial<LearnerMaterial>;

export interface MaterialOperations {
  listMaterials(scope?: MaterialScope): Promise<ListedMaterial[]>;
  /** An older name of `listMaterials`; the cloud ignores the scope. */
  materials(scope?: MaterialScope): Promise<ListedMaterial[]>;
  listMaterialsPage(query?: MaterialQuery): Promise<MaterialPage>;
  /** `indexedOnly`: those that the cloud's search can find. */
  countMaterials(filters?: MaterialFilters & { readonly indexedOnly?: boolean }): Promise<number | null>;
  /** `capped`: the programme may have more than these. */
  listMaterialsOfProgram(
    programId: ProgramId,
  ): Promise<{ readonly rows: readonly Row<Material>[]; readonly capped: boolean }>;
  /** In the cloud, of the first 30 sources. */
  materialsBySource(sourceIds: readonly string[]): Promise<Row<Material>[]>;
  getMaterialStaffMeta(
    id: Material['id'],
  ): Promise<(Partial<MaterialStaffMeta> & { readonly missing?: true }) | null>;
  /** Newest first. */
  listMaterialAudit(id: Material['id']): Promise<MaterialAuditRow[]>;

  /** The cloud answers the `id` alone, and may fail half-way: see `partial` on the error. */
  saveMaterial(input: MaterialInput, file?: File | null): Promise<Row<Material>>;
  publishMaterial(
    id: Material['id'],
    on: boolean,
    options?: { readonly rightsChecked?: boolean },
  ): Promise<PublishAnswer>;
  archiveMaterial(id: Material['id'], on: boolean): Promise<OfflineEcho<Material>>;
  /** Only in the cloud, as are the next two. */
  linkMaterialSession(id: Material['id'], sessionNo: FormNumber, on: boolean): Promise<SessionLinkAnswer>;
  linkMaterialToClass(
    id: Material['id'],
    classId: ClassRecord['code'],
    sessionNo?: FormNumber | null,
  ): Promise<ClassCopyAnswer>;
  mapSourceToSession(input: SourceMapInput): Promise<SourceMapAnswer>;
}
