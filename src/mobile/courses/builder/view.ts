/** The builder's screen: the list of courses, or one course's sessions beside the plan of one of them. */

import { type Course, type CoursePlan, readOnlyCourse } from '../../../provider/shared-demo/protocol';
import { flag, hiddenWhen, icon, link } from '../../ui/blocks';
import { wordmark } from '../../ui/brand';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { isAdmin } from '../connection';
import { activityCard } from './activity-card';
import { contains } from './plan';
import { type BuilderState, isReadOnly, type OpenCourse, sessionNumbers, sessionOf } from './state';

/**
 * A disabled fieldset disables the controls inside it, so one flag holds the whole screen while a
 * step runs. Its role is "none" because it groups nothing for a screen reader. Whether a course is
 * open alone decides between the workspace and the list.
 */
export function builderView(state: BuilderState): Html {
  return html`<fieldset class="cb-screen" role="none" ${flag('disabled', state.busy)}>
    <div class="ux-tabs cb-tabs" role="group" aria-label="Không gian học liệu">
      <button type="button" aria-current="page">Xây dựng khóa học</button>
      <button type="button" ${link('materials', { tab: 'class' })}>Học liệu của lớp</button>
    </div>
    ${state.course ? workspace(state, state.course) : courseList(state)}
  </fieldset>`;
}

/**
 * The search hides cards and does not leave them out. The whole list stays in the page, and a card
 * keeps its index, and with it its colour, whatever is typed. The line for no match also shows
 * when there are no courses at all, since `some` is false for an empty list.
 */
function courseList({ courses, courseQuery, notice }: BuilderState): Html {
  const isShown = ({ name }: Course) => contains(name, courseQuery);
  return html`<div class="cb-head">
      <div>
        <h2 tabindex="-1">Khóa học của ${wordmark('quilo-catalog-mark')}</h2>
        <p class="muted">Xây lộ trình từ từng buổi. Chuẩn bị nội dung rồi phát cho lớp.</p>
      </div>
      ${isAdmin() ? html`<button type="button" class="btn" data-builder-create>${icon('add')}Tạo khóa học</button>` : ''}
    </div>
    <input type="search" data-builder-course-search aria-label="Tìm khóa học" placeholder="Tìm khóa học" value="${courseQuery}" autocomplete="off">
    <div class="cb-courses">${courses.map((course, index) => courseCard(course, index, isShown(course)))}</div>
    <p class="empty" ${hiddenWhen(courses.some(isShown))}>Không có khóa phù hợp.</p>
    ${notice.words ? html`<p class="cb-status cb-error" role="alert">${notice.words}</p>` : ''}`;
}

/**
 * `index` is the place in the full list. The three tones repeat by remainder: indexes 0, 1 and 2
 * take tones 0, 1 and 2, and index 3 takes tone 0 again.
 */
function courseCard(
  { programId, name, sourceSessions, custom, readOnly }: Course,
  index: number,
  shown: boolean,
): Html {
  return html`<button type="button" class="cb-course cb-tone-${index % 3}" data-builder-course="${programId}" ${hiddenWhen(!shown)}>
    <span class="cb-tile">${icon('school')}</span>
    <span class="body">
      <b data-no-translate>${name}</b>
      <small>${custom ? `${sourceSessions} buổi · Tự xây dựng` : `${sourceSessions} buổi theo giáo trình`}</small>
    </span>
    <span class="cb-go"><span>${readOnly ? 'Chỉ xem' : 'Xây dựng'}</span>${icon('arrow_forward')}</span>
  </button>`;
}

/**
 * A read-only course can still be browsed, searched, previewed and prepared for a class. Adding
 * sessions or activities and saving are switched off, and the plan's fields take no typing. A new
 * control that changes the plan needs the same `isReadOnly` flag.
 */
function workspace(state: BuilderState, course: OpenCourse): Html {
  // The program's id stands in when the list does not hold the open course.
  const name = state.courses.find(({ programId }) => programId === course.pid)?.name ?? course.pid;
  return html`<nav class="cb-path" aria-label="Đường dẫn">
      <button type="button" class="btn link" data-builder-back>Khóa học</button>
      <span aria-hidden="true">/</span><span data-no-translate>${name}</span>
    </nav>
    <div class="cb-head">
      <div>
        <h2 tabindex="-1" data-no-translate>${name}</h2>
        <p class="muted">Sắp xếp từng buổi, xây dựng từng hoạt động.</p>
      </div>
      <button type="button" class="btn line" data-builder-preview>${icon('visibility')}Xem như người học</button>
    </div>
    ${isReadOnly(course) ? html`<p class="course-note">${readOnlyCourse}</p>` : ''}
    <div class="cb-workspace">
      <nav class="card cb-rail" aria-label="Lộ trình khóa học">
        <div class="cb-card-head">
          <h3>Danh sách buổi học</h3>
          <button type="button" class="iconbtn" aria-label="Thêm buổi học" title="Thêm buổi học" data-builder-add-lesson ${flag('disabled', isReadOnly(course))}>${icon('add')}</button>
        </div>
        <input type="search" data-builder-lesson-search aria-label="Tìm buổi học" placeholder="Tìm buổi / chủ đề" value="${state.lessonQuery}" autocomplete="off">
        <div class="cb-lessons">${railButtons(course, state.lessonQuery)}</div>
      </nav>
      <section class="card cb-outline-card" aria-label="Hoạt động của buổi">${outline(course)}</section>
      <section class="card cb-inspector" aria-label="Thông tin buổi học">${inspector(state, course)}</section>
    </div>`;
}

/**
 * The open session is added by hand because a new one may be in neither the curriculum nor the
 * saved plans. The set drops repeats, and the comparison sorts by value where the default would
 * put 10 before 2. Curriculum sessions 1, 2 and 10, a saved plan for 2 and an open session 11 give
 * 1, 2, 10, 11.
 */
export function railButtons(course: OpenCourse, query: string): Html {
  const { plan, plans } = course;
  const numbers = [...new Set([...sessionNumbers(course), plan.sessionNo])].sort((a, b) => a - b);
  const buttons = numbers.map((no) => {
    const isCurrent = no === plan.sessionNo;
    // The open session shows the plan being edited, so its unsaved title appears here; the others
    // show what was saved.
    const planned = isCurrent ? plan : plans.find(({ sessionNo }) => sessionNo === no);
    // `||` rather than `??`, so that an emptied title also falls back on the curriculum's topic,
    // and then on the words for an unnamed session.
    const title = planned?.title || sessionOf(course, no)?.summary?.topic || 'Chưa đặt tên';
    const current = isCurrent ? html`class="is-selected" aria-current="step"` : '';
    // The query is looked for anywhere in the number and title together, without regard to case.
    // By number, "buổi 1" keeps sessions 1, 10 and 12, but not 21. Only a title from a plan goes
    // through `own`; a topic or the fallback is printed as it is.
    return html`<button type="button" data-builder-lesson="${no}" ${current} ${hiddenWhen(!contains(`Buổi ${no} ${title}`, query))}>
      <span class="cb-number" aria-hidden="true">${no}</span><span class="body"><b>Buổi ${no}</b> <small>${planned?.title ? own(title) : title}</small></span>
    </button>`;
  });
  return html`${buttons}`;
}

export function planHeading({ sessionNo, title }: CoursePlan): Html {
  return html`Buổi ${sessionNo} · ${own(title)}`;
}

/**
 * Draws from the plan being edited, so the count and the cards include activities that are not
 * saved yet. The index handed to a card is its place in that order.
 */
function outline(course: OpenCourse): Html {
  const { activities } = course.plan;
  const none = html`<div class="empty">
    <b>Bắt đầu xây buổi học</b><p>Thêm nội dung, hướng dẫn hoặc gắn tệp từ kho Cloud.</p>
  </div>`;
  return html`<div class="cb-card-head">
      <h3>${planHeading(course.plan)}</h3><span class="badge">${activities.length} hoạt động</span>
    </div>
    <div class="cb-activities">${activities.length > 0 ? activities.map((one, index) => activityCard(course, one, index)) : none}</div>
    <button type="button" class="btn line full" data-builder-add-activity ${flag('disabled', isReadOnly(course))}>${icon('add')}Thêm hoạt động</button>
    <p class="cb-footnote">Bấm vào hoạt động để sửa nội dung và sắp xếp thứ tự.</p>`;
}

/**
 * `dirty` drives both the colour and the words of the badge. The status line at the end is drawn
 * even when it is empty: a live region has to be in the page before its words change for a screen
 * reader to announce them reliably.
 */
function inspector({ dirty, notice }: BuilderState, course: OpenCourse): Html {
  const { plan } = course;
  // The attribute carries the plan's own key, and `keyof CoursePlan` makes a misspelt one fail to
  // compile. Fields are readonly and not disabled, so the text of a read-only course can still be
  // focused, selected and copied.
  const field = (name: keyof CoursePlan) =>
    html`data-plan-field="${name}" ${flag('readonly', isReadOnly(course))}`;
  // The line break after <textarea> is the one that a browser drops, so that a text may begin with its own.
  return html`<div class="cb-card-head">
      <h3>Thông tin buổi học</h3>
      <span class="badge ${dirty ? 'amber' : ''}" data-builder-save-state>${dirty ? 'Chưa lưu' : 'Bản nháp'}</span>
    </div>
    <label>Tên buổi<input ${field('title')} required maxlength="180" value="${plan.title}"></label>
    <label>Mục tiêu<textarea ${field('objective')} maxlength="2000" placeholder="Sau buổi này, người học làm được gì?">\n${plan.objective}</textarea></label>
    <label>Hướng dẫn học<textarea ${field('guidance')} maxlength="3000" placeholder="Cách học trên lớp hoặc cùng con tại nhà">\n${plan.guidance}</textarea></label>
    <button type="button" class="btn full" data-builder-save ${flag('disabled', isReadOnly(course))}>Lưu cấu trúc</button>
    <button type="button" class="btn line full" data-builder-deliver>Chuẩn bị cho lớp</button>
    <p class="cb-footnote">Lưu nháp chưa phát cho người học.</p>
    <p class="cb-status ${notice.tone === 'failure' ? 'cb-error' : ''}" role="status" data-builder-status>${notice.words}</p>`;
}
