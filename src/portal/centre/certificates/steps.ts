/** Publishes or revokes one certificate, or shows its history. */
import { hhmm } from '../../../common/clock';
import { type Change, newsIn } from '../../../common/edits';
import { text } from '../../../common/text';
import { vietnamTime } from '../../../common/vietnam-time';
import type { CertificateRow } from '../../../provider/contract';
import type { CertificateEvent } from '../../../records';
import { onTick, onValue } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf, tellsAll } from '../../kit/load';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { dayAt } from '../words';
import { storedCertificate } from './stored';

const dialogOf = { pub: 'certPub', rev: 'certRev', hist: 'certHist' } as const;

interface Step {
  readonly kind: keyof typeof dialogOf;
  readonly row: CertificateRow;
  readonly reason: string;
  /** The administrator has said that name, date and file are checked. */
  readonly ok: boolean;
  readonly err: string;
}

interface State {
  readonly certAct: Step | null;
  readonly certActBusy: boolean;
}

export const state: State = { certAct: null, certActBusy: false };

const shared = { kicker: 'Chứng nhận', closed: () => ({ certAct: null }) };

export const dialogs: Dialogs<'certPub' | 'certRev' | 'certHist'> = {
  certPub: {
    ...shared,
    title: 'Công bố chứng nhận',
    lead: 'Kiểm người nhận và tệp trước khi công bố.',
    size: 's',
    tone: 'warn',
  },
  certRev: {
    ...shared,
    title: 'Thu hồi chứng nhận',
    lead: 'Thu hồi có lý do; lịch sử giữ nguyên.',
    size: 's',
    tone: 'danger',
  },
  certHist: {
    ...shared,
    title: 'Lịch sử chứng nhận',
    lead: 'Tạo, sửa, tải / thay tệp, công bố, thu hồi — chỉ quản trị xem.',
    size: 'm',
    tone: 'info',
  },
};

export const shows = ({ state: { certAct, modal } }: Portal): boolean =>
  certAct !== null && modal === dialogOf[certAct.kind];

const history = keyedLoad({
  ask: (data, certId: string) => data.certHistory(certId),
  failure: (error) => reasonOf(error, 'Không đọc được lịch sử.'),
});

function patchStep(page: Portal, patch: Partial<Step>): void {
  page.setState(({ certAct }) => ({ certAct: certAct && { ...certAct, ...patch } }));
}

const isReady = ({ kind, ok, row, reason }: Step) =>
  kind === 'pub' ? ok && Boolean(row.filePath) : reason.trim() !== '';

export const methods = {
  certAct(this: Portal, kind: Step['kind'], row: CertificateRow): void {
    this.setState({ certAct: { kind, row, reason: '', ok: false, err: '' } });
    this.openModal(dialogOf[kind]);
    history(this).forget();
    if (kind === 'hist') history(this).want(row.id);
  },

  async certActDo(this: Portal): Promise<void> {
    const step = this.state.certAct;
    if (!step || !isReady(step)) return;
    const { kind, row } = step;
    await save(this, {
      busy: 'certActBusy',
      prefix: `c${kind}`,
      content: { certId: row.id, reason: step.reason, isRevoked: false },
      corrects: (wanted) => ({ ...wanted, isRevoked: kind === 'rev' }),
      changes: async (data, _, isWritten) => {
        const stored = await storedCertificate(data, text(row.studentUid), row.id);
        const changes = stored ? changesIn(this, stored, row) : [];
        const status = kind === 'pub' ? 'published' : 'revoked';
        if (isWritten && stored && stored.status !== status)
          changes.push({ label: 'Trạng thái', stored: text(globalThis.OECertOps?.stateLabel(stored)) });
        if (stored && changes.length > 0) patchStep(this, { row: stored, ok: false });
        return changes;
      },
      ask: async (data, { certId, reason, isRevoked }, { opId }) => {
        patchStep(this, { err: '' });
        if (isRevoked) return 'Đã thu hồi từ lần bấm trước, giữ lý do đã ghi khi đó';
        await (kind === 'pub'
          ? data.certPublish({ certId, opId })
          : data.certRevoke({ certId, reason, opId }));
        return kind === 'pub' ? 'Đã công bố' : 'Đã thu hồi';
      },
      done: (said) => {
        this.closeModal('done');
        this.certPatch({ err: '', notice: `${said}: ${row.title}` });
      },
      failed: (error) => {
        const reason = reasonOf(error, 'Chưa ghi được');
        patchStep(this, { err: tellsAll(error) ? reason : `${reason} — bấm lại để hoàn tất.` });
      },
      reread: () => this.certSaved(text(row.studentUid)),
    });
  },
};

/** The administrator vouches for what the dialog shows, or takes back just that. */
function changesIn(page: Portal, stored: CertificateRow, shown: CertificateRow): Change[] {
  const lines = (row: CertificateRow) =>
    Object.fromEntries([['Tên', row.title], ...factsOf(page, row).map(({ label, value }) => [label, value])]);
  const now = lines(stored);
  return newsIn(now, lines(shown)).map((label) => ({ label: text(label), stored: text(now[label]) }));
}

function factsOf(page: Portal, row: CertificateRow) {
  const facts = [
    ['Học viên', page.certLearnerName(row.studentUid)],
    ['Lớp', row.classId || '—'],
    ['Ngày cấp', dayAt(row.issuedAtMs) || '—'],
    ['Tệp', row.filePath ? `${row.fileName || 'Tệp'} · bản v${row.fileVersion || 1}` : 'CHƯA có tệp'],
    [
      'Ai thấy khi công bố',
      `Học viên này và phụ huynh đang liên kết (khi chọn con) — chỉ khi còn học lớp ${row.classId}; GV đang dạy lớp`,
    ],
    ['Ghi chú', row.demo ? 'Mẫu thử — không phải chứng nhận thật' : ''],
  ] as const;
  return facts.flatMap(([label, value]) => (value ? [{ label, value, isLong: value.length > 24 }] : []));
}

/** The history is kept in UTC, and its line shows a time as it is given. */
function inVietnam(event: Partial<CertificateEvent>) {
  const { date, minute } = vietnamTime(Date.parse(text(event.at)));
  return date ? { ...event, at: `${date}T${hhmm(minute)}` } : event;
}

function historyView(page: Portal) {
  const { answer, loading, error, reload } = history(page);
  return {
    loading,
    error,
    reload,
    lines: (answer?.history ?? []).map((event) => globalThis.OECertOps?.historyLine(inVietnam(event)) ?? ''),
    revokeReason: answer?.revokeReason ?? '',
  };
}

export function bindings(page: Portal) {
  const { certAct: step, certActBusy: busy } = page.state;
  return {
    certificateStep: step && {
      title: step.row.title || '(chưa có tên)',
      error: step.err,
      facts: factsOf(page, step.row),
      isChecked: step.ok,
      check: onTick((ok) => patchStep(page, { ok })),
      reason: { value: step.reason, change: onValue((reason) => patchStep(page, { reason })) },
      busy,
      isOff: busy || !isReady(step),
      publishLabel: busy ? 'Đang công bố…' : 'Công bố',
      revokeLabel: busy ? 'Đang thu hồi…' : 'Thu hồi',
      carryOut: () => page.certActDo(),
      history: historyView(page),
    },
  };
}
