/** The teachers' words, the report files and the certificates. */
import { dotted } from '../../common/words';
import { type Child, LOADING } from './child';

export function resultsOf({ page, rules, uid, reviews }: Child) {
  const { fbOpsErr, fbCertificates } = page.state;
  const { label } = rules.progress.summarizeCertificates(fbCertificates, { studentUid: uid });
  const pending = fbOpsErr ? 'Không tải được chứng nhận' : LOADING;
  return {
    note: fbOpsErr ? '' : reviews.structuredEmptyNote || reviews.emptyNote,
    reviews: reviews.structured.map(({ periodKey, classId, publishedAtMs, strengths, improve, suggest }) => ({
      title: `Kỳ ${periodKey || 'Báo cáo'}`,
      meta: dotted(`Lớp ${classId}`, page.dayLabel(publishedAtMs)),
      parts: [
        { label: 'Điểm mạnh', words: strengths },
        { label: 'Cần cải thiện', words: improve },
        { label: 'Đề xuất cho gia đình', words: suggest },
      ].filter(({ words }) => words),
    })),
    files: reviews.files.map((row) => ({
      title: page.matTitle(row),
      meta: row.classId ? `Lớp ${row.classId}` : '',
      open: page.openPublishedMaterial(row, 'class'),
      ...page.openChrome('class', row.ref || row.id),
    })),
    certificateLine: fbCertificates ? label : pending,
    certificates: page.learnerCertRows(uid),
  };
}
