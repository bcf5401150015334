import { createHash } from 'node:crypto';
import { typeOfName } from '../../src/common/file-types';
import type { SeriesTrack } from '../../src/mobile/courses/tables';
import type { ProgramId } from '../../src/records';
import { digest } from './digest';

/** One file of a programme's library. A file that two programmes use is listed in both. */
export interface CourseFile {
  readonly programId: ProgramId;
  readonly sessionNos: readonly number[];
  /** The cells of the curriculum sheet that link to it. */
  readonly sourceCells: readonly string[];
  readonly id: string;
  readonly name: string;
  readonly contentType: string;
  readonly size: number;
  readonly sha256: string;
  readonly bytes: Buffer;
}

/** A programme and a session, as in `P06:22`. */
export type Place = string;

export function sessionOf(place: Place): { programId: ProgramId; sessionNo: number } {
  const [programId = '', sessionNo] = place.split(':');
  return { programId, sessionNo: Number(sessionNo) };
}

/** A curriculum sheet has seven rows of headings. */
export const sheetRow = (sessionNo: number): number => sessionNo + 7;

/** The sheets of the children's courses have fewer columns. */
export const isForChildren = (programId: ProgramId): boolean => programId <= 'P13';

/** Ids have the forms of the stores that files come from. They follow from a key, so they outlast a file's revision. */
export const driveId = (key: string, length = 33): string =>
  `google_${createHash('sha512').update(key).digest('base64url').slice(0, length)}`;

export const webId = (key: string): string => `url_${digest(key).slice(0, 24)}`;

export class Library {
  readonly files: CourseFile[] = [];

  add(places: Place | readonly Place[], id: string, name: string, content: Buffer | string): CourseFile {
    const bytes = typeof content === 'string' ? Buffer.from(content) : content;
    const sessions = [places].flat().map(sessionOf);
    const rows = [...new Set(sessions.map(({ programId }) => programId))].map((programId): CourseFile => {
      const sessionNos = sessions.filter((one) => one.programId === programId).map((one) => one.sessionNo);
      return {
        programId,
        sessionNos,
        sourceCells: sessionNos.map((no) => `${isForChildren(programId) ? 'E' : 'G'}${sheetRow(no)}`),
        id,
        name,
        // The centre stores no JSON and no web pages: both are kept as plain text.
        contentType: typeOfName(name) || 'text/plain',
        size: bytes.length,
        sha256: digest(bytes),
        bytes,
      };
    });
    const [first] = rows;
    if (!first) throw new Error(`No session uses ${name}`);
    this.files.push(...rows);
    return first;
  }
}

/** A file as a class's material names it. */
export function seriesTrack({ id, name, size, sha256 }: CourseFile, label: string): SeriesTrack {
  return { sourceId: id, label, fileName: name, fileSize: size, sha256 };
}
