import type { SignedUser } from '../../provider/contract';
import type { Model } from '../model';
import { btn } from '../ui/blocks';
import { type Html, html } from '../ui/html';

/** The way back to the lesson that a learner or parent last opened, as long as it is still published. */
export function lessonResume(
  { role }: SignedUser,
  { materials, classes }: Pick<Model, 'materials' | 'classes'>,
): Html | '' {
  if (role !== 'hv' && role !== 'ph') return '';
  const lesson = lastLesson({ materials, classes });
  if (!lesson) return '';
  const { classId, lesson: sessionNo, title, className } = lesson;
  return html`<section class="card learner-lesson-row material-resume" aria-label="Buổi vừa xem">
    <div class="body"><small>Buổi vừa xem</small><h3>${title} · ${className}</h3></div>
    ${btn('Tiếp tục', 'materials', { classId, sessionNo }, 'teal')}
  </section>`;
}

function lastLesson({ materials, classes }: Pick<Model, 'materials' | 'classes'>) {
  const lessons = globalThis.QuiloMaterialLessons;
  if (!lessons) return null;
  try {
    const store = lessons.createResumeStore(localStorage, () => globalThis.OEAuth?.state.user ?? null);
    return store.get(lessons.groups(materials, classes));
  } catch {
    // A device that refuses its storage has no last lesson.
    return null;
  }
}
