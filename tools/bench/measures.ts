/** What the benchmark measures. An area adds a row for its heaviest screen, its busiest field or its dearest call. */
import { staffHosts } from '../../src/settings';
import { keystroke } from './keystroke';
import type { Take } from './lab';
import { requestsToHome } from './requests';
import { type Screen, start, weight } from './start';
import { operation, translation } from './work';

interface Measure {
  readonly take: Take;
  /** What it has to stay under. */
  readonly target?: number;
}

const frame = 17;

const website: Screen = { path: '/lms/', words: '#dc-root h1' };

/** A visit begins on the website, so the way home is a press on the account. */
const home = (account: string): Screen => ({
  path: '/lms/',
  account,
  width: 1440,
  press: ['#oe-go-portal'],
  words: '.topbar[data-kind=portal] ~ * h1',
});

/** At the staff's address a link opens its page directly. */
const staffPage = (key: string): Screen => ({
  ...home('demo-admin'),
  path: `http://${staffHosts[0]}/lms/#${key}`,
  press: [],
});

const phoneHome: Screen = { path: '/mobile/', account: 'demo-admin', words: 'main[aria-busy=false]' };

export const measures: Readonly<Record<string, Measure>> = {
  "portal: a visitor's first words, ms": { take: start(website), target: 1000 },
  'portal: loaded before them, KB': { take: weight(website, 'first words'), target: 400 },
  'portal: the whole page, KB': { take: weight(website, 'rest') },
  "portal: the administrator's home, ms": { take: start(staffPage('adminHome')), target: 1300 },
  'portal: that home by way of the website, ms': { take: start(home('demo-admin')), target: 1300 },
  "portal: a learner's home by way of the website, ms": {
    take: start({ ...home('demo-hv-b'), words: '.hv-next-when' }),
    target: 1300,
  },
  // The heaviest form: it keeps every key in the state, and the whole week stands behind it.
  'portal: a keystroke in the form for a series, ms': {
    take: keystroke({
      screen: staffPage('adminSchedule'),
      async reach(page) {
        await page.locator('.week-badge').first().waitFor();
        await page.locator('#oe-open-series').click();
      },
      field: '#oe-ser-class',
      keys: ['a', 'Backspace'],
      showsInFieldAlone: true,
    }),
    target: frame,
  },
  "portal: a keystroke in the store's search, ms": {
    take: keystroke({
      screen: staffPage('adminMaterials'),
      reach: (page) => page.locator('[data-material]').first().waitFor(),
      field: '#oe-mat-q',
      keys: [' ', 'Backspace'],
      showsInFieldAlone: true,
    }),
    target: frame,
  },
  "portal: a keystroke in the website editor's search, ms": {
    take: keystroke({
      screen: home('demo-admin'),
      async reach(page) {
        await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().click();
        await page.locator('[data-site-row]').first().waitFor();
      },
      field: '#oe-site-q',
      // Every row goes, every row comes back.
      keys: ['#', 'Backspace'],
    }),
    target: frame,
  },
  'portal: a mark in the roll call, ms': {
    take: keystroke({
      screen: home('demo-gv'),
      async reach(page) {
        await page.setViewportSize({ width: 360, height: 740 });
        await page.getByRole('article', { name: 'Lớp WAY-01' }).getByRole('button').click();
        await page.getByRole('button', { name: /^Buổi 5 / }).click();
        await page.locator('#oe-gv-tab-attend', { hasText: /(\d+)\/\1$/ }).click();
      },
      field: '.gv-roll-row:first-child :is([data-mark=absent], [data-mark=excused])',
      keys: ['Enter'],
    }),
    target: frame,
  },
  "portal: a keystroke in the timetable's teacher filter, ms": {
    take: keystroke({
      screen: staffPage('adminSchedule'),
      reach: (page) => page.locator('.week-badge').first().waitFor(),
      field: '#oe-sched-staff',
      keys: ['a', 'Backspace'],
    }),
    target: frame,
  },
  "portal: a keystroke in the learners' search, ms": {
    take: keystroke({
      screen: staffPage('adminPeople'),
      reach: (page) =>
        page
          .getByText(/hồ sơ đã tải/)
          .first()
          .waitFor(),
      field: '#oe-people-q',
      keys: ['n', 'Backspace'],
    }),
    target: frame,
  },

  'phone: the first signed-in screen, ms': { take: start(phoneHome), target: 1000 },
  'phone: a painted screen into English, ms': { take: translation(phoneHome, 'audit'), target: frame },
  'phone: the whole page, KB': { take: weight(phoneHome, 'rest') },

  "cloud: requests to a teacher's home": { take: requestsToHome('demo-gv') },
  // Ten times the people and classes, and three years of classes that are over.
  "cloud: requests to a teacher's home, grown centre": {
    take: requestsToHome('demo-gv', { times: 10, terms: 6 }),
    target: 50,
  },

  'provider: a read of the whole timetable, ms': {
    take: operation(home('demo-admin'), () => OEAuth?.data.listSessionsRange('2000-01-01', '2100-01-01')),
  },
  'provider: a write, kept on the device, ms': {
    take: operation(home('demo-admin'), (turn) =>
      OEAuth?.data.updatePerson('cm-hv-001', { phone: `09000001${10 + turn}` }),
    ),
  },
};
