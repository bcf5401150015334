/*
 * Checks and normalises the form of a campus or a room before it is stored. Both validators pass
 * code and name through codeAndName, stop at the first fault with a refusal text, and otherwise
 * return the cleaned values with their comparison keys; id and status are not part of the result.
 * The room adds its campus, capacity and old names.
 */
import { numeric } from '../../common/number';
import { type Loose, list } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { Campus, Room } from '../../records';
import { codeKey, textKey, tidy } from './keys';

export const MAX_CODE = 24;
export const MAX_NAME = 80;
const MAX_ADDR = 200;
const MAX_LEGACY = 12;

export const STATUS: readonly Room['status'][] = ['active', 'inactive'];

/** The normalised form, or the text that says what to mend. */
export type Checked<Value> =
  | { readonly ok: true; readonly reason: ''; readonly value: Value }
  | { readonly ok: false; readonly reason: string; readonly value?: undefined };

export function refused(reason: string): Checked<never> {
  return { ok: false, reason };
}

export function cleanStatus(status: unknown): Room['status'] {
  // The match is exact, so 'closed' or a missing status becomes 'active'.
  return STATUS.find((known) => known === status) ?? 'active';
}

export function validateCampus(
  input: Loose<Campus> | null | undefined,
): Checked<Omit<Campus, 'id' | 'status'>> {
  const named = codeAndName(input, 'cơ sở');
  if (!named.ok) return named;
  const address = trimmed(input?.address);
  if (address.length > MAX_ADDR) return refused('Địa chỉ tối đa 200 ký tự.');
  return { ok: true, reason: '', value: { ...named.value, address } };
}

export function validateRoom(
  input: Loose<Room & { readonly legacyNames: unknown }> | null | undefined,
): Checked<Omit<Room, 'id' | 'status'>> {
  const campusId = trimmed(input?.campusId);
  if (!campusId) return refused('Chọn cơ sở của phòng.');
  const named = codeAndName(input, 'phòng');
  if (!named.ok) return named;
  // Blankness is tested on the text, not on the number: '' gives null for not known, but 0 becomes
  // '0', goes on as a number and is refused as below 1.
  const capacity = trimmed(input?.capacity) ? numeric(trimmed(input?.capacity)) : null;
  if (capacity !== null && !(Number.isInteger(capacity) && capacity >= 1 && capacity <= 1000))
    return refused('Sức chứa là số nguyên dương (để trống nếu chưa biết).');
  // Names become keys before the Set, so 'P.101' and ' p.101' count once towards the limit of 12.
  const legacyKeys = [...new Set(legacyNames(input?.legacyNames).map(textKey))].filter(Boolean);
  if (legacyKeys.length > MAX_LEGACY) return refused('Tối đa 12 tên ghi tay cũ cho một phòng.');
  return { ok: true, reason: '', value: { ...named.value, campusId, capacity, legacyKeys } };
}

/** The hand-typed names as a list, or as one text with lines or semicolons between them. */
function legacyNames(names: unknown): readonly unknown[] {
  // A line break of \r\n leaves a blank piece, which the caller filters out as an empty key.
  return Array.isArray(names) ? list(names) : text(names).split(/[\r\n;]/);
}

function codeAndName(
  input: Loose<Pick<Campus, 'code' | 'name'>> | null | undefined,
  what: string,
): Checked<Pick<Campus, 'code' | 'codeKey' | 'name' | 'nameKey'>> {
  const code = trimmed(input?.code);
  if (!code) return refused(`Nhập mã ${what}.`);
  if (code.length > MAX_CODE) return refused(`Mã ${what} tối đa 24 ký tự.`);
  // Measured after tidying, so surplus spaces do not count towards the 80.
  const name = tidy(input?.name);
  if (!name) return refused(`Nhập tên ${what}.`);
  if (name.length > MAX_NAME) return refused(`Tên ${what} tối đa 80 ký tự.`);
  return { ok: true, reason: '', value: { code, codeKey: codeKey(code), name, nameKey: textKey(name) } };
}
