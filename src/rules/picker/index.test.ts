/*
 * Checks which choices the pickers offer for accounts, people records and classes, how namesakes
 * are labelled and how a search cuts a list down. Most fixtures are kept, dropped or relabelled
 * for a reason of their own, so changing one can shift a whole expected list.
 */
import { expect, test } from 'vitest';
import * as rules from './index';

/**
 * An active learner's account by default; more is spread last so that a case can override any of
 * it.
 */
const account = (uid: string, name: string, more = {}) => ({ uid, name, role: 'hv', active: true, ...more });
const labels = (items: readonly { label: string }[]) => items.map(({ label }) => label);

test('namesakes are told apart by their uid, and only they', () => {
  const accounts = [
    account('u1', 'Đỗ An'),
    account('u2', 'do an'),
    account('u3', 'Đỗ An', { email: 'an@quilo.example' }),
    account('u4', 'Đỗ An', { studentCode: 'HV04', email: 'a@quilo.example' }),
    account('u5', '', { email: 'b@quilo.example' }),
    account('u6', ''),
    account('u7', 'Đóng', { active: undefined }),
    account('u8', 'Cô Mai', { role: 'gv' }),
  ];
  // u1 and u2 both fold to 'do an' and get their uid, while an email or a code already sets u3 and
  // u4 apart. u7 is not marked active and u8 has another role, so both drop out.
  expect(labels(rules.fromUsers(accounts, 'hv'))).toEqual([
    'Đỗ An · uid u1',
    'do an · uid u2',
    'Đỗ An · an@quilo.example',
    'Đỗ An · HV04',
    'b@quilo.example',
    'Chưa có tên',
  ]);
});

test('a label that holds the uid, and people records, get no second mark', () => {
  // All four labels fold to 'an u1'. The second alone is marked: the first already contains its
  // own uid, and the last two are people records.
  const items = [
    { id: 'u:U1', label: 'An u1' },
    { id: 'u:u2', label: 'an U1' },
    { id: 'p:x', label: 'An U1' },
    { id: 'person:y', label: 'An U1' },
  ];
  expect(labels(rules.disambiguateLabels(items))).toEqual(['An u1', 'an U1 · uid u2', 'An U1', 'An U1']);
});

/**
 * Of these, x1 and x5 remain as learners without an account: u1 stands for x2, x3 is archived and
 * x4 is of another kind.
 */
const people = [
  { id: 'x1', kind: 'hv', name: 'Bình', phone: '0901234567' },
  { id: 'x2', kind: 'hv', name: 'An', authUid: 'u1' },
  { id: 'x3', kind: 'hv', name: 'Chi', archived: true },
  { id: 'x4', kind: 'ph', name: 'Mẹ' },
  { id: 'x5', kind: 'hv' },
];

test('a person with an account is offered once, as the account', () => {
  expect(rules.fromEnrollSubjects([account('u1', 'An')], people)).toEqual([
    { id: 'u1', label: 'An', name: 'An', email: '', code: '' },
    { id: 'person:x1', label: 'Bình · x1', name: 'Bình', email: '', code: 'x1' },
    { id: 'person:x5', label: 'Chưa có tên · x5', name: '', email: '', code: 'x5' },
  ]);
  expect(rules.fromFamilySubjects([account('u1', 'An')], people)).toEqual([
    { id: 'u:u1', label: 'An · có tài khoản', name: 'An', email: '', code: 'u1' },
    {
      id: 'p:x1',
      label: 'Bình · 0901234567 · chưa có tài khoản',
      name: 'Bình',
      email: '',
      code: '0901234567 x1',
    },
    { id: 'p:x5', label: 'Chưa có tên · mã x5 · chưa có tài khoản', name: '', email: '', code: 'x5' },
  ]);
});

// Values below 1 and non-numbers fall back to 25, and 100 is cut to it; 30 matches then leave 5.
test.each([[0], [-5], [100], ['x'], [undefined]])('a page shows 25 rows when asked for %j', (shown) => {
  const items = rules.fromClasses(Array.from({ length: 30 }, (_, index) => ({ code: `Đ-${index}` })));
  expect(rules.pageOf(items, ' d ', shown)).toEqual({
    rows: items.slice(0, 25),
    shown: 25,
    total: 30,
    hasMore: true,
    remain: 5,
  });
});

test('Enter takes the first match, or nothing', () => {
  // The empty record has neither code nor id and is not offered.
  const items = rules.fromClasses([{ code: 'KA' }, { id: 'KB', programName: 'Nhịp 1' }, {}]);
  expect([rules.firstRowId(items, 'nhip'), rules.firstRowId(items, 'không có')]).toEqual(['KB', '']);
  expect(rules.selectedLabel(items, 'KB')).toBe('KB · Nhịp 1');
});

test('a teacher select keeps the current teacher, whom a search or the accounts may miss', () => {
  const staff = [
    account('g1', 'Mai', { role: 'gv' }),
    account('g2', 'Lan', { role: 'admin' }),
    account('u1', 'Học'),
  ];
  const nameOf = (uid: string) => (uid === 'g3' ? 'Cúc' : '');
  // Accounts come first, then extra ids, then the current one; g9 has no known name and gets the
  // general word.
  expect(labels(rules.staffOptions(staff, { cur: 'g3', extraIds: ['g9'], nameOf }))).toEqual([
    'Mai',
    'Lan',
    'Giáo viên',
    'Cúc',
  ]);
  // The search finds Lan alone; Mai is put in front as the current choice.
  expect(labels(rules.staffOptions(staff, { cur: 'g1', q: 'lan' }))).toEqual(['Mai', 'Lan']);
});

test('a list starts to load once', () => {
  expect(rules.shouldStartPage(true, false, false)).toBe(true);
  expect(rules.shouldStartPage(true, true, false)).toBe(false);
  expect(rules.shouldStartPage(true, false, true)).toBe(false);
});
