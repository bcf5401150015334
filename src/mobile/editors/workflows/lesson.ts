/** The session that a roll call or a journal is kept for. */

import { text } from '../../../common/text';
import { dayFirst } from '../../../common/words';
import type { RecordContext } from '../../../provider/contract';
import { type SessionView, sessionView } from '../../../runtime/phone';
import { edition } from '../../edition';
import { lessonNo, lessonText } from '../../model/session-facts';
import { displayDay } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { fact } from '../../ui/parts';
import { refuse, type Saving, type Visit } from '../editor';
import { card } from '../parts/blocks';

/** What both forms carry as their context. `no` is the lesson taught: a make-up keeps that of the session it replaces. */
type LessonKey = Readonly<{ classId: string; no: number; sessionId: string }>;

interface Lesson {
  readonly key: LessonKey;
  readonly records: RecordContext;
  readonly head: Html;
}

export async function readLesson({ read, params }: Visit): Promise<Lesson> {
  const session =
    sessionView(await read('sessionById', text(params.id))) ?? refuse('Không có quyền truy cập buổi học.');
  if (session.status === 'cancelled') refuse('Buổi đã nghỉ. Mở buổi học bù để ghi nhận.');
  const { id: sessionId, classId, makeupOf } = session;
  return {
    key: { classId, no: lessonNo(session) ?? 0, sessionId },
    records: makeupOf ? { sessionId, makeupSid: sessionId } : { sessionId },
    head: headCard(session),
  };
}

/** Dated sessions of one lesson number share their records. Where those are another day's, this stands for the form. */
export async function otherDay(
  { read }: Visit,
  { no, sessionId }: LessonKey,
  what: string,
  records: readonly { readonly sessionId?: unknown }[],
): Promise<Html | null> {
  const other = records.map((record) => text(record.sessionId)).find((id) => id && id !== sessionId);
  if (!other) return null;
  const session = sessionView(await read('sessionById', other));
  const day = session ? `buổi ngày ${dayFirst(session.date)}` : 'một buổi lịch khác';
  return card(
    html`<p>${what} buổi số ${no} là của ${day}. Để buổi này có bản ghi riêng, quản trị cần hủy buổi này, rồi tạo buổi bù từ buổi đã nghỉ.</p>`,
  );
}

export function lessonKeyOf({ context }: Saving): LessonKey {
  return { classId: text(context.classId), no: Number(context.no), sessionId: text(context.sessionId) };
}

function headCard(session: SessionView): Html {
  const { classId, date, start, end, room } = session;
  // The home offers the next lesson as soon as today's is over, and a log is written after the lesson.
  const isAhead = edition.hasForms && Date.parse(`${date}T${start}:00+07:00`) > Date.now();
  return html`<section class="card lesson-head">
    <h2>${classId} · Buổi ${lessonText(session)}</h2>
    <div class="facts">${fact('schedule', `${displayDay(date)} · ${start}–${end}`)}${room ? fact('meeting_room', own(room)) : ''}</div>
    ${isAhead ? html`<p><b>Buổi này chưa diễn ra.</b> Buổi vừa dạy nằm trong lịch.</p>` : ''}
  </section>`;
}
