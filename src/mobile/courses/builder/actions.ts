/** What the workspace's buttons and fields do. An action that answers a selector sends the focus there. */

import { randomUuid } from '../../../common/uuid';
import { fill } from '../../lessons/parts/elements';
import { patch } from '../../shell/patch';
import type { Html } from '../../ui/html';
import { own } from '../../ui/own';
import type { Buttons } from '../modal';
import { activitySummary } from './activity-card';
import type { Builder } from './builder';
import { createCourse } from './create';
import { deliver, preview } from './deliver';
import { attach, upload } from './files';
import { most, moved, newActivity } from './plan';
import { save } from './save';
import { sessionNumbers } from './state';
import { planHeading, railButtons } from './view';

export const buttons: Buttons<Builder> = {
  'data-builder-create': createCourse,
  'data-builder-upload': upload,
  'data-builder-course': async (builder, programId) => {
    await builder.selectCourse(programId);
    window.scrollTo({ top: 0, behavior: 'instant' });
    return 'h2';
  },
  'data-builder-lesson': (builder, sessionNo) => builder.selectLesson(Number(sessionNo)),
  'data-builder-back': (builder) => {
    builder.refuseUnsaved('Lưu cấu trúc trước khi đổi khóa.');
    const { pid } = builder.open;
    builder.course = undefined;
    return `[data-builder-course="${CSS.escape(pid)}"]`;
  },
  'data-builder-add-lesson': addLesson,
  'data-builder-add-activity': addActivity,
  'data-builder-move': (builder, id, { dataset }) => moveActivity(builder, id, Number(dataset.direction)),
  'data-builder-remove': (builder, id) => {
    builder.edit({ activities: builder.open.plan.activities.filter((activity) => activity.id !== id) });
    return '[data-builder-add-activity]';
  },
  'data-builder-attach': attach,
  'data-builder-save': save,
  'data-builder-preview': preview,
  'data-builder-deliver': deliver,
};

/** The server hears of the session with its first save. */
async function addLesson(builder: Builder): Promise<void> {
  builder.refuseUnsaved('Lưu buổi hiện tại trước khi thêm buổi.');
  const sessionNo = Math.max(0, ...sessionNumbers(builder.open)) + 1;
  if (sessionNo > most.sessionNo) throw new Error('Đã đạt giới hạn buổi.');
  await builder.selectLesson(sessionNo);
  builder.edit({});
  builder.paint();
  builder.revealLesson();
}

function addActivity(builder: Builder): string {
  const { activities } = builder.open.plan;
  if (activities.length >= most.activities) throw new Error('Mỗi buổi tối đa 32 hoạt động.');
  const id = `a${randomUuid()}`;
  builder.edit({ activities: [...activities, newActivity(id)] });
  builder.open.openActivity = id;
  return `[data-act-field="title"][data-id="${id}"]`;
}

/** The focus goes with the card; at the end of the list, to the one arrow that is left. */
function moveActivity(builder: Builder, id: string, direction: number): string {
  const activities = moved(builder.open.plan.activities, id, direction);
  builder.edit({ activities });
  const isAtEnd = activities.at(direction < 0 ? 0 : -1)?.id === id;
  return `[data-builder-move="${CSS.escape(id)}"][data-direction="${isAtEnd ? -direction : direction}"]`;
}

/** A keystroke paints only the words that follow from it: a course may have hundreds of sessions. */
export function typed(
  builder: Builder,
  field: HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement,
): void {
  const { planField, actField, id = '' } = field.dataset;
  const wasDirty = builder.dirty;
  if (field.matches('[data-builder-course-search]')) {
    builder.courseQuery = field.value;
    builder.paint();
  } else if (field.matches('[data-builder-lesson-search]')) {
    builder.lessonQuery = field.value;
    const list = builder.root?.querySelector('.cb-lessons');
    if (list) patch(list, railButtons(builder.open, field.value).toString());
    builder.revealLesson();
  } else if (planField) {
    builder.edit({ [planField]: field.value });
    if (planField === 'title') showTitle(builder);
  } else if (actField) {
    builder.editActivity(id, { [actField]: field.value });
    const summary = field.closest('[data-activity]')?.querySelector('summary .body');
    const activity = builder.activity(id);
    if (summary && activity) fill(summary, activitySummary(activity));
  }
  // "Saved" is no longer true.
  if (builder.dirty && !wasDirty) builder.status('');
}

function showTitle({ root, open: { plan } }: Builder): void {
  const show = (selector: string, words: Html) => {
    const place = root?.querySelector(selector);
    if (place) place.innerHTML = words.toString();
  };
  show('.cb-outline-card h3', planHeading(plan));
  show('.is-selected small', own(plan.title));
}

/** At most one card is open. */
export function toggled(builder: Builder, card: HTMLDetailsElement): void {
  const { course, root } = builder;
  const id = card.dataset.activity ?? '';
  if (!course) return;
  if (card.open) course.openActivity = id;
  else if (course.openActivity === id) course.openActivity = '';
  for (const other of root?.querySelectorAll<HTMLDetailsElement>('[data-activity][open]') ?? []) {
    if (card.open && other !== card) other.open = false;
  }
}
