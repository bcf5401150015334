import type { ClassRecord, Session, SessionPrivate, User } from '../../records';
import type { Snapshot } from '../../rules/schedule/bulk-move/write';
import type { Confirmable, SessionClashes } from './clashes';
import type { FormNumber, Retryable, Row, Written } from './shapes';

/** A date, and two times as HH:MM. */
export type SessionTime = Readonly<{ date: string; start: string; end: string }>;

/** A room of the catalogue, or one that somebody typed. */
export type SessionPlace = Partial<Pick<Session, 'room' | 'roomId' | 'campusId'>>;

type SessionWrite = Retryable & Confirmable & SessionPlace & Partial<Pick<Session, 'staffUid'>>;

export type SessionCreateInput = SessionWrite &
  SessionTime &
  Readonly<{
    classId: ClassRecord['code'];
    contentSessionNo?: FormNumber | null;
    seriesId?: string;
  }>;

/** The session as the administrator saw it. `roomKey` is compared only when it is sent. */
export type SeenSession = Omit<Snapshot, 'roomKey'> & Partial<Pick<Snapshot, 'roomKey'>>;

/** What is left out stays as it is. */
export type SessionMoveInput = SessionWrite &
  Partial<SessionTime> &
  Readonly<{
    sessionId: Session['id'];
    classId?: ClassRecord['code'];
    /** Refuses the move when somebody else has changed the session since. */
    expect?: SeenSession;
    /** Refuses a session that has begun, or would have. */
    notPast?: boolean;
    reason?: string;
  }>;

export type SessionCancelInput = Retryable &
  Confirmable &
  Readonly<{ sessionId: Session['id']; reason?: string }>;

export type SessionMakeupInput = SessionWrite &
  SessionTime &
  Readonly<{
    /** The cancelled session. */
    fromSessionId: Session['id'];
    contentSessionNo?: FormNumber | null;
    reason?: string;
  }>;

export type SessionContentInput = Retryable &
  Readonly<{ sessionId: Session['id']; contentSessionNo: FormNumber | null }>;

export type SessionContentAnswer = Written & Pick<Session, 'contentSessionNo'>;

export type ScheduleAnswer = Written &
  Readonly<{
    ok: boolean;
    id: Session['id'];
    slot?: string;
    contentSessionNo?: number;
    /** The session was cancelled before. */
    already?: boolean;
  }>;

/** `legacyParent`: read from an older session, which kept these fields itself. */
export type SessionMeta = Partial<SessionPrivate> & Readonly<{ legacyParent?: true }>;

export type SessionPreviewQuery = SessionPlace &
  Readonly<{
    classId: ClassRecord['code'];
    items: readonly SessionTime[];
    excludeSessionId?: Session['id'];
  }>;

/** `key` confirms the clashes of that date. */
export type SessionPreview = Readonly<{
  items: readonly (SessionClashes & Readonly<{ date: string; key: string }>)[];
}>;

/** A session as the administrator's lists name it. */
export type NamedSession = Row<Session> & Readonly<{ sessionId: Session['id']; staffName: string }>;

/** The week from Monday, or the day, of `anchor`: today when it is left out. */
export type ConflictQuery = Readonly<{ mode?: 'week' | 'day'; anchor?: string; staffUid?: User['uid'] }>;

export type ConflictKind = 'class' | 'staff' | 'teacher' | 'room';
export type ConflictPair = Readonly<{
  key: string;
  kinds: readonly ConflictKind[];
  a: NamedSession;
  b: NamedSession;
}>;

export type ConflictReport = Readonly<{
  scope: Readonly<{ mode: string; anchor: string; from: string; to: string; staffUid: string }>;
  pairs: readonly ConflictPair[];
  /** False when a limit was reached or a session has no readable time: no pairs then do not mean no conflicts. */
  complete: boolean;
  truncated: boolean;
  truncatedBy: readonly string[];
  coverage: Readonly<
    Record<'sessionsScanned' | 'pagesRead' | 'pairsFound' | 'pairsReturned' | 'invalidSessions', number>
  >;
}>;

export interface ScheduleOperations {
  /** Both dates belong to the range; an empty one leaves it open. Cancelled sessions come too. */
  listSessionsRange(
    from: string,
    to: string,
    classIds?: readonly ClassRecord['code'][],
  ): Promise<Row<Session>[]>;
  sessionById(sessionId: Session['id']): Promise<Row<Session> | null>;
  /** Only in the cloud: the session that a log or an attendance row names; null also when it cannot be read. */
  recordSession(sessionId: Session['id']): Promise<Row<Session> | null>;
  /** Null for all but administrators. */
  sessionPrivateMeta(sessionId: Session['id']): Promise<SessionMeta | null>;
  adminScheduleConflicts(query?: ConflictQuery): Promise<ConflictReport>;

  sessionCreate(input: SessionCreateInput): Promise<ScheduleAnswer>;
  sessionMove(input: SessionMoveInput): Promise<ScheduleAnswer>;
  sessionCancel(input: SessionCancelInput): Promise<ScheduleAnswer>;
  sessionMakeup(input: SessionMakeupInput): Promise<ScheduleAnswer>;
  /** Only in the cloud. */
  sessionSetContent(
    sessionId: Session['id'],
    contentSessionNo: FormNumber | null,
    opId?: string,
  ): Promise<SessionContentAnswer>;
  /** Only in the cloud. Writes nothing. */
  sessionStudentPreview(
    classId: ClassRecord['code'],
    items: readonly SessionTime[],
    excludeSessionId?: Session['id'],
    place?: SessionPlace,
  ): Promise<SessionPreview>;
}
