/** One day at the centre, from an empty room to a certificate: four people on four devices, and nothing behind their backs. */
import { expect, test } from 'vitest';
import type { Params } from '../../../src/runtime/phone';
import type { ScreenName } from '../../../src/runtime/phone-screens';
import { itIs } from '../../support/clock';
import { newCloud, open as openPage } from '../../support/cloud';
import { shown } from '../../support/page';
import { follow, open, said } from '../../support/phone';
import { signInToWindow } from '../../support/phone/operational';
import { goTo } from '../../support/portal';
import * as day from '../../support/portal/day';
import { approveLink, choosePerson, proposeLink } from '../../support/portal/people';
import { openClass, openLesson, turnToMakeup } from '../../support/portal/teaching';

const date = day.wednesday;
const code = 'WAY-12';
const giang = { uid: 'demo-gv', name: 'Lê Thu Giang' };
const linh = { uid: 'hv-02', name: 'Phạm Ngọc Linh' };
const father = { uid: 'ph-01', name: 'Phạm Văn Thành' };

test('one day at the centre', async () => {
  await itIs(date, '07:30');
  const cloud = await newCloud();

  // The office opens a class with two lessons, enrols a learner and links her father.
  const office = await cloud.signIn('demo-admin');
  await day.createClass(office.page, code, giang);
  await day.enrol(office.page, linh);
  await day.planLesson(office.page, code, giang, { date, start: '08:00', end: '09:00' });
  await day.planLesson(office.page, code, giang, { date, start: '11:00', end: '12:00' });
  await goTo(office.page, 'Học viên & phụ huynh');
  await choosePerson(office.page, `u:${linh.uid}`, linh.name);
  await proposeLink(office.page, `u:${father.uid}`, father.name);
  await approveLink(office.page);

  // The teacher takes the roll, logs the lesson and gives homework.
  await itIs(date, '09:05');
  const teacher = await cloud.signIn(giang.uid);
  await openClass(teacher.page, code);
  await openLesson(teacher.page, 1);
  await day.takeRoll(teacher.page, 'Có mặt', '08:00');
  await day.logLesson(teacher.page, 'Chào hỏi và giới thiệu bản thân');
  await day.backToClass(teacher.page);
  await day.giveHomework(teacher.page, 'Bưu thiếp từ Huế');

  // The learner hands in a file.
  const learner = await cloud.signIn(linh.uid, { width: 360 });
  await day.handIn(learner.page, code, 'Bưu thiếp từ Huế', 'buu-thiep.pdf');

  // The power fails: the second lesson is cancelled, and made up in the afternoon.
  await itIs(date, '10:30');
  await day.cancelLesson(office.page, code, '11:00', 'Mất điện');
  await day.planMakeup(office.page, code, 2, { date, start: '14:00', end: '15:00' });
  await itIs(date, '15:05');
  await goTo(teacher.page, 'Cổng giáo viên');
  await openClass(teacher.page, code);
  await openLesson(teacher.page, 2);
  await turnToMakeup(teacher.page);
  await day.takeRoll(teacher.page, 'Đi muộn');
  await day.logLesson(teacher.page, 'Hỏi và chỉ đường');

  // The teacher marks the work and publishes a report; the office issues a certificate.
  await day.backToClass(teacher.page);
  await day.markWork(teacher.page, 'buu-thiep.pdf', '8,5', 'Lời văn tự nhiên.');
  await day.publishReport(teacher.page, linh, 'Mạnh dạn phát biểu');
  await shown(teacher.page, '1 học viên · 2 buổi đã điểm danh');
  await day.issueCertificate(office.page, linh, code, 'Bưu thiếp hay nhất');

  // In the evening her father reads all of it.
  await itIs(date, '21:00');
  const parent = await cloud.signIn(father.uid, { width: 360 });
  await parent.page.locator('#oe-ph-pick-home').click();
  await parent.page.getByRole('option', { name: linh.name }).click();
  await day.readTab(parent.page, 'Tổng quan', /^Kỳ .+ · Mạnh dạn phát biểu$/, 'Buổi 2 · học bù · Đi muộn');
  await day.readTab(parent.page, 'Bài tập', '8,5/10', 'Lời văn tự nhiên.');
  await day.readTab(parent.page, 'Nhận xét & kết quả', 'Mạnh dạn phát biểu', 'Bưu thiếp hay nhất');

  // So does the learner, back at her page.
  await learner.page.reload();
  await openPage(learner.page, 'lmsProgress');
  await shown(learner.page, 'Mạnh dạn phát biểu');
  await shown(learner.page.locator('#oe-lms-certs'), 'Bưu thiếp hay nhất');

  // The office's report counts the make-up once, and its log holds everybody's steps, each once.
  expect(await day.classReport(office.page, code)).toMatchObject(day.figuresOfTheDay);
  expect(await day.changeLog(office.page, date)).toEqual([
    ...['classCreate', 'Đặt sức chứa lớp', 'Ghi danh', 'Tạo buổi học', 'Tạo buổi học'],
    ...['Đề nghị liên kết phụ huynh', 'Duyệt liên kết phụ huynh'],
    ...['attendanceSave', 'sessionLogSave', 'assignmentSave', 'assignmentPublish', 'workSubmit'],
    ...['Hủy buổi', 'Tạo buổi bù', 'attendanceSave', 'sessionLogSave'],
    ...['gradePublish', 'reportSave', 'reportPublish'],
    ...['certSave', 'certAttach', 'certPublish'],
  ]);

  // The read-only window shows the same day.
  const reader = await signInToWindow(cloud, 'demo-admin');
  const screen = async (name: ScreenName, params: Params = { classId: code }) => {
    await open(reader.page, name, params);
    return said(reader.page);
  };
  expect(await screen('classes', { id: code })).toMatch(
    /1 học viên \/ 12 chỗ.+08:00.+11:00–12:00\s+Đã nghỉ.+14:00–15:00\s+Học bù/s,
  );
  expect(await screen('student', { classId: code, uid: linh.uid })).toMatch(
    /Chuyên cần\s+Buổi 1 · present\s+Buổi 2 · late\s+Báo cáo\s+\d{4}-\d\d · Đã /,
  );
  expect(await screen('assignments')).toContain('Bưu thiếp từ Huế');
  await follow(reader.page, /^Xem (bài|yêu cầu|kết quả)/);
  expect(await follow(reader.page, 'Bài nộp & chấm điểm')).toMatch(/Phạm Ngọc Linh\s+Phiên bản 1/);
  expect(await screen('reports')).toContain(`${code} · ${linh.name} · ${date.slice(0, 7)}`);
  expect(await screen('certificates')).toContain('Bưu thiếp hay nhất');
  expect(await screen('audit')).toMatch(
    /certPublish.+gradePublish.+sessionMakeup.+workSubmit.+attendanceSave.+classCreate/s,
  );
  expect([office, teacher, learner, parent, reader].flatMap(({ errors }) => errors)).toEqual([]);
});
