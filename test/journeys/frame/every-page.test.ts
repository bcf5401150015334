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

async function loaded(page: Page, cloud: Cloud): Promise<void> {
  const isQuiet = async () => {
    const asked = cloud.asked.length;
    const text = await page.evaluate(async () => {
      await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn, 50)));
      return document.querySelector('main')?.textContent;
    });
    return !!text && !text.includes('Đang tải') && cloud.asked.length === asked;
  };
  await expect.poll(isQuiet).toBe(true);
}

async function faultsOf(page: Page, cloud: Cloud): Promise<string[]> {
  const faults = await accessibilityFaults(page, 'main');
  await loaded(page, cloud);
  cloud.resetCounts();
  for (const width of [1440, 768, 360]) {
    await page.setViewportSize({ width, height: 900 });
    const seen = await page.evaluate(async () => {
      await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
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
  return [...faults, ...cloud.asked.map(({ kind, names }) => `at rest: ${kind} ${names}`)];
}

test.each(knownRoles)('every page of the role %s is sound', async (role) => {
  const uid = accounts.find((account) => account.role === role)?.uid ?? '';
  const cloud = await newCloud(markedCentre);
  const { page, errors } = await cloud.signIn(uid, { width: 360 });
  await page.getByRole('main').getByText(markup).filter({ visible: true }).first().waitFor();
  const faults: string[] = [];
  for (const key of Object.keys(pageRoles).filter(isPage)) {
    if (!rolesOf(pageRoles, key).includes(role)) continue;
    const way = waysIn[key]?.role === role ? waysIn[key] : undefined;
    await open(page, way?.from ?? key);
    for (const control of way?.presses ?? []) await page.locator(control).first().click();
    await loaded(page, cloud);
    const found = [...(await faultsOf(page, cloud)), ...errors.splice(0)];
    faults.push(...found.map((fault) => `${key}: ${fault}`));
  }
  expect(faults).toEqual([]);
});
