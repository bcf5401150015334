/** The writes behind one press of the class form's button. Pressed again, it does only what is still missing. */
import { isUnsure } from '../../../common/outcome';
import { text } from '../../../common/text';
import type { ClassPlace, DataOperations } from '../../../provider/contract';
import type { ClassStatus } from '../../../records';
import type { ClassSaveLedger } from '../../../rules/classes/save';
import type { Attempt } from '../../kit/save';

type Rules = NonNullable<typeof globalThis.OEClassOps>;

export interface ClassPayload {
  readonly code: string;
  readonly programId: string;
  readonly staffUid: string;
  readonly sched: string;
  readonly room: string;
  readonly status: ClassStatus;
  /** Null takes the class out of its catalogue room. */
  readonly place?: ClassPlace | null;
}

/** What one open form has written so far; `saved` follows the class as a colleague has changed it. */
export interface Written {
  readonly ledger: ClassSaveLedger | null;
  readonly saved: ClassPayload | null;
  /** The write of the capacity whose answer was lost: it may be stored. */
  readonly unsure: false | { readonly opId: string; readonly capacity: string };
}

interface Press extends Written {
  readonly payload: ClassPayload;
  readonly capacity: string;
  /** The form was opened for a class that stood already. */
  readonly isExisting: boolean;
}

function hasChanged({ saved, payload }: Press): boolean {
  if (saved?.code !== payload.code) return false;
  const isMoved = payload.place !== undefined && text(payload.place?.roomId) !== text(saved.place?.roomId);
  return (
    isMoved ||
    (['programId', 'sched', 'room', 'status'] as const).some((name) => saved[name] !== payload[name])
  );
}

/** The first try had lost its answer, and the person then chose another code. */
const codeStays = (code: string) =>
  `Lớp ${code} đã được tạo từ lần bấm trước, và mã lớp không đổi được. Nhập lại mã ${code} rồi bấm lưu; nếu tạo nhầm mã, hãy tạm dừng lớp đó và tạo lớp mới.`;

/** Fails when the class itself could not be written. A capacity that fails is part of the outcome. */
export async function writeClass(
  rules: Rules,
  data: DataOperations,
  press: Press,
  { opId, still }: Attempt,
  wordFailure: (error: unknown) => string,
) {
  const { payload, capacity: cap, ledger: before, isExisting } = press;
  const { code, room } = payload;
  const editing = isExisting || Boolean(before?.created);
  const plan = rules.planClassSave(before, { editing, code, cap, changed: hasChanged(press) });
  let { ledger, saved, unsure } = press;
  let warn = '';
  if (before?.created && saved && saved.code !== code) throw new Error(codeStays(saved.code));

  if (plan.create || plan.update) {
    await (plan.create
      ? data.createClass({ ...payload, createKey: opId })
      : data.updateClass({ ...payload, opId }));
    ledger = rules.noteClassSave(ledger, code, plan.create ? 'create' : 'update', true);
    saved = payload;
  }
  const attempted = plan.capacity && rules.classSaveMayFollow(plan, ledger) && still();
  if (attempted) {
    const attempt = unsure && unsure.capacity === cap ? unsure : { opId, capacity: cap };
    unsure = false;
    try {
      await data.setClassCapacity(code, cap, { opId: attempt.opId });
    } catch (error) {
      warn = wordFailure(error);
      unsure = isUnsure(error) && attempt;
    }
    ledger = rules.noteClassSave(ledger, code, 'capacity', !warn);
  }
  const savedLine = `Đã ghi thay đổi mới của lớp ${code}${room && ` (phòng ${room})`}. `;
  const told = { code, cap, warn, attempted, editing: isExisting, savedChange: plan.update, savedLine };
  return { ledger, saved, unsure, ...rules.classSaveOutcome({ ...told, ledger, before }) };
}
