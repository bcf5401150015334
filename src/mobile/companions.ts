/**
 * The scripts that the shell works with and can do without: what it calls of them. A host may leave any of them
 * out.
 */

import type { SignedUser } from '../provider/contract';
import type { Params, PhoneRuntime, Route } from '../runtime/phone';
import type { ScreenName } from '../runtime/phone-screens';
import type { Saved } from './editors/editor';

/** HTML text in which records stand escaped. */
type Markup = string;

export interface Editors {
  /** Null for a screen that is not this script's; `editors/screens.ts` says which are. */
  render(runtime: PhoneRuntime, user: SignedUser, route: Route): Promise<Markup | null>;
}

export interface Workflows extends Editors {
  install(app: HTMLElement, runtime: PhoneRuntime, shell: ShellServices): void;
}

export interface ShellServices {
  notify(text: string): void;
  refresh(): Promise<void>;
  openFile(file: unknown): boolean;
}

export interface SavingEditors extends Editors {
  /** Null for a kind of form that is not this script's. */
  save(runtime: PhoneRuntime, kind: string, context: unknown, data: FormData): Promise<Saved | null>;
}

export interface AdminEditors extends SavingEditors {
  allPages(
    runtime: PhoneRuntime,
    name: `list${'Users' | 'FamilyLinks' | 'Audit'}Page`,
  ): Promise<readonly unknown[]>;
}

export interface Inbox {
  install(app: HTMLElement, navigate: (screen: ScreenName, params?: Params) => void): void;
  bell(user: SignedUser): Markup;
  panel(): Markup;
  paint(): void;
  open(): void;
  /** True when it was open. */
  close(): boolean;
  /** Settles once the server has stopped pushing to this device, or could not be told. */
  beforeSignOut(): Promise<void>;
}

export interface Calendar {
  install(app: HTMLElement): void;
  refresh(app: HTMLElement): void;
}

export interface CourseBuilder {
  render(user: SignedUser, params: Params): Promise<Markup>;
}
