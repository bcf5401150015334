import { text } from '../../../common/text';
import type { TitledText } from './set';

/** How lists and sections are typed into text areas. The editor's checks and the website read them alike. */
export function lines(value: unknown): string[] {
  return text(value)
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);
}

/** Paragraphs stand apart by a blank line; other line breaks are spaces. */
export function paras(value: unknown): string[] {
  return text(value)
    .split(/\r?\n\s*\n/)
    .map(oneLine)
    .filter(Boolean);
}

/** Each line as exactly `count` parts between bars. What is too much stays in the last part. */
export function pipes(value: unknown, count: number): string[][] {
  return lines(value).map((line) => {
    const parts = line.split('|').map((part) => part.trim());
    const missing = Array.from({ length: Math.max(0, count - parts.length) }, () => '');
    return [...parts.slice(0, count - 1), parts.slice(count - 1).join(' | '), ...missing].slice(0, count);
  });
}

interface HeadingBlock {
  readonly h: string;
  readonly p: string;
}

/** The way back from `pipes`: the rows as they stand in a text area. */
export const piped = (rows: readonly (readonly string[])[]) =>
  rows.map((parts) => parts.join(' | ')).join('\n');

export const titled = (rows: readonly TitledText[] = []) =>
  piped(rows.map(({ title, body }) => [title, body]));

/** Sections that each begin with a line `## heading`. */
export function blocks(value: unknown): HeadingBlock[] {
  const found: { h: string; words: string[] }[] = [];
  for (const line of lines(value)) {
    const heading = /^##\s*(.+)$/.exec(line)?.[1];
    const block = found.at(-1);
    if (heading) found.push({ h: heading, words: [] });
    else if (block) block.words.push(line);
    else found.push({ h: '', words: [line] });
  }
  return found.map(({ h, words }) => ({ h, p: oneLine(words.join(' ')) }));
}

function oneLine(value: string): string {
  return value.replace(/\s+/g, ' ').trim();
}

interface DemoBar {
  readonly label: string;
  readonly value: number;
}

/** The bars of the home page's sample report, or what is wrong with them. */
export function rvkDemo(value: unknown): { rows: DemoBar[]; error?: undefined } | { error: string } {
  const given = lines(value);
  if (given.length === 0) return { error: 'Biểu đồ RVK cần ít nhất một dòng “Tên | giá trị”.' };
  if (given.length > 6) return { error: 'Biểu đồ RVK tối đa 6 dòng.' };
  const rows: DemoBar[] = [];
  for (const [index, line] of given.entries()) {
    const number = index + 1;
    const parts = line.split('|').map((part) => part.trim());
    const [label = '', share = ''] = parts;
    if (!label || parts.length !== 2)
      return { error: `Dòng ${number} của biểu đồ RVK cần dạng “Tên | giá trị”.` };
    if (label.length > 60) return { error: `Tên chỉ số dòng ${number} tối đa 60 ký tự.` };
    const digits = share.replace(/%$/, '').trim();
    if (!/^\d{1,3}$/.test(digits) || Number(digits) > 100)
      return { error: `Giá trị dòng ${number} phải là số nguyên từ 0 đến 100.` };
    rows.push({ label, value: Number(digits) });
  }
  return { rows };
}
