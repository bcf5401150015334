/*
 * Draws a class as a card with its state, teachers, timetable, room, head count and progress. The
 * list of classes and the page of one class share it; the list passes a button to open the class,
 * the page passes nothing. Teachers and progress come from the class summary and the head count
 * from the seats, so both must be in the model beforehand, or the card falls back to its
 * placeholder texts.
 */
import { isStaffRole } from '../../../common/centre/staff-role';
import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { Role } from '../../../records';
import type { Model, PhoneClass } from '../../model';
import { classProgress, progressBar } from '../../model/class-progress';
import { badge } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { fact } from '../../ui/parts';

/** In the order of the filter. The phone names the states in fewer words than the portal. */
export const statusLabels: Readonly<Record<string, string>> = {
  open: 'Đang mở',
  recruiting: 'Đang tuyển',
  studying: 'Đang học',
  paused: 'Tạm dừng',
  completed: 'Hoàn thành',
  closed: 'Đã đóng',
};

export function classCard(
  { summaries, seats }: Model,
  role: Role,
  row: PhoneClass,
  open: Html | '' = '',
): Html {
  const { id, code, name, programName, status, sched, room } = row;
  const summary = summaries.find(({ classId }) => classId === id);
  const teachers = summary?.teachers.map((one) => one.name).join(', ') ?? '';
  // An empty programme name falls through to the class name too, not just a missing one.
  const title = programName || name;
  const progress = classProgress(summary);
  // Undefined for learners and parents, and for a class without an entry; the line is then left
  // out. A count of 0 is finite and is shown.
  const count = isStaffRole(role) ? seats[id] : undefined;
  return html`<section class="card class-card" data-search="${[code, title, teachers].map(text).join(' ')}" data-status="${status}">
    <div class="card-head"><span class="class-code">${code}</span>
      ${badge(entryOf(statusLabels, status) ?? 'Chưa xác định trạng thái', status === 'paused' ? 'amber' : 'teal')}</div>
    <h3>${own(title, 'Chưa có tên chương trình')}</h3>
    <div class="facts">
      ${fact('person', own(teachers, 'Chưa phân công giáo viên'))}
      ${fact('calendar_month', own(sched, 'Chưa có lịch định kỳ'))}
      ${fact('meeting_room', own(room, 'Chưa có phòng mặc định'))}
      ${Number.isFinite(count) ? fact('groups', `${count} học viên${places(row)}`) : ''}
    </div>
    ${
      progress
        ? html`<div><div class="progress-caption"><span>Tiến độ trên hồ sơ</span>
            <b>${progress.done}/${progress.total} buổi · ${progress.percent}%</b></div>
            ${progressBar(progress, `Tiến độ lớp ${text(code)}`)}</div>`
        : html`<p class="muted">Chưa đủ dữ liệu để tính tiến độ.</p>`
    }
    ${open}
  </section>`;
}

/**
 * Adds the limit to the head count: 12 learners with a capacity of 15 read "12 học viên / 15 chỗ".
 * A capacity that is missing or 0 adds nothing.
 */
function places({ capacity = 0 }: PhoneClass): string {
  return capacity > 0 ? ` / ${capacity} chỗ` : '';
}
