/** The catalogue of campuses and rooms. */
import type { Campus, Room, Session } from '../../records';
import type { ClassRow } from './classes';
import type { Choice, Cursor, FormNumber, Retryable, Row, Written } from './shapes';

export type PlaceKind = 'campus' | 'room';

/** A campus or a room, whichever was asked for. */
export type PlaceRow = Row<Campus & Room>;

export type CatalogQuery = Readonly<{
  kind: PlaceKind;
  q?: string;
  /** Counts for rooms only. */
  campusId?: Campus['id'];
  status?: Choice<Campus['status']>;
  after?: Cursor;
  limit?: number;
}>;

/** In the cloud a search has one page only. */
export type CatalogPage = Readonly<{ rows: readonly PlaceRow[]; done: boolean; after: Cursor }>;

/** An empty or missing `id` makes a new one. */
type PlaceInput = Readonly<{ id?: string; code: string; name: string }>;
export type CampusInput = PlaceInput & Readonly<{ kind: 'campus'; address?: string }>;
export type RoomInput = PlaceInput &
  Readonly<{
    kind: 'room';
    campusId: Campus['id'];
    capacity?: FormNumber | null;
    /** What the room was called in the sessions that were typed before the catalogue. */
    legacyNames?: string | readonly string[];
  }>;
export type CatalogAnswer = Written & Readonly<{ id?: string; created: boolean; renamed: boolean }>;

export type PlaceName = Readonly<{ kind: PlaceKind; id: string }>;
export type PlaceStatusInput = Retryable & PlaceName & Pick<Campus, 'status'>;

/** Asks for a further page of one of the two lists. */
export type PlaceUsesPaging = Readonly<{
  part?: 'classes' | 'sessions';
  classAfter?: Cursor;
  sessAfter?: Cursor;
}>;

/** The classes whose usual place it is, and its sessions from today on. */
export type PlaceUses = Readonly<{
  classes: readonly Pick<ClassRow, 'id' | 'programName' | 'status'>[];
  classNext: Cursor;
  sessions: readonly Pick<Session, 'id' | 'date' | 'slot' | 'classId'>[];
  sessNext: Cursor;
}>;

export interface PlaceOperations {
  listCatalogPage(query: CatalogQuery): Promise<CatalogPage>;
  getCatalogDoc(kind: PlaceKind, id: string): Promise<PlaceRow | null>;
  /** Only in the cloud, as are the next two. */
  catalogSave(input: CampusInput | RoomInput, opId?: string): Promise<CatalogAnswer>;
  catalogSetStatus(kind: PlaceKind, id: string, status: Campus['status'], opId?: string): Promise<Written>;
  catalogRefs(kind: PlaceKind, id: string, paging?: PlaceUsesPaging): Promise<PlaceUses>;
}
