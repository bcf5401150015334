import { text } from '../../common/text';
import { dotted } from '../../common/words';
import { classSizes } from '../kit/class-sizes';
import { keyedLoad } from '../kit/keyed-load';
import { groupOf } from '../kit/tables/curriculum';
import { GV_TODO, GV_USER } from '../kit/tables/staff-samples';
import { taughtSince } from '../kit/taught-classes';
import type { Pages, Portal } from '../portal';
import { type ClassCard, classCards, isLive, showsSamples } from './class-context';
import { nextSessionLine, wantNextSession } from './next-session';
import { progressOf } from './progress';

export const pages: Pages = ['gvHome'];

/**
 * A class in one of these shows its status on the card in place of its log progress, and never
 * gets the `ok` tone.
 */
const restingStatuses = ['closed', 'paused', 'completed', 'draft'];

/**
 * A failed count has no message of its own; the card falls back to `registered`.
 */
const sizes = keyedLoad({ ask: classSizes, failure: () => '' });

export function updated(page: Portal): void {
  if (!isLive(page)) return;
  if (page.myRole() === 'gv') wantNextSession(page);
  page.wantClasses('gvHome');
  const { busy, error } = page.clsHits('gvHome');
  // An administrator's cards wait for a list that is loaded without error before anything is
  // counted. A teacher's reads go ahead regardless.
  if (page.isAdminNow() && (busy || error)) return;
  page.loadStaffSummary();
  sizes(page).want(countedCards(page).map(({ id }) => id));
}

/** A teacher's are counted one by one. Once a class is over, its record is answer enough. */
function countedCards(page: Portal): readonly ClassCard[] {
  const cards = classCards(page);
  return page.isAdminNow() ? cards : taughtSince(text(globalThis.OEScheduleOps?.todayVn()), cards);
}

export function bindings(page: Portal) {
  const user = page.signedUser();
  const cards = classCards(page).map((card) => notebookOf(page, card));
  const list = page.clsHits('gvHome');
  // Until the page is live, a signed-in user sees loading and not an empty list. Without a user it
  // is never loading.
  const isLoading = user !== null && (!isLive(page) || list.loading);
  const role = user ? page.roleLabelOf(user.role) + (user.role === 'gv' ? ' · Chủ nhiệm' : '') : GV_USER.role;
  return {
    teacherHome: {
      name: user?.name ?? GV_USER.name,
      lead: `${role} · ${cards.length} lớp phụ trách. Mỗi buổi dạy cần ghi nội dung đã dạy, điểm danh và nhận xét.`,
      next: user?.role === 'gv' ? nextSessionLine(page) : null,
      cards,
      list,
      isLoading,
      isEmpty: !isLoading && !list.error && cards.length === 0,
      toDo: toDoOf(page, cards),
    },
  };
}

function notebookOf(page: Portal, card: ClassCard) {
  const progress = progressOf(page, card);
  const group = groupOf(card.level);
  // The sample's size comes first, then the count, then the number registered. `??` passes over
  // only null and undefined, so a count of 0 is not replaced by `registered`.
  const size = card.sample?.size ?? sizes(page).answer?.[card.id] ?? card.registered;
  const isResting = restingStatuses.includes(card.status);
  return {
    ...progress,
    id: card.id,
    stage: group?.stage ?? 'ielts',
    group: group?.name ?? '',
    chip: isResting ? text(globalThis.OEClassOps?.statusLabel(card.status)) : progress.logLabel,
    tone: progress.isKnown && !isResting ? 'ok' : '',
    title: dotted(card.name, card.series) || 'Chưa đặt tên khóa',
    sched: card.sched || 'Chưa xếp lịch cố định',
    room: dotted(card.room, size && `${size} học viên`) || 'Chưa xếp phòng',
    ta: card.ta,
    open: () => page.openClass(card.id),
  };
}

/** It also shows while nothing is known yet, so that the column doesn't jump in late. */
function toDoOf(page: Portal, cards: readonly ReturnType<typeof notebookOf>[]) {
  // One status covers roll calls and logs for all the cards, so one error and one retry serve the
  // whole column.
  const { error, retry } = page.opsStatus();
  const owed = cards
    .filter(({ missingLog }) => missingLog > 0)
    .map(({ id, missingLog, label, logLabel }) => ({
      t: `Còn ${missingLog} buổi đã điểm danh chưa có nhật ký — lớp ${id}`,
      meta: `${label} · ${logLabel}`,
      tone: 'warn',
    }));
  const items = showsSamples(page) ? GV_TODO : owed;
  // One unknown card keeps the column loading, unless an error has ended the wait.
  const loading = !error && cards.some(({ isKnown }) => !isKnown);
  // Null only when each card is known and nothing is owed. Three known cards with 0, 2 and 0
  // missing logs still give one item.
  if (!error && !loading && items.length === 0) return null;
  return { items, loading, retry, error: error && 'Không tải được điểm danh hoặc nhật ký. Thử lại sau.' };
}
