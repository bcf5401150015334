/** After every render, asks the curriculum cache for exactly what the page and the role need. */
import { filled } from '../../../common/record';
import { text } from '../../../common/text';
import { auxParts, type CatalogSession } from '../../../curriculum-tables';
import type { SignedUser } from '../../../provider/contract';
import type { ClassRecord, ProgramId } from '../../../records';
import { type IsOutdated, readNow, unread } from '../../kit/outdated';
import type { PageKey, Portal } from '../../portal';
import { idsOf } from './rows';

interface State {
  readonly catStatus: '' | 'loading' | 'ok' | 'error';
  readonly catErr: string;
}

export const state: State = { catStatus: '', catErr: '' };

interface Fields {
  _catClosedTimer: ReturnType<typeof setTimeout> | undefined;
  /** The class, and the time of its catalogue, that the timer waits for. */
  _catClosedStamp: string;
  _isCatErrOutdated: IsOutdated;
}

export const fields: Fields = {
  _catClosedTimer: undefined,
  _catClosedStamp: '',
  _isCatErrOutdated: unread,
};

const learnerPages: readonly PageKey[] = [
  'lms',
  'lmsLevel',
  'lmsLesson',
  'lmsProgress',
  'lmsCourses',
  'lmsPath',
  'phHome',
];

type Cache = Required<NonNullable<typeof globalThis.OECatalog>>;

/** The cache joins a global that the rules of campuses and rooms have made. */
const holdsCache = (global: typeof globalThis.OECatalog): global is Cache => Boolean(global?.syncActor);
const cacheNow = () => [globalThis.OECatalog].find(holdsCache);

interface Job {
  readonly slot: Parameters<Cache['status']>[1];
  readonly result: ReturnType<Cache['ensureStaff']>;
}

export const methods = {
  /** Changes the state only when something has changed: a render would bring it here again. */
  async syncCatalog(this: Portal): Promise<void> {
    const cache = cacheNow();
    if (!cache) return;
    const user = this.signedUser();
    if (cache.syncActor(globalThis, user)) this.dropCoverageRequest();
    const jobs = user ? jobsOf(this, cache, user) : [];
    if (jobs.length === 0) {
      // What the page before was waiting for will not be reported here.
      if (this.state.catStatus === 'loading') this.setState(state);
      return;
    }
    // Homework that is not open yet has its class asked for again, which shows meanwhile.
    const isHeld = (known: ReturnType<Cache['status']>) =>
      /^(ok|empty)$/.test(known.status) || ('program' in known && Boolean(known.program));
    const isWaiting = !jobs.every(({ slot }) => isHeld(cache.status(globalThis, slot)));
    if (isWaiting && !/^(loading|error)$/.test(this.state.catStatus))
      this.setState({ catStatus: 'loading', catErr: '' });

    const actor = cache.actorKey(user);
    const askedOn = this.state.page;
    const results = await Promise.all(jobs.map(({ result }) => result));
    if (cache.actorKey(this.signedUser()) !== actor) return;
    this.scheduleClosedHw(this.state.lmsClassId);
    const catErr = results.find(({ error }) => error)?.error ?? '';
    const catStatus = catErr ? 'error' : 'ok';
    const isNews = catStatus !== this.state.catStatus || catErr !== this.state.catErr;
    if (isNews) this._isCatErrOutdated = readNow(this);
    if (this.state.page !== askedOn) this.forceUpdate();
    else if (isNews || results.some(({ changed }) => changed)) this.setState({ catStatus, catErr });
  },

  /** For dialogs that number lessons and need to know where the course ends. They do without it where it can't be read. */
  async readCurriculum(this: Portal, programId: ProgramId | undefined): Promise<void> {
    if (!programId) return;
    const wanted = { call: this.catalogCall, user: this.signedUser(), programId };
    const result = await cacheNow()?.ensureStaff(globalThis, wanted);
    if (result?.changed) this.forceUpdate();
  },

  /** Homework opens when its session ends, so a learner who waits on the lesson's page is asked for again. */
  scheduleClosedHw(this: Portal, classId: ClassRecord['code']): void {
    const cache = cacheNow();
    const isOnLesson = () => this.state.page === 'lmsLesson' && this.state.lmsClassId === classId;
    const slot = classId && isOnLesson() ? cache?.status(globalThis, { classId }) : undefined;
    const fetchedAt = slot && 'closedHw' in slot && slot.closedHw ? slot.fetchedAt : undefined;
    const stamp = fetchedAt === undefined ? '' : `${classId}|${fetchedAt}`;
    if (stamp === this._catClosedStamp) return;
    clearTimeout(this._catClosedTimer);
    this._catClosedStamp = stamp;
    if (fetchedAt === undefined) return;
    const remaining = (cache?.CLOSED_TTL_MS ?? 60_000) - (Date.now() - fetchedAt);
    this._catClosedTimer = setTimeout(
      () => {
        this._catClosedStamp = '';
        if (isOnLesson()) this.syncCatalog();
      },
      Math.max(250, remaining + 40),
    );
  },

  async catalogCall(
    name: string,
    { classId = '', programId = '', part }: Readonly<Record<string, string>>,
  ): Promise<unknown> {
    const data = globalThis.OEAuth?.data;
    if (!data?.callReadOp)
      throw Object.assign(new Error('Chưa nối được giáo trình.'), { code: 'unavailable' });
    if (name === 'learnerCatalog') return data.callReadOp(name, { classId });
    const table = auxParts.find((known) => known === part);
    if (table)
      return data.callReadOp('staffCatalogAux', programId ? { part: table, programId } : { part: table });
    return data.callReadOp('staffCatalog', { programId });
  },

  retryCatalog(this: Portal): void {
    cacheNow()?.reopen(globalThis);
    this.dropCoverageRequest();
    this.setState(state);
  },

  /** For the part `catalog-banner`. */
  catalogBanner(this: Portal) {
    const { catStatus, catErr } = this.state;
    return {
      loading: catStatus === 'loading',
      error: catStatus === 'error' ? catErr || 'Không tải được giáo trình.' : '',
      retry: () => this.retryCatalog(),
    };
  },

  learnerHwBlock(
    this: Portal,
    lesson: Pick<CatalogSession, 'no' | 'hw' | 'hwReleased'> | null | undefined,
  ): string {
    const { catStatus, catErr } = this.state;
    if (lesson?.hwReleased)
      return text(globalThis.OESessionContent?.audienceCopy(lesson.hw).learner ?? lesson.hw);
    if (lesson?.hwReleased === false)
      return `Bài về nhà mở sau ${lesson.no ? this.sessionItemLabel(lesson.no) : 'buổi này'}.`;
    if (catStatus === 'loading') return 'Đang tải bài về nhà…';
    return catStatus === 'error' ? catErr || 'Không tải được bài về nhà.' : '';
  },
};

function jobsOf(page: Portal, cache: Cache, user: SignedUser): Job[] {
  const asker = { call: page.catalogCall, user };
  if (user.role === 'hv' || user.role === 'ph') {
    const { page: now, lmsClassId, lmsSession } = page.state;
    const lessonKey = now === 'lmsLesson' && lmsClassId ? `${lmsClassId}|${text(lmsSession)}` : '';
    return classesInView(page, user).map((classId) => ({
      slot: { classId },
      result: cache.ensureLearner(globalThis, { ...asker, classId, lessonKey }),
    }));
  }
  const table = (slot: { part: string; programId?: ProgramId }): Job => ({
    slot,
    result: cache.ensureAux(globalThis, { ...asker, ...slot }),
  });
  const programs = new Set(
    programsInView(page)
      .map((id) => text(id).toUpperCase())
      .filter(Boolean),
  );
  const isStore = user.role === 'admin' && page.state.page === 'adminMaterials';
  return [
    ...[...programs].flatMap((programId) => [
      { slot: { programId }, result: cache.ensureStaff(globalThis, { ...asker, programId }) },
      table({ part: 'sessionMap', programId }),
    ]),
    ...(isStore ? [table({ part: 'waitQueue' }), table({ part: 'coverageUnits' })] : []),
  ];
}

function classesInView({ state: now }: Portal, user: SignedUser): readonly ClassRecord['code'][] {
  const lacksChild = user.role === 'ph' && !user.selectedStudentUid && !now.phChild;
  if (lacksChild || !learnerPages.includes(now.page)) return [];
  return now.lmsClassId ? [now.lmsClassId] : idsOf(filled(now.fbClasses));
}

/** An administrator has no classes of their own, so it goes by what the page shows. */
function programsInView(page: Portal): readonly (ProgramId | undefined)[] {
  const {
    page: now,
    gvClass,
    fbClasses,
    lmsProgramId,
    r4Pid,
    waitProgram,
    stdPickPid,
    logcSession,
  } = page.state;
  if (stdPickPid) return [stdPickPid];
  if (logcSession) return [page.classOf(logcSession.classId)?.programId];
  if (now === 'gvClass' || now === 'gvSession') return [page.classOf(gvClass)?.programId];
  if (now === 'gvHome') return page.classPickSource('gvHome').map(({ programId }) => programId);
  if (now === 'adminMaterials')
    return [...filled(fbClasses).map(({ programId }) => programId), r4Pid, waitProgram];
  if (now === 'lms') return [page.state.lmsViewClasses?.[0]?.programId];
  return now === 'lmsLevel' || now === 'lmsLesson' ? [lmsProgramId] : [];
}

export function updated(page: Portal): void {
  // What a learner waits for would be asked for every minute.
  if (page._isTick) return;
  // The cache keeps a failure until it is told to ask again, and the lessons are gone until then.
  if (page.state.catStatus === 'error' && page._isCatErrOutdated()) page.retryCatalog();
  else page.syncCatalog();
}

export function classesChanged(_: Portal, classes: readonly ClassRecord['code'][]): void {
  cacheNow()?.keepClasses(globalThis, classes);
}

export function actorChanged(page: Portal): undefined {
  clearTimeout(page._catClosedTimer);
}

export function mounted(page: Portal): () => void {
  return () => actorChanged(page);
}
