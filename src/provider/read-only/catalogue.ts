/** The administrator's store of materials, which the cloud gives only page by page. */
import { cursorKey } from '../../common/cursor';
import type { Unread } from '../../common/record';
import type { DataOperations, ListedMaterial } from '../contract';
import type { Ground } from './ground';
import { materialIdentity, withoutRepeats } from './identity';

/**
 * Both the default and the ceiling: a limit of 200 becomes 50, -3 becomes 1, and 0 or a word that
 * is no number falls back to 50.
 */
const largestPage = 50;
/**
 * At 50 rows a page this ends the walk after 50,000 rows, even if the server hands out new cursors
 * for ever.
 */
const mostPages = 1000;

export function cataloguePage({ cloud, cloudHas, begin }: Ground) {
  return {
    async listMaterialsPage(options) {
      const reading = begin('listMaterialsPage');
      if (reading.needActor().role !== 'admin')
        reading.refuse('permission-denied', 'Chỉ quản trị được đọc danh mục học liệu.');
      if (!cloudHas('listMaterialsPage'))
        reading.refuse('quilo/provider-contract', 'Production OEAuth thiếu phân trang học liệu.');
      return reading.guardActor(cloud.listMaterialsPage(options ?? {}));
    },
  } satisfies Partial<DataOperations>;
}

export async function allAdminMaterials(
  { patched, begin }: Ground,
  options: Unread,
): Promise<ListedMaterial[]> {
  const reading = begin('listMaterials');
  const { cursor: first, ...filters } = options;
  const limit = Math.min(Math.max(Number(options.limit) || largestPage, 1), largestPage);
  const rows: ListedMaterial[] = [];
  // The starting points count as seen, so a page that promises more but gives no cursor, or leads
  // back to the start, is refused at once.
  const seen = new Set([cursorKey(null), cursorKey(first)]);
  let cursor = first;
  for (let count = 0; count < mostPages; count += 1) {
    // Through the patched operation, so the administrator's role is checked again for each page,
    // and pages read for two actors never mix.
    const page = await reading.guardActor(
      patched.listMaterialsPage({ ...filters, limit, ...(cursor ? { cursor } : {}) }),
    );
    if (!Array.isArray(page?.rows) || typeof page.hasMore !== 'boolean') {
      reading.refuse('quilo/provider-contract', 'OEAuth.listMaterialsPage trả về phân trang không hợp lệ.');
    }
    rows.push(...page.rows);
    // A material that moved to a later page during the walk may come twice; its first row stays.
    if (!page.hasMore) return withoutRepeats(rows, materialIdentity);
    cursor = page.cursor;
    if (seen.has(cursorKey(cursor)))
      reading.refuse('quilo/pagination-loop', 'Phân trang học liệu lặp hoặc thiếu điểm tiếp tục.');
    seen.add(cursorKey(cursor));
  }
  return reading.refuse('quilo/pagination-limit', 'Danh mục học liệu vượt giới hạn đọc an toàn.');
}
