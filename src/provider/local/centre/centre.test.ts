/*
 * Checks the centre's reads as the demo administrator: catalogue filters, the order and period of
 * the change log, and the counts of the home screen. One test also makes a change and looks for
 * its log entry.
 */
import { expect, test } from 'vitest';
import { fixtureCore, fixtureNow } from '../../../../test/fixtures/local-provider';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';
import { unchecked } from '../../../../test/fixtures/unchecked';
import { offlineProvider } from '../provider';
import { keepChangeLog } from './change-log';

const data = () => offlineProvider(fixtureCore('demo-admin')).data;

// The closed room shows only while no status is asked for. A search matches name or code, and an
// unknown kind gives an empty list, not an error.
test.each([
  ['all rooms', { kind: 'room' }, ['room-101', 'room-102', 'room-closed']],
  ['rooms in use', { kind: 'room', status: 'active', campusId: 'campus-1' }, ['room-101', 'room-102']],
  ['rooms of another campus', { kind: 'room', campusId: 'campus-2' }, []],
  ['a room by its code', { kind: 'room', q: 'p102' }, ['room-102']],
  ['a campus without marks', { kind: 'campus', q: 'co so' }, ['campus-1']],
  ['another catalogue', { kind: 'book' }, []],
])('the catalogue lists %s', async (_, options, expected) => {
  expect((await unchecked(data()).listCatalogPage(options)).rows.map((row) => row.id)).toEqual(expected);
});

/**
 * Months count from 0, so 8 is September. The end of a period is exclusive: an entry at exactly
 * `second` falls outside.
 */
const [first, second] = [Date.UTC(2026, 8, 1, 1), Date.UTC(2026, 8, 10, 1)];
test.each([
  ['newest first', {}, ['log-2', 'log-1']],
  ['by action', { action: 'class.create' }, ['log-1']],
  ['by person', { byUid: 'demo-gv' }, []],
  ['of a period whose end is outside', { fromMs: first, toMs: second }, ['log-1']],
])('the change log %s', async (_, options, expected) => {
  expect((await data().listAuditPage(options)).rows.map((row) => row.id)).toEqual(expected);
});

test('the latest entries of the log', async () => {
  expect((await data().auditLog(1)).map((row) => row.id)).toEqual(['log-2']);
  expect(await data().auditLog()).toHaveLength(2);
});

test('a change brings its entry, which says who made it', async () => {
  const centre = offlineCentre();
  // Attached before the update, whose entry is expected under `peopleUpsert`, not under the name
  // of the method called.
  keepChangeLog(centre.core);
  await centre.data.updatePerson('pe-dung', { phone: '0900000002' });
  expect(await centre.data.auditLog(1)).toMatchObject([
    { action: 'peopleUpsert', result: 'pe-dung', byUid: 'demo-admin', atMs: fixtureNow },
  ]);
});

test('the counts of the home screen', async () => {
  // The two long lists are taken out so that `toEqual` can compare the rest exactly; an additional
  // field would fail the test.
  const { classes, enrollments, ...counts } = await data().adminOpsByScreen('home');
  expect(counts).toEqual({
    screen: 'home',
    classCount: 2,
    studentCount: 4,
    sessionLogCount: 1,
    recordedSessionCount: 2,
    publishedAssignmentCount: 1,
    publishedReportCount: 1,
    loadedAllCollections: true,
    homeAtMs: fixtureNow,
    agg: null,
  });
  expect(classes).toHaveLength(2);
  // Six enrolments against a `studentCount` of 4: the list holds them all, while the count takes
  // active ones and each learner once.
  expect(enrollments).toHaveLength(6);
  expect(await data().aggState()).toMatchObject({ status: 'ready', enrollReady: true });
});
