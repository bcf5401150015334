import { cursorKey } from '../../common/cursor';
import type { Cursor } from '../../provider/contract';

/** The offline provider reads `after`, the cloud `cursor`. */
type Position = Readonly<{ limit: number; after?: Cursor; cursor?: Cursor }>;
type AnyPage<T> = Readonly<{
  rows: readonly T[];
  hasMore?: boolean;
  done?: boolean;
  next?: Cursor;
  after?: Cursor;
  cursor?: Cursor;
}>;

const most = 1000;

/** Every row of a paged read, in whichever of the three ways its pages say that more follow. */
export async function allPages<T>(read: (position: Position) => Promise<AnyPage<T>>): Promise<readonly T[]> {
  const rows: T[] = [];
  const seen = new Set([cursorKey(null)]);
  let position: Position = { limit: 100 };
  for (let count = 0; count < most; count += 1) {
    const page = await read(position);
    rows.push(...page.rows);
    if (page.hasMore !== true && page.done !== false && !page.next) return rows;
    const cursor = page.next ?? page.after ?? page.cursor;
    if (seen.has(cursorKey(cursor)))
      throw new Error('Danh sách phân trang không hợp lệ; chưa thể dùng dữ liệu thiếu.');
    seen.add(cursorKey(cursor));
    position = { ...position, after: cursor, cursor };
  }
  throw new Error('Danh sách quá lớn. Cần bộ chọn có tìm kiếm phía máy chủ.');
}
