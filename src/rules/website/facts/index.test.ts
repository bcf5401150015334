/*
 * Covers the way from stored flags and entered contacts to the public view: which flags confirm a
 * fact, what a closed or open view says, and how the live view is replaced. The live view is
 * module state shared by the tests, so it is reset after each one.
 */
import { afterEach, expect, test } from 'vitest';
import {
  build,
  DRAFT,
  defaultFacts,
  fmtVnd,
  isConfirmed,
  live,
  mergeFacts,
  setLive,
  withContact,
} from './index';

const yes = { verified: true, evidence: 'Biên bản 12/2026' };
/**
 * The keys come from the defaults, so a newly added fact is confirmed here as well.
 */
const allConfirmed = Object.fromEntries(Object.keys(defaultFacts()).map((key) => [key, yes]));
// Without arguments setLive goes back to unconfirmed facts, DRAFT contacts and the DEMO_FILL
// setting.
afterEach(() => setLive());

test.each([
  ['with evidence', yes, true],
  ['with blanks for evidence', { verified: true, evidence: '  ' }, false],
  ['by a text', { verified: 'true', evidence: 'x' }, false],
  ['not at all', undefined, false],
])('a fact confirmed %s', (_, fact, confirmed) => {
  expect(isConfirmed(fact)).toBe(confirmed);
});

test('stored flags keep to the known facts', () => {
  // email is no record here, so it ends up as the unconfirmed default; other is not a known fact
  // and disappears.
  const merged = mergeFacts({ hotline: yes, email: 'yes', other: yes });
  expect(merged).toEqual({ ...defaultFacts(), hotline: yes });
});

test('nothing that nobody confirmed stands in the public texts', () => {
  // draft, draftAddr and draftPhone carry provisional values by design, so they are taken out
  // before the rest is searched.
  const { draft, campuses, ...shown } = build();
  const texts = JSON.stringify([shown, campuses.map(({ draftAddr, draftPhone, ...row }) => row)]);
  const { hotline, email, hq, zalo, facebook, students, schools } = draft;
  const claims = [hotline.display, hotline.tel, email, hq, zalo, facebook, students, schools, '2012', '₫'];
  expect(claims.filter((claim) => texts.includes(claim))).toEqual([]);
  expect(shown.cityRows.map(({ city }) => city)).toEqual(['Khu vực hoạt động']);
});

test('confirmed facts open their claims', () => {
  const view = build(allConfirmed, { hotlineDisplay: ' 1800 0000 ', hotlineTel: '18000000', email: 5 });
  // Pins the number of fields in the view; adding or removing one means changing it here too.
  expect(Object.keys(view)).toHaveLength(97);
  expect(view).toMatchObject({
    hotlineLabel: 'Hotline 1800 0000',
    callHref: 'tel:18000000',
    emailHref: `mailto:${DRAFT.email}`,
    campusHeroTitle: '4 cơ sở,\nmột chuẩn vận hành',
    campusEyebrow: '4 cơ sở · 2 thành phố',
    aboutHero: 'Bắt đầu từ một lớp học 9 người, năm 2012',
    classSizeLabel: 'tối đa 12 học viên',
    hireSteps: null,
    intakeReady: true,
    demoFill: false,
  });
  // 'constructor' exists on every plain object by inheritance and must not be taken for a price.
  expect(['corp', 'other', 'constructor'].map(view.priceOf)).toEqual(['12.500.000₫', '', '']);
});

test('a contact of blanks keeps the provisional one', () => {
  expect(withContact({ hq: '  ', zalo: null })).toEqual(DRAFT);
});

test('the live view stays one object until it is replaced, and shows provisional campuses and prices', () => {
  const before = live();
  expect(live()).toBe(before);
  expect(before).toMatchObject({ campusOk: false, campusListed: true, priceListed: true, contactOk: false });
  expect(setLive({ hotline: yes })).toBe(live());
  expect(live()).toMatchObject({ contactOk: true, campusListed: true });
});

// An empty object leaves the choice to DEMO_FILL. Once the key is present its own value decides,
// so 0 switches the provisional values off.
test.each([
  [{}, true],
  [{ demoFill: false }, false],
  [{ demoFill: 0 }, false],
])('with the options %j provisional campuses are listed: %s', (options, listed) => {
  const view = setLive(null, null, options);
  expect([view.campusListed, view.priceOf('corp')]).toEqual([
    listed,
    listed ? '12.500.000₫' : view.pendingPrice,
  ]);
});

test.each([
  [6_072_000, '6.072.000₫'],
  [1234.5, '1.235₫'],
  [999, '999₫'],
  ['miễn phí', ''],
  [Number.POSITIVE_INFINITY, ''],
])('%s dong is %j', (amount, shown) => {
  expect(fmtVnd(amount)).toBe(shown);
});
