/** A learner hands in work, and sees what became of it. */
import { text } from '../../../common/text';
import type { Row } from '../../../provider/contract';
import type { Grade } from '../../../records';
import { type Html, html } from '../../ui/html';
import { attachmentLimit, loaded, refuse, type Saved, type Saving, type Visit } from '../editor';
import { ownParagraph } from '../parts/blocks';
import { fileField, form, note, textArea } from '../parts/form';
import { assignmentBrief, earlierVersions, gradeOf, scaleOf, versionHistory, type Work } from './work';

export async function submissionScreen({ read, user, params }: Visit): Promise<Html> {
  const assignment =
    (await read('listAssignments', {})).find(({ id }) => id === params.id) ??
    refuse('Bài giao không còn tồn tại hoặc không được phép xem.');
  const { id: assignmentId, classId } = assignment;
  const work = (await read('listSubmissions', { classId })).find(
    (row) => row.assignmentId === assignmentId && row.studentUid === user.uid,
  );
  const earlier = work ? await earlierVersions(read, work) : [];
  if (user.role !== 'hv') refuse('Màn nộp bài chỉ dành cho học viên.');
  const published = (await read('listGrades', { classId })).filter(({ status }) => status === 'published');

  return html`${assignmentBrief(assignment, work ? [work, ...earlier] : [])}
    <section class="work-state">${work ? result(work, gradeOf(work, published), scaleOf(assignment)) : firstSteps}</section>
    ${form(
      'submission',
      { assignmentId, classId },
      [
        html`<h2>${work ? 'Nộp lại bài' : 'Bài làm của bạn'}</h2>`,
        note('Mỗi lần nộp tạo phiên bản mới; bản cũ được giữ lại. Tệp cũ không tự đính kèm vào lần nộp mới.'),
        textArea('Nội dung bài nộp', 'text', work?.text),
        fileField(`Tệp đính kèm (không bắt buộc, tối đa ${attachmentLimit()})`),
      ],
      work ? 'Nộp phiên bản mới' : 'Nộp bài',
    )}
    ${work ? versionHistory(work, earlier) : ''}`;
}

const firstSteps = html`<h2>Chuẩn bị bài nộp đầu tiên</h2><p>Nhập nội dung hoặc chọn tệp bên dưới.</p>`;

function result(work: Work, grade: Row<Grade> | undefined, scale: number): Html {
  return html`<h2>Đã nộp phiên bản ${work.version}</h2>
    <p>${grade ? html`<b>Kết quả đã công bố: ${grade.score} / ${scale}</b>` : 'Chưa có kết quả công bố cho phiên bản này.'}</p>
    ${grade?.comment ? ownParagraph(grade.comment) : ''}`;
}

export async function saveSubmission({ write, context, value, file }: Saving): Promise<Saved> {
  const picked = file('file');
  if (!value('text') && !picked) refuse('Nhập nội dung hoặc chọn tệp trước khi nộp.', 'text');
  const unfit = picked && loaded(globalThis.OEAssignOps).checkFile(picked);
  if (unfit) refuse(unfit, 'file');
  const work = {
    assignmentId: text(context.assignmentId),
    classId: text(context.classId),
    text: value('text'),
  };
  const { version } = await write('submitWork', work, picked);
  return `Đã nộp phiên bản ${version}.`;
}
