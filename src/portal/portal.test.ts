import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { portalPage, rendered, signIn } from '../../test/fixtures/portal-page';
import { areas } from './areas';
import { joined } from './join';
import type { Feature, Portal } from './portal';

/** Never run: the compiler must refuse each of these lines. */
function _misspelt(page: Portal): Feature {
  // @ts-expect-error no such dialog
  page.openModal('sesion');
  // @ts-expect-error this one is about a record
  page.openModal('grade');
  // @ts-expect-error and this one is not
  page.openModal('session:s1');
  // @ts-expect-error no such page
  page.goPage('adminShedule');
  // @ts-expect-error no such page
  page.setState({ page: 'gvhome' });
  // @ts-expect-error no such picker
  page.classPickSource('enrol');
  return {
    // @ts-expect-error no such page
    pages: ['lmsLeson'],
    // @ts-expect-error no such key in the state
    classLost: () => ({ fbRostr: null }),
  };
}

test('the next user finds nothing of the last one, though nobody has listed it', async () => {
  const untouched = await portalPage();
  signIn({ uid: 'ad1', role: 'admin' });
  const page = await portalPage({
    course: 'ielts',
    modal: 'grade:bai-1',
    pickStaffQ: 'Châu',
    gvAttNote: { hv1: 'Đến muộn' },
    phSchedRows: [{ id: 's1' }],
  });
  page._clsAsk.set('A1', () => false);
  page._schedReq = 7;
  signIn(null);
  page.setState(page.dropPrivilegedLoads());
  await rendered(page);
  expect(page.state).toEqual({ ...untouched.state, course: 'ielts' });
  expect([page._clsAsk, untouched._clsAsk, page._schedReq]).toEqual([new Map(), new Map(), 8]);
});

test('a letter asks for the bindings of the feature whose field it is in, and of no other', async () => {
  signIn({ uid: 'ad1', role: 'admin' });
  const page = await portalPage({ page: 'adminSchedule' });
  expect(page.renderVals()).toHaveProperty('weekTable');
  expect(Object.keys(page.renderVals(['weekSearches']))).toEqual(['hasAreas', 'weekSearches']);
  expect(page.renderVals()).toHaveProperty('weekTable');
});

test('the frame uses nothing that an area brings, as a visitor has no areas', () => {
  const brought = new Set(
    Object.keys({ ...joined(areas, 'state'), ...joined(areas, 'fields'), ...joined(areas, 'methods') }),
  );
  const folder = new URL('frame/', import.meta.url);
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) =>
    /(?<!\.test)\.ts$/.test(file),
  );
  const used = files.flatMap((file) =>
    [...readFileSync(new URL(file, folder), 'utf8').matchAll(/\b(?:this|page|portal|state)\.(?=(\w+))/g)]
      .filter(([, name = '']) => brought.has(name))
      .map(([, name]) => `${file}: ${name}`),
  );
  expect(used).toEqual([]);
});
