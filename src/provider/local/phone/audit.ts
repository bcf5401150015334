/*
 * Logs who changed what by comparing the store with a baseline of records each time it is about to
 * be saved. `AuditTrail.follow` wraps the store's `persist`: the differences become audit rows, go
 * out with the change, and the baseline then moves on. Records that arrive from elsewhere reset
 * the baseline without leaving rows. `auditReads` serves the resulting log to administrators.
 */
import { fields, type Unread } from '../../../common/record';
import { fold, text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { CollectionName, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import type { DeviceCore } from '../core/device-core';
import { refusal } from '../core/failure';
import { page } from '../core/paging';
import type { Change } from '../core/store';
import { adminOnly } from '../core/writing';

/** The audited collections in the order of their rows. */
const mobileAuditLabels = new Map<CollectionName, string>([
  ['classes', 'Lớp học'],
  ['enrollments', 'Ghi danh'],
  ['users', 'Tài khoản'],
  ['people', 'Hồ sơ'],
  ['sessions', 'Lịch học'],
  ['familyLinks', 'Liên kết phụ huynh'],
  ['materials', 'Học liệu'],
  ['siteContent', 'Nội dung website'],
  ['certificates', 'Chứng nhận'],
  ['progressReports', 'Báo cáo tiến độ'],
  ['assignments', 'Bài tập'],
  ['grades', 'Điểm'],
  ['attendance', 'Điểm danh'],
  ['sessionLogs', 'Nhật ký buổi học'],
]);

/** Only these values are copied into the log. Of any other field, such as a person's own words, it keeps the name. */
const mobileAuditMeta = [
  ...['status', 'published', 'archived', 'role', 'active', 'classId', 'studentUid', 'sessionNo', 'staffUid'],
  ...['date', 'startMin', 'endMin', 'room', 'title', 'name', 'capacity', 'visibility', 'sourceType'],
  'fileName',
];

const actions = { create: 'Tạo mới', delete: 'Xóa', update: 'Cập nhật' } as const;

/**
 * The records of one collection by id.
 */
type Records = ReadonlyMap<string, Unread>;

/** Adds to every change the rows that say who made it; the device keeps both or neither. */
export class AuditTrail {
  private readonly core: DeviceCore;
  /** The records as they were kept last. Stored records are replaced, never changed, so holding them is enough. */
  private mobileAuditBaseline: ReadonlyMap<string, Records> = new Map();

  constructor(core: DeviceCore) {
    this.core = core;
  }

  /**
   * Call this once the store holds its first records: the baseline is taken here, and whatever is
   * missing from it would later be logged as created.
   */
  follow(): void {
    const { store } = this.core;
    // Taken before the replacement below, which would otherwise end up calling itself.
    const { persist } = store;
    this.settle();
    store.onReplaced = () => this.settle();
    store.persist = () => {
      // The rows are committed with the original `persist`, so one save carries them and the
      // change.
      store.commit(this.rows(), persist);
      // Reached just when the commit did not throw. After a failure the old baseline stays, and
      // the next comparison still starts from what was really kept.
      this.settle();
    };
  }

  /** Starts from the records as they are now, so that what came from elsewhere is not put down to this user. */
  private settle(): void {
    const { store } = this.core;
    // New maps are needed because the store's own collections go on changing.
    this.mobileAuditBaseline = new Map(
      [...mobileAuditLabels.keys()].map((name) => [name, new Map(store.entries(name))]),
    );
  }

  private rows(): Change[] {
    const { core } = this;
    // With nobody signed in there is no one to name; such changes pass into the baseline unlogged.
    if (!core.state.user) return [];
    return [...mobileAuditLabels].flatMap(([collection, label]) => {
      const before: Records = this.mobileAuditBaseline.get(collection) ?? new Map();
      const after: Records = new Map(core.store.entries(collection));
      // Both sides are needed: an id found just in `before` was deleted, one found just in `after`
      // was created.
      const ids = new Set([...before.keys(), ...after.keys()]);
      return [...ids].flatMap((id) => {
        const change = id.includes('/private/') ? null : changeOf(before.get(id), after.get(id));
        const record = change && { ...change, ...this.context(collection, label, id, change.action) };
        return record ? { collection: 'audit', key: core.id('audit'), record } : [];
      });
    });
  }

  private context(
    entity: CollectionName,
    entityLabel: string,
    targetId: string,
    action: keyof typeof actions,
  ) {
    const { core } = this;
    const { uid, name, role } = core.state.user ?? {};
    // The present record names the target first, then the baseline, which is all that is left
    // after a deletion. A record without title, name or code goes by its id.
    const names = [core.store.get(entity, targetId), this.mobileAuditBaseline.get(entity)?.get(targetId)].map(
      (record?: Unread) => record?.title || record?.name || record?.code,
    );
    return {
      entity,
      entityLabel,
      targetId,
      targetLabel: names.find(Boolean) || targetId,
      summary: `${entityLabel} · ${actions[action]}`,
      actorUid: uid,
      actorName: name || uid,
      actorRole: role,
      atMs: core.environment.now(),
    };
  }
}

function changeOf(before: Unread | undefined, after: Unread | undefined) {
  // The same object means an untouched record, which spares comparing its fields.
  if (before === after) return null;
  const names = new Set([...Object.keys(before ?? {}), ...Object.keys(after ?? {})]);
  // Values are compared as JSON, so equal lists or objects in new instances are no change. A
  // record with nothing but a new `updatedAtMs` leaves no row.
  const changedFields = [...names].filter(
    (name) =>
      name !== 'updatedAtMs' &&
      name !== 'id' &&
      JSON.stringify(before?.[name]) !== JSON.stringify(after?.[name]),
  );
  if (!changedFields.length) return null;
  const action = !before ? 'create' : !after ? 'delete' : 'update';
  return { action, changedFields, before: plainOf(before), after: plainOf(after) } as const;
}

function plainOf(record: Unread | undefined): Unread {
  // Drops null and undefined but keeps false and 0, so `archived: false` is still logged.
  const given = mobileAuditMeta.filter((name) => (record?.[name] ?? null) !== null);
  return Object.fromEntries(given.map((name) => [name, record?.[name]]));
}

export function auditReads(core: Core) {
  const newestFirst = (): StoredRow<'audit'>[] => {
    // Checked on each read, so a change of user takes effect at once.
    if (!core.rights.roleNeed(adminOnly)) throw refusal('Chỉ quản trị được xem nhật ký thay đổi.');
    // A missing or unreadable `atMs` falls back to `createdAtMs`, then to 0, which sorts last.
    const at = (row: StoredRow<'audit'>) => Number(row.atMs) || Number(row.createdAtMs) || 0;
    // Equal times are ordered by id, greatest first, so that pages do not shift between reads.
    return core.rows('audit').sort((a, b) => at(b) - at(a) || (a.id < b.id ? 1 : -1));
  };

  return {
    async listAuditPage(options) {
      const wanted = fold(fields(options).q);
      // The four texts are joined before folding; an empty query matches every row.
      const found = newestFirst().filter(({ summary, targetLabel, targetId, actorName }) =>
        fold([summary, targetLabel, targetId, actorName].map(text).join(' ')).includes(wanted),
      );
      return page(found, options);
    },
    auditLog: async () => newestFirst(),
  } satisfies Partial<DataOperations>;
}
