/*
 * Opens the phone app's screens as each role and has axe examine them, then follows the keyboard
 * focus through navigation, a failing load, sign-out and saves. The first test gathers its
 * findings from all states and judges them once at the end, so one run names every screen at
 * fault. The focus tests act mostly by key press, because they are about where a keyboard user is
 * left after each step.
 */
import { expect, test } from 'vitest';
import { mayOpen, screenNames } from '../../../src/runtime/phone-screens';
import { accessibilityFaults } from '../../support/axe';
import { earlyMorning, newPhone, open, painted, signIn, tab } from '../../support/phone';
import { formsOf } from '../../support/phone/forms';

const visits = [
  ['hv', 360],
  ['ph', 360],
  ['gv', 360],
  ['admin', 360],
  ['ph', 1440],
  ['admin', 1440],
] as const;

// A new screen is looked at as soon as it has its name; its other states need a step here.
test.each(visits)('%s at %i px: axe finds nothing on any screen', async (role, width) => {
  const { page } = await newPhone(earlyMorning);
  await page.setViewportSize({ width, height: 740 });
  const faults: string[] = [];
  // Waits until the page is painted, as axe would otherwise judge a half-drawn screen, and puts
  // the state's name before each fault so that the final list says where it was found.
  const check = async (state: string) => {
    await painted(page);
    faults.push(...(await accessibilityFaults(page)).map((fault) => `${state}: ${fault}`));
  };
  // Takes the last match, as a name may occur more than once on a screen. With exact set to false
  // the name may be a part of the label, as in 'Mở lớp', which a class code follows.
  const press = async (name: string, exact = true) => {
    await page.getByRole('button', { name, exact }).last().click();
    await check(name);
  };
  // The sign-in form can be examined only now, before the role signs in.
  expect(await accessibilityFaults(page)).toEqual([]);
  await signIn(page, role);

  for (const screen of screenNames.filter((name) => mayOpen(role, name))) {
    await open(page, screen);
    await check(screen);
    // The first tab is skipped, because the check just before has looked at the screen as it
    // opens.
    for (const other of (await page.getByRole('tab').all()).slice(1)) {
      await other.click();
      await check(`${screen}, ${await other.textContent()}`);
    }
  }
  // From here on come states that need clicks in order: the session is opened from within the
  // class that was opened before it.
  await open(page, 'classes');
  await press('Mở lớp', false);
  await press('Mở buổi học');
  await open(page, 'assignments');
  await press('Xem ', false);
  await open(page, 'schedule');
  for (const view of ['Danh sách', 'Tuần', 'Tháng']) await press(view);
  await page.getByText('Bộ lọc nâng cao').click();
  await check('filters');
  await page.locator('[data-account]').click();
  await check('account panel');
  expect(faults).toEqual([]);
});

test('the focus goes to what is new, and back to the button that led there', async () => {
  const { page, errors } = await newPhone();
  // Gives the tag and the text of the focused element, as in 'h1: Lớp học'. It waits for the paint
  // first, so as not to read the element that had the focus before.
  const focused = async () => {
    await painted(page);
    return page.evaluate('document.activeElement.localName + ": " + document.activeElement.textContent');
  };
  await signIn(page, 'hv');
  expect(await focused()).toMatch(/^h1: Chào /);
  await tab(page, 'Lớp học').press('Enter');
  expect(await focused()).toBe('h1: Lớp học');
  await page.getByRole('button', { name: 'Mở lớp WAY-01' }).press('Enter');
  expect(await focused()).toBe('h1: Lớp học');
  await page.getByRole('button', { name: 'Quay lại' }).press('Enter');
  expect(await focused()).toBe('button: Mở lớp WAY-01');

  // Makes the load of classes fail, so the next screen opens without its data. Its title must
  // receive the focus all the same.
  await page.evaluate(`OEAuth.data.myClasses = async () => { throw new Error('Mất mạng'); }`);
  await tab(page, 'Bài tập').press('Enter');
  expect(await focused()).toBe('h1: Bài tập');
  await page.evaluate('OEAuth.signOut()');
  await page.locator('#quilo-login-title:focus').waitFor();
  expect(errors).toEqual([]);
});

test('after a save the focus is where the view is', async () => {
  const { page } = await newPhone();
  const { button, box, save } = formsOf(page);
  const focused = page.locator(':focus');
  await signIn(page, 'gv');
  await open(page, 'attendance', { id: 'way01s05' });
  // Each learner has such a button, so the search is kept to one learner's group. The changed mark
  // gives the save something to store.
  await button('Vắng', page.getByRole('group', { name: 'Trần Hà Anh' })).click();
  await button('Lưu điểm danh').focus();
  await save('Lưu điểm danh', 'Đã lưu điểm danh');
  expect(await focused.innerText()).toBe('Lưu điểm danh');

  await open(page, 'materials');
  await button('Sửa & phát hành').first().press('Enter');
  await box('Mô tả').fill('Xem trước ở nhà.');
  await save('Lưu học liệu', 'Đã lưu học liệu nháp.');
  // The editor that was in use is closed by the save, so the focus goes back to the button that
  // opened it.
  expect(await focused.innerText()).toBe('Sửa & phát hành');

  // A form that leads elsewhere begins there at the title.
  await open(page, 'assignments');
  await button('Giao bài mới').first().press('Enter');
  await box('Tên bài tập').fill('Bưu thiếp');
  await box('Yêu cầu bài tập').fill('Viết 50 từ.');
  await save('Lưu bài giao', 'Đã lưu bài giao.');
  expect(await focused.innerText()).toBe('Bài tập');
});
