/*
 * Decides whether an edited website item may be stored and reduces it to the fields of its type.
 * `checkData` refuses unknown types, then checks the fields one by one against their definitions,
 * and only then runs `checkForms` for rules on formats and on fields that depend on each other.
 * The first refusal ends the check and is returned as the message for the editor. `clean` is
 * separate: it trims but does not validate, while the checks read the untrimmed text.
 */
import { fields } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { Field } from './field';
import { blocks, lines, rvkDemo } from './text-forms';
import { type ContentType, isContentType, TYPES } from './types';

/** A file that was uploaded for the website, under its public address. */
const STORED_FILE =
  /^(https:\/\/firebasestorage\.googleapis\.com|http:\/\/127\.0\.0\.1:\d{2,5})\/v0\/b\/[^\s/?#]+\/o\/site%2F[^\s/?#]+\?alt=media$/;

/**
 * Whether a picture or file of an item may be stored. An address with a token is readable whatever the access rules
 * say, and would show the pictures of drafts to everybody.
 */
export function imageOk(value: unknown): boolean {
  const reference = text(value);
  if (reference === '') return true;
  // This cannot be left to the pattern below, whose file name part admits `&` and so would accept
  // a token placed before `?alt=media`.
  if (/[?&]token=/.test(reference)) return false;
  return /^\.\/assets\/[\w./-]+$/.test(reference) || STORED_FILE.test(reference);
}

/** All fields of the type and nothing else. */
export function clean(type: unknown, data: unknown): Record<string, string> {
  const given = fields(data);
  return Object.fromEntries(fieldsOf(type).map(({ k }) => [k, trimmed(given[k])]));
}

function fieldsOf(type: unknown): readonly Field[] {
  return isContentType(type) ? (TYPES[type]?.fields ?? []) : [];
}

/** The first thing that is wrong with an item, null when nothing is. */
export function checkData(type: unknown, data: unknown): string | null {
  if (!isContentType(type)) return 'Loại nội dung không hợp lệ.';
  const given = fields(data);
  const values = new Map(fieldsOf(type).map((field) => [field.k, text(given[field.k])]));
  // A field that the type does not have reads as empty, so `checkForms` can ask for any key
  // without knowing the type.
  const read = (key: string) => values.get(key) ?? '';
  for (const field of fieldsOf(type)) {
    const refusal = checkField(field, read(field.k));
    if (refusal) return refusal;
  }
  return checkForms(type, read);
}

function checkField(field: Field, value: string): string | null {
  const { label, req, max, maxLines, opts } = field;
  if (req && !value.trim()) return `Cần nhập “${label}”.`;
  if (max && value.length > max) return `“${label}” tối đa ${max} ký tự.`;
  // The label's hint after ` — mỗi dòng` is cut off, so the message names only the field.
  if (maxLines && lines(value).length > maxLines)
    return `“${label.split(' — mỗi dòng')[0]}” tối đa ${maxLines} dòng.`;
  if (opts && value && !opts.some(([option]) => option === value)) return `“${label}” không hợp lệ.`;
  return null;
}

const DATE = /^\d{2}\.\d{2}\.\d{4}$/;
const LINK = /^https:\/\/\S{4,400}$/;

function checkForms(type: ContentType, read: (key: string) => string): string | null {
  // Empty values pass here; whether a field must be filled in is decided by `req` in `checkField`.
  const isWrong = (key: string, pattern: RegExp) => read(key) !== '' && !pattern.test(read(key));
  if (type === 'news' && isWrong('date', DATE)) return 'Ngày theo dạng dd.mm.yyyy.';
  if (type === 'policy' && isWrong('updated', DATE)) return 'Ngày cập nhật theo dạng dd.mm.yyyy.';
  if (!imageOk(read('image'))) return 'Ảnh phải tải lên qua ô chọn ảnh (kho ảnh website).';
  if (!imageOk(read('file'))) return 'Tệp phải tải lên qua ô chọn tệp (kho tệp website).';
  if (isWrong('link', LINK)) return 'Link phải bắt đầu bằng https:// và không có khoảng trắng.';
  if (isWrong('order', /^\d{1,4}$/)) return 'Thứ tự là số.';
  if (type === 'policy' && blocks(read('sections')).length === 0)
    return 'Cần ít nhất một mục (dòng “## Tiêu đề”).';
  // A chart of blanks alone is treated as absent, because `rvkDemo` itself refuses an empty one.
  const chart = read('rvkDemo').trim() ? rvkDemo(read('rvkDemo')) : null;
  if (chart?.error) return chart.error;
  if (isWrong('proofLink', LINK))
    return 'Link bản in thử phải bắt đầu bằng https:// và không có khoảng trắng.';
  if (read('image') && !read('credit').trim()) {
    if (type === 'progcard') return 'Ảnh thẻ cần ghi nguồn ảnh.';
    if (type === 'pageimg') return 'Ảnh cần ghi nguồn ảnh.';
  }
  // `??` stops at the first box with a message, so later boxes are not looked at.
  const box =
    checkInfoBox('RVK', read('rvkFacts')) ??
    checkInfoBox('STEM', read('stemFacts')) ??
    checkInfoBox('AI Coach', read('aiFacts'));
  if (box) return box;
  return isWrong('creditHref', LINK) ? 'Link nguồn ảnh phải bắt đầu bằng https://.' : null;
}

/** The small box under a pillar of the ecosystem page. */
function checkInfoBox(pillar: string, value: string): string | null {
  const rows = lines(value).map((line) => line.split('|').map((part) => part.trim()));
  if (rows.length > 2) return `Ô thông tin dưới trụ cột ${pillar} tối đa 2 dòng.`;
  for (const [index, parts] of rows.entries()) {
    // Exactly two filled cells are needed: `c |` splits into `c` and an empty cell and is refused,
    // as is a line with a second separator.
    if (parts.length !== 2 || parts.includes(''))
      return `Ô thông tin trụ cột ${pillar}, dòng ${index + 1}: cần dạng “Nhãn đậm | mô tả”.`;
    if ((parts[0] ?? '').length > 30) return `Nhãn đậm ô thông tin trụ cột ${pillar} tối đa 30 ký tự.`;
  }
  return null;
}
