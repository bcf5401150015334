import { expect, test, vi } from 'vitest';
import { office, settled } from '../../../../test/fixtures/class-office';
import { loadScripts } from '../../../../test/fixtures/globals';
import type { DataOperations } from '../../../provider/contract';

class Field {
  value = '';
}

test('a change whose answer was lost and that is then corrected is stored as it was corrected', async () => {
  await loadScripts('class-ops');
  const stored = {
    id: 'A1',
    code: 'A1',
    programId: 'P04',
    sched: 'Thứ 2',
    room: 'Sảnh',
    status: 'open' as const,
  };
  const updateClass = vi.fn<DataOperations['updateClass']>(async ({ sched }) => {
    stored.sched = String(sched);
    if (updateClass.mock.calls.length === 1) throw new TypeError('Failed to fetch');
  });
  const page = await office({
    updateClass,
    classesByIds: async () => [{ ...stored }],
    roster: async () => ({ current: [], all: [] }),
  });
  for (const element of ['HTMLInputElement', 'HTMLSelectElement', 'HTMLTextAreaElement'])
    vi.stubGlobal(element, Field);
  const fields = new Map<string, Field>();
  const field = (id: string) => fields.get(id) ?? fields.set(id, new Field()).get(id);
  vi.stubGlobal('document', {
    getElementById: (id: string) => (id.startsWith('oe-class-') ? field(id) : null),
    activeElement: null,
    body: null,
  });

  await page.openClassForm('A1');
  await settled(page);
  for (const sched of ['Thứ 5', 'Thứ 6']) {
    Object.assign(field('oe-class-sched') ?? {}, { value: sched });
    await page.doSaveClass();
    await settled(page);
  }
  expect(stored.sched).toBe('Thứ 6');
});
