/*
 * Compiles a small made-up portal and checks that each mistake in a template is told once, at its
 * own place. `beforeAll` writes one screen per case, lets the compiler run a single time over all
 * of them and gathers what it says in `complaints`. The tests then only pick out the lines of
 * their own file, so they depend on that setup but not on each other.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { withTemplatePlaces, writeTemplateTypes } from './template-types';

const binding = (names: string) => `export function bindings() { return { ${names} }; }`;
const sharing = (names: string) => `export const sharesBindings = true;\n${binding(names)}`;
const formOf = (id: string) => `const fields = form<'name'>({\n  name: '${id}',\n});`;

/**
 * Shared with the screens in `people/` are the bindings of `frame/router.ts` and
 * `people/links.ts`. Those of the folder below, of another area and of `other.ts`, which has no
 * `sharesBindings`, must stay unknown to them.
 */
const neighbours = {
  'frame/router.ts': binding('goHome: () => {}'),
  'people/links.ts': sharing('goStaff: () => {}'),
  'people/staff/links.ts': sharing('goLeave: () => {}'),
  'people/other.ts': binding(`otherTitle: ''`),
  'classes/links.ts': sharing('goClass: () => {}'),
  'people/forms.ts': `${formOf('name-field')}\n${formOf('no-field')}`,
  'parts/chip.html': '<span>\n  {{ $of.label }}\n</span>\n',
};

/**
 * `chosen` and its `file` can both be null, so a condition on `chosen` alone does not yet allow
 * `chosen.file.name`. A row's `parts` are rows again, for the loop within a loop.
 */
const screen = `
interface Row { statusLabel: string; status: 'open' | 'done'; preview(): void; parts: Row[] }
export declare function bindings(): {
  rows: readonly Row[] | null; title: string; isOn: boolean; chosen: { file: { name: string } | null } | null;
  chip: { label: string }; onKey(event: KeyboardEvent): void; open(id: string): void;
};
export const pages = [];`;

const inRow = (markup: string) => `<sc-for list="{{ rows }}" as="row">${markup}</sc-for>`;

/** The markup, and what the compiler says of it; nothing where it is sound. */
const cases: readonly (readonly [name: string, markup: string, complaint?: string])[] = [
  [
    'a row',
    inRow(`<a onClick="{{ row.preview }}" hidden="{{ row.status === 'done' }}">{{ row.statusLabel }}</a>`),
  ],
  [
    'a loop named like the one around it',
    inRow('<sc-for list="{{ row.parts }}" as="row">{{ row.status }}</sc-for>'),
  ],
  ['what a condition vouches for', '<sc-if value="{{ chosen.file }}">{{ chosen.file.name }}</sc-if>'],
  [
    'the frame and what the area shares',
    '<a onClick="{{ goHome }}" onFocus="{{ goStaff }}" onKeyDown="{{ onKey }}"/>',
  ],
  ['the field of a form', '<input id="name-field"/>'],
  ['a part', '<part name="chip" of="chip"/>'],
  ['a misspelt field', inRow('{{ row.statusLable }}'), "'statusLable' does not exist"],
  ['a misspelt handler', inRow('<a onClick="{{ row.previw }}"/>'), "'previw' does not exist"],
  ['a misspelt value', inRow(`<a hidden="{{ row.status === 'dome' }}"/>`), 'no overlap'],
  ['a misspelt event', '<a onClik="{{ goHome }}"/>', '"clik"'],
  ['a handler that is no function', '<a onClick="{{ title }}"/>', 'not assignable'],
  ['a handler that expects no event', '<a onClick="{{ open }}"/>', 'not assignable'],
  ['a handler of another event', '<a onClick="{{ onKey }}"/>', 'not assignable'],
  ['a handler without braces', '<a onClick="goHome"/>', 'must be one {{ }}'],
  ['a loop over a text', '<sc-for list="{{ title }}" as="row"></sc-for>', 'not assignable'],
  ['a row outside its loop', `${inRow('')}{{ row.status }}`, "'row' does not exist"],
  ['an object as text', '{{ chip }}', 'not assignable'],
  ['a flag as text', '{{ isOn }}', 'not assignable'],
  ['a function as an attribute', '<a href="{{ goHome }}"/>', 'not assignable'],
  [
    'what may be absent, unasked',
    '<sc-if value="{{ chosen }}">{{ chosen.file.name }}</sc-if>',
    "possibly 'null'",
  ],
  ["another screen's binding", '{{ otherTitle }}', "'otherTitle' does not exist"],
  ['what another area shares', '<a onClick="{{ goClass }}"/>', "'goClass' does not exist"],
  ['what a folder below shares', '<a onClick="{{ goLeave }}"/>', "'goLeave' does not exist"],
  ['a part that is given the wrong thing', '<part name="chip" of="title"/>', "'label' does not exist"],
  ['a stray end tag', '</b>', 'closes nothing'],
];

let folder = '';
let complaints: string[] = [];

beforeAll(() => {
  mkdirSync('generated', { recursive: true });
  folder = mkdtempSync('generated/test-');
  const [home, project] = [`${folder}/portal`, `${folder}/types`];
  const screens = cases.flatMap(([, markup], place) => [
    [`people/${place}.ts`, screen],
    [`people/${place}.html`, `<main>\n<part name="chip" of="chip"/>\n${markup}\n{{ title }}</main>\n`],
  ]);
  for (const [file, text = ''] of [...Object.entries(neighbours), ...screens]) {
    mkdirSync(dirname(`${home}/${file}`), { recursive: true });
    writeFileSync(`${home}/${file}`, text);
  }
  const unreadable = writeTemplateTypes(home, project, []);
  // Type errors make the compiler exit with a failure, which is expected here; `spawnSync` doesn't
  // throw for that, and only the output counts.
  const { stdout } = spawnSync(process.execPath, ['node_modules/typescript/bin/tsc', '-p', project]);
  // `unreadable` comes first: complaints from writing the types, which the compiler's output
  // doesn't contain.
  complaints = [...unreadable, ...withTemplatePlaces(String(stdout), home, project).split('\n')];
});

afterAll(() => rmSync(folder, { recursive: true, force: true }));

test.each(cases.map(([name, , complaint], place) => ({ name, complaint, place })))(
  '$name',
  ({ complaint, place }) => {
    const file = `${folder}/portal/people/${place}.html`;
    // The whole path is compared from its start, so `1.html` doesn't also catch the lines of
    // `11.html`.
    const told = complaints.filter((line) => line.startsWith(file));
    // Exactly one complaint is allowed, so a mistake that sets off a second error fails as well.
    expect(told).toEqual(complaint ? [expect.stringContaining(complaint)] : []);
    for (const line of told) expect(line).toContain(`${file}:3:`);
  },
);

// `name-field` goes unmentioned because the case "the field of a form" has an input with that id;
// without that case this test would fail.
test('a form whose field no template has', () => {
  const file = `${folder}/portal/people/forms.ts`;
  expect(complaints.filter((line) => line.startsWith(file))).toEqual([
    `${file}:5: no template has the field "no-field"`,
  ]);
});
