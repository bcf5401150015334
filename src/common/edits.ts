/** A press stores what its screen shows. What has changed under it is shown first, and nothing is written until then. */
import { fields } from './record';

/** Whether two forms, or two of their fields, say the same. Many writers take off the spaces around a text. */
export function isSame(one: unknown, other: unknown): boolean {
  const said = (value: unknown) =>
    JSON.stringify(value, (_, part: unknown) => (typeof part === 'string' ? part.trim() : part));
  return said(one) === said(other);
}

/** Fields of a record as it stands now that say nothing of what its person knows already. */
export function newsIn<Fields extends object>(
  stored: Partial<Fields>,
  ...known: readonly Partial<Fields>[]
): (keyof Fields)[] {
  const names: (keyof Fields)[] = [];
  for (const name in stored)
    if (!known.some((fields) => isSame(fields[name] ?? '', stored[name] ?? ''))) names.push(name);
  return names;
}

/** Something that the record says by now, and the screen did not. */
export interface Change {
  /** The field's label. */
  readonly label: string;
  /** What stands there now, in the words that the screen would show. */
  readonly stored: string;
}

/** Refuses a press once. The screen shows by then what it tells of, so the next press counts. */
export function changedMeanwhile(changes: readonly Change[]): Error {
  const rows = changes.map(({ label, stored }) => `• ${label}: ${stored ? `“${stored}”` : '(để trống)'}`);
  const message = [
    'Chưa lưu: từ lúc bạn mở, người khác đã đổi nội dung này. Đang lưu trên hệ thống:',
    ...rows,
    'Màn hình đã hiện phần mới, nội dung bạn nhập (nếu có) vẫn còn. Xem lại rồi bấm lần nữa.',
  ].join('\n');
  return Object.assign(new Error(message), { code: 'edited-meanwhile' });
}

export const isChangedMeanwhile = (error: unknown): boolean => fields(error).code === 'edited-meanwhile';
