import { afterEach, expect, test, vi } from 'vitest';
import { trace } from './rights-trace';

afterEach(() => vi.unstubAllGlobals());

test('writes only while someone watches', () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  const page: { __QUILO_RIGHTS_TRACE?: boolean; __QUILO_RIGHTS_LOG?: unknown[] } = {};
  trace('listener');
  vi.stubGlobal('window', page);
  trace('listener');
  expect(page).toEqual({});
  page.__QUILO_RIGHTS_TRACE = true;
  trace('response', { ids: ['KA'] });
  trace('dom');
  expect(page.__QUILO_RIGHTS_LOG).toEqual([
    { t: expect.any(Number), step: 'response', extra: { ids: ['KA'] } },
    { t: expect.any(Number), step: 'dom', extra: {} },
  ]);
  expect(console.log).toHaveBeenCalledTimes(2);
});
