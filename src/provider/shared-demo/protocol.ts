/** What the phone and the shared demo's server say to each other. Both are written against this file. */
import type { Unread } from '../../common/record';
import type { ClassRecord, Material, MaterialKind, ProgramId, User } from '../../records';

const kibibyte = 1024;
const mebibyte = 1024 * kibibyte;

/** In bytes. */
export const sizes = {
  inlineFile: 512 * kibibyte,
  upload: 100 * mebibyte,
  uploadPart: 512 * kibibyte,
  downloadPart: 8 * mebibyte,
  courseFile: 1024 * mebibyte,
} as const;

export const isUploadSize = (size: unknown): size is number =>
  Number.isSafeInteger(size) && Number(size) >= 1 && Number(size) <= sizes.upload;

export const wrongUploadSize = 'Chọn tệp lớn hơn 0 và tối đa 100 MB.';

const writePrefixes = /^(save|create|update|publish|archive|submit|enroll|unenroll|set|familyLink)/;
const otherWrites = [
  ...['sessionCreate', 'sessionCancel', 'sessionMakeup', 'sessionMove'],
  ...['certSave', 'certUpload', 'certAttach', 'certPublish', 'certRevoke'],
  ...['peopleUpsert', 'adminUpdateUser', 'callTrustedOp'],
];

/** Whether a data operation runs on the server. All others read the phone's copy of its records. */
export function isWrite(operation: string): boolean {
  return writePrefixes.test(operation) || otherWrites.includes(operation);
}

export interface SharedState {
  readonly schemaVersion: number;
  /** Rises with every write. */
  readonly revision: number;
  readonly collections: Readonly<Record<string, Readonly<Record<string, Unread>>>>;
}

/** What a write says of itself beside its content. */
export interface Operation {
  /**
   * The same until the phone knows the outcome: a repeated write gets the first one's answer and changes nothing. What
   * stands before the dot names the page, which is never in conflict with itself.
   */
  readonly opId?: string;
  /** Asks for a lost write's answer without repeating it: one that has not arrived is refused (404), also later. */
  readonly recalled?: boolean;
}

/** A state write also names the revision that its person was looking at. */
export interface StateOperation extends Operation {
  readonly revision: number;
}

/**
 * A refused write (409) names the records that somebody else has changed since its revision. An older server names none
 * and refuses every write that was not made from its newest revision.
 */
export interface Conflict {
  readonly error: string;
  readonly conflicts?: readonly string[];
}

export interface Written<Result = unknown> {
  readonly state: SharedState;
  readonly result: Result;
}

export interface Course {
  readonly programId: ProgramId;
  readonly name: string;
  readonly sourceSessions: number;
  /** Built by the centre's staff, not taken from the curriculum. */
  readonly custom: boolean;
  /** The user may look into it, but the server would refuse a plan or a file. */
  readonly readOnly?: boolean;
}

export const readOnlyCourse = 'Chỉ quản trị hoặc giáo viên đang dạy khóa này sửa được khóa học.';

export interface LibrarySession {
  readonly no: number;
  readonly summary: { readonly topic?: string; readonly content?: string };
  /** The session's rows of the curriculum sheet, their cells by column letter. */
  readonly sourceRows?: readonly {
    readonly row: number;
    readonly content?: Readonly<Record<string, string>>;
  }[];
}

export interface LibraryItem {
  readonly id: string;
  readonly name: string;
  readonly bytes: number;
  readonly sha256: string;
  /** `verified` once it can be downloaded. */
  readonly cloudStatus: string;
  readonly sessionNos: readonly number[];
  readonly sourceCells: readonly string[];
  readonly sourceKinds?: readonly string[];
  readonly authoringEligible?: boolean;
}

export interface LibraryQuery {
  readonly programId?: ProgramId;
  /** Empty for the whole course, 0 for the documents that belong to no session. */
  readonly sessionNo?: number | string;
  readonly q?: string;
  readonly page?: number;
}

/** Without a chosen course it holds `courses` alone. */
export interface Listing {
  readonly courses: readonly Course[];
  readonly programId?: ProgramId;
  readonly name?: string;
  readonly sessions?: readonly LibrarySession[];
  readonly session?: LibrarySession | null;
  readonly items?: readonly LibraryItem[];
  readonly unavailable?: readonly {
    readonly sourceCells: readonly string[];
    readonly sourceStatus: string;
  }[];
  readonly total?: number;
  readonly page?: number;
  readonly pages?: number;
}

export interface AssetInfo {
  readonly id: LibraryItem['id'];
  readonly size: number;
  readonly sha256: string;
  readonly name: string;
  readonly mime: string;
  /** The bytes in base64, where they were asked for. */
  readonly content?: string;
}

export const activityTypes = ['reading', 'listening', 'practice', 'instruction'] as const;
export const audiences = ['learner', 'teacher'] as const;

export interface Activity {
  readonly id: string;
  readonly title: string;
  readonly type: (typeof activityTypes)[number];
  readonly instruction: string;
  readonly audience: (typeof audiences)[number];
  readonly assetIds: readonly LibraryItem['id'][];
}

export interface CourseSessionName {
  readonly programId: ProgramId;
  readonly sessionNo: number;
}

export interface CoursePlan extends CourseSessionName {
  /** The plan's own, apart from the state's; 0 until it is first saved. */
  readonly revision: number;
  readonly title: string;
  readonly objective: string;
  readonly guidance: string;
  readonly activities: readonly Activity[];
}

export interface NewCourse {
  readonly programId: ProgramId;
  readonly name: string;
  readonly sessions: number;
}

export interface PlanDelivery extends CourseSessionName {
  readonly revision: CoursePlan['revision'];
  readonly classId: ClassRecord['code'];
}

export interface DraftRequest extends CourseSessionName {
  readonly classId: ClassRecord['code'];
  readonly assetId: LibraryItem['id'];
  readonly title: string;
  readonly description: string;
  readonly kind: MaterialKind;
}

export interface SetDraftRequest extends DraftRequest {
  readonly assetIds: readonly LibraryItem['id'][];
}

export interface Draft extends Pick<Material, 'id' | 'title' | 'status'> {
  /** Of a file that the class had already, as the class has it. Not every server says so. */
  readonly kind?: MaterialKind;
}

export interface Notification {
  readonly id: string;
  readonly read: boolean;
  /** Whether it asks the reader to do something. */
  readonly task: boolean;
  readonly title: string;
  readonly detail: string;
  readonly target: { readonly screen: string; readonly params?: Unread };
}

export interface InboxPage {
  readonly uid: User['uid'];
  readonly scope: string;
  readonly unread: number;
  readonly total: number;
  readonly rows: readonly Notification[];
  readonly nextOffset: number | null;
}

/** A parent has one inbox for each child. */
export function inboxScope(user: {
  readonly role: string;
  readonly selectedStudentUid?: string | null;
}): string {
  return user.role === 'ph' ? `child:${user.selectedStudentUid || 'none'}` : 'self';
}
