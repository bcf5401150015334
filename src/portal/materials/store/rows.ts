/** One material in the list of the store, and what an administrator does with it there. */
import { isStaffKind } from '../../../common/centre/material-kinds';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { DataOperations, ListedMaterial } from '../../../provider/contract';
import type { Material } from '../../../records';
import { reasonOf } from '../../kit/load';
import { save } from '../../kit/save';
import type { Portal } from '../../portal';
import { groupedKind } from '../choices';
import { standingOf } from '../stored';

/**
 * One flag serves the whole list, so a write to one material shows every row as busy.
 */
export const state = { matRowBusy: false };

export const methods = {
  storeRow(this: Portal, row: ListedMaterial) {
    const chrome = this.openChrome('admin', row.id);
    const isPublished = row.status === 'published';
    // The same id goes to the form as its opener, so it must match the one on the row's edit
    // button.
    const editId = `oe-mat-edit-${row.id}`;
    const place = [
      this.progName(row.programId),
      row.classId ? `lớp ${row.classId}` : 'cấp khóa',
      row.sessionNo && `buổi ${row.sessionNo}`,
      this.fileName(row),
    ];
    return {
      ...chrome,
      ...standingOf(row),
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
      // A press is ignored while the row is still opening. The last pair of brackets runs the
      // handler that openPublishedMaterial returns.
      open: () => !chrome.openBusy && this.openPublishedMaterial(row, 'admin')(),
      preview: chrome.openReady && !this.state.modal ? this.matPreviewVals('mat') : null,
    };
  },
};

/**
 * The first match wins, so a published template is still described as a template, and a published
 * staff kind as meant for the class's teachers. Status decides only for what remains, and an
 * archived row never counts as visible there.
 */
function scopeOf({ isTemplate, visibility, kind, status, archived }: ListedMaterial): string {
  if (isTemplate) return 'Mẫu — chưa phải báo cáo học viên';
  if (visibility === 'personal') return 'Báo cáo cá nhân';
  if (isStaffKind(kind)) return 'Chỉ giáo viên lớp';
  return status === 'published' && !archived ? 'Học viên trong lớp xem được' : 'Chưa hiển thị cho học viên';
}

function togglePublished(page: Portal, row: ListedMaterial): void {
  const on = row.status !== 'published';
  // A draft in programme P04 goes on to r4OpenPub, and nothing is written here. Withdrawing it
  // later, or publishing a material without a programme, is written at once.
  if (on && row.programId) page.r4OpenPub(row);
  else
    change(page, row, {
      wanted: { status: on ? 'published' : 'draft' },
      ask: (data) => data.publishMaterial(row.id, on),
      outcome: on ? 'Đã phát hành.' : 'Đã rút về nháp.',
      otherwise: 'Không đổi trạng thái được.',
    });
}

function toggleArchived(page: Portal, row: ListedMaterial): void {
  const title = page.matTitle(row);
  const archived = !row.archived;
  // The status is a draft both ways: archiving withdraws the material, and restoring does not
  // publish it again. The request carries only the flag, so the status must be named here for the
  // held row to change with it.
  change(page, row, {
    wanted: { archived, status: 'draft' },
    ask: (data) => data.archiveMaterial(row.id, archived),
    outcome: archived
      ? `Đã lưu trữ “${title}”: rút khỏi học viên/phụ huynh, không xoá tệp. Xem lại ở lọc “Đã lưu trữ”.`
      : `Đã khôi phục “${title}” về nháp — kiểm lại rồi phát hành.`,
    otherwise: 'Không lưu trữ được.',
  });
}

interface Press {
  /**
   * What the row should hold afterwards. It has to agree with what ask requests, since the held
   * row is patched from it and not from the answer.
   */
  readonly wanted: Partial<Material>;
  readonly ask: (data: DataOperations) => Promise<unknown>;
  readonly outcome: string;
  /**
   * Goes to reasonOf together with the error when the write fails.
   */
  readonly otherwise: string;
}

/**
 * Both toggles end here. Success patches the held row and then tells the outcome; failure leaves
 * the row as it was and tells the reason in the danger tone.
 */
function change(page: Portal, row: ListedMaterial, { wanted, ask, outcome, otherwise }: Press): void {
  save(page, {
    busy: 'matRowBusy',
    inBackground: true,
    content: { id: row.id, wanted },
    changes: (data) => page.materialChanges(data, row, wanted),
    ask,
    done() {
      page.patchMaterial(row.id, wanted);
      page.tellStore(outcome);
    },
    failed: (error) => page.tellStore(reasonOf(error, otherwise), 'danger'),
    // The empty class id asks for the store's list, not that of one class.
    reread: () => page.loadMaterials(''),
  });
}
