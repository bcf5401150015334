/*
 * Checks that typed input in a dialog is not lost without a question. The page comes from a
 * fixture with the `enroll` dialog open, and `settled` is awaited before the state is read.
 */
import { beforeAll, expect, test } from 'vitest';
import { office, settled } from '../../../../test/fixtures/class-office';
import { loadScripts } from '../../../../test/fixtures/globals';
import type { Modal } from '../../portal';
import { bindings } from './dialog';
import { Picker } from './picker';

beforeAll(() => loadScripts('picker-ops'));

test.each<[modal: Modal, isAsked: boolean]>([
  ['staffChange', true],
  // Its page holds what was typed, and declining the warning leads back there.
  ['clash', false],
])('a form that something was typed into gives way to %s', async (modal, isAsked) => {
  const page = await office({}, { modal: 'enroll' });
  page.markEdited();
  page.openModal(modal);
  await settled(page);
  // While the question stands, the old form stays open and the new kind waits in the question's
  // `agreed`. `clash` opens at once.
  expect(page.state).toMatchObject(isAsked ? { modal: 'enroll', modalAsk: true } : { modal });
  // Agreeing marks the form clean and calls `openModal` again, which now finds no input to ask
  // about.
  if (isAsked) bindings(page).onModalDiscard();
  await settled(page);
  expect(page.state).toMatchObject({ modal, modalAsk: false, modalDirty: false });
});

test('a suggestion that is taken with Enter is input like any other', async () => {
  const page = await office({}, { modal: 'enroll' });
  const chosen: string[] = [];
  const picker = new Picker(page, {
    items: () => [{ id: 'gv1', label: 'Châu', name: 'Châu', email: '', code: '' }],
    query: 'ch',
    chosen: '',
    none: '',
    search: () => {},
    choose: (id) => chosen.push(id),
  });
  picker.onKey({ key: 'Enter', isComposing: false, preventDefault() {} });
  // The choice has to reach the caller and mark the dialog as edited, though no `input` event was
  // fired.
  expect([chosen, page.hasDialogInput()]).toEqual([['gv1'], true]);
});
