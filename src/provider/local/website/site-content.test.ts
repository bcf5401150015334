/*
 * Saves website content through an offline centre and looks at what its store then holds. The
 * first test covers how a save finds its record, the second the list of hidden built-in items that
 * is kept beside the items.
 */
import { expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';
import { unchecked } from '../../../../test/fixtures/unchecked';

test('website content has one record for each type and key, and a new one without them', async () => {
  const { core, data } = offlineCentre();
  const before = core.store.entries('siteContent').length;
  await unchecked(data).saveSiteContent({ type: 'facts', key: 'hours', status: 'draft', order: 2 });
  // The second save leaves out `order` but still answers 2, so a save keeps the fields it is not
  // given.
  const saved = await unchecked(data).saveSiteContent({
    type: 'facts',
    key: 'hours',
    status: 'published',
    opId: 'a',
  });
  expect(saved).toMatchObject({ id: 'facts__hours', status: 'published', order: 2 });
  // The operation id belongs to the request and must not end up in the stored content.
  expect(core.doc('siteContent', saved.id)).not.toHaveProperty('opId');
  const first = await unchecked(data).saveSiteContent({ title: 'Khai giảng', body: 'Tháng 10' });
  const second = await unchecked(data).saveSiteContent({ title: 'Nghỉ lễ', body: '2/9' });
  await unchecked(data).saveSiteContent({ id: first.id, title: 'Khai giảng sớm' });
  // Five saves add three records: one for the hours and one for each title, since the last save
  // names an existing id.
  expect(core.store.entries('siteContent')).toHaveLength(before + 3);
  expect(core.doc('siteContent', first.id)).toMatchObject({ title: 'Khai giảng sớm', body: 'Tháng 10' });
  expect(core.doc('siteContent', second.id)).toMatchObject({ title: 'Nghỉ lễ' });
});

test('visitors learn which built-in items of the website were taken off', async () => {
  await loadScripts('site-content');
  const { core, data } = offlineCentre();
  // Saves one item and returns the hidden list as stored afterwards, or undefined while there is
  // none. The calls below build on each other, so their order matters.
  const hiddenAfter = async (type: string, key: string, status: string, builtin = true) => {
    await unchecked(data).saveSiteContent({ type, key, status, builtin, data: {} });
    return core.doc('siteContent', 'facts__hidden')?.data;
  };
  expect(await hiddenAfter('home', 'hero', 'archived')).toBeUndefined();
  // An item that is not built in never enters the list.
  expect(await hiddenAfter('news', 'xnew', 'archived', false)).toBeUndefined();
  expect(await hiddenAfter('news', 'n1', 'archived')).toEqual({ ids: ['news__n1'] });
  // A draft hides a built-in item just as archiving does, and archiving it afterwards does not
  // list it twice.
  expect(await hiddenAfter('job', 'j2', 'draft')).toEqual({ ids: ['news__n1', 'job__j2'] });
  expect(await hiddenAfter('job', 'j2', 'archived')).toEqual({ ids: ['news__n1', 'job__j2'] });
  expect(await hiddenAfter('news', 'n1', 'published')).toEqual({ ids: ['job__j2'] });

  // The item and the list are kept together: a device that has room for one write more keeps both.
  const { device } = core.environment;
  const { write } = device;
  // The first write goes through and then marks the device as full. If the item and the list were
  // written separately, the second write would find no room.
  device.write = (key, value) => {
    write(key, value);
    Object.assign(core.environment, { full: true });
  };
  // `news__n1` was taken out when it was published, so it now comes back at the end.
  expect(await hiddenAfter('news', 'n1', 'archived')).toEqual({ ids: ['job__j2', 'news__n1'] });
});
