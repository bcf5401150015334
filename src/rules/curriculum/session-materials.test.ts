/*
 * Checks how the catalogue entries of a session and the records of the store become one list, for
 * staff (`gv`) and for learners (`hv`). The same session and records go through both roles, so
 * comparing the two expected lists shows what the learner rules take away. No session map is set,
 * so sources without a record get ids that start with `src_`.
 */
import { expect, test } from 'vitest';
import { explicitSessions } from './record-sessions';
import { mergeCatalogAndLms } from './session-materials';

const brief = (rows: ReturnType<typeof mergeCatalogAndLms>) =>
  rows.map(({ title, action, lmsId }) => `${title}: ${action} ${lmsId}`);

// The text `6` equals the number 6 and is kept once; 0, null and `x` fall out. An empty array and
// null differ: the first binds the record to no session, the second leaves the choice to the
// catalogue.
test.each([
  [{ sessionNo: 5, alsoSessionNos: [6, '6', 0, null, 'x'] }, [5, 6]],
  [{ sessionsExplicit: true, sessionNo: null }, []],
  [{ sessionNo: '' }, null],
  [null, null],
])('the record %j is bound to %j', (record, bound) => {
  expect(explicitSessions(record)).toEqual(bound);
});

const session = {
  no: '5-6',
  materials: [
    { sourceId: 's1', title: 'slide', kind: 'slide', action: 'local_unimported' },
    { sourceId: 's2', title: 'plan', kind: 'lessonPlan', action: 'open_lms' },
    { sourceId: 's3', title: 'unseen', kind: 'worksheet', needsReview: true },
    { sourceId: 's4', title: 'title only', kind: 'worksheet' },
    { sourceId: 's5', title: 'folder', relation: 'folder_ref', action: 'collection', href: 'https://f' },
    { sourceId: 's6', title: 'web', kind: 'test', action: 'needs_login', href: 'https://w' },
    { sourceId: 's6', title: 'web again', kind: 'test', action: 'needs_login', href: 'https://w' },
  ],
};

test('staff see everything, learners only what opens, once', () => {
  // m4 is set by hand without numbers, so it does not serve its source s4. m7 comes in through 6,
  // its second session; m8 belongs to 7, m9 is archived and m10 is personal.
  const records = [
    { id: 'm1', sourceId: 's1', kind: 'slide', status: 'published', storagePath: 'p', sessionNo: 5 },
    { id: 'm4', sourceId: 's4', status: 'published', storagePath: 'p', sessionsExplicit: true },
    { id: 'm7', title: 'link', sourceType: 'url', url: 'https://l', sessionNo: 1, alsoSessionNos: [6] },
    { id: 'm8', title: 'elsewhere', storagePath: 'p', sessionNo: 7 },
    { id: 'm9', title: 'archived', storagePath: 'p', sessionNo: 5, archived: true },
    { id: 'm10', title: 'report', storagePath: 'p', sessionNo: 5, visibility: 'personal' },
  ];
  expect(brief(mergeCatalogAndLms(session, 'gv', records))).toEqual([
    'slide: open_lms m1',
    'plan: open_lms src_s2',
    'unseen: index_only src_s3',
    'title only: index_only src_s4',
    'folder: collection src_s5',
    'web: needs_login src_s6',
    'web again: needs_login src_s6',
    'link: open_url m7',
  ]);
  // The link m7 is gone because it lacks the status `published`. The folder passes without a kind
  // thanks to its relation, and the second web row repeats the source of the first.
  expect(brief(mergeCatalogAndLms(session, 'hv', records))).toEqual([
    'slide: open_lms m1',
    'folder: collection src_s5',
    'web: needs_login src_s6',
  ]);
});

test('a record that came for a source by itself is marked, one linked by hand is not', () => {
  const merged = (record: object) =>
    mergeCatalogAndLms({ no: '5', materials: [{ sourceId: 's1', kind: 'slide' }] }, 'gv', [
      { id: 'other', sourceId: 's1', sourceType: 'url', url: 'https://l', ...record },
    ])[0];
  // The expected id is `src_s1`, so `other` is marked. In the next call the session number makes
  // the join deliberate.
  expect(merged({})).toMatchObject({ lmsId: 'other', href: 'https://l', matchConflict: true });
  expect(merged({ sessionNo: 5 })).not.toHaveProperty('matchConflict');
});

test('opaque rows open when they are released and need a reference', () => {
  const opaque = { opaque: true, status: 'published', sessionNo: 5, mode: 'file', released: true };
  const rows = mergeCatalogAndLms({ no: '5' }, 'hv', [
    { ...opaque, ref: 'r1', title: 'file' },
    { ...opaque, ref: 'r2', title: 'link', mode: 'url' },
    { ...opaque, ref: 'r3', title: 'later', released: false },
    { ...opaque, title: 'lost' },
  ]);
  // The fourth record has neither `ref` nor `id` and disappears, while the locked one stays even
  // for a learner.
  expect(brief(rows)).toEqual(['file: open_lms r1', 'link: open_url r2', 'later: locked r3']);
  expect(rows[2]).toMatchObject({ availability: 'locked', hasLocalFile: false, sessionLinked: true });
});
