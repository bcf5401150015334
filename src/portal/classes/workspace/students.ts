/*
 * Shows the learners of a class in two paged lists, those who attend now and those who have left,
 * with one search over both. `updated` asks both lists for the open class and empties the search
 * when the workspace was opened anew. `bindings` gives each row its actions: a current learner can
 * be withdrawn or put on reserve, and a reserved one restored.
 */
import { toldApart } from '../../../common/lists';
import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { RosterPageRow, RosterPart } from '../../../provider/contract';
import { onValue } from '../../kit/form';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { type Change, learnerRow } from '../enrolment/learner-rows';
import { showsTab, tabRead } from './tab';

const rosterPart = (part: RosterPart) =>
  pagedList({
    ...tabRead,
    filters: { classId: '', q: '' },
    // The search text travels with the answer, because the filter may already hold letters typed
    // since. `bindings` can thus name the search that the loaded rows really belong to.
    ask: async (data, { classId, q }, after) => ({
      ...(await data.classRosterPage(classId, part, q, after)),
      q,
    }),
    keyOf: ({ enrollId }) => enrollId,
    delayMs: 300,
  });

const current = rosterPart('current');
const history = rosterPart('history');

/**
 * The opening that `updated` last saw. It begins at -1, where `_cwOpenReq` begins at 0, so the
 * first pass finds a difference.
 */
export const fields = { _cwSearchedIn: -1 };

export const shows = showsTab('students');

export function updated(page: Portal): void {
  // The search text outlasts a change of tab, but not another opening of the workspace.
  const isFresh = page._cwSearchedIn !== page._cwOpenReq;
  // Without this note every later update would pass for a new opening and empty the search while
  // somebody types.
  page._cwSearchedIn = page._cwOpenReq;
  for (const part of [current, history])
    part(page).want({ classId: page.state.cw.classId, ...(isFresh && { q: '' }) });
}

const endings = {
  withdrawn: { verb: 'Rút', okText: 'Đã rút khỏi lớp.' },
  reserved: { verb: 'Bảo lưu', okText: 'Đã bảo lưu.' },
};

function cwRosterChange(
  page: Portal,
  classId: string,
  row: RosterPageRow,
  kind: keyof typeof endings,
): Change {
  const { verb, okText } = endings[kind];
  return {
    kind,
    question: {
      text: `${verb} ${row.name} ở lớp ${classId}? Điểm danh, bài nộp, điểm vẫn giữ.`,
      decline: 'Huỷ',
    },
    send: () =>
      page.confirmRosterChange(classId, row.key, kind, {
        okText,
        errText: 'Không thực hiện được.',
        shown: 'active',
      }),
  };
}

function currentRow(page: Portal, classId: string, row: RosterPageRow) {
  const changes = (['withdrawn', 'reserved'] as const).map((kind) =>
    cwRosterChange(page, classId, row, kind),
  );
  return learnerRow(page, row, '', changes);
}

const states = { withdrawn: 'đã rút', reserved: 'bảo lưu', moved: 'đã chuyển lớp' };

function historyRow(page: Portal, classId: string, row: RosterPageRow) {
  const { status, endedAt, key } = row;
  // Built for each row but offered only where the status is `reserved`; a learner who has
  // withdrawn or moved gets no action here.
  const restore: Change = { kind: 'restore', send: () => page.runEnroll(classId, key, 'reserved') };
  // A status without a wording is shown as it stands. Ten characters are the length of the day in
  // an ISO instant, so the time of day is cut off.
  const state = dotted(entryOf(states, status) ?? status, text(endedAt).slice(0, 10));
  return learnerRow(page, row, state, status === 'reserved' ? [restore] : []);
}

export function bindings(page: Portal) {
  const { cw, modal, enrollNotice } = page.state;
  const [now, past] = [current(page), history(page)];
  const { answer, rows } = now;
  // Both lists go through in one call, so that rows can be compared across them, and are parted
  // again by position. With 3 current and 2 past rows, the first 3 results are the current ones;
  // this holds only while the order and number of rows are kept.
  const told = toldApart([...rows, ...past.rows]);
  const loaded = answer?.q ? `${rows.length} khớp “${answer.q}” đã tải` : `đã tải ${rows.length}`;
  return {
    classStudents: {
      now,
      past,
      search: {
        value: now.filters.q,
        change: onValue((q) => {
          // The box shows the text of `now` alone, so both lists must take each change, or the
          // history would answer to a different search.
          now.type({ q });
          past.type({ q });
        }),
      },
      info: answer ? `${answer.active} học viên đang học · ${loaded}` : '',
      notice: modal === 'enroll' ? null : enrollNotice,
      learners: told.slice(0, rows.length).map((row) => currentRow(page, cw.classId, row)),
      history: told.slice(rows.length).map((row) => historyRow(page, cw.classId, row)),
      enrol: () => page.openEnroll(),
      enrolMany: () => page.openBulk(cw.classId),
    },
  };
}
