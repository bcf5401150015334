/** The rules of a course plan. */

import type { Activity, CoursePlan, LibraryItem } from '../../../provider/shared-demo/protocol';
import type { MaterialKind } from '../../../records';
import { isSlideDeck } from '../catalogue';
import { gameFragment, isVerified } from '../media/items';

export const most = { activities: 32, files: 32, sessionNo: 9999 };

export const typeLabels: Readonly<Record<Activity['type'], string>> = {
  reading: 'Đọc / xem bài',
  listening: 'Nghe & nhắc lại',
  practice: 'Luyện tập',
  instruction: 'Hướng dẫn',
};

export const audienceLabels: Readonly<Record<Activity['audience'], string>> = {
  learner: 'Học viên & phụ huynh',
  teacher: 'Nội bộ giáo viên',
};

export function newPlan(programId: string, sessionNo: number, topic?: string): CoursePlan {
  const title = topic || `Buổi ${sessionNo}`;
  return { programId, sessionNo, revision: 0, title, objective: '', guidance: '', activities: [] };
}

export function newActivity(id: string): Activity {
  return {
    id,
    title: 'Hoạt động mới',
    type: 'instruction',
    instruction: '',
    audience: 'learner',
    assetIds: [],
  };
}

export function hasBlankTitle(plan: CoursePlan): boolean {
  return [plan, ...plan.activities].some(({ title }) => !title.trim());
}

/** Unchanged when there is no neighbour in that direction. */
export function moved(activities: readonly Activity[], id: string, direction: number): readonly Activity[] {
  const from = activities.findIndex((activity) => activity.id === id);
  const [one, other] = [activities[from], activities[from + direction]];
  if (!one || !other) return activities;
  return activities.map((activity) => (activity === one ? other : activity === other ? one : activity));
}

/** A file that a learner can open by itself: no piece of a game, transcript, web page or archive. */
export function isAttachable(item: LibraryItem): boolean {
  return (
    item.authoringEligible !== false &&
    isVerified(item) &&
    !gameFragment(item) &&
    !item.id.startsWith('transcript-') &&
    !/\.(html?|json|zip|rar)$/i.test(item.name)
  );
}

/** Answers and lesson plans must not reach the class by an oversight. */
export function looksInternal(fileName: string): boolean {
  return /answer|(^|[^a-z])key([^a-z]|$)|lesson.?plan/i.test(fileName);
}

/** Teachers name their own files in Vietnamese too, which some devices write with separate accents. */
export function uploadLooksInternal(fileName: string): boolean {
  return looksInternal(fileName) || /teacher|giáo án|đáp án/i.test(fileName.normalize());
}

/** Each attached file once, with the first activity that holds it. */
export function attachedFiles({ activities }: CoursePlan): Map<string, Activity> {
  const files = new Map<string, Activity>();
  for (const activity of activities) {
    for (const id of activity.assetIds) if (!files.has(id)) files.set(id, activity);
  }
  return files;
}

export function draftKind({ audience }: Activity, fileName: string): MaterialKind {
  if (audience === 'teacher') return 'lessonPlan';
  return isSlideDeck(fileName) ? 'slide' : 'worksheet';
}

export function contains(words: string, query: string): boolean {
  return words.toLocaleLowerCase().includes(query.toLocaleLowerCase());
}
