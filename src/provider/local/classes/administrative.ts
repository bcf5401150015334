import { entryOf, fields, list, type Unread } from '../../../common/record';
import { readCapacity } from '../../../common/seats';
import { fold, text, trimmed } from '../../../common/text';
import type { ClassRecord } from '../../../records';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import type { Change } from '../core/store';
import { adminOnly, plain, save } from '../core/writing';

/** What administrators write about classes, enrolments, people, accounts and the website. */
export function administrativeOperations(core: Core) {
  const isAdministrator = () => core.rights.roleNeed(adminOnly);
  const write = (collection: string, record: Unread) => save(core, collection, record, adminOnly);

  return {
    async createClass(payload) {
      const { staffUid, ...record } = classRecord(core, payload);
      if (isAdministrator() && core.store.get('classes', text(record.id))) {
        throw refusal('Mã lớp đã tồn tại.');
      }
      const staffUids = staffUid ? [staffUid] : [];
      return write('classes', { status: 'open', staffUids, studentUids: [], ...record });
    },

    async updateClass(payload) {
      // The form's teacher counts only for a new class; later ones come through a hand-over.
      const { staffUid: _, ...record } = classRecord(core, payload);
      return write('classes', record);
    },

    async setClassCapacity(classId, capacity) {
      const id = [classId, codeOf(classId)].find((key) => core.store.get('classes', key));
      if (!id) throw refusal('Lớp không tồn tại.');
      const seats = readCapacity(capacity);
      if (!seats.ok) throw refusal(seats.reason);
      return write('classes', { id, capacity: seats.value });
    },

    async enrollStudent(classId, studentKey) {
      const uid = learnerId(studentKey);
      if (!uid) throw refusal('Thiếu học viên.');
      return write('enrollments', {
        id: `${classId}_${uid}`,
        classId,
        uid,
        personId: uid,
        status: 'active',
      });
    },

    async unenrollStudent(classId, studentKey, status = '') {
      const id = core.rights.enrolmentId(classId, learnerId(studentKey));
      if (!id) throw refusal();
      return write('enrollments', { id, status: status || 'withdrawn' });
    },

    async createPerson(payload) {
      return write('people', searchable(plain(payload)));
    },

    async updatePerson(peopleId, patch) {
      return write('people', { ...searchable(plain(patch)), id: peopleId });
    },

    async peopleUpsert(payload) {
      const { peopleId, ...person } = plain(payload);
      const stored = await write('people', { ...searchable(person), id: peopleId || person.id });
      return { ...stored, peopleId: stored.id };
    },

    async adminUpdateUser(uid, patch) {
      const changed = plain(patch);
      if (isAdministrator() && endsLastAdministrator(core, uid, changed)) {
        throw refusal('Không khóa hoặc hạ quản trị viên cuối cùng');
      }
      return write('users', { ...changed, id: uid, uid });
    },

    async setRole(uid, role) {
      return core.call('adminUpdateUser', uid, { role });
    },

    async saveSiteContent(input) {
      const { id, type, key } = input;
      const item = { ...input, id: id || (type && key ? `${type}__${key}` : '') };
      return save(core, 'siteContent', item, adminOnly, (saved) => hiddenIndex(core, saved));
    },

    async saveSessionPlan(input) {
      return write(`classes/${text(input.classId)}/sessionPlans`, { ...input, id: input.sessionId });
    },
  } satisfies Partial<DataOperations>;
}

/**
 * Visitors read only published items, so a public list names the built-in ones that were taken off the website. Gives
 * what changes in that list with the saved item.
 */
function hiddenIndex(core: Core, { id, type, status, builtin }: Unread): Change[] {
  const isPage = entryOf(core.environment.rules.OESiteContent?.TYPES, text(type))?.page;
  if (!builtin || type === 'facts' || isPage) return [];
  const key = 'facts__hidden';
  const hidden = list(fields(core.store.get('siteContent', key)?.data).ids).map(text);
  const others = hidden.filter((other) => other !== id);
  const ids = status === 'published' ? others : [...others, text(id)];
  if (ids.length === hidden.length) return [];
  const record = { id: key, type: 'facts', key: 'hidden', status: 'published', order: 0, data: { ids } };
  return [{ collection: 'siteContent', key, record }];
}

function codeOf(typed: unknown): ClassRecord['code'] {
  return trimmed(typed).toUpperCase();
}

/** Classes are kept under their code, and most forms send only that. */
export function classKey({ id, code }: Unread): ClassRecord['code'] {
  return text(id) || codeOf(code);
}

/**
 * A class as the forms send it, with the place and the programme's name where the screens read them.
 */
function classRecord(core: Core, payload: Unread): Unread {
  const { place, ...record } = plain(payload);
  const code = codeOf(record.code);
  const program = core.environment.rules.OE_PROGRAMS?.find(({ id }) => id === record.programId);
  return {
    ...(program && { programName: program.name }),
    ...record,
    ...(place !== undefined && { roomId: '', campusId: '', campusLabel: '', ...fields(place) }),
    ...(code && { code }),
    ...typedSeats(record),
    id: classKey(record),
  };
}

/** A class may go without a number of seats, but never with one that nobody can count. */
function typedSeats({ capacity }: Unread): Unread {
  if (!trimmed(capacity)) return {};
  const seats = readCapacity(capacity);
  if (!seats.ok) throw refusal(seats.reason);
  return { capacity: seats.value };
}

/** The pickers mark learners without an account as `person:<id>`. */
function learnerId(studentKey: unknown): string {
  return trimmed(studentKey).replace(/^person:/, '');
}

/** A new name brings its search key along. */
function searchable(person: Unread): Unread {
  return person.name === undefined ? person : { ...person, nameNoMark: fold(person.name) };
}

/** Nobody could undo it. */
function endsLastAdministrator(core: Core, uid: string, patch: Unread): boolean {
  const isAdministrator = (row: Unread) =>
    row.role === 'admin' && row.active !== false && row.authDisabled !== true;
  const administrators = core.store.entries('users').filter(([, row]) => isAdministrator(row));
  const [last, ...others] = administrators;
  return last?.[0] === uid && others.length === 0 && !isAdministrator({ ...last[1], ...patch });
}
