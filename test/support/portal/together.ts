import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Cloud } from '../cloud';
import { shown } from '../page';
import { dialogOf } from '.';

export interface Edit {
  /** Opens the record's form. */
  readonly open: () => Promise<unknown>;
  /** The record's path, and another field of it as a colleague changes it meanwhile. */
  readonly record: string;
  readonly theirs: object;
  /** The field that the person changes, by its element id, and the same field as the colleague then changes it too. */
  readonly field: string;
  readonly mine: readonly [typed: string, stored: object];
  readonly clash: readonly [stored: object, shown: string];
  readonly save: () => Promise<unknown>;
  /** Once the save is confirmed; by itself when the dialog closes. */
  readonly saved?: () => Promise<unknown>;
  /** The request whose answer is lost, as `cloud.lose` takes it; by itself a write into the record's collection. */
  readonly lost?: Parameters<Cloud['lose']>;
}

export const news = /người khác đã đổi nội dung này/;

export async function enter(page: Page, id: string, value: string): Promise<void> {
  const field = page.locator(`#${id}`);
  const isSelect = (await field.evaluate(({ tagName }) => tagName)) === 'SELECT';
  await (isSelect ? field.selectOption(value) : field.fill(value));
}

/**
 * A colleague changes the record while its form stands open, another field or the same one. The press writes nothing yet:
 * the person is told what is new, keeps what was typed, and the next press stores what the form then shows.
 */
export async function expectStoredAsShown(cloud: Cloud, page: Page, edit: Edit): Promise<void> {
  const { open, record, theirs, field, mine, clash, save } = edit;
  const saved = edit.saved ?? (() => dialogOf(page).waitFor({ state: 'detached' }));
  const [typed, stored] = mine;
  const before = cloud.get(record);
  /** Some forms read their record first. */
  const opened = async () => {
    await open();
    await page.locator(`#${field}`).waitFor();
  };
  await opened();
  cloud.update(record, theirs);
  await enter(page, field, typed);
  const now = cloud.get(record);
  await save();
  await shown(page, news);
  expect([cloud.get(record), await page.locator(`#${field}`).inputValue()]).toEqual([now, typed]);
  await save();
  await saved();
  expect(cloud.get(record)).toMatchObject({ ...theirs, ...stored });

  cloud.set(record, before ?? null);
  await page.reload();
  await opened();
  cloud.update(record, clash[0]);
  await enter(page, field, typed);
  await save();
  await shown(page, clash[1]);
  expect([cloud.get(record), await page.locator(`#${field}`).inputValue()]).toMatchObject([clash[0], typed]);
  await save();
  await saved();
  expect(cloud.get(record)).toMatchObject(stored);
}

/**
 * The save's answer is lost, and the colleague has changed the same field by the time the person tries again: told so,
 * they decide.
 */
export async function expectNoStaleRetry(cloud: Cloud, page: Page, edit: Edit): Promise<void> {
  const { open, record, field, mine, clash, save } = edit;
  const saved = edit.saved ?? (() => dialogOf(page).waitFor({ state: 'detached' }));
  await open();
  await enter(page, field, mine[0]);
  const [kind, name] = edit.lost ?? ['write', collectionOf(record)];
  const broken = cloud.lose(kind, name, { times: Number.POSITIVE_INFINITY });
  await save();
  await shown(page, /chưa rõ đã lưu hay chưa/);
  expect(cloud.get(record)).toMatchObject(mine[1]);
  broken.stop();
  cloud.update(record, clash[0]);
  await save();
  await shown(page, clash[1]);
  expect(cloud.get(record)).toMatchObject(clash[0]);
  await save();
  await saved();
  expect(cloud.get(record)).toMatchObject(mine[1]);
}

interface Press {
  readonly open: () => Promise<unknown>;
  /** The row, or the view of a dialog, that shows the record's title. */
  readonly at: Locator;
  readonly press: () => Promise<unknown>;
  /** What shows once it is done. */
  readonly done: Locator;
  readonly stored: object;
}

/** Before each press a colleague gives the record another title. Nothing is done to it until that has been shown. */
export async function expectPressedAsShown(
  cloud: Cloud,
  page: Page,
  record: string,
  presses: readonly Press[],
): Promise<void> {
  for (const [at, press] of presses.entries()) {
    const title = `Tên khác ${at + 1}`;
    // A list that is read again after the last press would show the title by itself.
    await page.reload();
    await press.open();
    await press.at.waitFor();
    cloud.update(record, { title });
    const now = cloud.get(record);
    await press.press();
    await shown(page, news);
    await shown(press.at, title);
    expect(cloud.get(record)).toEqual(now);
    await press.press();
    await press.done.first().waitFor();
    expect(cloud.get(record)).toMatchObject({ title, ...press.stored });
  }
}

const collectionOf = (path: string) => path.split('/').at(-2) ?? '';
