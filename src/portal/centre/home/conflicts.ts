/** Sessions of one week or day that want the same class, teacher or room. */
import { entryOf } from '../../../common/record';
import { dayFirst, dotted } from '../../../common/words';
import type { ConflictPair, ConflictReport, NamedSession } from '../../../provider/contract';
import { onValue } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import { begin, load, reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';
import { slotOf, today } from '../words';

/**
 * What a check is asked for. These two values together are the key under which the answer is held.
 */
interface Scope {
  readonly conflictMode: 'week' | 'day';
  /** Empty for today. */
  readonly conflictAnchor: string;
}

interface State extends Scope {
  readonly conflictShown: number;
  /** Why a session of a pair could not be opened. */
  readonly conflictError: string;
}

/**
 * Both the first number of pairs shown and the step of each further showing: of 45 pairs, 20 are
 * shown, then 40, then all 45.
 */
const PAIRS_AT_ONCE = 20;

export const state: State = {
  conflictMode: 'week',
  conflictAnchor: '',
  conflictShown: PAIRS_AT_ONCE,
  conflictError: '',
};

/**
 * The request number is shared by opening a session and changing the scope, so either one outdates
 * a session still being opened. The flag is true from a change of scope until the next asked-for
 * check.
 */
export const fields = { _conflictOpenReq: 0, _isConflictScopeNew: false };

/**
 * An empty anchor stays empty in the key and becomes today's date only at the moment of asking.
 */
const check = keyedLoad({
  ask: (data, { mode, anchor }: { mode: Scope['conflictMode']; anchor: string }) =>
    data.adminScheduleConflicts({ mode, anchor: anchor || today() }),
  failure: (error) => `Chưa đối chiếu được lịch: ${reasonOf(error, 'máy chủ chưa trả lời.')}`,
});

const scopeOf = ({ state }: Portal) => ({ mode: state.conflictMode, anchor: state.conflictAnchor });

export const methods = {
  /** The check of another span runs only when it is asked for. */
  wantScheduleConflicts(this: Portal): void {
    // Runs from the page's update hook; null stands for "nothing wanted", so picking another week
    // or day does not start a check by itself.
    check(this).want(this._isConflictScopeNew ? null : scopeOf(this));
  },

  async loadScheduleConflicts(this: Portal): Promise<void> {
    // Cleared before the state changes below, so that an update they cause already wants the
    // present scope and not null.
    this._isConflictScopeNew = false;
    this.setState({ conflictShown: PAIRS_AT_ONCE, conflictError: '' });
    check(this).forget();
    await check(this).renew(scopeOf(this));
  },

  changeConflictScope(this: Portal, patch: Partial<Scope>): void {
    // Called only for its effect on the request number: a session still being fetched from the old
    // pairs must not open after the scope has changed.
    begin(this, '_conflictOpenReq');
    this._isConflictScopeNew = true;
    check(this).forget();
    this.setState({ ...patch, conflictError: '' });
  },

  async openConflictSession(this: Portal, { sessionId }: NamedSession): Promise<void> {
    const isLatest = begin(this, '_conflictOpenReq');
    // The answer counts only if no later opening or change of scope has begun and the
    // administrator is still on the home page; a late one must not pull them away from another
    // page.
    const still = () => isLatest() && this.state.page === 'adminHome';
    await load(still, (data) => data.sessionById(sessionId), {
      done: (session) =>
        session
          ? this.openWorkSession(session)
          : this.setState({ conflictError: 'Buổi này không còn tồn tại. Đối chiếu lại lịch.' }),
      failed: (error) =>
        this.setState({ conflictError: `Không mở được buổi: ${reasonOf(error, 'máy chủ chưa trả lời.')}` }),
    });
  },

  conflictView(this: Portal) {
    const { conflictMode, conflictAnchor, conflictShown, conflictError } = this.state;
    const { busy, error } = check(this);
    // An earlier "no conflicts" must not stand beside a check that has failed.
    const answer = error ? null : check(this).answer;
    const pairs = answer?.pairs ?? [];
    return {
      mode: {
        value: conflictMode,
        change: onValue((mode) =>
          this.changeConflictScope({ conflictMode: mode === 'day' ? 'day' : 'week' }),
        ),
      },
      date: conflictAnchor || today(),
      // A date that is half typed reads as empty; answering that with today would wipe the typing.
      changeDate: onValue((date) => date && this.changeConflictScope({ conflictAnchor: date })),
      busy,
      checkLabel: busy ? 'Đang đối chiếu…' : 'Đối chiếu lịch',
      check: () => !busy && this.loadScheduleConflicts(),
      error: error || conflictError,
      summary: answer ? summaryOf(answer) : 'Chọn ngày hoặc tuần cần đối chiếu lớp, giáo viên và phòng.',
      isPartial: answer !== null && !answer.complete,
      pairs: pairs.slice(0, conflictShown).map((pair) => pairRow(this, pair)),
      hasMore: pairs.length > conflictShown,
      // Counts on from the number that was shown when this view was built, so two clicks on the
      // same view add 20 pairs, not 40.
      more: () => this.setState({ conflictShown: conflictShown + PAIRS_AT_ONCE }),
    };
  },
};

/**
 * Joins two or three sentences: the span with its counts, the sessions without valid hours (left
 * out when there are none), and whether the whole span was covered.
 */
function summaryOf({ scope, pairs, coverage, complete }: ConflictReport): string {
  return [
    `${dayFirst(scope.from)} – ${dayFirst(scope.to)}: ${pairs.length} cặp xung đột trong ${coverage.sessionsScanned} buổi đã đọc.`,
    ...(coverage.invalidSessions ? [`Có ${coverage.invalidSessions} buổi thiếu giờ hợp lệ.`] : []),
    complete ? 'Đã đối chiếu đủ khoảng này.' : 'Kết quả một phần.',
  ].join(' ');
}

/**
 * 'staff' and 'teacher' share one wording on purpose of display; pairRow relies on that to merge
 * them.
 */
const kindNames = {
  class: 'trùng lớp',
  staff: 'trùng giáo viên',
  teacher: 'trùng giáo viên',
  room: 'trùng phòng',
};

/**
 * The set drops repeated wordings: the kinds staff, teacher and room give "trùng giáo viên, trùng
 * phòng". A kind without a wording is shown by its own key. The title takes its date from the
 * first session of the pair.
 */
function pairRow(page: Portal, { kinds, a, b }: ConflictPair) {
  const names = new Set(kinds.map((kind) => entryOf(kindNames, kind) ?? kind));
  return {
    title: dotted(dayFirst(a.date), [...names].join(', ')),
    sessions: [a, b].map((session) => ({
      label: dotted(session.classId || 'Lớp', slotOf(session), session.staffName, session.room),
      open: () => page.openConflictSession(session),
    })),
  };
}
