/** `QuiloMobileContent` of the read-only window: plain cards where the phone has searches, tabs and editors in place. */

import { auditScreen } from '../../mobile/editors/content/audit';
import { valueLabels } from '../../mobile/editors/content/audit-words';
import { contentEditors } from '../../mobile/editors/content/editors';
import { type History, learnerScreen, rosterScreen } from '../../mobile/editors/content/learners';
import { personScreen } from '../../mobile/editors/content/person';
import { type NamedReport, reportLibrary } from '../../mobile/editors/content/report-library';
import { card, dotted, heading, publicationLabel, rowText } from '../../mobile/editors/parts/blocks';
import { btn, empty } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';
import { own } from '../../mobile/ui/own';

/**
 * The shared labels are spread first, so the `upload` given here replaces theirs. Swapping the two
 * would bring the shared wording back.
 */
const auditWords = {
  lead: 'Lịch sử thay đổi được phép đọc của trung tâm. Mới nhất ở đầu danh sách.',
  valueLabels: { ...valueLabels, upload: 'Tệp trên thiết bị' },
  // Whoever checks the real log sees each action under the id that the server recorded.
  portalActions: new Map<unknown, string>(),
};

/**
 * Each entry passes the visit to a shared screen, together with the piece that is drawn
 * differently here. Loading and layout stay with that screen.
 */
export const { render, save } = contentEditors({
  roster: (visit) =>
    rosterScreen(visit, (title, rows) =>
      listCard({ title, rows, none: 'Chưa có học viên đang ghi danh trong lớp.' }),
    ),
  // A history already has the title, rows and empty text that `listCard` takes, so the function
  // can be mapped directly.
  student: (visit) => learnerScreen(visit, (histories) => html`${histories.map(listCard)}`),
  reports: (visit) => reportLibrary(visit, reportList),
  audit: (visit) => auditScreen(visit, auditWords),
  // The last part of the person screen is filled with empty markup, so nothing is drawn there.
  personEdit: (visit) => personScreen(visit, async () => html``),
});

/**
 * `none` is shown when there are no rows, which keeps a heading from standing over an empty box.
 */
function listCard({ title, rows, none }: Pick<History, 'title' | 'rows' | 'none'>): Html {
  return card([heading(title), rows.length > 0 ? html`<div class="entries">${rows}</div>` : empty(none)]);
}

/**
 * Each report becomes one line of class, learner, period and publication state. A learner without
 * a name appears as "Học viên", so the line keeps its parts.
 */
function reportList(reports: readonly NamedReport[]): Html {
  const rows = reports.map(({ report: { periodKey, status }, classId, learner }) => {
    const label = dotted(own(classId), own(learner, 'Học viên'), own(periodKey), publicationLabel(status));
    return html`<div class="entry">${rowText(label)}</div>`;
  });
  return html`${btn('Viết báo cáo mới', 'reportEdit', {}, 'full')}
    ${listCard({ title: 'Báo cáo tiến độ', rows, none: 'Chưa có báo cáo tiến độ trong các lớp được phép xem.' })}`;
}
