import type { Portal } from '../portal';

/** What a frame for a picture needs; credit and link belong to a picture that is there. */
export interface SitePicture {
  readonly image: string;
  readonly alt: string;
  readonly credit: string;
  readonly creditHref: string;
}

export const methods = {
  /** The picture for a place on the website, such as `eco-hero`. */
  sitePicture(this: Portal, key: string): SitePicture {
    const found = this.siteView().PAGEIMGS.find((picture) => picture.key === key);
    const { image = '', alt = '' } = found ?? {};
    return {
      image,
      alt,
      credit: (image && found?.credit) || '',
      creditHref: (image && found?.creditHref) || '',
    };
  },

  /**
   * The same for one of several pages: without a picture, a notebook with its name. A programme or set without a place
   * of its own borrows the first one's.
   */
  siteEntryPicture(this: Portal, group: 'course' | 'docset', key: string, name = ''): SitePicture {
    const own = `${group}-${key}`;
    const isKnown = this.siteView().PAGEIMGS.some((picture) => picture.key === own);
    const picture = this.sitePicture(isKnown ? own : `${group}-kinder`);
    return picture.image ? picture : { ...picture, alt: name };
  },
};
