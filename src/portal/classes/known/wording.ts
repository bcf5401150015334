import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { ClassPlace } from '../../../provider/contract';
import { reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';

const FORBIDDEN = /permission|denied/i;
/** A bare "internal" is all that the cloud's client says of a call whose answer never came. */
const UNREACHABLE = /failed to fetch|network|unavailable|deadline|timeout|^internal\b.*functions\/internal$/i;

export const methods = {
  /** Why an administrator's operation failed. The server's own sentences pass; codes become plain words. */
  staffOpNotice(error: unknown, fallback = 'Không thực hiện được.'): string {
    const { code, message } = fields(error);
    const cause = `${text(message)} ${text(code)}`;
    const isForbidden = FORBIDDEN.test(cause);
    const isUnreachable = UNREACHABLE.test(cause);
    const said = reasonOf(error, '');
    if (said && !(isForbidden || isUnreachable || /internal/i.test(cause))) return said;

    console.warn('[thao tác quản trị]', text(code) || text(message));
    if (isForbidden) return 'Tài khoản này không có quyền làm thao tác này.';
    return fallback + (isUnreachable ? ' Mất kết nối tới máy chủ — kiểm tra mạng rồi thử lại.' : '');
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
