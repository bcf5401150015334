/** The session that a roll call or a journal is kept for. */

import { text } from '../../../common/text';
import type { RecordContext } from '../../../provider/contract';
import { type SessionView, sessionView } from '../../../runtime/phone';
import { lessonNo, lessonText } from '../../model/session-facts';
import { displayDay } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { fact } from '../../ui/parts';
import { refuse, type Saving, type Visit } from '../editor';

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

export function lessonKeyOf({ context }: Saving): LessonKey {
  return { classId: text(context.classId), no: Number(context.no), sessionId: text(context.sessionId) };
}

function headCard(session: SessionView): Html {
  const { classId, date, start, end, room } = session;
  return html`<section class="card lesson-head">
    <h2>${classId} · Buổi ${lessonText(session)}</h2>
    <div class="facts">${fact('schedule', `${displayDay(date)} · ${start}–${end}`)}${room ? fact('meeting_room', own(room)) : ''}</div>
  </section>`;
}
