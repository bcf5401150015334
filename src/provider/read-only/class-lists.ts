/** The cloud lists one class at a time. These go over all the actor's classes, and answer whole or not at all. */
import { fields, type Unread } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { ClassRow, DataOperations } from '../contract';
import type { Reading } from './actor';
import { allAdminMaterials } from './catalogue';
import { readableClasses } from './classes';
import type { Ground } from './ground';
import { materialIdentity, rowIdentity, withoutRepeats } from './identity';

/**
 * The names that go through `read` below. One that the cloud lacks gets no replacement.
 */
const CLASS_AGGREGATE_READS = [
  'listAssignments',
  'listMaterials',
  'listSubmissions',
  'listGrades',
  'listAttendance',
  'listReports',
  'listSessionLogs',
] as const;

type ListName = (typeof CLASS_AGGREGATE_READS)[number];

/**
 * Roles whose session logs are gathered class by class; for others the call goes to the cloud as
 * it came.
 */
const SESSION_LOG_ROLES: readonly string[] = ['gv'];

/** A teacher's list of materials takes in those of the class's programme. */
export function classOptions(
  { actor }: Reading,
  name: ListName,
  ofClass: ClassRow,
  input: Unread = {},
): Unread {
  // For a teacher's materials, class A1 of programme P1 gives `{ classId: 'A1', programId: 'P1'
  // }`. A programme already named in the input stays, and so do the other filters; the class
  // always replaces the one in the input.
  const { id: classId, programId } = ofClass;
  const addsProgram =
    name === 'listMaterials' && actor?.role === 'gv' && programId && !trimmed(input.programId);
  return { ...input, classId, ...(addsProgram && { programId }) };
}

/** One row of another class says that the server's answer can't be trusted. */
export function checkRows(
  reading: Reading,
  name: ListName,
  ofClass: ClassRow,
  rows: readonly unknown[],
): void {
  // A row without a class passes, unless it is a material that names another programme: P2 is
  // refused in a class of P1.
  for (const row of rows.map(fields)) {
    const classId = trimmed(row.classId);
    if (classId && classId !== ofClass.id)
      reading.refuse('quilo/scope-mismatch', 'Máy chủ trả về dữ liệu ngoài lớp đã yêu cầu.');
    if (
      name === 'listMaterials' &&
      !classId &&
      row.programId &&
      text(row.programId) !== text(ofClass.programId)
    ) {
      reading.refuse('quilo/scope-mismatch', 'Máy chủ trả về học liệu ngoài khóa đã yêu cầu.');
    }
  }
}

export function classLists(ground: Ground): Partial<DataOperations> {
  async function read(name: ListName, given: readonly unknown[]): Promise<unknown> {
    const reading = ground.begin(name);
    const { role } = reading.needActor();
    const input = fields(given[0]);
    const requested = trimmed(input.classId);
    // The receiver can be undefined, because the cloud layer puts in the guarded data object
    // itself.
    const ask = (...options: readonly unknown[]): Promise<unknown[]> =>
      Reflect.apply(ground.cloud[name], undefined, options);

    // An administrator who names a class skips this walk and gets the cloud's own answer for that
    // class below.
    if (role === 'admin' && name === 'listMaterials' && !requested) return allAdminMaterials(ground, input);
    if (role === 'admin' || (name === 'listSessionLogs' && !SESSION_LOG_ROLES.includes(role))) {
      return reading.guardActor(ask(...given));
    }
    const answers: unknown[][] = [];
    // The classes are read one after another, and the first refusal or failure throws away what
    // was gathered. An actor without readable classes gets an empty list.
    for (const ofClass of await readableClasses(ground, reading, requested)) {
      const rows = await reading.list(ask(classOptions(reading, name, ofClass, input)));
      checkRows(reading, name, ofClass, rows);
      answers.push(rows);
    }
    reading.assertActor();
    // Two classes of one programme can both return its materials, so each is kept once, by its
    // reference first. Other rows go by their id first.
    return withoutRepeats(answers.flat(), name === 'listMaterials' ? materialIdentity : rowIdentity);
  }

  // `install` spreads this object over the cloud's operations, so a missing name leaves the
  // cloud's member as it is.
  return Object.fromEntries(
    CLASS_AGGREGATE_READS.filter(ground.cloudHas).map((name) => [
      name,
      (...given: unknown[]) => read(name, given),
    ]),
  );
}
