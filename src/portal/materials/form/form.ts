/** The material form. The provider checks what is entered; a new material is saved as a draft. */
import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import { UPLOAD_MAX } from '../../../common/upload';
import type { MaterialInput, Row } from '../../../provider/contract';
import type { Material } from '../../../records';
import { moreOf, Picker } from '../../frame/dialog/picker';
import { onTick, onValue, pickedFile, write } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { classChoices, kindChoices, programChoices } from '../choices';
import { FILE_FIELD, materialFields } from './fields';

export const state = { matBusy: false, pickMatHvQ: '' };

export const dialogs: Dialogs<'material'> = {
  material: {
    title: ({ state: { matEditId } }) => (matEditId ? 'Sửa học liệu' : 'Thêm học liệu'),
    lead: 'Lưu trước, phát hành sau khi đã đính tệp hoặc đường dẫn.',
    size: 'l',
    kicker: 'Học liệu',
    // Good news stays on the store's page; a refusal was about fields that are gone.
    closed: (page) => (page.storeNotice()?.tone === 'danger' ? { matNotice: '' } : undefined),
  },
};

export const shows = (page: Portal): boolean => page.state.modal === 'material';

const isPersonal = ({ state: now }: Portal) => now.matKind === 'progressReport' && !now.matTemplate;

export function updated(page: Portal): void {
  if (isPersonal(page)) page.wantLearners();
}

function inputOf(page: Portal): MaterialInput {
  const { matEditId, matKind, matSource, matTemplate, matStudentUid, matMetaState } = page.state;
  const typed = materialFields.read();
  const isNoteUnread = matEditId !== '' && matMetaState !== 'ok';
  const storedLearner = matKind === 'progressReport' ? '' : text(page._matEdited.studentUid);
  return {
    ...typed,
    id: matEditId,
    kind: matKind,
    classId: typed.classId.trim().toUpperCase(),
    sourceType: matSource,
    // Hidden fields say nothing: a refusal about one of them could not be put right.
    url: matSource === 'url' ? typed.url : '',
    studentUid: isPersonal(page) ? matStudentUid : storedLearner,
    isTemplate: matTemplate,
    ...(isNoteUnread && { keepStaffMeta: true, sourceNote: '', sourceId: text(page._matEdited.sourceId) }),
  };
}

const fileOf = (page: Portal) => (page.state.matSource === 'upload' && pickedFile(FILE_FIELD)) || null;

export const methods = {
  async doSaveMaterial(this: Portal): Promise<void> {
    const { mode } = this.liveAuth();
    if (!this.isAdminNow() || (mode !== 'firebase' && mode !== 'emulator'))
      return this.tellStore('Cần đăng nhập bằng tài khoản quản trị.', 'danger');
    const content = inputOf(this);
    const file = fileOf(this);
    await save(this, {
      busy: 'matBusy',
      content,
      ask: (data, input) => {
        this.tellStore('');
        return data.saveMaterial(input, file);
      },
      done: (saved) => {
        const isSameFile = fileOf(this) === file;
        if (isSameFile && JSON.stringify(inputOf(this)) === JSON.stringify(content)) this.markClean();
        // The next save must not upload it again.
        if (file && isSameFile) write(FILE_FIELD, '');
        const matFileHint = file?.name ?? this.state.matFileHint;
        this.setState({ matEditId: saved.id, matFileHint });
        this.tellStore(savedLine(this, content, saved, matFileHint !== ''));
        return reloadList(this);
      },
      failed: (error) => {
        const otherwise = 'Không lưu được tài liệu. Thử lại sau ít phút, nếu vẫn lỗi báo quản trị.';
        this.tellStore(reasonOf(error, otherwise), 'danger');
        // The record stands though its file or note does not: the next save completes it and makes no second one.
        const matEditId = text(fields(error).materialId);
        if (!matEditId) return;
        this.setState({ matEditId });
        return reloadList(this);
      },
    });
  },
};

function savedLine(page: Portal, input: MaterialInput, saved: Row<Material>, hasFile: boolean): string {
  const isLink = input.sourceType === 'url';
  if (!isLink && !hasFile) return 'Đã lưu mục lục nháp. Phát hành khi đã có tệp hoặc URL.';
  const isPublished = (saved.status ?? page._matEdited.status) === 'published';
  const standing = isPublished
    ? 'Tài liệu vẫn đang phát hành.'
    : 'Đang ở trạng thái nháp — phát hành trong danh sách khi sẵn sàng.';
  return `${isLink ? 'Đã lưu tài liệu với đường dẫn.' : 'Đã lưu tài liệu và tệp.'} ${standing}`;
}

async function reloadList(page: Portal): Promise<void> {
  const { page: now, gvClass } = page.state;
  if (now === 'gvClass' || now === 'gvSession') await page.loadMaterials(gvClass);
  else if (now === 'adminMaterials') await page.loadMaterials('');
  else page.setState({ fbMaterials: null });
}

function learnerPicker(page: Portal): Picker {
  return new Picker(page, {
    items: () => globalThis.OEPicker?.fromUsers(page.hocVienChonDuoc(), 'hv') ?? [],
    query: page.state.pickMatHvQ,
    chosen: page.state.matStudentUid,
    none: 'Chưa chọn học viên',
    nameOf: (uid) => page.personName(uid),
    error: page.learnerSourceError(),
    search: (query) => {
      page.setState({ pickMatHvQ: query });
      page.hoanLichTimHocVien(query);
    },
    choose: (uid) => page.setState({ matStudentUid: uid }),
    more: moreOf,
  });
}

function chooseKind(page: Portal, id: string): void {
  const matKind = globalThis.OEMaterials?.kindOf(id)?.id ?? 'worksheet';
  page.setState({ matKind, matTemplate: matKind === 'progressReport' && page.state.matTemplate });
}

export function bindings(page: Portal) {
  const { matEditId, matKind, matSource, matTemplate, matFileHint, matMetaState, matBusy } = page.state;
  return {
    materialForm: {
      startNew: () => page.doNewMaterial(),
      notice: page.storeNotice(),
      largestFile: UPLOAD_MAX,
      preview: page.matPreviewVals('mat'),
      isStored: matEditId !== '',
      kind: { value: matKind, change: onValue((id) => chooseKind(page, id)) },
      kinds: kindChoices(),
      programs: programChoices(page),
      classes: classChoices(page, 'matForm'),
      suggestClasses: onValue((typed) => page.onClassPickQ('matForm', typed)),
      isNoteLoading: matMetaState === 'loading',
      hasNoteFailed: matMetaState === 'error',
      readNote: () => page.loadMatStaffMeta(),
      isReport: matKind === 'progressReport',
      isTemplate: matTemplate,
      markTemplate: onTick((isTicked) => page.setState({ matTemplate: isTicked })),
      learner: isPersonal(page) ? learnerPicker(page) : null,
      source: {
        value: matSource,
        change: onValue((source) => page.setState({ matSource: source === 'url' ? 'url' : 'upload' })),
      },
      isLink: matSource === 'url',
      storedFile: matFileHint,
      busy: matBusy,
      save: () => page.doSaveMaterial(),
    },
  };
}
