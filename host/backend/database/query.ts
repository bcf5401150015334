/*
 * Turns a client's structured query into a `Query` and runs it in memory over the documents of one
 * collection. Decoding refuses what cannot be run, so that running only has to filter, cut at the
 * cursors, sort and limit. Filters, cursors and sorting all rest on the same `compare`, which
 * keeps a range and the order of its rows in step. The document's path closes the orders of a
 * decoded query, so rows that are equal in the other fields still have a fixed place.
 */
import { entryOf, fields, list, type Unread } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import { atMost, malformed } from '../refusal';
import type { Documents } from '../store/documents';
import type { Data } from '../store/values';
import { compare, isSame, kindOf } from './order';
import { decodeValue, fieldSteps, splitName, valueAt } from './wire';

/** Stands for the document's own path where a field is named. */
export const nameField = '__name__';
/**
 * Holds for the product of all lists in a query, not for each list alone.
 */
const longestList = 30;
const mostClauses = 100;

export interface Filter {
  readonly field: readonly string[];
  readonly op: string;
  readonly value: unknown;
}

/**
 * The values line up with the query's orders from the first on, and may be fewer.
 */
interface Cursor {
  readonly values: readonly unknown[];
  /** Stands just before the row with these values, else just after it. */
  readonly before: boolean;
}

/**
 * As decoded, `orders` ends with the document's path and `limit` is infinite where the client sent
 * none.
 */
export interface Query {
  readonly collection: string;
  readonly filters: readonly Filter[];
  readonly orders: readonly { readonly field: readonly string[]; readonly sign: number }[];
  readonly start?: Cursor;
  readonly end?: Cursor;
  readonly limit: number;
}

type Test = (stored: unknown, value: unknown) => boolean;

const holds: Test = (items, value) => list(items).some((item) => isSame(item, value));
/** A range holds only values of its own kind. */
const range =
  (fits: (order: number) => boolean): Test =>
  (stored, value) =>
    kindOf(stored) === kindOf(value) && fits(compare(stored, value));

/**
 * Keyed by the names the client sends. `runQuery` drops a row without the field before it asks a
 * test, so none of them has to deal with `undefined`.
 */
const operators: Readonly<Record<string, Test>> = {
  EQUAL: isSame,
  // A stored null never passes, which is also what lets `IS_NOT_NULL` be decoded as not equal to
  // null.
  NOT_EQUAL: (stored, value) => stored !== null && !isSame(stored, value),
  LESS_THAN: range((order) => order < 0),
  LESS_THAN_OR_EQUAL: range((order) => order <= 0),
  GREATER_THAN: range((order) => order > 0),
  GREATER_THAN_OR_EQUAL: range((order) => order >= 0),
  // The same test as for a stored list, with the sides swapped: here the filter brings the list.
  IN: (stored, values) => holds(values, stored),
  ARRAY_CONTAINS: holds,
  ARRAY_CONTAINS_ANY: (stored, values) => list(values).some((value) => holds(stored, value)),
};

export function decodeQuery(parent: unknown, wire: Unread): Query {
  const [from, ...others] = list(wire.from).map(fields);
  const name = text(from?.collectionId);
  // The path is empty at the root, or else must be a document's, with an even number of steps.
  // Below `rooms/1` a collection can be read, below `rooms` it cannot.
  const { path } = splitName(parent);
  if (
    !/^[^/]+$/.test(name) ||
    others.length ||
    from?.allDescendants ||
    (path && path.split('/').length % 2)
  ) {
    throw malformed('A query reads one collection.');
  }
  const filters = wire.where ? decodeFilters(fields(wire.where)) : [];
  atMost(mostClauses, filters, 'filters in a query');
  const lists = filters.filter(({ op }) => op === 'IN' || op === 'ARRAY_CONTAINS_ANY');
  // The lists multiply: one of 5 and one of 7 make 35 and are refused. An empty list makes 0 and
  // is refused as well, while a query without lists stays at 1.
  const alternatives = lists.reduce((count, { value }) => count * list(value).length, 1);
  if (alternatives < 1 || alternatives > longestList) throw malformed('A query names 1 to 30 alternatives.');
  // The path added behind these takes the direction of the last one, or ascends where there is
  // none.
  const orders = atMost(mostClauses, wire.orderBy, 'orders in a query')
    .map(fields)
    .map(({ field, direction }) => ({ field: fieldOf(field), sign: direction === 'DESCENDING' ? -1 : 1 }));
  return {
    collection: path ? `${path}/${name}` : name,
    filters,
    orders: [...orders, { field: [nameField], sign: orders.at(-1)?.sign ?? 1 }],
    start: decodeCursor(wire.startAt),
    end: decodeCursor(wire.endAt),
    limit: Number(fields(wire.limit).value ?? wire.limit ?? Number.POSITIVE_INFINITY),
  };
}

const fieldOf = (reference: unknown) => fieldSteps(fields(reference).fieldPath);

/**
 * Flattens nested `AND` filters into one list, which fits `runQuery`, where every filter must
 * hold. An `OR` has no entry among the operators and is refused.
 */
function decodeFilters({ compositeFilter, fieldFilter, unaryFilter }: Unread): Filter[] {
  const { op, field, value, filters } = fields(compositeFilter ?? fieldFilter ?? unaryFilter);
  if (op === 'AND') return list(filters).map(fields).flatMap(decodeFilters);
  if (op === 'IS_NULL') return [{ field: fieldOf(field), op: 'EQUAL', value: null }];
  if (op === 'IS_NOT_NULL') return [{ field: fieldOf(field), op: 'NOT_EQUAL', value: null }];
  if (!entryOf(operators, op)) throw malformed(`The local backend does not know the filter ${text(op)}.`);
  return [{ field: fieldOf(field), op: text(op), value: decodeValue(value) }];
}

function decodeCursor(wire: unknown): Cursor | undefined {
  const { values, before } = fields(wire);
  return wire
    ? { values: list(values).map((value) => decodeValue(value)), before: before === true }
    : undefined;
}

/** The paths of the query's rows, in its order. A row that lacks a filtered or ordered field drops out. */
export function runQuery(documents: Documents, query: Query): string[] {
  const { collection, filters, orders, start, end, limit } = query;
  const read = (path: string, data: Data, field: readonly string[]) =>
    field[0] === nameField ? path : valueAt(data, field);
  // The first field that differs decides. It walks `others`, so a cursor with fewer values than
  // orders compares only those. With a descending order, 30 against 20 gives 10 * -1, and 30 comes
  // first.
  const byOrder = (keys: readonly unknown[], others: readonly unknown[]) =>
    others.reduce<number>(
      (order, other, at) => order || compare(keys[at], other) * (orders[at]?.sign ?? 1),
      0,
    );
  // A row equal to the cursor's values is past it only when the cursor stands before them. So a
  // start with `before` keeps that row and an end with `before` leaves it out.
  const isPast = (keys: readonly unknown[], { values, before }: Cursor) =>
    before ? byOrder(keys, values) >= 0 : byOrder(keys, values) > 0;

  // The limit has to come after the sort, or it would keep the first rows listed and not the first
  // in order.
  return documents
    .list(collection)
    .map(([id, data]) => ({ path: `${collection}/${id}`, data }))
    .filter(({ path, data }) =>
      filters.every(({ field, op, value }) => {
        const stored = read(path, data, field);
        // A missing field fails every filter, `NOT_EQUAL` among them; a stored null is a value and
        // goes on to the test.
        return stored !== undefined && operators[op]?.(stored, value);
      }),
    )
    .map(({ path, data }) => ({ path, keys: orders.map(({ field }) => read(path, data, field)) }))
    .filter(({ keys }) => !keys.includes(undefined))
    .filter(({ keys }) => (!start || isPast(keys, start)) && !(end && isPast(keys, end)))
    .sort((a, b) => byOrder(a.keys, b.keys))
    .slice(0, limit)
    .map(({ path }) => path);
}
