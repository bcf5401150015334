import type { SignedUser } from '../../provider/contract';
import type { Model } from '../model';
import { btn } from '../ui/blocks';
import { type Html, html } from '../ui/html';
import { own } from '../ui/own';
import type { LessonGroup } from './rules';

/** The way back to the lesson that a learner or parent last opened, as long as it is still published. */
export function lessonResume(
  { role }: SignedUser,
  { materials, classes }: Pick<Model, 'materials' | 'classes'>,
): Html | '' {
  if (role !== 'hv' && role !== 'ph') return '';
  const lesson = resumeStore()?.get(globalThis.QuiloMaterialLessons?.groups(materials, classes) ?? []);
  return lesson ? resumeStrip(lesson) : '';
}

export function resumeStrip({ classId, lesson: sessionNo, title, className }: LessonGroup): Html {
  return html`<section class="card learner-lesson-row material-resume" aria-label="Buổi vừa xem">
    <div class="body"><small>Buổi vừa xem</small><h3>${title} · ${own(className)}</h3></div>
    ${btn('Tiếp tục', 'materials', { classId, sessionNo }, 'teal')}
  </section>`;
}

export function resumeStore() {
  try {
    return globalThis.QuiloMaterialLessons?.createResumeStore(
      localStorage,
      () => globalThis.OEAuth?.state.user,
    );
  } catch {
    // A device that refuses its storage has no last lesson.
    return undefined;
  }
}
