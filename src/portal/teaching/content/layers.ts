/** What the open lesson teaches comes from the class's own plan, the programme's standard, or the catalogue. */
import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import type { StandardQuery } from '../../../provider/contract';
import { keyedLoad } from '../../kit/keyed-load';
import { reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';
import { currentLesson, isLive } from '../class-context';

export const sessPlanLoad = keyedLoad({
  ask: async (data, { classId, sessionId }: StandardQuery) => ({
    plan: await data.getSessionPlan(classId, sessionId),
  }),
  failure: (error) => reasonOf(error, 'lỗi không rõ'),
});

export const sessStdLoad = keyedLoad({
  ask: async (data, { classId, sessionId }: StandardQuery) => ({
    standard: await data.readSessionStandard(classId, sessionId),
  }),
  failure: (error) => text(fields(error).code) || reasonOf(error, 'lỗi không rõ'),
});

/**
 * Null means there is nothing to ask for: the page isn't live, or the class or the lesson has no
 * id. The content tab hands this one key to both loads, so plan and standard are asked for the
 * same lesson.
 */
export function lessonKey(page: Portal): StandardQuery | null {
  const { card, lesson } = currentLesson(page);
  return isLive(page) && card.id && lesson.id ? { classId: card.id, sessionId: lesson.id } : null;
}

export type Layers = ReturnType<typeof layersOf>;

/**
 * Reads what has been answered so far and starts no load itself, so it can run at each render.
 * Without a key no plan or standard is awaited, and readiness follows the catalogue's banner
 * alone. The old staff record isn't waited for: `isReady` can be true while `legacy` is still
 * null.
 */
export function layersOf(page: Portal) {
  const { card, lesson } = currentLesson(page);
  const plan = sessPlanLoad(page).answer?.plan ?? null;
  const standard = sessStdLoad(page).answer?.standard ?? null;
  const legacy = page.staffSessionOf(lesson.id);
  // A failed load counts as settled too, or one layer that can't be read would leave the lesson
  // waiting for good.
  const isSettled = (load: { answer: unknown; error: string }) => load.answer !== null || load.error !== '';
  return {
    classId: card.id,
    programId: card.programId || text(globalThis.OESessions?.programIdOfLevel(card.level?.code)),
    lesson,
    /** Materials are bound to plain numbers: a range such as "71-72" has none. */
    sessionNo: /^\d+$/.test(text(lesson.no)) ? Number(lesson.no) : null,
    plan,
    standard,
    legacy,
    isReady: lessonKey(page)
      ? isSettled(sessPlanLoad(page)) && isSettled(sessStdLoad(page))
      : !page.catalogBanner().loading,
    content: globalThis.OESessionContent?.resolve({
      plan,
      std: standard,
      catalog: lesson,
      legacy,
      classId: card.id,
    }),
  };
}
