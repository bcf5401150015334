/*
 * Turns the past sessions of the demo into roll calls, corrections, lesson logs and a count of
 * roll-call rows per session, and works out learners' progress from them. `sessionRecords` first
 * writes one row per past session and active enrolment, then lets the corrections stamp some of
 * those rows, and counts them last. `progressOf` reads the finished attendance together with the
 * timetable. `withSessionsAttended` puts its result back into the enrolments, so it can only run
 * after the roll calls exist.
 */
import type {
  Attendance,
  AttendanceCode,
  ClassRecord,
  Enrollment,
  Session,
  SessionLog,
  User,
} from '../src/records';
import { docKey } from '../src/rules/centre/aggregates';
import { rowSessionKey, STATUS_LABEL, summarizeAttendance } from '../src/rules/progress';
import { attIdFor, logIdFor } from '../src/rules/schedule';
import type { Calendar } from './calendar';
import { lessons } from './lessons';
import { lessonsOf, pastSessions, type StoredSession, sessionStates } from './timetable';

/**
 * The status is the final one, after any correction. A learner without an account is named by
 * person id, such as `cm-hv-002`. An entry with `present` changes nothing but the note.
 */
type Mark = readonly [learner: string, status: AttendanceCode, note: string];

/** By class and session number, whoever was not simply there. */
const marks: Readonly<Record<ClassRecord['code'], Readonly<Record<number, readonly Mark[]>>>> = {
  'WAY-01': {
    1: [['hv-09', 'late', 'Nhầm sang phòng 201.']],
    2: [
      ['hv-05', 'excused', 'Ôn thi giữa kỳ môn Toán.'],
      ['demo-hv-b', 'late', 'Tan đá bóng muộn 10 phút.'],
    ],
    3: [['hv-07', 'absent', '']],
    4: [['hv-02', 'present', 'Đọc thư mẫu rất truyền cảm.']],
    5: [
      ['hv-03', 'late', 'Kẹt xe ở Ngã Tư Sở, vào lớp sau 15 phút.'],
      ['hv-10', 'excused', 'Về quê dự đám cưới.'],
    ],
    6: [['demo-hv-a', 'present', 'Nói đủ 1 phút 40 giây, có ví dụ riêng.']],
    7: [
      ['hv-09', 'absent', ''],
      ['demo-hv-b', 'excused', 'Sốt nhẹ, mẹ nhắn trước giờ học.'],
    ],
    8: [['hv-06', 'late', 'Xe buýt 32 đến chậm.']],
    9: [['hv-08', 'excused', 'Trùng lịch học vẽ, đã xem lại bài ghi.']],
    10: [['hv-01', 'present', 'Giúp Long hoàn thành câu tổng quan.']],
    11: [['hv-05', 'late', '']],
    12: [['hv-07', 'excused', 'Kiểm tra bù vào buổi 13.']],
    13: [['demo-hv-a', 'late', 'Họp đội tuyển Văn, vào lớp lúc chữa phần đọc.']],
    14: [
      ['hv-04', 'excused', 'Đi khám răng.'],
      ['hv-09', 'late', 'Quên sách, quay về lấy.'],
    ],
  },
  'A1-07': {
    1: [['hv-15', 'late', 'Con ngủ dậy muộn.']],
    2: [['hv-20', 'excused', 'Đi tiêm phòng.']],
    4: [['hv-14', 'present', 'Cho bạn mượn bút màu không cần nhắc.']],
    5: [['hv-18', 'absent', '']],
    6: [
      ['hv-11', 'excused', 'Cả nhà đi Đà Nẵng.'],
      ['hv-12', 'late', 'Mưa to, ba đưa đến sau giờ khởi động.'],
    ],
    8: [['hv-21', 'excused', 'Đau bụng, bà xin cho nghỉ.']],
    9: [['hv-16', 'present', 'Phát âm /b/ đã rõ.']],
    10: [['hv-19', 'late', 'Để quên ảnh ở ô tô.']],
    11: [['hv-13', 'excused', 'Sinh nhật em trai.']],
    13: [['hv-20', 'absent', '']],
    14: [['hv-17', 'excused', 'Ho nhiều, bác sĩ dặn nghỉ.']],
    16: [
      ['hv-12', 'excused', 'Biểu diễn võ ở trường.'],
      ['hv-15', 'present', 'Tự mặc áo mưa và gọi tên từng món.'],
    ],
  },
  'KA-03': {
    1: [['hv-25', 'present', 'Khóc lúc đầu, cuối giờ đã chào cô.']],
    2: [['cm-hv-002', 'excused', 'Mọc răng, hơi sốt.']],
    3: [['hv-27', 'late', 'Chờ đi cùng chị.']],
    5: [['hv-24', 'excused', 'Về ngoại ở Nam Định.']],
    6: [['hv-22', 'late', 'Ba tìm chỗ gửi xe.']],
    7: [
      ['hv-23', 'excused', 'Nghi tay chân miệng, nghỉ theo dõi.'],
      ['hv-28', 'excused', 'Nổi ban, đã báo trường mầm non.'],
      ['cm-hv-003', 'absent', ''],
    ],
    9: [['hv-23', 'excused', 'Nghỉ thêm một buổi cho khỏe hẳn.']],
    11: [['cm-hv-001', 'late', 'Không chịu rời khu vui chơi tầng 1.']],
    12: [['hv-26', 'present', 'Bán hàng giỏi nhất "chợ".']],
  },
  'A3-02': {
    1: [['hv-31', 'late', 'Buổi đầu, mẹ tìm nhầm tòa nhà.']],
    2: [['hv-34', 'excused', 'Thi cờ vua cấp phường.']],
  },
  'B5-02': {
    2: [['hv-59', 'late', 'Xe đạp tuột xích.']],
    4: [['hv-61', 'absent', '']],
    5: [['hv-58', 'present', 'Dẫn phần tranh luận của nhóm rất mạch lạc.']],
  },
};

/** What teachers corrected after the roll call, newest last. */
const corrections = [
  { classId: 'WAY-01', no: 7, learner: 'demo-hv-b', before: 'absent', hoursLater: 2 },
  { classId: 'WAY-01', no: 13, learner: 'demo-hv-a', before: 'absent', hoursLater: 1 },
  { classId: 'A1-07', no: 14, learner: 'hv-17', before: 'absent', hoursLater: 15 },
] as const;

/**
 * One correction as the log keeps it. Both statuses are the labels from `STATUS_LABEL`, not the
 * codes used in `marks`.
 */
interface AttendanceEdit extends Pick<Attendance, 'id' | 'classId' | 'sessionNo' | 'studentUid' | 'note'> {
  readonly attendanceId: Attendance['id'];
  readonly prevStatus: string;
  readonly nextStatus: string;
  readonly byUid: string;
  /**
   * The same instant as `atMs`, stored under both names.
   */
  readonly at: number;
  readonly atMs: number;
}

/**
 * How many attendance rows belong to one session; `key` is the session key before `docKey` turns
 * it into the name of the record.
 */
interface SessionCount {
  readonly key: string;
  readonly classId: ClassRecord['code'];
  readonly refs: number;
}

interface SessionRecords {
  readonly attendance: Readonly<Record<Attendance['id'], Attendance>>;
  readonly attendanceEdits: Readonly<Record<string, AttendanceEdit>>;
  readonly sessionLogs: Readonly<Record<SessionLog['id'], SessionLog>>;
  readonly aggSessions: Readonly<Record<string, SessionCount>>;
}

export function sessionRecords(
  calendar: Calendar,
  sessions: Readonly<Record<Session['id'], StoredSession>>,
  enrollments: Readonly<Record<Enrollment['id'], Enrollment>>,
): SessionRecords {
  const past = pastSessions(calendar, sessions);
  // `endMin` counts minutes from midnight in Vietnam, where the offset is +07:00 all year. An
  // `endMin` of 1200 gives 20:00; a session without one is taken to end at 09:45.
  const endOf = (session: StoredSession): number =>
    Date.parse(`${session.date}T00:00:00+07:00`) + (session.endMin ?? 9 * 60 + 45) * 60_000;

  const attendance = past.flatMap((session) => {
    // Membership is taken as it stands now, not as it was on the day of the session: an active
    // learner has a row for each past session of the class, and one who has left has none.
    const roll = Object.values(enrollments).filter(
      (row) => row.classId === session.classId && row.status === 'active',
    );
    // A session without a content number counts as 0. No class has marks under 0, so everybody is
    // present there.
    const no = session.contentSessionNo ?? 0;
    const marked = marks[session.classId]?.[no] ?? [];
    return roll.map((row): Attendance => {
      // An enrolment without an account has an empty `uid`, hence `||` and not `??`. The person id
      // that takes its place must be the one used in `marks`.
      const studentUid = row.uid || row.personId;
      // Whoever has no mark was present, with an empty note.
      const [, status, note] = marked.find(([learner]) => learner === studentUid) ?? ['', 'present', ''];
      // The roll is called one hour before the end, so a class that ends at 20:00 has its rows
      // stamped 19:00.
      const atMs = endOf(session) - 60 * 60_000;
      return {
        id: attIdFor(session.classId, no, studentUid, session),
        classId: session.classId,
        sessionNo: no,
        studentUid,
        status: STATUS_LABEL[status],
        note,
        hw: '',
        sessionId: session.id,
        atMs,
        updatedAtMs: atMs,
        byUid: session.staffUid,
      };
    });
  });
  const rows = new Map(attendance.map((row) => [row.id, row]));

  const edits = corrections.map(({ classId, no, learner, before, hoursLater }, index): AttendanceEdit => {
    // The id is built without the session here, whereas the roll call passed it. A correction
    // therefore needs a session for which both calls give the same id; if no row is found, the
    // build stops.
    const row = rows.get(attIdFor(classId, no, learner));
    if (!row) throw new Error(`No roll call of ${learner} in ${classId}, session ${no}`);
    const at = row.atMs + hoursLater * 3_600_000;
    // Only the time of the last change moves. The status is already the corrected one from
    // `marks`, and `before` survives in the edit alone. Two hours after the roll call is one hour
    // after the end of the class.
    rows.set(row.id, { ...row, updatedAtMs: at });
    return {
      id: `edit-${index + 1}`,
      attendanceId: row.id,
      classId,
      sessionNo: no,
      studentUid: learner,
      prevStatus: STATUS_LABEL[before],
      nextStatus: row.status,
      note: row.note,
      byUid: row.byUid,
      at,
      atMs: at,
    };
  });

  const logs = past.flatMap((session): SessionLog[] => {
    const no = session.contentSessionNo ?? 0;
    // A past session without a written lesson gets no log, so a class can have fewer logs than
    // sessions held.
    const lesson = lessons[session.classId]?.[no];
    if (!lesson) return [];
    // The empty strings before the spread are defaults that a lesson may replace; the fields after
    // it win over whatever the lesson holds.
    return [
      {
        id: logIdFor(session.classId, no, session),
        classId: session.classId,
        sessionNo: no,
        speakingLink: '',
        generalNote: '',
        nextWork: '',
        ...lesson,
        attemptId: `log-${session.id}`,
        sessionId: session.id,
        byUid: session.staffUid,
      },
    ];
  });

  // Runs over the map after the corrections. They replaced rows and added none, so `refs` equals
  // the number of learners on the roll: the first row gives 0 + 1, the tenth 9 + 1.
  const counts = new Map<string, SessionCount>();
  for (const row of rows.values()) {
    const key = rowSessionKey(row);
    counts.set(docKey(key), {
      key,
      classId: row.classId,
      refs: (counts.get(docKey(key))?.refs ?? 0) + 1,
    });
  }
  return {
    attendance: Object.fromEntries(rows),
    attendanceEdits: Object.fromEntries(edits.map((row) => [row.id, row])),
    sessionLogs: Object.fromEntries(logs.map((row) => [row.id, row])),
    aggSessions: Object.fromEntries(counts),
  };
}

/** The cloud shows a learner the `done` of their enrolment in place of the class's. */
export function withSessionsAttended(
  enrolled: Readonly<Record<Enrollment['id'], Enrollment>>,
  attendance: SessionRecords['attendance'],
  sessions: Readonly<Record<Session['id'], StoredSession>>,
): Record<Enrollment['id'], Enrollment> {
  // Learners without an account keep the `done` they came with, since progress is looked up by
  // uid.
  const counted = (row: Enrollment): Enrollment =>
    row.uid ? { ...row, done: progressOf(row.uid, row.classId, attendance, sessions).done } : row;
  return Object.fromEntries(Object.values(enrolled).map((row) => [row.id, counted(row)]));
}

/**
 * Progress in a single class, which is why `classes` has just one element.
 */
interface Progress {
  readonly uid: User['uid'];
  readonly done: number;
  readonly total: number;
  readonly classes: readonly ClassRecord['code'][];
}

/**
 * `done` is whatever `summarizeAttendance` reports as present, so that rule, not this function,
 * decides how a late or excused learner counts. `total` comes from the lessons of the class and
 * does not depend on attendance.
 */
export function progressOf(
  uid: User['uid'],
  classId: ClassRecord['code'],
  attendance: SessionRecords['attendance'],
  sessions: Readonly<Record<Session['id'], StoredSession>>,
): Progress {
  const scope = { studentUid: uid, classId, sessions: sessionStates(sessions) };
  const done = summarizeAttendance(Object.values(attendance), scope).present;
  return { uid, done, total: lessonsOf(classId), classes: [classId] };
}
