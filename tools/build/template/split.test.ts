/*
 * Runs five small sources, areas and visitor's features mixed, through `splitTemplates` and
 * compares the main template and the later pieces.
 */
import { expect, test } from 'vitest';
import { splitTemplates } from './split';

const into = (slot: string, content: string) => `<template slot="${slot}">\n${content}\n</template>\n`;
const include = (name: string) => `<sc-if value="{{ hasAreas }}"><sc-include name="${name}"/></sc-if>`;
const tight = (text: string) => text.replaceAll('\n', '');

test('what areas bring leaves the visitor’s template, from slots as well, and keeps its order', () => {
  const { main, later } = splitTemplates([
    { isArea: false, template: '<header/>' },
    { isArea: true, template: `<rooms><slot name="tab"></slot></rooms>\n${into('form', '<room/>')}` },
    { isArea: true, template: '' },
    { isArea: true, template: `<people/>\n${into('tab', '<desks/>')}${into('form', '<person/>')}` },
    { isArea: false, template: `<dialog><slot name="form"></slot></dialog>\n${into('form', '<sample/>')}` },
  ]);
  // The three areas in a row, one of them empty, make up `areas-1`. Their forms meet again in the
  // dialog's slot as `areas-2`, ahead of `<sample/>`, which is no area's. `<desks/>` fills a slot
  // inside an area, so it stays within that piece.
  expect(tight(main)).toBe(`<header/>${include('areas-1')}<dialog>${include('areas-2')}<sample/></dialog>`);
  expect(later.map(({ name, text }) => [name, tight(text)])).toEqual([
    ['areas-1', '<rooms><desks/></rooms><people/>'],
    ['areas-2', '<room/><person/>'],
  ]);
});
