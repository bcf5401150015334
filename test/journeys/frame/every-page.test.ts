/** What holds for every page of every role. A new row of `pageRoles` joins by itself. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { demoCentre } from '../../../demo/centre';
import { accounts } from '../../../demo/people';
import { seed } from '../../../host/backend/seed';
import type { Seed } from '../../../host/backend/services';
import { isListed, rolesOf } from '../../../src/common/centre/page-roles';
import type { PageKey } from '../../../src/portal/portal';
import { knownRoles, pageRoles } from '../../../src/provider/roles';
import type { Role } from '../../../src/records';
import { accessibilityFaults } from '../../support/axe';
import { type Cloud, newCloud, open } from '../../support/cloud';
import { drawn } from '../../support/page';

const markup = '<u data-injected>&lt;</u>';

/** Every name and title of the centre ends in markup, also where another record repeats it. */
const markedCentre: Seed = {
  ...seed,
  async fill(services) {
    await seed.fill(services);
    const marked = ([key, value]: [string, unknown]) => [
      key,
      value && typeof value === 'string' && /^(name|title)$|(Name|Title)$/.test(key)
        ? `${value} ${markup}`
        : value,
    ];
    const { documents } = services;
    documents.commit(
      Object.keys(demoCentre().data.collections).flatMap((collection) =>
        documents.list(collection).map(([id, data]) => ({
          path: `${collection}/${id}`,
          data: Object.fromEntries(Object.entries(data).map(marked)),
        })),
      ),
    );
  },
};

interface Way {
  readonly role: Role;
  readonly from: PageKey;
  readonly presses: readonly string[];
}

const firstCourse = '.lms-foot .lms-btn-navy';
const firstClass = 'button:has-text("Mở lớp")';

/** A page about one class or lesson is reached from another. Other roles see it with nothing chosen. */
const waysIn: Partial<Record<PageKey, Way>> = {
  lmsLevel: { role: 'hv', from: 'lmsCourses', presses: [firstCourse] },
  lmsLesson: { role: 'hv', from: 'lmsCourses', presses: [firstCourse, 'a[data-state]'] },
  gvClass: { role: 'gv', from: 'gvHome', presses: [firstClass] },
  gvSession: { role: 'gv', from: 'gvHome', presses: [firstClass, 'role=button[name=/^Buổi 2 /]'] },
  adminClass: {
    role: 'admin',
    from: 'adminClasses',
    presses: ['.class-card', 'button:text-is("Hồ sơ lớp")'],
  },
};

const isPage = (key: string): key is PageKey => isListed(pageRoles, key);

/** What is wrong at each width, and all that the page has asked the server meanwhile. */
async function lookOver(page: Page, cloud: Cloud) {
  const faults: string[] = [];
  cloud.resetCounts();
  for (const width of [1440, 768, 360]) {
    await page.setViewportSize({ width, height: 900 });
    await drawn(page);
    const seen = await page.evaluate(() => {
      const { scrollWidth, clientWidth } = document.documentElement;
      const labels = [...document.querySelectorAll('[aria-label]')].map(({ ariaLabel }) => ariaLabel);
      // biome-ignore lint/performance/useDomNodeTextContent: only what is drawn counts, not the page's scripts
      const words = [document.body.innerText, ...labels].join('\n');
      return [
        ...(words.match(/.*(undefined|NaN|\bnull\b|\[object).*/g) ?? []),
        ...(document.querySelector('[data-injected]') ? ['a name became markup'] : []),
        ...(scrollWidth > clientWidth ? [`${scrollWidth - clientWidth} px too wide`] : []),
      ];
    });
    faults.push(...seen.map((fault) => `at ${width} px: ${fault}`));
  }
  return { faults, calls: cloud.asked.map(({ kind, names }) => `${kind} ${names}`) };
}

/** A page comes to rest: a last load may begin late, but one that asks at every render or resize never passes. */
async function expectSoundAtRest(page: Page, cloud: Cloud, key: PageKey): Promise<void> {
  const message = `the page ${key}`;
  await expect.poll(() => page.getByRole('main').textContent(), { message }).toMatch(/^(?!.*Đang tải).+/s);
  await expect.poll(() => lookOver(page, cloud), { message }).toEqual({ faults: [], calls: [] });
  expect(await accessibilityFaults(page, 'main'), message).toEqual([]);
}

test.each(knownRoles)('every page of the role %s is sound', async (role) => {
  const uid = accounts.find((account) => account.role === role)?.uid ?? '';
  const cloud = await newCloud(markedCentre);
  const { page, errors } = await cloud.signIn(uid, { width: 360 });
  await page.getByRole('main').getByText(markup).filter({ visible: true }).first().waitFor();
  for (const key of Object.keys(pageRoles).filter(isPage)) {
    if (!rolesOf(pageRoles, key).includes(role)) continue;
    const way = waysIn[key]?.role === role ? waysIn[key] : undefined;
    await open(page, way?.from ?? key);
    for (const control of way?.presses ?? []) await page.locator(control).first().click();
    await expectSoundAtRest(page, cloud, key);
    expect(errors, `the page ${key}`).toEqual([]);
  }
});
