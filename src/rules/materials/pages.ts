import { numeric } from '../../common/number';
import { fields, list, type Unread } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRecord } from '../../records';
import { type LearnerAssignment, learnerAssignmentRow } from './assignment-list';

/** Reads one page; the first call gets null, each later one the cursor of the page before. */
type FetchPage = (cursor: unknown) => unknown;
/** Whether the signed-in user, role and selected child are still those who asked. */
type StillCurrent = () => boolean;

/** How one server list is read to its end. Each member that finds a fault in a page throws it. */
interface PagedList<Row> {
  readonly changed: () => Error;
  readonly rowsOf: (page: Unread, isFirst: boolean) => readonly Row[];
  readonly keyOf: (row: Row) => string;
  /** Where the next page begins; null at the end of the list. */
  readonly next: (page: Unread) => { readonly cursor: unknown; readonly key: string } | null;
  readonly endless: () => Error;
}

/** Never answers with a part of a list: whoever reads it takes a missing row for a withdrawn one. */
async function readToEnd<Row>(
  pages: PagedList<Row>,
  fetchPage: FetchPage,
  stillCurrent?: StillCurrent | null,
): Promise<Row[]> {
  const rows = new Map<string, Row>();
  const seenCursors = new Set<string>();
  let cursor: unknown = null;
  const mustBeCurrent = () => {
    if (stillCurrent && !stillCurrent()) throw pages.changed();
  };
  for (;;) {
    mustBeCurrent();
    const page = fields(await fetchPage(cursor));
    mustBeCurrent();
    for (const row of pages.rowsOf(page, cursor === null)) {
      const key = pages.keyOf(row);
      if (!rows.has(key)) rows.set(key, row);
    }
    const next = pages.next(page);
    if (!next) return [...rows.values()];
    if (seenCursors.has(next.key)) throw pages.endless();
    seenCursors.add(next.key);
    cursor = next.cursor;
  }
}

function failure(message: string, code?: string): Error {
  return Object.assign(new Error(message), code && { code });
}

/** The rows of a page of one class; a page that names no class is taken as the one asked for. */
function rowsOfClass(
  page: Unread,
  classId: unknown,
  incomplete: string,
  wrongClass: string,
): readonly unknown[] {
  if (page.ok === false || !Array.isArray(page.rows)) throw failure(incomplete);
  if (classId && page.classId && text(page.classId) !== text(classId)) throw failure(wrongClass);
  return page.rows;
}

/** The rows as the server gave them, in the order of the sessions and then by title. */
export async function collectLearnerMaterialPages(
  fetchPage: FetchPage,
  stillCurrent?: StillCurrent | null,
  classId?: ClassRecord['code'] | null,
): Promise<Unread[]> {
  const rows = await readToEnd<Unread>(
    {
      changed: () => failure('Phiên học liệu đã thay đổi.', 'stale'),
      rowsOf: (page) =>
        rowsOfClass(
          page,
          classId,
          'Không tải được danh sách học liệu đầy đủ.',
          'Danh sách học liệu không đúng lớp. Bấm Tải lại.',
        )
          .map(fields)
          .filter(({ ref }) => text(ref)),
      keyOf: ({ ref }) => text(ref),
      next: ({ cursor }) => (text(cursor) ? { cursor, key: text(cursor) } : null),
      endless: () => failure('Chưa tải hết học liệu. Bấm Tải lại.', 'cursor-loop'),
    },
    fetchPage,
    stillCurrent,
  );
  return rows.sort(
    (a, b) => firstSession(a) - firstSession(b) || text(a.title).localeCompare(text(b.title), 'vi'),
  );
}

/** Materials without a session stand after all others. */
function firstSession(row: Unread): number {
  const [first] = list(row.sessionNos);
  return first === undefined ? 100_000 : numeric(first);
}

/** A teacher's programme-level materials, in the order of their arrival. */
export function collectProgramPages(
  fetchPage: FetchPage,
  stillCurrent?: StillCurrent | null,
): Promise<Unread[]> {
  const unfinished = () => failure('Chưa tải hết học liệu. Vui lòng thử lại.');
  return readToEnd<Unread>(
    {
      changed: () => failure('Phiên học liệu đã thay đổi.'),
      rowsOf: (page, isFirst) => {
        if (!Array.isArray(page.rows)) throw failure('Không tải được danh sách học liệu đầy đủ.');
        // On the first page the reason only explains an empty list.
        if (page.reason && !isFirst) throw failure('Quyền hoặc khóa học đã thay đổi. Tải lại học liệu.');
        return page.rows.map(fields);
      },
      keyOf: ({ id }) => text(id),
      next: ({ truncated, cursor }) => {
        if (truncated !== true) return null;
        const { classId, programId, after } = fields(cursor);
        if (!after) throw unfinished();
        return { cursor, key: JSON.stringify([classId, programId, after]) };
      },
      endless: unfinished,
    },
    fetchPage,
    stillCurrent,
  );
}

/** A learner's assignments, in the order of their arrival. */
export function collectLearnerAssignmentPages(
  fetchPage: FetchPage,
  stillCurrent?: StillCurrent | null,
  classId?: ClassRecord['code'] | null,
): Promise<LearnerAssignment[]> {
  return readToEnd<LearnerAssignment>(
    {
      changed: () => failure('Danh sách bài giao đã thay đổi. Bấm Tải lại.', 'stale'),
      rowsOf: (page) =>
        rowsOfClass(
          page,
          classId,
          'Không tải được danh sách bài giao đầy đủ.',
          'Danh sách bài giao không đúng lớp. Bấm Tải lại.',
        )
          .map((row) => learnerAssignmentRow(fields(row)))
          .filter((row) => row !== null),
      keyOf: ({ id }) => id,
      next: ({ cursor }) => {
        const key = text(cursor);
        if (!key) return null;
        if (!key.startsWith('a_'))
          throw failure('Danh sách bài giao không còn hợp lệ. Bấm Tải lại.', 'invalid-argument');
        return { cursor, key };
      },
      endless: () => failure('Chưa tải hết bài giao. Bấm Tải lại.', 'cursor-loop'),
    },
    fetchPage,
    stillCurrent,
  );
}
