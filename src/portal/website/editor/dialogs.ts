import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { Dialogs } from '../../portal';

export const dialogs: Dialogs<'site'> = {
  site: {
    title: ({ state: { siteEdit } }) => (siteEdit?.isNew ? 'Thêm nội dung website' : 'Sửa nội dung website'),
    lead: ({ state: { siteEdit } }) => text(entryOf(globalThis.OESiteContent?.TYPES, siteEdit?.type)?.label),
    size: 'l',
    kicker: 'Nội dung website',
  },
};
