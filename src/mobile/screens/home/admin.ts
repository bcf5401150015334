/*
 * Draws the administrator's home page: quick tabs, four figures, the tasks waiting for a decision,
 * shortcuts and the next sessions. Two selections are made once and passed on: the upcoming
 * sessions feed the figures and the short preview, the pending family links feed the first tab and
 * the task list. The tasks also look through all sessions of the model, past ones included, for
 * cancelled lessons that have no valid make-up.
 */
import { text } from '../../../common/text';
import type { SessionView } from '../../../runtime/phone';
import type { ScreenName } from '../../../runtime/phone-screens';
import { edition } from '../../edition';
import type { Model } from '../../model';
import { isMakeup, isUpcoming, lessonText } from '../../model/session-facts';
import { badge, btn, displayDay, empty, icon, link, section } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import type { IconName } from '../../ui/icons';
import { own } from '../../ui/own';
import { sessionRow } from '../../ui/sessions';

const hour = 3_600_000;

const shortcuts: readonly (readonly [label: string, hint: string, icon: IconName, screen: ScreenName])[] = [
  ['Quản lý lớp học', 'Trạng thái, sức chứa, ghi danh', 'school', 'classes'],
  ['Điều phối lịch & bù', 'Phân ca, giáo viên và phòng', 'calendar_month', 'schedule'],
  [edition.peopleTitle, 'Hồ sơ và liên kết phụ huynh', 'badge', 'people'],
  ['Học liệu & báo cáo', 'Tài liệu, kết quả, chứng nhận', 'folder_special', 'management'],
];

export function adminHome(model: Model): Html {
  // Cancelled sessions drop out here, so none of the figures drawn from this list counts them.
  const future = model.sessions.filter((session) => isUpcoming(session));
  const pending = model.links.filter(({ status }) => status === 'pending');
  const source = edition.dataSource();
  return html`<div class="admin-tabs">
      ${btn(`Cần duyệt (${pending.length})`, 'family', {}, 'teal')}
      ${btn('Ca bù & phòng', 'schedule', {}, 'line')}
      ${btn('Quản lý lớp', 'classes', {}, 'line')}
    </div>
    <div class="heading"><h2>Chỉ số vận hành</h2>${badge(source.badge)}</div>
    ${counts(model, future)}
    <div class="grid columns">
      <div class="column">${tasks(model, pending)}</div>
      <div class="column">
        <div class="heading"><h2>Lối tắt quản lý</h2></div>
        <div class="admin-shortcuts">${shortcuts.map(
          ([label, hint, name, screen]) =>
            html`<button type="button" class="admin-shortcut" ${link(screen)}>${icon(name)}<span><b>${label}</b><small>${hint}</small></span></button>`,
        )}</div>
        ${section(
          'Buổi học sắp tới',
          future.length > 0 ? future.slice(0, 3).map(sessionRow) : empty('Chưa có buổi sắp tới.'),
        )}
      </div>
    </div>
    <div class="rule">${icon('verified_user')}
      <p><b>${source.title}</b>
        <small>${source.detail}</small></p></div>`;
}

/**
 * Figures for the whole centre. The open classes come from their status; the other three come from
 * the upcoming sessions, and one session may count in several of them.
 */
function counts({ classes }: Model, future: readonly SessionView[]): Html {
  const now = Date.now();
  const open = classes.filter(({ status }) => ['open', 'studying', 'recruiting'].includes(text(status)));
  // Sessions that start within the hour, both ends included. At 08:00:00 a start at 09:00 waits
  // exactly 3,600,000 ms and counts, 09:01 does not, and 07:59 gives a negative wait: under way,
  // no longer about to begin. The written offset keeps this independent of the device's time zone.
  const soon = future.filter(({ date, start }) => {
    const wait = Date.parse(`${date}T${start}:00+07:00`) - now;
    return wait >= 0 && wait <= hour;
  });
  // Either a room's name or its id is enough; only a session with neither lacks a room.
  const roomless = future.filter(({ room, roomId }) => !room && !roomId);
  // A make-up counts as arranged once it has both a teacher and a room. Without a room it shows up
  // among the roomless sessions instead.
  const ready = future.filter(
    (session) => isMakeup(session) && session.staffUid && (session.room || session.roomId),
  );
  const count = (label: string, { length }: readonly unknown[], name: IconName, hint: string) =>
    html`<div class="card count"><span class="tile-label">${icon(name)}${label}</span><b>${length}</b><small>${hint}</small></div>`;
  return html`<div class="counts">
    ${count('Lớp đang mở', open, 'meeting_room', 'Theo trạng thái hồ sơ lớp')}
    ${count('Lớp sắp bắt đầu', soon, 'schedule', 'Trong 60 phút tới')}
    ${count('Ca bù đã xếp', ready, 'event_available', 'Sắp tới, đã có phòng & GV')}
    ${count('Buổi thiếu phòng', roomless, 'meeting_room', 'Trong lịch sắp tới')}
  </div>`;
}

function tasks(model: Model, pending: Model['links']): Html {
  // Searches all sessions and not just the upcoming ones: a lesson called off last week still
  // needs its make-up.
  const unreplaced = model.sessions.filter((session) => needsMakeup(session, model.sessions));
  // The badge adds both kinds, so 2 pending links and 1 lesson to make up read as 3 tasks.
  const count = pending.length + unreplaced.length;
  return html`<div class="heading"><h2>Hành động cần xử lý</h2>${badge(`${count} tác vụ`, 'amber')}</div>
    ${pending.map((row) => linkTask(model, row))}
    ${unreplaced.map(makeupTask)}
    ${count === 0 ? empty('Không có liên kết chờ duyệt hoặc buổi nghỉ cần xếp bù.') : ''}`;
}

/** A make-up that was cancelled itself leaves its session without one. */
function needsMakeup({ status, makeupOf, makeupBy }: SessionView, sessions: Model['sessions']): boolean {
  // A cancelled make-up raises no task of its own. The session it was meant to replace raises it,
  // so the pair gives one task and not two.
  if (status !== 'cancelled' || makeupOf) return false;
  // The link alone does not settle it: the make-up must be found among the sessions and not be
  // cancelled. If makeupBy names a session that the model does not hold, the task stays.
  return !sessions.some((other) => other.id === makeupBy && other.status !== 'cancelled');
}

function linkTask({ people }: Model, row: Model['links'][number]): Html {
  // The check on the id comes first, so that a link without one cannot match a person whose uid is
  // missing as well. The placeholder stands in when nobody is found or the person has no name.
  const nameOf = (id: unknown) => own(people.find(({ uid }) => id && uid === id)?.name, 'Hồ sơ chưa có tên');
  return html`<section class="card task">
    <div class="card-head">${icon('family_restroom')}<div class="body"><h3>Liên kết phụ huynh</h3><small>Hồ sơ chờ xác minh</small></div>${badge('Chờ duyệt', 'amber')}</div>
    <div><b>${nameOf(row.parentUid || row.parentPersonId)}</b>
      <p>Học viên: ${nameOf(row.studentUid || row.studentPersonId)}</p></div>
    ${btn('Kiểm tra & duyệt', 'family', { id: row.id }, 'teal full')}
  </section>`;
}

/**
 * The button hands the editor the id of the cancelled session together with the make-up mode. The
 * lesson number appears twice because the replacement teaches the same lesson on another day.
 */
function makeupTask(session: SessionView): Html {
  const { id, classId, date } = session;
  const lesson = lessonText(session);
  return html`<section class="card task">
    <div class="card-head">${icon('edit_calendar')}<div class="body"><h3>Điều phối lịch bù cả lớp</h3><small>${classId} · Buổi gốc ${lesson}</small></div>${badge('Chưa xếp bù')}</div>
    <div class="tiles">
      <div class="tile"><small>Ngày đã nghỉ</small><b class="name">${displayDay(date)}</b></div>
      <div class="tile"><small>Nội dung giữ nguyên</small><b class="name">Buổi ${lesson}</b></div>
    </div>
    ${btn('Xếp phòng & chỉ định GV', 'sessionEdit', { id, mode: 'makeup' }, 'full')}
  </section>`;
}
