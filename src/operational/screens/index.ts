/** Every screen of the read-only window: the phone's own, or what stands in its place here. */
import { editorScreens } from '../../mobile/editors/screens';
import { assignments } from '../../mobile/screens/assignments';
import { classes } from '../../mobile/screens/classes/classes';
import { ownHome } from '../../mobile/screens/home/home';
import { management } from '../../mobile/screens/management';
import { profile } from '../../mobile/screens/profile';
import { agenda, schedule, sessionCard } from '../../mobile/screens/schedule/schedule';
import type { Screen } from '../../mobile/screens/screen';
import { session } from '../../mobile/screens/session';
import { unknown } from '../../mobile/screens/unknown';
import { html } from '../../mobile/ui/html';
import type { ScreenName } from '../../runtime/phone-screens';
import { materials } from './materials';
import { people } from './people';
import { progress } from './progress';
import { teacherTasks } from './teacher-tasks';

const home: Screen = {
  title: 'Trang chủ',
  heading: ({ role, name }) => (role === 'admin' ? html`Quilo Admin Hub` : html`Chào ${name}`),
  paint: (view) => ownHome(view, teacherTasks),
};

export const screens: Readonly<Record<ScreenName, Screen>> = {
  home,
  profile,
  classes,
  // With no pager and no calendars, every session has its card at once and the filters stand open.
  schedule: {
    ...schedule,
    paint: (view) => agenda(view, { frameFilters: (open) => open, card: sessionCard }),
  },
  session,
  materials,
  assignments,
  progress,
  people,
  management,
  ...editorScreens,
  unknown,
};
