/*
 * Turns one stored session event into a line of text: what was done, then the reason, then the
 * time when it can be read.
 */
import { hhmm } from '../../../common/clock';
import { text } from '../../../common/text';
import { vietnamTime } from '../../../common/vietnam-time';
import type { SessionEvent } from '../../../records';

/** The time is stored in UTC and read in Vietnam. */
export function historyLine(event: SessionEvent): string {
  const at = Date.parse(event.at);
  const told = [actionOf(event), text(event.reason)].filter(Boolean).join(' — ');
  // An unreadable time drops the time alone; the action and the reason are still told.
  if (Number.isNaN(at)) return told;
  const { date, minute } = vietnamTime(at);
  return `${told} · ${date} ${hhmm(minute)}`;
}

function actionOf(event: SessionEvent): string {
  switch (event.action) {
    case 'create':
      return 'Tạo buổi';
    case 'makeupCreate':
      return 'Tạo buổi bù';
    case 'makeupLinked':
      return `Gắn buổi bù ${text(event.date)} ${text(event.slot)}`;
    case 'makeupCancelled':
      return 'Buổi bù bị hủy — trở lại chưa bù';
    case 'move':
      return `Dời từ ${event.from?.date || '?'} ${text(event.from?.slot)}`;
    // Covers `cancel` and, with it, any action not named above.
    default:
      return 'Hủy buổi';
  }
}
