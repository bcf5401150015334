/*
 * Opens materials, certificates and submitted files through one routine: a guard tells if the file
 * is still allowed, the bytes are read under it, and the result carries `revalidate`, which asks
 * the same guard again. A material that is a link takes another way and has no bytes to read.
 */
import type { Unread } from '../../../common/record';
import type { DataOperations, DemoSync, FileFacts, OpenedFile } from '../../contract';
import type { Core } from '../core/core';
import { fileBlob, openingGuard, refuseChangedContext } from '../files/files';
import { currentMaterial, openableCertificate, openableMaterial, submissionFile } from '../files/openable';
import { openLink } from './links';

/** Opens files that the viewer can give up while they load, and check again while they show. */
export function phoneFiles(core: Core, sync: DemoSync) {
  const open = async (
    resolve: () => Unread | undefined,
    still?: () => boolean,
    signal?: AbortSignal,
  ): Promise<OpenedFile & FileFacts> => {
    const allowed = openingGuard(core, resolve, still);
    // The signal goes first, so an opening that was given up ends as cancelled even if the right
    // to the file is gone too.
    const check = () => {
      refuseAborted(signal);
      return allowed();
    };
    const opened = await fileBlob(core, check, signal).catch((error) => {
      // A cancelled read fails with a message that can be shown, in place of the browser's.
      refuseAborted(signal);
      throw error;
    });
    return {
      ...opened,
      // Answers true or throws; it never gives false.
      async revalidate(newSignal, newStill) {
        const recheck = () => {
          refuseAborted(newSignal);
          // This looks at the signal of the opening as well, so once that is aborted a new signal
          // doesn't help.
          check();
          refuseChangedContext(newStill);
        };
        recheck();
        // The rights or the record may change during the wait, so the whole check runs again after
        // it. The pass before it spares the refresh for a file that is already refused.
        if (sync.refreshFileScope) {
          await sync.refreshFileScope();
          recheck();
        }
        return true;
      },
    };
  };

  return {
    async openMaterial({ id, signal }, still) {
      if (currentMaterial(core, id)?.sourceType === 'url') return openLink(core, id, still);
      const given = signal instanceof AbortSignal ? signal : undefined;
      return open(() => openableMaterial(core, id), still, given);
    },
    openCertificate: async ({ id }) => open(() => openableCertificate(core, id)),
    openSubmissionFile: async (request) => open(() => submissionFile(core, request)),
  } satisfies Partial<DataOperations>;
}

function refuseAborted(signal: AbortSignal | null | undefined): void {
  if (!signal?.aborted) return;
  const error = new Error('Đã hủy mở học liệu.');
  error.name = 'AbortError';
  throw error;
}
