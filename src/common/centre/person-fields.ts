import type { Person } from '../../records';
import { fold, text, trimmed } from '../text';

/** What the office types into a person's record: every field but those that the system keeps itself. */
export type PersonField = Exclude<
  keyof Person,
  'id' | 'kind' | 'nameNoMark' | 'code' | 'authUid' | 'archived' | 'byUid'
>;

interface Rule<Field extends PersonField> {
  readonly faults: (typed: unknown) => readonly string[];
  readonly stored: (typed: unknown) => Required<Pick<Person, Field>> & Partial<Person>;
}

export const NAME_MAX = 80;

export function normalizePhone(raw: unknown): string {
  return text(raw).replace(/[\s.()-]/g, '');
}

/**
 * The form, the rule and every provider follow this table. A new field comes last, since the server knows a retry by
 * the fields in their order.
 */
export const personFields: { readonly [Field in PersonField]-?: Rule<Field> } = {
  name: {
    faults(name) {
      if (!trimmed(name)) return ['Thiếu họ tên'];
      return trimmed(name).length > NAME_MAX ? [`Họ tên dài quá ${NAME_MAX} ký tự`] : [];
    },
    stored: (name) => ({ name: trimmed(name), nameNoMark: fold(name) }),
  },
  phone: {
    faults: (phone) =>
      /^(0[0-9]{9,10})?$/.test(normalizePhone(phone))
        ? []
        : ['Số điện thoại không hợp lệ (để trống hoặc 10–11 số, bắt đầu bằng 0)'],
    stored: (phone) => ({ phone: normalizePhone(phone) }),
  },
};
