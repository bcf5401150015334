import { text } from '../../../common/text';
import { refuseStale, type Scope, wanted } from '../parts/attempt';

interface Address {
  readonly ephemeral?: boolean;
  readonly href?: string;
}

/** Opens a guided document at one of its activities, if it is the reviewed file. */
interface StudyTarget {
  readonly page: number;
  readonly expectedSHA: string;
  readonly sourceId: string;
}

/** What a read function answers. The viewer never builds a file's address itself. */
export interface Opened extends Address {
  readonly type?: string;
  readonly title?: string;
  readonly fileName?: string;
  readonly fileSize?: number;
  /** Fails once the file may no longer be shown. */
  readonly revalidate?: (signal: AbortSignal, still: () => boolean) => Promise<unknown>;
  readonly image?: Address;
  readonly studyTarget?: StudyTarget;
  /** The practice lesson that reuses this document. */
  readonly practiceTarget?: number;
}

export type Answer = Opened | null | undefined;
export type Read = (id: string, signal: AbortSignal, still: () => boolean) => Promise<Answer>;

export function isObjectUrl<T extends Address>(file: T | null | undefined): file is T & { href: string } {
  return file?.ephemeral === true && text(file.href).startsWith('blob:');
}

export function release(file: Address | null | undefined): void {
  if (isObjectUrl(file)) URL.revokeObjectURL(file.href);
}

/** Without parameters such as the character set. */
export function typeOf(file: Opened): string {
  return text(file.type).replace(/;.*/s, '').trim().toLowerCase();
}

export async function blobAt(href: string, scope: Scope): Promise<Blob> {
  const response = await wanted(scope, fetch(href, { signal: scope.signal }));
  if (!response.ok) throw new Error(`The file answered ${response.status}`);
  return wanted(scope, response.blob());
}

export async function bytesOf(blob: Blob): Promise<Uint8Array<ArrayBuffer>> {
  return new Uint8Array(await blob.arrayBuffer());
}

/** What a player asks of a file, and its words for one that is something else or cannot be read. */
export interface Demand {
  accepts(file: Opened): boolean;
  readonly unfit: string;
  readonly unreadable: string;
}

export const isAudio = (file: Opened): boolean => typeOf(file).startsWith('audio/');

/** A reviewed transcript file is JSON, which a class stores as plain text. */
export const isCompanionText = (file: Opened): boolean =>
  ['application/json', 'application/octet-stream', 'text/plain'].includes(typeOf(file));

export interface Taken extends Pick<Opened, 'fileName' | 'revalidate'> {
  readonly blob: Blob;
}

/**
 * Reads a file into memory and gives its URL back at once: the provider revokes its URLs at every write, and a player
 * that holds none can leak none. An illustration goes to `keepImage`, whose owner revokes it.
 */
export async function takeFile(
  read: Read,
  id: string,
  scope: Scope,
  demand: Demand,
  keepImage?: (href: string) => void,
): Promise<Taken> {
  const file = await read(id, scope.signal, scope.still);
  try {
    if (keepImage && scope.still() && isObjectUrl(file?.image)) keepImage(file.image.href);
    else release(file?.image);
    refuseStale(scope);
    if (!isObjectUrl(file) || !demand.accepts(file)) throw new Error(demand.unfit);
    const blob = await blobAt(file.href, scope).catch((cause) => {
      throw new Error(demand.unreadable, { cause });
    });
    return { blob, fileName: file.fileName, revalidate: file.revalidate?.bind(file) };
  } finally {
    release(file);
  }
}

export async function revalidateAll(files: readonly Taken[], scope: Scope): Promise<void> {
  await wanted(scope, Promise.all(files.map((file) => file.revalidate?.(scope.signal, scope.still))));
}
