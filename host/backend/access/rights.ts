import { text } from '../../../src/common/text';
import { activeUids } from '../../../src/rules/staff/terms';
import type { Caller } from '../services';
import type { Documents } from '../store/documents';
import type { Data } from '../store/values';

/** What the records say of a caller at this moment. A token gives a uid and nothing more. */
export class Rights {
  readonly uid: string | undefined;
  /** None for a visitor and for an account that is stopped or locked. */
  readonly role: unknown;

  constructor(
    readonly documents: Documents,
    caller: Caller | null,
  ) {
    const user = caller ? documents.get(`users/${caller.uid}`) : undefined;
    this.uid = caller?.uid;
    this.role = user?.active === false || user?.authDisabled === true ? undefined : user?.role;
  }

  get isAdmin(): boolean {
    return this.role === 'admin';
  }

  get isStaff(): boolean {
    return this.isAdmin || this.role === 'gv';
  }

  get isMember(): boolean {
    return this.isStaff || this.role === 'hv' || this.role === 'ph';
  }

  is(uid: unknown): boolean {
    return this.isMember && uid === this.uid;
  }

  /** Work is a learner's own: a parent only reads it. */
  isLearner(uid: unknown): boolean {
    return this.role === 'hv' && this.is(uid);
  }

  record(collection: string, id: unknown): Data | undefined {
    return this.documents.get(`${collection}/${text(id)}`);
  }

  /** A teacher holds a class from the beginning of their term to its end; an administrator holds every class. */
  teaches(classId: unknown): boolean {
    if (this.role !== 'gv') return this.isAdmin;
    return activeUids(this.record('classes', classId), Date.now()).some((uid) => this.is(uid));
  }

  teachesProgram(programId: unknown): boolean {
    if (this.isAdmin || !programId) return this.isAdmin;
    return this.some('classes', (row, id) => row.programId === programId && this.teaches(id));
  }

  /** Those who have left count too: the register still names them. */
  teachesLearner(uid: unknown): boolean {
    if (this.isAdmin || !uid) return this.isAdmin;
    return this.some('enrollments', (row) => row.uid === uid && this.teaches(row.classId));
  }

  /** The learner, or a parent whose link to the learner is active. */
  standsFor(studentUid: unknown): boolean {
    if (this.role !== 'ph') return this.isLearner(studentUid);
    const isLink = (link: Data) => this.is(link.parentUid) && link.studentUid === studentUid;
    return !!studentUid && this.some('familyLinks', (link) => link.status === 'active' && isLink(link));
  }

  /** Has a place in the class, or a child who has. */
  attends(classId: unknown): boolean {
    return this.some(
      'enrollments',
      (row) => row.classId === classId && row.status === 'active' && this.standsFor(row.uid),
    );
  }

  private some(collection: string, fits: (row: Data, id: string) => boolean): boolean {
    return this.documents.list(collection).some(([id, row]) => fits(row, id));
  }
}
