/*
 * Produces the links between parents and learners, each with the history of how it reached its
 * status. Parents with accounts are expanded to one link per child, the contact pairs without
 * accounts are appended, and the combined list is then turned into records keyed by `linkId`. The
 * position in that combined list sets the date of a link, so adding a parent or child shifts the
 * dates of the active links after it.
 */
import type { FamilyLink, User } from '../src/records';
import { linkBody, linkId, type PersonKey, parseKey } from '../src/rules/family-links';
import type { Calendar } from './calendar';
import type { Someone } from './people';

/** A parent with an account and the children whose records the parent follows. */
interface Parent extends Someone {
  /**
   * Each child becomes a link of its own, so `ph-03` with two children yields two. A parent listed
   * in `waiting` has all of these links pending.
   */
  readonly children: readonly User['uid'][];
}

export const parents: readonly Parent[] = [
  { uid: 'ph-01', name: 'Phạm Văn Thành', gender: 'male', age: 36, children: ['hv-22'] },
  { uid: 'ph-02', name: 'Lý Đức Toàn', gender: 'male', age: 39, children: ['hv-13'] },
  { uid: 'ph-03', name: 'Hà Thị Bích Liên', gender: 'female', age: 35, children: ['hv-11', 'hv-23'] },
  { uid: 'ph-04', name: 'Vũ Đình Nam', gender: 'male', age: 46, children: ['hv-05'] },
  { uid: 'ph-05', name: 'Hoàng Anh Tú', gender: 'male', age: 45, children: ['hv-04'] },
  { uid: 'ph-06', name: 'Trần Thị Thanh Nga', gender: 'female', age: 38, children: ['hv-29'] },
  { uid: 'ph-07', name: 'Trịnh Xuân Bắc', gender: 'male', age: 37, children: ['hv-12'] },
  { uid: 'ph-08', name: 'Đỗ Thị Minh Nguyệt', gender: 'female', age: 33, children: ['hv-26'] },
  { uid: 'ph-09', name: 'Phan Đức Lộc', gender: 'male', age: 40, children: ['hv-14'] },
  { uid: 'ph-10', name: 'Ngô Thị Hạnh', gender: 'female', age: 34, children: ['hv-18'] },
];

export const demoChildren: readonly User['uid'][] = ['demo-hv-a', 'demo-hv-b'];

/** Asked for at the desk and not verified yet. */
const waiting: readonly User['uid'][] = ['ph-09'];
/** Neither side has an account: the office only knows whom to call. */
const contacts = [{ parent: 'p:cm-ph-001', learner: 'p:cm-hv-001' }];

type StoredLink = FamilyLink & {
  readonly history: readonly { readonly status: string; readonly atMs: number; readonly byUid: string }[];
};

/**
 * Keys carry a prefix for their kind: `u:` is put before account ids here, while the entries in
 * `contacts` already come with `p:`.
 */
export function familyLinks(calendar: Calendar): Record<string, StoredLink> {
  const accounts = [{ uid: 'demo-ph', children: demoChildren }, ...parents].flatMap(({ uid, children }) =>
    children.map((child) => ({
      parent: `u:${uid}`,
      learner: `u:${child}`,
      status: waiting.includes(uid) ? ('pending' as const) : ('active' as const),
    })),
  );
  const all = [...accounts, ...contacts.map((pair) => ({ ...pair, status: 'active' as const }))];
  return Object.fromEntries(
    all.map(({ parent, learner, status }, index) => {
      // The tuple type lets the pair be spread into `linkId` and `linkBody` as two separate
      // arguments. The order is parent first, then learner.
      const keys: [PersonKey | null, PersonKey | null] = [parseKey(parent), parseKey(learner)];
      const id = linkId(...keys);
      // Active links are spaced two days apart: index 0 falls on day -50 and index 12 on day -26.
      // From index 26 on the offset would be positive, hence a proposal in the future. A pending
      // link ignores its index and dates from yesterday.
      const proposed =
        status === 'pending' ? calendar.at(-1, '16:20') : calendar.at(-50 + index * 2, '09:15');
      const steps = [{ status: 'pending', atMs: proposed, byUid: 'demo-admin' }];
      // An active link was pending for three hours first, so its history has two steps and ends
      // with the link's own status. A pending link keeps the single step.
      if (status === 'active')
        steps.push({ status: 'active', atMs: proposed + 3 * 3_600_000, byUid: 'demo-admin' });
      return [id, { id, ...linkBody(...keys, 'demo-admin'), status, history: steps }];
    }),
  );
}
