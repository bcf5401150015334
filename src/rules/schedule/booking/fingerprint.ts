import { finite } from '../../../common/number';
import { fields, isRecord, type Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import { toMin } from '../time';
import { normalize } from './form';

type Body = Readonly<Record<string, string | null>>;

/**
 * Tells a repeated write from another one under the same operation id. Pages, providers and the server compare
 * these texts, also with stored ones: no key, no order and no form of a value may ever change.
 */
export function opFingerprint(action: unknown, payload: unknown): string {
  return `${text(action)}:${JSON.stringify(bodyOf(action, fields(payload)))}`;
}

function bodyOf(action: unknown, data: Unread): Body {
  switch (action) {
    case 'sessionCreate':
      return {
        ...sessionOf(data),
        ...whenFilled('contentSessionNo', data),
        ...whenFilled('seriesId', data),
        ...whenFilled('roomId', data),
      };
    case 'sessionMove':
      return {
        sessionId: trimmed(data.sessionId),
        classId: sent(data.classId),
        date: sent(data.date),
        startMin: minuteOf(data.start),
        endMin: minuteOf(data.end),
        staffUid: sent(data.staffUid),
        room: sent(data.room),
        // Empty text takes the session out of its catalogue room, so it counts here and not in a create.
        ...(data.roomId !== undefined && { roomId: trimmed(data.roomId) }),
        ...(isRecord(data.expect) && { expect: snapshot(data.expect) }),
        ...(data.notPast ? { notPast: '1' } : {}),
      };
    case 'sessionCancel':
      return { sessionId: trimmed(data.sessionId), reason: trimmed(data.reason) };
    case 'sessionMakeup':
      return {
        fromSessionId: trimmed(data.fromSessionId),
        date: trimmed(data.date),
        startMin: minuteOf(data.start),
        endMin: minuteOf(data.end),
        staffUid: trimmed(data.staffUid),
        room: trimmed(data.room),
        contentSessionNo: trimmed(data.contentSessionNo),
        ...whenFilled('roomId', data),
      };
    default:
      return { _unknown: trimmed(action) };
  }
}

/** A create may come with minutes, as a form with times, or as a form that does not pass its check. */
function sessionOf(data: Unread): Body {
  const { classId, date, staffUid, room } = data;
  const startMin = finite(data.startMin);
  const endMin = finite(data.endMin);
  const hasMinutes = classId && date && startMin !== null && endMin !== null;
  const value = hasMinutes ? { classId, date, startMin, endMin, staffUid, room } : normalize(data).value;
  return {
    classId: trimmed(value ? value.classId : classId),
    date: trimmed(value ? value.date : date),
    startMin: value ? String(value.startMin) : minuteOf(data.start),
    endMin: value ? String(value.endMin) : minuteOf(data.end),
    staffUid: trimmed(value ? value.staffUid : staffUid),
    room: trimmed(value ? value.room : room),
  };
}

function whenFilled(key: string, data: Unread): Body {
  return text(data[key]) === '' ? {} : { [key]: trimmed(data[key]) };
}

/** Null when the payload lacks the field. An undefined one counts as lacking: it never reaches the server. */
function sent(value: unknown): string | null {
  return value === undefined ? null : trimmed(value);
}

function minuteOf(time: unknown): string | null {
  return text(time) === '' ? null : String(toMin(time) ?? trimmed(time));
}

function snapshot({ date, startMin, endMin, staffUid, roomKey }: Unread): string {
  return [date, startMin, endMin, staffUid, roomKey].map(trimmed).join('|');
}
