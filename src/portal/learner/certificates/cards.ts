/*
 * Turns the loaded certificate rows into display data for the learner's and the parent's pages.
 * Both methods take the rows through the same filter and the same description, then differ in
 * where they mark a demo row. Opening a card hands the raw row to the page's viewer.
 */
import { filled } from '../../../common/record';
import { dayFirst } from '../../../common/words';
import type { CertificateRow } from '../../../provider/contract';
import type { User } from '../../../records';
import type { Portal } from '../../portal';

export interface CertificateCard {
  readonly title: string;
  readonly kind: string;
  readonly line: string;
  readonly isEarned: boolean;
  readonly action: string;
  /**
   * Null when the row has no file to open.
   */
  readonly open: ((event?: Event) => void) | null;
}

const NAME = 'Chứng nhận';

export const methods = {
  /** For the learner's progress page. */
  learnerCertCards(this: Portal, uid: User['uid']): CertificateCard[] {
    return visibleTo(this, uid).map((row) => ({
      ...described(this, row),
      kind: (row.kind || NAME) + (row.demo ? ' · Mẫu thử' : ''),
      isEarned: true,
      action: row.filePath ? 'Xem / Tải chứng nhận' : 'Chưa có tệp đính kèm',
    }));
  },

  /** For the parent's page. */
  learnerCertRows(this: Portal, uid: User['uid']) {
    // The demo mark goes on `line` here, and on `kind` in the learner's cards.
    return visibleTo(this, uid).map((row) => {
      const shown = described(this, row);
      return { ...shown, id: row.id, line: shown.line + (row.demo ? ' · Mẫu thử' : '') };
    });
  },
};

function visibleTo(page: Portal, uid: User['uid']): readonly CertificateRow[] {
  // An empty uid skips the learner test and keeps rows of all learners. Without the `OECertOps`
  // script the result is empty, because undefined counts as false.
  return filled(page.state.fbCertificates).filter(
    (row) => (!uid || row.studentUid === uid) && globalThis.OECertOps?.learnerVisible(row),
  );
}

function described(page: Portal, row: CertificateRow) {
  const issued = dayFirst(globalThis.OECertOps?.msToDate(row.issuedAtMs));
  return {
    title: row.title || NAME,
    kind: row.kind || NAME,
    line: `Lớp ${row.classId || '—'} · Ngày cấp ${issued || '—'}`,
    open: row.filePath ? () => void page.certOpen(row) : null,
  };
}
