import { isUnsure, unconfirmed } from '../../../common/outcome';
import { text } from '../../../common/text';
import type { ClassPlace } from '../../../provider/contract';
import { reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';

export const methods = {
  /** Why an administrator's write failed. After a lost answer it may be stored all the same, and nothing else is said. */
  staffOpNotice(error: unknown, fallback = 'Không thực hiện được.'): string {
    return reasonOf(isUnsure(error) ? unconfirmed(error) : error, fallback);
  },

  /** Where a class or a session takes place. */
  placeShort(place: ClassPlace | null | undefined): string {
    if (!place?.roomId) return text(place?.room);
    return [place.campusLabel, place.room || 'Phòng'].filter(Boolean).join(' · ');
  },

  /** The same after the word for room, which many rooms have in their own name already. */
  roomLabel(this: Portal, place: ClassPlace | null | undefined): string {
    const short = this.placeShort(place);
    return short && (/phòng/i.test(short) ? short : `Phòng ${short}`);
  },

  /** The same, saying so where the room was typed by hand. */
  placeLong(this: Portal, place: ClassPlace | null | undefined): string {
    return globalThis.OECatalog?.placeLabel?.(place) ?? this.placeShort(place);
  },
};
