/*
 * Builds a `Core` over a small fixed school and a device held in memory, so that provider code can
 * run without browser storage. `demoData` supplies the accounts, one packaged file's description
 * and the collections; `memoryEnvironment` supplies storage, clock and random source;
 * `fixtureCore` joins the two and can sign an account in. The environment's maps, its `full` flag
 * and its clock stay in the test's hands, which can read or change them while the core is in use.
 * Small row builders derive keys from ids, so an id that changes must change in every collection
 * that mentions it.
 */
import type { Unread } from '../../common/record';
import type { Role } from '../../records';
import { Core } from './core';
import type { Environment } from './environment';

/** Tuesday, 22 September 2026, 10:00 in Vietnam. */
export const fixtureNow = Date.UTC(2026, 8, 22, 3);

export interface MemoryEnvironment extends Environment {
  /**
   * What `device` has written, by key. A test can fill it beforehand or look into it afterwards.
   */
  readonly texts: Map<string, string>;
  /**
   * What `files` has written, by storage path; kept apart from `packaged`, which `fetchFile`
   * serves.
   */
  readonly bytes: Map<string, Blob>;
  /** Object URLs that nobody has revoked. */
  readonly openUrls: Map<string, Blob>;
  /**
   * The states passed to `announce`, oldest first.
   */
  readonly announced: unknown[];
  /** Packaged files by their address. */
  readonly packaged: Map<string, Blob>;
  /** Set it and the device refuses every write. */
  full: boolean;
  /** What the clock says; tests move it. */
  clock: number;
}

/** A device in memory with a clock and a random source that give the same in every run. */
export function memoryEnvironment(): MemoryEnvironment {
  // Both counters belong to one environment, so its first object URL is `blob:1` whatever other
  // tests have done.
  let drawn = 0;
  let urls = 0;
  // Looks at `full` on each call, so a test can fill the device halfway through. It throws a plain
  // `Error` with the name as its message, not a `DOMException`.
  const room = () => {
    if (environment.full) throw new Error('QuotaExceededError');
  };
  // The methods reach their state through this constant, not through `this`, so they still work
  // when taken out, as in `const { files } = core.environment`. A spread copy shares the maps, but
  // `full` and `clock` are read from this object: setting them on the copy changes nothing.
  const environment: MemoryEnvironment = {
    texts: new Map(),
    bytes: new Map(),
    openUrls: new Map(),
    announced: [],
    packaged: new Map([['/demo-files/greetings.txt', new Blob(['Hello!'], { type: 'text/plain' })]]),
    full: false,
    clock: fixtureNow,
    device: {
      // An absent key gives null, as in web storage, while a stored empty string stays an empty
      // string.
      read: (key) => environment.texts.get(key) ?? null,
      write(key, value) {
        room();
        environment.texts.set(key, value);
      },
      // On a full device a removal fails too, unlike the removal of a file below.
      remove(key) {
        room();
        environment.texts.delete(key);
      },
    },
    files: {
      read: async (path) => environment.bytes.get(path),
      async write(path, bytes) {
        room();
        environment.bytes.set(path, bytes);
      },
      // Doesn't ask for room, so `keepWithFile` can still take the bytes away when its commit has
      // failed on a full device.
      async remove(path) {
        environment.bytes.delete(path);
      },
    },
    // The address must match exactly, leading slash included. The shipped description says
    // `demo-files/greetings.txt`; `readFileBytes` puts the slash in front, which gives the key in
    // `packaged`.
    async fetchFile(address) {
      const blob = environment.packaged.get(address);
      if (!blob) throw new Error('Không đọc được tệp demo.');
      return blob;
    },
    urls: {
      // The number goes up with each URL and is not reused after `revoke`, so an old address can't
      // come to mean a new blob.
      create(blob) {
        urls += 1;
        environment.openUrls.set(`blob:${urls}`, blob);
        return `blob:${urls}`;
      },
      revoke: (url) => void environment.openUrls.delete(url),
    },
    rules: globalThis,
    now: () => environment.clock,
    // Stays from 0 up to but not including 1, like `Math.random`. The first draws are about 0.618,
    // 0.236 (1.236 less 1) and 0.854, so neighbouring draws differ and ids made from them don't
    // collide at once.
    random() {
      drawn += 1;
      return (drawn * 0.618_034) % 1;
    },
    announce: (state) => void environment.announced.push(state),
  };
  return environment;
}

/** An offline core over the small centre, with this account signed in; operations are for the caller to add. */
export function fixtureCore(uid?: string, environment = memoryEnvironment()): Core {
  // The data is built anew for each core, so changes in one test don't reach the next. Two calls
  // with the same environment give two cores over one device, which lets a test play a second page
  // or a reload.
  const core = new Core(demoData(), environment, { storeKey: 'store', accountKey: 'account' });
  if (uid) signInFixture(core, uid);
  return core;
}

/**
 * Puts the user straight into the state, with no password asked. It can be called again on the
 * same core to change users halfway through a test.
 */
export function signInFixture(core: Core, uid: string): void {
  const account = accounts.find((row) => row.uid === uid);
  // `gv-hai` and `hv-chi` end here as well: they have a user document but no account.
  if (!account) throw new Error(`The fixture has no account ${uid}`);
  // The account comes last, so its role, name and email win over the document's, and the password
  // is left out of the state. A missing document would add nothing to the spread.
  const { password: _, ...user } = { ...core.doc('users', uid), ...account };
  // Files opened for the previous user must not stay open for the next one.
  core.dropOpenFiles();
  core.state = { ...core.state, status: 'signed', user };
}

const password = 'mat-khau-mau-1';

const account = (uid: string, role: Role, name: string) => ({
  uid,
  email: `${uid}@quilo.example`,
  password,
  role,
  name,
});

const accounts = [
  account('demo-admin', 'admin', 'Đỗ Minh Quản'),
  account('demo-gv', 'gv', 'Lê Thu Giang'),
  account('demo-hv-a', 'hv', 'Trần An'),
  account('demo-hv-b', 'hv', 'Trần Bình'),
  account('demo-ph', 'ph', 'Trần Văn Phú'),
];

/**
 * A centre of two classes. `WAY-01` is taught by demo-gv; both learner accounts and a person without an account learn
 * there. `KID-01` is another teacher's, who took it over from demo-gv; demo-hv-b learns there too.
 */
export function demoData(): Unread {
  // Account rows are copied because the list is shared by the whole module. The single entry in
  // `files` has the `storagePath` of `m-greetings` as its key; the other uploads have paths
  // without a description, so `readFileBytes` refuses them until a test adds one.
  return {
    schemaVersion: 2,
    mode: 'offline-demo',
    generatedAt: new Date(fixtureNow).toISOString(),
    accounts: accounts.map((row) => ({ ...row })),
    files: {
      'materials/m-greetings': {
        assetPath: 'demo-files/greetings.txt',
        name: 'greetings.txt',
        mime: 'text/plain',
      },
    },
    collections: collections(),
  };
}

/**
 * Like the builders below, gives an object with the id as key, ready to be spread into a
 * collection. `more` comes last and can replace a default.
 */
const user = (uid: string, role: Role, name: string, classes: readonly string[], more: Unread = {}) => ({
  [uid]: { role, name, email: `${uid}@quilo.example`, active: true, classes, ...more },
});

const enrolment = (classId: string, uid: string, status: string, personId = '') => {
  // A person without an account is entered under the person's id: an empty uid with `pe-dung`
  // gives `WAY-01_pe-dung`.
  const id = `${classId}_${uid || personId}`;
  return { [id]: { id, classId, uid, personId, status, programId: classId === 'WAY-01' ? 'P16' : 'P04' } };
};

/**
 * Times are minutes after midnight, and a session lasts 90 of them. A start of 1080 gives the end
 * 1170 and the slot `18:00`; 540 gives 630 and `9:00`, as only the minutes are padded.
 */
const session = (id: string, classId: string, date: string, startMin: number, more: Unread = {}) => ({
  [id]: {
    id,
    classId,
    date,
    startMin,
    endMin: startMin + 90,
    slot: `${Math.floor(startMin / 60)}:${String(startMin % 60).padStart(2, '0')}`,
    room: classId === 'WAY-01' ? 'Phòng 101' : 'Phòng 102',
    roomId: classId === 'WAY-01' ? 'room-101' : 'room-102',
    staffUid: classId === 'WAY-01' ? 'demo-gv' : 'gv-hai',
    status: 'scheduled',
    ...more,
  },
});

const attendance = (classId: string, sessionNo: number, studentUid: string, status: string, more: Unread) => {
  // The number of the session is part of the key, as in `WAY-01_1_demo-hv-a`, so a learner has one
  // row per class and session number.
  const id = `${classId}_${sessionNo}_${studentUid}`;
  return { [id]: { id, classId, sessionNo, studentUid, status, note: '', ...more } };
};

/**
 * The defaults describe a published upload that enrolled learners may see. Rows such as `m-draft`
 * and `m-archived` change a single field, so a refusal can be put down to that field.
 */
const material = (id: string, title: string, more: Unread) => ({
  [id]: {
    id,
    title,
    kind: 'worksheet',
    programId: 'P16',
    classId: 'WAY-01',
    sessionNo: 1,
    status: 'published',
    visibility: 'enrolled',
    sourceType: 'upload',
    storagePath: `materials/${id}`,
    fileName: `${id}.txt`,
    contentType: 'text/plain',
    url: '',
    ...more,
  },
});

/**
 * Gives two rows, the certificate and its private part under `/private/meta`. Without a status the
 * field is left out altogether, as in `cert-old`, so that code meets a record that lacks it.
 */
const certificate = (id: string, studentUid: string, status?: string) => ({
  [id]: {
    id,
    studentUid,
    classId: 'WAY-01',
    programId: 'P16',
    title: `Chứng nhận ${id}`,
    filePath: `certificates/${id}/1`,
    fileVersion: 1,
    fileName: `${id}.pdf`,
    contentType: 'application/pdf',
    ...(status && { status }),
  },
  [`${id}/private/meta`]: { history: [], revokeReason: '', createdAtMs: at('2026-09-01') },
});

const link = (studentUid: string, status: string, parentUid = 'demo-ph') => {
  // Parent first, then learner: `demo-ph_demo-hv-a`. Swapping them would give the row another key.
  const id = `${parentUid}_${studentUid}`;
  return { [id]: { id, kind: 'auth', parentUid, studentUid, status, byUid: 'demo-admin' } };
};

/** 08:00 in Vietnam on that day. */
function at(date: string): number {
  // Vietnam is seven hours ahead of UTC, so 01:00Z is 08:00 there, whatever zone the tests run in.
  // The date needs the form `2026-09-15`, or the result is NaN.
  return Date.parse(`${date}T01:00:00Z`);
}

/**
 * Membership is written down three times and must agree: in a user's `classes`, in the class's
 * `studentUids` or `staffUids`, and for learners in `enrollments`. Two rows differ on purpose of
 * the data: `pe-dung` has no uid and so stands only among the enrolments, and `hv-chi` has
 * withdrawn from `WAY-01` and is missing from its list.
 */
function collections(): Unread {
  // Dates are set around `fixtureNow`, 22 September at 10:00: `s-past` has a log, `s-unlogged` is
  // over without one, and `s-today` starts at 18:00 and is still to come. The cancelled session
  // and its makeup name each other and share content number 4. The hand-in is at version 2 while
  // its grade is for version 1, so the newer work is still ungraded.
  return {
    users: {
      ...user('demo-admin', 'admin', 'Đỗ Minh Quản', []),
      ...user('demo-gv', 'gv', 'Lê Thu Giang', ['WAY-01'], { programIds: ['P16'] }),
      ...user('demo-hv-a', 'hv', 'Trần An', ['WAY-01']),
      ...user('demo-hv-b', 'hv', 'Trần Bình', ['WAY-01', 'KID-01']),
      ...user('demo-ph', 'ph', 'Trần Văn Phú', [], { selectedStudentUid: 'demo-hv-a' }),
      ...user('gv-hai', 'gv', 'Phạm Hải', ['KID-01'], { programIds: ['P04'] }),
      ...user('hv-chi', 'hv', 'Nguyễn Chi', ['KID-01']),
    },
    people: {
      'pe-dung': { id: 'pe-dung', kind: 'hv', name: 'Vũ Dung', nameNoMark: 'vu dung', authUid: '' },
      'pe-giang': {
        id: 'pe-giang',
        kind: 'staff',
        name: 'Lê Thu Giang',
        nameNoMark: 'le thu giang',
        authUid: 'demo-gv',
      },
    },
    programs: {
      P16: { id: 'P16', name: 'Way to English (36 BUỔI)' },
      P04: { id: 'P04', name: 'Kids A1 (12 buổi)' },
    },
    classes: {
      'WAY-01': {
        code: 'WAY-01',
        programId: 'P16',
        programName: 'Way to English',
        staffUids: ['demo-gv'],
        studentUids: ['demo-hv-a', 'demo-hv-b'],
        capacity: 4,
        status: 'studying',
      },
      'KID-01': {
        code: 'KID-01',
        programId: 'P04',
        programName: 'Kids A1',
        staffUids: ['gv-hai'],
        formerStaffUids: ['demo-gv'],
        studentUids: ['demo-hv-b', 'hv-chi'],
        status: 'recruiting',
      },
    },
    enrollments: {
      ...enrolment('WAY-01', 'demo-hv-a', 'active'),
      ...enrolment('WAY-01', 'demo-hv-b', 'active'),
      ...enrolment('WAY-01', '', 'active', 'pe-dung'),
      ...enrolment('WAY-01', 'hv-chi', 'withdrawn'),
      ...enrolment('KID-01', 'demo-hv-b', 'active'),
      ...enrolment('KID-01', 'hv-chi', 'active'),
    },
    sessions: {
      ...session('s-past', 'WAY-01', '2026-09-15', 1080, { contentSessionNo: 1 }),
      ...session('s-unlogged', 'WAY-01', '2026-09-18', 1080, { contentSessionNo: 2 }),
      ...session('s-today', 'WAY-01', '2026-09-22', 1080, { contentSessionNo: 3 }),
      ...session('s-next', 'WAY-01', '2026-09-29', 1080, { contentSessionNo: 5 }),
      ...session('s-cancelled', 'WAY-01', '2026-09-25', 1080, {
        contentSessionNo: 4,
        status: 'cancelled',
        makeupBy: 'makeup1',
      }),
      ...session('makeup1', 'WAY-01', '2026-09-26', 540, {
        contentSessionNo: 4,
        kind: 'makeup',
        makeupOf: 's-cancelled',
      }),
      ...session('k-today', 'KID-01', '2026-09-22', 1080),
      // Older records hold the hour as text.
      'k-old': { classId: 'KID-01', date: '2026-09-08', start: '8:30', end: '10:00', status: 'scheduled' },
    },
    attendance: {
      ...attendance('WAY-01', 1, 'demo-hv-a', 'Có mặt', { sessionId: 's-past', atMs: at('2026-09-15') }),
      ...attendance('WAY-01', 1, 'demo-hv-b', 'Vắng', { sessionId: 's-past', atMs: at('2026-09-15') }),
      ...attendance('KID-01', 1, 'hv-chi', 'Đi muộn', { atMs: at('2026-09-08') }),
    },
    sessionLogs: {
      'WAY-01_1': {
        classId: 'WAY-01',
        sessionNo: 1,
        sessionId: 's-past',
        taught: 'Chào hỏi',
        homework: 'Bài 1',
        byUid: 'demo-gv',
      },
    },
    assignments: {
      'a-letter': {
        title: 'Viết thư',
        classId: 'WAY-01',
        sessionNo: 1,
        materialId: 'm-greetings',
        maxScore: 10,
        dueAtMs: at('2026-09-24'),
        status: 'published',
        publishedAtMs: at('2026-09-15'),
      },
      'a-draft': { title: 'Bài nháp', classId: 'WAY-01', materialId: '', maxScore: 10, status: 'draft' },
    },
    submissions: {
      'a-letter_demo-hv-a': {
        assignmentId: 'a-letter',
        classId: 'WAY-01',
        studentUid: 'demo-hv-a',
        text: 'Dear Lan',
        version: 2,
        status: 'submitted',
        submittedAtMs: at('2026-09-18'),
      },
    },
    submissionVersions: {
      'a-letter_demo-hv-a_v1': {
        assignmentId: 'a-letter',
        classId: 'WAY-01',
        studentUid: 'demo-hv-a',
        text: 'Dear',
        version: 1,
        status: 'submitted',
        submittedAtMs: at('2026-09-17'),
      },
    },
    grades: {
      'a-letter_demo-hv-a': {
        assignmentId: 'a-letter',
        classId: 'WAY-01',
        studentUid: 'demo-hv-a',
        version: 1,
        score: 7,
        comment: 'Viết thêm',
        status: 'published',
        publishedAtMs: at('2026-09-17'),
      },
    },
    progressReports: {
      'pr_WAY-01_demo-hv-a_2026-08': {
        classId: 'WAY-01',
        studentUid: 'demo-hv-a',
        periodKey: '2026-08',
        strengths: 'Phát âm',
        status: 'published',
        publishedAtMs: at('2026-09-01'),
      },
      'pr_WAY-01_demo-hv-b_2026-08': {
        classId: 'WAY-01',
        studentUid: 'demo-hv-b',
        periodKey: '2026-08',
        status: 'draft',
      },
    },
    materials: {
      ...material('m-greetings', 'Chào hỏi', { fileName: 'greetings.txt' }),
      ...material('m-answers', 'Đáp án', { kind: 'answerKey', visibility: 'teacher' }),
      ...material('m-draft', 'Bản nháp', { status: 'draft' }),
      ...material('m-archived', 'Đã cất', { archived: true }),
      ...material('m-link', 'Video', {
        classId: '',
        sessionNo: null,
        sourceType: 'url',
        url: 'https://example.com/video',
        storagePath: '',
      }),
    },
    certificates: {
      ...certificate('cert-a', 'demo-hv-a', 'published'),
      ...certificate('cert-old', 'demo-hv-b'),
      ...certificate('cert-draft', 'demo-hv-a', 'draft'),
      ...certificate('cert-revoked', 'demo-hv-b', 'revoked'),
    },
    familyLinks: {
      ...link('demo-hv-a', 'active'),
      ...link('demo-hv-b', 'active'),
      ...link('hv-chi', 'pending'),
    },
    campuses: {
      'campus-1': { code: 'CS1', codeKey: 'cs1', name: 'Cơ sở Một', nameKey: 'co so mot', status: 'active' },
    },
    rooms: {
      'room-101': { code: 'P101', name: 'Phòng 101', campusId: 'campus-1', status: 'active' },
      'room-102': { code: 'P102', name: 'Phòng 102', campusId: 'campus-1', status: 'active' },
      'room-closed': { code: 'P103', name: 'Phòng 103', campusId: 'campus-1', status: 'inactive' },
    },
    staffProfiles: {
      'demo-gv': { staffCode: 'GV01', codeKey: 'gv01', title: 'Giáo viên', programs: ['P16'] },
    },
    siteContent: {
      facts__public: { type: 'facts', key: 'public', status: 'published', data: { phone: '0900000000' } },
      news__draft: { type: 'news', key: 'draft', status: 'draft', data: {} },
    },
    audit: {
      'log-1': { action: 'class.create', byUid: 'demo-admin', atMs: at('2026-09-01') },
      'log-2': { action: 'user.role', byUid: 'demo-admin', atMs: at('2026-09-10') },
    },
  };
}
