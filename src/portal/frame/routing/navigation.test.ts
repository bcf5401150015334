/*
 * Checks `discardConfirmed` on a page holding attendance marks: idle, it empties them and answers
 * true; during a save it answers false and changes nothing.
 */
import { expect, test } from 'vitest';
import { portalPage, rendered } from '../../../../test/fixtures/portal-page';
import { mounted } from './navigation';

test('marks that the user agrees to lose are gone, also where the sheet was loaded without any', async () => {
  const sheet: object = { gvAttBase: {}, attend: { hv1: 'present' }, gvAttNote: { hv1: 'Đến muộn' } };
  const page = await portalPage(sheet);
  const undo = mounted(page);
  expect(globalThis.QuiloNavigation?.discardConfirmed()).toBe(true);
  await rendered(page);
  expect(page.state).toMatchObject({ attend: {}, gvAttNote: {} });

  // `gvAttBusy` makes `isBusy` true, so `discardConfirmed` returns before it closes a dialog or
  // patches the state.
  const saving: object = { ...sheet, gvAttBusy: true };
  page.setState(saving);
  await rendered(page);
  expect(globalThis.QuiloNavigation?.discardConfirmed()).toBe(false);
  await rendered(page);
  expect(page.state).toMatchObject(sheet);
  undo();
});
