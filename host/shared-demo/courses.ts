/** The courses and their files: the curriculum's, and what staff have added. */
import { courseFiles, courseSessions } from '../../demo/courses/catalogue';
import { plainBytes, typeOfName } from '../../src/common/file-types';
import { entryOf } from '../../src/common/record';
import { text } from '../../src/common/text';
import { canProgram } from '../../src/provider/local/core/writing';
import {
  type Course,
  type LibraryItem,
  type LibrarySession,
  readOnlyCourse,
} from '../../src/provider/shared-demo/protocol';
import publicCatalog from '../../src/rules/curriculum/public-catalog';
import { Refusal } from '../backend/refusal';
import type { Turn } from './centre';
import type { Source } from './folder';
import { forbidden } from './input';

export interface Asset {
  readonly item: LibraryItem;
  readonly mime: string;
  read(): Promise<Blob>;
}

/** All staff may look into every course; it holds answer keys, so nobody else may. */
export function coursesFor({ core }: Turn): Course[] {
  if (!core.rights.identityStaff()) throw forbidden('Chỉ giáo viên hoặc quản trị mở kho khóa học.');
  return core.store.entries('programs').map(([programId, { name, sessions }]) => {
    const published = entryOf(publicCatalog.programs, programId);
    const sourceSessions = published?.sessionCount ?? Number(sessions);
    // As with a programme's materials, a teacher changes only a course that they teach.
    const readOnly = !core.rights.identityAdmin() && !canProgram(core, programId);
    return { programId, name: published?.title ?? text(name), sourceSessions, custom: !published, readOnly };
  });
}

export function courseNamed(turn: Turn, programId: unknown): Course {
  const course = coursesFor(turn).find((row) => row.programId === programId);
  if (!course) throw new Refusal('not-found', 'Khóa học không còn trong danh mục.');
  return course;
}

export function courseToChange(turn: Turn, programId: unknown): Course {
  const course = courseNamed(turn, programId);
  if (course.readOnly) throw forbidden(readOnlyCourse);
  return course;
}

/** A session beyond the course's length is listed once it has a file. */
export function sessionsOf({ own }: Turn, { programId, custom, sourceSessions }: Course): LibrarySession[] {
  const fromSheet = custom ? [] : courseSessions(programId);
  const planned = Array.from({ length: sourceSessions }, (_, index) => index + 1);
  const withFiles = own.sources.filter((row) => row.programId === programId).map((row) => row.sessionNo);
  const titleOf = (no: number) =>
    own.plans.find((plan) => plan.programId === programId && plan.sessionNo === no)?.title;
  return [...new Set([...planned, ...withFiles])]
    .sort((a, b) => a - b)
    .map(
      (no) => fromSheet[no - 1] ?? { no, summary: { topic: titleOf(no) ?? '', content: '' }, sourceRows: [] },
    );
}

export const sourcePath = ({ id }: Pick<Source, 'id'>) => `course-sources/${id}`;

export function sourceItem({ id, name, size, sha256, sessionNo }: Source): LibraryItem {
  return { id, name, bytes: size, sha256, cloudStatus: 'verified', sessionNos: [sessionNo], sourceCells: [] };
}

export function assetsOf({ core, own }: Turn, { programId }: Course): Asset[] {
  const printed = courseFiles(programId).map(
    ({ id, name, size, sha256, sessionNos, sourceCells, contentType, bytes }): Asset => ({
      item: { id, name, bytes: size, sha256, cloudStatus: 'verified', sessionNos, sourceCells },
      mime: contentType,
      read: async () => new Blob([new Uint8Array(bytes)]),
    }),
  );
  const added = own.sources
    .filter((source) => source.programId === programId)
    .map(
      (source): Asset => ({
        item: sourceItem(source),
        mime: typeOfName(source.name) || plainBytes,
        read: async () =>
          (await core.environment.files.read(sourcePath(source))) ?? Promise.reject(noAsset()),
      }),
    );
  return [...printed, ...added];
}

const noAsset = () => new Refusal('not-found', 'Nguồn không còn trong khóa học.');

/** With a session, only a file of that session. */
export function assetNamed(assets: readonly Asset[], id: unknown, sessionNo?: number): Asset {
  const asset = assets.find(({ item }) => item.id === id);
  if (!asset) throw noAsset();
  if (sessionNo && !asset.item.sessionNos.includes(sessionNo)) {
    throw new Refusal('not-found', 'Nguồn không còn thuộc buổi này.');
  }
  return asset;
}

/** The class that is to get something of the course. */
export function receivingClass({ core }: Turn, { programId }: Course, given: unknown): string {
  const classId = text(given);
  const record = core.store.get('classes', classId);
  if (!record || !core.rights.canClass(classId)) throw forbidden('Không có quyền sửa học liệu của lớp này.');
  if (record.programId !== programId) throw forbidden('Lớp không học khóa này.');
  return classId;
}
