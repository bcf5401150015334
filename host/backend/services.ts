import { Accounts } from './store/accounts';
import { type Derive, Documents } from './store/documents';
import { type Contents, Files } from './store/files';
import type { Data } from './store/values';

/** All that the backend holds. */
export interface Services {
  readonly documents: Documents;
  readonly accounts: Accounts;
  readonly files: Files;
}

export function emptyServices(contents: Contents = new Map()): Services {
  const documents = new Documents();
  return { documents, accounts: new Accounts(documents), files: new Files(documents, contents) };
}

/** Whom a valid token names. Whether that account may still act, and as what, its `users` record says. */
export interface Caller {
  readonly uid: string;
  readonly email: string;
}

export interface Call extends Services {
  readonly caller: Caller | null;
}

/** A request to `learnerWorkFile` or `certificateFile`. */
export interface FileRequest {
  readonly method: string;
  /** By their names in lower case. */
  readonly headers: Readonly<Record<string, string | undefined>>;
  readonly query: URLSearchParams;
  readonly body: Uint8Array;
}

export type FileAnswer =
  { readonly json: object } | { readonly bytes: Uint8Array; readonly contentType: string };

/** The centre's own code on the server. It says no by throwing a `Refusal`. */
export interface Functions {
  /** Answers a callable; a timestamp in the answer goes out as milliseconds. */
  call(name: string, input: Data, call: Call): unknown;
  /** Answers an HTTP file function. The client is told a refusal's `details.code`, else its code. */
  file(
    name: 'learnerWorkFile' | 'certificateFile',
    request: FileRequest,
    call: Call,
  ): FileAnswer | Promise<FileAnswer>;
  /** Runs in every commit, those of the seed too. */
  readonly derive: Derive;
}

/** An account that `npm start` prints. */
interface ShownAccount {
  readonly email: string;
  readonly password: string;
  readonly title: string;
}

/** What an empty backend begins with. */
export interface Seed {
  fill(services: Services): void | Promise<void>;
  readonly accounts: readonly ShownAccount[];
}
