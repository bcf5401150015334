/*
 * Draws the learner's home page: the next lesson, the homework to do, the progress in the class
 * and a few shortcuts. The next session is chosen by the caller and may be missing; its place then
 * takes an empty card, and the progress looks to the first class instead. The lesson card counts
 * the materials that are ready for it, by the lesson taught and not by the session's own number.
 */
import { fields } from '../../../common/record';
import type { SignedUser } from '../../../provider/contract';
import type { SessionView } from '../../../runtime/phone';
import { edition } from '../../edition';
import type { Model } from '../../model';
import { classProgress, progressBar } from '../../model/class-progress';
import { dueLabel, dueMs, isOverdue } from '../../model/due';
import { hasFile } from '../../model/material-file';
import { lessonNo, lessonText, shortDay, today } from '../../model/session-facts';
import { badge, btn, empty, ownFact, section, shortcut } from '../../ui/blocks';
import { type Html, html, trusted } from '../../ui/html';
import { own } from '../../ui/own';
import { eyebrow, fact } from '../../ui/parts';

/**
 * Takes the model as ownHome prepares it, with the attendance of cancelled sessions already left
 * out.
 */
export function learnerHome(model: Model, user: SignedUser, next: SessionView | undefined): Html {
  return html`<div class="grid columns">
    <div class="column">
      ${next ? nextLesson(model, user, next) : section('Buổi học tiếp theo', empty('Chưa có lịch sắp tới.'))}
      ${homework(model)}
    </div>
    <div class="column">
      ${progress(model, next)}
      <div class="heading"><h2>Lối tắt nhanh</h2></div>
      <div class="shortcuts">
        ${shortcut('Lịch học', 'date_range', 'schedule')}
        ${shortcut('Kho học liệu', 'download', 'materials')}
        ${shortcut('Chứng nhận', 'workspace_premium', 'certificates')}
      </div>
    </div>
  </div>`;
}

/** The teacher whom the session or else its class names. */
export function teacherName(
  { staff, classes }: Model,
  session: SessionView,
  unnamed = 'Chưa phân công',
): Html {
  const ofClass = classes.find(({ id }) => id === session.classId);
  // The session's own teacher goes first, so a substitute is named instead of the regular one. An
  // empty uid falls through to the first teacher of the class.
  const uid = session.staffUid || ofClass?.staffUids?.[0];
  const name = staff.find((one) => one.uid === uid)?.name;
  // Tells two gaps apart: a teacher who is assigned but whose name is not in the staff list gets
  // the caller's wording, while no teacher at all always reads as unassigned.
  return ownFact(name || (uid ? unnamed : 'Chưa phân công'));
}

/**
 * The hero card for the coming session. The badge says today when the date is today's in Vietnam,
 * and otherwise gives the day in short form.
 */
function nextLesson(model: Model, user: SignedUser, session: SessionView): Html {
  const { id, classId, date, start, end, room } = session;
  const ofClass = model.classes.find((row) => row.id === classId);
  // This number decides between the button to the materials and the line that there are none. The
  // button passes on the lesson number that was used for counting.
  const ready = model.materials.filter((material) => isPrepared(material, session)).length;
  // Any gender other than male, a missing one included, gets the second picture.
  const learner = user.gender === 'male' ? 'learner-boy' : 'learner-girl';
  return html`<section class="card hero">
    <div class="card-head">
      ${eyebrow('circle', 'BUỔI HỌC TIẾP THEO')}
      ${badge(date === today() ? 'Hôm nay' : shortDay(date), 'ink')}
    </div>
    <div class="hero-title">
      <div><h2 data-no-translate>${ofClass?.programName || classId}</h2><p>Mã lớp: ${classId} · Buổi ${lessonText(session)}</p></div>
      ${edition.drawsLearner ? html`<img src="${learner}.svg" alt="" width="200" height="260">` : ''}
    </div>
    <div class="tiles">
      <div class="tile"><small>Thời gian</small><b>${start} – ${end}</b></div>
      <div class="tile"><small>Địa điểm</small><b>${own(room, 'Chưa có phòng')}</b></div>
    </div>
    ${fact('co_present', html`Giáo viên: ${teacherName(model, session, edition.unnamedNextTeacher)}`)}
    ${
      ready > 0
        ? btn(
            `Học liệu cần chuẩn bị (${ready} tài liệu)`,
            'materials',
            { classId, sessionNo: lessonNo(session) },
            'material-ready full',
          )
        : html`<p class="muted">Chưa có học liệu phát hành cho buổi này.</p>`
    }
    ${btn('Xem chi tiết buổi học', 'session', { id }, 'full')}
  </section>`;
}

/** A published file for the whole class: for this lesson or for the course. */
function isPrepared(material: Model['materials'][number], session: SessionView): boolean {
  const { classId, visibility, kind, sessionNo } = material;
  // A missing released flag counts as released; only an explicit false holds a material back. A
  // material without a session number belongs to the whole course and fits each lesson. Otherwise
  // the lesson taught must match: for a make-up with contentSessionNo 5 and sessionNo 12, material
  // "5" counts and material 12 does not.
  return (
    classId === session.classId &&
    hasFile(material) &&
    fields(material).released !== false &&
    visibility !== 'personal' &&
    kind !== 'progressReport' &&
    (!sessionNo || Number(sessionNo) === lessonNo(session))
  );
}

function homework({ assignments, submissions }: Model): Html | '' {
  // The first assignment, in the model's order, that has no submission. The match goes by
  // assignment id alone, and a submission still waiting for its grade is enough to pass over it.
  const next = assignments.find(({ id }) => !submissions.some(({ assignmentId }) => assignmentId === id));
  // With everything handed in, or nothing assigned, the card is left out altogether.
  if (!next) return '';
  const due = dueMs(next);
  return html`<section class="card warning">
    <div class="card-head">
      ${eyebrow('warning', 'BÀI TẬP CẦN LÀM')}
      ${isOverdue(due) ? badge('Quá hạn', 'amber') : ''}
    </div>
    <div><h2 data-no-translate>${next.title}</h2><p class="muted">${next.classId}</p></div>
    ${due === null ? html`<p class="muted">Chưa đặt hạn nộp.</p>` : fact('timer', `Hạn nộp: ${dueLabel(due)}`)}
    <div class="card-foot">
      <small>Xem yêu cầu trước khi nộp bài</small>
      ${btn('Xem & nộp bài', 'assignments', { id: next.id })}
    </div>
  </section>`;
}

/**
 * Shows the share of sessions done, then the block of the learning module for one class. That
 * class is the one of the summary, else of the next session, else the first in the model.
 */
function progress(model: Model, next: SessionView | undefined): Html {
  const { progress: summary, classes } = model;
  // Without a usable result the percentage becomes a dash and the bar gives way to a short note.
  // With 12 of 30 sessions done, the caption says 12/30 and 18 left.
  const known = classProgress(summary);
  // A class that counts no sessions still has attendance and scores.
  const classId = summary?.classId ?? next?.classId ?? classes[0]?.id;
  return html`<section class="card student-progress">
    <div><h2>Tiến độ học tập</h2>
      <p class="muted">${summary?.classId || 'Lớp đang theo học'} · Theo chương trình của lớp</p></div>
    <p class="metric">${known ? html`${known.percent}<small>%</small>` : '—'}</p>
    ${
      known
        ? html`${progressBar(known, 'Tiến độ học tập')}
          <div class="progress-caption"><span>Đã hoàn thành: <b>${known.done}/${known.total} buổi</b></span>
            <span>Còn lại: ${known.total - known.done} buổi</span></div>`
        : html`<p class="muted">Chưa có đủ dữ liệu để tính tỷ lệ.</p>`
    }
    ${trusted(globalThis.QuiloMobileLearning?.render(model, classId))}
    ${btn('Xem kết quả & nhận xét', 'progress', {}, 'line full')}
  </section>`;
}
