import { beforeAll, expect, test, vi } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { portalPage, rendered, signIn } from '../../../../test/fixtures/portal-page';
import { fields } from '../../../common/record';
import type { Row } from '../../../provider/contract';
import type { SiteContent } from '../../../records';
import type { Portal } from '../../portal';
import { unconfirmed, updated } from './records';

beforeAll(() => loadScripts('site-info', 'site-content'));

/** Remembers what it has done. At first its answers are lost once it has written something. */
function server(id: string) {
  const records = new Map<string, Row<SiteContent>>();
  const known = new Set<unknown>();
  const line = { isBad: true };
  const answer = <Answer>(value: Answer): Answer => {
    if (line.isBad && known.size > 0) throw new TypeError('Failed to fetch');
    return value;
  };
  signIn(
    { uid: 'admin1', role: 'admin' },
    {
      adminSiteContent: async () => answer([...records.values()]),
      async saveSiteContent(input) {
        const record = { ...input, id };
        const { opId } = fields(input);
        if (!known.has(opId)) records.set(id, record);
        known.add(opId);
        return answer(record);
      },
    },
  );
  return { records, line };
}

async function confirmHotline(page: Portal): Promise<void> {
  const hotline = { verified: true, evidence: 'Giám đốc duyệt' };
  page.setState(({ siteFacts }) => ({ siteFacts: { ...siteFacts, hotline } }));
  await rendered(page);
  await page.saveSiteFacts();
}

async function hideArticle(page: Portal): Promise<void> {
  const { siteAdminDocs } = page.state;
  const rows = globalThis.OESiteContent?.adminRows('news', page.siteBase(), siteAdminDocs ?? []) ?? [];
  for (const row of rows) if (row.key === 'n5') await page.quickSiteStatus('news', row, 'archived');
}

const cases = [
  ['a fact', confirmHotline, 'facts__public', { data: { hotline: unconfirmed } }, ': “Chưa công bố”'],
  ['a built-in article', hideArticle, 'news__n5', { status: 'published' }, 'Trạng thái: “Đã công bố'],
] as const;

test.each(cases)(
  '%s put back by a colleague after a lost answer is told',
  async (_, press, id, undone, told) => {
    const page = await portalPage({ page: 'adminContent' });
    const { records, line } = server(id);
    updated(page);
    await vi.waitFor(() => expect(page.state.siteStored).not.toBeNull());
    const pressed = async () => {
      await press(page);
      await rendered(page);
      return page.state.siteNotice?.text;
    };
    expect(await pressed()).toContain('chưa rõ đã lưu hay chưa');
    const written = records.get(id);
    line.isBad = false;
    records.set(id, { ...written, id, ...undone });
    expect(await pressed()).toContain(told);
    expect(await pressed()).toMatch(/^Đã /);
    expect(records.get(id)).toMatchObject({ status: written?.status, data: written?.data });
  },
);
