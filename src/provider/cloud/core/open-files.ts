import { openingType } from '../../../common/file-types';
import type { Still } from '../../contract';

/** The object URLs of the files that the signed-in account has opened. */
export class OpenFiles {
  /** Rises whenever they are all dropped. */
  openBlobEpoch = 0;
  /** Whose they are. */
  openBlobUid = '';
  private readonly urls = new Set<string>();

  /** Such a URL belongs to the page's origin, so a stored type that could run there is never given to it. */
  rememberBlob = (bytes: BlobPart, contentType: unknown): string => {
    const url = URL.createObjectURL(new Blob([bytes], { type: openingType(contentType) }));
    this.urls.add(url);
    return url;
  };

  revokeBlob = (url: string): void => {
    if (!url) return;
    this.urls.delete(url);
    URL.revokeObjectURL(url);
  };

  dropOpenBlobs(): void {
    for (const url of [...this.urls]) this.revokeBlob(url);
    this.openBlobEpoch += 1;
  }

  /** True for as long as a file that is asked for now may still be shown. */
  scope(still?: Still): Still {
    const { openBlobEpoch: epoch, openBlobUid: uid } = this;
    return () => this.openBlobEpoch === epoch && this.openBlobUid === uid && (!still || still());
  }
}
