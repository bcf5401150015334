/** Moving many sessions of one class. The server only lists and previews; the page then sends each `sessionMove`. */
import type { Campus, ClassRecord, Session } from '../../records';
import type { MoveOptions } from '../../rules/schedule/bulk-move/options';
import type { SeenSession } from './schedule';
import type { Cursor } from './shapes';

export type BulkSession = Readonly<{
  date: string;
  slot: string;
  staffName: string;
  place: string;
  contentSessionNo: number | null;
  kind: string;
}>;

export type BulkListQuery = Readonly<{
  classId: ClassRecord['code'];
  from?: string;
  to?: string;
  after?: Cursor;
}>;

/** `reason` says why a session is not `eligible`. */
export type BulkListRow = BulkSession & Readonly<{ id: Session['id']; eligible: boolean; reason: string }>;

/** `after` is empty on the last page. */
export type BulkList = Readonly<{ rows: readonly BulkListRow[]; after: Cursor }>;

export type BulkMoveQuery = Partial<MoveOptions> &
  Readonly<{
    classId: ClassRecord['code'];
    ids: readonly Session['id'][];
    campusId?: Campus['id'];
  }>;

export type BulkTarget = BulkSession &
  Pick<Session, 'startMin' | 'endMin' | 'staffUid' | 'room' | 'roomId' | 'campusId'>;

export type BulkPreviewRow = Readonly<{
  id: Session['id'];
  status: 'ok' | 'warn' | 'conflict' | 'cycle' | 'blocked';
  /** Its turn among the writes, if it may move: a session may need a place that another has yet to leave. */
  order?: number;
  old?: BulkSession;
  target?: BulkTarget;
  /** These two go into the session's `sessionMove`, as `expect` and `ackClash`. */
  expect?: SeenSession;
  ack: string;
  reasons: readonly string[];
  warns: readonly string[];
  info: readonly string[];
}>;

export type BulkPreview = Readonly<{
  classId: ClassRecord['code'];
  rows: readonly BulkPreviewRow[];
  totals: Readonly<Record<'selected' | 'ok' | 'warn' | 'conflict' | 'blocked', number>>;
}>;

/** Only in the cloud. */
export interface BulkMoveOperations {
  bulkMoveList(classId: ClassRecord['code'], from: string, to: string, after?: Cursor): Promise<BulkList>;
  bulkMovePreview(query: BulkMoveQuery): Promise<BulkPreview>;
}
