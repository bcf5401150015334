/*
 * Builds the home page that a teacher sees, in two columns: the next session with its quick
 * actions, and the classes in the model with their progress. The session comes from the caller,
 * and the same one feeds both the schedule card and the action buttons, so they open the same
 * lesson. When there is none, both places show a message instead. Class names, seat counts and
 * progress are looked up in the model by class id.
 */
import type { SessionView } from '../../../runtime/phone';
import type { ScreenName } from '../../../runtime/phone-screens';
import type { Model, PhoneClass } from '../../model';
import { classProgress, progressBar } from '../../model/class-progress';
import { lessonText, shortDay } from '../../model/session-facts';
import { badge, btn, empty, icon, link, section } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import type { IconName } from '../../ui/icons';
import { own } from '../../ui/own';
import { fact } from '../../ui/parts';

/**
 * `tasks` is finished markup from the caller and is placed below the rule card, whether or not
 * there is a next session.
 */
export function teacherHome(model: Model, next: SessionView | undefined, tasks?: Html): Html {
  return html`<div class="grid columns">
    <div class="column">
      ${next ? nextSession(model, next) : section('Lịch dạy sắp tới', empty('Chưa có buổi được phân công sắp tới.'))}
      <div class="heading"><h2>Thao tác nhanh buổi học</h2><small>Một chạm</small></div>
      ${next ? quickActions(next) : empty('Chọn một buổi trong lịch để ghi nhận.')}
      <div class="rule">${icon('description')}
        <p><b>Quy chuẩn học vụ:</b> Tách biệt nội dung đào tạo chuẩn (chỉ đọc) và nhật ký thực tế của lớp.</p></div>
      ${tasks}
    </div>
    <div class="column">
      <div class="heading"><h2>Lớp học phụ trách</h2>${btn('Xem tất cả', 'classes', {}, 'line')}</div>
      ${model.classes.map((row) => ownClass(model, row))}
    </div>
  </div>`;
}

function nextSession({ classes, seats }: Model, session: SessionView): Html {
  const { id, classId, date, start, end, room } = session;
  // The class may be missing from the model or have an empty programme name; the heading then
  // shows the class id. Seats use `??` instead, so a class with 0 learners shows 0 and just an
  // unknown count shows a dash.
  const ofClass = classes.find((row) => row.id === classId);
  return html`<section class="card teacher-schedule">
    <div class="card-head">${icon('event_note')}<h2>Lịch dạy sắp tới</h2>${badge(shortDay(date), 'ink')}</div>
    <div class="teacher-next">
      <div>${badge(`CA ${start} – ${end}`)}
        <h3 data-no-translate>${ofClass?.programName || classId}</h3><p>${classId} · Buổi ${lessonText(session)}</p></div>
      <p class="seats"><b>${seats[classId] ?? '—'}</b><small>Học viên</small></p>
    </div>
    <div class="card-foot">${fact('location_on', own(room, 'Chưa có phòng'))}${btn('Mở buổi', 'session', { id }, 'line')}</div>
  </section>`;
}

function quickActions({ id }: SessionView): Html {
  // `style` is joined straight onto the class name, so it has to begin with a space, as ' teal'
  // does, or be empty. Typing `screen` as `ScreenName` lets the compiler reject a misspelt target.
  const action = (name: IconName, style: string, screen: ScreenName, label: string, hint: string) =>
    html`<button type="button" class="teacher-action${style}" ${link(screen, { id })}>
      <span class="action-icons">${icon(name)}${icon('arrow_forward')}</span><b>${label}</b><small>${hint}</small></button>`;
  return html`<div class="teacher-actions">
    ${action('how_to_reg', ' teal', 'attendance', 'Điểm danh ngay', 'Mở danh sách học viên')}
    ${action('edit_note', '', 'journal', 'Viết nhật ký buổi học', 'Lưu tiến độ & phản ánh')}
  </div>`;
}

function ownClass({ seats, summaries }: Model, { id, code, programName, room, sched }: PhoneClass): Html {
  // Without usable progress the caption says that data is lacking and the bar is left out. With 12
  // of 24 sessions done and a percent of 50, the caption reads "12/24 buổi (50%)".
  const progress = classProgress(summaries.find(({ classId }) => classId === id));
  return html`<section class="card teacher-class">
    <div class="card-head"><div class="body"><h3 data-no-translate>${programName || code}</h3><small>${code}</small></div>
      <button type="button" class="iconbtn" aria-label="Mở lớp ${code}" ${link('classes', { id })}>${icon('school')}</button></div>
    <p>${seats[id] ?? '—'} học viên · ${own(room, 'Chưa có phòng')}</p>
    <p class="muted">${own(sched, 'Chưa có lịch định kỳ')}</p>
    <div class="progress-caption"><span>Tiến độ trên hồ sơ lớp</span>
      <b>${progress ? `${progress.done}/${progress.total} buổi (${progress.percent}%)` : 'Chưa đủ dữ liệu'}</b></div>
    ${progress ? progressBar(progress, `Tiến độ lớp ${code}`) : ''}
  </section>`;
}
