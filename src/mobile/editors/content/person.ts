/** One person of the centre: how to reach them, their family, how the learners among them do; and their account. */

import { finite } from '../../../common/number';
import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import { dayFirst } from '../../../common/words';
import type { Row, UserRow } from '../../../provider/contract';
import { roleLabels } from '../../../provider/roles';
import type { Enrollment, FamilyLink, Role } from '../../../records';
import { badge, btn, empty } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { refuse, requireFilled, type Saved, type Saving, type Visit } from '../editor';
import { card, dotted, heading, tile } from '../parts/blocks';
import { field, form, note, select } from '../parts/form';

/**
 * A status outside this table is no error: `relativeRow` then shows it as it is stored.
 */
const linkLabels = { active: 'Đã duyệt', pending: 'Chờ duyệt' };

/**
 * What stands above the account form comes from `summary`. A caller may pass its own function in
 * place of `profile`; it gets the person already read, and the account form follows in either
 * case.
 */
export async function personScreen({ read, params }: Visit, summary = profile): Promise<Html> {
  // `refuse` throws and has the type `never`, so below this line `person` is a real row.
  const person = (await read('userOf', text(params.uid))) ?? refuse('Hồ sơ không còn tồn tại.');
  return html`${await summary(read, person)}${accountForm(person)}`;
}

/** The other side of a family link. */
type Relative = Readonly<{ uid: string; name: string; isChild: boolean; status: string }>;

/**
 * Joins two reads in memory by uid. The result has one entry per link, in the order of the links,
 * and a name falls back to the uid when the account is not found or has no name.
 */
async function readRelatives(read: Visit['read'], person: UserRow): Promise<readonly Relative[]> {
  const links = await read('linksFor', [person.uid]);
  const isParent = (link: Row<FamilyLink>) => link.parentUid === person.uid;
  // A link of parent p1 and student s1 gives s1 when p1 is the person, and p1 when s1 is.
  const otherOf = (link: Row<FamilyLink>) => text(isParent(link) ? link.studentUid : link.parentUid);
  // An empty uid is kept out of the question, but its link still gets an entry below, with an
  // empty uid.
  const accounts = await read('usersByIds', links.map(otherOf).filter(Boolean));
  return links.map((link) => ({
    uid: otherOf(link),
    name: accounts.find(({ uid }) => uid === otherOf(link))?.name || otherOf(link),
    isChild: isParent(link),
    status: text(link.status),
  }));
}

async function profile(read: Visit['read'], person: UserRow): Promise<Html> {
  const relatives = await readRelatives(read, person);
  // The family card lists links of every status, while learning history is read for active links
  // to children alone. An entry without a uid has nothing to read by.
  const children = relatives.filter(({ uid, isChild, status }) => uid && isChild && status === 'active');
  // For `hv` the learner is the person, for `ph` the active children; another role gives an empty
  // list, and the history card is then left out. The children are `Relative` entries, not full
  // accounts, so `learningHistory` may rely on `uid` and `name` but on no other field of a user.
  const learners = entryOf<readonly UserRow[]>({ hv: [person], ph: children }, person.role) ?? [];
  // One read serves all the learners; `learningHistory` picks out the rows of its own learner.
  const enrolments = await read(
    'listEnrollmentsFor',
    learners.map(({ uid }) => uid),
  );
  // `Promise.all` keeps the order of the learners, and one failed read fails the whole profile.
  const histories = await Promise.all(learners.map((learner) => learningHistory(read, learner, enrolments)));
  return html`${contactCard(person)}
    ${card([
      heading(person.role === 'ph' ? 'Con được liên kết' : 'Gia đình & người giám hộ'),
      relatives.length > 0 ? relatives.map(relativeRow) : empty('Chưa có liên kết gia đình.'),
    ])}
    ${histories.length > 0 ? card([heading('Lớp học & lịch sử học tập'), histories]) : ''}`;
}

function contactCard({ birthDate, phone, address, emergencyContact }: UserRow): Html {
  const line = (label: string, value: unknown) =>
    html`<div><dt>${label}</dt><dd>${own(value, 'Chưa cập nhật')}</dd></div>`;
  return card(html`${heading('Thông tin liên hệ', badge('Dữ liệu mẫu'))}
    <dl class="contact-facts">
      ${line('Ngày sinh', dayFirst(birthDate))}${line('Điện thoại', phone)}${line('Địa chỉ', address)}${line('Liên hệ khẩn cấp', emergencyContact)}
    </dl>`);
}

/**
 * Without a uid there is no profile to open, so the row goes without its button.
 */
function relativeRow({ uid, name, isChild, status }: Relative): Html {
  const role = isChild ? 'Học viên' : 'Phụ huynh';
  return html`<div class="row">
    <div class="body"><b>${own(name, role)}</b><small>${dotted(role, entryOf(linkLabels, status) ?? status)}</small></div>
    ${uid ? btn('Xem hồ sơ', 'personEdit', { uid }, 'line') : ''}
  </div>`;
}

/**
 * The class ids come from active enrolments, but attendance, grades and reports are asked by
 * learner alone, so the figures can include classes that the learner has left.
 */
async function learningHistory(
  read: Visit['read'],
  { uid, name }: UserRow,
  enrolments: readonly Row<Enrollment>[],
): Promise<Html> {
  const [attendance, grades, reports] = await Promise.all([
    read('listAttendance', { studentUid: uid }),
    read('listGrades', { studentUid: uid }),
    read('listReports', { studentUid: uid }),
  ]);
  const classIds = enrolments
    .filter((row) => row.uid === uid && row.status === 'active')
    .map((row) => text(row.classId));
  // Whether a session was cancelled is not taken from the attendance row but from this context,
  // which is looked up by session id below. It needs the class ids of the attendance, so it cannot
  // join the reads above.
  const sessions = await read(
    'attendanceSessionContext',
    attendance.map((row) => text(row.classId)),
  );
  // A row whose session is not found still counts, as its status is undefined and not `cancelled`.
  // With five rows, one of a cancelled session, two present, one late and one absent, the tile
  // reads 3/4.
  const counted = attendance.filter(
    ({ sessionId }) => entryOf(sessions, text(sessionId))?.status !== 'cancelled',
  );
  const attended = counted.filter(({ status }) => status === 'Có mặt' || status === 'Đi muộn');
  // An empty array makes `flatMap` drop the grade: one that is unpublished or has no usable score.
  // `??` instead of `||` lets a score of 0 count.
  const scores = grades.flatMap(({ status, score }) => (status === 'published' ? (finite(score) ?? []) : []));
  // `reduce` without a start value throws on an empty array, hence the test of the length. Scores
  // of 8, 7 and 7 give 22 / 3, shown as 7.3.
  const mean =
    scores.length > 0 ? (scores.reduce((sum, score) => sum + score) / scores.length).toFixed(1) : '—';
  return html`<article class="version">
    <div><h3>${own(name)}</h3>${note(own(classIds.join(' · '), 'Chưa ghi danh'))}</div>
    <div class="three-tiles">
      ${tile('buổi có đi học', `${attended.length}/${counted.length}`)}
      ${tile('điểm trung bình', mean)}
      ${tile('báo cáo công bố', reports.filter(({ status }) => status === 'published').length)}
    </div>
    ${classIds.map((classId) => btn(`Theo dõi ${classId}`, 'student', { uid, classId }, 'line full'))}
  </article>`;
}

function accountForm({ uid, name, email, role, active }: UserRow): Html {
  // A form sends strings, so the flag travels as `yes` or `no` and `savePerson` turns it back. An
  // account whose `active` is not set shows as active, because only an explicit `false` selects
  // `no`.
  const states = Object.entries({ yes: 'Đang hoạt động', no: 'Ngừng hoạt động' });
  return form(
    'personEdit',
    { uid },
    [
      html`<h2>${own(name, 'Hồ sơ người dùng')}</h2>`,
      field('Họ tên', 'name', name),
      field('Email', 'email', email, 'email'),
      select('Vai trò', 'role', Object.entries(roleLabels), role),
      select('Hoạt động', 'active', states, active === false ? 'no' : 'yes'),
      note('Thay đổi vai/quyền chỉ áp dụng dữ liệu demo. Không sửa tài khoản đang dùng màn này.'),
    ],
    'Lưu hồ sơ',
  );
}

function isRole(role: string): role is Role {
  // `in` would also accept inherited names such as `toString`; `Object.hasOwn` does not.
  return Object.hasOwn(roleLabels, role);
}

export async function savePerson(saving: Saving): Promise<Saved> {
  const { write, snapshot, context, value } = saving;
  const uid = text(context.uid);
  // Stops users from changing their own role or switching off their own account here. It stands
  // before the write, and `refuse` ends the save.
  if (uid === snapshot().user?.uid) refuse('Không đổi hồ sơ/quyền tài khoản đang dùng.');
  requireFilled(saving, ['name', 'email'], 'Nhập họ tên và email.');
  const role = value('role');
  // Spreading `false` adds nothing, so a role that `roleLabels` does not know leaves the write
  // without a `role` key instead of passing the odd value on.
  await write('adminUpdateUser', uid, {
    name: value('name'),
    email: value('email'),
    ...(isRole(role) && { role }),
    active: value('active') === 'yes',
  });
  return 'Đã lưu hồ sơ demo.';
}
