/*
 * Turns a live provider object into a read-only one and records how to undo it. The cloud's
 * operations are saved first, then the replacements are written into the raw data object, and last
 * the provider's `data` becomes a guarded view of it. The announcer's epoch is part of each
 * reading's signature, so a change of person or child makes running reads stale. Each replacement
 * adds a step to one undo list, which `dispose` runs.
 */
import { fields, isRecord } from '../../common/record';
import { text } from '../../common/text';
import type { DataOperations, Provider } from '../contract';
import { Announcer } from './announcer';
import { cataloguePage } from './catalogue';
import { childChoice } from './child';
import { classLists } from './class-lists';
import { classReads } from './classes';
import { type Capabilities, readGateway } from './gateway';
import { type Answers, groundOf, guardedData } from './ground';
import { materialOpening } from './open-material';
import { policyError, refusalOf } from './policy';
import { sessionRecords } from './session-records';

export interface Installation {
  readonly mode: 'read-only';
  readonly capabilities: Capabilities;
  readonly auth: Provider;
  readonly data: DataOperations;
  /** While the work runs, whatever several of its reads ask is asked once. */
  readonly askOnce: Answers['sharedDuring'];
  dispose(): void;
}

type Installed = Provider & { readonly __quiloOperationalProvider?: Installation };

interface Options {
  readonly capabilities?: unknown;
  /** For a page, whose console can reach the installation: `dispose` is refused, and the provider object is frozen. */
  readonly permanent?: boolean;
}

type Undo = () => void;

/** Changes the provider object in place: every script that holds it, the cloud provider too, meets the policy. */
export function install(auth: Installed | undefined, options?: Options): Installation {
  if (!auth || !isRecord(fields(auth).data))
    throw new TypeError('Operational provider requires the production window.OEAuth.data object.');
  // A second call gets the first installation, and its options are ignored.
  if (auth.__quiloOperationalProvider) return auth.__quiloOperationalProvider;
  const capabilities = Object.freeze({
    materialReferenceKeyReady: fields(options?.capabilities).materialReferenceKeyReady === true,
  });
  // Must come before any replacement: the saved copy is what the new operations call, and they
  // would otherwise reach themselves.
  const ground = groundOf(auth);
  if (!ground.cloudHas('myClasses') || !ground.cloudHas('listSessionsRange')) {
    throw new TypeError('Production OEAuth is missing myClasses or listSessionsRange.');
  }

  const announcer = new Announcer(auth);
  // Exposing the epoch comes first, so a provider that won't take new members fails before
  // anything else in it is changed.
  const undo: Undo[] = [exposeEpoch(auth, announcer), () => announcer.stop()];
  if (announcer.isHeard) {
    announcer.watchIdentity();
    undo.push(replace(auth, 'subscribe', announcer.subscribe));
  }

  const operations = {
    ...readGateway(ground, capabilities),
    ...childChoice(auth, ground, announcer),
    ...classReads(ground),
    ...classLists(ground),
    ...cataloguePage(ground),
    ...sessionRecords(ground),
    ...materialOpening(ground),
  };
  // Written into the raw object, which `ground.patched` reads at each call, so the new operations
  // also meet one another.
  for (const [name, operation] of Object.entries(operations)) undo.push(replace(auth.data, name, operation));
  if (typeof auth.resetPassword === 'function')
    undo.push(replace(auth, 'resetPassword', refusalOf('resetPassword')));

  const isPermanent = options?.permanent === true;
  // Taken after the loop, because the view lists its names once: an operation added later would
  // not appear in it.
  const data = guardedData(auth.data);
  const installation: Installation = Object.freeze({
    mode: 'read-only',
    capabilities,
    auth,
    data,
    askOnce: ground.answers.sharedDuring,
    dispose() {
      if (isPermanent) throw policyError('dispose');
      // `splice` empties the list, so a second call does nothing. Each step holds the object it
      // changed, so the raw data object is restored although `auth.data` names the guarded view by
      // then.
      for (const step of undo.splice(0)) step();
    },
  });
  // From here on nested calls have the guarded view as their receiver, so a write reached through
  // it is refused.
  undo.push(
    replace(auth, 'data', data),
    replace(auth, 'operationalPolicy', 'read-only', { writable: false }),
    replace(auth, '__quiloOperationalProvider', installation, { writable: false, enumerable: false }),
  );
  // Comes last, since no member can be replaced afterwards. The freeze is shallow and doesn't
  // extend to the user object, into which `selectChild` writes.
  if (isPermanent) Object.freeze(auth);
  return installation;
}

function exposeEpoch(auth: Provider, { epoch }: Announcer): Undo {
  try {
    return replace(auth, 'fileContextEpoch', epoch);
  } catch (error) {
    throw new TypeError(
      `Operational provider cannot expose OEAuth.fileContextEpoch(): ${text(fields(error).message)}`,
    );
  }
}

/** Answers what puts the member back as it was, unless somebody else has replaced it since. */
function replace(owner: object, name: string, value: unknown, traits: PropertyDescriptor = {}): Undo {
  // Only an own member is remembered. An inherited one leaves this undefined, and undoing then
  // deletes the replacement, which uncovers the inherited member again.
  const before = Object.getOwnPropertyDescriptor(owner, name);
  const enumerable = before?.enumerable ?? true;
  Object.defineProperty(owner, name, { value, configurable: true, writable: true, enumerable, ...traits });
  return () => {
    if (Reflect.get(owner, name) !== value) return;
    if (before) Reflect.defineProperty(owner, name, before);
    else Reflect.deleteProperty(owner, name);
  };
}
