import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { open } from './index';

/** A part of the page as its user meets it. */
export function controlsOf(area: Locator) {
  const button = (name: string) => area.getByRole('button', { name, exact: true }).first();
  return {
    area,
    button,
    press: (name: string) => button(name).click(),
    field: (label: string) => area.getByLabel(label).filter({ visible: true }).first(),
    shows: (words: string | RegExp) => expect.poll(() => area.innerText(), { interval: 25 }).toMatch(words),
  };
}

export async function openBuilder(page: Page, programId?: string) {
  await open(page, 'materials', { programId });
  return {
    builder: controlsOf(page.locator('.course-builder')),
    dialog: controlsOf(page.locator('dialog.cb-modal')),
  };
}

export async function openLibrary(page: Page) {
  await open(page, 'materials', { tab: 'class' });
  await page.getByRole('button', { name: 'Kho theo khóa' }).click();
  const library = controlsOf(page.getByRole('dialog', { name: 'Kho học liệu theo khóa' }));
  await library.shows('Chọn khóa để xem học liệu.');
  return {
    ...library,
    async choose(programId: string, sessionNo: number) {
      await library.area.locator('.course-context-options').evaluate((fold) => fold.setAttribute('open', ''));
      await library.field('Khóa học').selectOption(programId);
      await library.field('Tìm buổi theo chủ đề').fill(`buổi ${sessionNo}`);
      await library.area.locator(`[data-library-lesson="${sessionNo}"]`).click();
      await library.area.locator('[data-lesson-title]').waitFor();
    },
  };
}

/** Requests to the path wait until the answer is called. Held in the page: a route would copy every uploaded byte. */
export async function holdBack(page: Page, path: string): Promise<() => Promise<unknown>> {
  await page.evaluate(`{
    const [send, released] = [fetch, new Promise((resolve) => { window.release = resolve; })];
    window.fetch = async (url, request) => {
      if (String(url).includes('${path}')) await released;
      return send(url, request);
    };
    undefined;
  }`);
  return () => page.evaluate('release()');
}
