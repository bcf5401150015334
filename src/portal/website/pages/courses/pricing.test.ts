import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../../test/fixtures/globals';
import { portalPage } from '../../../../../test/fixtures/portal-page';
import { bindings } from './pricing';

beforeAll(() => loadScripts('site-info', 'site-content'));

test.each([
  ['6.900.000₫', '6.072.000₫'],
  ['12 500 000 đồng', '11.000.000₫'],
  ['6900000', '6.072.000₫'],
  ['Từ 6.900.000₫', 'Từ 6.072.000₫'],
  ['6.900.000 – 7.200.000₫', '6.900.000 – 7.200.000₫'],
  ['3.200.000đ/tháng', '2.816.000₫/\u200btháng'],
  ['3.200.000đ/tháng – 9.000.000đ/khóa', '3.200.000đ/\u200btháng – 9.000.000đ/\u200bkhóa'],
  ['6.900.000 đã gồm giáo trình', '6.900.000 đã gồm giáo trình'],
  ['6,9 triệu', '6,9 triệu'],
  ['Liên hệ 0912.345.678', 'Liên hệ 0912.345.678'],
  ['0912345000', '0912345000'],
  ['', 'Học phí công bố sau khi trung tâm xác nhận.'],
])('a level for "%s" costs "%s" with the whole path', async (price, whole) => {
  const data = { price };
  const page = await portalPage({
    term: 'full',
    siteDocs: [{ id: 'course__kinder', type: 'course', key: 'kinder', status: 'published', data }],
  });
  expect(bindings(page).plans.find(({ key }) => key === 'kinder')?.fee).toBe(whole);
});
