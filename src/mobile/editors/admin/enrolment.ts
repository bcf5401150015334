/** Puts learners into a class and takes them out. */

import { isOver } from '../../../common/centre/class-status';
import { toldApart } from '../../../common/lists';
import { text } from '../../../common/text';
import type { ClassRow, RosterRow, UserRow } from '../../../provider/contract';
import { badge, btn } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { isCount, refuse, requireFilled, type Saved, type Saving } from '../editor';
import { card, disclosure, filterList, heading, searchable } from '../parts/blocks';
import { confirmation, form, note } from '../parts/form';
import { classOf } from './class-form';
import { activeAs, type OfficeVisit, personPicker } from './office';

/**
 * Obtains the roster, leaves the learners already on it out of the candidates, and lets obstacleOf
 * decide between the enrolment form and a card with the reason. The list of current learners is
 * painted either way, so a full or finished class can still release someone.
 */
export async function enrolmentScreen({ read, classes, users, params }: OfficeVisit): Promise<Html> {
  const ofClass = classes.find(({ id }) => id === params.id) ?? refuse('Chọn lớp trước khi ghi danh.');
  const { current } = await read('roster', ofClass.id);
  const candidates = activeAs('hv', users).filter(({ uid }) => !current.some((row) => row.uid === uid));
  const obstacle = obstacleOf(ofClass, current.length, candidates.length);
  return html`${summary(ofClass, current.length)}
    ${obstacle ? blocked(ofClass, obstacle) : disclosure('Ghi danh học viên mới', enrolmentForm(ofClass, candidates))}
    ${card(
      filterList({
        head: heading('Danh sách đang học', badge(`${current.length} học viên`)),
        search: ['Tìm học viên đang học', 'Tìm học viên đang học'],
        rows: toldApart(current).map((learner) => learnerEntry(ofClass, learner)),
        none: 'Lớp chưa có học viên đang ghi danh.',
        noMatch: 'Không có học viên phù hợp.',
      }),
    )}`;
}

/**
 * Returns the first reason that applies, or null when enrolling is possible. The capacity must be
 * known to be valid before it is compared: with 3 places, 3 learners are already too many for
 * another, while 2 leave room. Missing candidates come last, as they say nothing about the class
 * itself.
 */
function obstacleOf(ofClass: ClassRow, taken: number, candidates: number): string | null {
  if (isOver(ofClass)) return 'Lớp đã đóng hoặc hoàn thành. Chưa thể ghi danh thêm.';
  if (!isCount(ofClass.capacity)) return 'Cần đặt sức chứa hợp lệ trước khi ghi danh.';
  if (taken >= ofClass.capacity) {
    return 'Lớp đã đủ sức chứa. Điều chỉnh sức chứa hoặc danh sách đang học trước khi ghi danh thêm.';
  }
  return candidates > 0 ? null : 'Không còn học viên đang hoạt động chưa ghi danh lớp này.';
}

function summary({ code, programName, capacity }: ClassRow, taken: number): Html {
  // An invalid capacity becomes null and is painted as not set. A class may hold more learners
  // than places, and with 4 learners on 3 places the rest is shown as 0, not as -1.
  const seats = isCount(capacity) ? capacity : null;
  return html`<section class="card">
    ${heading(own(programName, 'Thông tin ghi danh'), html`<span class="badge">${own(code)}</span>`)}
    <p><b class="figure">${taken}</b> ${seats ? `học viên / ${seats} chỗ` : 'học viên · chưa đặt sức chứa'}</p>
    ${seats ? note(`${Math.max(0, seats - taken)} chỗ còn lại`) : ''}
  </section>`;
}

/**
 * The button leads to the class form, where both the status and the capacity can be changed.
 */
function blocked({ id }: ClassRow, obstacle: string): Html {
  return html`<section class="card obstacle"><h2>Chưa thể ghi danh thêm</h2><p>${obstacle}</p>
    ${btn('Sửa thông tin lớp', 'classEdit', { id }, 'line full')}</section>`;
}

/**
 * The class travels in the form's context and the learner in the uid field, which is where enrol
 * looks for them.
 */
function enrolmentForm({ id: classId }: ClassRow, people: readonly UserRow[]): Html {
  return form(
    'enrollment',
    { classId },
    [
      html`<h2 class="unseen">Ghi danh học viên mới</h2>`,
      personPicker({
        name: 'uid',
        search: 'Tìm học viên',
        label: 'Học viên cần ghi danh',
        prompt: 'Chọn học viên',
        people,
        count: `${people.length} học viên có thể chọn`,
      }),
      note('Chỉ hiển thị học viên đang hoạt động và chưa ghi danh lớp này.'),
    ],
    'Ghi danh học viên',
  );
}

/**
 * Every learner gets a separate form with both ids in its context, so ticking one confirmation
 * cannot end another learner's enrolment.
 */
function learnerEntry({ id: classId }: ClassRow, { uid, name }: RosterRow): Html {
  const body = [
    html`<b class="unseen">${own(name)}</b>`,
    confirmation('Xác nhận kết thúc ghi danh của học viên này'),
  ];
  return searchable(
    [name],
    '',
    disclosure(own(name), form('unenroll', { classId, uid }, body, 'Kết thúc ghi danh')),
  );
}

/** Checks on fresh records: the class may have filled since the form was painted. */
export async function enrol(saving: Saving): Promise<Saved> {
  const { read, write, context, value } = saving;
  requireFilled(saving, ['uid'], 'Chọn học viên để ghi danh.');
  // Refuses when the class has been removed since.
  const ofClass = classOf(await read('myClasses'), context.classId);
  const { current } = await read('roster', ofClass.id);
  if (isOver(ofClass)) refuse('Lớp đã đóng hoặc hoàn thành.');
  // Someone else may have enrolled the same learner while this form was open. The refusal points
  // to the uid field, so another learner can be chosen.
  if (current.some(({ uid }) => uid === value('uid'))) refuse('Học viên đã ghi danh.', 'uid');
  // Has to stand before the comparison. Against a missing capacity it would come out false, and
  // the class would fill without limit.
  if (!isCount(ofClass.capacity)) refuse('Đặt sức chứa hợp lệ trước khi ghi danh.');
  if (current.length >= ofClass.capacity) refuse('Lớp đã đủ sức chứa.');
  await write('enrollStudent', ofClass.id, value('uid'));
  return 'Đã ghi danh học viên.';
}

export async function endEnrolment(saving: Saving): Promise<Saved> {
  // Checked before the roster is read, so an unconfirmed form costs no request.
  requireFilled(saving, ['confirmed'], 'Xác nhận trước khi kết thúc ghi danh.');
  // Turned into strings because the learner is compared strictly with the uids of the roster
  // below.
  const [classId, learner] = [text(saving.context.classId), text(saving.context.uid)];
  // A colleague may have reserved the learner's place meanwhile.
  const { current } = await saving.read('roster', classId);
  if (!current.some(({ uid }) => uid === learner)) refuse('Học viên không còn ghi danh lớp.');
  // The status is fixed here: this form can withdraw a learner but not reserve a place.
  await saving.write('unenrollStudent', classId, learner, 'withdrawn');
  return 'Đã kết thúc ghi danh.';
}
