/** The roll of one session: one tap for each learner. */

import { toldApart } from '../../../common/lists';
import { entryOf, list } from '../../../common/record';
import { text } from '../../../common/text';
import type { AttendanceMark, Roster, SessionLearner } from '../../../provider/contract';
import { empty } from '../../ui/blocks';
import { type Choice, options } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { naming, own } from '../../ui/own';
import type { Visit } from '../editor';
import { avatar, disclosure, tile } from '../parts/blocks';
import { form, note } from '../parts/form';
import { otherDay, readLesson } from './lesson';

/** The phone stores a status as its Vietnamese label, in whichever language it is shown. */
const statuses = [
  { label: 'Có mặt', symbol: '✓', attends: true },
  { label: 'Đi muộn', symbol: '◷', attends: true },
  { label: 'Có phép', symbol: '◌', attends: false },
  { label: 'Vắng', symbol: '−', attends: false },
];

export const markChoices: readonly Choice[] = [
  ['', 'Chưa ghi'],
  ...statuses.map(({ label }): Choice => [label, label]),
];

/** Any other value is not yet marked, and counts nowhere. */
export function tally(values: readonly unknown[]): Readonly<Record<'marked' | 'present' | 'absent', string>> {
  const marks = values.flatMap((value) => statuses.find(({ label }) => label === value) ?? []);
  const present = marks.filter(({ attends }) => attends).length;
  return {
    marked: `${marks.length}/${values.length}`,
    present: `${present}`,
    absent: `${marks.length - present}`,
  };
}

export async function rollCallScreen(visit: Visit, rowOf = learnerRow): Promise<Html> {
  const { key, records, head } = await readLesson(visit);
  const roster = await visit.read('rosterForSession', key.sessionId);
  const learners = toldApart(shownOf(roster, visit.params.uids));
  const stored = await visit.read('attendanceOf', key.classId, key.no, records);
  const taken = await otherDay(visit, key, 'Điểm danh', Object.values(stored));
  if (taken) return html`${head}${taken}`;
  const markOf = ({ uid }: SessionLearner) => entryOf(stored, uid) ?? {};
  const { marked, present, absent } = tally(learners.map((learner) => markOf(learner).status));
  return html`${head}${form(
    'attendance',
    { ...key, uids: learners.map(({ uid }) => uid) },
    html`<div class="tiles">
        ${tile('Sĩ số', learners.length)}
        ${tile('Đã chọn trạng thái', html`<span data-attendance-marked>${marked}</span>`)}
        ${tile('Có mặt / Đi muộn', html`<span data-attendance-present>${present}</span>`)}
        ${tile('Vắng / Có phép', html`<span data-attendance-absent>${absent}</span>`)}
      </div>
      <div><h2>Danh sách học viên</h2>${note('Nhận xét đã lưu hiển thị cho học viên và phụ huynh được liên kết')}</div>
      ${learners.map((learner, index) => rowOf(learner, markOf(learner), index))}
      ${learners.length === 0 ? empty('Chưa có học viên đang ghi danh.') : ''}`,
    'Lưu điểm danh',
  )}`;
}

/** Those who learn in the class now, or the named ones, whoever has come or gone since. */
function shownOf({ current, all }: Roster<SessionLearner>, uids: unknown): readonly SessionLearner[] {
  if (!uids) return current;
  return list(uids).flatMap((uid) => all.find((learner) => learner.uid === uid) ?? []);
}

function learnerRow({ uid, name }: SessionLearner, mark: AttendanceMark, index: number): Html {
  const buttons = statuses.map(
    ({ label, symbol, attends }) =>
      html`<button type="button" class="${attends ? 'attends' : 'misses'}" data-attendance-choice="${label}" aria-pressed="${String(label === mark.status)}"><span aria-hidden="true">${symbol}</span>${label}</button>`,
  );
  return html`<div class="roll-row" data-attendance-row="${uid}">
    <div class="roll-person">${avatar(name)}<b>${own(name)}</b><small data-attendance-save aria-live="polite"></small></div>
    <select class="unseen" name="status-${index}" tabindex="-1" aria-label="Trạng thái của ${name}" ${naming(name)}>${options(markChoices, mark.status)}</select>
    <div class="roll-choices" role="group" aria-label="Điểm danh ${name}" ${naming(name)}>${buttons}</div>
    ${disclosure(
      mark.note ? 'Nhận xét gửi phụ huynh · Đã có' : 'Nhận xét gửi phụ huynh',
      html`<input type="text" name="note-${index}" value="${text(mark.note)}" aria-label="Nhận xét gửi phụ huynh của ${name}" ${naming(name)} autocomplete="off">`,
      Boolean(mark.note),
    )}
  </div>`;
}
