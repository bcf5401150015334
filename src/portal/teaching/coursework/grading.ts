/** A grade belongs to one version of a hand-in: when the learner hands in again, the new version is not graded. */

import { entryOf, fields, filled, isRecord } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { GradeInput, ListedAssignment, Row } from '../../../provider/contract';
import type { Assignment, Grade, Submission } from '../../../records';
import { opens } from '../../frame/dialog/kinds';
import { onValue } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { isRunning, save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { fileOf, type History, historyOf } from './versions';
import { assignmentInDialog, titleInDialog, workText } from './wording';

type Typed = Readonly<Record<'score' | 'comment', string>>;

interface State {
  readonly asgPickId: Assignment['id'];
  /** What the teacher has typed, by submission and version. It outlasts a reload of the coursework. */
  readonly gradeDraft: Readonly<Record<string, Partial<Typed>>>;
  /** The same, as it was last saved from this dialog. */
  readonly gradeSaved: Readonly<Record<string, Typed>>;
  readonly gradeNotice: Notice | null;
  /** The earlier versions that are shown, by submission. */
  readonly subHist: Readonly<Record<Submission['id'], History>>;
}

export const state: State = { asgPickId: '', gradeDraft: {}, gradeSaved: {}, gradeNotice: null, subHist: {} };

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

function patchGradeDraft(page: Portal, key: string, patch: Partial<Typed>): void {
  page.setState(({ gradeDraft }) => ({
    gradeDraft: { ...gradeDraft, [key]: { ...gradeDraft[key], ...patch } },
  }));
}

/** Each learner is saved apart, so one save does not yet leave the dialog with nothing to lose. */
function isAllSaved({ gradeDraft, gradeSaved }: State): boolean {
  return Object.entries(gradeDraft).every(([key, draft]) => {
    const saved = entryOf(gradeSaved, key);
    const now = { ...saved, ...draft };
    return now.score === saved?.score && now.comment === saved?.comment;
  });
}

const scoreField = (uid: unknown) => `oe-grade-score-${uid}`;

interface Card {
  readonly work: Row<Submission>;
  readonly typed: Typed;
  /** The stored grade that the card shows. */
  readonly grade: Row<Grade> | undefined;
}

/** What a refused save has found in the place of the grade that the card shows. */
const isGrade = (given: unknown): given is Row<Grade> => isRecord(given) && given.id !== undefined;

/** A stored grade shows at once: the next save may come before the coursework is read again. */
function showGrade(page: Portal, grade: Row<Grade>): void {
  page.setState(({ fbGrades }) => ({
    fbGrades: fbGrades && [...fbGrades.filter(({ id }) => id !== grade.id), grade],
  }));
}

async function saveGrade(page: Portal, { work, typed, grade }: Card, publish: boolean): Promise<void> {
  const { assignmentId = '', studentUid = '', version = 0 } = work;
  const { gvClass } = page.state;
  const opening = page._workReq;
  const isSameOpening = () => page._workReq === opening && page.state.asgPickId === assignmentId;
  const tell = (gradeNotice: Notice | null) => page.setState(isSameOpening() ? { gradeNotice } : null);
  // Scores are shown with a decimal comma, so teachers type one.
  const score = typed.score.trim().replace(',', '.');
  if (score === '') {
    tell(notice('Nhập điểm trước khi lưu.', 'warn'));
    return document.getElementById(scoreField(studentUid))?.focus();
  }
  const wanted: GradeInput & { readonly isPublic: boolean } = {
    assignmentId,
    studentUid,
    version,
    score,
    comment: typed.comment,
    seen: grade ?? null,
    isPublic: publish,
  };
  await save(page, {
    busy: 'asgBusy',
    content: wanted,
    // The learner's grade that stands is the teacher's own first try, which the card may not show yet.
    corrects: ({ seen, ...grade }, first) => (first.studentUid === studentUid ? grade : { ...grade, seen }),
    ask: (data, { isPublic, ...input }) => {
      tell(null);
      return data.saveGrade(input, isPublic);
    },
    done: (stored) => {
      if (!isSameOpening()) return;
      showGrade(page, stored);
      tell(
        notice(publish ? 'Đã công bố điểm theo thang bài giao.' : 'Đã lưu nháp chấm. Học viên chưa thấy.'),
      );
      const gradeSaved = { ...page.state.gradeSaved, [draftKey(work)]: typed };
      page.setState({ gradeSaved, subHist: {} });
      if (isAllSaved({ ...page.state, gradeSaved })) page.markClean();
    },
    failed: (error) => {
      const { grade: unseen } = fields(error);
      if (isSameOpening() && isGrade(unseen)) showGrade(page, unseen);
      tell(notice(reasonOf(error, 'Không lưu được điểm. Thử lại sau ít phút.'), 'danger'));
    },
    reread: () => isSameOpening() && page.loadClassWork(gvClass),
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
  const { fbGrades, fbRosterAll, gradeDraft } = page.state;
  const { studentUid: uid, version } = work;
  const grade = fbGrades?.find((row) => row.assignmentId === work.assignmentId && row.studentUid === uid);
  const current = grade?.version === version ? grade : undefined;
  const key = draftKey(work);
  const typed = {
    score: text(current?.score).replace('.', ','),
    comment: text(current?.comment),
    ...entryOf(gradeDraft, key),
  };
  const card = { work, typed, grade };
  const field = (name: keyof Typed) => ({
    value: typed[name],
    change: onValue((value) => patchGradeDraft(page, key, { [name]: value })),
  });
  return {
    uid,
    name: fbRosterAll?.find((learner) => learner.uid === uid)?.name || page.personName(uid) || 'Chưa có tên',
    state: globalThis.OEAssignOps?.submissionStateLabel(work),
    grade: gradeLabel(grade, work, assignment?.maxScore),
    tone: current?.status === 'published' ? 'ok' : 'warn',
    text: workText(work),
    file: fileOf(page, work, work),
    history: historyOf(page, work),
    score: field('score'),
    comment: field('comment'),
    saveDraft: () => saveGrade(page, card, false),
    publish: () => saveGrade(page, card, true),
  };
}

function gradeLabel(grade: Row<Grade> | undefined, work: Row<Submission>, maxScore: unknown): string {
  const rules = globalThis.OEAssignOps;
  if (!grade || !rules) return 'Chưa chấm';
  if (grade.version !== work.version) return `Bản mới chưa chấm · điểm cũ thuộc bản ${grade.version}`;
  return `${rules.gradeStateLabel(grade)} · ${rules.formatScore(grade.score, maxScore)}`;
}
