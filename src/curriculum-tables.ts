/**
 * The curriculum as the server hands it out by role. The curriculum cache keeps it in six page-wide tables and
 * deletes them when the signed-in user changes; the look-ups read them at each call. Texts and codes are the
 * server's, and any member may be missing.
 */
import { isRecord } from './common/record';
import type { Material, ProgramId } from './records';

/** What the catalogue lists for a session: a file of the centre's library, a link, or a mere title. */
export interface CatalogMaterial {
  readonly sourceId?: string;
  readonly title?: string;
  readonly kind?: string | null;
  readonly availability?: string;
  readonly action?: string;
  readonly href?: string;
  readonly cell?: string;
  readonly relation?: string;
  readonly childCount?: number;
  readonly needsReview?: boolean;
  readonly hasLocalFile?: boolean;
}

export interface CatalogSession {
  readonly id?: string;
  /** "7", a range such as "71-72", another text on a supplementary row, or nothing. */
  readonly no?: string;
  readonly gv?: string;
  readonly unit?: string;
  readonly sb?: string;
  readonly note?: string;
  readonly hw?: string;
  readonly hwReleased?: boolean;
  readonly kind?: string;
  readonly materials?: readonly CatalogMaterial[];
  readonly source?: unknown;
  readonly hasContent?: boolean;
}

export interface CourseGuide {
  readonly text?: string;
}

/** A programme's curriculum, for staff or as the learners of one class see it. */
export interface CourseProgram {
  readonly sessions?: readonly CatalogSession[];
  readonly courseGuide?: CourseGuide | null;
}

export interface SessionsCatalog {
  readonly programs?: Readonly<Record<ProgramId, CourseProgram>>;
  readonly sourceWorkbook?: string;
}

export interface SessionMapItem {
  readonly match?: string;
  readonly sourceId?: string;
  readonly title?: string;
}

export interface SessionMapRow {
  readonly items?: readonly SessionMapItem[];
}

export interface SessionMapProgram {
  readonly sessions?: Readonly<Record<string, SessionMapRow>>;
  readonly waitProgramSample?: readonly unknown[];
  readonly stats?: Readonly<Record<string, number>>;
}

/** Which library file stands for which catalogue material. */
export interface SessionMap {
  readonly rebuiltFrom: string;
  /** The material record that was imported for a source. */
  readonly pilots: Readonly<Record<string, Material['id']>>;
  readonly programs: Readonly<Record<ProgramId, SessionMapProgram>>;
}

/** Library entries that wait for a place; `p` names the programme. */
export interface WaitQueue {
  readonly rebuiltFrom: string;
  readonly items: readonly { readonly p?: ProgramId; readonly [detail: string]: unknown }[];
}

/** A library source that a session names. The size is negative when the file is not on disk. */
export type CoverageItem = readonly [
  sourceId: string,
  reason: string,
  kind: string,
  name: string,
  bytes: number,
];

export interface CoverageSession {
  readonly id: string;
  readonly no: string | number;
  readonly unit: string;
  readonly it: readonly CoverageItem[];
}

export interface CoverageProgram {
  readonly s: readonly CoverageSession[];
  readonly col: {
    readonly rows: number;
    readonly withIndex: number;
    readonly withFileSource: number;
    readonly withFileOnDisk: number;
  };
  /** The number of sessions that the programme declares. */
  readonly declared: number | null;
}

export interface Coverage {
  readonly generatedAt: string;
  readonly reasons: Readonly<Record<string, unknown>>;
  readonly programs: Readonly<Record<ProgramId, CoverageProgram>>;
}

export interface CoverageUnits {
  readonly programs: readonly { readonly programId?: ProgramId; readonly [detail: string]: unknown }[];
}

/** How the server names the four tables that only staff get. */
export const auxParts = ['sessionMap', 'waitQueue', 'r4Coverage', 'coverageUnits'] as const;
export type AuxPart = (typeof auxParts)[number];

/** Each is absent until it is first filled. */
export interface CurriculumTables {
  OE_SESSIONS_CATALOG?: SessionsCatalog;
  OE_LEARNER_BY_CLASS?: Readonly<Record<string, CourseProgram>>;
  OE_SESSION_MAP?: SessionMap;
  OE_WAIT_QUEUE?: WaitQueue;
  OE_R4_COVERAGE?: Coverage;
  OE_COVERAGE_UNITS?: CoverageUnits;
}

declare global {
  var OE_SESSIONS_CATALOG: CurriculumTables['OE_SESSIONS_CATALOG'];
  var OE_LEARNER_BY_CLASS: CurriculumTables['OE_LEARNER_BY_CLASS'];
  var OE_SESSION_MAP: CurriculumTables['OE_SESSION_MAP'];
  var OE_WAIT_QUEUE: CurriculumTables['OE_WAIT_QUEUE'];
  var OE_R4_COVERAGE: CurriculumTables['OE_R4_COVERAGE'];
  var OE_COVERAGE_UNITS: CurriculumTables['OE_COVERAGE_UNITS'];
}

/** The table as it is now: the global object's, else that of a window which the host keeps apart from it. */
export function curriculumTable<Name extends keyof CurriculumTables>(name: Name): CurriculumTables[Name] {
  const own: CurriculumTables = globalThis;
  const page: unknown = Reflect.get(globalThis, 'window');
  return own[name] ?? (holdsTables(page) ? page[name] : undefined);
}

function holdsTables(page: unknown): page is CurriculumTables {
  return isRecord(page);
}
