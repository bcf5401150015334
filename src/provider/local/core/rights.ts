import { fields, list, type Unread } from '../../../common/record';
import { fold, text, trimmed } from '../../../common/text';
import type { ProviderState } from '../../contract';
import type { CollectionName, Stored, StoredRow } from './collections';
import type { Environment } from './environment';
import { refusal } from './failure';
import type { Store } from './store';

/** What rights are read from. */
interface Core {
  readonly state: ProviderState;
  readonly store: Store;
  readonly environment: Environment;
  rows<Name extends CollectionName>(
    collection: Name,
    test?: (row: Stored<Name>, id: string) => boolean,
  ): StoredRow<Name>[];
}

/**
 * Who may see what. Everything is read from the state and the store at each call, so a right that ended is gone at
 * the next one.
 */
export class Rights {
  private readonly core: Core;

  constructor(core: Core) {
    this.core = core;
  }

  private get user(): Unread | null {
    const { user } = this.core.state;
    return user && fields(user);
  }

  roleNeed(roles: readonly string[]): boolean {
    return this.user !== null && roles.includes(text(this.user.role));
  }

  /** The signed parent's live links. */
  links(): StoredRow<'familyLinks'>[] {
    const uid = this.user?.uid;
    if (!uid) return [];
    return this.core.rows('familyLinks', (row) => row.parentUid === uid && row.status === 'active');
  }

  childIds(): string[] {
    return this.links().map((link) => text(link.studentUid));
  }

  classIdsFor(uid: unknown): string[] {
    if (!uid) return [];
    return this.core.store
      .entries('enrollments')
      .filter(([, row]) => (row.uid === uid || row.personId === uid) && row.status === 'active')
      .map(([, row]) => text(row.classId));
  }

  /** The learner's enrolment in the class, in whatever state; the learner may be a person without an account. */
  enrolmentId(classId: unknown, learner: unknown): string | undefined {
    if (!learner) return undefined;
    const rows = this.core.store.entries('enrollments');
    return rows.find(([, row]) => row.classId === classId && [row.uid, row.personId].includes(learner))?.[0];
  }

  /** A parent's classes are those of all linked children, not only of the one in view. */
  myClassIds(): string[] {
    const user = this.user;
    if (!user) return [];
    if (user.role === 'admin') return this.core.store.entries('classes').map(([id]) => id);
    if (user.role === 'gv') {
      return this.core.store
        .entries('classes')
        .filter(([, row]) => list(row.staffUids).includes(user.uid))
        .map(([id]) => id);
    }
    if (user.role === 'ph') return this.childIds().flatMap((uid) => this.classIdsFor(uid));
    return user.role === 'hv' ? this.classIdsFor(user.uid) : [];
  }

  canClass(classId: unknown): boolean {
    return this.user !== null && (this.user.role === 'admin' || this.myClassIds().includes(text(classId)));
  }

  allowedStudent(uid: unknown): boolean {
    return this.studentTest()(uid);
  }

  /** The same test for many learners: the user's classes and children are looked up once. */
  studentTest(): (uid: unknown) => boolean {
    const user = this.user;
    if (!user) return () => false;
    if (user.role === 'admin') return () => true;
    const children = new Set(this.childIds());
    const classes = user.role === 'gv' ? new Set(this.myClassIds()) : undefined;
    return (uid) =>
      uid === user.uid ||
      children.has(text(uid)) ||
      (classes !== undefined && this.classIdsFor(uid).some((id) => classes.has(id)));
  }

  private isActive(user: Unread): boolean {
    const own = this.core.store.get('users', text(user.uid));
    return [user, own].every((row) => row?.active !== false && row?.authDisabled !== true);
  }

  identityStaff(): boolean {
    return this.user !== null && this.roleNeed(['admin', 'gv']) && this.isActive(this.user);
  }

  identityAdmin(): boolean {
    return this.identityStaff() && this.roleNeed(['admin']);
  }

  /** Whose account record the user may read: the own one, staff every one, a parent a linked child's. */
  identityAllowed(uid: unknown): boolean {
    const user = this.user;
    if (!user) return false;
    if (uid === user.uid || this.identityStaff()) return true;
    return user.role === 'ph' && this.isActive(user) && this.childIds().includes(text(uid));
  }

  identityIds(ids: unknown): string[] {
    return [...new Set(list(ids).map(trimmed))].filter((id) => id && !/[/\\]/.test(id));
  }

  /** The rows of a collection that the signed user may see and that match the filters. */
  scope<Name extends CollectionName>(collection: Name, filters: Unread = {}): StoredRow<Name>[] {
    const { user } = this;
    if (!user) return [];
    const family = user.role === 'hv' || user.role === 'ph';
    const certificates = collection === 'certificates';
    const certRules = this.core.environment.rules.OECertOps;
    if (certificates && !certRules) throw refusal('Chưa nạp quy tắc chứng nhận.');

    const everyClass = user.role === 'admin';
    const classes = new Set(everyClass ? [] : this.myClassIds());
    const inClass = (id: unknown): boolean => everyClass || classes.has(text(id));
    const ofStudent = this.studentTest();
    const exact = ['classId', 'programId', 'studentUid', 'kind', 'status'].filter((name) => filters[name]);
    const wanted = fold(filters.q);

    const rows = this.core.rows(collection, (row: Unread, id) => {
      if (certificates && (id.includes('/') || (family && !certRules?.learnerVisible(row)))) return false;
      if (exact.some((name) => row[name] !== filters[name])) return false;
      if (wanted && !fold(row.name || row.title || row.code).includes(wanted)) return false;
      if (collection === 'classes' && !inClass(id)) return false;
      if (row.classId && (!certificates || user.role === 'gv') && !inClass(row.classId)) return false;
      return !family || (isForFamilies(collection, row) && (!row.studentUid || ofStudent(row.studentUid)));
    });
    // The note on a material's source is the staff's own.
    if (family && collection === 'materials')
      for (const row of rows) Reflect.deleteProperty(row, 'sourceNote');
    return rows;
  }
}

const publishable = new Set<CollectionName>([
  'grades',
  'progressReports',
  'certificates',
  'assignments',
  'materials',
]);

/** Whether learners and parents may see the row at all: published, not put away, not the teachers' own. */
function isForFamilies(collection: CollectionName, row: Unread): boolean {
  if (!publishable.has(collection)) return true;
  if (row.published === false || row.status === 'draft' || row.status === 'archived') return false;
  return collection !== 'materials' || (row.visibility !== 'teacher' && row.archived !== true);
}
