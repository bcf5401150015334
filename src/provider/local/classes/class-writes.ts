import { parseCapacity } from '../../../common/centre/seats';
import { fields, type Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { ClassRecord } from '../../../records';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { adminOnly, plain, save } from '../core/writing';

/** What administrators write about a class. */
export function classWrites(core: Core) {
  return {
    async createClass(payload) {
      const { staffUid, ...record } = classRecord(core, payload);
      if (core.rights.roleNeed(adminOnly) && core.store.get('classes', text(record.id))) {
        throw refusal('Mã lớp đã tồn tại.');
      }
      checkForm(core, record, 'new');
      const staffUids = staffUid ? [staffUid] : [];
      return save(core, 'classes', { status: 'open', staffUids, studentUids: [], ...record }, adminOnly);
    },

    async updateClass(payload) {
      // The form's teacher counts only for a new class; later ones come through a hand-over.
      const { staffUid: _, ...record } = classRecord(core, payload);
      checkForm(core, record, 'edited');
      return save(core, 'classes', record, adminOnly);
    },

    async setClassCapacity(classId, capacity) {
      const id = [classId, codeOf(classId)].find((key) => core.store.get('classes', key));
      if (!id) throw refusal('Lớp không tồn tại.');
      const seats = parseCapacity(capacity);
      if (!seats.ok) throw refusal(seats.reason);
      return save(core, 'classes', { id, capacity: seats.value }, adminOnly);
    },
  } satisfies Partial<DataOperations>;
}

/** The phone has no class rules: its own form takes any code, and programmes outside the catalogue. */
function checkForm(core: Core, record: Unread, kind: 'new' | 'edited'): void {
  const { OEClassOps: rules, OE_PROGRAMS: programs } = core.environment.rules;
  if (!rules || !core.rights.roleNeed(adminOnly)) return;
  if (kind === 'new' && !rules.normalizeClassCode(record.id)) throw refusal('Mã lớp không hợp lệ.');
  if ((kind === 'new' || 'programId' in record) && !rules.findProgram(programs, record.programId))
    throw refusal('Khóa không nằm trong danh mục 19 khóa.');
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

/** The number of seats may be left empty; anything else must be a valid number. */
function typedSeats({ capacity }: Unread): Unread {
  if (!trimmed(capacity)) return {};
  const seats = parseCapacity(capacity);
  if (!seats.ok) throw refusal(seats.reason);
  return { capacity: seats.value };
}
