/** What a form that edits a stored record may write, when somebody else may have changed that record meanwhile. */
import { fields, mapped } from './record';

export interface Edits<Fields extends object> {
  /** What was typed, and where nobody typed what is stored now. */
  readonly merged: Fields;
  /** The fields that the person changed. */
  readonly changed: readonly (keyof Fields)[];
  /** Those that somebody else has changed too, to something different. */
  readonly clashes: readonly (keyof Fields)[];
}

/** Whether two forms, or two of their fields, say the same. Many writers take off the spaces around a text. */
export function isSame(one: unknown, other: unknown): boolean {
  const said = (value: unknown) =>
    JSON.stringify(value, (_, part: unknown) => (typeof part === 'string' ? part.trim() : part));
  return said(one) === said(other);
}

/** Three states of the same fields, as plain data: as the form was filled, as it reads now, and as the record stands now. */
export function editsOf<Fields extends object>(filled: Fields, typed: Fields, stored: Fields): Edits<Fields>;
export function editsOf(
  filled: Readonly<Record<string, unknown>>,
  typed: Readonly<Record<string, unknown>>,
  stored: Readonly<Record<string, unknown>>,
): Edits<Readonly<Record<string, unknown>>> {
  const changed = Object.keys(typed).filter((name) => !isSame(typed[name], filled[name]));
  return {
    merged: mapped(typed, (value, name) => (changed.includes(name) ? value : stored[name])),
    changed,
    clashes: changed.filter(
      (name) => !isSame(stored[name], filled[name]) && !isSame(stored[name], typed[name]),
    ),
  };
}

export interface Clash {
  /** The field's label. */
  readonly label: string;
  /** What stands there now, in the words that the form would show. */
  readonly stored: string;
}

/** Refuses a save whose fields somebody else has changed too. What was typed stays; saved again, it counts. */
export function editedMeanwhile(clashes: readonly Clash[]): Error {
  const rows = clashes.map(({ label, stored }) => `• ${label}: ${stored ? `“${stored}”` : '(để trống)'}`);
  const message = [
    'Chưa lưu: trong lúc bạn sửa, người khác đã đổi nội dung này. Đang lưu trên hệ thống:',
    ...rows,
    'Nội dung bạn nhập vẫn còn trong biểu mẫu. Bấm lưu lần nữa để giữ nội dung của bạn, hoặc sửa lại trước khi lưu.',
  ].join('\n');
  return Object.assign(new Error(message), { code: 'edited-meanwhile' });
}

export const isEditedMeanwhile = (error: unknown): boolean => fields(error).code === 'edited-meanwhile';
