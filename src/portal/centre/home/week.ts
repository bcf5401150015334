/** This week's sessions, day by day. */

import { dayFirst } from '../../../common/words';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';
import { today } from '../words';

/**
 * Both ends are empty until the schedule rules are there; the loader below takes an empty start as
 * nothing to ask.
 */
const thisWeek = () => globalThis.OEScheduleOps?.rangeOf('week', today()) ?? { from: '', to: '' };

/**
 * The key is the same in every week, so the span is worked out at the time of asking and kept in
 * the answer with its sessions.
 */
const homeWeek = keyedLoad({
  async ask(data, _: 'this week') {
    const { from, to } = thisWeek();
    return { from, to, sessions: from ? await data.listSessionsRange(from, to) : [] };
  },
  failure: (error) => `Không tải được lịch tuần: ${reasonOf(error, 'máy chủ chưa trả lời.')}`,
});

const spanOf = ({ from, to }: { from: string; to: string }) =>
  `${dayFirst(from).slice(0, 5)} – ${dayFirst(to)}`;

export const methods = {
  // Called on page updates to have the week at hand; loadHomeWeek is the one for the retry and
  // reload buttons.
  wantHomeWeek(this: Portal): void {
    homeWeek(this).want('this week');
  },

  loadHomeWeek(this: Portal): Promise<void> {
    return homeWeek(this).renew('this week');
  },

  // Prefers the span in the answer to the present one, so sessions read before the week turned
  // still stand under their own dates. There is no chart until both the answer and the schedule
  // rules are there.
  homeWeekView(this: Portal) {
    const { answer, loading, error } = homeWeek(this);
    const span = spanOf(answer ?? thisWeek());
    const dates = answer && globalThis.OEScheduleOps?.daysBetween(answer.from, answer.to);
    return {
      span,
      loading,
      error,
      retry: () => this.loadHomeWeek(),
      chart: dates ? chartOf(dates, answer.sessions, span) : null,
    };
  },
};

/**
 * Matched to the dates by place, so the span has to begin on a Monday and hold no more than seven
 * days.
 */
const weekdays = ['T2', 'T3', 'T4', 'T5', 'T6', 'T7', 'CN'];

/**
 * Goes by the given dates, so a day without sessions still gets its column, and a session dated
 * outside them is not counted.
 */
function chartOf(dates: readonly string[], sessions: readonly Row<Session>[], span: string) {
  const counts = dates.map((date) => {
    const ofDay = sessions.filter((session) => session.date === date);
    const cancelled = ofDay.filter(({ status }) => status === 'cancelled').length;
    return { date, held: ofDay.length - cancelled, cancelled };
  });
  // The busiest day, held and cancelled together, stands for 100. The floor of 1 avoids dividing
  // by zero in an empty week. Beside a day of 40, one session works out at 3 and is raised to 6,
  // while no sessions stay at 0.
  const scale = Math.max(1, ...counts.map(({ held, cancelled }) => held + cancelled));
  // One session beside a day of forty must still be seen.
  const heightOf = (count: number) => (count ? Math.max(6, Math.round((100 * count) / scale)) : 0);
  const now = today();
  const days = counts.map(({ date, held, cancelled }, place) => ({
    held,
    heldHeight: heightOf(held),
    cancelledHeight: heightOf(cancelled),
    isToday: date === now,
    label: `${weekdays[place]}${date === now ? ' (nay)' : ''}`,
    title: `${dayFirst(date)}: ${held} buổi${cancelled ? `, ${cancelled} đã nghỉ` : ''}`,
  }));
  // The total leaves cancelled sessions out; they are told in a sentence of their own.
  const sumOf = (kind: 'held' | 'cancelled') => counts.reduce((sum, day) => sum + day[kind], 0);
  const cancelled = sumOf('cancelled');
  return {
    days,
    name: `Số buổi theo ngày tuần ${span}: ${days.map(({ title }) => title).join('; ')}`,
    total: sumOf('held'),
    cancelled: cancelled ? `${cancelled} buổi đã nghỉ trong tuần` : 'Không có buổi nghỉ trong tuần',
  };
}
