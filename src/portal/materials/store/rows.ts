/** One material in the list of the store, and what an administrator does with it there. */
import { isStaffKind } from '../../../common/centre/material-kinds';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { DataOperations, ListedMaterial } from '../../../provider/contract';
import { reasonOf } from '../../kit/load';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { groupedKind } from '../choices';

export const state = { matRowBusy: false };

export const methods = {
  storeRow(this: Portal, row: ListedMaterial) {
    const chrome = this.openChrome('admin', row.id);
    const isPublished = row.status === 'published';
    const editId = `oe-mat-edit-${row.id}`;
    const place = [
      this.progName(row.programId),
      row.classId ? `lớp ${row.classId}` : 'cấp khóa',
      row.sessionNo && `buổi ${row.sessionNo}`,
      this.fileName(row),
    ];
    return {
      ...chrome,
      ...stateOf(row),
      id: row.id,
      title: this.matTitle(row),
      description: text(row.description).slice(0, 180),
      kind: groupedKind(row.kind),
      place: dotted(...place),
      audience: globalThis.OEMaterials?.audienceLabel(row) ?? '',
      scope: scopeOf(row),
      busy: this.state.matRowBusy,
      editId,
      edit: () => this.openMaterialForm(row, editId),
      canPublish: !row.archived,
      publishLabel: isPublished ? 'Rút về nháp' : 'Phát hành',
      togglePublished: () => togglePublished(this, row),
      archiveLabel: row.archived ? 'Khôi phục' : 'Lưu trữ',
      toggleArchived: () => toggleArchived(this, row),
      open: () => !chrome.openBusy && this.openPublishedMaterial(row, 'admin')(),
      preview: chrome.openReady && !this.state.modal ? this.matPreviewVals('mat') : null,
    };
  },
};

function stateOf({ archived, status }: ListedMaterial) {
  if (archived) return { state: 'Đã lưu trữ', tone: 'info' };
  return status === 'published' ? { state: 'Đã phát hành', tone: 'plain' } : { state: 'Nháp', tone: 'warn' };
}

function scopeOf({ isTemplate, visibility, kind, status, archived }: ListedMaterial): string {
  if (isTemplate) return 'Mẫu — chưa phải báo cáo học viên';
  if (visibility === 'personal') return 'Báo cáo cá nhân';
  if (isStaffKind(kind)) return 'Chỉ giáo viên lớp';
  return status === 'published' && !archived ? 'Học viên trong lớp xem được' : 'Chưa hiển thị cho học viên';
}

function togglePublished(page: Portal, { id, status, programId }: ListedMaterial): void {
  const on = status !== 'published';
  if (on && programId) page.r4OpenPub(id, programId);
  else
    change(
      page,
      (data) => data.publishMaterial(id, on),
      on ? 'Đã phát hành.' : 'Đã rút về nháp.',
      'Không đổi trạng thái được.',
    );
}

function toggleArchived(page: Portal, row: ListedMaterial): void {
  const title = page.matTitle(row);
  const outcome = row.archived
    ? `Đã khôi phục “${title}” về nháp — kiểm lại rồi phát hành.`
    : `Đã lưu trữ “${title}”: rút khỏi học viên/phụ huynh, không xoá tệp. Xem lại ở lọc “Đã lưu trữ”.`;
  change(page, (data) => data.archiveMaterial(row.id, !row.archived), outcome, 'Không lưu trữ được.');
}

function change(
  page: Portal,
  ask: (data: DataOperations) => Promise<unknown>,
  outcome: string,
  otherwise: string,
): void {
  save(page, {
    busy: 'matRowBusy',
    inBackground: true,
    content: outcome,
    ask,
    done: () => page.tellStore(outcome),
    failed: (error) => page.tellStore(reasonOf(error, otherwise), 'danger'),
    reread: () => page.loadMaterials(''),
  });
}
