import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open, painted } from '../../support/phone';
import { formsOf } from '../../support/phone/forms';
import { newSharedDemo } from '../../support/shared-demo';

function inboxOf(page: Page) {
  const dialog = page.getByRole('dialog', { name: 'Thông báo' });
  return {
    dialog,
    open: () => page.getByRole('button', { name: 'Thông báo', exact: true }).click(),
    press: (name: string) => dialog.getByRole('button', { name, exact: true }).click(),
    says: (words: string) => dialog.getByText(words, { exact: true }).waitFor(),
    counts: (count: string) => page.locator('[data-inbox-count]').getByText(count, { exact: true }).waitFor(),
  };
}

const mark = (score: number) => ({ assignmentId: 'way-thu-moi', studentUid: 'demo-hv-a', version: 1, score });

test('work goes to the teacher’s inbox, and its mark to the learner’s, over a restart', async () => {
  const demo = await newSharedDemo();
  const title = 'Thư <b>gửi</b> bạn';
  const work = { classId: 'WAY-01', title, maxScore: 10, status: 'published' };
  const { id } = await demo.write('gv', 'saveAssignment', work);
  const [learner, teacher] = await Promise.all([demo.phone('hv'), demo.phone('gv', { width: 1440 })]);
  await learner.page.evaluate(`QuiloNavigation.write('submitWork',
    { assignmentId: '${id}', classId: 'WAY-01', text: 'Dear Ngan' }, new File(['Thư'], 'thu.txt'))`);

  const forms = formsOf(teacher.page);
  await forms.press('Tải lại dữ liệu demo');
  const tasks = inboxOf(teacher.page);
  await tasks.open();
  await tasks.dialog.getByRole('button', { name: title }).getByText('Cần xử lý').click();
  await teacher.page.getByText('Dear Ngan').waitFor();
  await forms.box('Điểm').fill('8.5');
  await forms.box('Nhận xét').fill('Mở thư rất tự nhiên.');
  await teacher.page.getByRole('radio', { name: 'Công bố' }).check();
  await forms.button('Lưu kết quả').click();
  await teacher.page.locator('#toast.on').waitFor();
  await demo.restart();

  // Nobody touches the learner's phone: it hears of the mark by itself.
  const inbox = inboxOf(learner.page);
  await inbox.counts('1');
  await inbox.open();
  await inbox.says('1 chưa đọc · 1 thông báo');
  await formsOf(learner.page).looksRight();
  await inbox.dialog.getByRole('button', { name: title }).click();
  await learner.page.getByRole('tabpanel').getByText('Mở thư rất tự nhiên.').waitFor();

  await learner.page.reload();
  await painted(learner.page);
  await inbox.open();
  await inbox.says('Bạn đã xem hết thông báo hiện có.');
  expect([...learner.errors, ...teacher.errors]).toEqual([]);
});

test('the inbox turns pages, marks one as read, and shows nobody else’s', async () => {
  const demo = await newSharedDemo();
  for (let number = 1; number <= 21; number += 1) {
    await demo.write(
      'gv',
      'saveReport',
      { classId: 'WAY-01', studentUid: 'demo-hv-a', periodKey: `k${number}` },
      true,
    );
  }
  const { page, errors } = await demo.phone('hv');
  const inbox = inboxOf(page);
  await inbox.counts('21');
  await inbox.open();
  await inbox.press('Tiếp');
  await inbox.says('WAY-01 · k1');
  await inbox.press('Đánh dấu trang này đã đọc');
  await inbox.says('20 chưa đọc · 21 thông báo');
  await inbox.says('WAY-01 · k21');

  const all = inbox.dialog.getByRole('tab', { name: 'Tất cả' });
  await all.press('Enter');
  await inbox.dialog.locator('[data-inbox-filter=all][aria-selected=true]:focus:enabled').waitFor();

  const foreign = { uid: 'demo-hv-b', scope: 'self', unread: 120, total: 120, rows: [], nextOffset: null };
  await page.route('**/notifications?*', (route) => route.fulfill({ json: foreign }));
  await all.click();
  await inbox.says('Không tải được thông báo. Kiểm tra kết nối và thử lại.');
  expect(await inbox.dialog.locator('.notification-entry').count()).toBe(0);
  foreign.uid = 'demo-hv-a';
  await inbox.press('Thử lại');
  await inbox.counts('99+');
  await page.keyboard.press('Escape');
  await inbox.dialog.waitFor({ state: 'hidden' });
  expect(errors).toEqual([]);
});

test('a push leads a parent to the mark of the child in view, and ends with the sign-out', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('ph', { host: true });
  const inbox = inboxOf(page);
  const registration = () => page.waitForResponse('**/push-device');
  const choose = async (uid: string) => {
    await page.evaluate(`QuiloNavigation.selectChild('${uid}')`);
    await open(page, 'home');
  };
  await choose('demo-hv-a');
  await inbox.open();
  await Promise.all([registration(), inbox.press('Bật nhận')]);
  await inbox.says('Đang bật thông báo Android cho con đang chọn.');
  await formsOf(page).looksRight();
  await inbox.press('Đóng thông báo');

  await demo.write('gv', 'saveGrade', { ...mark(7), comment: 'Tiến bộ rõ.' }, true);
  await page.getByRole('button', { name: 'Thông báo mới' }).click();
  await page.getByRole('tabpanel').getByText('Tiến bộ rõ.').waitFor();

  await choose('demo-hv-b');
  await page.evaluate(`{
    const taps = [JSON.stringify({ eventId: 'e', uid: 'demo-ph', scope: 'child:demo-hv-a' })];
    QuiloAndroidPush.takeIntent = () => taps.pop() ?? '{}';
    dispatchEvent(new Event('focus'));
  }`);
  await inbox.says('Thông báo thuộc hồ sơ khác. Chọn đúng tài khoản hoặc con để xem.');
  await inbox.press('Đóng thông báo');

  await Promise.all([registration(), choose('demo-hv-a')]);
  const token = await page.evaluate('JSON.parse(QuiloAndroidPush.status()).token');
  const pushed = async () =>
    (await (await demo.send('', '/push-messages', { token })).json()).messages.length;
  await demo.write('gv', 'saveGrade', mark(6), true);
  await expect.poll(pushed).toBe(1);
  await page.evaluate('QuiloNavigation.signOut()');
  expect([await pushed(), errors]).toEqual([0, []]);
});
