/*
 * Runs the administrators' write operations against a fixture core and checks both the answer and
 * what the store holds afterwards. `centre` builds a core, signs in a chosen account and registers
 * the operations, and the tests then work on that core alone. Many of them take a count or the
 * full text of the store first, to show that an edit adds no record or that a refused call changes
 * nothing. Steps within a test build on one another, so their order matters.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { fixtureCore, fixtureNow, signInFixture } from '../../../../test/fixtures/local-provider';
import { administrativeOperations } from './administrative';
import { classReads } from './classes';

// The expected programme name is looked up in `OE_PROGRAMS`. Without the list it would be
// undefined, which `toEqual` does not tell from a missing property.
beforeAll(() => loadScripts('programs'));

function centre(uid = 'demo-admin') {
  const core = fixtureCore(uid);
  const data = administrativeOperations(core);
  // Registered on the core because some calls go through `core.call`: `setRole` reaches
  // `adminUpdateUser` that way, and the enrolment test asks for the roster.
  Object.assign(core.operations, classReads(core), data);
  return { core, data };
}

describe('classes', () => {
  test('the form that sends only a code makes, edits and fills one class', async () => {
    const { core, data } = centre();
    const classes = core.store.entries('classes').length;
    const place = { roomId: 'room-101', campusId: 'campus-1', room: 'Phòng 101', campusLabel: 'Cơ sở Một' };
    // The empty `room` must lose to the one in `place`, which is spread later; the code is trimmed
    // and upper-cased to WAY-02.
    const form = { code: ' way-02 ', programId: 'P16', staffUid: 'demo-gv', sched: 'Thứ 2', room: '', place };
    const created = await data.createClass(form);
    expect(created).toEqual({
      id: 'WAY-02',
      code: 'WAY-02',
      programId: 'P16',
      programName: globalThis.OE_PROGRAMS?.find(({ id }) => id === 'P16')?.name,
      staffUids: ['demo-gv'],
      studentUids: [],
      status: 'open',
      sched: 'Thứ 2',
      ...place,
      updatedAtMs: fixtureNow,
    });

    // A null `place` differs from an absent one: it empties the room and campus ids and the label,
    // while `room` comes from the form. The empty `staffUid` is dropped, so the teacher set at
    // creation stays.
    await data.updateClass({ code: 'WAY-02', staffUid: '', sched: 'Thứ 3', room: 'Sân', place: null });
    // No class lies under "way-02" as typed, so the upper-cased code is tried next; the text "12"
    // is stored as a number.
    expect(await data.setClassCapacity('way-02', '12')).toEqual({
      ...created,
      sched: 'Thứ 3',
      room: 'Sân',
      roomId: '',
      campusId: '',
      campusLabel: '',
      capacity: 12,
    });
    // One more than at the start: the edit and the capacity went to the record that was created.
    expect(core.store.entries('classes')).toHaveLength(classes + 1);
    await expect(data.createClass(form)).rejects.toMatchObject({ message: 'Mã lớp đã tồn tại.' });
  });

  test('a class keeps the status and the teachers that the form gives', async () => {
    const { data } = centre();
    // An id is used exactly as given; only a code is upper-cased.
    expect(await data.createClass({ id: 'x1' })).toMatchObject({ id: 'x1', status: 'open', staffUids: [] });
    // The form's fields are spread after the defaults, so "draft" replaces "open" and the given
    // list replaces the empty one.
    const given = { code: 'X2', status: 'draft', staffUids: ['gv-hai'] };
    expect(await data.createClass(given)).toMatchObject(given);
  });

  // The empty text is refused here although the class forms accept it, because this operation
  // hands the value straight to `readCapacity`.
  test.each(['abc', '0', '2.5', '', Number.NaN])('refuses the capacity %j', async (capacity) => {
    const { core, data } = centre();
    await expect(data.setClassCapacity('WAY-01', capacity)).rejects.toMatchObject({ code: 'demo-only' });
    expect(core.store.get('classes', 'WAY-01')?.capacity).toBe(4);
  });

  test('the class forms may leave the seats open, and keep no other text for them', async () => {
    const { core, data } = centre();
    expect(await data.createClass({ code: 'X3', capacity: '12' })).toMatchObject({ capacity: 12 });
    // An empty capacity skips the reading of a number and is stored as it came, which leaves the
    // seats open.
    expect(await data.createClass({ code: 'X4', capacity: '' })).toMatchObject({ capacity: '' });
    await expect(data.createClass({ code: 'X5', capacity: 'abc' })).rejects.toThrow('Sức chứa không hợp lệ.');
    await expect(data.updateClass({ code: 'X3', capacity: 'abc' })).rejects.toThrow('Sức chứa không hợp lệ.');
    // The bad number is refused while the record is still being put together, so X3 keeps its 12
    // and X5 is never written.
    expect(core.store.get('classes', 'X3')?.capacity).toBe(12);
    expect(core.store.get('classes', 'X5')).toBeUndefined();
  });
});

describe('enrolments', () => {
  test('a learner leaves and comes back on one record', async () => {
    const { core, data } = centre();
    const before = core.store.entries('enrollments').length;
    expect(await data.unenrollStudent('WAY-01', 'demo-hv-a')).toMatchObject({ status: 'withdrawn' });
    // The id is built from class and learner, so enrolling again writes over the withdrawn record
    // instead of adding a second one.
    expect(await data.enrollStudent('WAY-01', 'demo-hv-a')).toMatchObject({
      id: 'WAY-01_demo-hv-a',
      status: 'active',
    });
    expect(core.store.entries('enrollments')).toHaveLength(before);
  });

  test('a person without an account is enrolled, listed and withdrawn by the key of the pickers', async () => {
    const { core, data } = centre();
    const key = 'person:pe-dung';
    // The "person:" mark is cut off before the id is built, leaving pe-dung as both `uid` and the
    // end of the key.
    expect(await data.enrollStudent('KID-01', key)).toMatchObject({ id: 'KID-01_pe-dung', uid: 'pe-dung' });
    const { current } = await core.call('roster', 'KID-01');
    expect(current.at(-1)).toMatchObject({ personId: 'pe-dung', name: 'Vũ Dung' });
    // A status given by the caller replaces the default "withdrawn".
    expect(await data.unenrollStudent('KID-01', key, 'reserved')).toMatchObject({ status: 'reserved' });
    // The shipped enrolment names the person only in `personId`.
    expect(await data.unenrollStudent('WAY-01', key)).toMatchObject({ id: 'WAY-01_pe-dung' });
  });

  // Neither key leads to an enrolment, so the call is refused without a reason of its own and the
  // general message appears.
  test.each(['hv-unknown', ''])('withdrawing %j touches nobody', async (uid) => {
    const { core, data } = centre();
    const before = core.store.text();
    await expect(data.unenrollStudent('WAY-01', uid)).rejects.toMatchObject({
      code: 'demo-only',
      message: 'Thao tác này chưa mô phỏng trong bản demo; hệ thống thật sẽ nối sau.',
    });
    expect(core.store.text()).toBe(before);
  });
});

describe('people and accounts', () => {
  test('a people record is made once and then changed', async () => {
    const { core, data } = centre();
    const created = await data.peopleUpsert({ opId: 'c1', kind: 'hv', name: 'Đỗ Én', phone: '' });
    expect(created).toMatchObject({ peopleId: created.id, name: 'Đỗ Én', nameNoMark: 'do en' });
    const people = core.store.entries('people').length;
    // The patch has no name, so no new search key is made and the stored name must survive the
    // merge.
    const changed = await data.peopleUpsert({ peopleId: created.id, archived: true });
    expect(changed).toMatchObject({ peopleId: created.id, name: 'Đỗ Én', archived: true });
    expect(core.store.entries('people')).toHaveLength(people);
  });

  test('the key of the call wins over an id inside the patch', async () => {
    const { core, data } = centre();
    // Both ids in the patch belong to other records; the operations set the key of the call after
    // spreading the patch, so those records stay as they were.
    const patch = { id: 'pe-dung', uid: 'demo-gv', name: 'Tên Mới' };
    expect(await data.updatePerson('pe-giang', patch)).toMatchObject({
      id: 'pe-giang',
      nameNoMark: 'ten moi',
    });
    expect(await data.adminUpdateUser('hv-chi', patch)).toMatchObject({ uid: 'hv-chi', name: 'Tên Mới' });
    expect(core.store.get('people', 'pe-dung')?.name).toBe('Vũ Dung');
    expect(core.store.get('users', 'demo-gv')?.name).toBe('Lê Thu Giang');
  });

  test('the last administrator stays one', async () => {
    const { data } = centre();
    const last = { message: 'Không khóa hoặc hạ quản trị viên cuối cùng' };
    await expect(data.setRole('demo-admin', 'gv')).rejects.toMatchObject(last);
    await expect(data.adminUpdateUser('demo-admin', { active: false })).rejects.toMatchObject(last);
    // The check looks at the account as it would be after the patch: a new phone number leaves it
    // an active administrator, so this passes.
    await data.adminUpdateUser('demo-admin', { phone: '0900000000' });
    // With a second administrator in place, the same demotion that was refused above goes through.
    await data.setRole('demo-gv', 'admin');
    expect(await data.setRole('demo-admin', 'gv')).toMatchObject({ role: 'gv' });
  });
});

test('website content has one record for each type and key, and a new one without them', async () => {
  const { core, data } = centre();
  const before = core.store.entries('siteContent').length;
  await data.saveSiteContent({ type: 'facts', key: 'hours', status: 'draft', order: 2 });
  // Type and key form the id facts__hours, so this second save meets the first record and keeps
  // its order of 2.
  const saved = await data.saveSiteContent({ type: 'facts', key: 'hours', status: 'published' });
  expect(saved).toMatchObject({ id: 'facts__hours', status: 'published', order: 2 });
  const first = await data.saveSiteContent({ title: 'Khai giảng', body: 'Tháng 10' });
  const second = await data.saveSiteContent({ title: 'Nghỉ lễ', body: '2/9' });
  await data.saveSiteContent({ id: first.id, title: 'Khai giảng sớm' });
  // Five saves leave three new records: the facts item and the two without type and key; the last
  // save names an existing id.
  expect(core.store.entries('siteContent')).toHaveLength(before + 3);
  expect(core.doc('siteContent', first.id)).toMatchObject({ title: 'Khai giảng sớm', body: 'Tháng 10' });
  expect(core.doc('siteContent', second.id)).toMatchObject({ title: 'Nghỉ lễ' });
});

test('visitors learn which built-in items of the website were taken off', async () => {
  // The content types come from this script; the list of hidden items needs them to tell pages
  // from single items.
  await loadScripts('site-content');
  const { core, data } = centre();
  const hiddenAfter = async (type: string, key: string, status: string, builtin = true) => {
    await data.saveSiteContent({ type, key, status, builtin, data: {} });
    return core.doc('siteContent', 'facts__hidden')?.data;
  };
  // A page is left out of the list even when it is built in and archived.
  expect(await hiddenAfter('home', 'hero', 'archived')).toBeUndefined();
  expect(await hiddenAfter('news', 'xnew', 'archived', false)).toBeUndefined();
  expect(await hiddenAfter('news', 'n1', 'archived')).toEqual({ ids: ['news__n1'] });
  // Any status but "published" counts as taken off, so a draft is listed like an archived item.
  expect(await hiddenAfter('job', 'j2', 'draft')).toEqual({ ids: ['news__n1', 'job__j2'] });
  // The item is already listed, so the list keeps its length and is not written again.
  expect(await hiddenAfter('job', 'j2', 'archived')).toEqual({ ids: ['news__n1', 'job__j2'] });
  expect(await hiddenAfter('news', 'n1', 'published')).toEqual({ ids: ['job__j2'] });

  // The item and the list are kept together: a device that has room for one write more keeps both.
  const { device } = core.environment;
  const { write } = device;
  // The first write goes through and then marks the device as full, so saving the list in a second
  // write would fail.
  device.write = (key, value) => {
    write(key, value);
    Object.assign(core.environment, { full: true });
  };
  // Published just before, n1 had left the list; it now comes back at the end, after j2.
  expect(await hiddenAfter('news', 'n1', 'archived')).toEqual({ ids: ['job__j2', 'news__n1'] });
});

test('the plan of a session lies with its class', async () => {
  const { core, data } = centre();
  const plan = { classId: 'WAY-01', sessionId: 's3', mode: 'custom', custom: { note: 'Nghe' } };
  await data.saveSessionPlan(plan);
  // The collection path holds the class id and the session id becomes the key, so a plan is found
  // through its class.
  expect(core.doc('classes/WAY-01/sessionPlans', 's3')).toMatchObject({ ...plan, id: 's3' });
});

test('only an administrator who is still signed in writes, and a full device loses nothing', async () => {
  const { core, data } = centre('demo-gv');
  const before = core.store.text();
  const role = { code: 'demo-only', message: 'Vai demo hiện tại không có quyền thao tác này.' };
  await expect(data.updatePerson('pe-dung', { name: 'X' })).rejects.toMatchObject(role);
  // WAY-01 exists, yet the answer is about the role: the check for a taken code runs for
  // administrators only.
  await expect(data.createClass({ code: 'WAY-01' })).rejects.toMatchObject(role);
  await expect(data.setRole('demo-admin', 'gv')).rejects.toMatchObject(role);

  signInFixture(core, 'demo-admin');
  // Not awaited on purpose: the account has to change while the write is still under way, which is
  // what makes it stale.
  const late = data.updatePerson('pe-dung', { name: 'X' });
  signInFixture(core, 'demo-gv');
  await expect(late).rejects.toMatchObject({ code: 'stale', message: 'Tài khoản vừa đổi — thử lại.' });

  signInFixture(core, 'demo-admin');
  Object.assign(core.environment, { full: true });
  await expect(data.createPerson({ name: 'X' })).rejects.toMatchObject({ code: 'demo-storage-failed' });
  // The text taken at the start covers all the refusals above: role, changed account and full
  // device.
  expect(core.store.text()).toBe(before);
});
