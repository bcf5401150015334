import { isOver } from '../../common/centre/class-status';
import { fields } from '../../common/record';
import { stampMs } from '../../common/time-stamp';

/**
 * Without the classes that were over before this day. A teacher keeps them all, every year more, and there is no lesson in
 * them to ask for.
 */
export function taughtSince<Class extends object>(day: string, classes: readonly Class[]): readonly Class[] {
  const begins = Date.parse(`${day}T00:00+07:00`);
  return classes.filter((record) => {
    const { status, updatedAt, updatedAtMs } = fields(record);
    return !isOver({ status }) || (stampMs(updatedAt) ?? stampMs(updatedAtMs) ?? 0) >= begins;
  });
}
