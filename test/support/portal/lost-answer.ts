import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Cloud } from '../cloud';
import { shown } from '../page';
import { dialogOf } from '.';
import { enter } from './together';

interface Creation {
  /** The form stands filled, but for this field. */
  readonly field: string;
  /** What is entered first, and the correction after the lost answer. */
  readonly typed: readonly [string, string];
  readonly save: () => Promise<unknown>;
  readonly saved?: () => Promise<unknown>;
  /** The request whose answer is lost, as `cloud.lose` takes it. */
  readonly lost: Parameters<Cloud['lose']>;
  /** How often the record is stored, and as what. */
  readonly made: () => readonly unknown[];
}

/** The server makes a record and its answer is lost; the person corrects a field and saves again. */
export async function expectOneRecord(cloud: Cloud, page: Page, creation: Creation): Promise<void> {
  const { field, typed, save, lost, made } = creation;
  const saved = creation.saved ?? (() => dialogOf(page).waitFor({ state: 'detached' }));
  await enter(page, field, typed[0]);
  // Every time, because Chromium repeats by itself a request that dies on a connection it has used before.
  const broken = cloud.lose(lost[0], lost[1], { times: Number.POSITIVE_INFINITY, ...lost[2] });
  await save();
  await shown(page, /chưa rõ đã lưu hay chưa/);
  expect(made()).toEqual([typed[0]]);
  broken.stop();
  await enter(page, field, typed[1]);
  await save();
  await saved();
  expect(made()).toEqual([typed[1]]);
}
