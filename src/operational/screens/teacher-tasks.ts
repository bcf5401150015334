/** What a teacher still owes: grades to publish and logs to write. */

import { text } from '../../common/text';
import type { Model } from '../../mobile/model';
import { lessonNo, lessonText, shortDay } from '../../mobile/model/session-facts';
import { isGraded } from '../../mobile/screens/assignments';
import { badge, btn, empty } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';
import { eyebrow } from '../../mobile/ui/parts';
import type { SessionView } from '../../runtime/phone';

/**
 * Limits the cards but not the count: five missing logs read as 5 tasks with three cards.
 */
const mostLogCards = 3;

export function teacherTasks({ assignments, submissions, grades, classes, sessions, logs }: Model): Html {
  const ungraded = submissions.filter((work) => !isGraded(work, grades));
  // Work is grouped by assignment, so three ungraded submissions to one assignment make one task
  // that says 3. A submission whose assignment is not in the model adds nothing.
  const gradeTasks = assignments.flatMap((assignment) => {
    const { length } = ungraded.filter(({ assignmentId }) => assignmentId === assignment.id);
    return length > 0 ? [gradeTask(assignment, length)] : [];
  });
  // A substitute's own log can't be read here, so nobody knows whether it is missing.
  const isSubstitute = ({ classId }: SessionView) =>
    classes.some(({ id, sessionOnly }) => id === classId && sessionOnly);
  // A log is owed when the session is over, its class is not a substitute's, and no log covers it.
  // The model's order is kept, so the cards show the first sessions in that order.
  const unlogged = sessions.filter(
    (session) => hasEnded(session) && !isSubstitute(session) && !logs.some((log) => isLogOf(log, session)),
  );
  // Counts assignments, not submissions: two assignments with waiting work and four missing logs
  // make 6.
  const count = gradeTasks.length + unlogged.length;
  return html`<div class="heading"><h2>Việc cần xử lý</h2>${badge(`${count} việc`, 'amber')}</div>
    ${gradeTasks}${unlogged.slice(0, mostLogCards).map(logTask)}
    ${count === 0 ? empty('Không có bài nộp chờ công bố hoặc nhật ký còn thiếu trong dữ liệu đã đọc.') : ''}`;
}

function hasEnded({ status, date, end }: SessionView): boolean {
  // The fixed offset reads the time as Vietnam's, whatever zone the device is in. The comparison
  // is strict, so a session ending at this instant has not ended. An unreadable date gives NaN,
  // which compares as false and leaves the session out.
  return status !== 'cancelled' && Date.parse(`${date}T${end}:00+07:00`) < Date.now();
}

/** A log that names its session covers no other of that number: a make-up keeps a log of its own. */
function isLogOf({ sessionId, classId, sessionNo }: Model['logs'][number], session: SessionView): boolean {
  if (sessionId) return sessionId === session.id;
  // Reached just by logs that name no session. A log without a usable number gives NaN, which
  // equals nothing, so it covers no session.
  return classId === session.classId && Number(sessionNo) === lessonNo(session);
}

function gradeTask({ id, classId, title }: Model['assignments'][number], waiting: number): Html {
  return html`<section class="card task">
    <div class="card-head">${eyebrow('grade', 'Chưa công bố điểm')}${badge(text(classId))}</div>
    <div><h3>${waiting} bài nộp · ${title}</h3><p class="muted">Đối chiếu điểm với phiên bản bài nộp hiện tại.</p></div>
    ${btn('Chấm ngay', 'grading', { id }, 'teal full')}
  </section>`;
}

function logTask(session: SessionView): Html {
  const { id, classId, date, start, end } = session;
  return html`<section class="card task">
    <div>${badge('Nhật ký còn thiếu', 'amber')}</div>
    <div><h3>${classId} · ${shortDay(date)}</h3><p class="muted">Buổi ${lessonText(session)} · ${start}–${end}</p></div>
    ${btn('Ghi nhật ký', 'journal', { id }, 'line full')}
  </section>`;
}
