import { isClassStatus } from '../../common/centre/class-status';
import { levelOfProgram } from '../../common/centre/levels';
import { entryOf, fields, filled, type Loose, list, type Rows } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { ClassRecord, ClassStatus, Program, ProgramId, User } from '../../records';

/** The class code as records are kept under it, or null when the text can't be one. */
export function normalizeClassCode(raw: unknown): ClassRecord['code'] | null {
  const code = trimmed(raw).toUpperCase();
  return /^[A-Z0-9][A-Z0-9-]{1,18}$/.test(code) ? code : null;
}

export function findProgram<P extends Pick<Program, 'id'>>(programs: Rows<P>, id: unknown): P | null {
  return filled(programs).find((program) => program.id === id) ?? null;
}

export function levelCodeOfProgram(id: unknown): string | null {
  return entryOf(levelOfProgram, id) ?? null;
}

/** The catalogue room of a class. */
type Place = Loose<Pick<ClassRecord, 'roomId' | 'campusId' | 'room' | 'campusLabel'>>;

interface ClassForm {
  readonly prog: { readonly id: ProgramId; readonly name: string };
  readonly sched?: unknown;
  readonly room?: unknown;
  readonly status?: unknown;
  /** Left out: the class keeps its catalogue room. Null or without `roomId`: the class loses it. */
  readonly place?: Place | null;
}

interface NewClassForm extends ClassForm {
  readonly code: ClassRecord['code'];
  readonly staffUid?: User['uid'] | null;
  readonly createKey?: unknown;
}

type ClassPatch = Pick<
  ClassRecord,
  'programId' | 'programName' | 'sched' | 'room' | 'status' | 'roomId' | 'campusId' | 'campusLabel'
>;

/** Throws on a state that classes don't have. */
export function buildCreateClassData(form: NewClassForm): ClassRecord {
  const { code, prog, staffUid, createKey } = form;
  return {
    code,
    programId: prog.id,
    programName: prog.name,
    staffUids: staffUid ? [staffUid] : [],
    studentUids: [],
    sched: text(form.sched),
    room: text(form.room),
    status: classStatus(form.status),
    done: 0,
    logged: 0,
    ...(text(createKey) && { createKey: text(createKey).slice(0, 80) }),
    ...placeFields(form.place),
  };
}

/** Teachers are left alone: they change only through a hand-over, which keeps their terms. */
export function buildUpdateClassPatch(form: ClassForm): ClassPatch {
  return {
    programId: form.prog.id,
    programName: form.prog.name,
    sched: text(form.sched),
    room: text(form.room),
    status: classStatus(form.status),
    ...placeFields(form.place),
  };
}

function classStatus(status: unknown): ClassStatus {
  if (status === undefined || status === null || status === '') return 'open';
  if (isClassStatus(status)) return status;
  throw new Error('Trạng thái lớp không hợp lệ.');
}

function placeFields(place: Place | null | undefined): Partial<ClassRecord> {
  if (place === undefined) return {};
  if (!place || !text(place.roomId)) return { roomId: '', campusId: '', campusLabel: '' };
  return {
    roomId: text(place.roomId),
    campusId: text(place.campusId),
    room: text(place.room),
    campusLabel: text(place.campusLabel),
  };
}

export function checkCreateClass(exists: unknown): string | null {
  return exists ? 'Mã lớp đã tồn tại.' : null;
}

export function checkUpdateClass(exists: unknown): string | null {
  return exists ? null : 'Lớp không tồn tại.';
}

/** What a change of a class's teachers does to each one's count of classes. */
export function staffCountDeltas(
  oldUids: unknown,
  newUids: unknown,
): { readonly uid: User['uid']; readonly delta: number }[] {
  const deltas = new Map<User['uid'], number>();
  const count = (uids: unknown, step: number) => {
    for (const uid of list(uids).map(text)) if (uid) deltas.set(uid, (deltas.get(uid) ?? 0) + step);
  };
  count(oldUids, -1);
  count(newUids, 1);
  return [...deltas].filter(([, delta]) => delta !== 0).map(([uid, delta]) => ({ uid, delta }));
}

export function auditFields(
  action: string,
  extra: unknown,
  byUid: unknown,
): Readonly<Record<string, unknown>> {
  return { action, byUid, ...fields(extra) };
}

/** The selection after its list has changed: empty when the chosen entry is gone. */
export function retainedId(current: unknown, ids: unknown): string {
  const id = text(current);
  return list(ids).some((other) => text(other) === id) ? id : '';
}
