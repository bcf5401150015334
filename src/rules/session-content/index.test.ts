/*
 * Runs the session-content rules through their public index, from choosing a text layer to labels,
 * editor drafts, staff links and the split between learners and staff. Three fixtures, one for
 * each layer below the class's plan, are shared by the layer and draft tests and only read there,
 * so the order of the tests doesn't matter. Changing a fixture's blank or absent field changes
 * which rule a case proves.
 */
import { describe, expect, test } from 'vitest';
import * as content from './index';

const catalog = { sb: 'c-sb', note: 'c-note', hw: 'c-hw' };
/**
 * `note` and `qa` are absent and `esl` is empty on purpose: once a standard exists, such fields
 * show as empty text and are not filled from the catalogue or the old record.
 */
const standard = { exists: true, content: { sb: 's-sb', hw: 's-hw', esl: '' } };
/**
 * The blank `qa` must count as no text at all, so its inner source becomes `none` although the
 * class matches.
 */
const legacy = { classId: 'K1', esl: 'old esl', qa: ' ' };

// In the last case the plan holds `qa: ''`, and a key that is present wins even when empty, so its
// source is `custom`. `esl` is absent and there is no standard, so the old record supplies it.
// `note` and `hw` stay empty because those fields are never mixed with a lower layer.
describe('the layer that a class session shows', () => {
  test.each([
    [
      'the catalogue, with the old record of the same class',
      { catalog, legacy, classId: 'K1' },
      {
        ...{ sb: 'c-sb', note: 'c-note', hw: 'c-hw', esl: 'old esl', qa: '', source: 'catalog' },
        innerSource: { esl: 'legacy', qa: 'none' },
      },
    ],
    [
      'nothing of an old record of another class',
      { catalog, legacy, classId: 'K2' },
      {
        ...{ sb: 'c-sb', note: 'c-note', hw: 'c-hw', esl: '', qa: '', source: 'catalog' },
        innerSource: { esl: 'none', qa: 'none' },
      },
    ],
    [
      'the standard, empty fields included, while the plan lies idle',
      { plan: { mode: 'standard', custom: { sb: 'k' } }, std: standard, catalog, legacy, classId: 'K1' },
      {
        ...{ sb: 's-sb', note: '', hw: 's-hw', esl: '', qa: '', source: 'standard' },
        innerSource: { esl: 'standard', qa: 'standard' },
      },
    ],
    [
      'the plan; what it lacks of the inner fields comes from below',
      { plan: { mode: 'custom', custom: { sb: 'k', qa: '' } }, catalog, legacy, classId: 'K1' },
      {
        ...{ sb: 'k', note: '', hw: '', esl: 'old esl', qa: '', source: 'custom' },
        innerSource: { esl: 'legacy', qa: 'custom' },
      },
    ],
  ])('%s', (_, layers, shown) => {
    expect(content.resolve(layers)).toEqual(shown);
  });
});

// Mode `custom` is enough even with an empty record, while an idle plan needs one field that isn't
// blank. A boolean `hasCustom` overrides both, but only once `custom` is a record, hence the false
// for `{ hasCustom: true }`.
test.each([
  [{ mode: 'custom', custom: {} }, true],
  [{ mode: 'standard', custom: { sb: 'x' } }, true],
  [{ mode: 'standard', custom: { sb: ' ' } }, false],
  [{ hasCustom: false, custom: { sb: 'x' } }, false],
  [{ hasCustom: true }, false],
  [null, false],
])('the plan %j has content of its own: %s', (plan, has) => {
  expect(content.planHasCustom(plan)).toBe(has);
});

// The idle remark is dropped when the class's own text is the one shown, and a place without a
// session number is labelled `buổi bổ trợ`.
test.each([
  [
    'custom',
    { classId: 'K1', sessionNo: 3, customIdle: true },
    'Riêng lớp K1 / buổi 3 — đã chỉnh cho lớp này',
  ],
  [
    'standard',
    { programId: 'P04', customIdle: true },
    'Chuẩn khóa P04 / buổi bổ trợ (bản quản trị) — lớp có bản riêng đang tạm không dùng',
  ],
  ['catalog', {}, 'Nội dung chuẩn của khóa (danh mục)'],
] as const)('the label of %s', (source, place, label) => {
  expect(content.sourceLabel({ source }, place)).toBe(label);
});

test('the editors start from what stands below them', () => {
  expect(content.standardDraft(null, catalog)).toEqual({ ...catalog, esl: '', qa: '', staffLinks: [] });
  // The link without a material id is dropped, and the missing `note` opens empty instead of
  // taking `c-note`.
  expect(content.standardDraft({ ...standard, staffLinks: [{ materialId: 'm1' }, {}] }, catalog)).toEqual({
    ...{ sb: 's-sb', note: '', hw: 's-hw', esl: '', qa: '', staffLinks: ['m1'] },
  });
  const shown = { sb: 'a', note: 'b', hw: 'c', esl: 'd', qa: 'e' };
  // The idle plan counts because `sb` has text. Its empty `note` then replaces `b`, since presence
  // decides and not content; only the absent fields keep the shown texts.
  expect(content.classDraft({ mode: 'standard', custom: { sb: 'own', note: '' } }, shown)).toEqual({
    ...{ sb: 'own', note: '', hw: 'c', esl: 'd', qa: 'e' },
  });
});

test('each staff material is linked once, and never from an old record of another class', () => {
  const old = { classId: 'K1', rows: [{ materialId: 'm2' }, { sourceId: 's9' }] };
  const merge = (classId: string) =>
    content.mergeLinks(
      [{ materialId: 'm1', title: 'A' }],
      [{ materialId: 'm1' }, { materialId: 'm2' }, {}],
      old,
      classId,
    );
  // `m1` keeps the class's entry with its title, `m2` is taken from the standard before the old
  // record repeats it, and the link without any id is skipped.
  const linked = [
    { materialId: 'm1', title: 'A', src: 'class' },
    { materialId: 'm2', src: 'standard' },
  ];
  expect(merge('K1')).toEqual([...linked, { sourceId: 's9', src: 'legacy' }]);
  // For another class the old rows are ignored as a whole: `s9` disappears, while `m2` stays
  // because the standard also lists it.
  expect(merge('K2')).toEqual(linked);
});

// The first failing check gives the reason, so a class's material from another programme is
// `class-bound`, and `archived` is reached only by an internal material of the right programme.
test.each([
  [null, 'missing'],
  [{ classId: 'K1', programId: 'P02' }, 'class-bound'],
  [{ programId: 'P02' }, 'other-program'],
  [{ programId: 'P01', visibility: 'enrolled' }, 'not-internal'],
  [{ programId: 'P01', visibility: 'teacher', archived: true }, 'archived'],
  [{ programId: 'P01', visibility: 'teacher' }, ''],
])('the material %j as a source of P01: %j', (material, reason) => {
  expect(content.stdRejectReason(material, 'P01')).toBe(reason);
  expect(content.stdPickable(material, 'P01')).toBe(reason === '');
});

test.each([
  ['Làm trang 12 - Học từ mới', 'Làm trang 12\nHọc từ mới', ''],
  ['Ôn bài<BR/>Nhờ trợ giảng chấm', 'Ôn bài', 'Nhờ trợ giảng chấm'],
  ['- Ôn bài\n- Đọc sách', '- Ôn bài\n- Đọc sách', ''],
  ['Xếp bàn theo nhóm (tô màu con vật)', 'Tô màu con vật', 'Xếp bàn theo nhóm (tô màu con vật)'],
  ['Xếp bàn (in tranh tô màu)', '', 'Xếp bàn (in tranh tô màu)'],
  ['Phòng đào tạo gửi phiếu, hs có thể  làm ở nhà (in màu)', 'Hs có thể làm ở nhà', undefined],
  ['BP hỗ trợ phát cho các bạn tập viết chữ A', 'Tập viết chữ A', undefined],
  ['Abp hỗ trợ', 'Abp hỗ trợ', ''],
  [' \r\n ', '', ''],
])('learners read of %j', (text, learner, staff) => {
  const copy = content.audienceCopy(text);
  expect(copy.learner).toBe(learner);
  // An `undefined` in the table means that the whole input, with its whitespace collapsed, is
  // expected as the staff text; `??` leaves an expected empty string alone.
  expect(copy.staff).toBe(staff ?? text.replace(/\s+/g, ' '));
});
