/** A grade belongs to one version of a hand-in: when the learner hands in again, the new version is not graded. */

import { type Change, isSame, newsIn } from '../../../common/edits';
import { entryOf, filled } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { ListedAssignment, Row } from '../../../provider/contract';
import type { Assignment, Grade, Submission } from '../../../records';
import type { Question } from '../../frame/dialog/dialog';
import { opens } from '../../frame/dialog/kinds';
import { perActor } from '../../kit/actor';
import { onValue } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { isRunning, save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { learnerName } from '../class-context';
import { fileOf, type History, historyOf } from './versions';
import { assignmentInDialog, titleInDialog, workText } from './wording';

type Typed = Readonly<Record<'score' | 'comment', string>>;

interface State {
  readonly asgPickId: Assignment['id'];
  /** What the teacher has typed and not saved, by submission and version. It outlasts a reload of the coursework. */
  readonly gradeDraft: Readonly<Record<string, Partial<Typed>>>;
  readonly gradeNotice: Notice | null;
  /** The earlier versions that are shown, by submission. */
  readonly subHist: Readonly<Record<Submission['id'], History>>;
}

export const state: State = { asgPickId: '', gradeDraft: {}, gradeNotice: null, subHist: {} };

export const dialogs: Dialogs<'grade:'> = {
  'grade:': {
    title: (page) => dotted('Bài nộp', titleInDialog(page)),
    lead: ({ state: { gvClass } }) => `Lớp ${gvClass}`,
    size: 'l',
    kicker: 'Giảng dạy',
    closed: () => state,
  },
};

export const shows = opens('grade:');

export const methods = {
  /** Over the class's page, which then reads again: a learner may have handed in since it loaded. */
  openAssignmentSubmissions(this: Portal, assignmentId: Assignment['id'], openerId = ''): void {
    if (!assignmentId || isRunning(this, 'asgBusy')) return;
    this._workReq += 1;
    const unread = { fbWorkErr: '', fbSubmissions: null, fbGrades: null };
    this.setState({ ...state, ...this.clearSubmissionFile(), ...unread, asgPickId: assignmentId });
    this.openModal(`grade:${assignmentId}`, undefined, openerId);
  },
};

const draftKey = ({ id, version }: Row<Submission>) => `${id}:${version}`;

const isOf =
  ({ assignmentId, studentUid }: Row<Submission>) =>
  (grade: Row<Grade>): boolean =>
    grade.assignmentId === assignmentId && grade.studentUid === studentUid;

function patchGradeDraft(page: Portal, key: string, patch: Partial<Typed>): void {
  page.setState(({ gradeDraft }) => ({
    gradeDraft: { ...gradeDraft, [key]: { ...gradeDraft[key], ...patch } },
  }));
}

const scoreField = (uid: unknown) => `oe-grade-score-${uid}`;

/** What a press on the card depends on, as the card shows it. */
function shownOf(assignment: ListedAssignment | undefined, grade: Row<Grade> | undefined, version?: number) {
  const current = grade?.version === version ? grade : undefined;
  return {
    scale: text(assignment?.maxScore),
    score: text(current?.score).replace('.', ','),
    comment: text(current?.comment),
    status: text(current?.status),
  };
}

type Shown = ReturnType<typeof shownOf>;

/** What was sent and is not confirmed yet: found in the record, it is no colleague's grade. */
const sentGrades = perActor(() => new Map<string, Partial<Shown>>());

function changeOf(name: keyof Shown, stored: Shown): Change {
  const labels = { scale: 'Thang điểm', score: 'Điểm', comment: 'Nhận xét', status: 'Trạng thái' };
  const status = name === 'status' && globalThis.OEAssignOps?.gradeStateLabel(stored);
  return { label: labels[name], stored: status || stored[name] };
}

const beforeWithdrawal: Question = {
  title: 'Thu điểm đã công bố?',
  text: 'Học viên và phụ huynh đang xem được điểm và nhận xét đã công bố. Lưu nháp thì họ không còn thấy, cho đến khi bạn công bố lại.',
  keep: 'Giữ điểm đã công bố',
  discard: 'Thu về và lưu nháp',
};

/** Stops a draft that would take a published grade from its readers, also that of an earlier version. */
const withdraws = new Error(beforeWithdrawal.title);

/** `withdrawn` is a draft in the place of a published grade, as the teacher has agreed. */
async function saveGrade(
  page: Portal,
  work: Row<Submission>,
  typed: Typed,
  as: 'draft' | 'published' | 'withdrawn',
): Promise<void> {
  const { assignmentId = '', studentUid = '', version = 0 } = work;
  const publish = as === 'published';
  const { gvClass: classId, fbAssignments, fbGrades } = page.state;
  const opening = page._workReq;
  const isSameOpening = () => page._workReq === opening && page.state.asgPickId === assignmentId;
  const tell = (gradeNotice: Notice | null) => page.setState(isSameOpening() ? { gradeNotice } : null);
  // Scores are shown with a decimal comma, so teachers type one.
  const score = typed.score.trim().replace(',', '.');
  if (score === '') {
    tell(notice('Nhập điểm trước khi lưu.', 'warn'));
    return document.getElementById(scoreField(studentUid))?.focus();
  }
  const shownIn = (assignments: typeof fbAssignments, grades: typeof fbGrades) =>
    shownOf(
      assignments?.find(({ id }) => id === assignmentId),
      grades?.find(isOf(work)),
      version,
    );
  const shown = shownIn(fbAssignments, fbGrades);
  const key = draftKey(work);
  const sent = sentGrades(page);
  await save(page, {
    busy: 'asgBusy',
    content: { assignmentId, studentUid, version, score, comment: typed.comment, publish },
    async changes(data) {
      const [assignments, grades] = await Promise.all([
        data.listAssignments({ classId }),
        data.listGrades({ classId }),
      ]);
      const stored = shownIn(assignments, grades);
      const rounded = globalThis.OEAssignOps?.parseScore(score, stored.scale) ?? score;
      const wanted = {
        score: text(rounded).replace('.', ','),
        comment: typed.comment,
        status: publish ? 'published' : 'draft',
      };
      const news = newsIn<Shown>(stored, shown, wanted, sent.get(key) ?? wanted);
      if (news.length > 0) {
        // The next press may come before the coursework is read again.
        if (isSameOpening()) page.setState({ fbAssignments: assignments, fbGrades: grades });
        return news.map((name) => changeOf(name, stored));
      }
      if (as === 'draft' && grades.find(isOf(work))?.status === 'published') throw withdraws;
      sent.set(key, wanted);
      return [];
    },
    ask: (data, { publish: isPublic, ...grade }) => {
      tell(null);
      return data.saveGrade(grade, isPublic);
    },
    done: (stored) => {
      sent.delete(key);
      if (!isSameOpening()) return;
      page.setState((now) => ({
        fbGrades: now.fbGrades && [...now.fbGrades.filter(({ id }) => id !== stored.id), stored],
      }));
      tell(
        notice(publish ? 'Đã công bố điểm theo thang bài giao.' : 'Đã lưu nháp chấm. Học viên chưa thấy.'),
      );
      const { [key]: draft, ...others } = page.state.gradeDraft;
      const isTypedOn = !isSame({ ...typed, ...draft }, typed);
      page.setState({ subHist: {}, ...(!isTypedOn && { gradeDraft: others }) });
      // Each learner is saved apart, so one save does not yet leave the dialog with nothing to lose.
      if (!isTypedOn && Object.keys(others).length === 0) page.markClean();
    },
    failed(error) {
      if (error !== withdraws)
        return tell(notice(reasonOf(error, 'Không lưu được điểm. Thử lại sau ít phút.'), 'danger'));
      const agreed = () => saveGrade(page, work, typed, 'withdrawn');
      if (isSameOpening()) page.askDiscard({ ...beforeWithdrawal, agreed });
    },
    reread: () => isSameOpening() && page.loadClassWork(classId),
  });
}

export function bindings(page: Portal) {
  const { fbSubmissions, fbWorkErr: error, gradeNotice, asgBusy: busy } = page.state;
  const assignment = assignmentInDialog(page.state);
  const cards = filled(fbSubmissions)
    .filter(({ assignmentId }) => assignmentId === assignment?.id)
    .map((work) => cardOf(page, work, assignment));
  return {
    grading: {
      loading: !error && !fbSubmissions,
      error,
      isEmpty: fbSubmissions !== null && cards.length === 0,
      // What was typed stays: it may be all that a failed reload has left.
      reload: () => page.workStatus().retry(),
      notice: gradeNotice,
      busy,
      cards,
    },
  };
}

function cardOf(page: Portal, work: Row<Submission>, assignment: ListedAssignment | undefined) {
  const { fbGrades, gradeDraft } = page.state;
  const { studentUid: uid, version } = work;
  const grade = fbGrades?.find(isOf(work));
  const { score, comment, status } = shownOf(assignment, grade, version);
  const key = draftKey(work);
  const typed = { score, comment, ...entryOf(gradeDraft, key) };
  const field = (name: keyof Typed) => ({
    value: typed[name],
    change: onValue((value) => patchGradeDraft(page, key, { [name]: value })),
  });
  return {
    uid,
    name: learnerName(page, uid) || 'Chưa có tên',
    state: globalThis.OEAssignOps?.submissionStateLabel(work),
    grade: gradeLabel(grade, work, assignment?.maxScore),
    tone: status === 'published' ? 'ok' : 'warn',
    text: workText(work),
    file: fileOf(page, work, work),
    history: historyOf(page, work),
    score: field('score'),
    comment: field('comment'),
    saveDraft: () => saveGrade(page, work, typed, 'draft'),
    publish: () => saveGrade(page, work, typed, 'published'),
  };
}

function gradeLabel(grade: Row<Grade> | undefined, work: Row<Submission>, maxScore: unknown): string {
  const rules = globalThis.OEAssignOps;
  if (!grade || !rules) return 'Chưa chấm';
  if (grade.version !== work.version) return `Bản mới chưa chấm · điểm cũ thuộc bản ${grade.version}`;
  return `${rules.gradeStateLabel(grade)} · ${rules.formatScore(grade.score, maxScore)}`;
}
