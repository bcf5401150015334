/** Rights that end and return under an open page: it then shows what a page shows that has just been loaded. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { PageKey } from '../../../src/portal/portal';
import { type Cloud, newCloud, open } from '../../support/cloud';
import { button, shown } from '../../support/page';
import { openClass, openLesson, openOwnCourse } from '../../support/portal/teaching';

type Way = (page: Page) => Promise<unknown>;

const linesOf = async (page: Page) => (await page.locator('main').allInnerTexts()).join('\n').split('\n');

/** The way leads to the same place on a newly loaded page, and ends when the last of its contents are there. */
async function expectAsLoaded(page: Page, loaded: Page, way: Way): Promise<void> {
  await loaded.reload();
  await way(loaded);
  const differences = async () => {
    const [here, there] = [await linesOf(page), await linesOf(loaded)];
    return {
      only: here.filter((line) => !there.includes(line)),
      missing: there.filter((line) => !here.includes(line)),
      lines: here.length - there.length,
    };
  };
  await expect.poll(differences).toEqual({ only: [], missing: [], lines: 0 });
}

/** The person's open page, and another device of theirs. */
async function twoPages(cloud: Cloud, uid: string, at: PageKey) {
  const [open, loaded] = await Promise.all([cloud.signIn(uid, { at }), cloud.signIn(uid)]);
  return { page: open.page, loaded: loaded.page, errors: open.errors };
}

/** On the teacher's home; whose it is depends on the hour. */
const nextLesson = /^[A-Z0-9]+-\d+ · .+ · Phòng/;

const enrol = (cloud: Cloud, uid: string, status: 'active' | 'withdrawn') =>
  cloud.update(`enrollments/WAY-01_${uid}`, { status });

test('a teacher gets a class back with its lessons and materials', async () => {
  const cloud = await newCloud();
  const { page, loaded, errors } = await twoPages(cloud, 'demo-gv', 'gvHome');
  const home: Way = async (on) => {
    await open(on, 'gvHome');
    await shown(on, nextLesson);
    await shown(on, '14 buổi đã điểm danh');
  };
  const toClass: Way = async (on) => {
    await openClass(on, 'A1-07');
    await shown(on, 'My family tree');
    await shown(on, 'Chào hỏi, giới thiệu tên');
    await shown(on, /15 buổi đã điểm danh$/);
  };
  await toClass(page);
  await openLesson(page, 16);
  await page.getByRole('link', { name: '‹ Lớp A1-07' }).click();
  await shown(page, /^Có mặt · /);

  const held = cloud.get('classes/A1-07') ?? {};
  cloud.set('classes/A1-07', { ...held, staffUids: ['gv-2'], formerStaffUids: ['demo-gv'] });
  await shown(page, /^Lớp A1-07 vừa được trung tâm cập nhật/);
  await expectAsLoaded(page, loaded, home);

  cloud.set('classes/A1-07', held);
  // Nothing tells a teacher of a new class at once, but any news of the others does.
  cloud.update('classes/WAY-01', { capacity: 16 });
  await page.getByRole('article', { name: 'Lớp A1-07' }).waitFor();
  await expectAsLoaded(page, loaded, async (on) => {
    await home(on);
    await shown(on, '15 buổi đã điểm danh');
  });
  expect(await page.getByText('vừa được trung tâm cập nhật').count()).toBe(0);
  await toClass(page);
  await expectAsLoaded(page, loaded, async (on) => {
    await open(on, 'gvHome');
    await toClass(on);
  });
  expect(errors).toEqual([]);
});

test('homework that is typed for one class is stored whole, though another class ends meanwhile', async () => {
  const cloud = await newCloud();
  const { page } = await cloud.signIn('demo-gv', { at: 'gvHome' });
  await openClass(page, 'WAY-01');
  await page.locator('#oe-open-asg').click();
  await page.locator('#oe-asg-title').fill('Bưu thiếp');
  await page.locator('#oe-asg-material').selectOption('m-way-bieu-do');
  cloud.update('classes/A1-07', { staffUids: ['gv-2'] });
  await shown(page, /^Lớp A1-07 vừa được trung tâm cập nhật/);
  await button(page, 'Lưu nháp').click();
  await shown(page, /^Đã lưu nháp/);
  const stored = cloud.list('assignments').find(({ title }) => title === 'Bưu thiếp');
  expect(stored).toMatchObject({ classId: 'WAY-01', materialId: 'm-way-bieu-do' });
});

test('a learner gets a class back, though it was lost while its homework opened', async () => {
  const cloud = await newCloud();
  const { page, loaded } = await twoPages(cloud, 'demo-hv-a', 'lms');
  const toClass: Way = async (on) => {
    await open(on, 'lms');
    await openOwnCourse(on);
    await shown(on, 'Bảng âm tương tác');
    await shown(on, 'Làm quen, thống nhất nội quy');
    await button(on, 'Xem đề').first().waitFor();
  };
  await toClass(page);
  const slow = cloud.delay('call', 'learnerMaterialLink');
  await button(page, 'Xem đề').first().click();
  await slow.reached;
  enrol(cloud, 'demo-hv-a', 'withdrawn');
  await shown(page, /^Lớp WAY-01 vừa được trung tâm cập nhật/);
  slow.stop();

  enrol(cloud, 'demo-hv-a', 'active');
  await toClass(page);
  await expectAsLoaded(page, loaded, toClass);
  await button(page, 'Xem đề').first().click();
  await shown(page, 'Tệp đã sẵn trên dòng này.');
});

// Chance decides which answer comes first: a second try would hide what goes wrong only then.
test('a class that one child leaves stays the other’s until the family ends', { retry: 0 }, async () => {
  const cloud = await newCloud();
  const { page, loaded, errors } = await twoPages(cloud, 'demo-ph', 'phHome');
  const choose = async (name: string) => {
    await page.locator('#oe-ph-pick-home').click();
    await page.getByRole('option', { name }).click();
  };
  const materials: Way = async (on) => {
    await open(on, 'phHome');
    await on.getByRole('tab', { name: /^Học liệu \(/ }).click();
    await shown(on, 'Bảng âm tương tác');
    await on.getByRole('tab', { name: /^Bài tập \(/ }).waitFor();
  };
  await materials(page);
  enrol(cloud, 'demo-hv-a', 'withdrawn');
  await shown(page, 'Chưa có tài liệu nào được phát hành cho lớp của con.');
  await choose('Trần Minh Khôi');
  await expectAsLoaded(page, loaded, materials);
  await choose('Trần Hà Anh');
  enrol(cloud, 'demo-hv-a', 'active');
  await expectAsLoaded(page, loaded, materials);

  await open(page, 'adminSchedule');
  await shown(page, /^WAY-01/);
  // Both links end at once, and then each open window chooses a child by itself: two could end on different ones.
  await loaded.close();
  const link = (status: string) => {
    for (const child of ['demo-hv-a', 'demo-hv-b']) cloud.update(`familyLinks/demo-ph_${child}`, { status });
  };
  link('ended');
  await shown(page, 'Khoảng này chưa có buổi nào.');
  link('active');
  await shown(page, /^WAY-01/);
  const { page: another } = await cloud.signIn('demo-ph');
  await expectAsLoaded(page, another, async (on) => {
    await open(on, 'adminSchedule');
    await shown(on, /^WAY-01/);
  });
  expect(errors).toEqual([]);
});

test.each<[uid: string, at: PageKey, record: string | RegExp]>([
  ['demo-gv', 'gvHome', nextLesson],
  ['demo-ph', 'phHome', 'Buổi 1 · Có mặt'],
  ['demo-hv-a', 'adminSchedule', /^WAY-01/],
])('while %s is locked, the open page says that alone; afterwards all are back', async (uid, at, record) => {
  const cloud = await newCloud();
  const { page, loaded } = await twoPages(cloud, uid, at);
  await shown(page, record);
  cloud.update(`users/${uid}`, { active: false });
  await shown(page, /^Tài khoản vừa bị khóa/);
  await shown(page, 'Tài khoản đang bị tạm khóa');
  expect(
    await page
      .locator('main')
      .getByText(/WAY-01|Trần|Có mặt/)
      .count(),
  ).toBe(0);
  await loaded.reload();
  await open(loaded, at);
  await shown(loaded, 'Tài khoản đang bị tạm khóa');

  cloud.update(`users/${uid}`, { active: true });
  await shown(page, record);
  expect(await page.getByText('Tài khoản vừa bị khóa').count()).toBe(0);
  // Its page was loaded meanwhile, and opens by itself.
  await shown(loaded, record);
  await expectAsLoaded(page, loaded, async (on) => {
    await open(on, at);
    await shown(on, record);
  });
});
