import { expect, test } from 'vitest';
import { parseTemplate } from '../../src/runtime/template';
import { asciiDocument, inPieces, unescaped } from './ascii';

const inside = (script: string) => script.replace(/^<[^>]*>|<\/script>$/g, '');

test('a script says the same in ASCII', () => {
  const written = asciiDocument("<script>return ['Buổi 🎓', /^[ổ🎓]$/u.test('🎓'), `đ`]</script>");
  expect(written).toMatch(/^\p{ASCII}*$/u);
  expect(new Function(inside(written))()).toEqual(['Buổi 🎓', true, 'đ']);
});

test('so does a template, whose expressions stay as they are', () => {
  const template = `<p title="Lớp 🎓">Học <b>{{ kind === 'bù' }}</b></p>`;
  const written = inside(asciiDocument(`<script type="text/x-dc-include">${template}</script>`));
  const withoutPlaces = (source: string) =>
    JSON.stringify(parseTemplate(source), (key, value) => {
      if (key === 'at') return undefined;
      return value instanceof Map ? [...value] : value;
    });
  expect(written.match(/\P{ASCII}/gu)).toEqual(['ù']);
  expect(withoutPlaces(written)).toBe(withoutPlaces(template));
});

test('the words can be found again', () => {
  const html = "<title>Anh ngữ</title><script>'mẫu 🎓'</script>";
  expect(asciiDocument(html)).toMatch(/^<title>Anh ng&#7919;/);
  expect(unescaped(asciiDocument(html))).toBe(html);
});

test('words that a cut between two pieces runs through are still found', () => {
  const html = `<script type="text/x-dc-include" data-name="areas-1">${'dữ liệu mẫu '.repeat(2000)}</script>`;
  const written = inPieces(asciiDocument(html));
  expect(written.match(/<script /g)).toHaveLength(4);
  expect(unescaped(written)).toBe(html);
});
