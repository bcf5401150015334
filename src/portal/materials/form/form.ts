/** The material form. The provider checks what is entered; a new material is saved as a draft. */
import { fields } from '../../../common/record';
import { collapsed, text } from '../../../common/text';
import { UPLOAD_MAX } from '../../../common/upload';
import type { DataOperations, MaterialInput } from '../../../provider/contract';
import { moreOf, Picker } from '../../frame/dialog/picker';
import { onTick, onValue, pickedFile, write } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { saveRecord } from '../../kit/save-record';
import type { Dialogs, Portal } from '../../portal';
import { classChoices, kindChoices, programChoices } from '../choices';
import { storedMaterial } from '../stored';
import { choicesIn, FILE_FIELD, type MaterialDraft, materialFields, type Typed, URL_FIELD } from './fields';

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

const fileOf = (page: Portal) => (page.state.matSource === 'upload' && pickedFile(FILE_FIELD)) || null;

/** As it will be stored. Hidden fields say nothing: a refusal about one of them could not be put right. */
function typedIn(page: Portal): Typed {
  const entry = materialFields(page).read();
  const choices = choicesIn(page.state);
  const { kind, isTemplate, sourceType, studentUid } = choices;
  // Only a report is made for one learner, but an older material of another kind stays theirs.
  const isTheirs = kind === 'progressReport' ? !isTemplate : page._matEdited.studentUid === studentUid;
  return {
    entry: {
      ...entry,
      title: collapsed(entry.title),
      classId: entry.classId.toUpperCase(),
      url: sourceType === 'url' ? entry.url : '',
    },
    choices: {
      ...choices,
      studentUid: isTheirs ? studentUid : '',
      fileName: fileOf(page)?.name ?? choices.fileName,
    },
  };
}

const isNoteUnread = ({ state: now }: Portal) => now.matEditId !== '' && now.matMetaState !== 'ok';

function inputOf(page: Portal, id: string, { entry, choices }: Typed): MaterialInput {
  const { fileName: _, ...chosen } = choices;
  return {
    ...entry,
    ...chosen,
    id,
    ...(isNoteUnread(page) && {
      keepStaffMeta: true,
      sourceNote: '',
      sourceId: text(page._matEdited.sourceId),
    }),
  };
}

/**
 * As it stands now; null for a new one that an earlier try has not made after all. A note that the form could not read
 * is left alone.
 */
async function storedDraft(page: Portal, data: DataOperations, id: string): Promise<MaterialDraft | null> {
  const [material, meta] = await Promise.all([
    storedMaterial(data, id),
    isNoteUnread(page) ? null : data.getMaterialStaffMeta(id),
  ]);
  if (!material) {
    if (page.state.matEditId) throw new Error('Không tìm thấy học liệu.');
    return null;
  }
  // Older materials hold their note themselves.
  const sourceNote = text(meta?.sourceNote || fields(material).sourceNote);
  page._matEdited = { ...material, sourceNote };
  return page._matEdited;
}

/** Homework opens its sheet only for the class that the material belongs to. */
async function refuseIfGiven(data: DataOperations, id: string, classId: string): Promise<void> {
  const given = (await data.listAssignments({ classId })).find(({ materialId }) => materialId === id);
  if (given)
    throw new Error(
      `Bài giao “${given.title}” của lớp ${classId} dùng tài liệu này làm đề. Cho lớp khác dùng thì chép bằng “Gắn vào lớp”.`,
    );
}

export const methods = {
  async doSaveMaterial(this: Portal): Promise<void> {
    const { mode } = this.liveAuth();
    if (!this.isAdminNow() || (mode !== 'firebase' && mode !== 'emulator'))
      return this.tellStore('Cần đăng nhập bằng tài khoản quản trị.', 'danger');
    const typed = typedIn(this);
    const file = fileOf(this);
    await saveRecord(this, {
      busy: 'matBusy',
      isPlain: true,
      prefix: 'm',
      id: this.state.matEditId,
      typed,
      form: materialFields(this),
      read: (data, id) => storedDraft(this, data, id),
      ask: async (data, said, { id, opId }) => {
        this.tellStore('');
        const { classId } = this._matEdited;
        if (id && classId && classId !== said.entry.classId) await refuseIfGiven(data, id, classId);
        // A new one is called after the operation, so that its retry finds it.
        const input = inputOf(this, id || opId, said);
        return { input, saved: await data.saveMaterial(input, file) };
      },
      done: ({ input, saved }) => {
        materialFields(this).saved();
        const { sourceNote: _, ...entry } = typed.entry;
        const sessionNo = Number(entry.sessionNo) || null;
        const fileSize = file && { fileSize: file.size };
        this.patchMaterial(saved.id, { ...entry, ...typed.choices, ...fileSize, sessionNo });
        const isSameFile = fileOf(this) === file;
        if (isSameFile && JSON.stringify(typedIn(this)) === JSON.stringify(typed)) this.markClean();
        // The next save must not upload it again.
        if (file && isSameFile) write(FILE_FIELD, '');
        if (this.state.matSource === 'upload') write(URL_FIELD, '');
        const matFileHint = file?.name ?? this.state.matFileHint;
        const hasSource = input.sourceType === 'url' || matFileHint !== '';
        const isDraft = (saved.status ?? this._matEdited.status) !== 'published';
        this.setState({ matEditId: saved.id, matFileHint });
        this.tellStore(savedLine(input, hasSource, isDraft));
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
      reread: () => void reloadList(this),
    });
  },
};

function savedLine(input: MaterialInput, hasSource: boolean, isDraft: boolean): string {
  if (!hasSource) return 'Đã lưu mục lục nháp. Phát hành khi đã có tệp hoặc URL.';
  const saved = input.sourceType === 'url' ? 'Đã lưu tài liệu với đường dẫn.' : 'Đã lưu tài liệu và tệp.';
  const standing = isDraft
    ? 'Đang ở trạng thái nháp — phát hành trong danh sách khi sẵn sàng.'
    : 'Tài liệu vẫn đang phát hành.';
  return `${saved} ${standing}`;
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
    people: true,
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
