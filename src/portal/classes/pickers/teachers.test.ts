/*
 * Checks the teacher picker on a rendered page: the text narrows the suggestions, a pick sets
 * `classStaffUid` and marks the form as edited, and a long list is cut with a count of the rest.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { portalPage, rendered, signIn } from '../../../../test/fixtures/portal-page';

// The suggestions come through the `OEPicker` global; without it the picker would offer an empty
// list.
beforeAll(() => loadScripts('picker-ops'));

const teacher = (uid: string, name: string) => ({ id: uid, uid, name, role: 'gv', active: true }) as const;

test('a teacher is searched for, picked and named; picking the same one again is no edit', async () => {
  signIn({ uid: 'ad1', role: 'admin' });
  const asked: string[] = [];
  // Both methods are replaced on the page itself, so the people are fixed and a search is only
  // noted in `asked`.
  const page = Object.assign(await portalPage({ modal: 'class' }), {
    nhanSuChonDuoc: () => [teacher('gv1', 'Lê Minh Châu'), teacher('gv2', 'Đặng Hải Yến')],
    schedulePickStaffSearch: (query: string) => asked.push(query),
  });
  const picker = () => page.teacherPicker();
  expect([picker().line, picker().more]).toEqual(['Chưa gán giáo viên', '']);

  // Typed without its marks, the text must still find Đặng Hải Yến and nobody else.
  page.setState({ pickStaffQ: 'dang' });
  await rendered(page);
  const [row, ...others] = picker().rows;
  expect(others).toEqual([]);
  row?.pick();
  await rendered(page);
  expect([picker().line, page.state.classStaffUid, page.state.modalDirty]).toEqual([
    'Đã chọn: Đặng Hải Yến',
    'gv2',
    true,
  ]);

  page.markClean();
  picker().rows[0]?.pick();
  picker().retry();
  await rendered(page);
  expect([page.state.modalDirty, asked]).toEqual([false, ['dang']]);
});

test('beyond 25 suggestions the list says how many are left', async () => {
  signIn({ uid: 'ad1', role: 'admin' });
  // 30 teachers less the 25 shown leave the 5 of the message.
  const many = Array.from({ length: 30 }, (_, number) => teacher(`gv${number}`, `Giáo viên ${number}`));
  const page = Object.assign(await portalPage(), { nhanSuChonDuoc: () => many });
  const { rows, more } = page.teacherPicker();
  expect([rows.length, more]).toEqual([25, 'Còn 5 — thu hẹp từ khóa. Tối đa 25 dòng gợi ý.']);
});
