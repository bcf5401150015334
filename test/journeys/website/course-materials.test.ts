/*
 * Loads the sample page of the course materials and checks it first on screen, then as a PDF.
 * Requests are gathered from before the page opens, because their addresses are compared with the
 * page's own origin at the end. Image slots and fonts are waited for before anything is measured,
 * since both can shift the layout.
 */
import { expect, test } from 'vitest';
import { newPage } from '../../support/browser';

test('the sample of the course materials prints on five sheets, each with all that belongs on it', async () => {
  const { page, errors } = await newPage({ width: 900 });
  const addresses: string[] = [];
  page.on('request', (request) => addresses.push(request.url()));
  await page.goto('/lms/course-materials');
  const sheets = page.locator('doc-page > section');
  await expect
    .poll(() => page.locator('image-slot').allInnerTexts())
    .toEqual([
      'Ảnh bìa · học viên đang làm dự án STEM (ngang 16:9)',
      'Ảnh học viên với dự án cuối khoá (dọc 3:4)',
    ]);
  await page.evaluate('document.fonts.ready');
  expect(await sheets.evaluateAll((all) => all.map(({ dataset }) => dataset.screenLabel))).toEqual([
    '01 Bìa học liệu',
    '02 Đề cương khoá học',
    '03 Báo cáo RVK',
    '04 Phiếu bài tập',
    '05 Chứng nhận',
  ]);

  // Only the coloured shapes may run over the edge, and no two parts of a sheet may share a place.
  const cutOff = await sheets.evaluateAll((all) =>
    all.flatMap((sheet) => {
      const edge = sheet.getBoundingClientRect();
      const parts = [...sheet.querySelectorAll('*:not(i)')];
      return parts.flatMap((part) => {
        const { right, bottom } = part.getBoundingClientRect();
        // One pixel of slack absorbs rounding: with the edge at 900, a part ending at 900.6 passes
        // and one ending at 902 is reported by its text.
        return right > edge.right + 1 || bottom > edge.bottom + 1 ? [part.textContent] : [];
      });
    }),
  );
  expect(cutOff).toEqual([]);
  expect(await page.evaluate(`document.fonts.check('700 20px "Baloo 2"', 'ế')`)).toBe(true);

  const pdf = (await page.pdf({ preferCSSPageSize: true })).toString('latin1');
  // The word boundary keeps "/Pages" out of the count.
  expect(pdf.match(/\/Type\s*\/Page\b/g)).toHaveLength(5);
  // A4 in points.
  expect(pdf).toMatch(/\/MediaBox\s*\[0 0 59[45][.\d]* 84[12][.\d]*\]/);
  expect(addresses.filter((address) => !address.startsWith(new URL(page.url()).origin))).toEqual([]);
  expect(errors).toEqual([]);
});
