/** The record of a class. */
import { isClassStatus } from '../../../common/centre/class-status';
import { finite } from '../../../common/number';
import { fields, list } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { ClassRow } from '../../../provider/contract';
import { hiddenWhen } from '../../ui/blocks';
import { type Choice, options, ownChoice } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { isCount, refuse, type Saved, type Saving } from '../editor';
import { agreement, field, form, note, select } from '../parts/form';
import { activeAs, type OfficeVisit, teacherChoices } from './office';
import { roomNamed } from './room';

/**
 * Both values are strings by the time readCourses hands a course out, so they can be compared and
 * painted directly.
 */
type Course = Readonly<{ programId: string; name: string }>;

/**
 * Pairs of stored value and label. A class may hold a status outside this list, which classScreen
 * then adds as a choice of its own.
 */
const statuses: readonly Choice[] = [
  ['open', 'Đang mở (cũ)'],
  ['recruiting', 'Đang tuyển'],
  ['studying', 'Đang học'],
  ['paused', 'Tạm dừng'],
  ['completed', 'Hoàn thành'],
  ['closed', 'Đóng'],
];

/**
 * Refuses instead of returning undefined, so callers can use the row at once. Ids are compared
 * strictly, so an id of another type finds nothing.
 */
export function classOf(classes: readonly ClassRow[], id: unknown): ClassRow {
  return classes.find((row) => row.id === id) ?? refuse('Lớp không còn tồn tại.');
}

/** Only the shared demo has a library of courses. */
async function readCourses(): Promise<readonly Course[]> {
  // Where the global is absent, the optional call yields undefined instead of throwing.
  const { courses } = fields(await globalThis.QuiloSharedDemo?.courseRequest({}));
  return list(courses)
    .map(fields)
    .map(({ programId, name }) => ({ programId: text(programId), name: text(name) }));
}

/**
 * Paints one form for both cases: an id in the params must belong to an existing class, and no id
 * means a new one. The empty id in the form's context is what later tells saveClass to create.
 */
export async function classScreen({ classes, users, params }: OfficeVisit): Promise<Html> {
  const stored = params.id ? classOf(classes, params.id) : undefined;
  // A failed read becomes null and paints the warning note, while an empty list paints neither
  // note nor picker. The manual fields can be used in both cases.
  const courses = await readCourses().catch(() => null);
  // The class's own programme wins over the one in the params, which serves to preselect a course
  // for a new class. A programme that the library lacks leaves this undefined, and the manual
  // fields stay in view.
  const course = courses?.find(({ programId }) => programId === (stored?.programId || params.programId));
  const teacher = stored?.staffUids?.[0];
  const status = stored?.status || 'recruiting';
  // A stored status such as draft is in none of the pairs above, so it becomes one extra choice.
  // Without it the select could not show the current status, and saving an untouched form would
  // change it.
  const keptStatus = statuses.some(([value]) => value === status) ? [] : [ownChoice(status, status)];
  return form(
    'classEdit',
    { id: stored?.id ?? '' },
    html`<h2>${stored ? `Sửa lớp ${text(stored.code)}` : 'Tạo lớp mới'}</h2>
      ${courses ? '' : note('Chưa tải được danh mục khóa. Bạn vẫn có thể giữ chương trình hiện tại hoặc nhập thủ công.')}
      ${field('Mã lớp', 'code', stored?.code, 'code')}
      ${courses?.length ? coursePicker(courses, course) : ''}
      <div class="field-stack" data-course-manual-fields ${hiddenWhen(course !== undefined)}>
        ${field('Tên chương trình', 'programName', stored?.programName || course?.name)}
        ${field('Mã chương trình', 'programId', course?.programId || stored?.programId)}
      </div>
      ${stored ? agreement('newCourse', 'Vẫn đổi khóa') : ''}
      ${field('Sức chứa', 'capacity', stored?.capacity, 'wholeNumber')}
      ${field('Lịch học mô tả', 'sched', stored?.sched)}
      ${field('Phòng mặc định', 'room', stored?.room)}
      ${select('Giáo viên phụ trách', 'staffUid', teacherChoices(activeAs('gv', users), users, teacher), teacher)}
      ${select('Trạng thái do quản trị chọn', 'status', [...statuses, ...keptStatus], status)}
      ${note('“Đang mở (cũ)” giữ mã trạng thái open đã lưu. Đổi trạng thái chỉ áp dụng lớp này; không tự chuyển các lớp cũ.')}`,
    'Lưu lớp',
  );
}

/**
 * The empty first value means a programme typed by hand. Both followCoursePicker and pickedCourse
 * rely on that meaning.
 */
function coursePicker(courses: readonly Course[], chosen: Course | undefined): Html {
  const choices = courses.map(({ programId, name }) => ownChoice(programId, name));
  return html`<label>Khóa học<select name="courseSelection" data-class-course-picker>
    ${options([['', 'Nhập chương trình khác'], ...choices], chosen?.programId)}
  </select></label>`;
}

/** A picked course fills in the programme's fields, which then step back. */
export function followCoursePicker({ target: picker }: Event): void {
  // The event may come from any control, so everything but the course picker is let through
  // untouched.
  if (!(picker instanceof HTMLSelectElement) || !picker.matches('[data-class-course-picker]')) return;
  const manual = picker.form?.querySelector<HTMLElement>('[data-course-manual-fields]');
  if (!manual) return;
  const isPicked = picker.value !== '';
  manual.hidden = isPicked;
  // The inputs become read-only and not disabled, because a disabled input drops out of a form's
  // submitted values. Going back to the empty choice unlocks them but leaves the last course's
  // name and code as a starting point.
  for (const input of manual.querySelectorAll('input')) {
    input.readOnly = isPicked;
    if (isPicked)
      input.value = input.name === 'programId' ? picker.value : text(picker.selectedOptions[0]?.text);
  }
}

/**
 * Reads the library again at save time, so a course removed since the form was painted is refused.
 * A failed read is not caught here, unlike in classScreen, and stops the save.
 */
async function pickedCourse(picked: string): Promise<Course | undefined> {
  if (!picked) return undefined;
  return (
    (await readCourses()).find(({ programId }) => programId === picked) ??
    refuse('Khóa học không còn trong danh mục. Chọn lại trước khi lưu.', 'courseSelection')
  );
}

/** The form shows the first teacher only. The others stay until that one is changed. */
function teachersOf(stored: ClassRow | undefined, chosen: string): readonly string[] {
  // With demo-gv and gv-hai stored, choosing demo-gv keeps both, choosing gv-hai leaves gv-hai
  // alone, and an empty choice clears the list.
  const teachers = stored?.staffUids ?? [];
  if (chosen === text(teachers[0])) return teachers;
  return chosen ? [chosen] : [];
}

/**
 * Checks what was typed first, then compares it with fresh records, and writes last. Any refusal
 * on the way leaves the class as it was.
 */
export async function saveClass({ read, write, context, has, value }: Saving): Promise<Saved> {
  const id = text(context.id);
  // A form painted without the picker has no such entry, so it skips the library even if that can
  // be read by now, and the typed programme counts.
  const course = has('courseSelection') ? await pickedCourse(value('courseSelection')) : undefined;
  const names = {
    code: value('code'),
    programName: course ? course.name : value('programName'),
    programId: course ? course.programId : value('programId'),
  };
  // Takes the first empty entry in the order code, name, programme, and its key becomes the field
  // that the refusal points to.
  const [missing] = Object.entries(names).find(([, given]) => !given) ?? [];
  if (missing) refuse('Nhập mã lớp, tên và mã chương trình.', missing);
  const capacity = finite(value('capacity'));
  if (!isCount(capacity)) refuse('Sức chứa phải là số nguyên dương.', 'capacity');

  const classes = await read('myClasses');
  // Ignores letter case, so kid-01 collides with KID-01. A stored class may therefore change the
  // case of its code, or take its own id as code.
  const isCode = (code: unknown) => text(code).toLowerCase() === names.code.toLowerCase();
  if (classes.some((row) => row.id !== id && isCode(row.code))) refuse('Mã lớp đã tồn tại.', 'code');
  const stored = id ? classOf(classes, id) : undefined;
  // Its learners, lessons and records would stay under the old one.
  if (stored && !isCode(stored.code) && !isCode(id)) refuse('Mã lớp không đổi.', 'code');
  // A class without a stored programme can be given one unasked. The two reads below happen only
  // when a real change has not been confirmed.
  if (stored?.programId && names.programId !== stored.programId && !value('newCourse')) {
    const [logs, rolls] = [
      await read('listSessionLogs', { classId: id }),
      await read('listAttendance', { classId: id }),
    ];
    if (logs.length > 0 || rolls.length > 0) {
      // Tied to the newCourse box, since ticking it lets the same form pass on the next save.
      refuse(
        'Đổi khóa của lớp đã học? Nhật ký và điểm danh giữ theo số buổi, nên buổi 1 của khóa mới sẽ trùng với buổi 1 đã dạy. Nếu lớp học tiếp khóa sau, hãy tạo lớp mới và chuyển học viên sang.',
        'newCourse',
      );
    }
  }
  // With three learners enrolled, 2 is refused and 3 passes. A new class has no roster to read.
  if (stored && capacity < (await read('roster', id)).current.length) {
    refuse('Sức chứa không được nhỏ hơn sĩ số đang ghi danh.', 'capacity');
  }

  const room = value('room');
  // The place is looked up only for a changed room. Otherwise the record carries no place at all,
  // and the update says nothing about it.
  const isMoved = room !== trimmed(stored?.room);
  // A class may have its own name for a library course: one stored as Way to English keeps that
  // name although the library calls the same programme Waystage.
  const keepsCourse = course !== undefined && course.programId === stored?.programId;
  const status = value('status');
  // The order matters: programName has to follow the spread of names to override it.
  const record = {
    ...names,
    programName: (keepsCourse && stored?.programName) || names.programName,
    capacity,
    sched: value('sched'),
    room,
    ...(isMoved && { place: await roomNamed({ read }, room, stored?.campusId) }),
    // The form's only other choice is the status that the class has already.
    status: isClassStatus(status) ? status : stored?.status,
    staffUids: teachersOf(stored, value('staffUid')),
  };
  // The route prefers the id that the provider returns, then the known id, and for a new class
  // falls back to its code.
  const saved = await (stored ? write('updateClass', { id, ...record }) : write('createClass', record));
  return {
    message: 'Đã lưu lớp.',
    route: { screen: 'classes', params: { id: saved?.id ?? (id || names.code) } },
  };
}
