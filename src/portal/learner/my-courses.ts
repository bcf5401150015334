import { dotted } from '../../common/words';
import { classIdOf } from '../frame/rights/class-rows';
import { type Stage, stageOf } from '../kit/stage';
import { groupOf, levelOf } from '../kit/tables/curriculum';
import { LMS_ENROLL, LMS_FILTERS, type SampleEnrolment } from '../kit/tables/learner';
import type { Pages, Portal } from '../portal';
import { homeCourse, type Learner, type LearnerClass, learnerOf, programOf } from './context';
import { classProgress, LOADING } from './figures';
import { topOf, trailOf } from './menu';
import { enrolmentLabels, sampleProgress } from './sample';

type Filter = (typeof LMS_FILTERS)[number]['key'];

export const state: { readonly lmsFilter: Filter } = { lmsFilter: 'all' };

export const pages: Pages = ['lmsCourses'];

export function bindings(page: Portal) {
  const learner = learnerOf(page);
  return { myCourses: learner && coursesOf(learner) };
}

interface Card {
  readonly code: string;
  readonly stage: Stage | undefined;
  readonly chip: string;
  readonly tag: string;
  /** Which filter keeps it, besides `all`. */
  readonly status: SampleEnrolment['status'];
  readonly title: string;
  readonly series: string;
  readonly meta: string;
  readonly goal: string;
  readonly label: string;
  readonly percent: number;
  readonly button: string;
  readonly open: (event?: Event) => void;
}

function coursesOf(learner: Learner) {
  const { page, mode, classes } = learner;
  const { lmsFilter } = page.state;
  const all =
    mode === 'sample'
      ? LMS_ENROLL.map((enrolment) => sampleCard(learner, enrolment))
      : classes.map((row) => classCard(learner, row));
  const cards = all.filter(({ status }) => lmsFilter === 'all' || status === lmsFilter);
  return {
    trail: trailOf(page, 'Khóa học của tôi'),
    top: topOf(page),
    count: countOf(learner),
    filters: LMS_FILTERS.map(({ key, label }) => ({
      label,
      isChosen: key === lmsFilter,
      choose: () => page.setState({ lmsFilter: key }),
    })),
    isEmpty: mode === 'live' && all.length === 0,
    isFilteredOut: all.length > 0 && cards.length === 0,
    cards,
    goPath: page.goPage('lmsPath'),
    goQuiz: page.goPage('quiz'),
  };
}

function countOf({ page, mode, role, classes }: Learner): string {
  if (mode === 'live') return `${classes.length} lớp đang ghi danh`;
  if (mode === 'sample') {
    const begun = LMS_ENROLL.filter(({ status }) => status !== 'next');
    return `${begun.length} khóa · ${begun.filter(({ status }) => status === 'done').length} đã hoàn thành`;
  }
  if (page.state.lmsViewErr) return 'Không tải được lớp';
  return role === 'admin' && !page.state.lmsViewUid ? 'Chưa chọn học viên' : LOADING;
}

function classCard(learner: Learner, row: LearnerClass): Card {
  const { page, rules } = learner;
  const code = classIdOf(row);
  const sessions = rules.classes.sessionMetaLabel(programOf(row)?.sessions, '');
  return {
    code,
    stage: stageOf(row.programId),
    chip: row.programId || 'Lớp',
    tag: rules.classes.statusLabel(row.status ?? 'open'),
    status: row.status === 'completed' ? 'done' : 'active',
    title: row.programName || code,
    series: row.programId ?? '',
    meta: dotted(row.sched || 'Lịch cập nhật sau', page.placeShort(row), sessions),
    goal: 'Theo phân phối của lớp',
    ...classProgress(learner, row),
    button: 'Xem lớp',
    open: page.openLiveClass(row),
  };
}

const sampleButtons = { active: 'Tiếp tục học', done: 'Xem lại nội dung', next: 'Tìm hiểu khóa này' };

function sampleCard(learner: Learner, { code, status, from, end }: SampleEnrolment): Card {
  const level = levelOf(code);
  const group = groupOf(level);
  const { percent, label } = sampleProgress(learner, code);
  const metas = {
    active: `Khai giảng ${from} · ${label}`,
    done: `${from} – ${end}`,
    next: `Đề xuất sau khi hoàn thành ${homeCourse(learner).name}`,
  };
  const reached = percent === null ? label : `${percent}%`;
  return {
    code,
    stage: group?.stage,
    chip: group?.name ?? '',
    tag: enrolmentLabels[status],
    status,
    title: level?.name ?? code,
    series: level?.series ?? '',
    meta: metas[status],
    goal: level?.goal ?? '',
    label: status === 'next' ? 'Chưa mở' : reached,
    percent: percent ?? 0,
    button: sampleButtons[status],
    open: learner.page.openLevel(code),
  };
}
