/*
 * Shows a class's assignments in its workspace, each with its hand-in figures on one line.
 * `updated` asks the paged list for the class in `page.state.cw`, twenty assignments at a time,
 * and `bindings` turns the rows read so far into texts and handlers. The figures come from a
 * second request for the ids of the page just read, and are joined to the rows before the list
 * gets them.
 */
import { fields } from '../../../common/record';
import { vietnamTime } from '../../../common/vietnam-time';
import { dayFirst, dotted } from '../../../common/words';
import type { WorkStats } from '../../../provider/contract';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { leaving, showsTab, tabRead } from './tab';

const assignments = pagedList({
  ...tabRead,
  filters: { classId: '' },
  async ask(data, { classId }, cursor) {
    const found = await data.listAssignmentsPage(classId, cursor, 20);
    const ids = found.rows.map(({ id }) => id);
    // An empty page asks for no figures. An assignment whose id is absent from `stats` keeps
    // `stats` undefined, which `statsText` words as "no figures" and not as zeros.
    const work = ids.length > 0 ? await data.classWorkStats(classId, ids) : null;
    return { ...found, rows: found.rows.map((row) => ({ ...row, stats: work?.stats[row.id] })) };
  },
});

export const shows = showsTab('work');

export const updated = (page: Portal): void => assignments(page).want({ classId: page.state.cw.classId });

/** As a number `missing` counts the learners who have handed nothing in; only `true` says that nothing was counted. */
function statsText(stats: WorkStats | undefined): string {
  // Tested before the counts are taken apart: otherwise a line of numbers would stand for work
  // that nobody has counted.
  if (!stats || fields(stats).missing === true) return 'chưa có số liệu nộp';
  const { submitted, toGrade, draftGrades, published } = stats;
  return `${submitted} đã nộp · ${toGrade} chờ chấm · ${draftGrades} điểm nháp · ${published} đã công bố điểm`;
}

export function bindings(page: Portal) {
  const { classId } = page.state.cw;
  const list = assignments(page);
  return {
    workspaceWork: {
      list,
      rows: list.rows.map(({ id, title, status, dueAtMs, stats }) => ({
        id,
        title: title || id,
        line: dotted(
          status === 'published' ? 'Đã công bố' : 'Nháp',
          dueAtMs ? `hạn ${dayFirst(vietnamTime(dueAtMs).date)}` : 'không hạn',
          statsText(stats),
        ),
        isPublished: status === 'published',
        grade: leaving(page, () => page.openWorkGrade(classId, id)),
      })),
      openPortal: leaving(page, () => page.openWorkClassPortal(classId)),
      openReport: leaving(page, () => page.showClassReport(classId)),
    },
  };
}
