/**
 * An older server refuses every write that was not made from its newest records, and does not say whether any of them
 * matters. The phone then looks for itself.
 */
import { fields, list, mapped } from '../../common/record';
import type { DemoSync } from '../contract';
import type { RecordName } from './changes';
import type { SharedState } from './protocol';

export function recordsOn(sync: DemoSync): SharedState['collections'] {
  return mapped(fields(sync.exportState().collections), (records) => mapped(fields(records), fields));
}

/** Strings and numbers anywhere in what was sent. The long ones are a person's words, or a file. */
function idsIn(value: unknown): string[] {
  if (typeof value === 'number') return [String(value)];
  if (typeof value === 'string') return value.length <= 100 ? value.split(':') : [];
  return (Array.isArray(value) ? list(value) : Object.values(fields(value))).flatMap(idsIn);
}

/** Whether the write is about one of these records: their keys are made of the ids of what they belong to. */
export function isAboutOneOf(records: readonly RecordName[], args: unknown, uid: string): boolean {
  const ids = [...idsIn(args), uid].filter(Boolean).sort((a, b) => b.length - a.length);
  return records.some(({ key }) => {
    const rest = ids.reduce((left, id) => left.replaceAll(id, ''), key);
    return /^(pr)?[_m]*$/.test(rest);
  });
}
