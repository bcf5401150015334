/**
 * Every screen under its name. A new one is a file that exports a `Screen`, a line here and its name with its roles in
 * `runtime/phone-screens.ts`; the compiler asks for whichever line is missing.
 */
import { type ScreenName, screenNamed } from '../../runtime/phone-screens';
import { editorScreens } from '../editors/screens';
import { materials } from '../lessons/materials';
import { assignments } from './assignments';
import { classes } from './classes/classes';
import { home } from './home/home';
import { management } from './management';
import { people } from './people';
import { profile } from './profile';
import { progress } from './progress';
import { schedule } from './schedule/schedule';
import type { Screen } from './screen';
import { session } from './session';
import { unknown } from './unknown';

export const screens = {
  home,
  profile,
  classes,
  schedule,
  session,
  materials,
  assignments,
  progress,
  people,
  management,
  ...editorScreens,
  unknown,
} satisfies Record<ScreenName, Screen>;

export function screenOf(name: unknown): Screen {
  return screens[screenNamed(name)];
}
