import type { Row } from '../../../provider/contract';
import type { ClassRecord } from '../../../records';
import type { Patch, Portal } from '../../portal';
import { classIdOf } from './class-rows';

/** The classes that the page last held, one a line. */
export const fields = { _heldClassIds: '' };

export const methods = {
  /** The classes of the user, or of the child that has come into view, are known. `patch` is set in the same render. */
  showClasses(this: Portal, fbClasses: readonly Row<ClassRecord>[], patch?: Patch): void {
    this.setState({ ...patch, fbClasses }, () =>
      this.askFeatures(({ classesLoaded }) => classesLoaded?.(this)),
    );
  },
};

/** They change by several ways. Whichever it was, the screens that stand after this one read again what they want. */
export function updated(page: Portal): void {
  const classes = page.state.fbClasses?.map(classIdOf);
  const held = classes?.toSorted().join('\n') ?? '';
  if (held === page._heldClassIds) return;
  page._heldClassIds = held;
  page._staleReq += 1;
  if (classes) page.askFeatures(({ classesChanged }) => classesChanged?.(page, classes));
}
