import type { SignedUser } from '../../provider/contract';
import type { Params, PhoneRuntime } from '../../runtime/phone';
import type { Model } from '../model';
import type { Html } from '../ui/html';

/** All that the shell knows of a screen. */
export interface Screen {
  /** What the header says. */
  readonly title: string;
  /** The header's words for a screen that addresses its user. */
  heading?(user: SignedUser): Html;
  /** For a screen that needs less than the role's whole model. */
  load?(visit: Visit): Promise<Model>;
  /** A failure becomes the error card with its message. */
  paint(view: View): Html | Promise<Html>;
  /** The content of a row that was painted empty with `data-unfilled="key"`, asked for when the pager first shows it. */
  fillRow?(model: Model, key: string): Html;
  /** Runs once the screen stands and its filters are as the user left them. */
  shown?(app: HTMLElement, params: Params): void;
  /** They are answered on every screen, so another one may show the same button. */
  readonly clicks?: Clicks;
}

export interface Visit {
  readonly user: SignedUser;
  /** The route's parameters. Unchecked: a link may carry anything. */
  readonly params: Params;
  readonly runtime: PhoneRuntime;
}

export interface View extends Visit {
  readonly model: Model;
}

/** What a button does, by the attribute that it carries. A failure is shown in the toast. */
export type Clicks = Readonly<Record<`data-${string}`, (click: Click) => unknown>>;

export interface Click {
  readonly app: HTMLElement;
  readonly runtime: PhoneRuntime;
  readonly button: HTMLButtonElement;
  /** The value of the button's attribute. */
  readonly value: string;
}
