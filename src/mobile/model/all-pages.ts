import type { Cursor } from '../../provider/contract';

type Position = Readonly<{ limit: number; after?: Cursor }>;
type AnyPage<T> = Readonly<{ rows: readonly T[]; hasMore?: boolean; after?: Cursor; cursor?: Cursor }>;

const most = 1000;

/** Every row of a paged read. */
export async function allPages<T>(read: (position: Position) => Promise<AnyPage<T>>): Promise<readonly T[]> {
  const rows: T[] = [];
  const seen = new Set<string>();
  let after: unknown;
  for (let count = 0; count < most; count += 1) {
    const page = await read(after === undefined ? { limit: 100 } : { limit: 100, after });
    rows.push(...page.rows);
    if (!page.hasMore) return rows;
    after = page.after ?? page.cursor;
    const cursor = JSON.stringify(after ?? null);
    if (cursor === 'null' || seen.has(cursor)) {
      throw new Error('Danh sách phân trang không hợp lệ; chưa thể dùng dữ liệu thiếu.');
    }
    seen.add(cursor);
  }
  throw new Error('Danh sách quá lớn. Cần bộ chọn có tìm kiếm phía máy chủ.');
}
