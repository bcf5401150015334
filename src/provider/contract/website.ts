import type { SiteContent } from '../../records';
import type { Retryable, Row } from './shapes';

/** An item of the website, kept under `<type>__<key>`. */
export type SiteItemInput = Pick<SiteContent, 'type' | 'key' | 'data'> &
  Partial<Pick<SiteContent, 'status' | 'order'>> &
  Retryable &
  Readonly<{
    /** It overlays an item that the website brings along, which is hidden while this one is not published. */
    builtin?: boolean;
  }>;

/** A notice as the phone's editor writes it. The phone takes only these, the cloud none. */
export type SiteNoticeInput = Pick<SiteContent, 'status'> &
  Readonly<{ id?: SiteContent['id']; title: string; body: string; kind?: string }>;

export interface WebsiteOperations {
  /** Needs no sign-in. */
  publicSiteContent(): Promise<Row<SiteContent>[]>;
  adminSiteContent(): Promise<Row<SiteContent>[]>;
  /** The cloud answers `id` and `status` alone. */
  saveSiteContent(input: SiteItemInput | SiteNoticeInput): Promise<Row<SiteContent>>;
  /** Only in the cloud. Visitors can read the `url` once the item is published. */
  uploadSiteImage(
    type: SiteContent['type'],
    key: SiteContent['key'],
    file: File,
  ): Promise<{ readonly url: string; readonly path: string }>;
  /** Only in the cloud: an object URL of an upload that is not public yet. */
  siteImageBlob(url: string): Promise<string>;
}
