/*
 * Puts the card for resuming a lesson above the home page that belongs to the user's role.
 */
import { lessonResume } from '../lessons/resume-card';
import { isUpcoming } from '../shell/load';
import { type Html, html } from '../ui/html';
import { adminHome } from './home-admin';
import { learnerHome } from './home-learner';
import { parentHome } from './home-parent';
import { teacherHome } from './home-teacher';
import type { View } from './index';

export function home(view: View): Html {
  return html`${lessonResume(view.user, view.model)}${ownHome(view)}`;
}

/**
 * The next session is the first one in the model's order that isUpcoming accepts, so that order
 * has to be by time. Roles without a case get the learner's page.
 */
function ownHome({ user, model }: View): Html {
  // A lesson under way still counts.
  const next = model.sessions.find((session) => isUpcoming(session));
  switch (user.role) {
    case 'admin':
      return adminHome(model);
    case 'gv':
      return teacherHome(model, next);
    case 'ph':
      return parentHome(model, user, next);
    default:
      return learnerHome(model, user, next);
  }
}
