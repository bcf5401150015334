/*
 * Assembles the cloud provider from one shared `Cloud`. Each group of operations is built over
 * that object and merged into a single `data` table, so they all see the same account, backend and
 * state. Start-up is launched last and not awaited, which means the provider is handed out before
 * its backend need be there.
 */
import { isListed } from '../../common/centre/page-roles';
import type { Provider } from '../contract';
import { canOpen, pageRoles, roleLabels } from '../roles';
import { accounts } from './accounts';
import { centre } from './centre';
import { certificates } from './certificates';
import { classReads } from './classes/class-reads';
import { classWrites } from './classes/class-writes';
import { enrolment } from './classes/enrolment';
import { Cloud } from './core/cloud';
import { gateway } from './core/gateway';
import type { CloudOperations } from './core/operations';
import { readiness } from './core/readiness';
import { knownRoles, signInOperations } from './core/sign-in';
import { startUp } from './core/start-up';
import { assignments } from './coursework/assignments';
import { grades } from './coursework/grades';
import { submissions } from './coursework/submissions';
import { workSubmission } from './coursework/submit-work';
import { curriculum } from './curriculum';
import { family } from './family';
import { files } from './files';
import { materialLinks } from './materials/links';
import { materialLists } from './materials/lists';
import { materialWrites } from './materials/writes';
import { people } from './people';
import { places } from './places';
import { progress } from './progress';
import { recordReads } from './schedule/record-reads';
import { recordWrites } from './schedule/record-writes';
import { sessions } from './schedule/sessions';
import { seedAccounts, seedPassword } from './seed-accounts';
import { staff } from './staff';
import { watchers } from './watchers';
import { website } from './website';

/**
 * Swaps the contract's `data` and `signIn` for the cloud's own, more exact types.
 */
export type CloudProvider = Omit<Provider, 'data' | 'signIn'> &
  ReturnType<typeof signInOperations> & { data: CloudOperations };

/**
 * Where two groups share a name, the later spread wins, so their order matters.
 */
function operationsOf(cloud: Cloud): CloudOperations {
  const table = {
    _pendingOp: null,
    ...readiness(cloud),
    ...watchers(cloud),
    ...classReads(cloud),
    ...classWrites(cloud),
    ...enrolment(cloud),
    ...accounts(cloud),
    ...staff(cloud),
    ...people(cloud),
    ...family(cloud),
    ...places(cloud),
    ...sessions(cloud),
    ...recordReads(cloud),
    ...recordWrites(cloud),
    ...progress(cloud),
    ...materialLists(cloud),
    ...materialWrites(cloud),
    ...materialLinks(cloud),
    ...curriculum(cloud),
    ...assignments(cloud),
    ...submissions(cloud),
    ...workSubmission(cloud),
    ...grades(cloud),
    ...certificates(cloud),
    ...files(cloud),
    ...website(cloud),
    ...centre(cloud),
  };
  // The gateway gets the finished table, and its members are then put onto that same object,
  // replacing any of the same name.
  return Object.assign(table, gateway(cloud, table));
}

/**
 * The provider over the centre's cloud. It is whole at once, and finds its backend meanwhile. It and its `data` are
 * plain objects: the read-only window replaces their members one by one.
 */
export function cloudProvider(): CloudProvider {
  // Passed as a function because `provider` is declared further down: calling it before that
  // assignment would throw.
  const cloud: Cloud = new Cloud(() => provider.data);
  // Each start replaces `cloud.started`, so whoever waits on it should read it afresh. Sign-in
  // receives this function too.
  const start = () => {
    cloud.started = startUp(cloud);
    return cloud.started;
  };
  const { signIn, signOut, resetPassword } = signInOperations(cloud, start);
  const provider: CloudProvider = {
    roleLabels,
    pageRoles,
    knownRoles: [...knownRoles],
    seedPassword,
    seedAccounts,
    // A getter, so each read gives the current state and not the one at creation.
    get state() {
      return cloud.state.current;
    },
    subscribe: (listener) => cloud.state.subscribe(listener),
    can: (page) => canOpen(cloud.state.current, page),
    isProtected: (page) => isListed(pageRoles, page),
    signIn,
    signOut,
    dropOpenFiles: () => cloud.files.dropOpenBlobs(),
    revokeOpenBlob: cloud.files.revokeBlob,
    // False as long as no backend has been found.
    storageBlocked: () => cloud.backend?.storageBlocked === true,
    resetPassword,
    data: operationsOf(cloud),
  };
  // Must follow the assignment of `provider`: start-up runs synchronously up to its first await
  // and could already ask for `provider.data`.
  void start();
  return provider;
}
