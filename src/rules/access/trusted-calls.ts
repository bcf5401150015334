/** Which server functions a page may call, and against which emulators. */
import { fields, list, type Unread } from '../../common/record';
import { text } from '../../common/text';

/** The server functions that the pages may call by name. */
export const ALLOWED = [
  ...['staffHandoverAndStop', 'staffRestore', 'authLock', 'authUnlock', 'adminRevoke', 'adminGrant'],
  'classReassignStaff',
  ...['enrollStudent', 'unenrollStudent', 'transferStudent', 'setClassCapacity'],
  ...['familyLinkCreate', 'familyLinkPropose', 'familyLinkApprove', 'familyLinkRevoke', 'peopleUpsert'],
  'gvProgramMaterials',
  ...['sessionCreate', 'sessionMove', 'sessionCancel', 'sessionMakeup'],
  'adminAssignRole',
  'adminOpsStats',
  'sessionStandardRead',
  ...['staffChangePreview', 'classRecordReview', 'gvMyClasses', 'subSessionContext', 'subSessionRecord'],
  ...['certSave', 'certAttach', 'certPublish', 'certRevoke', 'certList', 'certHistory'],
  ...['adminWork', 'adminReport', 'adminScheduleConflicts'],
  ...['enrollPreview', 'sessionStudentPreview', 'sessionSetContent'],
  ...['catalogSave', 'catalogSetStatus', 'catalogRefs', 'staffProfileSave', 'staffDirectory'],
  ...['bulkMoveList', 'bulkMovePreview'],
  ...['classRosterPage', 'classWorkStats'],
  ...['learnerMaterialLink', 'learnerMaterialList', 'learnerCatalog', 'staffCatalog', 'staffCatalogAux'],
  ...['learnerAssignmentList', 'learnerAssignmentGet'],
] as const;

/**
 * Derived from the list, so a name added to or taken from `ALLOWED` changes this type as well.
 */
export type CallableName = (typeof ALLOWED)[number];

/**
 * Answers false for an unlisted name and does not throw; `callOrReject` turns that into an error.
 * The match is exact, including upper and lower case.
 */
export function assertCallableName(name: unknown): boolean {
  return ALLOWED.some((allowed) => allowed === text(name));
}

/**
 * One group of emulators that run together. The gate compares the functions, firestore and auth
 * ports, and all three must come from the same set.
 */
interface PortSet {
  readonly functions: number;
  readonly firestore: number;
  readonly auth: number;
  readonly hub: number;
  readonly logging: number;
}

/** The isolated emulators for trusted operations. */
export const FN_PORTS: PortSet = {
  functions: 15001,
  firestore: 28080,
  auth: 29099,
  hub: 24400,
  logging: 24500,
};

/** The emulators of the enrolment tests. */
export const ENROLL_PORTS: PortSet = {
  functions: 15101,
  firestore: 18380,
  auth: 19399,
  hub: 14800,
  logging: 14900,
};

/** The emulators of three further test harnesses. */
const F_PORTS: PortSet = { functions: 15501, firestore: 18580, auth: 19599, hub: 14850, logging: 14950 };
const H_CLOSE_PORTS: PortSet = {
  functions: 15611,
  firestore: 18681,
  auth: 19691,
  hub: 14861,
  logging: 14961,
};
const R3_PORTS: PortSet = { functions: 15471, firestore: 18471, auth: 19471, hub: 14472, logging: 14572 };

/** The emulators on which the system is demonstrated. */
const DEMO_PORTS: PortSet = { functions: 15491, firestore: 18491, auth: 19491, hub: 14491, logging: 14591 };

/**
 * A set has to be listed here before `resolve` accepts it. No two sets share a functions port, so
 * at most one can match and their order does not affect the outcome.
 */
const PORT_SETS = [FN_PORTS, ENROLL_PORTS, F_PORTS, H_CLOSE_PORTS, R3_PORTS, DEMO_PORTS];

/** Emulators here hold someone's day-to-day work; trusted operations never touch them. */
export const DEV_PORTS: Readonly<
  Record<'firestore' | 'auth' | 'storage' | 'ui' | 'hub' | 'logging', number>
> = {
  firestore: 8080,
  auth: 9099,
  storage: 9199,
  ui: 4000,
  hub: 4400,
  logging: 4500,
};

/** The centre's own project and the one that emulators run under when nobody names another. */
const DEV_PROJECTS: readonly string[] = ['orvane-english-center', 'kinf-pplbqp-bpzevit-rtnfo'];

const LOCAL_HOSTS: readonly string[] = ['127.0.0.1', 'localhost', '[::1]'];

interface Endpoint {
  /** This machine when left out. */
  readonly host?: string;
  /**
   * A port of 0 counts as a missing endpoint.
   */
  readonly port: number;
}

/** Where the emulators run, and for which project. */
export interface Emulators {
  readonly projectId?: string;
  readonly functions?: Endpoint | null;
  readonly firestore?: Endpoint | null;
  readonly auth?: Endpoint | null;
}

/**
 * The outcome of the check together with the values it was given; `ok` is true exactly when
 * `reasons` is empty.
 */
interface Gate {
  readonly ok: boolean;
  readonly reasons: readonly string[];
  readonly projectId: string;
  readonly functions: Endpoint | null;
  readonly firestore: Endpoint | null;
  readonly auth: Endpoint | null;
}

/**
 * Splits `host:port` and fills in whichever half is missing. A port that is 0 or not a number also
 * gives way to the fallback.
 */
export function parseHostPort(raw: unknown, fallbackHost: string, fallbackPort: number): Required<Endpoint> {
  const address = text(raw);
  // The last colon separates the port, since an IPv6 host has colons of its own: `[::1]:15001`
  // gives `[::1]` and 15001.
  const colon = address.lastIndexOf(':');
  if (colon < 0) return { host: address || fallbackHost, port: fallbackPort };
  return {
    host: address.slice(0, colon) || fallbackHost,
    port: Number(address.slice(colon + 1)) || fallbackPort,
  };
}

/** The emulators that a server process was started with, from its environment. */
export function fromEnv(env: unknown): Emulators {
  const variables = fields(env);
  // Takes the first variable that is not empty, so the order of the names sets their priority.
  const first = (...names: readonly string[]) =>
    names.map((name) => text(variables[name])).find(Boolean) ?? '';
  const endpoint = (...names: readonly string[]) => {
    const parsed = parseHostPort(first(...names), '', 0);
    return parsed.port ? parsed : null;
  };
  return {
    projectId: first('GCLOUD_PROJECT', 'GCLOUD_PROJECT_ID', 'PROJECT_ID'),
    functions: endpoint('FIREBASE_FUNCTIONS_EMULATOR_HOST', 'FUNCTIONS_EMULATOR_HOST'),
    firestore: endpoint('FIRESTORE_EMULATOR_HOST'),
    auth: endpoint('FIREBASE_AUTH_EMULATOR_HOST'),
  };
}

/** Whether trusted operations may go to these emulators; a refusal gives its reasons against `FN_PORTS`. */
export function resolve(emulators: Emulators | null | undefined): Gate {
  // Each set is tried as a whole, so ports mixed from several sets cannot pass. Null emulators
  // become an empty object and fail with `missing-project` and three missing endpoints.
  const gates = PORT_SETS.map((ports) => gateFor(ports, emulators ?? {}));
  return gates.find(({ ok }) => ok) ?? gateFor(FN_PORTS, emulators ?? {});
}

/**
 * Collects every fault instead of stopping at the first, so that one refusal shows all there is to
 * correct. The project comes first, then functions, firestore and auth.
 */
function gateFor(ports: PortSet, emulators: Emulators): Gate {
  const { projectId = '', functions = null, firestore = null, auth = null } = emulators;
  const reasons = [
    ...projectFaults(projectId),
    ...endpointFaults('functions', functions, ports.functions),
    ...endpointFaults('firestore', firestore, ports.firestore),
    ...endpointFaults('auth', auth, ports.auth),
  ];
  return { ok: reasons.length === 0, reasons, projectId, functions, firestore, auth };
}

function projectFaults(projectId: string): string[] {
  if (!projectId) return ['missing-project'];
  return DEV_PROJECTS.includes(projectId) ? [`dev-project:${projectId}`] : [];
}

/**
 * Lists what keeps one endpoint from matching the expected port. Without an endpoint or port there
 * is nothing further to compare, so that reason stands alone.
 */
function endpointFaults(name: string, endpoint: Endpoint | null, expected: number): string[] {
  if (!endpoint?.port) return [`missing-endpoint:${name}`];
  // An empty host, which `fromEnv` yields for an address such as `:15001`, is read as this machine
  // too.
  const host = endpoint.host || '127.0.0.1';
  const port = Number(endpoint.port);
  return [
    ...(LOCAL_HOSTS.includes(host) ? [] : [`non-local-host:${name}:${host}`]),
    ...(Object.values(DEV_PORTS).includes(port) ? [`dev-port:${name}:${port}`] : []),
    ...(port === expected ? [] : [`not-fn-port:${name}:${port}!=${expected}`]),
  ];
}

/**
 * The port numbers in this text are written out by hand and have to follow `FN_PORTS` and
 * `DEV_PORTS` when those change. Without reasons it says that no isolated emulator is configured.
 */
export function rejectMessage(name: unknown, gate: Pick<Gate, 'reasons'> | null | undefined): string {
  const reasons = list(gate?.reasons).join(', ') || 'chưa cấu hình emulator Functions cô lập';
  return (
    'Cần backend tin cậy (Functions 15001 / Firestore 28080 / Auth 29099). ' +
    `«${text(name)}» không gọi cloud, không gắn emulator dev 8080. ${reasons}`
  );
}

/** Calls a trusted operation from a page on this machine, and only on isolated emulators. */
export async function callOrReject<Answer>(call: {
  readonly name: string;
  readonly payload?: Unread | null;
  readonly emu: Emulators | null | undefined;
  readonly invoke?: ((name: string, payload: Unread) => Promise<Answer>) | null;
}): Promise<Answer> {
  // The gate comes before the name and the function, so a page without emulators gets the full
  // explanation whatever it wanted to call. As the function is async, each of these errors reaches
  // the caller as a rejected promise.
  const gate = resolve(call.emu);
  if (!gate.ok) throw new Error(rejectMessage(call.name, gate));
  if (!assertCallableName(call.name))
    throw new Error(`Callable không nằm trong danh sách tin cậy: ${call.name}`);
  if (typeof call.invoke !== 'function') throw new Error('Thiếu hàm gọi httpsCallable');
  // A missing or null payload is sent as an empty object; errors from `invoke` itself pass on to
  // the caller unchanged.
  return call.invoke(call.name, call.payload ?? {});
}
