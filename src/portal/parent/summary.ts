/** The first tab. It only sums up, and each card leads to its own tab. */

import { filled } from '../../common/record';
import { dotted } from '../../common/words';
import { type Child, LOADING } from './child';

export function summaryOf(child: Child) {
  const { page } = child;
  const review = reviewCard(child);
  const materials = materialsCard(child);
  const attendance = attendanceCard(child);
  const cards = [review, materials, attendance];
  const without = cards.filter(({ hasData }) => !hasData);
  // Empty cards fold into one sentence, unless nothing else would be left.
  const isAllEmpty = without.length === cards.length;
  const shown = <Card extends { hasData: boolean }>(card: Card) => (card.hasData || isAllEmpty ? card : null);
  const captions = isAllEmpty ? '' : without.map(({ caption }) => caption).join(', ');
  return {
    attention: attentionOf(child),
    review: shown(review),
    materials: shown(materials),
    attendance: shown(attendance),
    note: captions && `Chưa có dữ liệu ở mục ${captions}. Phần này sẽ tự hiện khi giáo viên cập nhật.`,
    goWork: () => page.showParentTab('baitap'),
    goReviews: () => page.showParentTab('nhanxet'),
    goMaterials: () => page.showParentTab('hoclieu'),
  };
}

function attentionOf({ due }: Child) {
  const [first, ...others] = due;
  if (!first) return null;
  return {
    heading: `Còn ${due.length} bài chưa nộp`,
    text: `${first.title} · ${first.dueText}${others.length > 0 ? ` và ${others.length} bài khác` : ''}`,
  };
}

function reviewCard({ page, rules, uid, reviews }: Child) {
  const { fbGrades, fbWorkErr } = page.state;
  const count = rules.view.publishedGradesForChild(fbGrades, uid).length;
  const marks = count > 0 ? `${count} bài đã có điểm công bố` : 'Chưa có điểm công bố';
  return {
    caption: 'Nhận xét & kết quả',
    line: reviewLine(reviews),
    marks: fbGrades ? marks : fbWorkErr || LOADING,
    hasData: !reviews.empty || count > 0 || page.learnerCertRows(uid).length > 0,
  };
}

function reviewLine({ structured, hasFiles }: Child['reviews']): string {
  // Providers answer in no order.
  const [first] = [...structured].sort((a, b) => (b.publishedAtMs ?? 0) - (a.publishedAtMs ?? 0));
  if (!first)
    return hasFiles
      ? 'Có báo cáo cá nhân dạng tệp, giáo viên chưa viết nhận xét kỳ học.'
      : 'Giáo viên chưa công bố nhận xét nào.';
  const opening = (first.suggest || first.strengths || '').slice(0, 90);
  const line = dotted(first.periodKey && `Kỳ ${first.periodKey}`, opening);
  return line || 'Giáo viên đã gửi nhận xét, bấm để xem chi tiết.';
}

function materialsCard({ page }: Child) {
  const caption = 'Học liệu';
  const open = page.childMaterials();
  if (!open) return { caption, line: LOADING, hasData: true };
  if (open.length > 0)
    return { caption, line: `${open.length} tài liệu đã phát hành cho lớp`, hasData: true };
  // A list that failed is empty too, and must not pass for one without materials.
  const { matListErr } = page.state;
  return { caption, line: matListErr || 'Chưa có tài liệu nào được phát hành', hasData: matListErr !== '' };
}

function attendanceCard(child: Child) {
  const { page, rules, uid } = child;
  const { fbAttendance, fbAttSess: sessions, fbOpsErr } = page.state;
  const classes = attendanceByClass(child);
  const { label } = rules.progress.summarizeAttendance(fbAttendance, { studentUid: uid, sessions });
  const pending = fbOpsErr ? 'Không tải được chuyên cần' : LOADING;
  return {
    caption: 'Lớp & điểm danh',
    line: fbAttendance ? label : pending,
    classes,
    hasData: classes.length > 0 || !fbAttendance,
  };
}

const tones: Readonly<Record<string, string>> = { present: 'ok', late: 'warn', absent: 'danger' };

/** Every class has a session 6, so the rows stand under their class. */
function attendanceByClass({ page, rules, uid }: Child) {
  const records = filled(page.state.fbAttendance)
    // Older records, and those written on the phone, hold the Vietnamese label in place of the code.
    .map((row) => ({ ...row, status: rules.progress.canonStatus(row.status) }))
    .sort((one, other) => (one.sessionNo ?? 0) - (other.sessionNo ?? 0));
  const rows = rules.view.attendRowsForChild(records, uid, page.attStates());
  return [...new Set(rows.map(({ classId }) => classId))].map((code) => ({
    code,
    rows: rows
      .filter(({ classId }) => classId === code)
      .map(({ session, label, status, counted }) => ({
        text: `${session} · ${label}`,
        tone: counted ? tones[status] : 'info',
      })),
  }));
}
