/*
 * Builds the list of materials for one session from the entries of the catalogue and the records
 * of the store. Catalogue entries come first, each joined to a record with the same source id;
 * records bound to the session by number and not yet used follow. All become rows of one shape,
 * whose action says how they open. For learners the list is narrowed in stages: entries before the
 * join, linked records before they become rows, and finished rows at the end, where repeated
 * sources go too.
 */
import { isStaffKind } from '../../common/centre/material-kinds';
import { isStaffRole } from '../../common/centre/staff-role';
import { filled, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { CatalogMaterial, CatalogSession } from '../../curriculum-tables';
import type { LearnerRow } from '../materials/learner-rows';
import { numbersOf } from './numbers';
import { explicitSessions } from './record-sessions';
import { materialIdOf } from './session-map';

/** One material on a session's page, from the catalogue, from the store or from both. */
export interface SessionMaterial {
  readonly sourceId: string;
  readonly title: string;
  readonly kind: string;
  readonly availability: string;
  readonly cell: string;
  readonly needsReview: boolean;
  readonly hasLocalFile: boolean;
  /** What opening it does. */
  readonly action: string;
  readonly href: string;
  /**
   * The id of the joined record, or the one expected for the source while there is no record. An
   * opaque record linked by number gives its reference here.
   */
  readonly lmsId: string;
  readonly lmsStatus: string;
  /**
   * The very object that was passed in, because the merge tells by identity which records are
   * already used.
   */
  readonly lmsRow: LearnerRow | null;
  readonly relation?: string;
  readonly childCount?: number;
  /** The record that came for the source is not the one that its import would have made. */
  readonly matchConflict?: true;
  /** The record was linked to the session by hand; the catalogue does not list it there. */
  readonly sessionLinked?: true;
}

/**
 * Staff get every entry. Learners lose staff kinds and entries that need review; an entry without
 * a kind passes only as a folder or a web app.
 */
export function learnerMaterials(
  session: CatalogSession | null | undefined,
  role: unknown,
): CatalogMaterial[] {
  const materials = filled(session?.materials);
  if (isStaffRole(role)) return [...materials];
  return materials.filter(
    ({ kind, needsReview, relation }) =>
      !isStaffKind(kind) && !needsReview && (kind || relation === 'folder_ref' || relation === 'webapp'),
  );
}

/** The session's materials: what the catalogue lists, joined with the store, then what was linked by hand. */
export function mergeCatalogAndLms(
  session: CatalogSession | null | undefined,
  role: unknown,
  records: Rows<LearnerRow>,
): SessionMaterial[] {
  // `5-6` gives 5 and 6. A session without a readable number gives none, so no record can be
  // linked to it by number.
  const numbers = numbersOf(session?.no);
  const live = filled(records).filter((record) => record.archived !== true);
  const linkedHere = (record: LearnerRow) =>
    explicitSessions(record)?.some((number) => numbers.includes(number));
  // A record bound by hand to other sessions, or to none, must not stand for its source here.
  // Where several records share a source, the last one is taken.
  const bySource = new Map(
    live
      .filter((record) => record.sourceId && (explicitSessions(record) === null || linkedHere(record)))
      .map((record) => [record.sourceId, record]),
  );
  const listed = learnerMaterials(session, role).map((entry) =>
    catalogRow(entry, bySource.get(text(entry.sourceId)) ?? null),
  );
  const used = new Set(listed.map((row) => row.lmsRow));
  // Personal records stay out for staff as well; the check for learners comes on top of that.
  const linked = live
    .filter((record) => !used.has(record) && record.visibility !== 'personal' && linkedHere(record))
    .filter((record) => isStaffRole(role) || isForLearners(record))
    .flatMap((record) => (record.opaque === true ? opaqueRow(record) : linkedRow(record)));
  const rows = [...listed, ...linked];
  // Filtering has to come before the removal of repeats: a row that does not open would otherwise
  // claim its source and hide a later one that does.
  return isStaffRole(role) ? rows : onePerSource(rows.filter(opensForLearners));
}

function catalogRow(entry: CatalogMaterial, record: LearnerRow | null): SessionMaterial {
  const { relation, childCount } = entry;
  const expectedId = entry.sourceId ? materialIdOf(entry.sourceId) : '';
  // A record with session bindings of its own was linked on purpose, so a differing id counts as a
  // conflict only without them.
  const conflict = record !== null && record.id !== expectedId && explicitSessions(record) === null;
  return {
    sourceId: text(entry.sourceId),
    title: text(entry.title),
    kind: text(entry.kind),
    availability: text(entry.availability),
    cell: text(entry.cell),
    needsReview: Boolean(entry.needsReview),
    hasLocalFile: Boolean(entry.hasLocalFile),
    ...opening(entry, record),
    lmsId: record ? text(record.id) : expectedId,
    lmsStatus: text(record?.status),
    lmsRow: record,
    ...(relation ? { relation } : {}),
    ...(childCount === undefined || childCount === null ? {} : { childCount }),
    ...(conflict ? { matchConflict: true } : {}),
  };
}

/** The store's file or link goes before the catalogue's; a collection stays a mere reference. */
function opening(
  entry: CatalogMaterial,
  record: LearnerRow | null,
): Pick<SessionMaterial, 'action' | 'href'> {
  const href = text(entry.href);
  // This check comes first, so that not even a stored file turns a collection into a single
  // document.
  if (entry.action === 'collection') return { action: 'collection', href };
  if (record?.storagePath) return { action: 'open_lms', href };
  if (record?.sourceType === 'url' && record.url) return { action: 'open_url', href: text(record.url) };
  return { action: entry.action || 'index_only', href };
}

function isForLearners({ status, kind, isTemplate }: LearnerRow): boolean {
  return status === 'published' && !isStaffKind(kind) && isTemplate !== true;
}

function opaqueRow(record: LearnerRow): SessionMaterial[] {
  const ref = text(record.ref || record.id);
  // The empty array makes `flatMap` drop a record that has no reference or whose mode is neither
  // link nor file.
  if (!ref || (record.mode !== 'url' && record.mode !== 'file')) return [];
  const released = record.released === true;
  const action = record.mode === 'url' ? 'open_url' : 'open_lms';
  return [
    {
      sourceId: '',
      title: text(record.title),
      kind: text(record.kind),
      availability: released ? 'local_file' : 'locked',
      cell: '',
      needsReview: false,
      hasLocalFile: released,
      action: released ? action : 'locked',
      href: '',
      lmsId: ref,
      lmsStatus: 'published',
      lmsRow: record,
      sessionLinked: true,
    },
  ];
}

function linkedRow(record: LearnerRow): SessionMaterial {
  const isLink = record.sourceType === 'url';
  // A link needs its address, a file its storage path. Without it the row becomes `index_only`,
  // which staff still see and learners do not.
  const opens = Boolean(isLink ? record.url : record.storagePath);
  const action = isLink ? 'open_url' : 'open_lms';
  return {
    sourceId: text(record.sourceId),
    title: text(record.title),
    kind: text(record.kind),
    availability: opens ? 'local_file' : '',
    cell: '',
    needsReview: false,
    hasLocalFile: opens,
    action: opens ? action : 'index_only',
    href: isLink ? text(record.url) : '',
    lmsId: text(record.id),
    lmsStatus: text(record.status) || 'draft',
    lmsRow: record,
    sessionLinked: true,
  };
}

const opensAnyway = ['open_lms', 'open_url', 'collection', 'webapp_link'];
/**
 * These actions keep a row from learners even when it has an address.
 */
const neverOpens = ['local_unimported', 'index_only', 'missing', 'staff_queue'];

function opensForLearners(row: SessionMaterial): boolean {
  if (row.needsReview || isStaffKind(row.kind)) return false;
  // A locked row still shows, with the day on which it opens.
  if (row.lmsRow?.opaque === true || opensAnyway.includes(row.action)) return true;
  // Another action, such as `needs_login`, counts as opening as long as there is an address to go
  // to.
  return row.href !== '' && !neverOpens.includes(row.action);
}

function onePerSource(rows: readonly SessionMaterial[]): SessionMaterial[] {
  const seen = new Set<string>();
  return rows.filter((row) => {
    // Rows of opaque records are told apart by their id alone. The others use the first of source,
    // address and id that is not blank; a row with none of them is kept.
    const source = row.lmsRow?.opaque === true ? row.lmsId : row.sourceId || row.href || row.lmsId;
    if (source && seen.has(source)) return false;
    seen.add(source);
    return true;
  });
}
