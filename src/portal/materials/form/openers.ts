/** The ways into the material form, and the reading of a material's internal note. */
import { text } from '../../../common/text';
import type { ClassRecord, MaterialKind, ProgramId } from '../../../records';
import type { Question } from '../../frame/dialog/dialog';
import { entered, write } from '../../kit/form';
import { begin, load } from '../../kit/load';
import { isRunning } from '../../kit/save';
import type { Portal } from '../../portal';
import { choicesOf, FILE_FIELD, heldAs, type MaterialDraft, materialFields, NOTE_FIELD } from './fields';

interface State {
  /** Empty until a new material is first saved. */
  readonly matEditId: string;
  readonly matKind: MaterialKind;
  readonly matSource: 'upload' | 'url';
  readonly matTemplate: boolean;
  /** The file that the material already has. */
  readonly matFileHint: string;
  /** The learner that a personal report is for. */
  readonly matStudentUid: string;
  readonly matMetaState: 'loading' | 'ok' | 'error';
}

function stateOf(draft: MaterialDraft): State {
  return {
    ...heldAs(choicesOf(draft)),
    matEditId: text(draft.id),
    matMetaState: draft.id ? 'loading' : 'ok',
  };
}

export const state: State = stateOf({});

interface Fields {
  _matMetaReq: number;
  /** What the form was filled with, or the material as a save has found it since. */
  _matEdited: MaterialDraft;
}

export const fields: Fields = { _matMetaReq: 0, _matEdited: {} };

const beforeNewMaterial: Question = {
  title: 'Bỏ thay đổi để tạo mục mới?',
  text: 'Mục đang sửa có thay đổi chưa lưu. Tạo mục mới sẽ bỏ các thay đổi này.',
  keep: 'Tiếp tục sửa',
  discard: 'Bỏ và tạo mục mới',
  agreed: (page) => page.newMaterialNow(),
};

export const methods = {
  openMaterialForm(this: Portal, draft: MaterialDraft, openerId?: string): void {
    // The note of the last material must not land in this one.
    begin(this, '_matMetaReq');
    this._matEdited = draft;
    this.tellStore('');
    this.setState({ ...stateOf(draft), matOpenHref: '', matOpenTitle: '', matOpenMatId: '' });
    const fill = () => {
      materialFields(this).fill(draft);
      write(FILE_FIELD, '');
      this.loadMatStaffMeta();
    };
    this.openModal('material', fill, openerId);
  },

  newMaterialNow(this: Portal): void {
    this.openMaterialForm({}, 'oe-mat-add');
  },

  doNewMaterial(this: Portal): void {
    const isOpen = this.state.modal === 'material';
    if (isOpen && isRunning(this, 'matBusy'))
      this.setState({ modalBusyNote: 'Đang lưu — chờ xong rồi mới tạo mục mới.' });
    else if (isOpen && this.hasDialogInput()) this.askDiscard(beforeNewMaterial);
    else this.newMaterialNow();
  },

  /** A session's first material is most often its slides. */
  addClassMaterial(
    this: Portal,
    classId: ClassRecord['code'],
    programId: ProgramId,
    openerId: string,
    sessionNo?: number,
  ): void {
    this.openMaterialForm({ classId, programId, ...(sessionNo && { sessionNo, kind: 'slide' }) }, openerId);
  },

  /** The note is kept apart from its material, which learners may read. */
  async loadMatStaffMeta(this: Portal): Promise<void> {
    const { id, sourceNote: filledWith } = this._matEdited;
    if (!id) return;
    const isLatest = begin(this, '_matMetaReq');
    const still = () => isLatest() && this.state.modal === 'material';
    this.setState({ matMetaState: 'loading' });
    await load(still, (data) => data.getMaterialStaffMeta(id), {
      done: (meta) => {
        const isUntouched = entered(NOTE_FIELD) === text(filledWith);
        if (isUntouched) materialFields(this).fillNote(text(meta?.sourceNote || filledWith));
        this.setState({ matMetaState: 'ok' });
      },
      failed: () => this.setState({ matMetaState: 'error' }),
    });
  },
};
