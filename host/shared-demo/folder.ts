/** What the shared demo keeps: one file of records, written anew with every change, and the files' bytes beside it. */
import { existsSync, openAsBlob, rmSync } from 'node:fs';
import { join } from 'node:path';
import { digest } from '../../demo/courses/digest';
import type { Environment } from '../../src/provider/local/core/environment';
import type { CoursePlan, SharedState } from '../../src/provider/shared-demo/protocol';
import { WholeFile, writeWhole } from '../whole-file';
import { type History, noHistory } from './history';
import type { News } from './news';

/** A file that staff have added to a course. */
export interface Source {
  readonly programId: string;
  readonly sessionNo: number;
  readonly id: string;
  readonly name: string;
  readonly size: number;
  readonly sha256: string;
}

/** A plan as it was when a class got it; later drafts stay with the staff. */
interface ClassPlan extends CoursePlan {
  readonly classId: string;
}

interface PushDevice {
  readonly token: string;
  readonly uid: string;
  readonly selectedStudentUid: string;
  readonly sinceMs: number;
}

/** What no phone gets a copy of. A change replaces a whole list, and raises no revision. */
export interface OwnRecords {
  plans: readonly CoursePlan[];
  classPlans: readonly ClassPlan[];
  sources: readonly Source[];
  /** Newest first. */
  news: readonly News[];
  devices: readonly PushDevice[];
}

export interface Kept {
  /** Signs the tokens. Kept, so that a restart signs nobody out. */
  readonly key: string;
  readonly state: SharedState;
  readonly own: Readonly<OwnRecords>;
  readonly history: History;
}

export class Folder {
  private readonly file: WholeFile;
  /** Where uploads lie until they are whole. */
  readonly unfinished: string;

  readonly files: Environment['files'] = {
    read: async (path) => (existsSync(this.bytesOf(path)) ? openAsBlob(this.bytesOf(path)) : undefined),
    write: async (path, bytes) => writeWhole(this.bytesOf(path), new Uint8Array(await bytes.arrayBuffer())),
    remove: async (path) => rmSync(this.bytesOf(path), { force: true }),
  };

  constructor(private readonly path: string) {
    this.file = new WholeFile(join(path, 'records.json'));
    this.unfinished = join(path, 'uploads');
    rmSync(this.unfinished, { recursive: true, force: true });
  }

  load(): Kept | undefined {
    const text = this.file.read();
    // A centre from before there was a history has none.
    return text === undefined ? undefined : { history: noHistory, ...JSON.parse(text) };
  }

  save(kept: Kept): void {
    this.file.write(JSON.stringify(kept));
  }

  /** A storage path holds ids that a client chose, so it never becomes a path on the disk. */
  private bytesOf(storagePath: string): string {
    return join(this.path, 'files', digest(storagePath));
  }
}
