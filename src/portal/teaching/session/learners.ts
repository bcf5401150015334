import { namesakeCode } from '../../../common/lists';
import { fold } from '../../../common/text';
import type { User } from '../../../records';
import { onValue } from '../../kit/form';
import { pageOf } from '../../kit/held-pages';
import type { Pages, Portal } from '../../portal';
import { currentClass, rosterHeadline, showsSamples } from '../class-context';
import { rollOf } from './records';
import { markLabel } from './sheet';

export const state = { gvStuQ: '', gvStuPage: 0, gvStuPick: '' };

export const pages: Pages = ['gvSession'];
export const shows = (page: Portal): boolean => page.state.gvTab === 'students';

export function bindings(page: Portal) {
  const { gvStuQ, gvStuPage, gvStuPick } = page.state;
  const classId = currentClass(page).id;
  const all = showsSamples(page) ? [] : rollOf(page);
  const query = fold(gvStuQ);
  const hits = all.filter(({ name }) => fold(name).includes(query));
  const shown = pageOf(hits, 25, gvStuPage, (place) => page.setState({ gvStuPage: place }));
  const picked = all.find(({ uid }) => uid === gvStuPick);
  const count = query ? `${hits.length} / ${all.length}` : all.length;
  return {
    sessionLearners: {
      classId,
      search: { value: gvStuQ, change: onValue((typed) => page.setState({ gvStuQ: typed, gvStuPage: 0 })) },
      count: all.length > 0 ? `${count} học viên đang học lớp ${classId}` : withoutLearners(page),
      shown,
      rows: shown.rows.map((learner) => ({
        uid: learner.uid,
        name: learner.name,
        meta: markLabel(learner.status) + namesakeCode(learner, all),
        isPicked: learner.uid === gvStuPick,
        pick: () => page.setState({ gvStuPick: learner.uid }, revealCard),
      })),
      picked: picked && {
        name: picked.name,
        mark: markLabel(picked.status) + (picked.isChanged ? ' (chưa lưu)' : ''),
        note: picked.note || 'Chưa có',
        attendance: attendanceOf(page, classId, picked.uid),
        toRollCall: () => page.setState({ gvTab: 'attend' }, () => focusRow(picked.uid)),
      },
    },
  };
}

function withoutLearners(page: Portal): string {
  const { note } = rosterHeadline(page);
  return page.state.fbRoster && !page.state.rosterReadError ? `${note}.` : note;
}

function attendanceOf(
  { state: { fbAttendance, fbAttSess } }: Portal,
  classId: string,
  studentUid: User['uid'],
): string {
  const summary =
    fbAttendance &&
    globalThis.OEProgressOps?.summarizeAttendance(fbAttendance, { studentUid, classId, sessions: fbAttSess });
  return summary ? [...new Set([summary.label, summary.detail])].join(' · ') : 'Mở trang lớp để tải thống kê';
}

/** On a phone the card stands below the whole list. */
function revealCard(): void {
  document.getElementById('oe-gv-stu-card')?.scrollIntoView({ block: 'nearest' });
}

function focusRow(uid: User['uid']): void {
  const field = document.getElementById(`oe-att-${uid}`);
  field?.closest('li')?.scrollIntoView({ block: 'center' });
  field?.focus({ preventScroll: true });
}
