/** The one handed-in file that the page holds, for the teacher who grades it or the learner who sent it. */
import type { Row } from '../../../provider/contract';
import type { Submission } from '../../../records';
import { begin } from '../../kit/load';
import type { DialogKind, Patch, Portal } from '../../portal';

export const state = {
  /** The submission and the version of it that the rest is about. */
  submittedFileKey: '',
  submittedFileBusy: false,
  submittedFileHref: '',
  submittedFileError: '',
};

export const fields = { _submittedFileReq: 0 };

export const methods = {
  /** The caller sets the answer. */
  clearSubmissionFile(this: Portal): Patch {
    this._submittedFileReq += 1;
    if (this.state.submittedFileHref) globalThis.OEAuth?.revokeOpenBlob(this.state.submittedFileHref);
    return state;
  },

  /** How the file of one version of a submission stands, and the way to fetch it; null when that has none. */
  workFile(this: Portal, version: Row<Submission>, current: Row<Submission>, failure: string) {
    if (!version.storagePath) return null;
    const key = `${current.id}:${version.version}`;
    const held = this.state.submittedFileKey === key ? this.state : state;
    return {
      isLoading: held.submittedFileBusy,
      isOff: this.state.submittedFileBusy,
      href: held.submittedFileHref,
      error: held.submittedFileError,
      open: () => openSubmittedFile(this, version, key, failure),
    };
  },
};

async function openSubmittedFile(
  page: Portal,
  version: Row<Submission>,
  submittedFileKey: string,
  failure: string,
): Promise<void> {
  const provider = globalThis.OEAuth;
  if (!provider || page.state.submittedFileBusy) return;
  page.setState({ ...page.clearSubmissionFile(), submittedFileKey, submittedFileBusy: true });
  const still = begin(page, '_submittedFileReq');
  try {
    const { href } = await provider.data.openSubmissionFile(version);
    if (still()) page.setState({ submittedFileBusy: false, submittedFileHref: href });
    else provider.revokeOpenBlob(href);
  } catch {
    if (still()) page.setState({ submittedFileBusy: false, submittedFileError: failure });
  }
}

/** A change of page, class or rights closes the dialog too, so this is the one place to let go of the file. */
export function dialogClosed(page: Portal, kind: DialogKind): Patch | undefined {
  return kind === 'grade:' || kind === 'submission:' ? page.clearSubmissionFile() : undefined;
}
