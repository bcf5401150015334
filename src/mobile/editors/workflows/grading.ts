/** A teacher marks the current version of one learner's work. */

import { toldApart } from '../../../common/lists';
import { typedNumber } from '../../../common/number';
import { text } from '../../../common/text';
import type { ListedAssignment, Row } from '../../../provider/contract';
import type { Grade } from '../../../records';
import { badge, empty, flag, icon, link } from '../../ui/blocks';
import { type Html, html, type Part } from '../../ui/html';
import { naming, own } from '../../ui/own';
import { refuse, type Saved, type Saving, type Visit } from '../editor';
import { avatar, card, disclosure, dotted, heading } from '../parts/blocks';
import { agreement, fact, form, note, textArea } from '../parts/form';
import {
  assignmentBrief,
  earlierVersions,
  gradeOf,
  handedIn,
  scaleOf,
  versionEntry,
  type Work,
} from './work';

export interface Marking {
  readonly assignment: ListedAssignment;
  /** Empty when the roster no longer knows the learner. */
  readonly name: string;
  readonly work: Work;
  readonly earlier: readonly Work[];
  readonly grade: Row<Grade> | undefined;
  /** The family reads the grade of an earlier version, which is not the one that is being marked. */
  readonly isShown: boolean;
}

export const nameless = 'Học viên không còn hồ sơ tên';

/** The list of submissions; with a learner, that learner's work in the given layout. */
export async function gradingScreen({ read, params }: Visit, layout = markingDesk): Promise<Html> {
  const assignment =
    (await read('listAssignments', {})).find(({ id }) => id === params.id) ??
    refuse('Không có bài giao được phép chấm.');
  const classId = text(assignment.classId);
  const [ofClass, grades, roster] = await Promise.all([
    read('listSubmissions', { classId }),
    read('listGrades', { classId }),
    read('roster', classId),
  ]);
  const works = ofClass.filter(({ assignmentId }) => assignmentId === assignment.id);
  const learners = toldApart(roster.all);
  const nameOf = (work: Work) => text(learners.find(({ uid }) => uid === work.studentUid)?.name);
  if (!params.studentUid) {
    const rows = works.map((work) => workRow(work, nameOf(work)));
    return card([
      html`<h2>${own(assignment.title)}</h2>`,
      rows.length > 0 ? rows : empty('Chưa có bài nộp.'),
    ]);
  }
  const work =
    works.find(({ studentUid }) => studentUid === params.studentUid) ?? refuse('Bài nộp không còn tồn tại.');
  const earlier = await earlierVersions(read, work);
  const isShown = earlier.some((one) => gradeOf(one, grades)?.status === 'published');
  return layout({ assignment, name: nameOf(work), work, earlier, grade: gradeOf(work, grades), isShown });
}

function workRow({ assignmentId: id, studentUid, version }: Work, name: string): Html {
  return html`<div class="row">${avatar(name)}
    <div class="body"><b>${own(name, nameless)}</b><small>Phiên bản ${version}</small></div>
    <button type="button" class="iconbtn" aria-label="Chấm ${name || nameless}" ${naming(name)} ${link('grading', { id, studentUid })}>${icon('chevron_right')}</button>
  </div>`;
}

function markingDesk(marking: Marking): Html {
  const { assignment, name, work, earlier, grade } = marking;
  const version = `Phiên bản ${work.version}`;
  return html`<section class="card person-head">${avatar(name)}
      <div class="body"><h2>${own(name, nameless)}</h2><small class="muted">${dotted(own(assignment.classId), version)}</small></div>
      ${badge(gradeState(grade), grade?.status === 'published' ? 'teal' : 'amber')}
    </section>
    <div class="columns">
      <div class="column">
        ${assignmentBrief(assignment, [work, ...earlier])}
        ${card([heading('Bài làm của học viên', badge(version)), handedIn(work)])}
        ${disclosure(
          html`Lịch sử bài nộp ${badge(String(earlier.length))}`,
          earlier.length > 0 ? earlier.map((one) => versionEntry(one)) : note('Chưa có phiên bản trước.'),
        )}
      </div>
      <div class="column">${gradeForm(marking, gradeFields(marking))}</div>
    </div>`;
}

export function gradeState(grade: Row<Grade> | undefined): string {
  if (!grade) return 'Chưa có điểm';
  return grade.status === 'published' ? 'Đã công bố' : 'Có điểm nháp';
}

export function gradeForm({ assignment, work: { studentUid, version } }: Marking, body: Part): Html {
  const context = { assignmentId: assignment.id, studentUid, version, maxScore: scaleOf(assignment) };
  return form('grading', context, body, 'Lưu kết quả');
}

function gradeFields({ assignment, grade, isShown }: Marking): Html {
  const maxScore = scaleOf(assignment);
  const isPublished = grade?.status === 'published';
  return html`<h2>Đánh giá bài làm</h2>
      <div class="score">
        <label>Điểm<input type="text" name="score" required inputmode="decimal" autocomplete="off" placeholder="—" value="${grade?.score}" aria-describedby="score-scale"></label>
        <span id="score-scale">/ ${maxScore}</span>
      </div>
      ${fact('Thang điểm', 'scale', maxScore)}
      ${textArea('Nhận xét', 'comment', grade?.comment)}
      <fieldset class="radio-cards"><legend>Trạng thái kết quả</legend>
        ${radio('draft', 'Lưu nháp', 'Học viên chưa xem được', !isPublished)}
        ${radio('published', 'Công bố', 'Học viên xem được kết quả', isPublished)}
      </fieldset>
      ${isShown ? agreement('withdrawn', 'Thu về và lưu nháp') : ''}
      ${note('Điểm chỉ gắn với phiên bản đang chấm.')}`;
}

function radio(value: string, label: string, effect: string, checked: boolean): Html {
  return html`<label class="check"><input type="radio" name="publish" value="${value}" ${flag('checked', checked)}>
    <span class="body"><b>${label}</b> <small>${effect}</small></span></label>`;
}

export async function saveGrade({ write, context, has, value, asTyped }: Saving): Promise<Saved> {
  const scale = Number(context.maxScore) || 10;
  const score = typedNumber(value('score'));
  if (score === null || score < 0 || score > scale) refuse(`Điểm cần nằm trong khoảng 0–${scale}.`, 'score');
  const publish = value('publish') === 'published';
  if (!publish && has('withdrawn') && !value('withdrawn')) {
    refuse(
      'Thu điểm đã công bố? Học viên và phụ huynh đang xem được điểm và nhận xét đã công bố. Lưu nháp thì họ không còn thấy, cho đến khi bạn công bố lại.',
      'withdrawn',
    );
  }
  const grade = {
    assignmentId: text(context.assignmentId),
    studentUid: text(context.studentUid),
    version: Number(context.version),
    score,
    comment: asTyped('comment'),
  };
  await write('saveGrade', grade, publish);
  return publish ? 'Đã công bố kết quả.' : 'Đã lưu điểm nháp.';
}
