/** Homework for a class. A new one is a draft; publishing is a form of its own. */
import { typedNumber } from '../../../common/number';
import { text } from '../../../common/text';
import { dueMs } from '../../model/due';
import { type Html, html } from '../../ui/html';
import { type ClassesVisit, refuse, requireFilled, type Saved, type Saving } from '../editor';
import { deviceTime, field, form, note, pair, publishChoices, select, textArea } from '../parts/form';
import { classSelect, lessonNumber } from './class-choice';

/**
 * Builds the editor for a new or a stored assignment. A stored one is looked up in the list the
 * provider returns, so an id absent from that list is refused. Only a stored one gets the second
 * form, which changes its publication apart from its content.
 */
export async function assignmentScreen({ read, classes, params }: ClassesVisit): Promise<Html> {
  const stored = params.id
    ? ((await read('listAssignments', {})).find(({ id }) => id === params.id) ??
      refuse('Không còn bài giao được phép sửa.'))
    : undefined;
  if (classes.length === 0) refuse('Chưa có lớp để giao bài.');
  // Both forms share this context. An empty id marks a new assignment, and saveAssignment then
  // leaves the id out of the write.
  const context = { id: stored?.id ?? '' };
  const editor = form(
    'assignmentEdit',
    context,
    [
      html`<h2>${stored ? 'Sửa bài giao' : 'Giao bài mới'}</h2>`,
      field('Tên bài tập', 'title', stored?.title),
      pair(
        classSelect(classes, stored?.classId || params.classId),
        field('Số buổi', 'sessionNo', stored?.sessionNo, 'number'),
      ),
      textArea('Yêu cầu bài tập', 'instructions', stored?.instructions),
      field('Thang điểm', 'maxScore', stored?.maxScore || 10, 'decimal'),
      field('Hạn nộp', 'dueAt', deviceTime(dueMs(stored)), 'dateTime'),
      note('Bài mới lưu nháp trước khi phát hành.'),
    ],
    'Lưu bài giao',
  );
  if (!stored) return editor;
  const state = select('Phát hành', 'publish', publishChoices, stored.status);
  return html`${editor}${form('assignmentState', context, state, 'Cập nhật phát hành')}`;
}

export async function saveAssignment(saving: Saving): Promise<Saved> {
  const { write, context, value } = saving;
  requireFilled(saving, ['title', 'instructions', 'classId'], 'Nhập tên bài, yêu cầu và chọn lớp.');
  // An empty or unreadable number becomes 0 and is refused together with zero and negative scales.
  const maxScore = typedNumber(value('maxScore')) ?? 0;
  if (maxScore <= 0) refuse('Thang điểm phải lớn hơn 0.', 'maxScore');
  const sessionNo = lessonNumber(saving);
  // An empty field means no deadline and gives null, which passes the next check; text that cannot
  // be parsed gives NaN and is refused there. Without that check toISOString would throw on the
  // invalid date.
  const dueAtMs = value('dueAt') ? Date.parse(value('dueAt')) : null;
  if (Number.isNaN(dueAtMs)) refuse('Hạn nộp không hợp lệ.', 'dueAt');
  const classId = value('classId');
  // The deadline is sent in two forms that must agree: milliseconds and ISO text. A deadline of 0
  // ms would be '1970-01-01T00:00:00.000Z'; no deadline is null with an empty text.
  await write('saveAssignment', {
    ...(context.id ? { id: text(context.id) } : {}),
    title: value('title'),
    instructions: value('instructions'),
    classId,
    sessionNo,
    maxScore,
    dueAt: dueAtMs === null ? '' : new Date(dueAtMs).toISOString(),
    dueAtMs,
  });
  return { message: 'Đã lưu bài giao.', route: { screen: 'assignments', params: { classId } } };
}

/**
 * The choice is reduced to a yes or no: 'published' sends true, every other value sends false.
 */
export async function saveAssignmentState({ write, context, value }: Saving): Promise<Saved> {
  await write('publishAssignment', text(context.id), value('publish') === 'published');
  return 'Đã cập nhật phát hành bài tập.';
}
