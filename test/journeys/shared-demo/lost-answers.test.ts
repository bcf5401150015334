import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { unconfirmed } from '../../../src/common/outcome';
import type { CoursePlan } from '../../../src/provider/shared-demo/protocol';
import { open, painted } from '../../support/phone';
import { openBuilder } from '../../support/phone/courses';
import { formsOf } from '../../support/phone/forms';
import { newSharedDemo } from '../../support/shared-demo';

const unsure = unconfirmed('').message;

/**
 * The server does its work, unless the request itself is lost, and the phone never hears of it. The answer counts the
 * lost ones, and ends it.
 */
async function loseAnswers(page: Page, path: string, times = Number.POSITIVE_INFINITY, arrives = true) {
  let lost = 0;
  const address = `**/shared-demo${path}`;
  await page.route(address, async (route) => {
    if (lost === times) return route.continue();
    lost += 1;
    if (arrives) await route.fetch();
    await route.abort();
  });
  return async () => {
    await page.unroute(address);
    return lost;
  };
}

test('a hand-in whose answer is lost is stored once, and nothing untrue is said of it', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('hv');
  const { box, save, refused, button } = formsOf(page);
  const versions = async () => {
    const { submissions, submissionVersions } = (await demo.state()).collections;
    const id = 'way-noi-muon-den_demo-hv-a';
    return [
      submissions?.[id]?.text,
      Object.keys(submissionVersions ?? {}).filter((key) => key.includes(id)).length,
    ];
  };
  await open(page, 'submission', { id: 'way-noi-muon-den' });
  await box('Nội dung bài nộp').fill('Da Lat');
  const once = await loseAnswers(page, '/op', 1);
  await save('Nộp bài', 'Đã nộp phiên bản 1.');
  expect([await once(), await versions()]).toEqual([1, ['Da Lat', 0]]);

  // The line stays broken, and the next press goes through.
  await box('Nội dung bài nộp').fill('Da Lat in spring');
  const always = await loseAnswers(page, '/op');
  await refused('Nộp phiên bản mới', unsure);
  expect(await always()).toBeGreaterThan(1);
  await demo.restart();
  await button('Nộp phiên bản mới').click();
  await page.locator('#toast', { hasText: 'Đã nộp phiên bản 2.' }).waitFor({ state: 'attached' });
  await painted(page);
  expect(await versions()).toEqual(['Da Lat in spring', 1]);

  // Meant anew: what the screen shows is known to be stored.
  await save('Nộp phiên bản mới', 'Đã nộp phiên bản 3.');

  // What never arrived and was corrected since is not handed in after all.
  await box('Nội dung bài nộp').fill('Da Lat in sumer');
  const requests = await loseAnswers(page, '/op', undefined, false);
  await refused('Nộp phiên bản mới', unsure);
  await requests();
  await box('Nội dung bài nộp').fill('Da Lat in summer');
  await save('Nộp phiên bản mới', 'Đã nộp phiên bản 4.');
  expect(errors).toEqual([]);
});

test('a correction after a lost answer makes no second record', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('gv');
  const { box, refused, save } = formsOf(page);
  const titles = async () =>
    Object.values((await demo.state()).collections.assignments ?? {}).flatMap(({ title }) =>
      /^Thư cảm/.test(String(title)) ? title : [],
    );
  await open(page, 'assignmentEdit', { classId: 'WAY-01' });
  await box('Tên bài tập').fill('Thư cảm on');
  await box('Yêu cầu bài tập').fill('Viết 80 từ.');
  const always = await loseAnswers(page, '/op');
  await refused('Lưu bài giao', unsure);
  await always();
  expect(await titles()).toEqual(['Thư cảm on']);
  await box('Tên bài tập').fill('Thư cảm ơn');
  await save('Lưu bài giao', 'Đã lưu bài giao.');
  expect(await titles()).toEqual(['Thư cảm ơn']);
  expect(errors).toEqual([]);
});

test('after a lost answer one’s own numbers and class code are nobody else’s, however they were typed', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  const { box, number, refused, save } = formsOf(page);
  const saveTwice = async (name: string, message: string) => {
    const answers = await loseAnswers(page, '/op');
    await refused(name, unsure);
    await answers();
    await save(name, message);
  };
  await open(page, 'grading', { id: 'way-thu-moi', studentUid: 'hv-02' });
  await box('Điểm').fill('7,25');
  await page.getByRole('radio', { name: 'Công bố' }).check();
  await saveTwice('Lưu kết quả', 'Đã công bố kết quả.');
  await open(page, 'assignmentEdit', { id: 'way-thu-moi' });
  await box('Thang điểm').fill('10,50');
  await saveTwice('Lưu bài giao', 'Đã lưu bài giao.');
  await open(page, 'classEdit', { programId: 'P16' });
  await box('Mã lớp').fill('way-09');
  await number('Sức chứa').fill('013');
  await saveTwice('Lưu lớp', 'Đã lưu lớp.');
  const { grades, assignments, classes } = (await demo.state()).collections;
  expect(grades?.['way-thu-moi_hv-02']).toMatchObject({ score: 7.25, status: 'published' });
  expect(assignments?.['way-thu-moi']).toMatchObject({ maxScore: 10.5 });
  expect(classes?.['WAY-09']).toMatchObject({ capacity: 13 });
  expect(errors).toEqual([]);
});

test('a publication that never arrived is not repeated over a title that its person has not seen', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('admin');
  const { pick, refused, save } = formsOf(page);
  const certificate = { certId: 'cert-b2-dinh-phuc', classId: 'B2-01', studentUid: 'hv-49' };
  await open(page, 'certificateEdit', { id: certificate.certId });
  await pick('b2.pdf', 100, 'application/pdf');
  await save('Lưu tệp chứng nhận', 'Đã đính kèm tệp chứng nhận.');
  const requests = await loseAnswers(page, '/op', undefined, false);
  await refused('Công bố chứng nhận', unsure);
  await requests();
  const changed = { title: 'Khóa B2', kind: 'Hoàn thành khóa', issuedAt: '2026-12-20' };
  await demo.write('admin', 'certSave', { ...certificate, ...changed });
  await refused('Công bố chứng nhận', '• Tên chứng nhận: “Khóa B2”');
  const answers = await loseAnswers(page, '/op');
  await refused('Công bố chứng nhận', unsure);
  await answers();
  await save('Công bố chứng nhận', 'Đã công bố chứng nhận.');
  const { certificates } = (await demo.state()).collections;
  expect(certificates?.[certificate.certId]).toMatchObject({ title: 'Khóa B2', status: 'published' });
  expect(errors).toEqual([]);
});

test('a report in its list is corrected after a lost answer', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('gv');
  const { button, box, refused, save } = formsOf(page);
  await open(page, 'reports');
  await button('Mở báo cáo').first().click();
  await box('Điểm mạnh').fill('Doc to');
  const answers = await loseAnswers(page, '/op');
  await refused('Lưu báo cáo', unsure);
  await answers();
  await box('Điểm mạnh').fill('Đọc to');
  await save('Lưu báo cáo', 'Đã lưu báo cáo.');
  const { progressReports = {} } = (await demo.state()).collections;
  const strengths = Object.values(progressReports).map((report) => report.strengths);
  expect(strengths.filter((words) => /^\S+ to$/.test(String(words)))).toEqual(['Đọc to']);
  expect(errors).toEqual([]);
});

test('a course plan whose answer was lost is saved over itself, and over no colleague’s', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('gv');
  const { builder, dialog } = await openBuilder(page, 'P16');
  await builder.field('Mục tiêu').fill('Chào');
  const always = await loseAnswers(page, '/course-plan-save');
  await builder.press('Lưu cấu trúc');
  await builder.shows(unsure);
  await always();
  await builder.field('Mục tiêu').fill('Chào hỏi');
  await builder.press('Lưu cấu trúc');
  await builder.shows('Đã lưu cấu trúc trên Cloud.');
  const { lessons } = await demo.ask<{ lessons: CoursePlan[] }>('gv', '/course-plan?programId=P16');
  expect(lessons.map(({ objective, revision }) => [objective, revision])).toEqual([['Chào hỏi', 2]]);

  await builder.field('Mục tiêu').fill('Hỏi tên');
  const again = await loseAnswers(page, '/course-plan-save');
  await builder.press('Lưu cấu trúc');
  await builder.shows(unsure);
  await again();
  await demo.ask('admin', '/course-plan-save', { ...lessons[0], revision: 3, objective: 'Hỏi tuổi' });
  await builder.press('Lưu cấu trúc');
  await dialog.shows(/Hỏi tên.*Hỏi tuổi/s);
  expect(errors).toEqual([]);
});

test('of an upload only the missing answer is asked for again', async () => {
  const demo = await newSharedDemo();
  const { page, errors } = await demo.phone('gv');
  const sent: string[] = [];
  page.on('request', (request) => sent.push(new URL(request.url()).pathname));
  const material = `{ classId: 'WAY-01', title: 'Nghe', kind: 'worksheet', programId: 'P16' }`;
  await page.evaluate(`{
    window.file = new File([new Uint8Array(1200 * 1024)], 'nghe.mp3');
    window.store = () => OEAuth.data.saveMaterial(${material}, file).then(() => 'stored', ({ code }) => code);
    window.source = () => QuiloSharedDemo.uploadCourseSource({ programId: 'P16', sessionNo: 3, rightsConfirmed: true }, file)
      .then(() => 'stored', ({ code }) => code);
  }`);
  const part = await loseAnswers(page, '/material-upload-chunk', 1);
  for (const [press, path] of [
    ['store()', '/material-upload-commit'],
    ['source()', '/course-source-commit'],
  ] as const) {
    const always = await loseAnswers(page, path);
    expect(await page.evaluate(press)).toBe('unconfirmed');
    expect(await page.evaluate('QuiloSharedDemo.status')).toBe('Chưa đồng bộ · kiểm tra mạng rồi thử lại');
    await always();
    expect(await page.evaluate(press)).toBe('stored');
  }
  await part();
  expect(sent.filter((path) => path.endsWith('/material-upload-chunk'))).toHaveLength(2 * 3 + 1);
  const { materials = {} } = (await demo.state()).collections;
  expect(Object.values(materials).filter(({ title }) => title === 'Nghe')).toHaveLength(1);
  const { items } = await demo.ask('gv', '/course-library?programId=P16&sessionNo=3&q=nghe');
  expect(items).toHaveLength(1);
  expect(errors).toEqual([]);
});
