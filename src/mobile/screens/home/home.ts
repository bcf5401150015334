/*
 * Paints the home screen: the card for resuming a lesson, then the page of the user's role. For
 * parents and learners the attendance of cancelled sessions is removed from the model first;
 * administrators and teachers get the model whole.
 */
import { text } from '../../../common/text';
import { lessonResume } from '../../lessons/resume-card';
import type { Model } from '../../model';
import { isUpcoming } from '../../model/session-facts';
import { wordmark } from '../../ui/brand';
import { type Html, html } from '../../ui/html';
import { naming } from '../../ui/own';
import type { Screen, View } from '../screen';
import { adminHome } from './admin';
import { learnerHome } from './learner';
import { parentHome } from './parent';
import { teacherHome } from './teacher';

export const home: Screen = {
  title: 'Trang chủ',
  paint,
  // Administrators see the wordmark, all others a greeting by name.
  heading: ({ role, name }) =>
    role === 'admin'
      ? html`${wordmark('quilo-heading-mark')} Admin Hub`
      : html`<span ${naming(name)}>Chào ${name}</span>`,
};

function paint(view: View): Html {
  return html`${lessonResume(view.user, view.model)}${ownHome(view)}`;
}

/**
 * The optional callback lets a caller supply the task block of the teacher's page; without it
 * teacherHome receives undefined. Other roles never call it.
 */
export function ownHome(
  { user, model }: Pick<View, 'user' | 'model'>,
  teacherTasks?: (model: Model) => Html,
): Html {
  // A lesson under way still counts.
  const next = model.sessions.find((session) => isUpcoming(session));
  switch (user.role) {
    case 'admin':
      return adminHome(model);
    case 'gv':
      return teacherHome(model, next, teacherTasks?.(model));
    case 'ph':
      return parentHome(counted(model), user, next);
    default:
      return learnerHome(counted(model), user, next);
  }
}

/** What was marked in a session that was called off afterwards stays on record, and is not summed. */
function counted(model: Model): Model {
  // Only sessions known to be cancelled are taken out. Attendance for a session that the model
  // does not hold stays in, and the model itself is copied, not changed.
  const off = new Set(model.sessions.flatMap(({ id, status }) => (status === 'cancelled' ? id : [])));
  return { ...model, attendance: model.attendance.filter(({ sessionId }) => !off.has(text(sessionId))) };
}
