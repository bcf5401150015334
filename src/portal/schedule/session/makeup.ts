/*
 * Creates the make-up of a cancelled session for the whole class, keeping the lesson that was
 * missed. `mkOpen` fills `mk` and asks for the missed session's records; `contentOf` works out the
 * lesson number from them, and until it has an answer the button stays off and `mkSave` returns at
 * once. `mkSave` then checks content and time locally and hands `save` the request, which becomes
 * a creation or a move of a make-up that already stands. Refusals go back through `refuse`.
 */
import { text } from '../../../common/text';
import type { Row } from '../../../provider/contract';
import type { Session } from '../../../records';
import { keyedLoad } from '../../kit/keyed-load';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import {
  boundFields,
  catalogMaxOf,
  chosenPlace,
  draftOf,
  roomFields,
  sessionTime,
  teacherField,
  writeError,
} from '../draft';
import { returnTo, sessionWritten } from './outcome';
import { slotEditing } from './slot';

type Field = 'date' | 'start' | 'end' | 'staffUid' | 'room' | 'contentNo';

interface Makeup {
  readonly missed: Row<Session>;
  readonly draft: Readonly<Record<Field, string>>;
  readonly error: string;
}

interface State {
  readonly mk: Makeup | null;
  readonly mkBusy: boolean;
}

export const state: State = { mk: null, mkBusy: false };

export const dialogs: Dialogs<'makeup'> = {
  makeup: {
    title: 'Tạo buổi bù cả lớp',
    lead: 'Giữ nội dung và học liệu của buổi nghỉ. Chọn ngày, giờ, giáo viên, phòng — hệ thống kiểm trùng lịch.',
    size: 'm',
    kicker: 'Lịch học',
    tone: 'warn',
  },
};

const records = keyedLoad({
  ask: (data, sessionId: Session['id']) => data.sessionRecordNos(sessionId),
  failure: () =>
    'Chưa đọc được bản ghi của buổi nghỉ. Đóng hộp thoại rồi mở lại để kiểm nội dung trước khi tạo bù.',
});

/** A make-up whose answer was lost may stand by the next press, and a colleague may have moved it. */
const editing = slotEditing((page, { classId: _, ...fields }, makeup) => {
  mkPatch(page, ({ draft }) => ({ draft: { ...draft, ...fields } }));
  if ('room' in fields) page.pkOpen('mk', makeup, fields.room);
});

export const methods = {
  mkOpen(this: Portal, missed: Row<Session>): void {
    // Time, teacher and room start as those of the missed session; the date and the lesson number
    // are left for the user.
    const { start, end, staffUid, room } = draftOf(missed);
    const draft = { date: '', start, end, staffUid, room, contentNo: '' };
    this.setState({ ...this.resetPickStaff(), mk: { missed, draft, error: '' } });
    this.pkOpen('mk', missed, room);
    editing(this).fill(null);
    this.openModal('makeup');
    // `contentOf` would otherwise decide by the records of the session opened before.
    records(this).forget();
    records(this).want(missed.id);
    this.readCurriculum(this.classOf(missed.classId)?.programId);
  },

  /** `ackClash` confirms the learners' clashes that the last try was refused for. */
  async mkSave(this: Portal, ackClash = ''): Promise<void> {
    const { mk } = this.state;
    const content = mk && contentOf(this, mk.missed);
    if (!mk || !content) return;
    const { missed } = mk;
    const { contentNo, ...draft } = mk.draft;
    // A number known from the missed session beats the one picked in the form: records at 7 and 7
    // give 7, even where the session's own number is 5.
    const no = text(content.known ?? contentNo);
    const wanted = { ...draft, ...chosenPlace(this, 'mk', draft.room) };
    // The time is compared only once the content is settled, as `||` stops at the first refusal.
    const refusal = contentRefusal(content.ambNos, no) || timeRefusal(this, missed, wanted);
    if (refusal) return refuse(this, refusal);
    await save(this, {
      busy: 'mkBusy',
      prefix: 'mk',
      content: { ...wanted, sessionId: '' },
      changes: (data, { sessionId }, isWritten) =>
        editing(this).changes(data, sessionId, { ...wanted, classId: text(missed.classId) }, isWritten),
      // A missed session is made up once: what is corrected after a lost answer moves the make-up that stands.
      corrects: (slot, stored) => ({ ...slot, sessionId: text(stored.id) }),
      // `sessionId` is empty on a first try and carries the stored make-up's id after `corrects`.
      ask: (data, { sessionId, ...slot }, { opId }) => {
        mkPatch(this, () => ({ error: '' }));
        // An empty `ackClash` spreads to nothing, so the key is sent only with a confirmation.
        const sent = { ...slot, opId, ...(ackClash && { ackClash }) };
        // One that a colleague has called off meanwhile leaves room for another.
        return sessionId && !editing(this).isCalledOff()
          ? data.sessionMove({ ...sent, sessionId, roomId: slot.roomId ?? '' })
          : data.sessionMakeup({ ...sent, fromSessionId: missed.id, contentSessionNo: Number(no) });
      },
      done: ({ contentSessionNo }) => {
        const said = `Đã tạo buổi bù ${missed.classId} ngày ${draft.date} (nội dung buổi ${contentSessionNo ?? no}).`;
        sessionWritten(this, 'makeup', said);
        this.setState({ mk: null });
      },
      failed: (error) => {
        // When `askClash` takes the error up, it gets a way to repeat the save with the confirmed
        // key; any other error goes to `refuse`.
        if (!this.askClash(error, (key) => this.mkSave(key))) refuse(this, writeError(error));
      },
      reread: () => this.loadSessions('a write'),
    });
  },
};

/**
 * Leaves a null `mk` as it is, so an answer that comes after the make-up was finished cannot bring
 * the form back.
 */
function mkPatch(page: Portal, change: (now: Makeup) => Partial<Makeup>): void {
  page.setState(({ mk }) => ({ mk: mk && { ...mk, ...change(mk) } }));
}

function refuse(page: Portal, error: string): void {
  if (returnTo(page, 'makeup', error)) mkPatch(page, () => ({ error }));
}

/** What the missed session taught: its records decide, then its own number. Null until the records are read. */
function contentOf(page: Portal, { contentSessionNo = 0 }: Row<Session>) {
  const { answer } = records(page);
  // An empty list is truthy, so a missed session without records still reaches the rules and falls
  // back on its own number; a list not read yet does not.
  const found = answer && globalThis.OEScheduleOps?.contentNoFromRecords(answer);
  if (!found) return null;
  // Only a whole number above zero counts, so with no records a 0 or a missing number ends in null
  // and the user is asked to pick.
  const own = Number.isInteger(contentSessionNo) && contentSessionNo > 0 ? contentSessionNo : null;
  return found.ambiguous
    ? { known: null, ambNos: text(found.nos?.join(', ')) }
    : { known: found.no ?? own, ambNos: '' };
}

function contentRefusal(ambNos: string, no: string): string {
  if (ambNos)
    return 'Bản ghi của buổi nghỉ ở nhiều số buổi khác nhau — đối chiếu trước, không đoán nội dung.';
  // Digits alone pass, so `Number(no)` in `mkSave` cannot give NaN.
  return /^\d+$/.test(no) ? '' : 'Chọn số buổi nội dung của buổi nghỉ (buổi bù giữ đúng nội dung đó).';
}

/** Only the loaded week is compared here; the server knows the others. */
function timeRefusal(page: Portal, { classId }: Row<Session>, wanted: Partial<Session>): string {
  const rules = globalThis.OEScheduleOps;
  if (!rules) return '';
  const { value, reason } = rules.normalize({ ...wanted, classId });
  if (!value) return reason;
  // After a lost answer the week may already hold this very make-up, which a retry only confirms.
  const others = page.state.fbSessions?.filter(({ makeupOf }) => makeupOf !== page.state.mk?.missed.id);
  // An empty text means that no clash was found and lets the save go on.
  return rules.conflictText(rules.findConflicts({ ...value, roomId: wanted.roomId }, others));
}

function formOf(page: Portal, { missed, draft, error }: Makeup) {
  const { mkBusy: busy } = page.state;
  const change = (name: Field, value: string) => {
    // Typing clears the last refusal, which was about the draft as it was before.
    mkPatch(page, (now) => ({ draft: { ...now.draft, [name]: value }, error: '' }));
    if (name === 'room') page.pkPatch({ legacy: value });
  };
  const fields = boundFields(draft, change);
  const classId = text(missed.classId);
  const content = contentOf(page, missed);
  const max = catalogMaxOf(page, classId);
  return {
    missed: `Bù cho buổi nghỉ ${classId} ${sessionTime(missed)}`,
    isReading: records(page).busy,
    known: content?.known,
    ambNos: content?.ambNos,
    asksContent: content !== null && !content.known && !content.ambNos,
    courseLength: max ? ` Khóa có ${max} buổi theo mục lục.` : '',
    fields,
    teacher: teacherField(page, draft.staffUid, (uid) => change('staffUid', uid)),
    room: roomFields(page, 'mk', classId, fields.room),
    availability: page.availNote(draft.staffUid, draft.date ? [draft.date] : [], draft.start, draft.end),
    error: records(page).error || error,
    busy,
    isOff: busy || !content || content.ambNos !== '',
    label: busy ? 'Đang tạo…' : 'Tạo buổi bù',
    save: () => page.mkSave(),
  };
}

export const shows = (page: Portal): boolean => page.state.modal === 'makeup';

export function bindings(page: Portal) {
  const { mk } = page.state;
  return { makeupForm: mk && formOf(page, mk) };
}
