/** Records and queries of the database, typed by what they hold. Everything is read from the server, never a cache. */
import type {
  DocumentData,
  DocumentReference,
  DocumentSnapshot,
  Firestore,
  QueryConstraint,
  SnapshotMetadata,
  WhereFilterOp,
} from 'firebase/firestore';
import type { Loose } from '../../../common/record';
import { stampMs } from '../../../common/time-stamp';
import type { Cursor, OnError, Page, Row, Unsubscribe } from '../../contract';
import { failure } from '../core/errors';
import type { Library } from './load';
import type { Visit } from './visit';

export interface Connection {
  readonly client: Library['firestore'];
  readonly store: Firestore;
  readonly visit: Visit;
}

const stamps = ['publishedAt', 'submittedAt', 'updatedAt', 'createdAt', 'at'] as const;

/** What a write may hold: the record's fields, and the server's time stamps. */
export type Fields<T> = Loose<T> & { readonly [Stamp in (typeof stamps)[number]]?: unknown };

/** `id` is the record's key. */
type Field<T> = (keyof Fields<T> & string) | 'id';

/** Puts beside each time stamp its twin in milliseconds. */
function withMs(stored: DocumentData): DocumentData {
  for (const stamp of stamps) {
    if (stored[stamp]) stored[`${stamp}Ms`] ??= stampMs(stored[stamp]);
  }
  return stored;
}

/** The stored fields with the key. */
export function rowOf<T>(snapshot: DocumentSnapshot): Row<T> {
  return Object.assign(fieldsOf<T>(snapshot), withMs(snapshot.data() ?? {}), { id: snapshot.id });
}

function fieldsOf<T>(snapshot: DocumentSnapshot): Partial<T> {
  const none: Partial<T> = {};
  return Object.assign(none, snapshot.data());
}

/** One step of a path. With a slash in it, an id would name a record somewhere else. */
export function segment(id: string): string {
  if (!id || String(id).includes('/')) throw failure('invalid-argument', 'Mã bản ghi không hợp lệ.');
  return String(id);
}

/**
 * Passes on what the server has confirmed, once. A listener's first answers come from the cache: the rows of the
 * account before, or "nothing there" while the connection is down.
 */
function confirmed<Snapshot extends { readonly metadata: SnapshotMetadata }, Value>(
  read: (snapshot: Snapshot) => Value,
  deliver: (value: Value) => void,
): (snapshot: Snapshot) => void {
  let last: string | undefined;
  return (snapshot) => {
    if (snapshot.metadata.fromCache || snapshot.metadata.hasPendingWrites) return;
    const value = read(snapshot);
    const content = JSON.stringify(value);
    if (content === last) return;
    last = content;
    deliver(value);
  };
}

/** Without this a listener is never told that the server has confirmed what the cache had. */
const withConfirmations = { includeMetadataChanges: true };

export class Doc<T> {
  constructor(
    private readonly connection: Connection,
    readonly ref: DocumentReference,
  ) {}

  get id(): string {
    return this.ref.id;
  }

  snapshot(): Promise<DocumentSnapshot> {
    const { client, visit } = this.connection;
    return visit.during(() => client.getDocFromServer(this.ref));
  }

  async read(): Promise<Row<T> | null> {
    const snapshot = await this.snapshot();
    return snapshot.exists() ? rowOf<T>(snapshot) : null;
  }

  /** As stored: without key or twins. */
  async fields(): Promise<Partial<T> | null> {
    const snapshot = await this.snapshot();
    return snapshot.exists() ? fieldsOf<T>(snapshot) : null;
  }

  watch(onRow: (row: Row<T> | null) => void, onError?: OnError): Unsubscribe {
    const { client, visit } = this.connection;
    const next = confirmed((found: DocumentSnapshot) => (found.exists() ? rowOf<T>(found) : null), onRow);
    return visit.until(client.onSnapshot(this.ref, withConfirmations, next, (error) => onError?.(error)));
  }
}

export class Query<T> {
  constructor(
    protected readonly connection: Connection,
    protected readonly path: string,
    private readonly constraints: readonly QueryConstraint[] = [],
  ) {}

  where(field: Field<T>, comparison: WhereFilterOp, value: unknown): Query<T> {
    return this.and(this.connection.client.where(this.named(field), comparison, value));
  }

  equal(values: Loose<T>): Query<T> {
    const { where } = this.connection.client;
    return this.and(...Object.entries(values).map(([field, value]) => where(field, '==', value)));
  }

  /** As `equal`, but a filter that was left empty filters nothing. */
  filter(values: Loose<T>): Query<T> {
    const { where } = this.connection.client;
    const given = Object.entries(values).filter(([, value]) => (value ?? '') !== '');
    return this.and(...given.map(([field, value]) => where(field, '==', value)));
  }

  /** A condition that holds only when its value is given. */
  whereGiven(field: Field<T>, comparison: WhereFilterOp, value: unknown): Query<T> {
    return value ? this.where(field, comparison, value) : this;
  }

  startsWith(field: Field<T>, prefix: string): Query<T> {
    return prefix ? this.where(field, '>=', prefix).where(field, '<=', `${prefix}\uf8ff`) : this;
  }

  orderBy(field: Field<T>, direction: 'asc' | 'desc' = 'asc'): Query<T> {
    return this.and(this.connection.client.orderBy(this.named(field), direction));
  }

  /** After an earlier page's cursor, or after these values of the ordered fields. Nothing is the first page. */
  after(...cursor: readonly Cursor[]): Query<T> {
    return (cursor.at(-1) ?? '') === '' ? this : this.and(this.connection.client.startAfter(...cursor));
  }

  limit(count: number): Query<T> {
    return this.and(this.connection.client.limit(count));
  }

  async rows(): Promise<Row<T>[]> {
    return (await this.snapshots()).map(rowOf<T>);
  }

  /** As stored: without keys or twins. */
  async fields(): Promise<Partial<T>[]> {
    return (await this.snapshots()).map(fieldsOf<T>);
  }

  /** Every row there is, asked for in queries of this size. */
  async all(size: number): Promise<Row<T>[]> {
    const rows: Row<T>[] = [];
    let page = await this.take(size);
    for (; !page.done; page = await this.after(page.cursor).take(size)) rows.push(...page.rows);
    return [...rows, ...page.rows];
  }

  /** Reads one record more than it gives, to know whether others follow. */
  async page(size: number): Promise<Page<Row<T>>> {
    const found = await this.limit(size + 1).snapshots();
    const kept = found.slice(0, size);
    return { rows: kept.map(rowOf<T>), hasMore: found.length > size, cursor: kept.at(-1) ?? null };
  }

  /** Reads no more than it gives, so a full last page is followed by an empty one. */
  async take(size: number): Promise<{ rows: Row<T>[]; done: boolean; cursor: Cursor }> {
    const found = await this.limit(size).snapshots();
    return { rows: found.map(rowOf<T>), done: found.length < size, cursor: found.at(-1) ?? null };
  }

  async count(): Promise<number> {
    const { client, visit } = this.connection;
    return (await visit.during(() => client.getCountFromServer(this.built()))).data().count;
  }

  watch(onRows: (rows: Row<T>[]) => void, onError?: OnError): Unsubscribe {
    const { client, visit } = this.connection;
    type Found = { readonly docs: DocumentSnapshot[]; readonly metadata: SnapshotMetadata };
    const next = confirmed(({ docs }: Found) => docs.map(rowOf<T>), onRows);
    return visit.until(client.onSnapshot(this.built(), withConfirmations, next, (error) => onError?.(error)));
  }

  private async snapshots(): Promise<DocumentSnapshot[]> {
    const { client, visit } = this.connection;
    return (await visit.during(() => client.getDocsFromServer(this.built()))).docs;
  }

  private built() {
    const { client, store } = this.connection;
    return client.query(client.collection(store, this.path), ...this.constraints);
  }

  private named(field: Field<T>) {
    return field === 'id' ? this.connection.client.documentId() : field;
  }

  private and(...more: readonly QueryConstraint[]): Query<T> {
    return new Query(this.connection, this.path, [...this.constraints, ...more]);
  }
}

export class Collection<T> extends Query<T> {
  doc(id: string): Doc<T> {
    const { client, store } = this.connection;
    return new Doc(this.connection, client.doc(store, this.path, segment(id)));
  }

  /** Under an id that nobody has used. */
  newDoc(): Doc<T> {
    const { client, store } = this.connection;
    return new Doc(this.connection, client.doc(client.collection(store, this.path)));
  }
}
