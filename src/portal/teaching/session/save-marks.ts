/** Writes the changed rows of the roll call. Each stands or falls alone, and the page says of each what it knows. */
import { isSame } from '../../../common/edits';
import { isUnsure } from '../../../common/outcome';
import { entryOf, fields } from '../../../common/record';
import { dotted } from '../../../common/words';
import type { DataOperations } from '../../../provider/contract';
import type { User } from '../../../records';
import { perActor } from '../../kit/actor';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import type { Portal } from '../../portal';
import { linkOf, readMarks, recordKey, type Tied, tellTaken } from './records';
import { type Entry, gvAttStateOf, markLabel, type Sheet, unmarked } from './sheet';

type Line = Entry & Pick<User, 'uid' | 'name'>;

export interface Roll extends Tied {
  readonly lines: readonly Line[];
  /** What the sheet showed as stored. */
  readonly base: Sheet['gvAttBase'];
}

/** What was sent last for each learner: found in the records, it is no colleague's mark. */
const sentMarks = perActor(() => new Map<string, Entry>());

/** The sheet is read before, for the marks of colleagues, and once more when all rows have answered. */
export async function saveMarks(page: Portal, data: DataOperations, roll: Roll) {
  const { session, sessionId, lines, base } = roll;
  const sent = sentMarks(page);
  await tellTaken(page, data, roll);
  const before = await readMarks(data, session);
  // Another day's since the page was read: whom that one has not marked is no more this one's than the others.
  const isOtherDay = roll.isFirst && Boolean(sessionId) && !['', sessionId].includes(linkOf(before));
  const tries = await Promise.all(
    lines.map(async (line) => {
      const { status, note } = line;
      const entry: Entry = { status, note };
      const stored = entryOf(gvAttStateOf(before), line.uid) ?? unmarked;
      const key = `${recordKey(session)}_${line.uid}`;
      const known = [entryOf(base, line.uid) ?? unmarked, entry, sent.get(key)];
      const tried = { line, entry, theirs: '', error: null as unknown };
      if (isOtherDay || !known.some((one) => isSame(stored, one)))
        return { ...tried, theirs: dotted(markLabel(stored.status), stored.note) };
      try {
        sent.set(key, entry);
        // A mark stays tied to its own day, which may be another than the log's.
        const tied = entryOf(before, line.uid)?.sessionId || sessionId;
        await data.saveAttendance(session.classId, session.sessionNo, line.uid, {
          ...entry,
          sessionId: tied,
        });
        return tried;
      } catch (error) {
        return { ...tried, error };
      }
    }),
  );
  const records = await readMarks(data, session).catch(() => null);
  const now = records && gvAttStateOf(records);
  const failed = tries.filter(({ line, entry, theirs, error }) => {
    // After a lost answer the sheet tells whether the mark was stored.
    const isThere = isUnsure(error) && isSame(entryOf(now, line.uid), entry);
    return theirs || (error && !isThere);
  });
  const saved = tries.filter((row) => !failed.includes(row)).map(({ line }) => line);
  return { saved, failed, records };
}

type Outcome = Awaited<ReturnType<typeof saveMarks>>;

export function noticeOf({ saved, failed, records }: Outcome): Notice {
  if (failed.length === 0) {
    const said = `Đã lưu điểm danh ${saved.length} học viên`;
    return records
      ? notice(`${said}.`)
      : notice(`${said} — nhưng chưa đọc lại được, tải lại trang để kiểm.`, 'danger');
  }
  const error = failed.find((row) => row.error)?.error;
  const lead = isUnsure(error) && !records ? 'Chưa rõ đã lưu hay chưa' : 'Chưa lưu';
  const names = failed.map(({ line, theirs }) => line.name + (theirs && ` (người khác vừa ghi “${theirs}”)`));
  const isDenied = fields(error).code === 'permission-denied';
  const sentences = [
    `Lưu được ${saved.length}/${saved.length + failed.length}.`,
    `${lead}: ${names.join(', ')}.`,
    isDenied ? 'Máy chủ từ chối (không phụ trách lớp / buổi lịch không thuộc bạn).' : reasonOf(error, ''),
    'Bấm Lưu điểm danh để thử lại các dòng này.',
  ];
  return notice(sentences.filter(Boolean).join(' '), 'danger');
}
