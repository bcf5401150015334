import type { DataOperations, Provider } from '../../contract';
import type { Core } from '../core/core';
import type { DeviceCore } from '../core/device-core';
import { install } from '../core/install';
import { offlineProvider, withEveryName } from '../provider';
import { type AccountMemory, PhoneAccounts } from './accounts';
import { AuditTrail, auditReads } from './audit';
import { centreChecks } from './centre-checks';
import { ChildView } from './child-view';
import { countCommits } from './commits';
import { phoneFiles } from './files';
import { materialChecks } from './material-checks';
import { ofLearnerInView, withSubstitutes } from './scope';
import { phoneSessions } from './sessions';
import { demoSync } from './shared-state';

/** What the phone offers beside the browser. */
export interface PhoneHost {
  readonly accountMemory?: AccountMemory;
  /** Tells the page that open files and what was read from files may be out of date. */
  announceFileScope(): void;
}

/** The offline provider with the phone's differences laid over it. */
export function phoneProvider(
  core: DeviceCore,
  host: PhoneHost,
): { provider: Provider; accounts: PhoneAccounts } {
  const provider = offlineProvider(core);
  const { announceFileScope } = host;

  core.scope = ofLearnerInView(core, withSubstitutes(core, core.scope));
  const commits = countCommits(core, announceFileScope);
  new AuditTrail(core).follow();
  const childView = new ChildView(core);
  const accounts = new PhoneAccounts(core, childView, host);
  const sync = demoSync(core, { accounts, childView, commits, announceFileScope });

  const differences: readonly ((core: Core, former: DataOperations) => Partial<DataOperations>)[] = [
    (_, former) => childView.operations(former),
    phoneSessions,
    () => phoneFiles(core, sync),
    materialChecks,
    centreChecks,
    auditReads,
  ];
  // The portal's operations: a phone operation calls the one it replaces wherever the two do the same.
  const former = withEveryName({ ...core.operations });
  for (const difference of differences) install(core, difference(core, former));

  Object.assign(provider, {
    signIn: (email: string, password: string) => accounts.signIn(email, password),
    signOut: () => accounts.signOut(),
    fileDataRevision: () => commits.count,
    demoSync: sync,
  });
  Object.defineProperty(provider, 'demoAccountProfiles', {
    get: () => accounts.profiles(),
    enumerable: true,
  });
  return { provider, accounts };
}
