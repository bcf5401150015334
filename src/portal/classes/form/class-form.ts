/*
 * Runs the dialog that creates or edits one class, from filling its fields to wording the result.
 * Opening sets the class, clears what the last form had written and then shows the dialog. A save
 * turns the fields into a payload, compares the form with the stored class in `changesOf` and
 * hands over to `writeClass`, which may store the class and yet fail on its capacity.
 * `classWritten` carries such a partial result to the next press, so the class is not created
 * twice, and `stageOf` picks the wording from it. The capacity of a standing class has its own
 * save.
 */
import { isClassStatus } from '../../../common/centre/class-status';
import { Editing } from '../../../common/editing';
import type { Change } from '../../../common/edits';
import { isUnsure } from '../../../common/outcome';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { ClassPlace, ClassRow, DataOperations } from '../../../provider/contract';
import type { ClassRecord } from '../../../records';
import type { Question } from '../../frame/dialog/dialog';
import { perActor } from '../../kit/actor';
import { entered, form, write } from '../../kit/form';
import { begin, causeOf, load } from '../../kit/load';
import { notice } from '../../kit/notice';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { termRows } from '../teachers/terms';
import { NO_RIGHT, placeOf, programs, unreadRoster } from '../words';
import { type ClassPayload, type Written, writeClass } from './saving';

interface State {
  readonly classBusy: boolean;
  /**
   * Outlives a press but not the form: it is reset on opening, on closing and after a save that
   * closes the dialog.
   */
  readonly classWritten: Written;
}

const nothingWritten: Written = { ledger: null, saved: null, unsure: false };

export const state: State = { classBusy: false, classWritten: nothingWritten };

export const fields = { _classFormReq: 0 };

export const dialogs: Dialogs<'class'> = {
  class: {
    title: ({ state: { classEditCode } }) => (classEditCode ? `Sửa lớp ${classEditCode}` : 'Tạo lớp mới'),
    lead: 'Mã lớp, khóa học, giáo viên chủ nhiệm, lịch và phòng.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
    tellsOfSaving: true,
    // An empty `classEditCode` finds no class, so a new form takes the same route with null and
    // starts with the status 'open'.
    fill: (page) => classForm.fill(valuesOf(page.lastKnownClass(page.state.classEditCode))),
    // A refusal that the user has walked away from is no news for the page; a class that lacks its capacity is.
    closed: ({ state: { classNotice, classWritten } }) => ({
      classWritten: nothingWritten,
      ...(classNotice?.tone === 'danger' && !classWritten.ledger && { classNotice: null }),
    }),
  },
};

const classForm = form({
  code: 'oe-class-code',
  programId: 'oe-class-program',
  sched: 'oe-class-sched',
  room: 'oe-class-room',
  status: 'oe-class-status',
  capacity: 'oe-class-capacity',
});

/**
 * Serves both to fill the fields and to compare them with a stored class, so both sides are shaped
 * alike. A row without a `code` shows its `id`, and an empty status counts as 'open', just as a
 * missing one does.
 */
const valuesOf = (cls: ClassRow | null) => ({
  code: text(cls?.code ?? cls?.id),
  programId: text(cls?.programId),
  sched: text(cls?.sched),
  room: text(cls?.room),
  status: cls?.status || 'open',
  capacity: text(cls?.capacity),
});

const CAPACITY_UNSURE = 'Mất kết nối nên chưa rõ sức chứa đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại.';

const refuse = (page: Portal, reason: string) => page.setState({ classNotice: notice(reason, 'danger') });

function open(page: Portal, code: ClassRecord['code'], cls: ClassRow | null, openerId?: string): void {
  page.focusClass(code);
  // The ledger has to go before another class is edited. Left over from a class just created, it
  // would make `writeClass` take the next code for a changed one and throw.
  page.setState({ ...page.resetPickStaff(), classStaffUid: '', classWritten: nothingWritten });
  showRoom(page, cls);
  rooms(page).fill(cls);
  page.openModal('class', undefined, openerId);
}

type Typed = ReturnType<typeof classForm.read>;

/**
 * Builds what is sent from the fields, the picker and the state. The code of an opened class wins
 * over the typed one, and " ab1 " becomes "AB1". The room has three cases: a catalogue choice
 * sends `room` and `place`; a typed room sends `place: null` if the class had a catalogue room, to
 * take it out of there; otherwise `place` is left out, and `hasChanged` then compares the room by
 * its text alone.
 */
function payloadOf(page: Portal, { code, programId, sched, room, status }: Typed): ClassPayload {
  const { classEditCode, classStaffUid, pk } = page.state;
  const chosen = page.pkChosen('class');
  return {
    code: (classEditCode || code).trim().toUpperCase(),
    programId,
    // Teachers of a class that stands change only by a hand-over, which has its date.
    staffUid: classEditCode ? '' : classStaffUid,
    sched,
    status: isClassStatus(status) ? status : 'open',
    ...(chosen ? { room: chosen.room, place: placeOf(chosen) } : { room, ...(pk?.orig && { place: null }) }),
  };
}

/** One choice, whether the room comes from the catalogue or was typed. */
const placeKey = ({ roomId, room }: ClassPlace): string => text(roomId) || text(room).trim();

/** The room stands in the picker or in its field. */
const rooms = perActor((page) => {
  // The row that both callbacks below read. `changes` sets it before it compares, so the label and
  // the restored room are those of the class as last read.
  let now: ClassRow = { id: '' };
  const editing = new Editing<{ readonly place: string }>(
    () => ({ label: 'Phòng học', stored: page.placeShort(now) }),
    () => {
      // Field and picker are both set, since the room may stand in either and a leftover in the
      // other would be read as the user's choice.
      write('oe-class-room', now.room);
      showRoom(page, now);
    },
  );
  return {
    fill: (cls: ClassRow | null) => editing.fill({ place: placeKey(cls ?? {}) }),
    changes(place: string, stored: ClassRow | null, isWritten: boolean): readonly Change[] {
      // When no class was read, the former row stays, so the callbacks still have one to show.
      now = stored ?? now;
      return editing.changes({ place }, stored && { place: placeKey(stored) }, isWritten);
    },
  };
});

/**
 * The third argument is the room as free text. It is empty for a class with a `roomId`, so a
 * catalogue room is not also shown as a typed one.
 */
const showRoom = (page: Portal, cls: ClassRow | null) =>
  page.pkOpen('class', cls, cls?.roomId ? '' : cls?.room);

/**
 * Leaves out `code` and `staffUid`, so spreading the result over `saved` keeps those two.
 * `hasChanged` then measures the next press against the class as stored now: if a colleague has
 * moved the schedule, a form with the old schedule counts as changed.
 */
function writtenIn(cls: ClassRow): Partial<ClassPayload> {
  const { programId, sched, room } = valuesOf(cls);
  return { programId, sched, room, status: cls.status ?? 'open', place: placeOf(cls) };
}

/** What the class says by now otherwise than the form, also one that this form has made. */
async function changesOf(
  page: Portal,
  data: DataOperations,
  typed: Partial<Typed>,
  isWritten: boolean,
): Promise<Change[]> {
  const { classEditCode, classWritten } = page.state;
  // After a creation in this form the code comes from `saved`, even while `classEditCode` is still
  // empty. With neither there is nothing to read, and `stored` is null, as it is when the read
  // finds no class.
  const code = classEditCode || classWritten.saved?.code;
  const [stored = null] = code ? await data.classesByIds([code]) : [];
  // The same room goes into both sides of `classForm.changes`, so that comparison never reports
  // it. The room is compared by `rooms` instead, which looks at the `roomId` first: a catalogue
  // room is a different choice from a typed room of the same name.
  const { room } = classForm.read();
  const place = placeKey(page.pkChosen('class') ?? { room });
  const changes = [
    ...classForm.changes({ ...typed, room }, stored && { ...valuesOf(stored), room }, isWritten),
    // The button of the seats writes no room.
    ...rooms(page).changes(place, stored, isWritten && typed.room !== undefined),
  ];
  if (stored) {
    const { ledger, saved, unsure } = classWritten;
    page.pkPatch({ orig: text(stored.roomId) });
    page.setState({
      classWritten: {
        ...classWritten,
        saved: saved && { ...saved, ...writtenIn(stored) },
        // What the form has written does not stand any more.
        ledger: ledger && { ...ledger, updated: ledger.updated && changes.length === 0 },
        // Other seats than those are a colleague's, or the write never came through.
        unsure: unsure && unsure.capacity === text(stored.capacity) && unsure,
      },
    });
  }
  return changes;
}

const beforeNewCourse: Question = {
  title: 'Đổi khóa của lớp đã học?',
  text: 'Nhật ký và điểm danh giữ theo số buổi, nên buổi 1 của khóa mới sẽ trùng với buổi 1 đã dạy. Nếu lớp học tiếp khóa sau, hãy tạo lớp mới và chuyển học viên sang.',
  keep: 'Quay lại sửa',
  discard: 'Vẫn đổi khóa',
  // Saves again with `mayChangeCourse` set, which skips `refuseNewCourse`; without it the same
  // question would come back.
  agreed: (page) => page.doSaveClass(true),
};

/** Stops a change of the course that would lay the next one's lessons over those that were taught. */
const newCourse = new Error(beforeNewCourse.title);

/**
 * Reads the stored course afresh rather than trusting the form. It passes when the class is not
 * found, has no course yet or keeps its course, and the two lists are read only after that. One
 * log or one attendance row is enough to refuse: from 'K1' to 'K2' with no logs and three rows, it
 * throws.
 */
async function refuseNewCourse(data: DataOperations, { code, programId }: ClassPayload): Promise<void> {
  const [stored] = await data.classesByIds([code]);
  if (!stored?.programId || stored.programId === programId) return;
  const of = { classId: code };
  const [logs, rolls] = await Promise.all([data.listSessionLogs(of), data.listAttendance(of)]);
  if (logs.length > 0 || rolls.length > 0) throw newCourse;
}

export const methods = {
  /** Without a code, for a new class. */
  async openClassForm(this: Portal, code: ClassRecord['code'] = '', openerId?: string): Promise<void> {
    const still = begin(this, '_classFormReq');
    // Uses `classOf`, not `lastKnownClass`: after a write has emptied the cache, the form should
    // be filled from a fresh read and not from the row of before.
    const known = this.classOf(code);
    if (known || !code) return open(this, code, known, openerId);
    await load(still, () => this.fetchClass(code), {
      done: (cls) => (cls ? open(this, code, cls, openerId) : refuse(this, 'Lớp không tồn tại.')),
      failed: (error) => refuse(this, `Không mở được hồ sơ lớp: ${causeOf(error)}`),
    });
  },

  async doSaveClass(this: Portal, mayChangeCourse = false): Promise<void> {
    const rules = globalThis.OEClassOps;
    if (!rules || !this.mayWriteClasses()) return refuse(this, NO_RIGHT);
    const { classEditCode, classWritten } = this.state;
    const typed = classForm.read();
    const payload = payloadOf(this, typed);
    if (!payload.code) {
      refuse(this, 'Nhập mã lớp.');
      return classForm.refuse('code');
    }
    // The code alone can't tell. When a creation stores the class but not its capacity, `done`
    // sets `classEditCode` while the ledger says `created`; that form still counts as one for a
    // new class and may go on to write the seats.
    const isExisting = classEditCode !== '' && !classWritten.ledger?.created;
    await save(this, {
      busy: 'classBusy',
      content: { payload, capacity: typed.capacity },
      changes: async (data, _, isWritten) => {
        // The code as it will be sent replaces the typed one, so "ab1" does not count as a
        // difference from a stored "AB1".
        const { capacity, ...others } = { ...typed, code: payload.code };
        // This button writes the seats of a new class only.
        const asksForSeats = !isWritten || this.state.classWritten.ledger?.capacity === 'done';
        const wanted = asksForSeats ? { ...others, capacity } : others;
        const changes = await changesOf(this, data, wanted, isWritten);
        // Comes after the comparison, so the user hears of a differing class before being asked
        // about the course.
        if (isExisting && !mayChangeCourse && changes.length === 0) await refuseNewCourse(data, payload);
        return changes;
      },
      // Whether the lost try has made the class stands in `classWritten` by then.
      corrects: isExisting ? undefined : (wanted) => wanted,
      ask: async (data, wanted, attempt) => {
        this.setState({ classNotice: null });
        const press = { ...this.state.classWritten, ...wanted, isExisting };
        // A class that could not be written throws here and ends in `failed`, with `classWritten`
        // untouched. A failed capacity comes back in the outcome and ends in `done`.
        const { ledger, saved, unsure, ...outcome } = await writeClass(
          rules,
          data,
          press,
          attempt,
          (error) =>
            isUnsure(error)
              ? CAPACITY_UNSURE
              : this.staffOpNotice(error, 'Lớp đã tạo nhưng chưa lưu được sức chứa.'),
        );
        // A later press does only what is still missing, also when this answer is learned only then.
        this.setState({ classWritten: { ledger, saved, unsure } });
        return { ...outcome, saved };
      },
      done: ({ saved, message, error, close }) => {
        // A dialog that stays open takes the room just saved as the picker's original, because
        // `payloadOf` needs it to decide on `place: null` at the next press.
        if (close) this.closeModal('done');
        else this.pkPatch({ orig: text(saved?.place?.roomId) });
        this.setState({
          classEditCode: payload.code,
          classNotice: notice(message, error ? 'danger' : 'ok'),
          ...(close && { classWritten: nothingWritten }),
        });
        this.loadClassRoster(payload.code);
      },
      failed: (error) => {
        // Compared by identity: `newCourse` is one shared error, and it leads to a question
        // instead of a notice of failure.
        if (error === newCourse) return this.askDiscard(beforeNewCourse);
        refuse(
          this,
          !classEditCode && rules.classAlreadyExists(error)
            ? rules.classCreateBlockedNotice()
            : this.staffOpNotice(error, 'Không lưu được lớp. Thử lại sau ít phút, nếu vẫn lỗi báo quản trị.'),
        );
      },
      reread: () => this.afterClassWrite(),
    });
  },

  async doSaveCapacity(this: Portal): Promise<void> {
    const { classEditCode: code, pk } = this.state;
    if (!code) return refuse(this, 'Chọn hoặc tạo lớp trước khi đặt sức chứa.');
    if (!this.mayWriteClasses()) return refuse(this, 'Bạn không có quyền đặt sức chứa.');
    // The seats are stored as a number, which would be taken for a colleague's beside "015".
    write(
      'oe-class-capacity',
      entered('oe-class-capacity')
        .trim()
        .replace(/^0+(?=\d)/, ''),
    );
    const { capacity } = classForm.read();
    await save(this, {
      busy: 'classBusy',
      content: { capacity },
      changes: (data, typed, isWritten) => changesOf(this, data, typed, isWritten),
      ask: (data, typed, { opId }) => {
        this.setState({ classNotice: null });
        return data.setClassCapacity(code, typed.capacity, { opId });
      },
      done: () => {
        classForm.saved();
        const isSameRoom = text(this.pkChosen('class')?.roomId) === pk?.orig;
        // Other edits, such as a new schedule, were not written by this button and must keep the
        // form unsaved. The capacity is put in by hand because the last known row may date from
        // before this write.
        if (isSameRoom && classForm.holds({ ...valuesOf(this.lastKnownClass(code)), capacity }))
          this.markClean();
        this.setState({ classNotice: notice(`Đã lưu sức chứa lớp ${code}.`) });
      },
      failed: (error) => refuse(this, this.staffOpNotice(error, 'Không lưu được sức chứa.')),
      reread: () => this.afterClassWrite(code),
    });
  },
};

/**
 * The order of the cases matters. A roster that belongs to another class reads as still loading,
 * whatever `rosterReadError` says. With 12 learners and a capacity of 15 the line begins "12 đang
 * học / 15"; a capacity of 0 reads as not set.
 */
function seatLine(page: Portal, cls: ClassRow | null): string {
  const { classEditCode, fbRosterClass, fbRoster, rosterReadError } = page.state;
  if (!classEditCode) return 'Chọn lớp để xem sĩ số đang học.';
  if (fbRosterClass !== classEditCode || !fbRoster) return 'Đang đọc sĩ số từ máy chủ…';
  if (rosterReadError) return unreadRoster(classEditCode);
  return cls?.capacity
    ? `${fbRoster.length} đang học / ${cls.capacity} sức chứa.`
    : `${fbRoster.length} đang học · chưa cấu hình sức chứa — không ghi danh hoặc chuyển vào cho đến khi quản trị đặt số nguyên dương.`;
}

const wording = {
  creating: {
    save: 'Tạo lớp',
    hint: 'Mỗi lớp một mã riêng. Mã đã dùng sẽ không tạo được lần hai. Nhập sức chứa ngay khi tạo, lớp chưa có sức chứa thì không ghi danh được.',
  },
  editing: {
    save: 'Lưu thay đổi',
    hint: 'Mã lớp không đổi. Sĩ số và sức chứa không lưu ở nút này — dùng Lưu sức chứa.',
  },
  held: {
    save: 'Lưu lại sức chứa',
    hint: 'Lớp đã được tạo. Sức chứa chưa lưu: nhập số nguyên dương. Sửa phòng hoặc lịch rồi bấm Lưu sẽ ghi thay đổi đó, không tạo mã lần hai.',
  },
  unsure: {
    save: 'Lưu lại sức chứa',
    hint: 'Lớp đã được tạo. Chưa rõ sức chứa đã lưu hay chưa: bấm Lưu lại sức chứa để chắc chắn. Sửa phòng hoặc lịch rồi bấm Lưu sẽ ghi thay đổi đó, không tạo mã lần hai.',
  },
};

/**
 * A pending capacity is looked at first, because after a half-finished creation `classEditCode` is
 * set too and would give 'editing', whose hint sends the user to the other button.
 */
function stageOf({ classEditCode, classWritten: { ledger, unsure } }: Portal['state']): keyof typeof wording {
  if (ledger?.capacity === 'pending') return unsure ? 'unsure' : 'held';
  return classEditCode ? 'editing' : 'creating';
}

export const shows = (page: Portal): boolean => page.state.modal === 'class';

export function bindings(page: Portal) {
  const { classEditCode, classNotice, classBusy, modalBusyNote } = page.state;
  const cls = page.lastKnownClass(classEditCode);
  const stage = stageOf(page.state);
  // Splits one notice over two places: a failure goes to `problem`, anything else to `outcome`.
  // While `modalBusyNote` is set, it takes the place of the failure.
  const hasFailed = classNotice?.tone === 'danger';
  return {
    classForm: {
      words: wording[stage],
      isNew: stage === 'creating',
      savesCapacityAlone: stage === 'editing',
      programs: programs().map(({ id, sessions }) => ({
        id,
        label: dotted(page.progName(id), sessions && `${sessions} buổi`),
      })),
      teachers: page.teacherPicker(),
      terms: termRows(page, cls),
      rooms: page.pkVals(classEditCode),
      seats: seatLine(page, cls),
      outcome: hasFailed ? null : classNotice,
      problem: modalBusyNote ? notice(modalBusyNote, 'warn') : hasFailed && classNotice,
      busy: classBusy,
      // The arrow drops what the caller passes. Handed over directly, a click's event would arrive
      // as `mayChangeCourse` and count as consent.
      save: () => page.doSaveClass(),
      saveCapacity: () => page.doSaveCapacity(),
      changeTeachers: () => page.openStaffChange(),
    },
  };
}
