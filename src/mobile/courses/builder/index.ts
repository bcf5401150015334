/**
 * `QuiloCourseBuilder`: staff build a course session by session. A plan only refers to the catalogue's protected files;
 * learners get them through their class alone.
 */

import type { SignedUser } from '../../../provider/contract';
import type { Params } from '../../../runtime/phone';
import { courseMedia } from '../../lessons/load-script';
import { html } from '../../ui/html';
import { staffIdentity } from '../connection';
import { answerTo } from '../modal';
import { buttons, toggled, typed } from './actions';
import { Builder } from './builder';
import { builderView } from './view';

let current: Builder | undefined;
/** The route's course opens once: the shell asks again at every change of the records, also after "Khóa học". */
let honoured: Params | undefined;

export async function render({ role }: SignedUser, params: Params): Promise<string> {
  if ((role !== 'admin' && role !== 'gv') || !staffIdentity() || !globalThis.QuiloSharedDemo) return '';
  const builder = current?.still() ? current : new Builder();
  current = builder;
  try {
    await Promise.all([builder.courses.length === 0 && builder.loadCourses(), courseMedia()]);
    const asked = builder.courses.find(({ programId }) => programId === params.programId);
    if (asked && !builder.course && params !== honoured) await builder.selectCourse(asked.programId);
    honoured = params;
  } catch (error) {
    if (builder.still()) throw error;
  }
  if (!builder.still()) return '';
  requestAnimationFrame(() => builder.revealLesson());
  return html`<section class="course-builder" data-course-builder>${builderView(builder)}</section>`.toString();
}

function builderOf({ target }: Event): Builder | undefined {
  return current?.still() && target instanceof Node && current.root?.contains(target) ? current : undefined;
}

document.addEventListener('click', (event) => {
  const builder = builderOf(event);
  const answer = answerTo(event, buttons);
  if (builder && answer) void builder.run(() => answer(builder));
});

document.addEventListener('input', (event) => {
  const [builder, field] = [builderOf(event), event.target];
  const isField =
    field instanceof HTMLInputElement ||
    field instanceof HTMLSelectElement ||
    field instanceof HTMLTextAreaElement;
  if (builder && isField) typed(builder, field);
});

// A toggle does not bubble.
document.addEventListener(
  'toggle',
  (event) => {
    const builder = builderOf(event);
    if (builder && event.target instanceof HTMLDetailsElement) toggled(builder, event.target);
  },
  true,
);

globalThis.OEAuth?.subscribe(() => {
  if (current && !current.still()) current.end();
});
