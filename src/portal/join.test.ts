import { expect, test, vi } from 'vitest';
import { portalPage } from '../../test/fixtures/portal-page';
import { each, type Features, joined, refuseDoubleClaims } from './join';

test('a key that two features claim names both', async () => {
  const week = { state: { rows: null }, methods: { open() {} }, bindings: () => ({ title: '' }) };
  const twice = { 'schedule/week': week, 'schedule/day': week };
  const page = await portalPage();
  expect(() => joined(twice, 'state')).toThrow('"rows" is claimed by schedule/week and by schedule/day.');
  expect(() => joined(twice, 'methods')).toThrow('"open" is claimed by schedule/week and by schedule/day.');
  const bound = { week: { bindings: week.bindings }, day: { bindings: week.bindings } };
  expect(() => refuseDoubleClaims(bound, page)).toThrow('"title" is claimed by');
});

test('a feature that fails leaves the others their turn', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const features: Features = { broken: { pages: [] }, sound: { pages: ['home'] } };
  const answers = each(features, ({ pages }) => {
    if (pages?.length === 0) throw new Error('no page');
    return pages;
  });
  expect(answers).toEqual([['home']]);
  expect(log).toHaveBeenCalledWith('broken:', new Error('no page'));
  log.mockRestore();
});
