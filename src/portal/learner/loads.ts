/** What the learner's pages read. All of it is free while it is held, so a page at rest makes no call. */
import type { PageKey, Portal } from '../portal';
import { learnerOf } from './context';

const learnerPages: readonly PageKey[] = [
  'lms',
  'lmsPath',
  'lmsCourses',
  'lmsLevel',
  'lmsLesson',
  'lmsProgress',
];

export const shows = (page: Portal): boolean =>
  learnerPages.includes(page.state.page) && page.gate() === 'ok';

/** No page can be drawn when a rule script has failed to load; this says so in their place. */
export const bindings = (page: Portal) => ({ lacksLearnerRules: learnerOf(page) === null });

export function updated(page: Portal): void {
  const { page: now, lmsClassId } = page.state;
  const role = page.signedUser()?.role;
  page.loadLearnerSchedule(lmsClassId);
  if (lmsClassId && (now === 'lmsLevel' || now === 'lmsLesson')) page.wantMaterials(lmsClassId);
  if (role === 'hv') wantOwnRecords(page);
  if (role === 'admin' && now !== 'lmsLesson') wantViewedLearner(page);
}

function wantOwnRecords(page: Portal): void {
  const { page: now, lmsClassId } = page.state;
  page.loadOpsData('hv');
  if (now === 'lms' || now === 'lmsProgress') page.wantWork('hvops');
  if (now === 'lmsLevel' && lmsClassId) page.wantWork(lmsClassId);
}

/** The page holds one set of coursework. This one spans the learner's classes, so it serves a class's page as well. */
function wantViewedLearner(page: Portal): void {
  const { lmsViewUid: uid } = page.state;
  page.wantLearners();
  if (!uid) return;
  page.loadOpsData(`lmsv:${uid}`);
  page.wantWork(`lmsvops:${uid}`);
}
