/*
 * Paints the homework screen: a list with search and filters, or a single assignment in full when
 * the route carries an id. Submissions and grades are read first and bundled with the viewer's
 * role and learner, and the cards work out their state, badge and buttons from that bundle. Staff
 * see how far the assignment itself has got (draft, published, archived), everyone else how far
 * the viewed learner has got with it. The state keys also serve as the values of the status filter
 * and of data-status on the cards, so these must stay the same words.
 */
import { isStaffRole } from '../../common/centre/staff-role';
import { text } from '../../common/text';
import type { Model } from '../model';
import { dueLabel, dueMs, isOverdue } from '../model/due';
import { viewedLearner } from '../model/viewed-learner';
import { badge, btn, empty, hiddenWhen, icon, link, newBtn } from '../ui/blocks';
import { filterSelect } from '../ui/choices';
import { type Html, html } from '../ui/html';
import { emptyLine, fact, searchField } from '../ui/parts';
import type { Screen, View } from './screen';

type Assignment = Model['assignments'][number];
type Submission = Model['submissions'][number];

/**
 * The order here is also the order of the options in the staff's status filter.
 */
const staffStates = { draft: 'Bản nháp', published: 'Đã giao', archived: 'Đã lưu trữ' } as const;
const learnerStates = {
  todo: 'Chưa nộp',
  submitted: 'Đã nộp · chờ kết quả',
  graded: 'Đã có kết quả',
} as const;
/**
 * Both sets in one lookup for the badge. No key may appear in both, since the learner's label
 * would replace the staff's.
 */
const stateLabels = { ...staffStates, ...learnerStates } as const;
type State = keyof typeof stateLabels;

/** Who looks, and the work handed in so far. */
interface Work {
  readonly staff: boolean;
  readonly role: string;
  /**
   * Undefined while a parent has no child selected.
   */
  readonly learner: string | undefined;
  readonly submissions: readonly Submission[];
  readonly grades: Model['grades'];
}

export const assignments: Screen = { title: 'Bài tập', paint };

/**
 * An id in the route wins over a classId, which only preselects the class filter of the list. An
 * id that the model does not hold gives the empty card instead of an error.
 */
async function paint({ user, params, model, runtime: { read } }: View): Promise<Html> {
  // The two reads do not depend on each other, so they run side by side; if either fails, the
  // whole paint fails.
  const [submissions, grades] = await Promise.all([read('listSubmissions', {}), read('listGrades', {})]);
  const { role } = user;
  const staff = isStaffRole(role);
  const work = { staff, role, learner: viewedLearner(user), submissions, grades };
  if (!params.id) return assignmentList(model, work, text(params.classId));
  const found = model.assignments.find(({ id }) => id === params.id);
  return found ? card(work, found, true) : empty('Bài tập không còn trong phạm vi của bạn.');
}

/**
 * Cards of other classes are still rendered, only hidden, so that changing the class filter can
 * bring them back without a new paint. The count covers just the cards that start out visible.
 */
function assignmentList(model: Model, work: Work, classId: string): Html {
  const isShown = (row: Assignment) => !classId || row.classId === classId;
  const count = model.assignments.filter(isShown).length;
  const heading = work.staff ? 'Bài tập của lớp' : work.role === 'ph' ? 'Bài tập của con' : 'Bài tập của bạn';
  // Sorting works in place, so a copy is sorted and the model keeps its own order.
  const byDue = [...model.assignments].sort((a, b) => sortKey(a) - sortKey(b));
  return html`${work.staff ? newBtn('Giao bài mới', 'assignmentEdit', { classId }, 'full') : ''}
    <div class="assignment-list" data-filter-group>
      <div class="heading list-heading"><h2>${heading}</h2><span class="badge" data-filter-count>${count} kết quả</span></div>
      <div class="card filters">
        ${searchField('Tìm bài tập', 'Tìm tên bài hoặc nội dung')}
        ${filterSelect(
          'Lớp học',
          'class',
          'Tất cả lớp',
          model.classes.flatMap(({ id, code, sessionOnly }) => (sessionOnly ? [] : [[id, text(code)]])),
          classId,
        )}
        ${filterSelect('Trạng thái', 'status', 'Tất cả trạng thái', Object.entries(work.staff ? staffStates : learnerStates))}
      </div>
      ${byDue.map((row) => card(work, row, false, !isShown(row)))}
      ${emptyLine('Chưa có bài tập phù hợp trong quyền truy cập.', count > 0)}
    </div>`;
}

/** Without a date: last. */
function sortKey(row: Assignment): number {
  // A finite number and not Infinity: for two undated rows the difference is then 0 and they keep
  // their order, whereas Infinity minus Infinity is NaN.
  return dueMs(row) ?? Number.MAX_SAFE_INTEGER;
}

/**
 * For staff, a status other than archived or draft counts as published. For the rest, the first
 * submission of the viewed learner decides, and having none means the work is still to do.
 */
function stateOf({ staff, learner, submissions, grades }: Work, { id, status }: Assignment): State {
  if (staff) return text(status) === 'archived' ? 'archived' : status === 'draft' ? 'draft' : 'published';
  const own = submissions.find((row) => row.assignmentId === id && row.studentUid === learner);
  if (!own) return 'todo';
  return isGraded(own, grades) ? 'graded' : 'submitted';
}

/** A grade counts for the version that it was given for: who hands in anew waits again. */
export function isGraded({ assignmentId, studentUid, version }: Submission, grades: Work['grades']): boolean {
  // Versions are compared as numbers, so "2" equals 2. With version 2 handed in and a published
  // grade for version 1, the answer is false. An undefined version turns into NaN, which equals
  // nothing, so such work stays ungraded.
  return grades.some(
    (grade) =>
      grade.assignmentId === assignmentId &&
      grade.studentUid === studentUid &&
      Number(grade.version) === Number(version) &&
      grade.status === 'published',
  );
}

/**
 * With whole set, the card shows the instructions and the actions of the role; otherwise a single
 * button that opens the same assignment by its id.
 */
function card(work: Work, row: Assignment, whole: boolean, hidden = false): Html {
  const { id, title, classId, sessionNo, instructions, maxScore } = row;
  const state = stateOf(work, row);
  const due = dueMs(row);
  const late = isOverdue(due);
  const search = [title, classId, instructions].map(text).join(' ');
  return html`<article class="card assignment-list-card" data-search="${search}" data-class="${classId}" data-status="${state}" ${hiddenWhen(hidden)}>
    <div class="card-head">${icon('assignment')}${badge(`${text(classId)}${sessionNo ? ` · Buổi ${sessionNo}` : ''}`)}
      ${badge(stateLabels[state], styleOf(state, late))}</div>
    <h3 id="assignment-${id}" data-no-translate>${title}</h3>
    ${whole ? html`<p class="${instructions ? 'attempt-text' : 'muted'}">${instructions || 'Chưa có yêu cầu chi tiết.'}</p>` : ''}
    <div class="facts">
      ${fact('timer', `${due === null ? 'Chưa đặt hạn nộp' : `Hạn nộp: ${dueLabel(due)}`}${late ? ' · Đã qua hạn' : ''}`)}
      ${fact('grade', `Thang điểm ${maxScore || 10}`)}
      ${work.staff ? fact('how_to_reg', handedIn(work, id)) : ''}
    </div>
    ${whole ? ownActions(work, id) : html`<button type="button" class="btn line full" aria-describedby="assignment-${id}" ${link('assignments', { id })}>${openLabel(work, state)}</button>`}
  </article>`;
}

/**
 * Being late only matters while nothing is handed in: an overdue assignment that was submitted
 * gets no amber.
 */
function styleOf(state: State, late: boolean): 'amber' | 'teal' | '' {
  if (state === 'todo') return late ? 'amber' : '';
  return state === 'graded' || state === 'published' ? 'teal' : '';
}

/**
 * Counts submissions, not learners. Of 5 handed in, 3 of them with a published grade for their
 * version, it says 5 and 2 waiting.
 */
function handedIn({ submissions, grades }: Work, id: string): string {
  const own = submissions.filter(({ assignmentId }) => assignmentId === id);
  const waiting = own.filter((row) => !isGraded(row, grades)).length;
  return `${own.length} bài nộp · ${waiting} chưa công bố điểm`;
}

function openLabel({ staff, role }: Work, state: State): string {
  if (staff) return 'Xem bài & chấm';
  if (role === 'ph') return 'Xem yêu cầu bài tập';
  return state === 'graded' ? 'Xem kết quả & bài nộp' : 'Xem yêu cầu & nộp bài';
}

/**
 * Only the role hv is offered the way to hand in; a parent gets no button at all.
 */
function ownActions({ staff, role }: Work, id: string): Html | '' {
  if (staff) {
    return html`<div class="actions">${btn('Bài nộp & chấm điểm', 'grading', { id }, 'full')}
      ${btn('Sửa / phát hành bài giao', 'assignmentEdit', { id }, 'line full')}</div>`;
  }
  return role === 'hv' ? btn('Nộp bài / lịch sử', 'submission', { id }, 'full') : '';
}
