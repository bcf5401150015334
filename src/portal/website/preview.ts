import { fields as fieldsOf, filled } from '../../common/record';
import type { Row } from '../../provider/contract';
import type { SiteContent } from '../../records';
import type { Portal } from '../portal';

interface State {
  /** All records of the website, for administrators; null while a load is due. */
  readonly siteAdminDocs: readonly Row<SiteContent>[] | null;
}

export const state: State = { siteAdminDocs: null };

interface Fields {
  /** By the address of a stored picture: where it can be read on this device, `loading` or `failed`. */
  _sitePictures: Map<string, string>;
}

export const fields: Fields = { _sitePictures: new Map() };

export const methods = {
  /** The unpublished record that an administrator is looking at on the public pages, as if it were published. */
  previewedRecord(this: Portal): Row<SiteContent> | undefined {
    const { type, key } = fieldsOf(this.state.sitePreview);
    // A notice written on the phone has neither.
    if (!type) return undefined;
    return filled(this.state.siteAdminDocs).find((row) => row.type === type && row.key === key);
  },

  /**
   * Pictures of unpublished records open for administrators only, so the preview fetches them. Empty until one has come,
   * and after a failure.
   */
  sitePreviewBlob(this: Portal, address: string): string {
    if (!address || address.startsWith('./assets/')) return address;
    const known = this._sitePictures.get(address);
    if (known) return known === 'loading' || known === 'failed' ? '' : known;
    const data = globalThis.OEAuth?.data;
    if (data?.siteImageBlob) fetchPicture(this, address, data.siteImageBlob(address));
    return '';
  },
};

async function fetchPicture(page: Portal, address: string, answer: Promise<string>): Promise<void> {
  const pictures = page._sitePictures;
  pictures.set(address, 'loading');
  pictures.set(address, await answer.catch(() => 'failed'));
  page.forceUpdate();
}

/** The provider takes the fetched pictures back when another user signs in. */
export function actorChanged(page: Portal): undefined {
  page._sitePictures = new Map();
}
