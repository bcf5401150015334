/*
 * Pins down what the blocks show for awkward records: markup in values, days that are no dates,
 * and sessions with no teacher to be found. Results are compared as strings, so escaping and the
 * order of attributes count.
 */
import { expect, test } from 'vitest';
import { btn, displayDay, historyList, row, sessionTeacher } from './blocks';
import { html } from './html';

const markup = `<img src=x onerror="alert('1')">`;
const safe = '&lt;img src=x onerror=&quot;alert(&#39;1&#39;)&quot;&gt;';

test('record values stay text, in attributes and JSON too', () => {
  const shown = [
    row(markup, markup).toString(),
    btn('Mở', 'session', { id: markup }).toString(),
    historyList('Điểm', [{ html: html`<p class="note">$&</p>`, search: `${markup} $&` }]).toString(),
  ];
  expect(shown.join()).not.toContain('<img');
  expect(shown[0]).toContain(`<b>${safe}</b><small>${safe}</small>`);
  // In a replacement string $& stands for the matched text, so it must come through unchanged. In
  // the attribute its ampersand is escaped, while the ready-made html stays as it was.
  expect(shown[2]).toContain(`<p data-search="${safe} $&amp;" class="note">$&</p>`);
});

// The month 13 must not roll over into 2027: what is no real day is shown as it came.
test.each([
  ['2026-12-27', 'Chủ Nhật, 27/12/2026'],
  ['', 'Chưa có ngày'],
  ['2026-13-45', '2026-13-45'],
  ['hôm qua', 'hôm qua'],
])('the day %s is shown as %s', (day, shown) => {
  expect(displayDay(day)).toBe(shown);
});

test('a session names its own teacher, else the class’s', () => {
  const model = {
    staff: [{ uid: 'giang', name: 'Lê Thu Giang' }],
    people: [{ id: 'an', uid: 'an', name: 'An' }],
  };
  // In order: a teacher found only among people, the class's teacher, a uid that nobody has, and
  // no teacher at all.
  const named = [
    sessionTeacher(model, { staffUid: 'an' }, { staffUids: ['giang'] }),
    sessionTeacher(model, { staffUid: '' }, { staffUids: ['giang'] }),
    sessionTeacher(model, { staffUid: 'left' }),
    sessionTeacher(model, { staffUid: '' }, { staffUids: [] }),
  ];
  expect(named).toEqual(['An', 'Lê Thu Giang', 'Giáo viên đã phân công', 'Chưa phân công giáo viên']);
});
