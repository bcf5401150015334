import type { Loose } from '../../common/record';
import { collapsed, fold, trimmed } from '../../common/text';
import type { Room, Session } from '../../records';

/** Where a session or a class takes place: a room of the catalogue, or on older records a hand-typed text. */
type Place = Loose<Pick<Session, 'roomId' | 'room' | 'campusLabel'>>;

/** Two names with one text key are the same name. */
export function textKey(value: unknown): string {
  return fold(value).replace(/\s+/g, ' ');
}

/** Codes are the same however they are spaced: "P 101" is "p101". */
export function codeKey(value: unknown): string {
  return textKey(value).replaceAll(' ', '');
}

export function roomKey(place: Place | null | undefined): string {
  if (place?.roomId) return `id:${place.roomId}`;
  const typed = textKey(place?.room);
  return typed && `txt:${typed}`;
}

/**
 * `same`: one room, so two sessions in it clash. `review`: an administrator has to compare them. Names are never
 * matched by guessing: a hand-typed text is a catalogue room only where that room alone declares it.
 */
export function roomRelation(
  a: Place | null | undefined,
  b: Place | null | undefined,
  legacyOf?: ((roomId: Room['id']) => readonly string[] | null | undefined) | null,
  aliasCount?: ((key: string) => number) | null,
): 'same' | 'review' | '' {
  const keys = [roomKey(a), roomKey(b)] as const;
  if (!keys[0] || !keys[1]) return '';
  if (keys[0] === keys[1]) return 'same';
  const roomId = keys.find((key) => key.startsWith('id:'))?.slice(3);
  const typed = keys.find((key) => key.startsWith('txt:'))?.slice(4);
  if (roomId === undefined || typed === undefined) return '';
  const declared = legacyOf?.(roomId)?.includes(typed) ?? false;
  return declared && (aliasCount?.(typed) ?? 1) === 1 ? 'same' : 'review';
}

export function placeLabel(place: Place | null | undefined): string {
  const room = trimmed(place?.room);
  if (!place?.roomId) return room && `${room} (ghi tay, chưa gắn danh mục)`;
  const campus = trimmed(place.campusLabel);
  return (campus && `${campus} · `) + (room || 'Phòng');
}

/** Without white space at the ends, and single blanks inside. */
export function tidy(value: unknown): string {
  return collapsed(value);
}
