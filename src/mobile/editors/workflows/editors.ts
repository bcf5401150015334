import type { Workflows } from '../../companions';
import {
  dispatcher,
  type Painter,
  renderer,
  type Saver,
  savingOf,
  type Visit,
  type WorkflowKind,
} from '../editor';
import { startEngine } from '../engine/engine';
import type { WorkflowScreen } from '../screens';
import { gradingScreen, saveGrade } from './grading';
import { journalScreen, saveJournal } from './journal';
import { rollCallScreen } from './roll-call';
import { listenToRollCall, saveRollCall } from './roll-call-marks';
import { saveSubmission, submissionScreen } from './submission';
import { listenToWorkFiles } from './work';

type Painters = Readonly<Record<WorkflowScreen, Painter<Visit>>>;

const painters: Painters = {
  submission: submissionScreen,
  attendance: rollCallScreen,
  journal: journalScreen,
  grading: gradingScreen,
};

/** The roll call is not among them: it needs its form, to report on each row while it saves. */
const savers: Record<Exclude<WorkflowKind, 'attendance'>, Saver> = {
  submission: saveSubmission,
  journal: saveJournal,
  grading: saveGrade,
};

export const saveWork = dispatcher(savers);

export function workflows(differences: Partial<Painters> = {}): Workflows {
  const renderOwn = renderer<Visit>({ ...painters, ...differences }, (visit) => visit);
  const render: Workflows['render'] = async (...visit) =>
    (await globalThis.QuiloMobileAdmin?.render(...visit)) ??
    (await globalThis.QuiloMobileContent?.render(...visit)) ??
    renderOwn(...visit);
  return {
    render,
    install(app, phone, shell) {
      listenToRollCall(app);
      listenToWorkFiles(app, phone, shell);
      startEngine(app, phone, shell, render, async (runtime, form, context, data) => {
        const kind = form.dataset.editor ?? '';
        if (kind === 'attendance') return saveRollCall(savingOf(runtime, context, data), form);
        return (
          (await saveWork(runtime, kind, context, data)) ??
          (await globalThis.QuiloMobileAdmin?.save(runtime, kind, context, data)) ??
          (await globalThis.QuiloMobileContent?.save(runtime, kind, context, data)) ??
          null
        );
      });
    },
  };
}
