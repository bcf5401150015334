/** One file for one lesson of a class. Every edit returns it to a draft; publishing is a form of its own. */

import {
  isMaterialKind,
  isStaffKind,
  materialKindIds,
  materialKinds,
} from '../../../common/centre/material-kinds';
import { fields, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { ClassRow, ListedMaterial, ShortUser } from '../../../provider/contract';
import type { Material, MaterialKind } from '../../../records';
import type { Choice } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import {
  type ClassesVisit,
  isShared,
  loaded,
  refuse,
  requireFilled,
  type Saved,
  type Saving,
} from '../editor';
import { dotted } from '../parts/blocks';
import { field, fileField, form, note, ownFact, replacing, select, textArea } from '../parts/form';
import { classSelect, lessonNumber } from './class-choice';

/**
 * Used both when the account has no class of its own and when the material belongs to a class
 * outside that list.
 */
const onlySubstitute = 'Bạn chỉ được xem học liệu của buổi dạy thay.';

const kinds: readonly Choice[] = materialKindIds.map((id) => [id, materialKinds[id].label]);

/**
 * Personal is missing on purpose: a class material cannot be made personal here, and a personal
 * one gets that single choice instead.
 */
const classAudiences: readonly Choice[] = [
  ['enrolled', 'Học viên & PH'],
  ['teacher', 'Giáo viên'],
];

const states: readonly Choice[] = [
  ['published', 'Phát hành'],
  ['draft', 'Thu hồi phát hành'],
  ['archived', 'Lưu trữ'],
];

/**
 * Without an id the form is for a new material, with the class of the route chosen beforehand.
 * With one, the material is looked up among those the account may list, so an unknown id and a
 * forbidden one get the same answer.
 */
export async function materialScreen({ read, classes, params }: ClassesVisit): Promise<Html> {
  if (classes.length === 0) refuse(onlySubstitute);
  if (!params.id) return materialForm(classes, params.classId);
  const material =
    (await read('listMaterials', {})).find(({ id }) => id === params.id) ??
    refuse('Không còn học liệu được phép sửa.');
  // A material without a class serves a whole course and passes this check.
  if (material.classId && !classes.some(({ id }) => id === material.classId)) refuse(onlySubstitute);
  // The archive flag wins over the status, since an archived row still carries a status such as
  // draft.
  const state = material.archived ? 'archived' : material.status || 'draft';
  const [learner] = material.studentUid ? await read('usersByIds', [material.studentUid]) : [];
  return html`${materialForm(classes, material.classId, material, learner)}
    ${form('materialState', { id: material.id }, select('Trạng thái', 'action', states, state), 'Cập nhật phát hành')}`;
}

/** A stored material may serve a whole course, or no lesson in particular: the defaults are for new ones. */
function materialForm(
  classes: readonly ClassRow[],
  classId: unknown,
  prior?: ListedMaterial,
  learner?: ShortUser,
): Html {
  // `prior` travels with the form as context, and saving compares the entries with it. The empty
  // class choice is offered only if the material had no class, so a class material cannot be
  // turned into one for the course.
  const isPersonal = prior?.visibility === 'personal';
  return form(
    'materialEdit',
    { id: prior?.id ?? '', prior },
    [
      html`<h2>${prior ? 'Sửa học liệu' : 'Thêm học liệu'}</h2>`,
      field('Tên học liệu', 'title', prior?.title),
      classSelect(classes, classId, prior && !prior.classId ? [['', 'Cả khóa học']] : []),
      field('Buổi nội dung', 'sessionNo', prior ? prior.sessionNo : 1, 'number'),
      note('Chọn số buổi theo chương trình của lớp. Buổi học bù dùng số nội dung buổi gốc.'),
      select('Loại học liệu', 'kind', kinds, prior?.kind || 'worksheet'),
      select(
        'Quyền xem',
        'visibility',
        isPersonal ? [['personal', 'Cá nhân']] : classAudiences,
        prior?.visibility,
      ),
      note(
        'Học viên & PH: học viên đã ghi danh và phụ huynh có liên kết được duyệt. Giáo viên: chỉ giáo viên phụ trách và quản trị. Cá nhân: học viên nhận tài liệu và phụ huynh có liên kết được duyệt.',
      ),
      ownFact('Học viên nhận', 'learner', learner && `${learner.name} · ${learner.email}`),
      isPersonal
        ? note('Giữ nguyên học viên nhận tài liệu cá nhân; không đổi thành tài liệu chung của lớp.')
        : '',
      textArea('Mô tả', 'description', prior?.description),
      prior?.fileName ? currentFile(prior) : '',
      fileField(prior?.fileName ? 'Thay tệp (không bắt buộc)' : firstFileLabel(), replacing(prior?.fileName)),
      note('Gắn tệp với buổi học. Giáo án và đáp án chỉ dành giáo viên. Lưu nháp trước khi phát hành.'),
    ],
    'Lưu học liệu',
  );
}

function firstFileLabel(): string {
  return isShared() ? 'Tải tệp lên Cloud (tối đa 100 MB)' : 'Chọn tệp học liệu';
}

/**
 * The preview button needs a stored path; a material known by file name alone gets just the name.
 */
function currentFile(material: ListedMaterial): Html {
  return html`<div class="current-file editor-wide">
    <b>Tệp hiện tại</b><p>${dotted(own(material.fileName), fields(material).cloudStored ? 'Trên Cloud' : '')}</p>
    ${material.storagePath ? html`<button type="button" class="btn line full" data-file="${material.id}">Xem trước khi phát hành</button>` : ''}
  </div>`;
}

/**
 * All checks come before the single write, so a refused form changes nothing. A class is not
 * required for a material that was already without one and still is; choosing a class for it makes
 * it an ordinary class material.
 */
export async function saveMaterial(saving: Saving): Promise<Saved> {
  const { write, context, value } = saving;
  const prior = fields(context.prior);
  const isPersonal = prior.visibility === 'personal';
  const isOfCourse = Boolean(prior.id) && !prior.classId && !value('classId');
  requireFilled(saving, isOfCourse ? ['title'] : ['title', 'classId'], 'Nhập tên và chọn lớp học.');
  const sessionNo = lessonNumber(saving);
  // Saved without a learner, a personal material would have nobody it is meant for.
  if (isPersonal && !prior.studentUid) refuse('Tài liệu cá nhân thiếu học viên nhận. Chưa thể lưu.');
  // An empty lesson passes only for a stored material that had none. With lesson 3 stored,
  // emptying the field is refused.
  if (sessionNo === null && (!prior.id || prior.sessionNo))
    refuse('Chọn buổi nội dung trước khi tải tệp.', 'sessionNo');
  const file = checkedFile(saving, prior);
  // A course material keeps its programme and is not held to the lesson count of any class.
  // Otherwise the programme comes from the chosen class, not from the form.
  const { id: classId, programId } = isOfCourse
    ? { id: '', programId: prior.programId }
    : await classWithLesson(saving, sessionNo);
  if (isPersonal && prior.classId !== classId) refuse('Không đổi lớp của tài liệu cá nhân.', 'classId');

  // The first valid kind wins: the one chosen, then the stored one, then a worksheet.
  const kind = [value('kind'), prior.kind].find(isMaterialKind) ?? 'worksheet';
  // An id is sent only for an existing material. The status is always draft, so a published
  // material has to be published again after an edit.
  await write(
    'saveMaterial',
    {
      ...(context.id ? { id: text(context.id) } : {}),
      title: value('title'),
      classId,
      programId: text(programId),
      sessionNo,
      description: value('description'),
      visibility: audienceOf(kind, isPersonal, value('visibility')),
      studentUid: isPersonal ? text(prior.studentUid) : '',
      sourceType: 'upload',
      url: '',
      kind,
      status: 'draft',
      published: false,
    },
    file,
  );
  return { message: 'Đã lưu học liệu nháp.', route: { screen: 'materials', params: { classId } } };
}

/** Null keeps the stored file. A link has none: this editor makes every material an upload. */
function checkedFile(saving: Saving, prior: Unread): File | null {
  // A path alone is not enough: a material whose source is a link must get an upload even if a
  // path is present.
  const file = saving.file('file');
  const hasStored = Boolean(prior.storagePath) && prior.sourceType !== 'url';
  if (!file && !hasStored) refuse('Chọn tệp học liệu để tải lên Cloud.', 'file');
  // `checkFile` answers with the reason for a refusal, which is shown as it is beside the file
  // field.
  const unfit = file && loaded(globalThis.OEMaterials).checkFile(file);
  return unfit ? refuse(unfit, 'file') : file;
}

/**
 * Classes are read again at saving and substitutes' classes left out, so the choice in the form is
 * not relied on.
 */
async function classWithLesson({ read, value }: Saving, sessionNo: number | null): Promise<ClassRow> {
  const chosen =
    (await read('myClasses')).find(({ id, sessionOnly }) => id === value('classId') && !sessionOnly) ??
    refuse('Không có quyền sửa học liệu của lớp đã chọn.', 'classId');
  const { total } = await read('mobileClassSummary', chosen.id);
  // A class without a known total has no upper limit. With a total of 36, lesson 36 passes and 37
  // is refused.
  if (total && sessionNo !== null && sessionNo > total) {
    refuse(`Lớp này có ${total} buổi nội dung. Chọn số buổi trong chương trình.`, 'sessionNo');
  }
  return chosen;
}

/**
 * The order matters: a kind for staff stays with teachers whatever was chosen, even if the
 * material was personal. Any other choice than teacher becomes enrolled.
 */
function audienceOf(kind: MaterialKind, isPersonal: boolean, chosen: string): Material['visibility'] {
  if (isStaffKind(kind)) return 'teacher';
  if (isPersonal) return 'personal';
  return chosen === 'teacher' ? 'teacher' : 'enrolled';
}

/**
 * Choosing draft also runs both writes, out of the archive and then unpublished. If the first
 * fails, the second is not tried.
 */
export async function saveMaterialState({ write, context, value }: Saving): Promise<Saved> {
  const id = text(context.id);
  const archives = value('action') === 'archived';
  // In this order: what leaves the archive is a draft.
  await write('archiveMaterial', id, archives);
  if (!archives) await write('publishMaterial', id, value('action') === 'published');
  return 'Đã cập nhật phát hành học liệu.';
}
