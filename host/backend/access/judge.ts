/** Puts the rules of `documents.ts` to one read or write. */
import { entryOf, list } from '../../../src/common/record';
import { isSame } from '../database/order';
import { type Filter, nameField, type Query } from '../database/query';
import { splitPath } from '../store/documents';
import type { Data, Timestamp } from '../store/values';
import { documentRules, type Edit } from './documents';
import type { Rights } from './rights';

function ruleFor(path: string) {
  const steps = path.split('/');
  const rule = entryOf(documentRules, steps.map((step, index) => (index % 2 ? '*' : step)).join('/'));
  return { rule, ids: steps.filter((_, index) => index % 2) };
}

export function mayGet(who: Rights, path: string): boolean {
  const { rule, ids } = ruleFor(path);
  const row = who.documents.get(path);
  if (!rule) return false;
  if (rule.read(who, row ?? {}, ...ids)) return true;
  return !row && (rule.miss?.(who, ...ids) ?? who.isStaff);
}

/**
 * A query is judged by its filters, never by its rows: every row that it could find must be the caller's to read. So
 * asking for more and sifting it in the browser fails, even while the rest happens to be empty.
 */
export function mayQuery(
  who: Rights,
  { collection, filters }: Pick<Query, 'collection' | 'filters'>,
): boolean {
  const { rule, ids } = ruleFor(`${collection}/`);
  if (!rule) return false;
  return fixedValues(filters).every(({ [nameField]: name, ...row }) =>
    typeof name === 'string' && splitPath(name)[0] === collection
      ? mayGet(who, name)
      : rule.read(who, row, ...ids.slice(0, -1)),
  );
}

/** What is certain of the rows, once for each combination of the `in` lists. */
function fixedValues(filters: readonly Filter[]): Data[] {
  let rows: Data[] = [{}];
  for (const { field, op, value } of filters) {
    const [name = '', deeper] = field;
    if (deeper !== undefined || (op !== 'EQUAL' && op !== 'IN')) continue;
    const values = op === 'IN' ? list(value) : [value];
    rows = rows.flatMap((row) => values.map((fixed) => ({ ...row, [name]: fixed })));
  }
  return rows;
}

export function mayWrite(
  who: Rights,
  path: string,
  afterCommit: Edit['afterCommit'],
  time: Timestamp,
): boolean {
  const { rule, ids } = ruleFor(path);
  const [before, after] = [who.documents.get(path), afterCommit(path)];
  if (!rule?.write || !after) return false;
  const changed = Object.keys({ ...before, ...after }).filter(
    (name) => name in after !== name in (before ?? {}) || !isSame(before?.[name], after[name]),
  );
  return rule.write(who, { before, after, changed, time, afterCommit }, ...ids);
}
