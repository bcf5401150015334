/** One learner or parent in the panel. */
import type { DirectoryRow } from '../../../rules/people/directory/directory';
import type { LearnerClassRow } from '../../../rules/people/directory/learners';
import type { Portal } from '../../portal';
import { classCard, classLine, dayOf, factsOf } from '../directory/record';
import { toneOf } from '../directory/table';
import { familyView } from '../families/rows';
import { idOf } from './lists';

/**
 * A null count means unknown and is kept apart from 0. With `myDone` 4 and `done` 10 the line
 * reads “Đã học 4 buổi trên 10 buổi lớp đã dạy”; with `done` null it ends after the 4.
 */
function enrolmentCard(page: Portal, row: LearnerClassRow) {
  const taught = row.done === null ? '' : ` trên ${row.done} buổi lớp đã dạy`;
  return classCard(page, row.code, row.known ? row.programName : 'không tìm thấy lớp này trong danh sách', [
    row.known ? classLine(page, row) : 'Lớp này không còn trong danh sách lớp',
    row.myDone === null ? 'Chưa có số buổi trong bản ghi danh' : `Đã học ${row.myDone} buổi${taught}`,
  ]);
}

/**
 * These enrolments come from `otherClasses` and are listed apart from the class cards, with their
 * stored status quoted as it is.
 */
function idleEnrolment({ code, status }: LearnerClassRow): string {
  const said = status ? `bản ghi danh đang ở trạng thái “${status}”` : 'bản ghi danh chưa có trạng thái';
  return `${code} — ${said} — không tính vào số lớp đang học`;
}

/**
 * The code is given only for learners and the status line only for parents. The system id is the
 * uid where there is one, else the record's id.
 */
function personFacts(person: DirectoryRow) {
  const isLearner = person.kind === 'hv';
  return factsOf({
    'Loại hồ sơ': isLearner ? 'Học viên' : 'Phụ huynh',
    'Đăng nhập': person.accountLabel,
    ...(isLearner && { 'Mã học viên / mã hồ sơ': person.code }),
    Email: person.email,
    'Điện thoại': person.phone,
    ...(!isLearner && { 'Trạng thái': person.activeLabel }),
    'Mã hệ thống': idOf(person),
    'Cập nhật hồ sơ': dayOf(person.updatedAt),
  });
}

export function personView(page: Portal, person: DirectoryRow) {
  // Rows without class lists fall back to empty ones. An empty list alone does not prove that
  // there is no class, so `hasNoClass` also waits until the enrolments of this id were answered.
  const { classes = [], otherClasses = [], pendingCount, peopleId, archived } = person;
  const isLearner = person.kind === 'hv';
  return {
    name: person.name,
    isLearner,
    label: isLearner ? 'Hồ sơ học viên' : 'Hồ sơ phụ huynh',
    state: person.activeLabel,
    tone: toneOf(person.activeState),
    facts: personFacts(person),
    classes: classes.map((row) => enrolmentCard(page, row)),
    hasNoClass: classes.length === 0 && idOf(person) in page.state.fbEnrollByUid,
    idle: otherClasses.map(idleEnrolment),
    family: familyView(page, person),
    pending: pendingCount ? `${pendingCount} liên kết chưa được xác nhận — chưa tính vào số con ở trên.` : '',
    isRecord: peopleId !== '',
    // An account without a record has an empty `peopleId`, which opens the form with no record.
    // `isRecord` tells the two cases apart.
    edit: () => page.openPeopleForm(peopleId),
    archiveLabel: archived ? 'Khôi phục' : 'Lưu trữ',
    // Sends the opposite of the value this view was built with. The method takes no id and works
    // on the selected person, so the panel must show the one who is picked.
    archive: () => page.patchSelectedPerson({ archived: !archived }),
    join: () => page.doPeopleLinkAuth(),
  };
}
