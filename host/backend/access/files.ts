/** Who may read and write which stored files from a browser. The right follows the folder; learners get class materials through a function. */
import { entryOf } from '../../../src/common/record';
import { UPLOAD_MAX_BYTES } from '../../../src/common/upload';
import { learnerVisible } from '../../../src/rules/certificates';
import type { NewFile } from '../store/files';
import { readsMaterial } from './documents';
import type { Rights } from './rights';

/** `steps` are those of the path below the first folder. */
type Judge = (who: Rights, ...steps: (string | undefined)[]) => boolean;

interface Folder {
  readonly read: Judge;
  readonly write?: Judge;
  /**
   * When absent, `UPLOAD_MAX_BYTES` is the limit; an absent `types` lets every content type
   * through.
   */
  readonly largest?: number;
  readonly types?: RegExp;
  /** A file, once there, is never replaced. */
  readonly final?: true;
}

const admin: Judge = (who) => who.isAdmin;
const classStaff: Judge = (who, classId) => who.teaches(classId);
const ofClass: Folder = { read: classStaff, write: classStaff };
const pictureOrPdf = /^(image\/(png|jpeg|webp)|application\/pdf)$/;
/**
 * A material without a record is judged as an empty row, which an administrator still passes and a
 * learner or parent does not.
 */
const byRecord = (who: Rights, materialId: unknown) =>
  readsMaterial(who, who.record('materials', materialId) ?? {});

const folders: Readonly<Record<string, Folder>> = {
  enrolled: ofClass,
  staff: ofClass,
  answers: ofClass,
  programs: { read: (who, programId) => who.teachesProgram(programId), write: admin },
  draft: { read: byRecord, write: admin },
  personal: {
    // The path runs class, learner, material. A family needs both the folder's uid and a record
    // that `readsMaterial` grants, so the file stays closed to them until the material is
    // published.
    read: (who, classId, uid, materialId) =>
      who.teaches(classId) || (who.standsFor(uid) && byRecord(who, materialId)),
    write: classStaff,
  },
  work: {
    read: (who, classId, _, uid) => who.teaches(classId) || who.standsFor(uid),
    // Parents may read here but not write, since `isLearner` holds only for the role `hv`. The
    // folders are the ones `handsIn` demands of a `storagePath`:
    // `work/<class>/<assignment>/<uid>/`.
    write(who, classId, assignmentId, uid) {
      const assignment = who.record('assignments', assignmentId);
      return (
        who.isLearner(uid) &&
        who.attends(classId) &&
        assignment?.status === 'published' &&
        assignment.classId === classId
      );
    },
    final: true,
  },
  'certificates-upload': { read: admin, write: admin, types: pictureOrPdf, final: true },
  certificates: {
    // Only the file that the record names in `filePath` is open to class staff and family. Any
    // other file in the folder, or one whose record is gone, is left to administrators.
    read(who, id, ...file) {
      const certificate = who.record('certificates', id);
      if (certificate?.filePath !== ['certificates', id, ...file].join('/')) return who.isAdmin;
      return (
        who.teaches(certificate.classId) ||
        (learnerVisible(certificate) && who.standsFor(certificate.studentUid))
      );
    },
  },
  site: {
    read: (who, type, key) =>
      who.isAdmin || who.record('siteContent', `${type}__${key}`)?.status === 'published',
    write: admin,
    largest: 5 * 1024 * 1024,
    types: pictureOrPdf,
  },
};

/**
 * A folder not listed here is open to administrators alone. The fallback applies only when there
 * is no rule, so a rule's own `false` stands.
 */
export function mayReadFile(who: Rights, path: string): boolean {
  const [name, ...steps] = path.split('/');
  return entryOf(folders, name)?.read(who, ...steps) ?? who.isAdmin;
}

/**
 * Without a `write` rule nobody may write, administrators included: that covers `certificates` and
 * unlisted folders. A file of exactly `largest` bytes still passes.
 */
export function mayWriteFile(who: Rights, { path, bytes, contentType }: NewFile, exists: boolean): boolean {
  const [name, ...steps] = path.split('/');
  const { write, largest = UPLOAD_MAX_BYTES, types, final } = entryOf(folders, name) ?? {};
  if (bytes.length > largest || types?.test(contentType) === false) return false;
  return !(final && exists) && !!write?.(who, ...steps);
}
