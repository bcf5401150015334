/*
 * Joins each office screen to its painter and each kind of form to its saver. A visit passes
 * prepare first, which turns away everyone but administrators and adds the classes and users that
 * painters need. A save goes through the dispatcher to the saver of its kind, without those lists.
 */
import type { AdminEditors } from '../../companions';
import { allPages } from '../../model/all-pages';
import {
  type AdminKind,
  dispatcher,
  type Painter,
  refuse,
  renderer,
  type Saver,
  type Visit,
} from '../editor';
import type { AdminScreen } from '../screens';
import { classScreen, saveClass } from './class-form';
import { endEnrolment, enrol, enrolmentScreen } from './enrolment';
import { approveLink, familyScreen, proposeLink, revokeLink } from './family';
import type { OfficeVisit } from './office';
import { cancelSession, saveSession, sessionScreen } from './session';

type Painters = Readonly<Record<AdminScreen, Painter<OfficeVisit>>>;

const painters: Painters = {
  classEdit: classScreen,
  enrollment: enrolmentScreen,
  family: familyScreen,
  sessionEdit: sessionScreen,
};

const savers: Record<AdminKind, Saver> = {
  classEdit: saveClass,
  enrollment: enrol,
  unenroll: endEnrolment,
  familyPropose: proposeLink,
  familyApprove: approveLink,
  familyRevoke: revokeLink,
  sessionCancel: cancelSession,
  sessionEdit: saveSession,
};

async function prepare(visit: Visit): Promise<OfficeVisit> {
  // Comes before the reads, so nothing is fetched for a visitor who is turned away.
  if (visit.user.role !== 'admin') refuse('Chỉ quản trị được mở màn này.');
  const [classes, users] = await Promise.all([
    visit.read('myClasses'),
    allPages((position) => visit.read('listUsersPage', position)),
  ]);
  return { ...visit, classes, users };
}

export function adminEditors(differences: Partial<Painters> = {}): AdminEditors {
  // The differences are spread last, so a painter given there replaces the usual one for its
  // screen.
  return {
    render: renderer<OfficeVisit>({ ...painters, ...differences }, prepare),
    save: dispatcher(savers),
    allPages: ({ read }, name) => allPages<unknown>((position) => read(name, position)),
  };
}
