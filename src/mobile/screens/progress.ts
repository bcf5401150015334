/*
 * Paints the results of one learner under three tabs: notes per session, grades and reports.
 * Session notes come from the attendance in the model, joined to its sessions, while grades and
 * reports are read afresh for the learner on each paint. Each entry becomes a history item that
 * pairs its markup with the plain text that a search looks through. The grade and report builders
 * are exported for use elsewhere.
 */
import { fields } from '../../common/record';
import { compareText, text, trimmed } from '../../common/text';
import type { SessionView } from '../../runtime/phone';
import type { Model } from '../model';
import { viewedLearner } from '../model/viewed-learner';
import {
  badge,
  displayDay,
  empty,
  type HistoryItem,
  historyList,
  readableClassLabel,
  row,
} from '../ui/blocks';
import { type Html, html } from '../ui/html';
import { selectHistoryTab, switchHistoryTab } from '../ui/lists/tabs';
import { own } from '../ui/own';
import { historyTabs } from '../ui/parts';
import type { Screen, View } from './screen';

export const progress: Screen = {
  title: 'Tiến độ & kết quả',
  paint,
  // The tab that a link names wins over the one that the user left open.
  shown: (app, { tab }) => selectHistoryTab(app, tab),
  clicks: { 'data-history-tab': ({ app, button }) => switchHistoryTab(button, app) },
};

async function paint({ user, model, runtime: { read } }: View): Promise<Html> {
  const studentUid = viewedLearner(user);
  // Without a learner nothing is read, so both queries below always have a uid.
  if (!studentUid) return empty('Chọn con đã được duyệt liên kết trước.');
  const reports = await read('listReports', { studentUid });
  const grades = await read('listGrades', { studentUid });
  const gradeItems = grades.map((grade) => gradeItem(model, grade));
  return historyTabs('Loại kết quả', 'history', [
    ['sessions', 'Từng buổi', historyList('Nhận xét từng buổi', sessionNotes(model, studentUid))],
    ['grades', 'Điểm', historyList('Kết quả đã công bố', gradeItems)],
    ['reports', 'Báo cáo', historyList('Nhận xét & báo cáo', reports.map(reportItem))],
  ]);
}

type Attendance = Model['attendance'][number];

/**
 * Newest first. A record with no known session has an empty date and sorts after the dated ones;
 * on the same date the higher session number comes first. Sorting works on the array that `filter`
 * and `map` made, so the model keeps its order.
 */
function sessionNotes(model: Model, studentUid: string): readonly HistoryItem[] {
  return model.attendance
    .filter((record) => record.studentUid === studentUid)
    .map((record) => ({ record, session: sessionOf(model, record) }))
    .sort(
      (a, b) =>
        compareText(b.session?.date ?? '', a.session?.date ?? '') ||
        Number(b.record.sessionNo) - Number(a.record.sessionNo),
    )
    .map(({ record, session }) => noteItem(model, record, session));
}

/** A record without its session's id belongs to the one regular session of that number, if there is just one. */
function sessionOf({ sessions }: Model, record: Attendance): SessionView | undefined {
  const ofClass = sessions.filter(({ classId }) => classId === record.classId);
  // An id that matches no session of the class gives undefined; it does not fall back to the
  // number.
  if (record.sessionId) return ofClass.find(({ id }) => id === record.sessionId);
  // The record's number is converted first, so "3" finds session 3. If two regular sessions share
  // that number, neither is chosen, and the note appears without a date.
  const regular = ofClass.filter(
    ({ makeupOf, kind, sessionNo }) =>
      !makeupOf && kind !== 'makeup' && sessionNo === Number(record.sessionNo),
  );
  return regular.length === 1 ? regular[0] : undefined;
}

/**
 * `session` may be undefined: the note is still shown, with a text in place of the day and no
 * make-up or cancelled mark.
 */
function noteItem(model: Model, record: Attendance, session: SessionView | undefined): HistoryItem {
  const title = `${readableClassLabel(model, text(record.classId))} · Buổi ${record.sessionNo}`;
  const day = session ? displayDay(session.date) : 'Chưa gắn ngày học';
  const status = record.status || 'Chưa điểm danh';
  const note = trimmed(record.note);
  const kind = session?.makeupOf ? ' · Học bù' : '';
  // Home doesn't sum it either.
  const off = session?.status === 'cancelled' ? ' · buổi đã nghỉ (không tính)' : '';
  return {
    html: html`<div class="session-feedback-row">
      <div class="card-head"><div class="body"><b>${title}</b><small>${day}${kind}${off}</small></div>
        ${badge(status, status === 'Có mặt' ? 'teal' : 'amber')}</div>
      <p class="${note ? '' : 'muted'}">${own(note, 'Giáo viên chưa ghi nhận xét cho buổi này.')}</p>
    </div>`,
    search: [title, day, status, note].map(text).join(' '),
  };
}

export function gradeItem({ assignments }: Model, grade: Model['grades'][number]): HistoryItem {
  const { feedback, comment } = fields(grade);
  const assignment = assignments.find(({ id }) => id === grade.assignmentId);
  // The helper's label is preferred; the raw score is used when the helper is not loaded or
  // returns nothing.
  const title = `Điểm: ${globalThis.QuiloMobileLearning?.scoreLabel(grade, assignments) ?? text(grade.score)}`;
  // `||` lets an empty feedback give way to the comment. The fallback wording also goes into the
  // search text, so a search finds what the row displays.
  const remark = text(feedback || comment);
  const [unnamed, noRemark] = ['Bài đã công bố', 'Chưa có nhận xét'];
  return {
    html: row(title, html`${own(assignment?.title, unnamed)} · ${own(remark, noRemark)}`),
    search: `${title} ${assignment?.title || unnamed} · ${remark || noRemark}`,
  };
}

export function reportItem({
  classId,
  periodKey,
  strengths,
  improve,
  suggest,
}: Model['reports'][number]): HistoryItem {
  return {
    html: html`<div class="row report-row"><div class="body"><b>${own(classId)} · ${own(periodKey)}</b>
      <p>${own(strengths)}</p><small>${own(improve)}</small><p>${own(suggest)}</p></div></div>`,
    search: [classId, periodKey, strengths, improve, suggest].map(text).join(' '),
  };
}
