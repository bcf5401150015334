/*
 * Runs the redirect rules over table cases, with host names drawn from the settings so that the
 * cases follow the configured addresses. An expected empty string means that the visitor stays on
 * the current address.
 */
import { expect, test } from 'vitest';
import { publicHosts, staffHosts } from '../../settings';
import * as rules from './addresses';

/**
 * Only `gvHome` lists staff roles alone, so it alone counts as a staff page; `pricing` is absent
 * here and so counts as a website page.
 */
const pageRoles = {
  gvHome: ['gv', 'admin'],
  lms: ['hv', 'admin'],
  adminSchedule: ['hv', 'ph', 'gv', 'admin'],
};
/**
 * The settings must name at least two public hosts, or `alternative.toUpperCase()` fails while the
 * table is built.
 */
const [website, alternative] = publicHosts;
const [office] = staffHosts;

test.each([
  ['a staff page on the website', website, 'gvHome', '', `${rules.STAFF_ORIGIN}/#gvHome`],
  [
    'the same under the other host name',
    alternative.toUpperCase(),
    'gvHome',
    '',
    `${rules.STAFF_ORIGIN}/#gvHome`,
  ],
  ['a page that learners open too', website, 'adminSchedule', '', ''],
  ['a teacher on the website', website, 'home', 'gv', `${rules.STAFF_ORIGIN}/#adminSchedule`],
  ['a parent at the office', office, 'adminSchedule', 'ph', `${rules.PUBLIC_ORIGIN}/#phHome`],
  ['a learner at the office', office, 'login', 'hv', `${rules.PUBLIC_ORIGIN}/#lms`],
  ['a website page at the office', office, 'pricing', '', `${rules.PUBLIC_ORIGIN}/#pricing`],
  ['the home page at the office', office, 'home', 'admin', `${rules.PUBLIC_ORIGIN}/`],
  ['signing in at the office', office, 'login', '', ''],
  ['a staff page at the office', office, 'gvHome', 'gv', ''],
  ['this machine', 'localhost', 'gvHome', 'gv', ''],
  ['an unknown host', '', 'gvHome', 'gv', ''],
])('where to go: %s', (_, host, page, role, address) => {
  expect(rules.crossOrigin(host, page, pageRoles, role)).toBe(address);
});

// A class link gives an empty page name because its workspace reads the hash itself.
test.each([
  ['#pricing', 'pricing'],
  ['#lmsLesson/7?tab=1', 'lmsLesson'],
  ['#home?x=/', 'home'],
  ['', ''],
  ['#lop/KA-01/lich', ''],
])('the hash %j names the page %j', (hash, page) => {
  expect(rules.hashPage(hash)).toBe(page);
});
