/*
 * Ties each content screen to the function that paints it and each form to the function that saves
 * it. Painting first reads the account's classes and hands them to the painter with the visit;
 * saving goes by the kind of form and gets no such list, so savers read what they need again.
 */
import type { SavingEditors } from '../../companions';
import {
  type ClassesVisit,
  type ContentKind,
  dispatcher,
  type Painter,
  renderer,
  type Saver,
} from '../editor';
import type { ContentScreen } from '../screens';
import { assignmentScreen, saveAssignment, saveAssignmentState } from './assignment';
import { auditScreen } from './audit';
import {
  attachCertificateFile,
  certificateScreen,
  publishCertificate,
  revokeCertificate,
  saveCertificate,
} from './certificate';
import { certificateList } from './certificate-list';
import { learnerScreen, rosterScreen } from './learners';
import { materialScreen, saveMaterial, saveMaterialState } from './material';
import { personScreen, savePerson } from './person';
import { reportScreen, saveReport } from './report';
import { reportLibrary } from './report-library';
import { saveSiteItem, siteScreen } from './site';

type Painters = Readonly<Record<ContentScreen, Painter<ClassesVisit>>>;

/**
 * A screen without a painter does not compile.
 */
const painters: Painters = {
  materialEdit: materialScreen,
  assignmentEdit: assignmentScreen,
  reports: reportLibrary,
  reportEdit: reportScreen,
  roster: rosterScreen,
  student: learnerScreen,
  personEdit: personScreen,
  audit: auditScreen,
  certificates: certificateList,
  certificateEdit: certificateScreen,
  content: siteScreen,
};

/**
 * Keyed by form, not by screen: one screen can hold several, as `materialEdit` also paints
 * `materialState`.
 */
const savers: Record<ContentKind, Saver> = {
  materialEdit: saveMaterial,
  materialState: saveMaterialState,
  assignmentEdit: saveAssignment,
  assignmentState: saveAssignmentState,
  reportEdit: saveReport,
  personEdit: savePerson,
  certificateSave: saveCertificate,
  certificateFile: attachCertificateFile,
  certificatePublish: publishCertificate,
  certificateRevoke: revokeCertificate,
  siteContent: saveSiteItem,
};

/**
 * `differences` replaces single painters; the savers stay the same.
 */
export function contentEditors(differences: Partial<Painters> = {}): SavingEditors {
  // Classes held for one session only are dropped here, so painters need not check for
  // substitutes.
  return {
    render: renderer<ClassesVisit>({ ...painters, ...differences }, async (visit) => ({
      ...visit,
      classes: (await visit.read('myClasses')).filter(({ sessionOnly }) => !sessionOnly),
    })),
    save: dispatcher(savers),
  };
}
