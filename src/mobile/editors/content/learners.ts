/** The learners of a class, and one learner's history in it. */

import { toldApart } from '../../../common/lists';
import { text } from '../../../common/text';
import type { ClassRow, RosterRow, Row } from '../../../provider/contract';
import type { Attendance, ProgressReport } from '../../../records';
import { edition } from '../../edition';
import { badge, btn } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { historyTabs } from '../../ui/parts';
import { type ClassesVisit, refuse } from '../editor';
import {
  avatar,
  card,
  dotted,
  filterList,
  heading,
  publicationLabel,
  rowLink,
  rowText,
  searchable,
} from '../parts/blocks';

/**
 * Looks in the visit's own classes first, so a class id from the route that is not among them is
 * refused before its roster is read. Only current learners are returned.
 */
async function readClass({ read, classes, params }: ClassesVisit): Promise<[ClassRow, readonly RosterRow[]]> {
  const ofClass = classes.find(({ id }) => id === params.classId) ?? refuse('Không có quyền lớp này.');
  return [ofClass, toldApart((await read('roster', ofClass.id)).current)];
}

/**
 * `layout` receives the finished title and rows, so another arrangement can be passed in without
 * reading or linking the learners again.
 */
export async function rosterScreen(visit: ClassesVisit, layout = searchedRoster): Promise<Html> {
  const [{ id: classId, code }, learners] = await readClass(visit);
  const rows = learners.map(({ uid, name }) =>
    searchable([name], '', rowLink(own(name), 'student', { classId, uid })),
  );
  return layout(`Học viên lớp ${text(code)}`, rows);
}

/**
 * The badge counts all learners of the class, not those that match a search.
 */
function searchedRoster(title: string, rows: readonly Html[]): Html {
  return card(
    filterList({
      head: heading(title, badge(`${rows.length} học viên`)),
      search: ['Tìm học viên trong lớp', 'Tìm tên học viên'],
      rows,
      noMatch: 'Không có học viên phù hợp.',
    }),
  );
}

/**
 * One tab of a learner's past. `none` is the message for a learner without any rows, as opposed to
 * a search that finds nothing.
 */
export interface History {
  readonly name: string;
  readonly title: string;
  readonly search: readonly [name: string, placeholder: string];
  readonly rows: readonly Html[];
  readonly none: string;
}

/**
 * The learner must be in the current roster: one who has left is refused even if records of theirs
 * remain. Both histories are read before anything is painted, so a failed read fails the whole
 * screen.
 */
export async function learnerScreen(visit: ClassesVisit, layout = inTabs): Promise<Html> {
  const [{ id: classId, code }, learners] = await readClass(visit);
  const { uid: studentUid, name } =
    learners.find(({ uid }) => uid === visit.params.uid) ?? refuse('Học viên không còn trong danh sách lớp.');
  // The cloud answers staff with the records of the whole class.
  const isTheirs = (row: { readonly studentUid?: string }) => row.studentUid === studentUid;
  // The learner is passed in the request and filtered again here. Without the filter, staff would
  // see classmates' attendance under this learner's name.
  const attendance = (await visit.read('listAttendance', { classId, studentUid })).filter(isTheirs);
  const reports = (await visit.read('listReports', { classId, studentUid })).filter(isTheirs);
  return html`<section class="card">
      <div class="person-head">${avatar(name)}<div class="body"><h2>${own(name)}</h2><small class="muted">${own(code)}</small></div></div>
      ${btn('Viết báo cáo tiến độ', 'reportEdit', { classId, studentUid }, 'line full')}
    </section>
    ${layout([
      {
        name: 'attendance',
        title: 'Chuyên cần',
        search: ['Tìm chuyên cần', 'Tìm trong chuyên cần'],
        rows: attendance.map(attendanceEntry),
        none: 'Chưa có điểm danh được ghi nhận cho học viên này.',
      },
      {
        name: 'reports',
        title: 'Báo cáo',
        search: ['Tìm báo cáo', 'Tìm trong báo cáo'],
        rows: reports.map(reportEntry),
        none: 'Chưa có báo cáo tiến độ cho học viên này.',
      },
    ])}`;
}

/**
 * The message for a fruitless search is the same in both tabs, so it is added here and not carried
 * by each history.
 */
function inTabs(histories: readonly History[]): Html {
  const listOf = (history: History) => filterList({ ...history, noMatch: 'Không có kết quả phù hợp.' });
  return historyTabs(
    'Lịch sử học viên',
    'card',
    histories.map((history) => [history.name, history.title, listOf(history)]),
  );
}

/**
 * The note is searchable together with the title, and its paragraph is left out when there is
 * none.
 */
function attendanceEntry({ sessionNo, status, note }: Row<Attendance>): Html {
  const title = `Buổi ${text(sessionNo)} · ${text(status)}`;
  return searchable(
    [title, note],
    '',
    html`<div class="entry-text"><b>${title}</b>${note ? html`<p class="muted">${own(note)}</p>` : ''}</div>`,
  );
}

/**
 * A report without a period is shown and found by its id, so its row is never blank. The class and
 * learner go along with the id to the editor. An edition without forms has no editor to open, so
 * the same label is shown there as plain text.
 */
function reportEntry({ id, classId, studentUid, periodKey, status }: Row<ProgressReport>): Html {
  const [period, state] = [periodKey || id, publicationLabel(status)];
  const label = dotted(own(period), state);
  const way = rowLink(label, 'reportEdit', { id, classId, studentUid });
  return searchable([period, state], '', edition.hasForms ? way : rowText(label));
}
