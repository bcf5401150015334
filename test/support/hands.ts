/** The two ways to work a page, so that one journey can be made with either. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';

export interface Hand {
  press(target: Locator): Promise<void>;
  /** Dates as 2027-04-21, times as 18:00. */
  type(field: Locator, value: string): Promise<void>;
  choose(select: Locator, value: string): Promise<void>;
  turnTo(tab: Locator): Promise<void>;
}

export const mouseOf = (): Hand => ({
  press: (target) => target.click(),
  type: (field, value) => field.fill(value),
  choose: async (select, value) => void (await select.selectOption(value)),
  turnTo: (tab) => tab.click(),
});

const MOST_PRESSES = 80;

/** Reaches everything as a person must, key by key, and fails where a step has dropped the keyboard's place. */
export function keyboardOf(page: Page): Hand {
  const { keyboard } = page;
  const isFocused = (target: Locator) => target.evaluate((element) => element === document.activeElement);

  async function pressUntil(key: string, isThere: () => Promise<boolean>, goal: Locator): Promise<void> {
    for (let presses = 0; !(await isThere()); presses++) {
      expect(presses, `${key} leads to ${goal}`).toBeLessThan(MOST_PRESSES);
      await keyboard.press(key);
    }
  }

  async function reach(target: Locator): Promise<void> {
    await target.waitFor();
    const holder = () => page.evaluate(() => document.activeElement?.tagName);
    await expect.poll(holder, { message: `the focus before ${target}` }).not.toBe('BODY');
    await pressUntil('Tab', () => isFocused(target), target);
  }

  return {
    async press(target) {
      await reach(target);
      await keyboard.press('Enter');
    },
    async type(field, value) {
      await reach(field);
      await keyboard.type(keysFor(await field.getAttribute('type'), value));
      expect(await field.inputValue()).toBe(value);
    },
    async choose(select, value) {
      await select.locator(`option[value="${value}"]`).waitFor({ state: 'attached' });
      await reach(select);
      await pressUntil('ArrowDown', async () => (await select.inputValue()) === value, select);
    },
    async turnTo(tab) {
      await reach(page.getByRole('tab', { selected: true }));
      await pressUntil('ArrowRight', () => isFocused(tab), tab);
      await keyboard.press('Enter');
    },
  };
}

/** The test browser draws its own fields the American way, whatever the page's language. */
function keysFor(type: string | null, value: string): string {
  const [first, second, third] = value.split(/[-:]/);
  if (type === 'date') return `${second}${third}${first}`;
  if (type !== 'time') return value;
  return `${String(Number(first) % 12 || 12).padStart(2, '0')}${second}${Number(first) < 12 ? 'A' : 'P'}`;
}
