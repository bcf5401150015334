/**
 * What the phone app stands on: where the user is, what is being written, whether a form holds unsaved changes. It passes
 * data operations on to the provider.
 */

import { hhmm } from '../common/clock';
import { finite } from '../common/number';
import { isRecord } from '../common/record';
import { text } from '../common/text';
import type { DataOperations, Provider, Row, ShortUser, SignedUser } from '../provider/contract';
import type { ClassRecord, Material, Session } from '../records';
import { mayOpen, type ScreenName } from './phone-screens';
import { unsaved } from './unsaved';

export type Params = Readonly<Record<string, unknown>>;

/** The same object says that a place is found again as it was left; a new one, that it begins afresh. */
export interface Route {
  readonly screen: ScreenName;
  readonly params: Params;
}

export interface Snapshot {
  readonly user: SignedUser | null;
  readonly route: Route;
  readonly canBack: boolean;
  /** A write is under way. */
  readonly busy: boolean;
  /** A form holds unsaved changes. */
  readonly dirty: boolean;
}

/** The provider's asynchronous operations, mapped by name so that the compiler can follow `operations[name](...given)`. */
type Operations = {
  [Name in OperationName]?: (...given: Parameters<DataOperations[Name]>) => Outcome<Name>;
};
export type OperationName = {
  [Name in keyof DataOperations]: ReturnType<DataOperations[Name]> extends Promise<unknown> ? Name : never;
}[keyof DataOperations];
type Outcome<Name extends OperationName> = Promise<Awaited<ReturnType<DataOperations[Name]>>>;
type Call = <Name extends OperationName>(
  name: Name,
  ...given: Parameters<DataOperations[Name]>
) => Outcome<Name>;

export interface PhoneRuntime {
  snapshot(): Snapshot;
  /** Calls the listener at once and after every change, also when the snapshot equals the last one. */
  subscribe(listener: (snapshot: Snapshot) => void): () => void;
  /** `go`, `openTab` and `back` throw at once, with the code `unsaved`, while a draft is marked. */
  go(screen: ScreenName, params?: Params, replace?: boolean): void;
  openTab(screen: ScreenName): void;
  back(): void;
  /** Whether the signed user's menus offer the screen. `go` does not ask: the provider guards the records. */
  can(screen: ScreenName): boolean;
  signIn(email: string, password: string): Promise<void>;
  signOut(): Promise<void>;
  selectChild(uid: string): Promise<void>;
  readonly read: Call;
  readonly write: Call;
  /** Counts as one write under way, for work that reads before it writes. */
  hold<Result>(work: () => Promise<Result>): Promise<Result>;
  isBusy(): boolean;
  hasUnsavedChanges(): boolean;
  markDraft(onDiscard?: () => void): void;
  saved(): void;
  discard(): void;
  discardConfirmed(): boolean;
}

/** Far more than anyone goes back; keeps a long day's history small. */
const deepest = 50;

/** What the runtime uses of the provider, which may lack some operations. */
type Auth = Pick<Provider, 'state' | 'subscribe' | 'signIn' | 'signOut'> & {
  readonly data: Partial<DataOperations>;
};

export function create(auth: Auth): PhoneRuntime {
  const lists = new Map<ScreenName, Route>();
  let route = placeOf('home');
  let earlier: Route[] = [];
  let writes = 0;
  let draft: { readonly onDiscard?: () => void } | null = null;
  let actor = actorOf(auth);
  const listeners = new Set<(snapshot: Snapshot) => void>();

  const snapshot = (): Snapshot => ({
    user: auth.state.user,
    route,
    canBack: earlier.length > 0,
    busy: writes > 0,
    dirty: draft !== null,
  });

  function emit(): void {
    for (const listener of [...listeners]) tell(listener);
  }

  /** A listener's failure must not turn a saved write into a failed one, nor keep the news from the others. */
  function tell(listener: (snapshot: Snapshot) => void): void {
    try {
      listener(snapshot());
    } catch (error) {
      queueMicrotask(() => {
        throw error;
      });
    }
  }

  function dropDraft(): void {
    const dropped = draft;
    draft = null;
    dropped?.onDiscard?.();
  }

  /** A list is one place however it is reached. A link that names a class or a child asks for that one's rows. */
  function placeOf(screen: ScreenName, params: Params = {}): Route {
    const place = { screen, params };
    if (Object.keys(params).length > 0) return place;
    const list = lists.get(screen) ?? place;
    lists.set(screen, list);
    return list;
  }

  /** Where a form leads once it has saved. After an edit a list is as it was left; a new record its filters might hide. */
  function placeAfterSaving(screen: ScreenName, params: Params): Route {
    const isNew = route.screen !== screen && !route.params.id;
    if (isNew) lists.delete(screen);
    const place = placeOf(screen, params);
    const last = earlier.at(-1);
    return last && !isNew && sameRoute(last, place) ? last : place;
  }

  function move(next: Route, before: readonly Route[]): void {
    if (draft) throw unsaved();
    route = sameRoute(route, next) ? route : next;
    const last = before.at(-1);
    // A form that leads to the list it came from: Back would go from there to that very list.
    const isDoubled = last !== undefined && sameRoute(last, next);
    earlier = (isDoubled ? before.slice(0, -1) : before).slice(-deepest);
    emit();
  }

  // In a promise of its own, so that an operation that throws at once rejects like any other.
  const read: Call = (name, ...given) =>
    new Promise((resolve) => {
      const operations: Operations = auth.data;
      if (typeof operations[name] !== 'function') throw new Error('Chức năng này chưa có trên thiết bị.');
      resolve(operations[name](...given));
    });

  const hold: PhoneRuntime['hold'] = (work) => {
    writes += 1;
    emit();
    return work().finally(() => {
      writes -= 1;
      emit();
    });
  };
  const write: Call = (name, ...given) => hold(() => read(name, ...given));

  auth.subscribe(() => {
    const next = actorOf(auth);
    if (next !== actor) {
      actor = next;
      route = placeOf('home');
      earlier = [];
      dropDraft();
    }
    emit();
  });

  return {
    snapshot,
    subscribe(listener) {
      listeners.add(listener);
      tell(listener);
      return () => listeners.delete(listener);
    },
    go(screen, params = {}, replace = false) {
      const next = replace ? placeAfterSaving(screen, params) : placeOf(screen, params);
      const stays = replace || sameRoute(route, next);
      move(next, stays ? earlier : [...earlier, route]);
    },
    openTab: (screen) => move(placeOf(screen), []),
    back: () => move(earlier.at(-1) ?? route, earlier.slice(0, -1)),
    can(screen) {
      const role = auth.state.user?.role;
      return role !== undefined && mayOpen(role, screen);
    },
    signIn: async (email, password) => auth.signIn(email, password),
    signOut: async () => auth.signOut(),
    selectChild: (uid) => read('selectChild', uid),
    read,
    write,
    hold,
    isBusy: () => writes > 0,
    hasUnsavedChanges: () => draft !== null,
    markDraft(onDiscard) {
      draft = { onDiscard };
      emit();
    },
    saved() {
      draft = null;
      emit();
    },
    discard() {
      dropDraft();
      emit();
    },
    discardConfirmed() {
      if (writes > 0) return false;
      dropDraft();
      emit();
      return true;
    },
  };
}

function actorOf(auth: Pick<Provider, 'state'>): string {
  const { user } = auth.state;
  return JSON.stringify([user?.uid, user?.role]);
}

function sameRoute(a: Route, b: Route): boolean {
  return a.screen === b.screen && JSON.stringify(a.params) === JSON.stringify(b.params);
}

/** A dated session as the phone shows it. */
export interface SessionView {
  readonly id: Session['id'];
  readonly classId: Session['classId'];
  readonly date: string;
  /** HH:MM */
  readonly start: string;
  readonly end: string;
  readonly startMin: number | null;
  readonly endMin: number | null;
  readonly room: string;
  readonly roomId: string;
  readonly staffUid: string;
  readonly status: string;
  readonly sessionNo: number | null;
  /** The lesson taught: a make-up keeps that of the session it replaces. */
  readonly contentSessionNo: number | null;
  readonly makeupOf: string;
  readonly makeupBy: string;
  readonly kind: string;
}

export function sessionView(raw: unknown): SessionView | null {
  if (!isRecord(raw)) return null;
  const [slotStart = '', slotEnd = ''] = text(raw.slot).match(/\d\d:\d\d/g) ?? [];
  const startMin = finite(raw.startMin ?? null);
  const endMin = finite(raw.endMin ?? null);
  const contentSessionNo = finite(raw.contentSessionNo ?? null);
  return {
    id: text(raw.id),
    classId: text(raw.classId),
    date: text(raw.date),
    start: startMin === null ? slotStart : hhmm(startMin),
    end: endMin === null ? slotEnd : hhmm(endMin),
    startMin,
    endMin,
    room: text(raw.room),
    roomId: text(raw.roomId),
    staffUid: text(raw.staffUid),
    status: text(raw.status) || 'scheduled',
    sessionNo: finite(raw.sessionNo ?? null) ?? contentSessionNo,
    contentSessionNo,
    makeupOf: text(raw.makeupOf),
    makeupBy: text(raw.makeupBy),
    kind: text(raw.kind),
  };
}

export interface MaterialModel {
  readonly classes: readonly Row<ClassRecord>[];
  readonly materials: readonly Row<Material>[];
  readonly children: readonly ShortUser[];
  readonly learnerPlanResult?: unknown;
}

/** What the materials screen of a learner or parent shows: far less than the other screens need. */
export async function materialModel(
  runtime: Pick<PhoneRuntime, 'read'>,
  user: SignedUser,
  readPlan?: (() => Promise<unknown>) | null,
): Promise<MaterialModel> {
  const [classes, materials, children, plan] = await Promise.all([
    runtime.read('myClasses'),
    runtime.read('listMaterials', {}),
    user.role === 'ph' ? approvedChildren(runtime) : [],
    readPlan?.(),
  ]);
  return { classes, materials, children, ...(readPlan ? { learnerPlanResult: plan } : {}) };
}

async function approvedChildren(runtime: Pick<PhoneRuntime, 'read'>): Promise<readonly ShortUser[]> {
  const links = await runtime.read('myFamilyLinks');
  return runtime.read(
    'usersByIds',
    links.map((link) => text(link.studentUid)),
  );
}
