import type { Material, Session } from '../../records';
import type { ClashWarning } from './clashes';

/** What a failed operation carries. Its message is Vietnamese and meant to be shown. */
export interface ProviderError extends Error {
  /**
   * Missing on many plain refusals. Both providers: `stale`, `work-version-changed`, `already-exists`,
   * `failed-precondition`. Offline: `demo-only`, `demo-storage-failed`. The cloud: `unavailable`, `permission-denied`
   * and its server's others, which may begin with `functions/` or `storage/`.
   */
  readonly code?: string;
  /** Offline: the sessions that stand in the way of a write of the timetable. */
  readonly conflicts?: readonly Session['id'][];
  /** What the server adds: a warning to confirm, or why a material does not open yet. */
  readonly details?: ClashWarning | Readonly<{ clash?: undefined; reason?: string }>;
  /** In the cloud: the material's record stands, but this step failed. Saving again under `materialId` completes it. */
  readonly partial?: 'upload' | 'meta' | 'meta-extra';
  readonly materialId?: Material['id'];
  /** Offline: taking back a file that was already written failed as well. */
  readonly rollbackError?: unknown;
}
