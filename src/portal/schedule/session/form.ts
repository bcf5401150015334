/*
 * Creates a session, or edits and moves one, through a single form. Both openers end in `open`,
 * which fills the draft, the room picker and the change check; field changes go back into
 * `sessDraft`, and `submit` normalises the draft and hands it to `schedWrite`. `schedEdit` decides
 * the mode: null means a new session, a row means a move of that one. The check passed along with
 * the write can stop it, by returning changes or by throwing.
 */
import { text } from '../../../common/text';
import type { DataOperations, Row, SessionPlace } from '../../../provider/contract';
import type { Session } from '../../../records';
import type { SessionForm } from '../../../rules/schedule/booking/form';
import { numberTaken, sessionsWithNumber } from '../../kit/class-sessions';
import { keyedLoad } from '../../kit/keyed-load';
import type { Dialogs, Portal } from '../../portal';
import {
  boundFields,
  chosenPlace,
  classCode,
  classSuggestions,
  draftOf,
  roomFields,
  teacherField,
} from '../draft';
import { slotEditing } from './slot';

interface State {
  /** Kept by the page, so that it is still there when the form comes back from a warning. */
  readonly sessDraft: SessionForm;
}

export const state: State = {
  sessDraft: { classId: '', date: '', start: '', end: '', room: '', staffUid: '' },
};

export const dialogs: Dialogs<'session'> = {
  session: {
    title: ({ state: { schedEdit } }) => (schedEdit ? 'Sửa hoặc dời buổi' : 'Tạo buổi học'),
    lead: 'Giờ theo múi giờ Việt Nam. Hệ thống tự kiểm trùng lớp, giáo viên và phòng.',
    size: 'm',
    kicker: 'Lịch học',
  },
};

/** Only to warn ahead: the server refuses the move itself, so a failed read says nothing. */
const records = keyedLoad({
  ask: (data, sessionId: Session['id']) => data.sessionRecordNos(sessionId),
  failure: () => '',
});

/**
 * Takes over the fields that a colleague changed meanwhile and leaves the others as typed. The
 * room picker is reopened when the room is among them, so that it matches the draft.
 */
const editing = slotEditing((page, fields, session) => {
  page.setState(({ sessDraft }) => ({ sessDraft: { ...sessDraft, ...fields } }));
  if ('room' in fields) page.pkOpen('sess', session, fields.room);
});

export const methods = {
  openSessionNew(this: Portal): void {
    // The module's own `state.sessDraft` is the blank draft, so nothing from an earlier form
    // carries over.
    open(this, null, state.sessDraft, 'oe-open-session');
  },

  openSessionEdit(this: Portal, session: Row<Session>): void {
    open(this, session, draftOf(session));
    this.ensureClasses([session.classId]);
  },
};

function open(page: Portal, schedEdit: Row<Session> | null, sessDraft: SessionForm, openerId = ''): void {
  page.setState({ ...page.resetPickStaff(), schedEdit, sessDraft, sessError: '', schedNotice: null });
  page.pkOpen('sess', schedEdit, sessDraft.room);
  editing(page).fill(schedEdit);
  page.openModal('session', undefined, openerId);
  // The answer kept for another session would give this one the wrong warning, so it is dropped
  // before the new read. A new session has no id and asks with null.
  records(page).forget();
  records(page).want(schedEdit?.id ?? null);
}

async function submit(page: Portal): Promise<void> {
  const rules = globalThis.OEScheduleOps;
  if (!rules) return;
  const { sessDraft, schedEdit } = page.state;
  const { room, ...times } = { ...sessDraft, classId: classCode(sessDraft.classId) };
  const place = chosenPlace(page, 'sess', room);
  const { value, reason } = rules.normalize({ ...times, ...place });
  if (!value) return page.setState({ sessError: reason });
  // `times` has no room, so a move names `room` and `roomId` even when they are empty, while a
  // create carries just what `chosenPlace` gives.
  const payload = { ...times, room: '', ...place, roomId: text(place.roomId) };
  await page.schedWrite(
    schedEdit
      ? { op: 'move', payload: { ...payload, sessionId: schedEdit.id } }
      : { op: 'create', payload: { ...times, ...place } },
    schedEdit ? 'Đã cập nhật buổi học.' : `Đã tạo buổi học ${times.classId} ngày ${value.date}.`,
    async (data, sessionId, isWritten) => {
      const changes = await editing(page).changes(data, sessionId, { ...times, ...place }, isWritten);
      // The clash and number checks are for a move not yet written and not touched by a colleague.
      // On a repeat of a move that went through they could refuse what already stands.
      if (schedEdit && !isWritten && changes.length === 0) {
        refuseClash(page, payload, schedEdit.id);
        await refuseNumber(data, schedEdit, times.classId);
      }
      return changes;
    },
  );
}

/** Only the loaded week is compared here; the server knows the others. */
function refuseClash(page: Portal, wanted: SessionForm & SessionPlace, skipId: Session['id']): void {
  const rules = globalThis.OEScheduleOps;
  const { value } = rules?.normalize(wanted) ?? {};
  const decision = rules?.decideSubstitute({
    staffUid: wanted.staffUid,
    classStaffUids: page.classOf(wanted.classId)?.staffUids,
    want: { ...value, roomId: text(wanted.roomId) },
    others: page.state.fbSessions,
    skipId,
  });
  // Throwing here is what keeps the move from being sent, and the message ends up in `sessError`.
  if (decision?.ok === false) throw new Error(decision.reason);
}

/** A session that goes to another class takes its lesson's number along. */
async function refuseNumber(data: DataOperations, session: Row<Session>, classId: string): Promise<void> {
  const { id, contentSessionNo: no, makeupOf } = session;
  // Nothing to check for a session without a number, for a make-up, which shares the number of the
  // session it replaces, or when the class stays the same.
  if (!no || makeupOf || classId === session.classId) return;
  const taken = await sessionsWithNumber(data, classId);
  if (taken.some((other) => other.id !== id && other.contentSessionNo === no))
    throw new Error(numberTaken(no));
}

export const shows = (page: Portal): boolean => page.state.modal === 'session';

export function bindings(page: Portal) {
  const { sessDraft, schedEdit, schedBusy, sessError } = page.state;
  const change = (name: keyof SessionForm, value: string) => {
    // Builds on the draft as it is at that moment, not on the one these bindings were made from,
    // so two quick changes both survive.
    page.setState((now) => ({ sessDraft: { ...now.sessDraft, [name]: value }, sessError: '' }));
    if (name === 'classId') page.onClassPickQ('sess', value);
  };
  const fields = boundFields(sessDraft, change);
  const { classId, staffUid, date, start, end } = sessDraft;
  const attendance = records(page).answer?.length;
  return {
    sessionForm: {
      fields,
      classes: classSuggestions(page),
      suggestClasses: () => page.adminClassSearch('sess', classId),
      teacher: teacherField(page, staffUid, (uid) => change('staffUid', uid)),
      room: roomFields(page, 'sess', classCode(classId), fields.room),
      availability: page.availNote(staffUid, date ? [date] : [], start, end),
      sessLocked: globalThis.OEScheduleOps?.lockedByHistory(schedEdit, { attendance }).reason ?? '',
      error: sessError,
      busy: schedBusy,
      saveLabel: schedEdit ? 'Lưu thay đổi' : 'Tạo buổi học',
      save: () => submit(page),
    },
  };
}
