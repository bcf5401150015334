/**
 * The shell's own screens. A screen is a file in `screens/` and a line here; its styles, if any, stand beside it in a
 * file of the same name. The editors are asked first, so a key of theirs never gets here.
 */
import type { SignedUser } from '../../provider/contract';
import type { Params, PhoneRuntime } from '../../runtime/phone';
import type { Model } from '../model';
import type { Html } from '../ui/html';
import { assignments } from './assignments';
import { classes } from './classes';
import { home } from './home';
import { management } from './management';
import { people } from './people';
import { profile } from './profile';
import { progress } from './progress';
import { schedule } from './schedule';
import { session } from './session';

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
