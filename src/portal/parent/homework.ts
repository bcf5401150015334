import { filled } from '../../common/record';
import { dotted } from '../../common/words';
import type { ListedAssignment } from '../../provider/contract';
import type { Child } from './child';

export function homeworkOf(child: Child) {
  const { page } = child;
  const { fbAssignments } = page.state;
  const rows = filled(fbAssignments).map((assignment) => rowOf(child, assignment));
  return {
    ...page.workStatus(),
    tally: tallyOf(child),
    isEmpty: fbAssignments?.length === 0,
    rows: [...rows.filter((row) => !row.isHandedIn), ...rows.filter((row) => row.isHandedIn)],
  };
}

function tallyOf({ page, rules, uid }: Child): string {
  const { empty, submitted, assigned, late } = rules.progress.summarizeAssignments(
    page.state.fbAssignments,
    page.subsForStats(),
    { studentUid: uid },
  );
  if (empty) return '';
  const gap = page.workStatsGap();
  const lateOnes = late > 0 ? ` · ${late} bài nộp muộn` : '';
  return `${submitted}/${assigned} bài đã nộp${lateOnes}${gap ? ` (${gap})` : ''}`;
}

function rowOf({ page, rules: { view, work }, uid, due }: Child, assignment: ListedAssignment) {
  const { id, classId = '', maxScore } = assignment;
  const { fbSubmissions, fbGrades } = page.state;
  const submission = view.rowsForChild(fbSubmissions, uid).find((row) => row.assignmentId === id);
  const grade = view.publishedGradesForChild(fbGrades, uid).find((row) => row.assignmentId === id);
  const toDo = submission ? undefined : due.find((item) => item.id === id);
  const title = page.matTitle({ title: assignment.title ?? '' });
  const chrome = page.openChrome('class', id);
  return {
    title,
    isHandedIn: submission !== undefined,
    chip: submission ? { text: 'Đã nộp', tone: 'ok' } : { text: 'Chưa nộp', tone: 'warn' },
    meta: dotted(
      classId,
      page.dueLabelFor(assignment, uid),
      submission && work.submissionStateLabel(submission),
    ),
    result: work.publishedGradeLabel(grade, submission, maxScore),
    isMarked: grade !== undefined,
    instructions: toDo?.instructions,
    prompt:
      view.promptOpenKind(toDo) === 'material'
        ? {
            ...chrome,
            label: chrome.openBusy ? 'Đang mở…' : 'Xem đề',
            openStatusOn: chrome.openStatusOn && !chrome.openBusy,
            open: page.openAssignmentMaterial(classId, id, title),
          }
        : null,
  };
}
