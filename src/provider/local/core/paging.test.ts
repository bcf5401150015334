import { expect, test } from 'vitest';
import { page } from './paging';

const items = Array.from({ length: 120 }, (_, index) => index);

test.each([
  ['no options', undefined, [0, 50, 50]],
  ['the next page', { after: 50 }, [50, 50, 100]],
  ['its position as text', { after: '50' }, [50, 50, 100]],
  ['its position as the cursor', { after: null, cursor: 100 }, [100, 20, null]],
  ['the highest limit', { limit: 500 }, [0, 100, 100]],
  ['no limit', { limit: 0 }, [0, 50, 50]],
  ['a small limit', { limit: '8', after: 'x' }, [0, 8, 8]],
  ['past the end', { after: 200 }, [undefined, 0, null]],
])('%s', (_, options, [first, length, next]) => {
  const { rows, ...rest } = page(items, options);
  expect([rows[0], rows.length]).toEqual([first, length]);
  const hasMore = next !== null;
  const search = false;
  expect(rest).toEqual({ hasMore, done: !hasMore, cursor: next, after: next, next, total: 120, search });
});
