import type { CallHandlers, ClassEditInput, DataOperations, NewClassInput, WriteName } from '../../contract';
import type { Core } from './core';
import { refusal } from './failure';

/** The writes of the centre's server that have an offline operation to stand in for them. */
export function writeCalls(core: Core) {
  /** The server has no such functions, and no page asks for them. */
  const offlineOnly = {
    classCreate: (input: NewClassInput) => core.call('createClass', input),
    classUpdate: (input: ClassEditInput) => core.call('updateClass', input),
  };

  const calls: Partial<CallHandlers<WriteName>> = {
    ...offlineOnly,
    sessionCreate: (input) => core.call('sessionCreate', input),
    sessionMove: (input) => core.call('sessionMove', input),
    sessionCancel: (input) => core.call('sessionCancel', input),
    sessionMakeup: (input) => core.call('sessionMakeup', input),
    peopleUpsert: (input) => core.call('peopleUpsert', input),
  };

  return {
    async callTrustedOp(name, payload) {
      const call = Object.hasOwn(calls, name) ? calls[name] : undefined;
      if (!call) throw refusal(`Thao tác ${name} chưa mô phỏng; không gửi lên hệ thống thật.`);
      return call({ ...payload });
    },
  } satisfies Partial<DataOperations>;
}
