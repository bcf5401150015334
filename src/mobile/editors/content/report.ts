/** A teacher's report on one learner of one class for one month. */
import { toldApart } from '../../../common/lists';
import { text } from '../../../common/text';
import type { Roster } from '../../../provider/contract';
import { type Choice, ownChoice } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { type ClassesVisit, refuse, requireFilled, type Saved, type Saving } from '../editor';
import { field, form, publishChoices, select, textArea } from '../parts/form';
import { classChooser } from './class-choice';

/**
 * With an `id` this edits a stored report; without one it starts a new report, for which `classId`
 * and `studentUid` in the params are mere suggestions.
 */
export async function reportScreen({ read, classes, params }: ClassesVisit): Promise<Html> {
  // The report is looked for among those that the list returns, so an id outside it is refused
  // before anything is painted.
  const report = params.id
    ? ((await read('listReports', {})).find(({ id }) => id === params.id) ??
      refuse('Không còn báo cáo được phép sửa.'))
    : undefined;
  // A stored report's class wins over the params, and those over the first class. `||` also passes
  // over empty strings, and when all three are empty the paint ends with the message.
  const classId =
    text(report?.classId || params.classId || classes[0]?.id) || refuse('Chưa có lớp để tạo báo cáo.');
  const roster = await read('roster', classId);
  // The class travels in the form's context and has no field, so an edit cannot move a report to
  // another class. An empty `id` tells `saveReport` that the report is new.
  const editor = form(
    'reportEdit',
    { id: report?.id ?? '', classId },
    [
      html`<h2>Báo cáo lớp ${classId}</h2>`,
      select(
        'Học viên',
        'studentUid',
        learnerChoices(roster, text(report?.studentUid)),
        report?.studentUid || params.studentUid,
      ),
      field('Kỳ báo cáo', 'periodKey', report?.periodKey || new Date().toISOString().slice(0, 7)),
      textArea('Điểm mạnh', 'strengths', report?.strengths),
      textArea('Cần cải thiện', 'improve', report?.improve),
      textArea('Đề xuất học tập', 'suggest', report?.suggest),
      select('Phát hành', 'publish', publishChoices, report?.status),
    ],
    'Lưu báo cáo',
  );
  // Choosing another class makes sense for a new report alone.
  return report ? editor : html`${editor}${classChooser(classes, 'reportEdit')}`;
}

/** A report stays its learner's, also when they have left the class. */
function learnerChoices({ current, all }: Roster, studentUid: string): readonly Choice[] {
  const choices = toldApart(current).map(({ uid, name }) => ownChoice(uid, name));
  // Nothing needs adding for a new report or for a learner who is still in the class.
  if (!studentUid || current.some(({ uid }) => uid === studentUid)) return choices;
  const name = all.find(({ uid }) => uid === studentUid)?.name;
  // Without this choice the select would have no option for the stored learner, and a save could
  // put the report under someone else. When the roster has no name either, a general label stands
  // in, still with the right uid as its value.
  return [...choices, name ? ownChoice(studentUid, name) : [studentUid, 'Học viên']];
}

export async function saveReport(saving: Saving): Promise<Saved> {
  const { read, write, context, value } = saving;
  requireFilled(
    saving,
    ['studentUid', 'periodKey', 'strengths'],
    'Chọn học viên, kỳ báo cáo và nhập nhận xét.',
  );
  const whose = { classId: text(context.classId), studentUid: value('studentUid') };
  const periodKey = value('periodKey');
  const ofClass = await read('listReports', { classId: whose.classId });
  // The report being edited must not count as its own duplicate. For a new one the context's id is
  // empty, and all of the class's reports remain.
  const others = ofClass.filter(({ id }) => id !== context.id);
  // Keeps one report per learner, class and period. The message names `periodKey`, so that this
  // field is marked.
  if (others.some((other) => other.studentUid === whose.studentUid && other.periodKey === periodKey)) {
    refuse('Kỳ này đã có báo cáo. Mở báo cáo hiện có để sửa.', 'periodKey');
  }
  // A stored id is kept even when the learner or the period changes, so an id need not match its
  // report's present content. That is why `freeId` has to look for collisions although the
  // duplicate check has passed.
  const id = text(context.id) || freeId(`${whose.classId}_${whose.studentUid}_${periodKey}`, others);
  const words = { strengths: value('strengths'), improve: value('improve'), suggest: value('suggest') };
  // Publication is a separate argument: any choice but `published` sends `false`.
  await write('saveReport', { id, ...whose, periodKey, ...words }, value('publish') === 'published');
  return { message: 'Đã lưu báo cáo.', route: { screen: 'reports', params: {} } };
}

/** A report that was moved to another learner or period still holds the id of its first. */
function freeId(wanted: string, reports: readonly { readonly id: string }[]): string {
  const taken = new Set(reports.map(({ id }) => id));
  let id = wanted;
  // If c1_s1_2030-05 is taken, c1_s1_2030-05_2 is tried, then _3. The set is finite, so the loop
  // ends.
  for (let number = 2; taken.has(id); number += 1) id = `${wanted}_${number}`;
  return id;
}
