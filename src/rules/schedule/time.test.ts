/*
 * Checks the conversions between clock text and minutes, the overlap rule and the Vietnam clock.
 * Reading is strict and refuses 24:00, while writing accepts 1440 as the end of a day. The Vietnam
 * clock is compared first at fixed instants, then with `Intl` over many years.
 */
import { expect, test } from 'vitest';
import { nowMinVn, overlaps, slotLabel, todayVn, toHhmm, toMin } from './time';

test.each([
  [' 07:05 ', 425],
  ['23:59', 1439],
  ['7:05', null],
  ['24:00', null],
  ['18:60', null],
  ['18.00', null],
  ['18:00:00', null],
  [undefined, null],
])('%j reads as minute %j', (time, minute) => {
  expect(toMin(time)).toBe(minute);
});

test.each([
  [0, '00:00'],
  [545, '09:05'],
  [1440, '24:00'],
  [1441, ''],
  [-1, ''],
  [Number.NaN, ''],
  [null, ''],
])('minute %j is written %j', (minute, time) => {
  expect(toHhmm(minute)).toBe(time);
});

test('a slot needs both ends', () => {
  expect([slotLabel(1080, 1170), slotLabel(1080, 1441), slotLabel(undefined, 1170)]).toEqual([
    '18:00–19:30',
    '',
    '',
  ]);
});

test.each([
  ['one after the other', { startMin: 1170, endMin: 1260 }, false],
  ['one minute shared', { startMin: 1169, endMin: 1260 }, true],
  ['one within the other', { startMin: 1100, endMin: 1110 }, true],
  ['no start', { endMin: 1260 }, false],
  ['an empty start', { startMin: null, endMin: 1260 }, false],
])('overlap with 18:00–19:30: %s', (_, other, expected) => {
  const session = { startMin: 1080, endMin: 1170 };
  // Both orders are asked, since overlap must not depend on which session comes first.
  expect([overlaps(session, other), overlaps(other, session)]).toEqual([expected, expected]);
});

test('today and the current minute are those of Vietnam', () => {
  // Vietnam is seven hours ahead, so this is 00:30:59 on the 21st, minute 30; 31 minutes earlier
  // it is still the 20th.
  const lateInUtc = Date.UTC(2026, 8, 20, 17, 30, 59);
  expect([todayVn(lateInUtc), nowMinVn(lateInUtc)]).toEqual(['2026-09-21', 30]);
  expect(todayVn(new Date(lateInUtc - 31 * 60_000))).toBe('2026-09-20');
  expect([todayVn(new Date(Number.NaN)), todayVn(null)]).toEqual([todayVn(), todayVn()]);
});

test('they agree with the time-zone database, at every season and hour', () => {
  // The Swedish format writes `2026-09-21 00:30`, the same shape as the two joined results.
  const clock = new Intl.DateTimeFormat('sv', {
    timeZone: 'Asia/Ho_Chi_Minh',
    dateStyle: 'short',
    timeStyle: 'short',
  });
  // A step of 17 days, 1 hour and 1 minute makes the samples drift through the hours and seasons.
  const step = (17 * 24 * 60 + 61) * 60_000;
  for (let instant = Date.UTC(1976, 0, 1); instant < Date.UTC(2060, 0, 1); instant += step)
    expect(`${todayVn(instant)} ${toHhmm(nowMinVn(instant))}`).toBe(clock.format(instant));
});
