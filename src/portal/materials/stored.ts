/** The material as it stands now, and what a button beside one would otherwise act on unseen. */
import { type Change, newsIn } from '../../common/edits';
import { text } from '../../common/text';
import type { DataOperations, ListedMaterial, Row } from '../../provider/contract';
import type { Material } from '../../records';
import type { Portal } from '../portal';
import { course, fileLine, kindOf, sessionsOf } from './coverage/records';

/** The store's search finds one by its id. */
export async function storedMaterial(
  data: DataOperations,
  id: Material['id'],
): Promise<Row<Material> | undefined> {
  return (await data.listMaterialsPage({ q: id })).rows.find((row) => row.id === id);
}

export function standingOf({ archived, status }: Partial<ListedMaterial>) {
  if (archived) return { state: 'Đã lưu trữ', tone: 'info' };
  return status === 'published' ? { state: 'Đã phát hành', tone: 'plain' } : { state: 'Nháp', tone: 'warn' };
}

const linesOf = (page: Portal, material: ListedMaterial) => ({
  'Tên học liệu': page.matTitle(material),
  'Mô tả': text(material.description),
  Nhóm: kindOf(material.kind),
  'Khóa học': page.progName(material.programId),
  Lớp: text(material.classId),
  Buổi: sessionsOf(material).line,
  Tệp: fileLine(page, material),
  'Đây là mẫu': material.isTemplate ? 'có' : 'không',
  'Học viên nhận báo cáo': text(material.studentUid),
  'Trạng thái': standingOf(material).state,
});

/** What `stored` says otherwise than the page. What the press is to make of it, an earlier try may have made. */
export function changesIn(
  page: Portal,
  stored: ListedMaterial,
  shown: ListedMaterial,
  wanted: Partial<Material> = {},
): Change[] {
  const now = linesOf(page, stored);
  return newsIn(now, linesOf(page, shown), linesOf(page, { ...shown, ...wanted })).map((label) => ({
    label,
    stored: label === 'Học viên nhận báo cáo' && now[label] ? 'một học viên khác' : now[label],
  }));
}

export const methods = {
  /** Lists show at once what a press has stored or found, as the next one is compared with them. */
  patchMaterial(this: Portal, id: Material['id'], written: Partial<Material>): void {
    const patched = <Shown extends ListedMaterial>(row: Shown) =>
      row.id === id ? { ...row, ...written } : row;
    this.setState(({ fbMaterials }) => ({ fbMaterials: fbMaterials?.map(patched) ?? null }));
    this.patchStoreRows(patched);
    const held = course(this);
    if (held.answer) held.answer = { ...held.answer, rows: held.answer.rows.map(patched) };
  },

  async materialChanges(
    this: Portal,
    data: DataOperations,
    shown: ListedMaterial,
    wanted?: Partial<Material>,
  ): Promise<Change[]> {
    const stored = await storedMaterial(data, shown.id);
    const changes = stored ? changesIn(this, stored, shown, wanted) : [];
    if (stored && changes.length > 0) this.patchMaterial(stored.id, stored);
    return changes;
  },
};
