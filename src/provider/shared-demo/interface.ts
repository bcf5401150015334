import type { ClassRecord, Material, ProgramId } from '../../records';
import type {
  AssetInfo,
  Course,
  CoursePlan,
  CourseSessionName,
  Draft,
  DraftRequest,
  InboxPage,
  LibraryItem,
  LibraryQuery,
  Listing,
  NewCourse,
  PlanDelivery,
  SetDraftRequest,
} from './protocol';

/** Hears how much has moved, in whole percent. */
export type Progress = (percent: number) => void;

export interface DownloadedFile {
  readonly blob: Blob;
  readonly name: string;
  /** As the server states it; the caller compares it with the one it expects. */
  readonly sha256: string;
}

export interface AudioSetRequest {
  readonly classId: ClassRecord['code'];
  readonly programId?: ProgramId;
  readonly sessionNo: number;
  readonly ids: readonly Material['id'][];
}

/**
 * `QuiloSharedDemo`, which exists only where the host has named a server. A refusal carries a message to show and the
 * code `shared-conflict`, `shared-auth`, `shared-network` or `cloud-material`.
 */
export interface SharedDemo {
  /** The connection line. */
  readonly status: string;
  readonly revision: number;
  readonly expired: boolean;
  refresh(): Promise<void>;
  /** The shell says from which revision it has painted the page: what is written next is made from that. */
  shows?(revision: number): void;
  /** For a form that is being saved: takes in the newest records under it, without a repaint. */
  catchUp(): Promise<void>;
  /**
   * For what somebody has corrected since its answer was lost: repeated in here, a write is answered if it had arrived,
   * and is refused instead of done if it had not.
   */
  recall?<Result>(repeat: () => Promise<Result>): Promise<Result>;

  courseRequest(query: LibraryQuery): Promise<Listing>;
  courseFile(
    programId: ProgramId,
    assetId: LibraryItem['id'],
    onProgress?: Progress,
    signal?: AbortSignal,
  ): Promise<DownloadedFile>;
  courseFileInfoSet(
    programId: ProgramId,
    assetIds: readonly LibraryItem['id'][],
    signal?: AbortSignal,
    content?: boolean,
  ): Promise<{ readonly items: readonly AssetInfo[] }>;
  uploadCourseSource(
    payload: CourseSessionName & { readonly rightsConfirmed: boolean },
    file: File,
    onProgress?: Progress,
  ): Promise<LibraryItem>;

  coursePlanRequest(path: `/course-plan?${string}`): Promise<{ readonly lessons: readonly CoursePlan[] }>;
  coursePlanRequest(path: '/course-plan-save', plan: CoursePlan): Promise<CoursePlan>;
  coursePlanRequest(path: '/course-create', course: NewCourse): Promise<Pick<Course, 'programId' | 'name'>>;
  coursePlanRequest(path: '/course-plan-publish', delivery: PlanDelivery): Promise<unknown>;
  coursePlanRequest(path: `/class-lesson-plan?${string}`): Promise<unknown>;

  /** A set's answer holds its transcripts too. */
  draftCourseMaterial(payload: SetDraftRequest): Promise<readonly Draft[]>;
  draftCourseMaterial(payload: DraftRequest): Promise<Draft>;
  publishCourseAudioSet(payload: AudioSetRequest): Promise<unknown>;

  notificationRequest(path: `/notifications?${string}`): Promise<InboxPage>;
  notificationRequest(path: '/notification-read' | '/push-device', body: object): Promise<unknown>;
}
