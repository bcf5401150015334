/** What the progress page shows of a real learner, of the invented one, and while it knows of neither. */
import { compareText, text } from '../../../common/text';
import { LMS_CERTS, LMS_DAYS, LMS_SKILLS, LMS_STUDENT } from '../../kit/tables/learner';
import type { CertificateCard } from '../certificates/cards';
import { homeCourse, type Learner } from '../context';
import { attendanceOf, gradeText, LOADING, workOf, workPending } from '../figures';
import { sampleProgress } from '../sample';

/** By the day's code, from -1. */
export const dayKinds = [
  { kind: 'ahead', label: 'Chưa diễn ra' },
  { kind: 'absent', label: 'Vắng' },
  { kind: 'present', label: 'Có mặt' },
  { kind: 'complete', label: 'Có mặt & đủ bài' },
] as const;

interface Cell {
  readonly kind: (typeof dayKinds)[number]['kind'];
  readonly text: string;
  /** The colour in words. */
  readonly label: string;
}

interface Sheet {
  readonly ring: string;
  /** How much of the ring is filled, from 0 to 1. */
  readonly share: number;
  readonly figures: Readonly<Record<string, string>>;
  readonly results: readonly Readonly<{ name: string; score: string; pct: number }>[];
  readonly attendance: string;
  readonly cells: readonly Cell[];
  /** Stands in the place of the cells. */
  readonly noCells: string;
  readonly certificates: readonly CertificateCard[];
  readonly certificateCount: string;
}

export function sheetOf(learner: Learner): Sheet {
  if (learner.mode === 'waiting') return waitingSheet;
  return learner.mode === 'live' ? liveSheet(learner) : sampleSheet(learner);
}

const waitingSheet: Sheet = {
  ring: '—',
  share: 0,
  figures: { 'Chuyên cần': '—', 'Bài tập': '—', Điểm: '—', 'Hồ sơ': 'Chọn học viên để xem dữ liệu thật' },
  results: [],
  attendance: '—',
  cells: [],
  noCells: 'Chưa chọn học viên',
  certificates: [],
  certificateCount: '—',
};

function liveSheet(learner: Learner): Sheet {
  const { page } = learner;
  const attendance = attendanceOf(learner);
  const { present = 0, recorded = 0 } = attendance ?? {};
  const work = workOf(learner);
  const gap = page.workStatsGap();
  const cards = page.learnerCertCards(learner.uid);
  return {
    ring: recorded > 0 ? `${present}/${recorded}` : '—',
    share: recorded > 0 ? present / recorded : 0,
    figures: {
      'Buổi đã học': attendance?.label ?? LOADING,
      'Bài tập đã nộp': work ? work.detail + (gap ? ` (${gap})` : '') : workPending(learner),
      'Điểm đã công bố': gradeText(learner),
    },
    results: [{ name: 'Kết quả thi & chứng nhận', score: 'Chưa có kết quả thi trên hồ sơ', pct: 0 }],
    attendance: attendance?.detail ?? 'Đang tải điểm danh',
    cells: recorded > 0 ? liveCells(learner) : [],
    noCells: recorded > 0 ? '' : 'Chưa có điểm danh',
    certificates: cards.length > 0 ? cards : [noCertificate(learner)],
    certificateCount: '',
  };
}

function liveCells({ page, rules: { view, progress }, uid }: Learner): Cell[] {
  // The store lists by id, where session 10 comes before session 2.
  const rows = view
    .rowsForStudent(page.state.fbAttendance, uid)
    .sort(
      (one, other) =>
        compareText(text(one.classId), text(other.classId)) || (one.sessionNo ?? 0) - (other.sessionNo ?? 0),
    );
  return rows.map(({ classId, sessionNo, status }) => ({
    kind: progress.isPresent(status) ? 'present' : 'absent',
    text: `${classId} · buổi ${sessionNo}`,
    label: progress.statusLabel(status),
  }));
}

function noCertificate({ page, rules, uid }: Learner): CertificateCard {
  const held = page.state.fbCertificates;
  return {
    title: held ? rules.progress.summarizeCertificates(held, { studentUid: uid }).label : LOADING,
    kind: 'Chứng nhận',
    line: 'Hiện khi trung tâm cấp chứng nhận.',
    isEarned: false,
    action: '',
    open: null,
  };
}

function sampleSheet(learner: Learner): Sheet {
  const { page } = learner;
  const { level, quizAvg } = LMS_STUDENT;
  const { percent, label } = sampleProgress(learner, level);
  const held = LMS_DAYS.filter((code) => code >= 0).length;
  const rate = learner.rules.classes.progressPct(LMS_DAYS.filter((code) => code > 0).length, held);
  return {
    ring: percent === null ? 'Đang cập nhật' : `${percent}%`,
    share: (percent ?? 0) / 100,
    figures: {
      'Buổi đã hoàn thành': label,
      'Thời lượng khóa': homeCourse(learner).level?.hours ?? '',
      'Tỷ lệ điểm danh': rate === null ? '—' : `${rate}%`,
      'Điểm kiểm tra 15 phút': `${quizAvg}/10`,
    },
    results: LMS_SKILLS,
    attendance: `Đã học ${held}/${LMS_DAYS.length} buổi`,
    cells: LMS_DAYS.map((code) => ({ ...(dayKinds[code + 1] ?? dayKinds[0]), text: '' })),
    noCells: '',
    certificates: LMS_CERTS.map(({ name, kind, meta, earned, pct = 0 }) => ({
      title: name,
      kind,
      line: meta,
      isEarned: earned,
      action: earned ? 'Tải chứng nhận (PDF)' : `Còn ${100 - pct}% để mở`,
      open: earned ? page.goPage('lmsProgress') : page.openLevel(level),
    })),
    certificateCount: `${LMS_CERTS.filter(({ earned }) => earned).length}/${LMS_CERTS.length} chứng nhận đã đạt`,
  };
}
