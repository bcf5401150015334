/*
 * Tests two guards for joining features: `refuseDoubleClaims` throws on a key claimed twice, while
 * `each` logs a failing feature and carries on.
 */
import { expect, test, vi } from 'vitest';
import { portalPage } from '../../test/fixtures/portal-page';
import { each, type Features, refuseDoubleClaims } from './join';
import type { Feature } from './portal';

test('a key that two features claim names both', async () => {
  const week = { state: { rows: null }, methods: { open() {} }, bindings: () => ({ title: '' }) };
  const page = await portalPage();
  // One feature under two names claims each of its keys twice. The error names the owners in the
  // order of the entries, so week comes before day.
  const twice = (feature: Feature) => () =>
    refuseDoubleClaims({ 'schedule/week': feature, 'schedule/day': feature }, page);
  expect(twice({ state: week.state })).toThrow('"rows" is claimed by schedule/week and by schedule/day.');
  expect(twice({ methods: week.methods })).toThrow('"open" is claimed by schedule/week and by schedule/day.');
  expect(twice({ bindings: week.bindings })).toThrow('"title" is claimed by');
});

test('a feature that fails leaves the others their turn', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const features: Features = { broken: { pages: [] }, sound: { pages: ['home'] } };
  const answers = each(Object.entries(features), ({ pages }) => {
    if (pages?.length === 0) throw new Error('no page');
    return pages;
  });
  // The failed feature leaves no gap: two were asked, and one answer came back.
  expect(answers).toEqual([['home']]);
  expect(log).toHaveBeenCalledWith('broken:', new Error('no page'));
  log.mockRestore();
});
