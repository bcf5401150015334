import { fields } from './record';
import { text } from './text';

/**
 * A key that is equal for the same cursor, to notice a paged list that goes in circles. The cloud's cursors are objects
 * of its client library that can't be written as JSON: they are known by their record, or else by their identity.
 */
export function cursorKey(cursor: unknown): unknown {
  if (typeof cursor !== 'object' || cursor === null) return text(cursor);
  if (Array.isArray(cursor)) return JSON.stringify(cursor);
  const { id, path } = fields(cursor);
  return text(id) || text(path) || cursor;
}
