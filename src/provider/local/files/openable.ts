import { finite } from '../../../common/number';
import { fields, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { CollectionName, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { isArchived } from '../materials/materials';

/**
 * Which file a request may open. Of the request only the name of a record counts: the record itself, its path and
 * who may see it always come from the store.
 */
export function openableMaterial(core: Core, id: unknown): StoredRow<'materials'> | undefined {
  const material = currentMaterial(core, id);
  return material?.storagePath && material.sourceType !== 'url' ? material : undefined;
}

/** A material that the signed user sees and that nobody has put away. */
export function currentMaterial(core: Core, id: unknown): StoredRow<'materials'> | undefined {
  const material = visible(core, 'materials', text(id));
  return material && !isArchived(material) ? material : undefined;
}

export function openableCertificate(core: Core, id: unknown): StoredRow<'certificates'> | undefined {
  const certificate = visible(core, 'certificates', text(id));
  const allowed = certificate?.filePath && core.rights.allowedStudent(certificate.studentUid);
  return allowed ? certificate : undefined;
}

/** The named version of a hand-in. Parents see that there is one, never the file. */
export function submissionFile(core: Core, request: Unread): StoredRow<'submissions'> | undefined {
  const current = core.rights.roleNeed(['admin', 'gv', 'hv']) ? currentSubmission(core, request) : undefined;
  if (!current) return undefined;

  const key = text(current.id);
  const version = text(request.version) ? finite(request.version) : finite(current.version);
  if (version === null || !Number.isInteger(version) || version < 1) return undefined;
  const names = [key, `${key}_v${version}`, String(version)];
  if (text(request.id) && !names.includes(text(request.id))) return undefined;

  if (version === finite(current.version)) return pathOf(current) ? current : undefined;
  const earlier = core.doc('submissionVersions', `${key}_v${version}`);
  const same = (['assignmentId', 'studentUid', 'classId'] as const).every(
    (name) => earlier?.[name] === current[name],
  );
  return earlier && same && finite(earlier.version) === version && pathOf(earlier) ? earlier : undefined;
}

function currentSubmission(core: Core, request: Unread): StoredRow<'submissions'> | undefined {
  const { store } = core;
  const id = text(request.id);
  const named = request.assignmentId && request.studentUid;
  const key = named ? `${request.assignmentId}_${request.studentUid}` : id;
  const found = store.get('submissions', key)
    ? key
    : id && store.entries('submissions').find(([own]) => own === id || id.startsWith(`${own}_v`))?.[0];
  const current = found ? visible(core, 'submissions', found) : undefined;
  if (!current || current.id !== `${current.assignmentId}_${current.studentUid}`) return undefined;
  const agrees = (name: 'assignmentId' | 'studentUid') => !request[name] || request[name] === current[name];
  const allowed = agrees('assignmentId') && agrees('studentUid');
  return allowed && core.rights.allowedStudent(current.studentUid) ? current : undefined;
}

/** The record that lets the signed user read what lies under the path. */
export function storageTextRecord(core: Core, path: string): Unread | undefined {
  const having = (collection: CollectionName) =>
    core.store.entries(collection).filter(([, record]) => pathOf(record) === path);
  const found = [
    ...having('materials').map(([id]) => openableMaterial(core, id)),
    ...having('certificates').map(([id]) => openableCertificate(core, id)),
    ...[...having('submissions'), ...having('submissionVersions')].map(([id, record]) =>
      submissionFile(core, { ...record, id }),
    ),
  ];
  return found.find(Boolean);
}

export function pathOf(record: Unread): string {
  return text(record.storagePath || record.filePath);
}

/** The record as the signed user sees it. The filters are only there for speed. */
function visible<Name extends CollectionName>(
  core: Core,
  collection: Name,
  key: string,
): StoredRow<Name> | undefined {
  const stored = core.store.get(collection, key);
  if (!stored) return undefined;
  const { classId, studentUid } = fields(stored);
  return core.scope(collection, { classId, studentUid }).find(({ id }) => id === key);
}
