import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { lessonTables } from '../../../src/mobile/courses/generated/lesson-tables';
import { rooms } from '../../../src/mobile/language/english';
import { isVietnamese } from '../../../tools/checks/phone-texts';

function textsIn(value: unknown): string[] {
  if (typeof value === 'string') return value.split(/\n| · /).map((part) => part.trim());
  return typeof value === 'object' && value ? Object.values(value).flatMap(textsIn) : [];
}

const labels = new Set(Object.values(rooms).flatMap(Object.keys));

/** What the demo's people and courses say, longest first. A word that is a label too must show in English. */
const written = [...new Set(textsIn([JSON.parse(readFileSync('dist/demo-data.json', 'utf8')), lessonTables]))]
  .filter((text) => isVietnamese(text) && !labels.has(text))
  .sort((a, b) => b.length - a.length);

/** Every text and spoken attribute of the page, hidden ones too, but for those marked as somebody's own words. */
export function pageTexts(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const own = 'script, textarea, .attempt-text, .avatar, [data-no-translate]';
    return [...document.body.querySelectorAll(':not([data-language-switch])')].flatMap((element) => [
      ...['aria-label', 'placeholder', 'title'].flatMap((name) => element.getAttribute(name) ?? []),
      ...[...element.childNodes].flatMap((node) =>
        node instanceof Text && !element.closest(own) ? node.data : [],
      ),
    ]);
  });
}

export async function vietnameseLabels(page: Page): Promise<string[]> {
  const withoutWritten = (text: string) => written.reduce((rest, words) => rest.replaceAll(words, ''), text);
  return [...new Set(await pageTexts(page))].filter(
    (text) => isVietnamese(text) && isVietnamese(withoutWritten(text)),
  );
}

export async function switchLanguage(page: Page, to: 'en' | 'vi'): Promise<void> {
  await page.locator('[data-account]').click();
  await page.locator('#account-panel').getByRole('switch').click();
  await page.getByRole('button', { name: to === 'en' ? 'Close account panel' : 'Đóng tài khoản' }).click();
}
