import { filled } from '../../common/record';
import type { Row } from '../../provider/contract';
import type { ClassRecord, Session } from '../../records';
import { opens } from '../frame/dialog/kinds';
import { classIdOf } from '../frame/rights/class-rows';
import type { Dropped, Pages, Patch, Portal } from '../portal';
import { currentClass, isLive } from './class-context';

type Code = ClassRecord['code'];

/** The class that a teacher has open, and the session in it. */
interface State {
  readonly gvClass: Code;
  /** Until somebody opens a class, `gvClass` is only a guess. */
  readonly gvClassChosen: boolean;
  /** 0 for the first lesson. */
  readonly gvSessionNo: number;
  /** The place in the catalogue of the open lesson, when that is a supplementary one, which has no number. */
  readonly gvExtraPlace: number | null;
  /** The dated session that the records are to be tied to, and the one that the page was opened for. */
  readonly gvSessPick: Session['id'];
  readonly gvSessWant: Session['id'];
  /** While a make-up is recorded, whose records lie apart from those of the session that it replaces. */
  readonly gvMakeupSid: Session['id'];
}

const noSession = { gvSessionNo: 0, gvExtraPlace: null, gvSessPick: '', gvSessWant: '', gvMakeupSid: '' };

export const state: State = { gvClass: 'WAY-01', gvClassChosen: false, ...noSession };

export const pages: Pages = ['gvClass', 'gvSession'];

export const methods = {
  openClass(this: Portal, code: Code): void {
    this.setState(choiceOf(this, code));
    this.goPage('gvClass')();
  },

  /** A lesson of the open class, by its number or, without one, by its place in the catalogue. */
  openLesson(this: Portal, lesson: Partial<Pick<State, keyof typeof noSession>>): void {
    this.setState({ ...noSession, ...this.dropOpenedMaterials(), ...lesson });
    this.goPage('gvSession')();
  },

  openRecordFromSched(this: Portal, session: Row<Session> | null): void {
    if (!session?.classId || !Number(session.contentSessionNo)) return;
    const fromStart = { gvTab: 'content', gvStuQ: '', gvStuPage: 0, gvStuPick: '' } as const;
    this.setState({ ...choiceOf(this, session.classId), ...fromStart });
    this.openLesson(lessonOf(session));
  },
};

/** For `openLesson`: the lesson that this session teaches, whose records are to be tied to it. */
export function lessonOf(session: Row<Session>) {
  const { id } = session;
  return {
    gvSessionNo: Number(session.contentSessionNo),
    gvSessPick: id,
    gvSessWant: id,
    gvMakeupSid: globalThis.OEScheduleOps?.isMakeup(session) ? id : '',
  };
}

function choiceOf(page: Portal, gvClass: Code): Patch {
  const chosen = { gvClass, gvClassChosen: true };
  if (gvClass === page.state.gvClass) return chosen;
  const dialog = opens('asg', 'report', 'grade:')(page) ? page.droppedDialog() : {};
  return { ...noSession, ...dialog, ...page.dropOpenedMaterials(), ...chosen };
}

export function updated(page: Portal): void {
  if (!isLive(page)) return;
  const { gvClass, gvClassChosen, fbClasses, fbRosterClass } = page.state;
  page.ensureClasses([gvClass]);
  if (currentClass(page).id === '') {
    const first = fbClasses?.[0];
    if (first && !gvClassChosen) page.setState({ gvClass: classIdOf(first), gvClassChosen: true });
    return;
  }
  if (fbRosterClass === gvClass) page.wantClassRoster(gvClass);
  else page.loadClassRoster(gvClass);
  page.wantClassRecords(gvClass);
  page.wantMaterials(gvClass);
}

/** `gvClass` names a class before any is opened, so it counts as lost only when it was on screen or the user's. */
export function classesAllowed(page: Portal, allowed: readonly string[]): Dropped | undefined {
  const now = page.state;
  const ids = filled(now.fbClasses).map(classIdOf);
  const isOnScreen = now.page === 'gvClass' || now.page === 'gvSession';
  if (!now.gvClass || allowed.includes(now.gvClass) || !(isOnScreen || ids.includes(now.gvClass)))
    return undefined;
  const gvClass = ids.find((id) => allowed.includes(id)) ?? '';
  const left: Patch = isOnScreen ? { page: 'gvHome', ...page.droppedDialog() } : {};
  return { lost: now.gvClass, patch: { gvClass, ...noSession, ...left } };
}
