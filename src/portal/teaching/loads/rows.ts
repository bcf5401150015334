import type { ClassRecord } from '../../../records';
import { classIdOf } from '../../frame/rights/class-rows';

/** A class record, or as much of one as names the class. */
export type NamedClass = Parameters<typeof classIdOf>[0];

export function idsOf(classes: readonly NamedClass[]): ClassRecord['code'][] {
  return [...new Set(classes.map(classIdOf))].filter(Boolean);
}

/** Of rows with the same id, the first. */
export function eachOnce<Row extends { readonly id: string }>(rows: readonly Row[]): Row[] {
  const byId = new Map<string, Row>();
  for (const row of rows) if (!byId.has(row.id)) byId.set(row.id, row);
  return [...byId.values()];
}
