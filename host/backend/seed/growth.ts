/** A larger centre than the demo's, to try speed and paging. */
import { directory } from '../../../demo/people';
import { fields, mapped, type Unread } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import { linkBody, linkId } from '../../../src/rules/family-links';
import { codeKey, textKey } from '../../../src/rules/places';

export interface Size {
  /** So many centres side by side, under one administrator. The second one's ids end in `X2`. */
  readonly times?: number;
  /** So many earlier half-years, whose classes the same people have taught and attended. The last one's ids end in `T1`. */
  readonly terms?: number;
  /** At least so many accounts; those that are added are parents. */
  readonly accounts?: number;
  /** At least so many family links. */
  readonly familyLinks?: number;
}

type Records = Record<string, Unread>;
export type Collections = Record<string, Records>;

interface Centre {
  readonly collections: Collections;
  readonly files: Records;
}

const administrator = 'demo-admin';
/** The collections whose keys stand in other records and in paths. */
const named = [
  ...['users', 'people', 'classes', 'sessions', 'assignments'],
  ...['materials', 'certificates', 'campuses', 'rooms'],
];

export function grown(demo: object, { times = 1, terms = 0, accounts = 0, familyLinks = 0 }: Size): Centre {
  const centre = centreOf(demo);
  addHistory(centre.collections, terms);
  for (let number = 2; number <= times; number++) {
    const { collections, files } = branch(centreOf(demo), `X${number}`);
    addHistory(collections, terms);
    Object.assign(centre.files, files);
    // What all branches share keeps its key, and stays as the first one has it.
    for (const [name, records] of Object.entries(collections)) {
      centre.collections[name] = { ...records, ...centre.collections[name] };
    }
  }
  addFamilies(centre.collections, accounts, familyLinks);
  return centre;
}

function centreOf(data: unknown): Centre {
  const records = (collection: unknown) => mapped(fields(collection), fields);
  const { collections, files } = fields(data);
  return { collections: mapped(fields(collections), records), files: records(files) };
}

/** As text, with a suffix to the keys of these collections wherever they stand. */
function renamed(records: object, collections: Collections, names: readonly string[], suffix: string) {
  const ids = names
    .flatMap((name) => Object.keys(collections[name] ?? {}))
    .filter((id) => id !== administrator && !id.includes('/'))
    .sort((a, b) => b.length - a.length);
  // The records of a make-up carry its id behind `_m`.
  const anyId = new RegExp(`(?<=[^A-Za-z0-9]|_m)(${ids.join('|')})(?![A-Za-z0-9])`, 'g');
  return JSON.stringify(records).replace(anyId, `$1${suffix}`);
}

/** What a class leaves behind when it is over. */
const lasting = [
  ...['classes', 'enrollments', 'sessions', 'attendance', 'sessionLogs'],
  ...['assignments', 'submissions', 'grades', 'progressReports'],
];
const termDays = 182;

function addHistory(collections: Collections, terms: number): void {
  if (terms === 0) return;
  const taught = Object.fromEntries(lasting.map((name) => [name, collections[name]]));
  const records = renamed(taught, collections, ['classes', 'sessions', 'assignments'], 'T#');
  for (let term = 1; term <= terms; term++) {
    const ms = term * termDays * 86_400_000;
    const earlier = records
      .replaceAll('T#', `T${term}`)
      .replace(/\b\d{4}-\d\d-\d\d\b/g, (date) => new Date(Date.parse(date) - ms).toISOString().slice(0, 10))
      .replace(/\b\d{13}\b/g, (time) => String(Number(time) - ms));
    for (const [name, rows] of Object.entries(fields(JSON.parse(earlier)))) {
      const ended = name === 'classes' ? { status: 'completed' } : {};
      Object.assign(
        collections[name] ?? {},
        mapped(fields(rows), (row) => ({ ...fields(row), ...ended })),
      );
    }
  }
}

/** The same centre under other ids. */
function branch(centre: Centre, suffix: string): Centre {
  const { collections, files } = centreOf(JSON.parse(renamed(centre, centre.collections, named, suffix)));
  const { users = {}, campuses = {}, staffProfiles, ...others } = collections;
  return {
    files,
    collections: {
      ...others,
      users: mapped(users, (user) => ({
        ...user,
        email: text(user.email).replace('@', `.${suffix}@`).toLowerCase(),
      })),
      campuses: mapped(campuses, (campus) => {
        const [code, name] = [`${campus.code}${suffix}`, `${campus.name} ${suffix}`];
        return { ...campus, code, name, codeKey: codeKey(code), nameKey: textKey(name) };
      }),
    },
  };
}

function addFamilies({ users = {}, familyLinks = {} }: Collections, accounts: number, links: number): void {
  const missing = accounts - Object.keys(users).length;
  for (let number = 1; number <= missing; number++) {
    const uid = `ph-x${number}`;
    const name = directory.ph[number % directory.ph.length];
    users[uid] = { uid, role: 'ph', name, email: `${uid}@quilo.example`, active: true, classes: [] };
  }
  // The demo's own sign-in accounts get no further links.
  const uidsOf = (role: string) =>
    Object.keys(users).filter((uid) => users[uid]?.role === role && !uid.startsWith('demo-'));
  const parents = uidsOf('ph').reverse();
  for (const [index, child] of uidsOf('hv').entries()) {
    if (Object.keys(familyLinks).length >= links) return;
    const parent = { kind: 'u', id: text(parents[index % parents.length]) } as const;
    const learner = { kind: 'u', id: child } as const;
    familyLinks[linkId(parent, learner)] ??= linkBody(parent, learner, administrator);
  }
}
