/*
 * Assembles the complete demo centre for one day from the builders of the other modules. The
 * calendar comes first, then timetable and enrolments, from which the session records follow;
 * classes need the counts of those records, and accounts need the classes. Coursework, materials
 * and certificates share one `Files` object, which gathers their documents as a side effect. The
 * result holds the data, the people for the seed and the bytes of the files.
 */
import type { SeedAccount } from '../src/provider/contract';
import type { Person } from '../src/records';
import { people, users } from './accounts';
import { progressOf, sessionRecords, withSessionsAttended } from './attendance';
import { audit } from './audit';
import { calendarOf } from './calendar';
import { certificates } from './certificates';
import { coursework } from './coursework';
import { curriculum, lessonContent, programs } from './curriculum';
import { classes, enrollments, type Taught } from './enrollments';
import { familyLinks } from './families';
import { Files } from './files';
import { materialAudit, materials } from './materials';
import { accounts } from './people';
import { campuses, rooms, staffProfiles } from './places';
import { progressReports } from './reports';
import { password, schemaVersion } from './settings';
import { pastSessions, sessionPrivate, sessions } from './timetable';
import { siteContent } from './website';

interface DemoCentre {
  /** What `demo-data.json` holds. */
  readonly data: {
    readonly schemaVersion: number;
    readonly mode: 'offline-demo';
    readonly generatedAt: string;
    readonly accounts: readonly (SeedAccount & { readonly password: string })[];
    /**
     * Collection name, then document key, then record. A key may be a path, such as
     * `cert-hung-bien/private/meta`.
     */
    readonly collections: Readonly<Record<string, Readonly<Record<string, object>>>>;
    readonly files: Files['entries'];
  };
  /** What `demo-seed.json` holds. */
  readonly seed: { readonly people: readonly Person[] };
  /** The bytes of `demo-files/`, by path. */
  readonly assets: ReadonlyMap<string, Buffer>;
}

/** The whole demo centre as it stands on that day, the day of the build when none is given. */
export function demoCentre(today?: string): DemoCentre {
  const calendar = calendarOf(today);
  // Has to be passed to everything that stores a document before `files.records()`,
  // `files.entries` and `files.assets` are read below.
  const files = new Files();

  const timetable = sessions(calendar);
  const enrolled = enrollments(calendar);
  const records = sessionRecords(calendar, timetable, enrolled);
  // Sessions held and logs written are counted apart, because a past session without a written
  // lesson has no log.
  const taughtOf = (classId: string): Taught => ({
    done: pastSessions(calendar, timetable).filter((row) => row.classId === classId).length,
    logged: Object.values(records.sessionLogs).filter((row) => row.classId === classId).length,
  });
  const classRecords = classes(calendar, enrolled, taughtOf);
  // After the classes, whose `staffUids` tell which teacher has which class, and before the
  // certificates, which print the names from here.
  const accountsOfCentre = users(calendar, classRecords, enrolled);
  const work = coursework(calendar, files);
  const library = materials(files);
  const certified = certificates(calendar, files, accountsOfCentre);

  const collections = {
    users: accountsOfCentre,
    people: people(accountsOfCentre),
    programs,
    classes: classRecords,
    enrollments: withSessionsAttended(enrolled, records.attendance, timetable),
    sessions: timetable,
    sessionPrivate: sessionPrivate(calendar, timetable),
    ...records,
    progress: {
      'demo-hv-a': progressOf('demo-hv-a', 'WAY-01', records.attendance, timetable),
      'demo-hv-b': progressOf('demo-hv-b', 'WAY-01', records.attendance, timetable),
    },
    ...work,
    progressReports: progressReports(calendar, timetable, records.attendance, work),
    materials: library,
    materialAudit: materialAudit(calendar, library),
    certificates: certified,
    familyLinks: familyLinks(calendar),
    campuses,
    rooms,
    staffProfiles: staffProfiles(calendar),
    curriculum: curriculum(),
    ...lessonContent(library),
    siteContent: siteContent(calendar),
    audit: audit(calendar),
    demoFiles: files.records(),
  };
  // `generatedAt` depends on the date alone, so two builds on one day agree. Midnight in Vietnam
  // is 17:00 UTC, so the ISO string shows the day before. The seed leaves out archived people, who
  // remain in the collection.
  return {
    data: {
      schemaVersion,
      mode: 'offline-demo',
      generatedAt: new Date(calendar.at(0, '00:00')).toISOString(),
      accounts: accounts.map(({ uid, email, role, name }) => ({ uid, email, password, role, name })),
      collections,
      files: files.entries,
    },
    seed: { people: Object.values(collections.people).filter(({ archived }) => !archived) },
    assets: files.assets,
  };
}
