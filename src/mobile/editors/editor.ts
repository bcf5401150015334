/**
 * What an editors' script is made of: a painter for each of its screens and a saver for each of its kinds of form. An
 * edition of the app that shows a screen differently spreads the table and names the painters that it replaces.
 */
import { entryOf, fields, type Unread } from '../../common/record';
import { text } from '../../common/text';
import { UPLOAD_MAX } from '../../common/upload';
import type { ClassRow, SignedUser } from '../../provider/contract';
import type { Params, PhoneRuntime, Route } from '../../runtime/phone';
import type { Html } from '../ui/html';

export type WorkflowKind = 'submission' | 'journal' | 'attendance' | 'grading';
export type AdminKind =
  | 'classEdit'
  | 'enrollment'
  | 'unenroll'
  | `family${'Propose' | 'Approve' | 'Revoke'}`
  | `session${'Cancel' | 'Edit'}`;
export type ContentKind =
  | `${'material' | 'assignment'}${'Edit' | 'State'}`
  | 'reportEdit'
  | 'personEdit'
  | `certificate${'Save' | 'File' | 'Publish' | 'Revoke'}`
  | 'siteContent';
export type EditorKind = WorkflowKind | AdminKind | ContentKind;

export interface Visit {
  readonly read: PhoneRuntime['read'];
  readonly user: SignedUser;
  readonly params: Params;
}

export interface ClassesVisit extends Visit {
  /** Without those that a substitute teacher reaches only through a session. */
  readonly classes: readonly ClassRow[];
}

export type Painter<Given> = (visit: Given) => Html | Promise<Html>;

/** The `render` of a script. `prepare` checks and reads what all of its screens need. */
export function renderer<Given>(
  painters: Readonly<Record<string, Painter<Given>>>,
  prepare: (visit: Visit) => Given | Promise<Given>,
) {
  return async (
    { read }: PhoneRuntime,
    user: SignedUser,
    { screen, params }: Route,
  ): Promise<string | null> => {
    const paint = entryOf(painters, screen);
    return paint ? (await paint(await prepare({ read, user, params }))).toString() : null;
  };
}

/** A message alone keeps the user on the screen. */
export type Saved = string | { readonly message: string; readonly route: Route };

/** A form as it stood when its button was pressed. */
export interface Saving extends Pick<PhoneRuntime, 'read' | 'write' | 'snapshot'> {
  readonly context: Unread;
  /** For a field that the form shows only sometimes. */
  has(name: string): boolean;
  /** Without white space at its ends. */
  value(name: string): string;
  asTyped(name: string): string;
  file(name: string): File | null;
}

export type Saver = (saving: Saving) => Promise<Saved>;

export function savingOf({ read, write, snapshot }: PhoneRuntime, context: unknown, data: FormData): Saving {
  const asTyped = (name: string) => text(data.get(name));
  return {
    read,
    write,
    snapshot,
    context: fields(context),
    has: (name) => data.has(name),
    asTyped,
    value: (name) => asTyped(name).trim(),
    file(name) {
      // A picker without a choice still sends a file: an empty one without a name.
      const picked = data.get(name);
      return picked instanceof File && picked.name ? picked : null;
    },
  };
}

/** The `save` of a script: null for a kind that is another script's. */
export function dispatcher(savers: Readonly<Record<string, Saver>>) {
  return async (
    runtime: PhoneRuntime,
    kind: string,
    context: unknown,
    data: FormData,
  ): Promise<Saved | null> => entryOf(savers, kind)?.(savingOf(runtime, context, data)) ?? null;
}

/** Ends a paint or a save with a message for the user; the engine marks the named field as the one to mend. */
export function refuse(message: string, field?: string): never {
  throw Object.assign(new Error(message), { field });
}

/** Refuses at the first of these fields that is empty. */
export function requireFilled({ value }: Saving, names: readonly string[], message: string): void {
  const missing = names.find((name) => !value(name));
  if (missing) refuse(message, missing);
}

/** A rule script that the host has left out must not let a form pass unchecked. */
export function loaded<Rules>(rules: Rules | undefined): Rules {
  return rules ?? refuse('Chức năng này chưa có trên thiết bị.');
}

export function isShared(): boolean {
  return Boolean(globalThis.QuiloSharedDemo);
}

/** The shared demo sends a file inside the write itself. */
export function attachmentLimit(): string {
  return isShared() ? '512 KB' : UPLOAD_MAX;
}

/** A capacity or a lesson number: 1, 2, 3 … */
export function isCount(value: unknown): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= 1;
}
