import { auditTable } from '../../../common/centre/audit-actions';
import { fields } from '../../../common/record';
import { text } from '../../../common/text';

/** The only fields of an entry that the log shows. */
const detailKeys = [
  'classId',
  'fromClassId',
  'toClassId',
  'sessionId',
  'studentUid',
  'uid',
  'programId',
  'result',
  'status',
  'reason',
];

export interface AuditTarget {
  readonly kind: 'cert' | 'session' | 'material' | 'class' | 'user';
  readonly id: string;
  /** Only in entries about a session. */
  readonly classId?: string;
}

export function auditLabel(action: unknown): string {
  return auditTable.get(text(action)) ?? `Thao tác “${text(action) || '?'}”`;
}

export function auditActions(): readonly { readonly id: string; readonly label: string }[] {
  return [...auditTable].map(([id, label]) => ({ id, label }));
}

/** What the entry is about, for the link beside it. */
export function auditTarget(entry: unknown): AuditTarget | null {
  const given = fields(entry);
  const first = (...keys: string[]) => keys.map((key) => text(given[key])).find(Boolean) ?? '';
  const classId = first('classId');
  // A class's session plan names a session of the curriculum, which the schedule does not know.
  const sessionId = given.action === 'sessionPlanSave' ? '' : first('sessionId');
  if (sessionId && classId && !first('certId')) return { kind: 'session', id: sessionId, classId };
  const targets: readonly AuditTarget[] = [
    { kind: 'cert', id: first('certId') },
    { kind: 'material', id: first('materialId', 'matId') },
    { kind: 'class', id: first('classId', 'toClassId') },
    { kind: 'user', id: first('uid', 'studentUid', 'targetUid') },
  ];
  return targets.find((target) => target.id) ?? null;
}

export function auditDetail(entry: unknown): string {
  const given = fields(entry);
  return detailKeys
    .filter((key) => typeof given[key] !== 'object' && text(given[key]) !== '')
    .map((key) => `${key}: ${text(given[key]).slice(0, 80)}`)
    .join(' · ');
}
