/*
 * Holds a table of importing file, imported file and verdict against `refusal`, which returns a
 * reason or, where the import is allowed, `undefined`.
 */
import { expect, test } from 'vitest';
import { refusal } from './arrows';

// Direction matters: `people` may import `kit`, but `kit` may not import `people`.
// `src/portal/portal` is open to an area because it stands directly in `portal/` and so belongs to
// no room.
test.each([
  ['src/portal/people/list', 'src/provider/contract', true],
  ['src/portal/people/list', 'src/portal/kit/load', true],
  ['src/portal/people/list', 'src/portal/portal', true],
  ['src/portal/people/list', 'src/portal/people/staff/rows', true],
  ['src/portal/component', 'src/portal/people/features', true],
  ['src/operational/start', 'src/mobile/model', true],
  ['tools/build', 'host/server', true],
  ['src/portal/people/list', 'src/portal/classes/rows', false],
  ['src/portal/frame/display', 'src/portal/website/content', false],
  ['src/portal/kit/load', 'src/portal/people/list', false],
  ['src/mobile/model', 'src/portal/kit/load', false],
  ['src/provider/local/core', 'src/runtime/phone', false],
  ['src/rules/schedule/index', 'src/provider/contract', false],
  ['src/common/text', 'src/rules/access', false],
  ['src/rules/schedule/index', 'test/fixtures/globals', false],
  ['host/server', 'tools/build', false],
])('%s may import %s: %s', (file, imported, isAllowed) => {
  expect(refusal(file, imported) === undefined).toBe(isAllowed);
});
