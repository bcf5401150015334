/** The earlier versions of a hand-in, as the teacher looks through them. */
import { entryOf } from '../../../common/record';
import type { Cursor, Row, VersionRow } from '../../../provider/contract';
import type { Submission } from '../../../records';
import { load } from '../../kit/load';
import type { Portal } from '../../portal';
import { timeOf, workText } from './wording';

/**
 * Kept in `subHist` under the submission's id. A card whose versions were never asked for, or were
 * hidden again, has no entry there.
 */
export interface History {
  readonly state: 'loading' | 'ok' | 'error';
  readonly rows: readonly VersionRow[];
  readonly hasMore: boolean;
  readonly cursor: Cursor;
}

/**
 * A null cursor asks from the start. The same value fills in `hasMore` and `cursor` when an answer
 * is a bare list.
 */
const unread: History = { state: 'loading', rows: [], hasMore: false, cursor: null };

/** Each card keeps its own read. An answer counts while the entry that it was asked with is still there. */
async function loadSubHistory(page: Portal, work: Row<Submission>, before: History = unread): Promise<void> {
  // A new object for each call, so its identity tells this request from a later one. The rows
  // already held stay in it and remain listed while more are fetched.
  const asked: History = { ...before, state: 'loading' };
  // The check runs inside the updater and so sees the latest state. Once the entry is hidden or
  // asked for again it is another object, and null leaves the state alone. A failure changes only
  // `state`: with 50 rows held, the next try goes on from the same cursor.
  const settle = (change: Partial<History>) =>
    page.setState(({ subHist }) =>
      subHist[work.id] === asked ? { subHist: { ...subHist, [work.id]: { ...asked, ...change } } } : null,
    );
  page.setState(({ subHist }) => ({ subHist: { ...subHist, [work.id]: asked } }));
  await load(
    () => true,
    (data) => data.listSubmissionVersions(work, { limit: 50, cursor: before.cursor }),
    {
      done: (answer) => {
        const { rows, hasMore, cursor } = Array.isArray(answer) ? { ...unread, rows: answer } : answer;
        // New rows go after the held ones: 50 and then 20 make 70.
        settle({ state: 'ok', rows: [...before.rows, ...rows], hasMore, cursor });
      },
      failed: () => settle({ state: 'error' }),
    },
  );
}

function hide(page: Portal, id: Submission['id']): void {
  // Taking the entry out also makes an answer still under way miss the check in `settle`. The next
  // opening starts without rows or cursor.
  page.setState(({ subHist: { [id]: _, ...others } }) => ({ subHist: others }));
}

export function fileOf(page: Portal, version: Row<Submission>, current: Row<Submission>) {
  const file = page.workFile(
    version,
    current,
    'Không mở được tệp của bản này. Thử lại hoặc yêu cầu học viên nộp lại tệp.',
  );
  return (
    file && {
      ...file,
      name: version.fileName || 'Tệp bài nộp',
      label: file.isLoading ? 'Đang tải tệp…' : `Mở tệp bản ${version.version}`,
    }
  );
}

/** Null for a hand-in that has only one version. */
export function historyOf(page: Portal, work: Row<Submission>) {
  const { subHist, fbSubStats } = page.state;
  // Either number is enough: a row at version 1 still gets its history when the statistics count
  // 3.
  const counted = fbSubStats.find(({ id }) => id === work.id)?.versionCount ?? 0;
  if ((work.version ?? 0) <= 1 && counted <= 1) return null;
  const held = entryOf(subHist, work.id);
  const show = `Xem các bản nộp (${work.version})`;
  return {
    label: { loading: 'Đang tải các bản nộp…', ok: 'Ẩn các bản nộp', error: show }[held?.state ?? 'error'],
    isShown: held?.state === 'ok',
    error: held?.state === 'error' ? 'Chưa tải được các bản nộp. Bấm lại để thử.' : '',
    hasMore: held?.state === 'ok' && held.hasMore,
    // Without an entry, `held` is undefined and the read starts from `unread`. A press during
    // loading asks again, and only the later answer is kept.
    toggle: () => (held?.state === 'ok' ? hide(page, work.id) : loadSubHistory(page, work, held)),
    more: () => loadSubHistory(page, work, held),
    versions: (held?.rows ?? []).map((row) => ({
      key: row.version,
      line: `Bản ${row.version} · ${timeOf(row) || 'không rõ thời điểm'}${row.version === work.version ? ' · bản đang chấm' : ''} — ${workText(row)}`,
      file: fileOf(page, row, work),
    })),
  };
}
