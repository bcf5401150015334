/*
 * Guards the built-in website content against its own validation rules, its fixed keys, the
 * confirmed facts and the asset files on disk. Two fact views are built once and shared: one with
 * no fact confirmed and one with all of them confirmed, so wording that depends on facts is tried
 * at both extremes.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { builtins, checkData, ORDER } from '../../rules/website/content';
import { build, defaultFacts } from '../../rules/website/facts';
import { builtinContent } from './content';

const nothing = build();
const everything = build(
  Object.fromEntries(Object.keys(defaultFacts()).map((key) => [key, { verified: true, evidence: 'x' }])),
);

test.each([
  ['no fact confirmed', nothing],
  ['all facts confirmed', everything],
])('every built-in item may be saved as it stands: %s', (_, facts) => {
  const set = builtinContent(facts);
  // A reason from checkData means refusal. All reasons are gathered before the assertion, so one
  // failure lists each refused item with its type and key.
  const refused = ORDER.flatMap((type) =>
    builtins(type, set).flatMap(({ key, data }) => {
      const reason = checkData(type, data);
      return reason ? [`${type} ${key}: ${reason}`] : [];
    }),
  );
  expect(refused).toEqual([]);
});

test('the editor finds each item under its fixed key', () => {
  const set = builtinContent(nothing);
  // Keys are joined in the order builtins returns them, so reordering items fails here just as
  // renaming one does.
  const keys = Object.fromEntries(
    ORDER.map((type) => [
      type,
      builtins(type, set)
        .map(({ key }) => key)
        .join(' '),
    ]),
  );
  expect(keys).toEqual({
    home: 'hero',
    homeblocks: 'main',
    progcard: 'kinder adventure discovery ielts ai stem',
    pageimg:
      'band campus eco-hero eco-rvk eco-stem eco-ai eco-school campus-map price-hero jobs-hero contact-map ' +
      'course-kinder course-adventure course-discovery course-ielts course-ai course-stem course-corp course-study ' +
      'docset-kinder docset-adventure docset-discovery docset-ielts',
    news: 'n1 n2 n3 n4 n5 n6',
    course: 'kinder adventure discovery ielts ai stem corp study',
    plan: 'kinder adventure discovery ielts corp',
    promo: 'p1 p2 p3 p4',
    job: 'j1 j2 j3 j4 j5 j6',
    faq: 'f1 f2 f3 f4 f5',
    campus: 'cg hbt q1 td',
    teacher: 't1 t2 t3 t4',
    about: 'page',
    eco: 'page',
    docpage: 'page',
    docset: 'kinder adventure discovery ielts',
    docsetpage: 'kinder adventure discovery ielts',
    pricing: 'page',
    contactpage: 'page',
    coursecommon: 'page',
    hire: 'careers',
    quiz: 'intro age level goal',
    quizres: 'kinder adventure discovery ielts corp',
    quizlevel: 'new basic good cert',
    thanks: 'lead visit apply',
    policy: 'privacy terms',
  });
});

test('confirming facts changes what the built-in pages claim', () => {
  const claims = [nothing, everything].map((facts) => {
    // The third pillar is read by position, so moving pillars in ECO_BASE breaks this check. Perks
    // are counted as lines, one for each item: two before hiring, six after.
    const { ABOUT, ECO, HIRE } = builtinContent(facts);
    return {
      founded: ABOUT.heroTitle.includes('2012'),
      coachOpen: !ECO.pillars[2]?.body.includes('chưa mở'),
      perks: HIRE.perks.split('\n').length,
    };
  });
  expect(claims).toEqual([
    { founded: false, coachOpen: false, perks: 2 },
    { founded: true, coachOpen: true, perks: 6 },
  ]);
});

test('every picture that the content names is there', () => {
  const named = JSON.stringify(builtinContent(nothing)).match(/\.\/assets\/[\w./-]+/g) ?? [];
  // Without this, a pattern that matched nothing would let the next check pass on an empty list.
  expect(named.length).toBeGreaterThan(0);
  // Paths start with ./ and resolve from the working directory, so the run must start where assets
  // lies.
  expect(named.filter((path) => !existsSync(path))).toEqual([]);
});
