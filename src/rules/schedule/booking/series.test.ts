/*
 * Follows a weekly series from the question to the preview: `seriesDates` picks the days,
 * `seriesItems` makes a checked form for each, and `seriesPreview` adds the clashes with existing
 * sessions. The last test covers the operation id, which depends on nothing but the series key and
 * the date.
 */
import { describe, expect, test } from 'vitest';
import { seriesDates, seriesItems, seriesOpId, seriesPreview } from './series';

/**
 * Weekday 1 in the questions below; Sunday is 0.
 */
const monday = '2026-09-21';

// An empty weekday must not be read as 0, or it would choose Sunday. In the same way an empty
// count means that none was given, while 0 is a count and is refused.
describe('the dates of a series', () => {
  test.each([
    ['no start', { from: '', weekdays: [1], count: 3 }, 'Chọn ngày bắt đầu.'],
    ['no weekday', { from: monday, weekdays: [7, -1, ''], count: 3 }, 'Chọn ít nhất một thứ trong tuần.'],
    ['no end', { from: monday, weekdays: [1], count: '' }, 'Chọn ngày kết thúc hoặc số buổi.'],
    ['count 0', { from: monday, weekdays: [1], count: 0 }, 'Số buổi phải là số nguyên từ 1.'],
    ['count 2.5', { from: monday, weekdays: [1], count: '2.5' }, 'Số buổi phải là số nguyên từ 1.'],
    [
      'the end first',
      { from: monday, to: '2026-09-20', weekdays: [1] },
      'Ngày kết thúc phải sau ngày bắt đầu.',
    ],
  ])('%s is refused', (_, question, error) => {
    expect(seriesDates(question)).toEqual({ error, dates: [] });
  });

  // A count makes the end date irrelevant, even one before the start. With no count the end day
  // itself is included, and a span without a matching weekday gives an empty list, not an error.
  test.each([
    [
      'a count, whatever the end',
      { from: monday, to: '2026-09-01', weekdays: [1, 3], count: 3 },
      [monday, '2026-09-23', '2026-09-28'],
    ],
    ['one Sunday', { from: '2026-09-20', to: '2026-09-20', weekdays: ['0'] }, ['2026-09-20']],
    ['no such day', { from: monday, to: monday, weekdays: [2] }, []],
  ])('%s', (_, question, dates) => {
    expect(seriesDates(question)).toEqual({ error: '', dates, capped: false, max: 60 });
  });

  // `capped` tells a series that just fits from one that was cut: it is set when a 61st date turns
  // up, so exactly 60 sessions leave it false.
  test.each([
    ['60 sessions', { count: 60, weekdays: [1] }, false],
    ['61 sessions', { count: 61, weekdays: [1] }, true],
    ['two years of six days a week', { to: '2028-09-21', weekdays: [1, 2, 3, 4, 5, 6] }, true],
  ])('%s give 60 dates', (_, question, capped) => {
    const { dates, ...rest } = seriesDates({ from: monday, ...question });
    expect(dates).toHaveLength(60);
    expect(rest).toEqual({ error: '', capped, max: 60 });
  });
});

const base = { classId: 'K1', start: '18:00', end: '19:30', room: 'P1', staffUid: 'u1' };
const dates = [monday, '2026-09-23', '2026-09-28', '2026-09-30'];

describe('the sessions of a series', () => {
  test('a date left out uses up no content number', () => {
    // Numbering starts at 5 from a text. The skipped second date gets null, so the third gets 6
    // and the fourth 7, which is past the limit of 6.
    const items = seriesItems(dates, base, '5', { '2026-09-23': true }, 6);
    expect(items.map(({ skip, contentSessionNo, error }) => [skip, contentSessionNo, error])).toEqual([
      [false, 5, ''],
      [true, null, ''],
      [false, 6, ''],
      [false, 7, 'Buổi nội dung 7 vượt mục lục của khóa (tối đa 6).'],
    ]);
  });

  test('a catalogue room replaces the typed one', () => {
    const value = {
      classId: 'K1',
      date: monday,
      startMin: 1080,
      endMin: 1170,
      slot: '18:00–19:30',
      room: '',
      staffUid: 'u1',
      roomId: 'R1',
    };
    const item = { date: monday, skip: false, contentSessionNo: null, value, error: '' };
    // The typed P1 gives way to an empty room plus the id, and an empty start number leaves the
    // item without a content number.
    expect(seriesItems([monday], { ...base, roomId: 'R1' }, '')).toEqual([item]);
  });

  // The refused form still takes its content number, so the dates after it would not move up.
  test('a form that is refused has no value', () => {
    expect(seriesItems([monday], { ...base, end: '18:05' }, 1)).toEqual([
      {
        date: monday,
        skip: false,
        contentSessionNo: 1,
        value: null,
        error: 'Buổi học phải dài ít nhất 15 phút.',
      },
    ]);
  });

  test('the preview names what stands in the way of each date not left out', () => {
    // Runs 18:20–20:00 and so overlaps 18:00–19:30. The class differs and no teacher is given,
    // which leaves the room as the clash.
    const busy = { classId: 'K2', room: 'P1', status: 'scheduled', startMin: 1100, endMin: 1200 };
    const existing = [
      { ...busy, id: 'x1', date: monday },
      { ...busy, id: 'x2', date: '2026-09-23' },
    ];
    // `x2` would clash too, but its date is left out, so the second item reports nothing.
    const preview = seriesPreview(seriesItems(dates, base, 1, { '2026-09-23': true }), existing);
    expect(preview.map(({ conflicts, conflictText }) => [conflicts, conflictText])).toEqual([
      [['x1'], 'Trùng phòng với buổi K2 ngày 2026-09-21 18:20–20:00 tại P1.'],
      [[], ''],
      [[], ''],
      [[], ''],
    ]);
  });
});

test.each([
  ['s1a2-b', 'ser_s1a2b_20260921'],
  ['k'.repeat(50), `ser_${'k'.repeat(40)}_20260921`],
])('the operation id of series %s', (key, id) => {
  // The dash is dropped from the key and from the date, and a key of 50 characters is cut to 40.
  expect(seriesOpId(key, monday)).toBe(id);
});
