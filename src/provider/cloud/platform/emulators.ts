/** Where a page on a developer's machine may look for its backend. Production pages set none of these globals. */
import type { Emulators } from '../../../rules/access/trusted-calls';

type Endpoint = NonNullable<Emulators['auth']>;
export type EmulatorSet = Emulators & Readonly<{ storage?: Endpoint | null }>;

declare global {
  var OE_ENROLL_EMU: EmulatorSet | undefined;
  var OE_PEOPLE_EMU: EmulatorSet | undefined;
  /** For the callables alone. */
  var OE_FN_EMU: EmulatorSet | undefined;
}

export type Address = Required<Endpoint>;

export interface LocalBackend {
  readonly projectId: string;
  readonly auth: Address;
  readonly firestore: Address;
  /** An isolated set may have none. It then never borrows the everyday one. */
  readonly storage: Address | null;
}

const loopback = '127.0.0.1';
const emulatorHosts = [loopback, 'localhost', '[::1]'];

export const isLocalHost = (hostname: string) => [...emulatorHosts, '0.0.0.0'].includes(hostname);

const everyday: LocalBackend = {
  projectId: 'kinf-pplbqp-bpzevit-rtnfo',
  auth: { host: loopback, port: 9099 },
  firestore: { host: loopback, port: 8080 },
  storage: { host: loopback, port: 9199 },
};

const projectsInUse = ['orvane-english-center', everyday.projectId];

/** Database, sign-in and functions. */
const enrolmentPorts = [
  [18380, 19399, 15101],
  [18681, 19691, 15611],
  [18580, 19599, 15501],
  [18471, 19471, 15471],
  [18491, 19491, 15491],
];
const portsThatNeedStorage = [18471, 18491];
const storagePorts = [19481, 19501];

/** Null where an isolated set is asked for and refused: its tests must not fall back on somebody's everyday data. */
export function localBackend(enrolment?: EmulatorSet, people?: EmulatorSet): LocalBackend | null {
  if (!enrolment && !people) return everyday;
  return enrolmentGate(enrolment) ?? peopleGate(people);
}

function enrolmentGate(set?: EmulatorSet): LocalBackend | null {
  const backend = isolated(set);
  const functions = addressOf(set?.functions);
  if (!backend || !functions) return null;
  const ports = [backend.firestore.port, backend.auth.port, functions.port];
  if (!enrolmentPorts.some((known) => known.join() === ports.join())) return null;
  const needsStorage = Boolean(set?.storage) || portsThatNeedStorage.includes(backend.firestore.port);
  return needsStorage && !backend.storage ? null : backend;
}

function peopleGate(set?: EmulatorSet): LocalBackend | null {
  const backend = isolated(set);
  return backend?.firestore.port === 18280 && backend.auth.port === 19299 ? backend : null;
}

function isolated(set?: EmulatorSet): LocalBackend | null {
  const projectId = set?.projectId;
  const [auth, firestore, storage] = [set?.auth, set?.firestore, set?.storage].map(addressOf);
  if (!projectId || projectsInUse.includes(projectId) || !auth || !firestore) return null;
  const hasStorage = storage && storagePorts.includes(storage.port) && projectId.startsWith('demo-');
  return { projectId, auth, firestore, storage: hasStorage ? storage : null };
}

function addressOf(endpoint?: Endpoint | null): Address | null {
  const host = endpoint?.host || loopback;
  return endpoint && emulatorHosts.includes(host) ? { host, port: Number(endpoint.port) } : null;
}
