import type { Patch, Portal } from '../portal';

/** Request counters: an answer that belongs to an earlier number changes nothing. `load.ts` takes and checks them. */
export const fields = {
  /** Rises with every change of who is signed in, and when their account closes or opens again. */
  _actorReq: 0,
  /** Rises with every new user, child and start of the portal's data. */
  _req: 0,
  /**
   * Rises when all that was read until then is to be read again: the classes in view have become others, or the user has
   * come to a page or back to the window. See `readNow`.
   */
  _staleReq: 0,
};

export const methods = {
  /** Another user, or none, is signed in. Answers what the state falls back to; the caller sets it. */
  dropPrivilegedLoads(this: Portal): Patch {
    this.stopWatches();
    return this.dropRecords();
  },

  /** The same for a user who stays: nothing of a record, and no refusal, is kept. */
  dropRecords(this: Portal): Patch {
    this._actorReq += 1;
    this._req += 1;
    this._schedClassIds = '';
    // A host may serve rules that clear more. For what a feature declares, its own first value holds.
    const byRules: object | undefined = globalThis.OEAuthSession?.privilegedUiPatch();
    return { ...byRules, ...this.droppedDialog(), ...this.forgetActor() };
  },

  /** The learner or child in view has changed, or a class was lost: what is still loading must not come back. */
  invalidateChildLoads(this: Portal): void {
    this._req += 1;
    this.askFeatures(({ loadsOutdated }) => loadsOutdated?.(this));
  },
};
