import { fields } from './record';
import { text } from './text';

/**
 * What a page's continuation is known by when it comes again. The cloud's are objects of its client library, which all
 * read the same as text and can't be written as JSON: they go by their record, or else by being the same object.
 */
export function cursorKey(cursor: unknown): unknown {
  if (typeof cursor !== 'object' || cursor === null) return text(cursor);
  if (Array.isArray(cursor)) return JSON.stringify(cursor);
  const { id, path } = fields(cursor);
  return text(id) || text(path) || cursor;
}
