import { openingType } from '../../../common/file-types';
import type { Still } from '../../contract';

/** The object URLs of the files that the signed-in account has opened. */
export class OpenFiles {
  /** Rises whenever they are all dropped. */
  epoch = 0;
  /** Whose they are. */
  uid = '';
  private readonly urls = new Set<string>();

  /** Such a URL belongs to the page's origin, so a stored type that could run there is never given to it. */
  remember = (bytes: BlobPart, contentType: unknown): string => {
    const url = URL.createObjectURL(new Blob([bytes], { type: openingType(contentType) }));
    this.urls.add(url);
    return url;
  };

  revoke = (url: string): void => {
    if (!url) return;
    this.urls.delete(url);
    URL.revokeObjectURL(url);
  };

  drop(): void {
    for (const url of [...this.urls]) this.revoke(url);
    this.epoch += 1;
  }

  /** True for as long as a file that is asked for now may still be shown. */
  scope(still?: Still): Still {
    const { epoch, uid } = this;
    return () => this.epoch === epoch && this.uid === uid && (!still || still());
  }
}
