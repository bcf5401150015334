import type { DataOperations, SignedUser } from '../../contract';
import type { Core } from '../core/core';

/**
 * The child that a parent looked at last on this device. It outlives the sign-out and goes before the choice in the
 * parent's account. Only a convenience: a device that can't keep it never stands in the way.
 */
export class ChildView {
  private readonly core: Core;

  constructor(core: Core) {
    this.core = core;
  }

  private keyOf(parentUid: string): string {
    return `${this.core.settings.accountKey}-child:${parentUid}`;
  }

  private recall(parentUid: string): string {
    try {
      return this.core.environment.device.read(this.keyOf(parentUid)) ?? '';
    } catch {
      return '';
    }
  }

  /** An empty `childUid` clears the choice. */
  rememberChildView(parentUid: string, childUid: string): void {
    const { device } = this.core.environment;
    try {
      if (childUid) device.write(this.keyOf(parentUid), childUid);
      else device.remove(this.keyOf(parentUid));
    } catch {
      // The choice then lasts until the page closes.
    }
  }

  /** Lets the signed parent go on with the remembered child, if it still is theirs. */
  restoreChildView(user: SignedUser): void {
    if (user.role !== 'ph') return;
    const children = this.core.rights.childIds();
    const remembered = this.recall(user.uid);
    if (children.includes(remembered)) {
      Object.assign(user, { selectedStudentUid: remembered });
      return;
    }
    if (remembered) this.rememberChildView(user.uid, '');
    if (!children.includes(user.selectedStudentUid ?? '')) leaveChild(user);
  }

  operations(former: DataOperations) {
    return {
      selectChild: async (studentUid) => {
        const parentUid = this.core.state.user?.uid ?? '';
        await former.selectChild(studentUid);
        this.rememberChildView(parentUid, studentUid);
      },
    } satisfies Partial<DataOperations>;
  }
}

export function leaveChild(user: SignedUser): void {
  Reflect.deleteProperty(user, 'selectedStudentUid');
}
