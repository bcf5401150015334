/** The same day in the offline demo, where one device is everybody's in turn and a reload lies between them. */
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';
import { itIs } from '../../support/clock';
import { takeRole } from '../../support/portal';
import * as day from '../../support/portal/day';
import { openClass, openLesson, turnToMakeup } from '../../support/portal/teaching';

const date = day.wednesday;
const code = 'WAY-12';
const giang = { uid: 'demo-gv', name: 'Lê Thu Giang' };
/**
 * The learner is this one because the demo parent reads her results at the end without any link
 * being made in this test.
 */
const haAnh = { uid: 'demo-hv-a', name: 'Trần Hà Anh' };

test('one day in the offline demo', async () => {
  await itIs(date, '07:30');
  const { page, errors } = await newPage();
  // Everybody uses the same page in turn, so what one person saves has to be found on the device
  // by the next.
  const become = async (uid: string) => {
    await takeRole(page, uid);
    await page.locator('#oe-go-portal').click();
  };
  await page.goto('/lms/');

  await become('demo-admin');
  await day.createClass(page, code, giang);
  await day.enrol(page, haAnh);
  await day.planLesson(page, code, giang, { date, start: '08:00', end: '09:00' });
  await day.planLesson(page, code, giang, { date, start: '11:00', end: '12:00' });
  // The office does its whole share in the morning, even the certificate, before any roll is
  // taken. The lesson is cancelled by its hour but made up by its number, 2.
  await day.cancelLesson(page, code, '11:00', 'Mất điện');
  await day.planMakeup(page, code, 2, { date, start: '14:00', end: '15:00' });
  await day.issueCertificate(page, haAnh, code, 'Bưu thiếp hay nhất');

  // Five minutes after the make-up has ended, so both rolls can be taken in one visit. Lesson 2
  // opens first as the cancelled one, and the teacher turns from there to its make-up.
  await itIs(date, '15:05');
  await become(giang.uid);
  await openClass(page, code);
  await openLesson(page, 1);
  await day.takeRoll(page, 'Có mặt', '08:00');
  await day.logLesson(page, 'Chào hỏi và giới thiệu bản thân');
  await day.backToClass(page);
  await openLesson(page, 2);
  await turnToMakeup(page);
  await day.takeRoll(page, 'Đi muộn');
  await day.logLesson(page, 'Hỏi và chỉ đường');
  await day.backToClass(page);
  await day.giveHomework(page, 'Bưu thiếp từ Huế');

  await become(haAnh.uid);
  await day.handIn(page, code, 'Bưu thiếp từ Huế', 'buu-thiep.pdf');

  await become(giang.uid);
  // Taking a role again leads to the portal's start, so the class has to be opened anew.
  await openClass(page, code);
  await day.markWork(page, 'buu-thiep.pdf', '8,5', 'Lời văn tự nhiên.');
  await day.publishReport(page, haAnh, 'Mạnh dạn phát biểu');

  await become('demo-ph');
  await day.readTab(page, 'Tổng quan', /^Kỳ .+ · Mạnh dạn phát biểu$/, 'Buổi 2 · học bù · Đi muộn');
  await day.readTab(page, 'Bài tập', '8,5/10', 'Lời văn tự nhiên.');
  await day.readTab(page, 'Nhận xét & kết quả', 'Mạnh dạn phát biểu', 'Bưu thiếp hay nhất');

  await become('demo-admin');
  expect(await day.classReport(page, code)).toMatchObject(day.figuresOfTheDay);
  // Order and number both count. The entries follow the steps as taken here: the certificate
  // stands before the rolls, and nothing is logged about linking a parent.
  expect(await day.changeLog(page, date)).toEqual([
    ...['classCreate', 'Đặt sức chứa lớp', 'Ghi danh', 'Tạo buổi học', 'Tạo buổi học'],
    ...['Hủy buổi', 'Tạo buổi bù'],
    ...['certSave', 'certAttach', 'certPublish'],
    ...['attendanceSave', 'sessionLogSave', 'attendanceSave', 'sessionLogSave'],
    ...['assignmentSave', 'assignmentPublish', 'workSubmit', 'gradePublish', 'reportPublish'],
  ]);
  expect(errors).toEqual([]);
});
