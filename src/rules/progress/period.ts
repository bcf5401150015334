import { finite } from '../../common/number';
import { fields } from '../../common/record';

/** By which instant each kind of record falls into a period. */
export const PERIOD_FIELDS = {
  attendance: { field: 'atMs', label: 'ngày ghi nhận buổi' },
  assignments: { field: 'publishedAtMs', label: 'ngày phát hành bài' },
  grades: { field: 'publishedAtMs', label: 'ngày công bố điểm' },
  certificates: { field: 'issuedAtMs', label: 'ngày cấp chứng nhận' },
} as const;

type PeriodKind = keyof typeof PERIOD_FIELDS;

/** Both bounds belong to the period; one that is missing leaves that side open. */
export interface PeriodOptions {
  readonly fromMs?: unknown;
  readonly toMs?: unknown;
}

/** What every summary says of the period that it covers. */
export interface PeriodFields {
  readonly dateField: string;
  readonly dateLabel: string;
  readonly fromMs: number | null;
  readonly toMs: number | null;
  readonly period: string;
  readonly note: string;
}

export function periodFields(kind: PeriodKind, options: PeriodOptions | null | undefined): PeriodFields {
  const { field, label } = PERIOD_FIELDS[kind];
  const fromMs = finite(options?.fromMs);
  const toMs = finite(options?.toMs);
  const bounded = fromMs !== null || toMs !== null;
  return {
    dateField: field,
    dateLabel: label,
    fromMs,
    toMs,
    period: bounded ? `theo ${label}` : 'toàn bộ dữ liệu đã ghi',
    note: `Mốc lọc: ${label}${bounded ? ` (\`${field}\`)` : ' · toàn bộ'}`,
  };
}

/** A record without a date belongs to no period, only to the whole. */
export function inPeriod(kind: PeriodKind, row: object, options: PeriodOptions | null | undefined): boolean {
  const at = finite(fields(row)[PERIOD_FIELDS[kind].field]);
  const from = options?.fromMs ?? null;
  const to = options?.toMs ?? null;
  if (at === null) return from === null && to === null;
  return at >= (finite(from) ?? -Infinity) && at <= (finite(to) ?? Infinity);
}
