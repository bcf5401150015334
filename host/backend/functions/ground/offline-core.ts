import type { DataOperations, SignedUser } from '../../../../src/provider/contract';
import { anonymous, Core } from '../../../../src/provider/local/core/core';
import type { Environment } from '../../../../src/provider/local/core/environment';
import { offlineProvider } from '../../../../src/provider/local/provider';
import * as OEAdminWork from '../../../../src/rules/centre/work';
import * as OECertOps from '../../../../src/rules/certificates';
import * as OEProgressOps from '../../../../src/rules/progress';
import * as OEScheduleOps from '../../../../src/rules/schedule';
import type { Files } from '../../store/files';
import type { Draft } from './draft';

function browserOnly(): never {
  throw new TypeError('Only a browser can do that.');
}

/** The offline provider's core over one call's draft, with the caller signed in. */
export function offlineCore(draft: Draft, files: Files, user: SignedUser, nowMs: number): Core<Draft> {
  const environment: Environment = {
    rules: { OEAdminWork, OECertOps, OEProgressOps, OEScheduleOps },
    files: {
      async read(path) {
        const file = files.get(path);
        return file && new Blob([new Uint8Array(file.bytes)], { type: file.contentType });
      },
      async write(path, blob) {
        draft.newFiles.push({
          path,
          bytes: new Uint8Array(await blob.arrayBuffer()),
          contentType: blob.type,
        });
      },
      // Asked for only when a write fails, and then nothing of the draft is kept.
      async remove() {},
    },
    now: () => nowMs,
    random: Math.random,
    announce() {},
    device: { read: browserOnly, write: browserOnly, remove: browserOnly },
    urls: { create: browserOnly, revoke: browserOnly },
    fetchFile: browserOnly,
  };
  const core = new Core(draft, {}, environment, { accountKey: '' });
  core.state = { ...anonymous, status: 'signed', user };
  return core;
}

/** Runs an operation of the offline provider, which checks its arguments itself. It knows nothing of teachers' terms. */
export function offline<Name extends keyof DataOperations>(
  core: Core,
  name: Name,
  ...given: readonly unknown[]
): ReturnType<DataOperations[Name]> {
  return Reflect.apply(offlineProvider(core).data[name], undefined, given);
}
