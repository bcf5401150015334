/*
 * Checks the contact values and the confirmations that arrive as untyped editor data, against two
 * fixed tables. For contact data there are two readings of the same table: one names the first
 * malformed value so that saving can be refused with a message, the other silently keeps just the
 * values that pass. Both trim before matching, so they agree on what is well formed. Confirmations
 * are rebuilt key by key from their own table, so unknown keys never get through.
 */
import { fields, isRecord } from '../../../common/record';
import { text, trimmed } from '../../../common/text';

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
const LINK = /^https:\/\/\S{4,200}$/;

/** The contact values that the website shows once their fact is confirmed. */
export const CONTACT: readonly (readonly [key: string, label: string, pattern: RegExp])[] = [
  ['hotlineDisplay', 'Hotline (cách hiển thị)', /^[\d .+()-]{6,20}$/],
  ['hotlineTel', 'Số gọi khi bấm (chỉ chữ số)', /^\+?\d{6,15}$/],
  ['hotlineHours', 'Giờ làm việc', /^.{1,40}$/],
  ['email', 'Email tư vấn', EMAIL],
  ['partnerEmail', 'Email đối tác', EMAIL],
  ['talentEmail', 'Email tuyển dụng', EMAIL],
  ['hq', 'Địa chỉ trụ sở', /^.{5,200}$/],
  ['zalo', 'Link Zalo', LINK],
  ['facebook', 'Link Facebook', LINK],
  ['instagram', 'Link Instagram', LINK],
  ['youtube', 'Link YouTube', LINK],
  ['tiktok', 'Link TikTok', LINK],
];

/**
 * What the centre may confirm in the editor. The receiver of the website's forms (`intake`) is missing on purpose: no
 * stored flag can open the forms.
 */
export const FACTS: readonly (readonly [key: string, label: string])[] = [
  ['hotline', 'Hotline & giờ làm việc'],
  ['email', 'Email tư vấn'],
  ['partnerEmail', 'Email đối tác'],
  ['talentEmail', 'Email tuyển dụng'],
  ['hq', 'Địa chỉ trụ sở'],
  ['zalo', 'Zalo'],
  ['social', 'Mạng xã hội'],
  ['campuses', 'Danh sách cơ sở có sẵn'],
  ['prices', 'Học phí niêm yết'],
  ['promos', 'Ưu đãi có sẵn'],
  ['includedExtras', 'Quyền lợi đi kèm học phí'],
  ['partners', 'Đối tác trường học'],
  ['stats', 'Số liệu tổng (học viên, cơ sở…)'],
  ['history', 'Mốc lịch sử'],
  ['jobs', 'Tuyển dụng có sẵn (lương, phúc lợi)'],
  ['newsEvents', 'Tin sự kiện có sẵn'],
  ['callback', 'Cam kết gọi lại'],
  ['classSize', 'Sĩ số tối đa'],
  ['teachers', 'Thông tin đội ngũ giáo viên'],
];

/** The well-formed values; the others keep their built-in value on the website. */
export function contactFor(data: unknown): Record<string, string> {
  const given = fields(data);
  // An empty value matches none of the patterns, as each needs at least one character, so unfilled
  // contacts are left out of the result.
  return Object.fromEntries(
    CONTACT.map(([key, , pattern]) => ({ key, value: trimmed(given[key]), pattern }))
      .filter(({ value, pattern }) => pattern.test(value))
      .map(({ key, value }) => [key, value]),
  );
}

export function checkContact(data: unknown): string | null {
  const given = fields(data);
  // Empty values are skipped here: leaving a contact blank is allowed, and only a filled one can
  // be wrong. `find` stops at the first, so one message appears at a time, in table order.
  const wrong = CONTACT.find(([key, , pattern]) => trimmed(given[key]) && !pattern.test(trimmed(given[key])));
  return wrong ? `“${wrong[1]}” chưa đúng định dạng.` : null;
}

export interface Fact {
  readonly verified: boolean;
  readonly evidence: string;
}

export function factsFor(data: unknown): Record<string, Fact> {
  const given = fields(data);
  return Object.fromEntries(
    FACTS.flatMap(([key]) => {
      const fact = given[key];
      // Only a literal `true` confirms a fact; `'true'` or `1` gives `false`. A key whose value is
      // not a record is absent from the result rather than unverified.
      return isRecord(fact)
        ? [[key, { verified: fact.verified === true, evidence: text(fact.evidence) }]]
        : [];
    }),
  );
}
