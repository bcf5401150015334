import { collapsed, compareText, text } from '../../../common/text';
import type { Material } from '../../../records';
import type { Digest, ReviewedFile } from '../tables';

/** One file of the course catalogue. */
export interface CourseItem {
  readonly id: string;
  readonly name?: string;
  readonly bytes?: number;
  /** Missing or empty until the catalogue has one; the downloaded file is compared all the same. */
  readonly sha256?: Digest;
  readonly cloudStatus?: string;
  readonly sessionNos?: readonly number[];
  /** The cells of the curriculum sheet that link to the file. */
  readonly sourceCells?: readonly string[];
  readonly sourceKinds?: readonly string[];
}

export interface CourseSession {
  readonly no: number;
  readonly summary?: { readonly topic?: string; readonly content?: string };
  /** The session's rows of the curriculum sheet, their cells by column letter. */
  readonly sourceRows?: readonly {
    readonly row: number;
    readonly content?: Readonly<Record<string, string>>;
  }[];
}

/** A class material, with what it remembers of the course file that it was made from. */
export type CourseMaterial = Partial<Material> & { readonly sourceNote?: string };

/** Screens take the number from an attribute as often as from a record. */
export type SessionNumber = number | string;

export const isVerified = (item: CourseItem): boolean => item.cloudStatus === 'verified';
export const isAudio = (item: CourseItem): boolean => /\.(mp3|wav|ogg|m4a)$/i.test(text(item.name));
export const isImage = (item: CourseItem): boolean => /\.(avif|png|jpe?g|webp|gif)$/i.test(text(item.name));

export function isInSession(item: CourseItem, sessionNo: number): boolean {
  return isVerified(item) && (item.sessionNos ?? []).includes(sessionNo);
}

/** What a record does not state cannot differ. */
export function fits(stated: string | undefined, reviewed: string): boolean {
  return !stated || stated === reviewed;
}

export function isReviewed(item: CourseItem, file: ReviewedFile): boolean {
  return item.id === file.id && isVerified(item) && fits(item.sha256, file.sha256);
}

/** Two files belong to one activity only when the same cells of the same sessions link to them. */
export function mappingKey({ sessionNos, sourceCells }: CourseItem): string {
  const sessions = [...(sessionNos ?? [])].sort((a, b) => a - b);
  return `${JSON.stringify(sessions)}|${JSON.stringify([...(sourceCells ?? [])].sort(compareText))}`;
}

/** A table's row as the caller's own. Old web views have no `structuredClone`. */
export function copyOf<T>(row: T): T {
  return JSON.parse(JSON.stringify(row));
}

/** A file name made readable. */
export function clean(name: string | undefined): string {
  return collapsed(text(name).replace(/_20|_/g, ' '));
}

export function stem(name: string | undefined): string {
  return clean(name)
    .replace(/\.[^.]*$/, '')
    .replace(/\s*-\s*original image$/i, '')
    .trim();
}

const gameKind = /^linked_(game_(audio|image|data)|word_bank)$/;
const gameNames = [
  /^eslkidsgames_media__[a-f0-9]{12}\.(mp3|wav|ogg|m4a|avif|png|jpe?g|webp|gif)$/i,
  /^(guess_word_(words|data)|flippity_published_data)__[a-f0-9]{12}\.(xml|json|tsv)$/i,
];

/** A piece of a linked web game, of no use by itself. */
export function gameFragment(item: CourseItem): boolean {
  return (
    (item.sourceKinds ?? []).some((kind) => gameKind.test(kind)) ||
    gameNames.some((pattern) => pattern.test(text(item.name)))
  );
}
