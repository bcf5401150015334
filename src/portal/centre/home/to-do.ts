/** What is left to do, and today's sessions. The server works the lists out and hands them over eight rows at a time. */
import { text } from '../../../common/text';
import { vietnamTime } from '../../../common/vietnam-time';
import { dayFirst, dotted } from '../../../common/words';
import type { NamedSession, Row, WorkKind, WorkLists, WorkPage } from '../../../provider/contract';
import type { Session } from '../../../records';
import { reasonOf } from '../../kit/load';
import { type PagedList, pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { isMakeup, slotOf } from '../words';

interface State {
  /** The lists that show all their loaded rows; the others show the first few. */
  readonly workUnfolded: readonly WorkKind[];
  /** Why the log of a listed session can't be opened. */
  readonly workLogRefusal: string;
}

export const state: State = { workUnfolded: [], workLogRefusal: '' };

/**
 * A folded card shows this many rows, although a page brings up to eight.
 */
const FOLDED_ROWS = 3;

/**
 * A list is reached through the page it belongs to, so the constants below hold no rows of their
 * own.
 */
type WorkList<Kind extends WorkKind> = (page: Portal) => PagedList<never, WorkPage<Kind>>;

/**
 * Makes one paged list per kind. There is nothing to filter by, and rows are told apart by their
 * id.
 */
const workList = <Kind extends WorkKind>(kind: Kind): WorkList<Kind> =>
  pagedList({
    filters: {},
    ask: (data, _, cursor) => data.adminWork(kind, cursor, 8),
    failure: (error) => `Không tải được danh sách: ${reasonOf(error, 'máy chủ chưa trả lời.')}`,
    keyOf: ({ id }) => id,
  });

/**
 * The mapped type demands an entry for every kind, so a new WorkKind does not compile until its
 * list is added.
 */
const lists: { readonly [Kind in WorkKind]: WorkList<Kind> } = {
  today: workList('today'),
  noStaff: workList('noStaff'),
  noLog: workList('noLog'),
  toGrade: workList('toGrade'),
};

export const methods = {
  wantWorkLists(this: Portal): void {
    for (const list of Object.values(lists)) list(this).want();
  },

  // With `more` the next page is asked for; without it the list is read again from the start. Any
  // load of the missing logs also takes away the refusal shown on that card, since it may concern
  // a row that has gone.
  async loadWork(this: Portal, kind: WorkKind, more = false): Promise<void> {
    const list = lists[kind](this);
    if (kind === 'noLog') this.setState({ workLogRefusal: '' });
    await (more ? list.more() : list.reload());
  },

  /** A log is kept by the lesson's number, which a make-up takes from the session that it replaces. */
  openWorkLog(this: Portal, session: Row<Session>): void {
    // Only a make-up is refused for want of a number; an ordinary session without one can still be
    // opened below.
    const isUnnumberedMakeup = !session.contentSessionNo && isMakeup(session);
    // Set in both cases, so that opening a session which is allowed wipes the refusal of an
    // earlier one.
    this.setState({
      workLogRefusal: isUnnumberedMakeup
        ? `Buổi bù của lớp ${session.classId} ngày ${dayFirst(session.date)} chưa gắn số nội dung nên chưa ghi được nhật ký. Gắn nội dung cho buổi gốc ở Lịch học trước.`
        : '',
    });
    // Must come before leaveForWork: the refusal is shown on the home page, so the administrator
    // has to stay there.
    if (isUnnumberedMakeup) return;
    this.leaveForWork();
    // A numbered session opens straight at its record; an ordinary one without a number goes to
    // the log's content.
    if (session.contentSessionNo) this.openRecordFromSched(session);
    else this.openLogContent(session);
  },

  workLists(this: Portal) {
    return [
      card(this, 'noStaff', {
        title: 'Lớp đang mở thiếu giáo viên',
        tone: 'danger',
        none: 'Không có lớp đang mở nào thiếu giáo viên.',
        action: 'Gán giáo viên',
        line: (row) => ({
          main: dotted(row.code || row.id, row.programName),
          second: dotted(row.reason, `${row.students} học viên`, row.sched),
          open: () => this.openWorkClass(row),
        }),
      }),
      card(this, 'noLog', {
        title: 'Buổi đã kết thúc chưa có nhật ký',
        tone: 'warn',
        none: 'Không có buổi đã kết thúc nào thiếu nhật ký.',
        action: 'Ghi nhật ký',
        refusal: this.state.workLogRefusal,
        line: (row) => ({
          main: dotted(row.classId, dayFirst(row.date), slotOf(row)),
          second: dotted(lessonOf(row), row.staffName || 'chưa gán GV'),
          open: () => this.openWorkLog(row),
        }),
      }),
      card(this, 'toGrade', {
        title: 'Bài đã nộp chưa chấm',
        tone: 'info',
        none: 'Không có bài nộp nào đang chờ chấm.',
        action: 'Chấm bài',
        line: (row) => ({
          main: `${row.title} · lớp ${row.classId}`,
          second: dotted(
            row.studentName || 'Học viên',
            row.regrade ? 'nộp lại sau khi chấm' : 'chưa chấm',
            `lần ${row.version ?? 1}`,
          ),
          open: () => this.openWorkGrade(text(row.classId), text(row.assignmentId)),
        }),
      }),
    ];
  },

  // Built from the rows loaded so far, so the count carries a "+" while there are more: eight rows
  // with a further page read "8+ buổi".
  todaysSessions(this: Portal) {
    const list = lists.today(this);
    const { minute } = vietnamTime(Date.now());
    // The first session not cancelled that ends after the present minute in Vietnam. At minute
    // 600, rows ending at 570, 660 and 720 make the second one current. This relies on the rows
    // coming in order of time. A row without an end never qualifies, and once all are over none is
    // current.
    const current = list.rows.find(({ status, endMin }) => status !== 'cancelled' && Number(endMin) > minute);
    return {
      list,
      title: `Lịch hôm nay${list.answer?.today ? ` (${dayFirst(list.answer.today)})` : ''}`,
      count: list.answer ? `${list.rows.length}${list.hasMore ? '+' : ''} buổi` : '',
      rows: list.rows.map((row) => ({
        ...statusOf(row),
        classId: row.classId,
        slot: slotOf(row),
        lesson: lessonOf(row),
        teacher: row.staffName || 'Chưa gán GV',
        place: this.placeShort(row) || '—',
        isCurrent: row === current,
        open: () => this.openWorkSession(row),
      })),
    };
  },
};

/**
 * The wording of one card and how a row of its kind becomes two lines and an action.
 */
interface Card<Entry> {
  readonly title: string;
  readonly tone: string;
  readonly none: string;
  readonly action: string;
  /**
   * A refusal that comes from a click, not from loading; a loading error takes its place while
   * there is one.
   */
  readonly refusal?: string;
  readonly line: (row: Entry) => { main: string; second: string; open: () => void };
}

/**
 * Turns one list into a card. With eight rows loaded and a further page waiting, a folded card
 * shows three, counts "8+" and says that "5+" are left. Without an answer the count is "…" while
 * loading and "—" otherwise. The tone is used only when there are rows, so an empty list raises no
 * alarm.
 */
function card<Kind extends WorkKind>(
  page: Portal,
  kind: Kind,
  { title, tone, none, action, refusal = '', line }: Card<WorkLists[Kind]>,
) {
  const { rows, answer, hasMore, loading, busy, empty, error } = lists[kind](page);
  const { workUnfolded } = page.state;
  const shown = workUnfolded.includes(kind) ? rows : rows.slice(0, FOLDED_ROWS);
  // Loaded rows kept back by the fold; zero once the card is unfolded or has three rows or fewer.
  const hidden = rows.length - shown.length;
  // After a failed reload no further page can be asked for, but it is still there.
  const plus = answer?.next ? '+' : '';
  return {
    kind,
    title,
    none,
    action,
    loading,
    busy,
    empty,
    tone: rows.length > 0 ? tone : '',
    count: answer ? `${rows.length}${plus}` : loading ? '…' : '—',
    error: error || refusal,
    retry: () => page.loadWork(kind),
    rows: shown.map((row, place) => ({ id: `oe-work-${kind}-${place}`, ...line(row) })),
    rest: hidden > 0 ? `Còn ${hidden}${plus} mục — bấm “Tải thêm” để xem` : '',
    hasMore: hasMore || hidden > 0,
    // One click both unfolds the rows already loaded and asks for the next page. The kind is added
    // only while rows are hidden, so it is not listed twice.
    more: () => {
      if (hidden > 0) page.setState({ workUnfolded: [...workUnfolded, kind] });
      return page.loadWork(kind, true);
    },
  };
}

/**
 * A make-up is named as such even if it has a number. The trim removes the space left when an
 * ordinary session has none.
 */
function lessonOf(session: NamedSession): string {
  return isMakeup(session) ? 'Buổi bù' : `Buổi ${text(session.contentSessionNo)}`.trim();
}

/**
 * Cancelled is tested first, so a cancelled make-up reads as cancelled.
 */
function statusOf(session: NamedSession) {
  if (session.status === 'cancelled') return { status: 'Đã hủy', tone: 'danger' };
  return isMakeup(session) ? { status: 'Học bù', tone: 'info' } : { status: 'Theo lịch', tone: 'plain' };
}
