/**
 * The shell's own screens. A screen is a file in `screens/` and a line here; its styles, if any, stand beside it in a
 * file of the same name. The editors are asked first, so a key of theirs never gets here.
 */
import type { SignedUser } from '../provider/contract';
import type { Params, PhoneRuntime } from '../runtime/phone';
import type { Html } from './html';
import type { Model } from './model';
import { assignments } from './screens/assignments';
import { classes } from './screens/classes';
import { home } from './screens/home';
import { management } from './screens/management';
import { people } from './screens/people';
import { profile } from './screens/profile';
import { progress } from './screens/progress';
import { schedule } from './screens/schedule';
import { session } from './screens/session';

export interface View {
  readonly user: SignedUser;
  /** Of the route; whoever made the link wrote them. */
  readonly params: Params;
  readonly model: Model;
  readonly runtime: PhoneRuntime;
}

/** A failure becomes the error card with its message. */
export type Screen = (view: View) => Html | Promise<Html>;

export const screens: Readonly<Record<string, Screen>> = {
  home,
  profile,
  classes,
  schedule,
  session,
  assignments,
  progress,
  people,
  management,
};
