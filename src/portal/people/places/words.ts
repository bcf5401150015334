import type { PlaceKind, PlaceRow } from '../../../provider/contract';

export const placeWord = (kind: PlaceKind | undefined): string => (kind === 'room' ? 'phòng' : 'cơ sở');

export const isStopped = ({ status }: PlaceRow): boolean => status === 'inactive';

export const statusWord = (place: PlaceRow): string => (isStopped(place) ? 'Ngừng dùng' : 'Đang dùng');

export const campusLabel = ({ name, code }: PlaceRow): string => `${name} (${code})`;
