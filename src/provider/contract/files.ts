import type { Assignment, ClassRecord, Material, Submission } from '../../records';
import type { CertificateRow } from './certificates';
import type { AssignmentQuery } from './coursework';
import type { ListedMaterial } from './materials';

/** Whether the caller still wants the file. Once it does not, the opening fails as `stale`. */
export type Still = () => boolean;

/** An opened file is an object URL that lives until the user or the file scope changes. */
export type OpenedFile = Partial<FileFacts> &
  Readonly<{
    mode: 'file';
    ephemeral: true;
    href: string;
    title: string;
    /** In the cloud, of a learner's material. */
    bytes?: Uint8Array;
    /** Only on the phone: fails once the file may no longer be shown. */
    revalidate?(signal?: AbortSignal | null, still?: Still): Promise<true>;
  }>;

/** What the offline provider tells of every file that it opens. */
export type FileFacts = Readonly<{ type: string; fileName: string; fileSize: number }>;

/** The cloud's answer for a material that lies elsewhere. */
export type OpenedUrl = Readonly<{ mode: 'url'; ephemeral: false; href: string; title: string }>;

/** The phone's answer for such a material: the host opens it outside the app. */
export type OpenedLink = Readonly<{
  mode: 'external';
  url: string;
  id?: Material['id'];
  title?: string;
  mime?: string;
  ephemeral?: false;
}>;

export type OpenedMaterial = OpenedFile | OpenedUrl | OpenedLink;

export type OpenedCertificate = Partial<OpenedFile> &
  Pick<OpenedFile, 'href' | 'title'> &
  Pick<FileFacts, 'type' | 'fileName'>;

/** The server opens a material by its `ref`, or the one of an assignment, and decides whether it is released yet. */
export type MaterialLinkQuery = Readonly<{ classId: ClassRecord['code']; ref: string }> | AssignmentQuery;

export type ServedFile =
  | Readonly<{ mode: 'url'; url: string; title: string }>
  | Readonly<{ mode: 'file'; dataBase64: string; contentType: string; title: string }>;

/** Hand over the whole row as it was listed: the offline provider needs only its name, the cloud its path and size. */
export interface FileOperations {
  /** Only the phone heeds `signal`. */
  openMaterial(
    row: ListedMaterial & { readonly signal?: AbortSignal | null },
    still?: Still,
  ): Promise<OpenedMaterial>;
  openAssignmentMaterial(
    classId: ClassRecord['code'],
    assignmentId: Assignment['id'],
    still?: Still,
  ): Promise<OpenedMaterial>;
  /** Of a submission, or of one of its versions. */
  openSubmissionFile(row: Partial<Submission>): Promise<OpenedFile>;
  openCertificate(row: CertificateRow): Promise<OpenedCertificate>;
  readStorageText(path: string): Promise<string>;
}
