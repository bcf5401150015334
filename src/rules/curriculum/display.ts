/** Long texts and long lists, cut for the screen. */
import { text } from '../../common/text';

interface Preview {
  readonly text: string;
  readonly clipped: boolean;
}

export function preview(value: unknown, limit?: number | null): Preview {
  const whole = text(value);
  const most = limit || 420;
  return whole.length <= most
    ? { text: whole, clipped: false }
    : { text: `${whole.slice(0, most).trim()}…`, clipped: true };
}

export function stripUrls(value: unknown): string {
  return text(value)
    .replace(/https?:\/\/\S*/gi, '')
    .replace(/[ \t]+(?=\r?\n)/g, '')
    .trim();
}

interface Shown<Row> {
  readonly rows: readonly Row[];
  readonly shown: number;
  readonly total: number;
  readonly hasMore: boolean;
  readonly remain: number;
}

/** The first rows of a list that grows by a step at each press of "Xem thêm". */
export function paginate<Row>(
  rows: readonly Row[] | null | undefined,
  wanted?: number | null,
  step?: number | null,
): Shown<Row> {
  const all = rows ?? [];
  const asked = wanted ?? 8;
  const shown = Math.min(asked < 1 ? step || 8 : asked, all.length);
  const remain = all.length - shown;
  return { rows: all.slice(0, shown), shown, total: all.length, hasMore: remain > 0, remain };
}
