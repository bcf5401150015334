/** Which of the centre's counts a page loads, whether an answer may still be shown, and how the overview reads. */
import { hhmm } from '../../common/clock';
import { isNumber, numberText } from '../../common/number';
import { fields } from '../../common/record';
import { text } from '../../common/text';

/** What part of the centre's counts a page needs. */
export type Scope = 'home' | 'classes' | 'staff';
type Scopes = Readonly<Record<Scope, boolean>>;

/** The centre's counts as the page holds them. Null stands for "not available", never 0. */
export interface OpsAggregate {
  /** The scope that the provider answered for. */
  readonly screen?: Scope;
  readonly classCount?: number | null;
  readonly studentCount?: number | null;
  /**
   * This count and the three below are taken from home answers alone: merge strips them from other
   * results, and homeView shows them only while the home scope is covered.
   */
  readonly sessionLogCount?: number | null;
  readonly recordedSessionCount?: number | null;
  readonly publishedAssignmentCount?: number | null;
  readonly publishedReportCount?: number | null;
  /** How far the server's own tables are filled. */
  readonly agg?: {
    /**
     * False leads to a notice only if studentCount is missing as well.
     */
    readonly enrollReady?: boolean;
    /**
     * False leads to a notice whatever recordedSessionCount holds.
     */
    readonly attReady?: boolean;
    readonly checkedAtMs?: number | null;
  } | null;
  readonly homeAtMs?: number | null;
  /**
   * The lists survive a later home answer, even one that brings lists of its own.
   */
  readonly classes?: readonly unknown[];
  readonly enrollments?: readonly unknown[];
  /** Set by older providers, which answer for all scopes at once. */
  readonly loadedAllCollections?: boolean;
  /**
   * When present, this decides alone; screen and loadedAllCollections are then ignored.
   */
  readonly scopes?: Partial<Scopes>;
}
type Held = OpsAggregate | null | undefined;

/** Who asked, and with which request. */
export interface Ticket {
  readonly req: number;
  readonly uid: string;
  readonly role: string;
}
interface Actor {
  readonly uid?: unknown;
  readonly role?: unknown;
}

const SCOPE_BY_PAGE: Readonly<Record<string, Scope>> = {
  adminHome: 'home',
  adminStaff: 'staff',
  adminClasses: 'classes',
  adminPeople: 'classes',
  adminRoles: 'classes',
};

/**
 * The own-property check keeps inherited names such as "constructor" from being taken for a page.
 * An unknown page gives empty text, which covers and shouldAutoLoad treat as "needs nothing
 * special".
 */
export function scopeOf(page: string): Scope | '' {
  return Object.hasOwn(SCOPE_BY_PAGE, page) ? (SCOPE_BY_PAGE[page] ?? '') : '';
}

/**
 * Without explicit scopes they are derived: { screen: 'staff' } gives home false, classes true and
 * staff true, since either list answer stands for both. With explicit scopes a missing entry is
 * false.
 */
export function scopesOf(aggregate: Held): Scopes {
  const { scopes, loadedAllCollections, screen }: OpsAggregate = aggregate ?? {};
  if (scopes) return { home: !!scopes.home, classes: !!scopes.classes, staff: !!scopes.staff };
  const all = loadedAllCollections === true;
  const lists = all || screen === 'classes' || screen === 'staff';
  return { home: all || screen === 'home', classes: lists, staff: lists };
}

export function covers(aggregate: Held, scope: Scope | ''): boolean {
  if (!aggregate) return false;
  if (!scope) return true;
  const held = scopesOf(aggregate);
  // Explicit scopes may name classes alone, and a class result is enough for the staff page.
  return held[scope] || (scope === 'staff' && held.classes);
}

/** Only the home counts come from the server's tables, so a class or staff result says nothing about these. */
export function merge(held: Held, result: OpsAggregate): OpsAggregate {
  // Read from the held aggregate before the spreads below, because the result's screen replaces
  // the held one and would hide what was loaded earlier.
  const scopes = scopesOf(held);
  if (result.screen === 'home') {
    // The order of the spreads matters: fresh counts override held ones, then the held lists are
    // put back over whatever the result brought.
    return {
      ...held,
      ...result,
      ...(held?.classes && { classes: held.classes }),
      ...(held?.enrollments && { enrollments: held.enrollments }),
      scopes: { ...scopes, home: true },
      loadedAllCollections: false,
    };
  }
  // Takes the home-only fields out of the result, so that a 0 or null in a list answer cannot
  // overwrite a real count. classCount and studentCount stay in and do override.
  const {
    sessionLogCount: _logs,
    recordedSessionCount: _recorded,
    publishedAssignmentCount: _assignments,
    publishedReportCount: _reports,
    agg: _agg,
    homeAtMs: _homeAt,
    ...lists
  } = result;
  // A result with no known screen still adds its fields but claims no new scope.
  const answered = result.screen === 'classes' || result.screen === 'staff';
  return {
    ...held,
    ...lists,
    scopes: answered ? { ...scopes, classes: true, staff: true } : scopes,
    loadedAllCollections: false,
  };
}

/**
 * Records the asker at the moment of the request. A request number that is missing or not numeric
 * becomes 0, and a missing actor gives an empty uid, which isLive refuses.
 */
export function ticket(req: unknown, actor: Actor | null | undefined): Ticket {
  return { req: Number(req) || 0, uid: text(actor?.uid), role: text(actor?.role) };
}

/** Whether the answer may be shown: same administrator, still signed in, nothing asked since. */
export function isLive(
  asked: Ticket | null | undefined,
  currentReq: unknown,
  actor: Actor | null | undefined,
): boolean {
  // The comparison is strict and the ticket holds a number, so currentReq must be a number too: 3
  // matches 3, but not '3'.
  if (!asked?.uid || !actor || asked.req !== currentReq) return false;
  // The role is checked at both moments, so an answer is dropped if the user was not an
  // administrator when asking or is not one now.
  return text(actor.uid) === asked.uid && actor.role === 'admin' && asked.role === 'admin';
}

/** A failed scope waits for the retry button; else every render would call the server again. */
export function shouldAutoLoad(
  aggregate: Held,
  scope: Scope | '',
  state: string,
  scopeInFlight: string,
  scopeInError: string,
): boolean {
  if (!scope || covers(aggregate, scope)) return false;
  // Another scope on its way does not block this one; the same scope is not asked for twice.
  if (state === 'loading') return scope !== scopeInFlight;
  return state !== 'error' || scope !== scopeInError;
}

/** What to read again after a write. */
export function refreshScope(aggregate: Held, pageScope: Scope | ''): Scope {
  // The page on screen decides. Without one, an aggregate that covers home but not classes
  // refreshes home, and everything else, nothing held included, refreshes classes.
  if (pageScope) return pageScope;
  return !covers(aggregate, 'classes') && covers(aggregate, 'home') ? 'home' : 'classes';
}

export function invalidate(aggregate: Held, scope: Scope | ''): Held {
  // With nothing held or no scope named, the same object comes back unchanged.
  if (!aggregate || !scope) return aggregate;
  // Both list scopes go together: if classes stayed, covers would still report the staff scope as
  // held.
  const gone = scope === 'home' ? { home: false } : { classes: false, staff: false };
  // The counts and lists themselves stay, so the page has something to show until the new answer
  // arrives. scopesOf spells out all three scopes first, which keeps the untouched ones of an
  // aggregate that had only a screen or the flag for all.
  return { ...aggregate, scopes: { ...scopesOf(aggregate), ...gone }, loadedAllCollections: false };
}

export interface LoadStatus {
  readonly status: string;
  readonly error: string;
  /** When the last load succeeded; 0 when none did. */
  readonly at: number;
}

export interface HomeView {
  /**
   * 'stale' means that the last load failed while older data is held; 'partial' means that data is
   * held without the home counts.
   */
  readonly mode: 'loading' | 'error' | 'stale' | 'partial' | 'ok';
  readonly notice: string;
  readonly retry: boolean;
  readonly busy: boolean;
  readonly aggNote: string;
  readonly aggMissing: readonly string[];
  readonly cards: readonly {
    readonly key: string;
    readonly label: string;
    readonly n: string;
    readonly pending: boolean;
  }[];
  readonly alerts: readonly {
    readonly key: string;
    readonly t: string;
    readonly meta: string;
    readonly pending: boolean;
  }[];
}

/**
 * The first item of each row is the field that homeView reads from the aggregate, so it has to
 * match a field name there.
 */
const alertRows = [
  ['recordedSessionCount', 'buổi đã điểm danh', 'Theo bản ghi điểm danh của giáo viên'],
  ['publishedAssignmentCount', 'bài tập đã giao', 'Chỉ tính bài đã giao chính thức'],
  ['publishedReportCount', 'báo cáo tiến độ đã công bố', 'Học viên và phụ huynh đã xem được'],
] as const;

/** The overview in every state. A count that was not loaded is a dash: 0 would be a claim. */
export function homeView(
  aggregate: Held,
  load: LoadStatus,
  extra?: { readonly peopleTotalHv?: unknown } | null,
): HomeView {
  const held = aggregate ?? null;
  // Null while only lists are held, which turns the home-only cards and alerts into dashes even if
  // the object carries numbers for them.
  const home = covers(held, 'home') ? held : null;
  const mode = modeOf(held, load.status);
  // Pending and the dash follow from the same number test, so a counted 0 is shown as 0 and is not
  // pending.
  const card = (key: string, label: string, count: unknown) => {
    const pending = !isNumber(count);
    return { key, label, n: fmtNumber(count), pending };
  };
  const people = extra?.peopleTotalHv;
  const aggMissing = missingParts(home);
  return {
    mode,
    notice: noticeOf(mode, load) || missingNotice(aggMissing),
    retry: mode === 'error' || mode === 'stale',
    busy: load.status === 'loading',
    aggNote: home?.agg ? aggregationNote(home.agg.checkedAtMs) : '',
    aggMissing,
    cards: [
      card('classCount', 'Lớp trên hồ sơ', held?.classCount),
      card('studentCount', 'Học viên đang ghi danh', held?.studentCount),
      ...(typeof people === 'number' ? [card('peopleTotalHv', 'Hồ sơ học viên trong danh bạ', people)] : []),
      card('sessionLogCount', 'Nhật ký buổi đã ghi', home?.sessionLogCount),
      card('publishedReportCount', 'Báo cáo tiến độ đã công bố', home?.publishedReportCount),
    ],
    alerts: alertRows.map(([key, unit, meta]) => {
      const count = home?.[key];
      const pending = !isNumber(count);
      return { key, t: pending ? `Chưa có số liệu: ${unit}` : `${fmtNumber(count)} ${unit}`, meta, pending };
    }),
  };
}

function modeOf(held: Held, status: string): HomeView['mode'] {
  // With nothing held, any status but 'error' reads as loading, 'idle' before the first request
  // included.
  if (!held) return status === 'error' ? 'error' : 'loading';
  if (status === 'error') return 'stale';
  return covers(held, 'home') ? 'ok' : 'partial';
}

function noticeOf(mode: HomeView['mode'], { status, error, at }: LoadStatus): string {
  const cause = error ? `: ${error}` : '.';
  const time = fmtTime(at);
  // Empty when the time is unknown. The stale notice then falls back to "the previous load", and
  // the updating notice just ends.
  const shownSince = time && ` Số đang hiện là lần tải lúc ${time}.`;
  switch (mode) {
    case 'loading':
      return 'Đang tải số liệu tổng hợp…';
    case 'error':
      return `Chưa tải được số liệu tổng hợp${cause} Các ô dưới đây để trống, không phải bằng 0.`;
    case 'stale':
      return `Chưa cập nhật được số liệu${cause}${shownSince || ' Số đang hiện là lần tải trước.'}`;
    case 'partial':
      return 'Đang tải phần nhật ký, điểm danh, bài tập và báo cáo…';
    case 'ok':
      return status === 'loading' ? `Đang cập nhật số liệu…${shownSince}` : '';
  }
}

function missingParts(home: Held): readonly string[] {
  if (!home?.agg) return [];
  // The learner count may have come with a list answer, so an unfilled table is reported only when
  // no number is there. The attendance part below has no such exception.
  const noLearners = home.agg.enrollReady === false && !isNumber(home.studentCount);
  return [
    ...(noLearners ? ['học viên đang ghi danh'] : []),
    ...(home.agg.attReady === false ? ['buổi đã điểm danh'] : []),
  ];
}

function missingNotice(parts: readonly string[]): string {
  if (!parts.length) return '';
  return (
    `Chưa có số tổng hợp cho: ${parts.join(', ')} (dữ liệu cũ chưa chuyển đổi hoặc đang đối soát). ` +
    'Ô để trống, không phải 0.'
  );
}

function aggregationNote(checkedAtMs: unknown): string {
  const time = fmtTime(checkedAtMs);
  return (
    'Số tổng hợp phía máy chủ, cập nhật sau vài giây khi có thay đổi — thao tác vừa lưu có thể chưa được tính.' +
    (time && ` Đối soát gần nhất lúc ${time}.`)
  );
}

/** Why a list or the counts did not load, without technical codes. */
export function readErrorText(error: unknown): string {
  const { code, message } = fields(error);
  // The code wins over the message when both are given, and a value with neither ends in the
  // general text about the server.
  const cause = text(code) || text(message);
  // Tested before the connection words, so a cause that matches both is reported as a missing
  // permission.
  if (/permission|denied/i.test(cause)) return 'Tài khoản này không có quyền xem số liệu tổng hợp.';
  return /unavailable|network|failed to fetch|offline|timeout|deadline/i.test(cause)
    ? 'Mất kết nối tới máy chủ.'
    : 'Máy chủ chưa trả số liệu.';
}

export function fmtNumber(value: unknown): string {
  return isNumber(value) ? numberText(value) : '—';
}

/** On the clock of the device. */
export function fmtTime(ms: unknown): string {
  // Anything but a number becomes an invalid date, which the next line turns into empty text.
  const time = new Date(isNumber(ms) ? ms : Number.NaN);
  // A time of 0 also counts as unknown, in line with the 0 that LoadStatus uses for "no load
  // succeeded".
  if (!ms || Number.isNaN(time.getTime())) return '';
  // Minutes since local midnight: 9 hours and 5 minutes are 545, shown as 09:05.
  return hhmm(time.getHours() * 60 + time.getMinutes());
}
