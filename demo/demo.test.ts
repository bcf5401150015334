/*
 * Builds the demo centre for several dates and checks that its records are plentiful, consistent
 * and accepted by the application's own rules. For each date the centre is built once and shared
 * by the tests, which read it through three small helpers and do not change it. Many tests collect
 * the offending records in a list and expect it to be empty, so a failure names what is wrong. The
 * last test stands apart: it writes the demo to disk twice and compares the results.
 */
import { createHash } from 'node:crypto';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeAll, describe, expect, test } from 'vitest';
import { isMakeupRecord } from '../src/common/centre/makeup-record';
import { fields, list, type Unread } from '../src/common/record';
import { text } from '../src/common/text';
import { demoProgramTotal } from '../src/provider/local/materials/program';
import { dayStartMs } from '../src/rules/centre/work';
import { canPublish, checkFile, statusOf } from '../src/rules/certificates';
import { normalizeClassCode } from '../src/rules/classes';
import { checkGrade, checkPublishAssignment, checkSubmission } from '../src/rules/coursework';
import programList from '../src/rules/curriculum/programs';
import { checkLink } from '../src/rules/family-links';
import { checkMeta, checkPublish } from '../src/rules/materials';
import { checkAttendanceStatus, checkReport, checkSessionLog } from '../src/rules/progress';
import { findConflicts, isMakeup, normalize, startOfWeek } from '../src/rules/schedule';
import { resolve, stdPickable } from '../src/rules/session-content';
import { demoCentre } from './centre';
import { classPlans } from './classes';
import { writeDemo } from './write';

/**
 * Each key appears in the suite's title, and each date serves as today for the whole suite.
 * Sessions are placed around today, so these dates make them cross the ends of weeks, months and a
 * leap February.
 */
const days = {
  'an ordinary Tuesday': '2026-09-22',
  'a Sunday': '2026-12-27',
  "a month's end": '2027-01-31',
  'the first of a month': '2027-03-01',
  'a leap day': '2028-02-29',
};

/** Comes before its class begins, and teaches no lesson of the programme. */
const trialLesson = 'prea04thu';

/**
 * Measures UTF-8 bytes, not characters. Most of the text is Vietnamese, whose accented letters
 * take two or three bytes, so a string length would come out too small.
 */
const kilobytes = (value: unknown): number => Buffer.byteLength(JSON.stringify(value)) / 1024;

describe.each(Object.entries(days))('the demo centre on %s', (_, today) => {
  // Filled by beforeAll, so it is still undefined while the suite is being declared. The helpers
  // below are functions for that reason and may be called just from inside a test.
  let centre: ReturnType<typeof demoCentre>;
  beforeAll(() => {
    centre = demoCentre(today);
  });

  // A collection that does not exist reads as empty. The record is spread after the key, so an id
  // field of its own wins over the key; a test that compares the two must read the collections
  // directly.
  const rows = (collection: string): Unread[] =>
    Object.entries(centre.data.collections[collection] ?? {}).map(([id, row]) => ({ id, ...row }));
  const row = (collection: string, id: unknown): Unread | undefined =>
    rows(collection).find((one) => one.id === id);
  // Without conditions it counts the whole collection. A wanted value of undefined matches a
  // record that lacks the field, so { capacity: undefined } counts the classes with no capacity.
  const count = (collection: string, wanted: Unread = {}): number =>
    rows(collection).filter((one) => Object.entries(wanted).every(([name, value]) => one[name] === value))
      .length;
  // The start of the demo day, not the clock of the machine, so the results do not depend on when
  // the tests run.
  const now = (): number => dayStartMs(today) ?? 0;

  test('has enough of everything, and a store that fits the device', () => {
    // These are lower limits, so adding records does not break the test. Sessions also have an
    // upper limit below: between 250 and 400 are accepted.
    const least = {
      users: 76,
      people: 55,
      programs: 19,
      'programs/P16/sessionStandards': 3,
      'programs/P04/sessionStandards': 3,
      classes: 9,
      sessions: 250,
      attendance: 400,
      attendanceEdits: 3,
      materials: 30,
      campuses: 2,
      rooms: 5,
      staffProfiles: 3,
      siteContent: 4,
      audit: 25,
      progress: 2,
      curriculum: 2,
      'classes/WAY-01/sessionPlans': 2,
      aggSessions: 2,
    };
    // A collection that is missing altogether counts as 0 and is listed here with its required
    // number.
    const missing = Object.entries(least).filter(([collection, number]) => count(collection) < number);
    expect(missing).toEqual([]);
    expect(count('users', { role: 'hv', active: true })).toBeGreaterThanOrEqual(57);
    expect(count('users', { role: 'gv', active: true })).toBeGreaterThanOrEqual(7);
    expect(count('users', { role: 'ph', active: true })).toBeGreaterThanOrEqual(11);
    expect(count('sessions')).toBeLessThanOrEqual(400);
    // Only the records are weighed; the contents of the demo files are kept apart in the centre's
    // assets.
    expect(kilobytes(centre.data.collections)).toBeLessThan(700);
  });

  test('every class agrees with its programme and its timetable', () => {
    for (const { id, programName, done, sched } of rows('classes')) {
      const lessons = demoProgramTotal(programName);
      expect(done, text(id)).toBeLessThanOrEqual(lessons);
      // Classes that no longer meet, or not yet, have no timetable.
      if (!sched) continue;
      // The trial lesson would add an entry that is no lesson of the programme, so it is left out
      // of both counts below.
      const own = rows('sessions').filter((one) => one.classId === id && one.id !== trialLesson);
      // Make-ups are left out, while a cancelled original stays in. That lets the numbers run 1,
      // 2, 3 without a repeat, provided the sessions are stored in lesson order.
      const planned = own.filter((one) => !one.makeupOf).map((one) => one.contentSessionNo);
      // Here make-ups do count and cancelled sessions do not, so a cancelled lesson counts once,
      // when its make-up has been held. Today's sessions are not yet held. ISO dates compare
      // correctly as plain strings.
      const held = own.filter((one) => text(one.date) < today && one.status !== 'cancelled');
      // The id stands on both sides so that a failure shows which class it concerns. A class whose
      // course sets planned to 3 must have lessons 1, 2 and 3; without that setting it must have
      // all lessons of the programme.
      expect({ id, planned, done }).toEqual({
        id,
        planned: Array.from(
          { length: classPlans[text(id)]?.course?.planned ?? lessons },
          (_, index) => index + 1,
        ),
        done: held.length,
      });
    }
  });

  test('shows every state that a screen tells apart', () => {
    const past = (one: Unread) => text(one.date) < today && one.status !== 'cancelled';
    const logged = new Set(rows('sessionLogs').map((log) => log.sessionId));
    // Reserved, moved and withdrawn enrolments do not take a seat, so a class is full when its
    // active ones equal its capacity.
    const liveSeats = (id: unknown) => count('enrollments', { classId: id, status: 'active' });
    // The link is stored on the make-up, so it has to be searched for from the side of the
    // cancelled lesson.
    const makeupOf = (one: Unread) => rows('sessions').find((other) => other.makeupOf === one.id);
    // A make-up can itself be cancelled. It is excluded here, or it would be counted as another
    // cancelled lesson.
    const cancelled = rows('sessions').filter((one) => one.status === 'cancelled' && !isMakeup(one));
    // A grade is stored under the id of its submission, so a missing grade is found by the same
    // id.
    const ungraded = rows('submissions').filter((one) => !row('grades', one.id));
    // Duplicates are removed and the rest sorted, so the order of records does not matter. A
    // status that appears or disappears does break the comparison.
    const states = (collection: string) =>
      [...new Set(rows(collection).map((one) => text(one.status)))].sort();

    // One large comparison shows all differences at once. Of the five cancelled lessons, three
    // have a make-up ahead or held, one has a make-up that was cancelled too, and one has none;
    // sort puts that undefined last. An assignment counts as due when its deadline lies more than
    // a day (86,400,000 ms) after the start of today. Certificates whose id contains a slash are
    // dropped before their status is worked out.
    expect({
      classes: states('classes'),
      full: rows('classes').filter((one) => one.capacity === liveSeats(one.id)).length,
      withoutCapacity: count('classes', { capacity: undefined }),
      openWithoutTeacher: rows('classes').filter(
        (one) => one.status === 'open' && !list(one.staffUids).length,
      ).length,
      ofDemoTeacher: rows('classes').filter((one) => list(one.staffUids).includes('demo-gv')).length,
      enrollments: states('enrollments'),
      cancelledWithMakeup: cancelled.map((one) => makeupOf(one)?.status).sort(),
      withoutRoom: count('sessions', { room: '' }),
      textTimeOnly: count('sessions', { startMin: undefined }),
      pastWithoutLog: rows('sessions').filter((one) => past(one) && !logged.has(one.id)).length,
      substituted: rows('sessions').filter(
        (one) =>
          one.staffUid === 'demo-gv' && !list(row('classes', one.classId)?.staffUids).includes('demo-gv'),
      ).length,
      assignments: states('assignments'),
      overdue: rows('assignments').some((one) => one.published && Number(one.dueAtMs) < now()),
      due: rows('assignments').some((one) => one.published && Number(one.dueAtMs) > now() + 86_400_000),
      handedInTwice: count('submissions', { version: 2 }),
      ungraded: ungraded.length >= 11,
      grades: states('grades'),
      gradesOfOldVersion: rows('grades').filter(
        (one) => Number(one.version) < Number(row('submissions', one.id)?.version),
      ).length,
      reports: states('progressReports'),
      periods: new Set(rows('progressReports').map((one) => one.periodKey)).size,
      materialKinds: new Set(rows('materials').map((one) => one.kind)).size,
      certificates: rows('certificates')
        .filter((one) => !text(one.id).includes('/'))
        .map(statusOf)
        .sort(),
      familyLinks: states('familyLinks'),
      contacts: count('familyLinks', { kind: 'contact' }),
      closedRooms: count('rooms', { status: 'inactive' }),
      archivedPeople: count('people', { archived: true }),
    }).toEqual({
      classes: ['closed', 'completed', 'draft', 'open', 'paused', 'recruiting', 'studying'],
      full: 1,
      withoutCapacity: 1,
      openWithoutTeacher: 1,
      ofDemoTeacher: 2,
      enrollments: ['active', 'moved', 'reserved', 'withdrawn'],
      cancelledWithMakeup: ['cancelled', 'scheduled', 'scheduled', 'scheduled', undefined],
      withoutRoom: 1,
      textTimeOnly: 2,
      pastWithoutLog: 2,
      substituted: 1,
      assignments: ['draft', 'published'],
      overdue: true,
      due: true,
      handedInTwice: 1,
      ungraded: true,
      grades: ['draft', 'published'],
      gradesOfOldVersion: 1,
      reports: ['draft', 'published'],
      periods: 2,
      materialKinds: 7,
      certificates: ['draft', 'legacy', 'published', 'published', 'revoked'],
      familyLinks: ['active', 'pending'],
      contacts: 1,
      closedRooms: 1,
      archivedPeople: 1,
    });
  });

  test('gives every demo account a session today and one to come', () => {
    // The teacher is found on the session itself. A learner is found through the enrolment, whose
    // id joins class and uid, and it must be active: a class the learner has left does not count.
    const ofAccount = {
      'demo-gv': (one: Unread) => one.staffUid === 'demo-gv',
      'demo-hv-a': (one: Unread) => row('enrollments', `${one.classId}_demo-hv-a`)?.status === 'active',
      'demo-hv-b': (one: Unread) => row('enrollments', `${one.classId}_demo-hv-b`)?.status === 'active',
    };
    for (const [account, belongs] of Object.entries(ofAccount)) {
      const dates = rows('sessions')
        .filter((one) => one.status === 'scheduled' && belongs(one))
        .map((one) => text(one.date));
      // The account is part of the compared value so that a failure names it. The two flags stand
      // for a session today and one on a later date.
      expect([account, dates.includes(today), dates.some((date) => date > today)]).toEqual([
        account,
        true,
        true,
      ]);
    }
    // The parent has no sessions of its own. It is covered through its two children, whose
    // sessions were checked above; their order here is the order of the stored links.
    const children = rows('familyLinks').filter((link) => link.parentUid === 'demo-ph');
    expect(children.map(({ studentUid, status }) => [studentUid, status])).toEqual([
      ['demo-hv-a', 'active'],
      ['demo-hv-b', 'active'],
    ]);
  });

  test('fills its week: a lesson on every day, every open room in use, a cancelled lesson beside its make-up', () => {
    const monday = startOfWeek(today);
    // Two dates belong to the same week when their weeks start on the same day. When today is a
    // Sunday, the rest of the week is already past.
    const week = rows('sessions').filter(({ date }) => startOfWeek(text(date)) === monday);
    const held = week.filter(({ status }) => status === 'scheduled');
    // Empty values are dropped, or a session without a room would count as one more room.
    const distinct = (name: string) => new Set(held.map((one) => one[name]).filter(Boolean)).size;
    // The days include cancelled sessions, the rooms do not. For madeUp, the cancelled lesson and
    // its scheduled make-up must both fall in this week, not merely exist.
    expect({
      days: new Set(week.map(({ date }) => date)).size,
      rooms: distinct('roomId'),
      madeUp: held.some(({ makeupOf }) => week.some(({ id }) => id === makeupOf)),
    }).toEqual({ days: 7, rooms: count('rooms', { status: 'active' }), madeUp: true });
    expect(held.length).toBeGreaterThanOrEqual(12);
  });

  test('refers to nobody and nothing that is not there', () => {
    // Maps a field name to the collections where its id may be found; studentUid, for one, may
    // point to a user or a person. Fields not named here go unchecked, so a new kind of reference
    // has to be added.
    const targets: Readonly<Record<string, readonly string[]>> = {
      uid: ['users'],
      byUid: ['users'],
      staffUid: ['users'],
      staffUids: ['users'],
      studentUids: ['users'],
      authUid: ['users'],
      createdBy: ['users'],
      parentUid: ['users'],
      selectedStudentUid: ['users'],
      studentUid: ['users', 'people'],
      personId: ['people'],
      parentPersonId: ['people'],
      studentPersonId: ['people'],
      classId: ['classes'],
      fromClassId: ['classes'],
      toClassId: ['classes'],
      classes: ['classes'],
      programId: ['programs'],
      programIds: ['programs'],
      programs: ['programs'],
      roomId: ['rooms'],
      campusId: ['campuses'],
      makeupOf: ['sessions'],
      makeupBy: ['sessions'],
      assignmentId: ['assignments'],
      materialId: ['materials'],
      attendanceId: ['attendance'],
      certId: ['certificates'],
      contentId: ['siteContent'],
      storagePath: ['demoFiles'],
      filePath: ['demoFiles'],
    };
    const { collections } = centre.data;
    // Looks at own keys, so an id that happens to equal an inherited name such as "constructor" is
    // not taken as found.
    const known = (collection: string, id: string) => Object.hasOwn(collections[collection] ?? {}, id);
    const lost = Object.keys(collections).flatMap((collection) =>
      rows(collection).flatMap((one) =>
        Object.entries(one).flatMap(([name, value]) => {
          const wanted = Object.hasOwn(targets, name) ? targets[name] : undefined;
          // Wrapping and flattening lets a single id and a list of ids take the same path. Empty
          // values are dropped, since an optional reference may be left blank.
          const ids = [value].flat().map(text).filter(Boolean);
          // One match among the allowed collections is enough. Only the top-level fields of a
          // record are looked at, so ids nested in staffLinks are not covered here; the standards'
          // links are resolved in a later test.
          return ids
            .filter((id) => wanted && !wanted.some((target) => known(target, id)))
            .map((id) => `${collection}/${one.id}: ${name} ${id}`);
        }),
      ),
    );
    // sessionId is absent from the table because it has two meanings. In standards and plans it is
    // a lesson id like "P16_demo_8", and only in records such as these is it the id of a timetable
    // session.
    const lostSessions = ['attendance', 'sessionLogs'].flatMap((collection) =>
      rows(collection).filter((one) => !known('sessions', text(one.sessionId))),
    );
    // These records are keyed by session id, so it is the key that must exist.
    const lostPrivate = Object.keys(collections.sessionPrivate ?? {}).filter((id) => !known('sessions', id));
    // An account must have a user record under its uid that repeats both uid and name.
    const lostAccounts = centre.data.accounts.filter(
      ({ uid, name }) => row('users', uid)?.name !== name || row('users', uid)?.uid !== uid,
    );
    expect([lost, lostSessions, lostPrivate, lostAccounts]).toEqual([[], [], [], []]);
  });

  test('keeps each record under its own id, in a form that the rules recognise', () => {
    const { collections } = centre.data;
    // Works on the raw entries, because rows would let the record's own id hide the key.
    const faults = Object.entries(collections).flatMap(([collection, records]) =>
      Object.entries(records).filter(([key, record]) => {
        const { id, code, uid } = fields(record);
        // Classes identify themselves by code and users by uid. A record that carries no such
        // field passes, as it has nothing that could contradict its key.
        const own = collection === 'classes' ? code : collection === 'users' ? uid : id;
        return own !== undefined && own !== key;
      }),
    );
    expect(faults).toEqual([]);
    const ids = [...Object.keys(collections.users ?? {}), ...Object.keys(collections.people ?? {})];
    // Underscores are excluded because one joins class and person in an enrolment id.
    expect(ids.filter((id) => !/^[A-Za-z0-9-]+$/.test(id))).toEqual([]);
    // A class id must already be in normal form, so that normalising it changes nothing.
    expect(rows('classes').filter(({ id }) => normalizeClassCode(id) !== id)).toEqual([]);
    expect(rows('classes').filter((one) => 'name' in one || 'title' in one)).toEqual([]);
    // An enrolment belongs to an account or to a person without one, never both. Class A3-02 with
    // uid demo-hv-a would have to be stored as "A3-02_demo-hv-a".
    expect(
      rows('enrollments').filter(
        ({ id, classId, uid, personId }) =>
          id !== `${classId}_${uid || personId}` || Boolean(uid && personId),
      ),
    ).toEqual([]);
    const makeups = new Set(
      rows('sessions')
        .filter(isMakeup)
        .map(({ id }) => id),
    );
    // isMakeupRecord judges from the attendance record alone. Its answer must agree with the
    // session the record points to, in both directions.
    const misread = rows('attendance').filter((one) => isMakeupRecord(one) !== makeups.has(one.sessionId));
    // Four make-ups fit the five cancelled lessons counted earlier, one of which has none. The
    // number also guards against an empty set, with which the comparison would prove little.
    expect([makeups.size, misread]).toEqual([4, []]);
  });

  test('passes the checks that its screens run', () => {
    // An accepted record contributes null and a refused one its reason, so whatever is left after
    // filtering is a fault. A check that signals success differently has to be converted to this
    // form first, as several below are.
    const refusals = [
      ...rows('materials').map((one) => checkMeta(one, programList)),
      ...rows('materials').map((one) => (one.published ? checkPublish(one) : null)),
      ...rows('assignments').map((one) => (one.published ? checkPublishAssignment(one) : null)),
      ...['submissions', 'submissionVersions'].flatMap((name) =>
        rows(name).map((one) =>
          checkSubmission(one, one.fileName ? { name: one.fileName, size: one.fileSize } : null),
        ),
      ),
      ...rows('grades').map((one) => checkGrade(one, row('assignments', one.assignmentId)?.maxScore)),
      ...rows('progressReports').map((one) => checkReport(one)),
      ...rows('sessionLogs').map((one) => checkSessionLog(one)),
      ...rows('attendance').map((one) => checkAttendanceStatus(one.status)),
      ...rows('sessions').map((one) => {
        // A slot such as "18:00–19:30" is split at the en dash, not a hyphen. An empty slot leaves
        // no parts, and the defaults then take the session's own start and end.
        const [start = one.start, end = one.end] = text(one.slot).split('–').filter(Boolean);
        // Sessions without startMin hold their time as text alone, and the test of states expects
        // two of them. They are exempt from normalize.
        const old = one.startMin === undefined;
        return old ? null : normalize({ ...one, start, end }).reason || null;
      }),
      ...rows('certificates').map((one) => {
        // Here the sense is reversed: a certificate without a file must be refused for publishing,
        // so an ok from canPublish is the fault.
        if (!one.fileVersion) return canPublish(one).ok ? 'published without a file' : null;
        const check = checkFile({ contentType: one.contentType, size: one.fileSize });
        return check.ok ? null : check.reason;
      }),
      ...rows('familyLinks').map((link) => {
        // An account goes before a person, and the prefix tells which it is: "u:demo-ph" leads the
        // lookup below to users, a "p:" reference to people.
        const parent = link.parentUid ? `u:${link.parentUid}` : `p:${link.parentPersonId}`;
        const learner = link.studentUid ? `u:${link.studentUid}` : `p:${link.studentPersonId}`;
        // Stands in for the database. Users state their role and people their kind, so the first
        // one present is used; an id that is not found gives found as false and an empty kind.
        const check = checkLink(parent, learner, ({ kind, id }) => {
          const found = row(kind === 'u' ? 'users' : 'people', id);
          return {
            found: Boolean(found),
            kind: text(found?.role ?? found?.kind),
            active: found?.active === true,
            archived: found?.archived === true,
          };
        });
        // Passing the check is not enough: the id it derives from the two sides must also be the
        // one the link is stored under.
        return check.ok && check.id === link.id ? null : `${link.id}: ${check.reason}`;
      }),
      ...['P16', 'P04'].flatMap((programId) =>
        rows(`programs/${programId}/sessionStandards`).map((standard) => {
          const links = list(standard.staffLinks).map((link) => row('materials', fields(link).materialId));
          // A standard without links passes, since every is true for an empty list. A link to a
          // material that does not exist reaches stdPickable as undefined.
          return links.every((material) => stdPickable(material, programId))
            ? null
            : `${standard.id}: source`;
        }),
      ),
    ];
    expect(refusals.filter(Boolean)).toEqual([]);
    // With a standard and no plan for the class, the standard must be the source of the content.
    const std = row('programs/P16/sessionStandards', 'P16_demo_8');
    expect(resolve({ std }).source).toBe('standard');
  });

  test('has one clash in its timetable, today, and nothing that is already past but lies ahead', () => {
    const sessions = rows('sessions').filter(({ status }) => status !== 'cancelled');
    // Compares a session just with those after it, so a pair is reported once: three sessions give
    // the pairs 1-2, 1-3 and 2-3.
    const clashes = sessions.flatMap((one, index) =>
      findConflicts(one, sessions.slice(index + 1)).map((clash) => [one.date, one.id, clash.id, clash.kind]),
    );
    // The clash is over the room alone ("phòng"); a shared teacher or class would add another
    // kind. Which session comes first follows from the order in which they are stored.
    expect(clashes).toEqual([[today, 'a302s03', 'prea04thu', ['phòng']]]);

    // Any field ending in Ms, or named exactly "at", is taken as a moment that has already
    // happened. dueAtMs, fromMs and toMs may lie ahead and are exempt. Values that are not numbers
    // become NaN and never compare as later.
    const instants = Object.keys(centre.data.collections).flatMap((collection) =>
      rows(collection).flatMap((one) =>
        Object.entries(one).flatMap(([name, value]) =>
          /Ms$|^at$/.test(name) && !/^(dueAt|from|to)Ms$/.test(name) && Number(value) > now()
            ? [`${collection}/${one.id}: ${name}`]
            : [],
        ),
      ),
    );
    expect(instants).toEqual([]);
  });

  test('describes its files as they are', () => {
    const { files, collections } = centre.data;
    const described = Object.entries(files).map(([path, entry]) => {
      // A missing asset is read as zero bytes, so its size and digest then fail to match the
      // description.
      const bytes = centre.assets.get(entry.assetPath) ?? Buffer.alloc(0);
      const sha256 = createHash('sha256').update(bytes).digest('hex');
      const { assetPath, ...description } = entry;
      // Name and mime are compared with themselves, so for them the check is that they are present
      // in the expected shape. Size and digest are computed from the bytes, and any extra field
      // fails.
      expect(description).toEqual({
        name: entry.name,
        mime: entry.mime,
        size: bytes.length,
        sha256,
        local: false,
      });
      // The stored collection repeats the description without assetPath, which is why that was
      // split off.
      expect(collections.demoFiles?.[path]).toEqual(description);
      // The asset's name begins with the first 16 hex digits of its digest, so changed contents
      // require a new name.
      expect(assetPath).toMatch(new RegExp(`^demo-files/${sha256.slice(0, 16)}-[a-z0-9-]+\\.(txt|pdf|mp3)$`));
      return path;
    });
    const owners = ['materials', 'certificates', 'submissions', 'submissionVersions'].flatMap(rows);
    const owned = owners.flatMap((one) => {
      const path = text(one.storagePath || one.filePath);
      const entry = files[path];
      // Records without a file, such as a submission of plain text, are skipped. A path that leads
      // nowhere is skipped too and is caught by the test of references.
      if (!path || !entry) return [];
      expect([one.fileName, one.fileSize, one.contentType]).toEqual([entry.name, entry.size, entry.mime]);
      // The digest is optional on the owner, but if it is there it must be the file's.
      expect([undefined, entry.sha256]).toContain(one.sha256);
      return [path];
    });
    // Equal sorted lists mean that a file has exactly one owner: an unused file would be missing
    // on the left, and a shared one would appear there twice.
    expect(owned.sort()).toEqual(described.sort());
  });

  test('repeats nobody and no sentence where people read many side by side', () => {
    const sentences = {
      users: ['name', 'email', 'phone'],
      people: ['name', 'phone'],
      sessionLogs: ['taught', 'homework', 'generalNote', 'nextWork'],
      attendance: ['note'],
      submissions: ['text'],
      grades: ['comment'],
      progressReports: ['strengths', 'improve', 'suggest'],
      materials: ['title', 'description'],
      assignments: ['title', 'instructions'],
    };
    const repeated = Object.entries(sentences).flatMap(([collection, names]) =>
      names.flatMap((name) => {
        const said = rows(collection)
          .map((one) => text(one[name]))
          .filter(Boolean);
        // indexOf finds the first occurrence, so a value at a later position is a repeat. In a, b,
        // a the last one is returned. Comparison stays within one field of one collection.
        return said.filter((sentence, index) => said.indexOf(sentence) !== index);
      }),
    );
    expect(repeated).toEqual([]);
  });
});

test('the same day gives the same bytes', () => {
  const folders = [1, 2].map(() => mkdtempSync(join(tmpdir(), 'quilo-demo-')));
  const written = folders.map((folder) => {
    writeDemo(folder, '2028-02-29');
    // The recursive listing includes folders, which cannot be read as files.
    const names = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) =>
      entry.isFile(),
    );
    // The key is the bare file name, so the two runs can be compared although their folders
    // differ. Names must therefore be unique across subfolders.
    const contents = names.map(({ parentPath, name }) => [
      name,
      readFileSync(join(parentPath, name), 'utf8'),
    ]);
    // The contents are already in memory, so the folder can go before anything is compared.
    rmSync(folder, { recursive: true });
    return Object.fromEntries(contents);
  });
  const [first = {}, second] = written;
  expect(first).toEqual(second);

  const data = JSON.parse(first['demo-data.json']);
  // The demo day starts at midnight in a zone seven hours ahead of UTC, which is 17:00 UTC on the
  // day before.
  expect([data.schemaVersion, data.mode, data.generatedAt]).toEqual([
    2,
    'offline-demo',
    '2028-02-28T17:00:00.000Z',
  ]);
  expect(data.accounts.map(({ uid, role }: Unread) => [uid, role])).toEqual([
    ['demo-admin', 'admin'],
    ['demo-gv', 'gv'],
    ['demo-hv-a', 'hv'],
    ['demo-hv-b', 'hv'],
    ['demo-ph', 'ph'],
  ]);
  // The set reduces the lengths to their distinct values, so this holds only if all passwords have
  // the same length.
  expect(new Set(data.accounts.map(({ password }: Unread) => text(password).length))).toEqual(new Set([14]));
  expect(JSON.parse(first['demo-seed.json']).people.length).toBeGreaterThanOrEqual(55);
});
