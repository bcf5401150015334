/** The names of the phone's screens, and whose menus may offer each. `mobile/screens/index.ts` says what they show. */
import type { Role } from '../records';

const everyone: readonly Role[] = ['hv', 'ph', 'gv', 'admin'];
const learners: readonly Role[] = ['hv'];
const family: readonly Role[] = ['hv', 'ph'];
const staff: readonly Role[] = ['gv', 'admin'];
const admins: readonly Role[] = ['admin'];

/**
 * The `satisfies` check holds each value to a list of roles yet keeps the literal keys, from which
 * `ScreenName` is derived. The empty list of `unknown` makes `mayOpen` false for every role.
 */
const rolesOfScreen = {
  home: everyone,
  profile: everyone,
  classes: everyone,
  schedule: everyone,
  session: everyone,
  materials: everyone,
  assignments: everyone,
  certificates: everyone,
  progress: family,
  submission: learners,
  attendance: staff,
  journal: staff,
  grading: staff,
  roster: staff,
  student: staff,
  reports: staff,
  reportEdit: staff,
  materialEdit: staff,
  assignmentEdit: staff,
  people: admins,
  personEdit: admins,
  management: admins,
  classEdit: admins,
  enrollment: admins,
  family: admins,
  sessionEdit: admins,
  certificateEdit: admins,
  content: admins,
  audit: admins,
  unknown: [],
} satisfies Record<string, readonly Role[]>;

export type ScreenName = keyof typeof rolesOfScreen;

/**
 * `Object.keys` is typed as plain strings; the guard narrows them without a cast. The table's
 * order is kept, and `unknown` is among the names.
 */
export const screenNames: readonly ScreenName[] = Object.keys(rolesOfScreen).filter(isScreenName);

/** For a name from outside the compiler's sight: an attribute, a notification, the host. */
export function screenNamed(name: unknown): ScreenName {
  return isScreenName(name) ? name : 'unknown';
}

function isScreenName(name: unknown): name is ScreenName {
  // An own key is required: with `in`, the inherited `toString` would pass as a screen.
  return typeof name === 'string' && Object.hasOwn(rolesOfScreen, name);
}

export function mayOpen(role: Role, screen: ScreenName): boolean {
  // A name that slipped past the compiler becomes `unknown` and is refused, where a direct lookup
  // would fail on undefined.
  return rolesOfScreen[screenNamed(screen)].some((allowed) => allowed === role);
}
