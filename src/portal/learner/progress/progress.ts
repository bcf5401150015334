import { filled } from '../../../common/record';
import { dotted } from '../../../common/words';
import type { Pages, Portal } from '../../portal';
import { homeCourse, type Learner, learnerOf } from '../context';
import { topOf, trailOf } from '../menu';
import { dayKinds, sheetOf } from './sheet';

export const pages: Pages = ['lmsProgress'];

export function bindings(page: Portal) {
  const learner = learnerOf(page);
  return { learnerProgress: learner && progressOf(learner) };
}

const CIRCUMFERENCE = 351.9;

function progressOf(learner: Learner) {
  const { page, classes } = learner;
  const sheet = sheetOf(learner);
  const { contactOk, callHref = '#', hotlineShort } = page.siteInfo();
  return {
    ...sheet,
    trail: trailOf(page, 'Tiến độ'),
    top: topOf(page),
    name: learner.name,
    // The figures count all classes together.
    course: classes.length > 1 ? `${classes.length} lớp đang ghi danh` : homeCourse(learner).label,
    isRingLong: sheet.ring.length > 7,
    dashOffset: (CIRCUMFERENCE * (1 - sheet.share)).toFixed(1),
    figures: Object.entries(sheet.figures).map(([label, value]) => ({ label, value })),
    legend: dayKinds,
    records: page.opsStatus(),
    work: learner.mode === 'live' ? page.workStatus() : null,
    reports: reportsOf(learner),
    call: contactOk && callHref !== '#' ? { href: callHref, number: hotlineShort } : null,
  };
}

function reportsOf({ page, uid, mode }: Learner) {
  // An administrator who has chosen nobody may still hold the reports of a whole class.
  if (mode === 'waiting') return [];
  return filled(page.state.fbReports)
    .filter(({ status, studentUid }) => status === 'published' && (!uid || studentUid === uid))
    .map(({ periodKey, classId, publishedAtMs, strengths, improve, suggest }) => ({
      title: periodKey || 'Báo cáo',
      meta: dotted(`Lớp ${classId}`, page.dayLabel(publishedAtMs)),
      body: dotted(
        `Điểm mạnh: ${strengths || '—'}`,
        `Cần cải thiện: ${improve || '—'}`,
        `Đề xuất: ${suggest || '—'}`,
      ),
    }));
}
