/*
 * Builds the home page that a parent sees, as one piece of markup: buttons for choosing a child
 * and, once the chosen child is found in the model, the next session, an attendance summary and
 * the latest results. The entry function decides which parts appear and leaves the drawing of the
 * cards to the functions below it. Figures are worked out from the model on each call, and nothing
 * is kept between calls. The results card quotes one grade and one report, which are chosen
 * independently of each other.
 */
import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { SignedUser } from '../../../provider/contract';
import type { SessionView } from '../../../runtime/phone';
import type { Model } from '../../model';
import { lessonText, shortDay } from '../../model/session-facts';
import { badge, btn, empty, icon, section, shortcut } from '../../ui/blocks';
import { type Html, html, trusted } from '../../ui/html';
import { naming, own } from '../../ui/own';
import { eyebrow } from '../../ui/parts';
import { teacherName } from './learner';

/**
 * The caller must pass a `next` that belongs to the selected child, since it is not compared with
 * the child here.
 */
export function parentHome(model: Model, user: SignedUser, next: SessionView | undefined): Html {
  // A selection that is unset or no longer among the model's children ends the same way: the
  // picker and a prompt, with none of the cards, so everything after this check can rely on a real
  // child.
  const child = model.children.find(({ uid }) => uid === user.selectedStudentUid);
  if (!child) {
    return html`${children(model, '')}${empty('Chọn con đã được duyệt liên kết để xem lịch và kết quả.')}`;
  }
  return html`${children(model, child.uid)}
    <section class="card parent-link">${icon('verified_user')}
      <div><h3>Liên kết chính thức</h3>
        <p ${naming(child.name)}>Dữ liệu của ${child.name} được mở sau khi quản trị xác minh và duyệt liên kết.</p></div></section>
    <div class="grid columns">
      <div class="column">
        ${next ? schedule(model, next) : section('Lịch học sắp tới', empty('Chưa có lịch sắp tới của con.'))}
        ${attendance(model)}
      </div>
      <div class="column">${results(model)}</div>
    </div>
    <div class="shortcuts">
      ${shortcut('Lịch học', 'calendar_month', 'schedule')}
      ${shortcut('Học liệu', 'download', 'materials')}
      ${shortcut('Chứng nhận', 'workspace_premium', 'certificates')}
    </div>`;
}

/**
 * The pressed state comes from comparing uids, so a `chosen` that matches nobody leaves every
 * button unpressed. The class attribute goes through `trusted` because it is markup and not text;
 * it is a fixed string and must stay free of data.
 */
function children({ children: all }: Model, chosen: string): Html {
  return html`<section class="children">
    <div class="heading"><h2>Hồ sơ con đang quản lý</h2><small>${all.length} hồ sơ đã duyệt</small></div>
    <div class="child-choice">${all.map(({ uid, name }) => {
      const active = uid === chosen;
      return html`<button type="button" data-child="${uid}" aria-pressed="${String(active)}" ${trusted(active ? 'class="active"' : '')}>${icon(active ? 'verified' : 'school')}${own(name)}</button>`;
    })}</div>
  </section>`;
}

function schedule(model: Model, session: SessionView): Html {
  const { id, classId, date, start, end, room } = session;
  return html`<section class="card parent-schedule">
    <div class="card-head">${icon('event_available')}<h2>Lịch học sắp tới</h2>${badge(shortDay(date))}</div>
    <div class="tiles">
      <div class="tile"><small>Ca học</small><b>${start} – ${end}</b><small>${own(room, 'Chưa có phòng')} · <span class="nowrap">${classId}</span></small></div>
      <div class="tile"><small>Giáo viên phụ trách</small><b class="name">${teacherName(model, session)}</b><small>Buổi ${lessonText(session)}</small></div>
    </div>
    ${btn('Xem buổi học', 'session', { id }, 'line full')}
  </section>`;
}

/**
 * Counts the model's records without looking at the child or the session, so whatever should not
 * count has to be left out before the model arrives here.
 */
function attendance({ attendance: records }: Model): Html {
  // The status must equal the label exactly. A record with another status is in none of the four
  // counts, and so not in the total that the rate is based on.
  const count = (label: string) => records.filter(({ status }) => status === label).length;
  const [onTime, late] = [count('Có mặt'), count('Đi muộn')];
  const [excused, absent] = [count('Có phép'), count('Vắng')];
  const known = onTime + late + excused + absent;
  // With 8 on time, 1 late, 1 excused and 2 absent, 9 of 12 gives 75%. Null keeps "no records yet"
  // apart from a true 0%: the text then shows a dash, while the ring still gets the number its
  // style needs.
  const rate = known > 0 ? Math.round(((onTime + late) / known) * 100) : null;
  const lines = [
    ['Có mặt đúng giờ', onTime],
    ['Đi muộn', late],
    ['Vắng có phép', excused],
    ['Vắng không phép', absent],
  ] as const;
  return html`<section class="card parent-attendance">
    ${eyebrow('monitoring', 'CHUYÊN CẦN ĐÃ GHI NHẬN')}
    <div class="attendance">
      <div class="attendance-ring" style="--rate: ${rate ?? 0}%"><div><b>${rate === null ? '—' : `${rate}%`}</b><small>Có đi học</small></div></div>
      <dl>${lines.map(([label, value]) => html`<div><dt>${label}</dt><dd>${value} buổi</dd></div>`)}</dl>
    </div>
    <p class="muted">${
      known > 0
        ? `Tính trên ${known} bản ghi điểm danh; có đi học gồm có mặt và đi muộn.`
        : 'Chưa có bản ghi điểm danh của con.'
    }</p>
  </section>`;
}

function results({ grades, reports, assignments }: Model): Html {
  // The learning helper is a global that may be absent. There is then no grade, and the card says
  // that none has been published, though a report can still appear below.
  const learning = globalThis.QuiloMobileLearning;
  const grade = learning?.latestGrade(grades);
  const report = latestReport(reports);
  const title = assignments.find(({ id }) => id === grade?.assignmentId)?.title;
  const { feedback, comment } = fields(grade);
  return html`<section class="card parent-results">
    <div class="card-head">
      ${eyebrow('workspace_premium', 'KẾT QUẢ MỚI NHẤT')}
      ${grade || report ? badge('Đã công bố', 'teal') : ''}
    </div>
    ${
      grade
        ? html`<div><h2>${own(title, 'Bài đánh giá')}</h2><p class="muted">${text(grade.classId)}</p></div>
          <p class="metric">${learning?.scoreLabel(grade, assignments)}</p>
          <p>${own(feedback || comment, 'Chưa có nhận xét kèm điểm.')}</p>`
        : empty('Chưa có điểm được công bố.')
    }
    ${report ? html`<p class="report-line" data-no-translate><b>${report.periodKey}</b> · ${report.strengths}</p>` : ''}
    ${btn('Xem kết quả & nhận xét', 'progress', {}, 'line full')}
  </section>`;
}

type Report = Model['reports'][number];

/** Of the latest period; a period reported twice shows the newer report. */
function latestReport(reports: readonly Report[]): Report | undefined {
  // Periods are compared as text, which follows the calendar just as long as the keys have one
  // fixed width: "2024-10" sorts after "2024-09" but before "2024-9". With equal periods and equal
  // times neither is newer, so the one earlier in the list stays.
  const newer = (a: Report, b: Report) => {
    const [first, second] = [text(a.periodKey), text(b.periodKey)];
    return first === second ? timeOf(a) > timeOf(b) : first > second;
  };
  // The explicit `undefined` start makes an empty list return undefined; without it `reduce` would
  // throw.
  return reports.reduce<Report | undefined>(
    (latest, report) => (latest && !newer(report, latest) ? latest : report),
    undefined,
  );
}

/**
 * Takes the first of the three times that is a number other than zero. A missing or non-numeric
 * one falls through to the next, and a report with no usable time counts as 0.
 */
function timeOf(report: Report): number {
  const { publishedAtMs, publishedAt, updatedAt } = fields(report);
  // Stamps are read through their `seconds` field, so 1700000000 becomes 1700000000000 and can be
  // compared with `publishedAtMs`.
  const seconds = (stamp: unknown) => Number(fields(stamp).seconds ?? 0) * 1000;
  return Number(publishedAtMs) || seconds(publishedAt) || seconds(updatedAt) || 0;
}
