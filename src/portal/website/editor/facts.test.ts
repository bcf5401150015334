import { expect, test } from 'vitest';
import { portalPage, rendered } from '../../../../test/fixtures/portal-page';
import { unconfirmed } from './records';

test('facts that are not saved are something to lose on every page, until they are taken back', async () => {
  const page = await portalPage();
  const siteStored = { facts: { hotline: unconfirmed }, contact: {} };
  const typed = (evidence: string) => ({ siteFacts: { hotline: { ...unconfirmed, evidence } } });
  page.setState({ page: 'adminPeople', siteStored, ...typed('Giám đốc duyệt') });
  await rendered(page);
  expect(page.hasPageInput()).toBe(true);
  page.setState(typed(''));
  await rendered(page);
  expect(page.hasPageInput()).toBe(false);
});
