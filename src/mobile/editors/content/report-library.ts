/** Every progress report that the user may see; each opens in place. */

import { collation, compareText, text } from '../../../common/text';
import type { ClassRow, Row } from '../../../provider/contract';
import type { ProgressReport } from '../../../records';
import { badge, btn } from '../../ui/blocks';
import { type Choice, filterSelect, ownChoice } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { emptyLine, fact, searchField } from '../../ui/parts';
import type { ClassesVisit } from '../editor';
import { inlineButton } from '../inline-button';
import { dotted, publicationLabel, publicationLabels, resultCount } from '../parts/blocks';

type Course = Readonly<{ key: string; name: string }>;

/**
 * A report joined once with its learner's name and its course, so that the filters and the cards
 * work from the same values.
 */
export interface NamedReport {
  readonly report: Row<ProgressReport>;
  readonly classId: string;
  readonly studentUid: string;
  /** Empty when the account is gone. */
  readonly learner: string;
  readonly course: Course;
}

/**
 * Recognised by identity, not by its key: `courseChoices` and `reportCard` compare with `===`. A
 * copy of this object would be treated as a stored course.
 */
const noCourse: Course = { key: 'unassigned', name: 'Chưa gắn khóa' };
const byName = collation('vi');

/**
 * Does the reading and joining, and leaves the markup to `layout`, which a caller can replace.
 */
export async function reportLibrary({ read, classes }: ClassesVisit, layout = filteredCards): Promise<Html> {
  const reports = await read('listReports', {});
  // The set asks once for a learner with several reports.
  const users = await read('usersByIds', [...new Set(reports.map(({ studentUid }) => text(studentUid)))]);
  const names = new Map(users.map(({ uid, name }) => [uid, name]));
  // The course is found through `classes`, so a report on a class that is not in that list falls
  // under `noCourse`.
  return layout(
    reports.map((report) => ({
      report,
      classId: text(report.classId),
      studentUid: text(report.studentUid),
      learner: text(names.get(text(report.studentUid))),
      course: courseOf(classes.find(({ id }) => id === report.classId)),
    })),
  );
}

/**
 * A class without a programme, or no class at all, gives the shared `noCourse`. Otherwise the name
 * falls back step by step: programme p1 without a name, in a class named A1, becomes key p1 with
 * the name A1.
 */
function courseOf(ofClass: ClassRow | undefined): Course {
  const key = ofClass?.programId;
  return key ? { key, name: ofClass.programName || ofClass.name || key } : noCourse;
}

/** The filters stand under `library-filters`, where a draft in one of the cards locks them. */
function filteredCards(reports: readonly NamedReport[]): Html {
  return html`<div data-filter-group>
    <div class="heading list-heading"><h2>Báo cáo tiến độ</h2>${resultCount(`${reports.length} báo cáo`)}
      ${btn('Viết báo cáo mới', 'reportEdit')}</div>
    <div class="card filters library-filters report-filters">
      ${searchField('Tìm báo cáo tiến độ', 'Tìm học viên, lớp hoặc kỳ báo cáo')}
      ${filterSelect('Khóa học', 'course', 'Tất cả khóa', courseChoices(reports))}
      ${filterSelect('Lớp học', 'class', 'Tất cả lớp', classChoices(reports))}
      ${filterSelect('Học viên', 'student', 'Tất cả học viên', learnerChoices(reports))}
      ${filterSelect('Trạng thái', 'status', 'Tất cả trạng thái', Object.entries(publicationLabels))}
    </div>
    ${reports.map(reportCard)}
    ${emptyLine('Không có báo cáo phù hợp.', reports.length > 0)}
  </div>`;
}

function courseChoices(reports: readonly NamedReport[]): readonly Choice[] {
  // The map leaves one course per key. If reports give the same key different names, the last one
  // stands.
  const courses = new Map(reports.map(({ course }) => [course.key, course]));
  // The fixed label of `noCourse` goes in as a plain pair, while stored names pass through
  // `ownChoice`. `reportCard` makes the same distinction with `own`.
  return [...courses.values()]
    .sort((a, b) => byName(a.name, b.name))
    .map((course) => (course === noCourse ? [course.key, course.name] : ownChoice(course.key, course.name)));
}

function classChoices(reports: readonly NamedReport[]): readonly Choice[] {
  // Each class appears once and carries its course key in `data-program`, the attribute that the
  // cards use for the same key, so that classes can be matched to a chosen course.
  return [...new Map(reports.map(({ classId, course }) => [classId, course.key]))]
    .sort(([a], [b]) => compareText(a, b))
    .map(([classId, key]) => ownChoice(classId, classId, html`data-program="${key}"`));
}

/**
 * Gathers the classes of each learner while going through the reports. Reports of s1 in c1, c2 and
 * again c1 end as one choice with the classes c1 and c2.
 */
function learnerChoices(reports: readonly NamedReport[]): readonly Choice[] {
  const learners = new Map<string, { readonly name: string; readonly classIds: Set<string> }>();
  for (const { studentUid, learner, classId } of reports) {
    // A learner without a name is listed by uid, so that the choice can still be told from others.
    const known = learners.get(studentUid) ?? { name: learner || studentUid, classIds: new Set() };
    known.classIds.add(classId);
    learners.set(studentUid, known);
  }
  // The set is spread into an array first, because `JSON.stringify` turns a set itself into `{}`.
  return [...learners]
    .sort(([, a], [, b]) => byName(a.name, b.name))
    .map(([uid, { name, classIds }]) =>
      ownChoice(uid, name, html`data-classes="${JSON.stringify([...classIds])}"`),
    );
}

function reportCard({
  report: { id, periodKey, status },
  classId,
  studentUid,
  learner,
  course,
}: NamedReport): Html {
  // These attributes hold the same values as the filters' choices: the course key, the class id,
  // the learner's uid and the status. Change them together with the choices, or a chosen value
  // matches no card. `data-search` holds the class, the learner's name and the period, which are
  // what the search field invites the user to type.
  return html`<article class="card report-card" data-search="${classId} ${learner} ${periodKey}" data-program="${course.key}"
    data-class="${classId}" data-student="${studentUid}" data-status="${status}">
    <div class="editor-heading"><h3>${own(learner, 'Học viên')}</h3>${badge(publicationLabel(status), status === 'published' ? 'teal' : '')}</div>
    <div class="facts">
      ${fact('school', dotted(course === noCourse ? course.name : own(course.name), own(classId)))}
      ${fact('calendar_month', own(periodKey))}
    </div>
    ${inlineButton('Mở báo cáo', 'reportEdit', { id, classId, studentUid })}
  </article>`;
}
