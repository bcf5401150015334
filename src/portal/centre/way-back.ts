/** The ways from a to-do list, a report or the change log to where the matter is settled, and the way back. */
import type { Row } from '../../provider/contract';
import type { Assignment, ClassRecord, Session } from '../../records';
import type { Portal } from '../portal';

export const state = {
  /** Set while an administrator looks after an entry of the home page's to-do lists on another page. */
  workBack: false,
};

export const methods = {
  /** The class pages use these ways too, and have their own way back. */
  leaveForWork(this: Portal): void {
    const isFromClass = this.state.page === 'adminClass' || this.state.page === 'adminClasses';
    if (!isFromClass) this.setState({ workBack: true });
  },

  openWorkSession(this: Portal, session: Row<Session>): void {
    this.leaveForWork();
    this.setState({ schedAnchor: session.date ?? '' });
    this.goPage('adminSchedule')();
    this.forceUpdate(() => this.moChiTietBuoi(session));
  },

  openWorkClass(this: Portal, { code, id }: Pick<Row<ClassRecord>, 'code' | 'id'>): void {
    this.leaveForWork();
    this.goPage('adminClasses')();
    this.forceUpdate(() => this.openClassForm(code || id));
  },

  openWorkClassPortal(this: Portal, classId: ClassRecord['code']): void {
    this.leaveForWork();
    this.openClass(classId);
  },

  openWorkGrade(this: Portal, classId: ClassRecord['code'], assignmentId: Assignment['id']): void {
    this.openWorkClassPortal(classId);
    this.forceUpdate(() => this.openAssignmentSubmissions(assignmentId));
  },
};

export const shows = (page: Portal): boolean => page.state.workBack;

/** On a phone the lists stand three screens below the top of the home page. */
function revealWork(page: Portal): void {
  const work = document.getElementById('oe-admin-work');
  work?.scrollIntoView({ block: 'start', behavior: 'instant' });
  page.focusNew(work);
}

export function bindings(page: Portal) {
  return {
    workBackOn: page.state.page !== 'adminHome' && page.isAdminNow(),
    onWorkBack: () => {
      page.setState({ workBack: false });
      page._isConflictScopeNew = false;
      page.goPage('adminHome')();
      page.forceUpdate(() => requestAnimationFrame(() => revealWork(page)));
    },
  };
}
