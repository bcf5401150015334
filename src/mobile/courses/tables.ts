/**
 * The forms of the reviewed course tables. Their rows name files by size and digest, so the build writes them together
 * with the files (`demo/courses/`) into `generated/`.
 */

import type { ProgramId } from '../../records';

/** SHA-256 as 64 lower-case hexadecimal digits. */
export type Digest = string;

/** A file of the course catalogue, and the bytes that it had when it was reviewed. */
export interface ReviewedFile {
  readonly id: string;
  readonly sha256: Digest;
}

export interface StudyStep {
  readonly label: string;
  readonly page: number;
  /** Absent: the activity has one page. */
  readonly endPage?: number;
}

/** A rectangle in fractions of the page, from its top left corner. */
export interface Region {
  readonly label: string;
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export interface Panel {
  readonly instruction: string;
  readonly regions: readonly Region[];
}

/** By page number. */
export type Panels = Readonly<Record<string, Panel>>;

export interface StudyGuide {
  readonly documentId: string;
  readonly expectedSHA: Digest;
  readonly noticeTitle?: string;
  readonly notice: string;
  readonly detail?: string;
  readonly steps: readonly StudyStep[];
  readonly mobilePanels?: Panels;
  readonly desktopPanels?: Panels;
  readonly assessment?: true;
  readonly supportingDocuments?: readonly (ReviewedFile & { readonly label: string })[];
}

/** The file that a session of the kindergarten course is studied from. */
export interface StudySource {
  readonly sessionNo: number;
  readonly assetId: string;
  readonly sha256: Digest;
}

export interface MoversTest {
  readonly book: number;
  readonly test: number;
  readonly tracks: readonly (ReviewedFile & { readonly label: string })[];
}

interface MoversSource {
  readonly book: number;
  readonly track: number;
  readonly label: string;
}

export interface WorkbookPages extends ReviewedFile {
  readonly test: number;
  readonly start: number;
  readonly end: number;
  /** The page of each track. */
  readonly audioPages: readonly number[];
}

interface VocabularyWorksheet {
  readonly programId: ProgramId;
  readonly sessionNo: number;
  readonly documentId: string;
  readonly documentSHA: Digest;
  readonly title: string;
  readonly tracks: readonly ReviewedFile[];
}

export interface Ipa {
  readonly uk: string;
  readonly us: string;
}

export interface PracticeRound {
  readonly start: number;
  readonly end: number;
  readonly label?: string;
}

export interface LineEdit {
  readonly page: number;
  readonly from: string;
  /** Empty: the line is dropped. */
  readonly to: string;
}

/** Where the reviewed text of one recording stands, for one session. Which fields it has depends on `format`. */
export interface TranscriptGuide {
  /** Absent: a passage on one page of a PDF. */
  readonly format?: 'multi-page-dialogue' | 'reviewed-json-dialogue' | 'reviewed-json-passage';
  readonly audioId: string;
  readonly audioName: string;
  readonly audioBytes: number;
  readonly audioSHA: Digest;
  readonly programId: ProgramId;
  readonly sessionNo: number;
  readonly documentId: string;
  readonly documentName: string;
  readonly documentBytes: number;
  readonly documentSHA: Digest;
  readonly title: string;
  readonly attribution: string;
  readonly playbackNote?: string;
  readonly label?: string;
  readonly documentPage?: number;
  readonly documentPages?: readonly number[];
  readonly startMarker?: string;
  readonly endMarker?: string;
  readonly firstWords?: string;
  readonly lastWords?: string;
  readonly lineEdits?: readonly LineEdit[];
  readonly textSHA?: Digest;
  readonly sourceDocumentId?: string;
  readonly sourceDocumentSHA?: Digest;
  readonly book?: number;
  readonly test?: number;
  /** 0 is the spoken introduction. */
  readonly part?: number;
  readonly transcriptKind?: 'introduction';
  readonly sourceKind?: 'html' | 'text' | 'pdf';
  readonly sourceSection?: string;
  readonly reviewMethod?: string;
  readonly contentType?: 'dialogue' | 'passage' | 'practice-phrase';
  readonly practiceIPA?: Ipa;
  readonly practiceIPALabel?: string;
  readonly practiceRounds?: readonly PracticeRound[];
}

/** Keyed by programme and session, as in `P06:22`. */
type BySession<T> = Readonly<Record<string, T>>;

/** What `QuiloCourseMedia` consults. */
export interface MediaTables {
  readonly studyGuides: readonly StudyGuide[];
  readonly reviewedStudySources: readonly StudySource[];
  readonly moversSources: Readonly<Record<string, MoversSource>>;
  readonly moversReferenceTests: readonly MoversTest[];
  readonly moversTests: BySession<MoversTest>;
  readonly moversBookPages: BySession<WorkbookPages>;
  readonly tacticsClothes: readonly (ReviewedFile & { readonly exercise: number })[];
  /** The recording, its picture and its instruction text. */
  readonly fishActivity: readonly ReviewedFile[];
  readonly vocabularyWorksheet: VocabularyWorksheet;
  readonly passageTranscripts: readonly TranscriptGuide[];
}

export interface SeriesTrack {
  readonly sourceId: string;
  readonly label: string;
  readonly fileName: string;
  readonly fileSize: number;
  readonly sha256: Digest;
}

export interface WordTrack extends SeriesTrack {
  readonly ipa: Ipa;
}

export interface Series<Track extends SeriesTrack = SeriesTrack> {
  readonly programId: ProgramId;
  readonly sessionNo: number;
  readonly key: string;
  readonly title: string;
  readonly tracks: readonly Track[];
}

/** A session without a file of its own, which practises a page of the session before. */
export interface PracticeSource {
  readonly sessionNo: number;
  readonly sourceSessionNo: number;
  readonly sourceId: string;
  readonly size: number;
  readonly sha256: Digest;
  readonly page: number;
  readonly label: string;
  readonly note: string;
}

/** What `QuiloMaterialLessons` consults. */
export interface LessonTables {
  readonly practiceSources: readonly PracticeSource[];
  readonly vocabularySeries: readonly Series<WordTrack>[];
  readonly moversSeries: readonly Series[];
  /** The book of every Movers track. */
  readonly moversBooks: Readonly<Record<string, number>>;
  /** In exercise order; the curriculum asks for the first. */
  readonly clothesSources: readonly string[];
  readonly pricesSource: string;
  readonly pronunciationSource: string;
}
