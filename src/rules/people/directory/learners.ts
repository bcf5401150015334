import { personCode } from '../../../common/centre/person-code';
import { filled, type Loose, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { ClassRecord, Enrollment, Person, User } from '../../../records';
import { type AnyClass, type ClassFacts, classDetail, codeOf, programNameOf } from './classes';
import { type Account, type PersonRow, personRow, sortedByCode, sortedByName } from './people';

type AnyEnrolment = Loose<Enrollment>;

export interface LearnerClassRow extends ClassFacts {
  readonly code: ClassRecord['code'];
  readonly programName: string;
  /** Of the enrolment, not of the class. */
  readonly status: string;
  readonly myDone: number | null;
  readonly current: boolean;
  /** Whether the class record is at hand. */
  readonly known: boolean;
}

export interface LearnerClasses {
  readonly classes: readonly LearnerClassRow[];
  readonly otherClasses: readonly LearnerClassRow[];
  readonly classCount: number;
  readonly classLabel: string;
}

interface LearnerRow extends PersonRow, LearnerClasses {
  readonly code: string;
}

/** Withdrawn, reserved and moved enrolments stay visible but are never counted. */
export function enrollIsCurrent(enrolment: AnyEnrolment | null | undefined): boolean {
  return enrolment?.status === 'active';
}

/** Gives the classes of one learner after another, by account or by people record. */
export function learnerClassFinder(
  enrolments: Rows<AnyEnrolment>,
  classes: Rows<AnyClass>,
): (id: User['uid'] | Person['id']) => LearnerClassRow[] {
  const records = new Map(filled(classes).map((cls) => [codeOf(cls), cls]));
  const byLearner = new Map<string, AnyEnrolment[]>();
  for (const enrolment of filled(enrolments)) {
    for (const id of new Set([text(enrolment.uid), text(enrolment.personId)])) {
      const own = byLearner.get(id);
      if (own) own.push(enrolment);
      else byLearner.set(id, [enrolment]);
    }
  }
  return (id) => (id ? rowsOf(byLearner.get(id) ?? [], records) : []);
}

/** One row a class: the first enrolment gives it, a later one can only make it current. */
function rowsOf(
  enrolments: readonly AnyEnrolment[],
  records: ReadonlyMap<string, AnyClass>,
): LearnerClassRow[] {
  const rows = new Map<string, LearnerClassRow>();
  for (const enrolment of enrolments) {
    const code = text(enrolment.classId);
    if (!code) continue;
    const current = enrollIsCurrent(enrolment);
    const row = rows.get(code) ?? firstRow(code, enrolment, records.get(code));
    rows.set(code, { ...row, current: row.current || current });
  }
  return sortedByCode([...rows.values()]);
}

function firstRow(code: string, enrolment: AnyEnrolment, cls: AnyClass | undefined): LearnerClassRow {
  return {
    ...classDetail(cls),
    code,
    programName: programNameOf(cls),
    status: text(enrolment.status),
    myDone: typeof enrolment.done === 'number' ? enrolment.done : null,
    current: false,
    known: cls !== undefined,
  };
}

export function classesOfStudent(
  enrolments: Rows<AnyEnrolment>,
  classes: Rows<AnyClass>,
  id: User['uid'] | Person['id'] | null | undefined,
): LearnerClassRow[] {
  return learnerClassFinder(enrolments, classes)(text(id));
}

export function classCodesLabel(classRows: Rows<{ readonly code?: unknown }>): string {
  return filled(classRows)
    .map((row) => text(row.code))
    .filter(Boolean)
    .join(', ');
}

export function learnerClasses(rows: readonly LearnerClassRow[]): LearnerClasses {
  const classes = rows.filter((row) => row.current);
  const otherClasses = rows.filter((row) => !row.current);
  return { classes, otherClasses, classCount: classes.length, classLabel: classCodesLabel(classes) };
}

export function studentRows(
  accounts: Rows<Account>,
  enrolments: Rows<AnyEnrolment>,
  classes: Rows<AnyClass>,
): LearnerRow[] {
  const classesOf = learnerClassFinder(enrolments, classes);
  const learners = filled(accounts).filter(({ role }) => role === 'hv');
  return sortedByName(
    learners.map((account) => {
      const person = personRow(account);
      return {
        ...person,
        code: personCode(account.studentCode, person.uid),
        ...learnerClasses(classesOf(person.uid)),
      };
    }),
  );
}
