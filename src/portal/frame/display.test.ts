/*
 * Checks the names that people read in place of ids and file codes. One page with a single learner
 * on its roster answers for all cases, and at the end the spy shows which uid still had to be
 * looked up.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { loadScripts } from '../../../test/fixtures/globals';
import { portalPage, rendered } from '../../../test/fixtures/portal-page';

beforeAll(() => loadScripts('programs'));

test('records are named for people', async () => {
  const page = await portalPage({
    fbRoster: [{ uid: 'hv1', key: 'hv1', name: 'Bùi Khánh Vy', enrollId: '' }],
  });
  const ask = vi.spyOn(page, 'canTenNguoiDung');
  // The title `google_1AbC-d_9x` counts as a code, so the file name stands in: its folder goes,
  // then all up to the double underscore, which leaves `Unit_9.pdf`. `folder_12345678` has no file
  // to fall back on.
  const named = {
    'a programme without its count': [page.progName('P05'), 'A2'],
    'a programme that nobody knows': [page.progName('X1'), 'X1'],
    'a line whose link was lost': [
      page.tidyText('Xem tại \nXem tại lớp\nBáo tai'),
      'Xem tại  (chưa có liên kết)\nXem tại lớp\nBáo tai (chưa có liên kết)',
    ],
    'a learner of the class': [page.personName('hv1'), 'Bùi Khánh Vy'],
    'someone whose name is still asked for': [page.personName('hv2'), ''],
    'a material by its title': [page.matTitle({ title: ' Unit 9 ' }), 'Unit 9'],
    'a material by its file': [
      page.matTitle({ title: 'google_1AbC-d_9x', fileName: 'kho/google_1AbC-d_9x__Unit_9.pdf' }),
      'Unit_9.pdf',
    ],
    'a material without any name': [page.matTitle({ title: 'folder_12345678' }), 'Tài liệu chưa đặt tên'],
    'a lesson by number': [page.sessionItemLabel('12'), 'Buổi 12'],
    'an extra lesson': [page.sessionItemLabel('ôn'), 'Bổ trợ'],
  };
  for (const [what, [shown, expected]] of Object.entries(named)) expect(shown, what).toBe(expected);
  await rendered(page);
  // One call whose argument is the list with `hv2`: `hv1` is on the roster and must not be asked
  // for.
  expect(ask.mock.calls).toEqual([[['hv2']]]);
});
