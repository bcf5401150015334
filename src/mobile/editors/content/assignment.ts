/** Homework for a class. A new one is given at once unless its teacher keeps a draft; later publishing is a form of its own. */
import { typedNumber } from '../../../common/number';
import { text } from '../../../common/text';
import { randomUuid } from '../../../common/uuid';
import { dueMs } from '../../model/due';
import type { Choice } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { type ClassesVisit, refuse, requireFilled, type Saved, type Saving } from '../editor';
import { deviceTime, field, form, pair, publishChoices, select, textArea } from '../parts/form';
import { classSelect, lessonNumber } from './class-choice';

const newChoices: readonly Choice[] = [
  ['published', 'Giao ngay cho học viên'],
  ['draft', 'Lưu nháp'],
];

export async function assignmentScreen({ read, classes, params }: ClassesVisit): Promise<Html> {
  const stored = params.id
    ? ((await read('listAssignments', {})).find(({ id }) => id === params.id) ??
      refuse('Không còn bài giao được phép sửa.'))
    : undefined;
  if (classes.length === 0) refuse('Chưa có lớp để giao bài.');
  const context = { id: stored?.id ?? '' };
  const status = stored?.status || 'draft';
  const editor = form(
    'assignmentEdit',
    { ...context, status, ...(!stored && { newId: randomUuid() }) },
    [
      html`<h2>${stored ? 'Sửa bài giao' : 'Giao bài mới'}</h2>`,
      field('Tên bài tập', 'title', stored?.title),
      pair(
        classSelect(classes, stored?.classId || params.classId),
        field('Buổi (tùy chọn)', 'sessionNo', stored?.sessionNo, 'wholeNumber'),
      ),
      textArea('Yêu cầu bài tập', 'instructions', stored?.instructions),
      field('Thang điểm', 'maxScore', stored?.maxScore || 10, 'decimal'),
      field('Hạn nộp', 'dueAt', deviceTime(dueMs(stored)), 'dateTime'),
      stored
        ? html`<input type="hidden" name="publish" value="${status}">`
        : select('Phát hành', 'publish', newChoices),
    ],
    'Lưu bài giao',
  );
  if (!stored) return editor;
  const state = select('Phát hành', 'publish', publishChoices, status);
  return html`${editor}${form('assignmentState', context, state, 'Cập nhật phát hành')}`;
}

export async function saveAssignment(saving: Saving): Promise<Saved> {
  const { write, context, value } = saving;
  requireFilled(saving, ['title', 'instructions', 'classId'], 'Nhập tên bài, yêu cầu và chọn lớp.');
  const maxScore = typedNumber(value('maxScore')) ?? 0;
  if (maxScore <= 0) refuse('Thang điểm phải lớn hơn 0.', 'maxScore');
  const sessionNo = lessonNumber(saving);
  const dueAtMs = value('dueAt') ? Date.parse(value('dueAt')) : null;
  if (Number.isNaN(dueAtMs)) refuse('Hạn nộp không hợp lệ.', 'dueAt');
  const classId = value('classId');
  // A new one has its id before it is stored, so that a second try finds the first.
  const id = text(context.id || context.newId);
  await write('saveAssignment', {
    id,
    title: value('title'),
    instructions: value('instructions'),
    classId,
    sessionNo,
    maxScore,
    dueAt: dueAtMs === null ? '' : new Date(dueAtMs).toISOString(),
    dueAtMs,
  });
  const isGiven = value('publish') === 'published';
  if (value('publish') !== context.status) await write('publishAssignment', id, isGiven);
  const told = isGiven
    ? 'Đã giao bài. Học viên của lớp thấy bài này.'
    : 'Đã lưu bài giao. Học viên chưa thấy bản nháp này: mở bài để phát hành.';
  const message = context.id ? 'Đã lưu bài giao.' : told;
  return { message, route: { screen: 'assignments', params: { classId } } };
}

export async function saveAssignmentState({ write, context, value }: Saving): Promise<Saved> {
  await write('publishAssignment', text(context.id), value('publish') === 'published');
  return 'Đã cập nhật phát hành bài tập.';
}
