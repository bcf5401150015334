import { fields } from '../../src/common/record';
import { text } from '../../src/common/text';
import type { Provider, SignedUser } from '../../src/provider/contract';
import { demoAccounts } from '../../src/provider/local/accounts/accounts';
import type { Core } from '../../src/provider/local/core/core';
import type { DeviceCore } from '../../src/provider/local/core/device-core';
import { leaveChild } from '../../src/provider/local/phone/child-view';
import { changedRecords, type RecordName } from '../../src/provider/shared-demo/changes';
import type { SharedState, Written } from '../../src/provider/shared-demo/protocol';
import { Refusal } from '../backend/refusal';
import { newKey } from '../signing';
import type { Folder, Kept, OwnRecords } from './folder';
import { formerAnswer, noHistory, refuseConflict, remembered, type Write } from './history';
import { firstNews, newsAfter } from './news';
import { serverProvider } from './provider';
import { Uploads } from './uploads';

interface Caller {
  readonly uid: string;
  /** The child whom a parent says to be looking at. One that is not theirs counts as none. */
  readonly selectedStudentUid?: unknown;
}

/** One request's turn with the centre. What it changes is kept whole, or not at all. */
export interface Turn {
  /** Signed in as the caller. */
  readonly core: Core;
  readonly user: SignedUser;
  readonly own: OwnRecords;
  readonly uploads: Uploads;
}

type Work<Result> = (turn: Turn) => Result | Promise<Result>;

export const signedOut = () => new Refusal('unauthenticated', 'Phiên demo đã hết hạn. Đăng nhập lại.');

/** The one centre that all phones share. Its provider knows one user at a time, so callers take turns. */
export class Centre {
  readonly core: DeviceCore;
  readonly uploads: Uploads;
  private readonly provider: Provider;
  private kept: Kept;
  private queue: Promise<unknown> = Promise.resolve();
  /** The files of the turn that is running. They go with it when it is refused. */
  private written: string[] = [];

  constructor(
    private readonly folder: Folder,
    site: string,
  ) {
    const { files } = folder;
    const write = (path: string, bytes: Blob) => {
      this.written.push(path);
      return files.write(path, bytes);
    };
    ({ core: this.core, provider: this.provider } = serverProvider(site, { ...files, write }));
    this.uploads = new Uploads(folder.unfinished);
    this.kept = folder.load() ?? this.begin();
    this.restore();
  }

  get key(): string {
    return this.kept.key;
  }

  get state(): SharedState {
    return this.kept.state;
  }

  get own(): Readonly<OwnRecords> {
    return this.kept.own;
  }

  /** Answers the work's result with the state that it left. */
  turn<Result>(
    caller: Caller,
    work: Work<Result>,
  ): Promise<{ readonly state: SharedState; readonly result: Result }> {
    return this.inTurn(caller, (user) => this.perform(user, work));
  }

  /** The same for a write that the phone may send again: it is done once, and answered each time. */
  write(caller: Caller, write: Write, work: Work<unknown>): Promise<Written> {
    return this.inTurn(caller, async (user) => {
      const { history } = this.kept;
      const former = formerAnswer(history, write);
      if (former && !former.recalled) return { state: this.state, result: former.result };
      if (!former && !write.recalled) return this.perform(user, work, write);
      // It may still be on its way.
      if (!former) this.keep({ history: remembered(history, write, {}) });
      throw new Refusal('not-found', 'Thao tác trước chưa được ghi.');
    });
  }

  private inTurn<Answer>(caller: Caller, act: (user: SignedUser) => Promise<Answer>): Promise<Answer> {
    const done = this.queue.then(async () => act(await this.signIn(caller)));
    this.queue = done.catch(() => {});
    return done;
  }

  private async perform<Result>(user: SignedUser, work: Work<Result>, write?: Write) {
    const commits = this.provider.fileDataRevision?.();
    const hasCommitted = () => this.provider.fileDataRevision?.() !== commits;
    const own = { ...this.own };
    this.written = [];
    try {
      const result = await work({ core: this.core, user, own, uploads: this.uploads });
      if (write?.base !== undefined || hasCommitted()) this.keepRecords(own, user, result, write);
      else if (write) this.keep({ own, history: remembered(this.kept.history, write, { result }) });
      else if (differs(own, this.own)) this.keep({ own });
      return { state: this.state, result };
    } catch (error) {
      if (hasCommitted()) this.restore();
      await Promise.all(this.written.map(this.folder.files.remove));
      throw error;
    }
  }

  /** Said before a hundred megabytes are sent. */
  refuseChanged(write: Write, record: RecordName): void {
    refuseConflict(this.kept.history, write, [record]);
  }

  /** Every request signs in anew, so a stopped account or a changed role counts at once. */
  private async signIn({ uid, selectedStudentUid }: Caller): Promise<SignedUser> {
    const { core } = this;
    const account = demoAccounts(core).find((row) => row.uid === uid);
    if (!account) throw signedOut();
    await this.provider.signIn(account.email, account.password).catch(() => Promise.reject(signedOut()));
    const { user } = core.state;
    if (!user) throw signedOut();
    leaveChild(user);
    if (core.rights.childIds().includes(text(selectedStudentUid)))
      Object.assign(user, { selectedStudentUid });
    return user;
  }

  private begin(): Kept {
    const state = this.records(1);
    const own = { plans: [], classPlans: [], sources: [], news: firstNews(state), devices: [] };
    const kept = { key: newKey(), state, own, history: noHistory };
    this.folder.save(kept);
    return kept;
  }

  private records(revision: number): SharedState {
    return JSON.parse(this.core.store.text({ revision }));
  }

  private keepRecords(own: OwnRecords, { uid }: SignedUser, result: unknown, write?: Write): void {
    const state = this.records(this.state.revision + 1);
    const changed = changedRecords(this.state.collections, state.collections);
    if (write) refuseConflict(this.kept.history, write, changed);
    const { revision } = state;
    this.keep({
      state,
      own: { ...own, news: newsAfter(own.news, { before: this.state, after: state, uid }) },
      history: remembered(this.kept.history, write, { result, revision, changed }),
    });
  }

  private keep(changed: Partial<Kept>): void {
    const kept = { ...this.kept, ...changed };
    this.folder.save(kept);
    this.kept = kept;
  }

  /** Back to the records that were kept last. */
  private restore(): void {
    this.provider.demoSync?.applyState(this.state);
  }
}

function differs(one: OwnRecords, other: OwnRecords): boolean {
  return Object.entries(one).some(([name, rows]) => rows !== fields(other)[name]);
}
