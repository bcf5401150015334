import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { expectSound } from '../page';
import { painted } from './index';

/** The phone's forms as their user handles them. */
export function formsOf(page: Page) {
  const button = (name: string, within: Page | Locator = page) =>
    within.getByRole('button', { name, exact: true });
  const box = (name: string) => page.getByRole('textbox', { name, exact: true });
  const choice = (name: string) => page.getByRole('combobox', { name, exact: true });
  const toast = (message: string) => page.locator('#toast.on', { hasText: message }).waitFor();
  return {
    button,
    box,
    choice,
    toast,
    number: (name: string) => page.getByRole('spinbutton', { name, exact: true }),

    /** The file is made in the page: sending a large one there takes seconds. */
    pick: (name: string, size: number, type = 'text/plain') =>
      page.locator('input[type=file]').evaluate(
        (picker: HTMLInputElement, file) => {
          const chosen = new DataTransfer();
          chosen.items.add(new File([new Uint8Array(file.size)], file.name, { type: file.type }));
          picker.files = chosen.files;
          picker.dispatchEvent(new Event('change', { bubbles: true }));
        },
        { name, size, type },
      ),

    async press(name: string): Promise<void> {
      await button(name).first().click();
      await painted(page);
    },

    /** Waits for the news, and for the screen that follows the saved form. */
    async save(name: string, message: string): Promise<void> {
      const pressed = await button(name).elementHandle();
      await pressed?.click();
      await page.waitForFunction((old) => !old?.isConnected, pressed);
      // The news may have faded by now; its words stay.
      await page.locator('#toast', { hasText: message }).waitFor({ state: 'attached' });
      await painted(page);
    },

    /** The refusal must come into sight between the header and the bottom bar. */
    async refused(name: string, message: string): Promise<void> {
      await button(name).click();
      const alert = page.getByRole('alert').filter({ hasText: message });
      await expect.poll(() => alert.evaluate(isUncovered)).toBe(true);
    },

    looksRight: () => expectSound(page),
  };
}

export function isUncovered(element: Element): boolean {
  const { left, width, top, bottom } = element.getBoundingClientRect();
  return [top + 2, bottom - 2].every((y) => element.contains(document.elementFromPoint(left + width / 2, y)));
}
