import type { Portal, PortalState } from '../portal';

/** Request counters: an answer that belongs to an earlier number changes nothing. `load.ts` takes and checks them. */
export const fields = {
  /** Rises with every change of who is signed in, and with nothing else. */
  _actorReq: 0,
  /** Rises with every new user, child and start of the portal's data. */
  _req: 0,
  _opsReq: 0,
  _workReq: 0,
  _subReq: 0,
  _schedReq: 0,
  _sessReq: 0,
  _rosterReq: 0,
  _rosterEpoch: 0,
  _lmsViewReq: 0,
  _adminOpsReq: 0,
  _matReq: 0,
  _matCountReq: 0,
  _waitMatReq: 0,
  _matMetaReq: 0,
  _certLearnReq: 0,
};

const forChild = ['_req', '_opsReq', '_workReq', '_schedReq', '_rosterReq', '_certLearnReq'] as const;

export const methods = {
  /** Another user, or none, is signed in. Answers what the state falls back to; the caller sets it. */
  dropPrivilegedLoads(this: Portal): Partial<PortalState> {
    for (const counter of Object.keys(fields)) if (isCounter(counter)) this[counter] += 1;
    globalThis.OEMatCtx?.invalidate(this);
    this.dropSessionContent();
    this._schedClassIds = '';
    this.stopWatches();
    const cleared = globalThis.OEAuthSession?.privilegedUiPatch() ?? clearedWithoutRules;
    return { ...this.droppedDialog(), ...cleared, ...this.forgetActor() };
  },

  /** The learner or child in view has changed, or a class was lost: what is still loading must not come back. */
  invalidateChildLoads(this: Portal): void {
    for (const counter of forChild) this[counter] += 1;
    globalThis.OEMatCtx?.invalidate(this);
    this.dropSessionContent();
    this.certCloseView();
    this.forgetChild();
  },
};

const isCounter = (name: string): name is keyof typeof fields => Object.hasOwn(fields, name);

const clearedWithoutRules = {
  modal: '',
  modalDirty: false,
  modalAsk: false,
  schedPick: null,
  schedEdit: null,
  fbUsers: null,
  fbSessions: null,
  fbPeople: null,
  fbAdminOps: null,
};

type Members = typeof fields & typeof methods;
declare module '../portal' {
  interface PortalMembers extends Members {}
}
