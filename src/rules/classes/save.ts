import { fields } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { ClassRecord } from '../../records';

/**
 * A class is saved in separate steps: the class, its capacity, its sessions' teacher. The ledger remembers which
 * of them one form has done, so that pressing Save again finishes the rest and never creates the class twice.
 */
export interface ClassSaveLedger {
  readonly code: ClassRecord['code'];
  readonly created: boolean;
  readonly updated: boolean;
  readonly capacity: '' | 'pending' | 'done';
  readonly reassign: '' | 'pending' | 'done';
}

type Ledger = Partial<ClassSaveLedger> | null | undefined;

interface ClassSavePlan {
  readonly code: ClassRecord['code'];
  readonly create: boolean;
  readonly update: boolean;
  readonly capacity: boolean;
  readonly reassign: boolean;
}

interface ClassSaveMessage {
  readonly message: string;
  /** Something is still missing. */
  readonly error: boolean;
  /** The dialog may close, and the ledger can be dropped. */
  readonly close: boolean;
}

const codeOf = (raw: unknown): string => trimmed(raw).toUpperCase();

/** A typed capacity. Refuses "07", which is a slip of the finger, though stored ones are read as 7. */
export function validCapacity(raw: unknown): number | null {
  const digits = trimmed(raw);
  return /^[1-9][0-9]*$/.test(digits) ? Number(digits) : null;
}

export function planClassSave(
  ledger: Ledger,
  intent: {
    readonly code?: unknown;
    readonly editing?: boolean;
    readonly cap?: unknown;
    readonly staffUid?: unknown;
    readonly changed?: boolean;
  } = {},
): ClassSavePlan {
  const code = codeOf(intent.code);
  const known = ledger?.code === code ? ledger : null;
  const created = Boolean(known?.created);
  const editing = Boolean(intent.editing);
  return {
    code,
    create: !created && !editing,
    update: (editing && !created && !known?.updated) || (created && Boolean(intent.changed)),
    capacity: validCapacity(intent.cap) !== null && (known?.capacity === 'pending' || (!editing && !created)),
    reassign: trimmed(intent.staffUid) !== '' && (known?.reassign === 'pending' || (editing && !known)),
  };
}

/** The ledger after one step; a ledger of another class is forgotten. */
export function noteClassSave(ledger: Ledger, rawCode: unknown, step: string, ok: unknown): ClassSaveLedger {
  const code = codeOf(rawCode);
  const known = ledger?.code === code ? ledger : null;
  const next: ClassSaveLedger = {
    code,
    created: Boolean(known?.created),
    updated: Boolean(known?.updated),
    capacity: known?.capacity || '',
    reassign: known?.reassign || '',
  };
  if (step === 'create' && ok) return { ...next, created: true };
  if (step === 'update' && ok) return { ...next, updated: true };
  if (step === 'capacity' || step === 'reassign') return { ...next, [step]: ok ? 'done' : 'pending' };
  return next;
}

/** Capacity and teacher are written only on a class that this form is known to have created. */
export function classSaveMayFollow(plan: ClassSavePlan | null | undefined, ledger: Ledger): boolean {
  if (!plan) return false;
  return !plan.create || (ledger?.code === plan.code && Boolean(ledger.created));
}

export function classSaveResult(
  save: {
    readonly editing?: boolean;
    readonly code?: unknown;
    readonly cap?: unknown;
    readonly warn?: unknown;
    readonly resumed?: 'capacity' | 'reassign' | '';
  } = {},
): ClassSaveMessage {
  const code = save.editing ? trimmed(save.code) : codeOf(save.code);
  const warning = trimmed(save.warn);
  const base = save.editing ? `Đã cập nhật lớp ${code}.` : `Đã tạo lớp ${code}.`;
  if (warning) return missing(`${base} ${warning}`);
  if (save.resumed === 'capacity') return done(`Đã lưu sức chứa lớp ${code}.`);
  if (save.resumed === 'reassign') return done(`Đã đổi buổi lớp ${code}.`);
  if (save.editing) return done(base);
  const capacity = validCapacity(save.cap);
  return done(
    capacity === null ? `${base} Đặt sức chứa trước khi ghi danh.` : `${base} Sức chứa ${capacity} học viên.`,
  );
}

const done = (message: string): ClassSaveMessage => ({ message, error: false, close: true });
const missing = (message: string): ClassSaveMessage => ({ message, error: true, close: false });

/** What the form says after a press of Save, from the ledger before and after it. */
export function classSaveOutcome(
  save: {
    readonly ledger?: Ledger;
    readonly before?: Ledger;
    readonly code?: unknown;
    readonly warn?: unknown;
    /** This press tried to write the capacity. */
    readonly attempted?: boolean;
    readonly cap?: unknown;
    readonly editing?: boolean;
    /** This press changed the class itself. `savedLine` says so, and ends in a space for the next sentence. */
    readonly savedChange?: boolean;
    readonly savedLine?: string;
  } = {},
): ClassSaveMessage {
  const { ledger, before, cap, editing, savedChange } = save;
  const code = codeOf(save.code);
  const warn = trimmed(save.warn);
  if (ledger?.capacity === 'pending') {
    if (save.attempted)
      return classSaveResult({ code, cap, warn: warn || 'Lớp đã tạo nhưng chưa lưu được sức chứa.' });
    const saved = savedChange ? save.savedLine || `Đã ghi thay đổi mới của lớp ${code}. ` : '';
    return missing(`${saved}Sức chứa lớp ${code} vẫn chưa lưu. Nhập số nguyên dương rồi bấm Lưu lại.`);
  }
  if (ledger?.reassign === 'pending')
    return missing(`Đã lưu lớp ${code}. ${warn || 'Buổi theo giáo viên vẫn chưa đổi.'}`);
  if (!warn && before?.capacity === 'pending' && ledger?.capacity === 'done')
    return savedChange
      ? done(`Đã ghi thay đổi mới và sức chứa lớp ${code}.`)
      : classSaveResult({ code, resumed: 'capacity' });
  if (!warn && before?.reassign === 'pending' && ledger?.reassign === 'done')
    return classSaveResult({ code, resumed: 'reassign' });
  return classSaveResult({ editing, code, cap, warn });
}

/** Whether a create failed because the code is taken, by the error's code or its words. */
export function classAlreadyExists(error: unknown): boolean {
  const { code, message } = fields(error);
  const said = typeof error === 'string' ? error : `${text(code)} ${text(message)}`;
  return /CLASS-EXISTS|đã tồn tại/iu.test(said);
}

export function classCreateBlockedNotice(): string {
  return 'Mã này đã có lớp. Lần tạo này chưa được xác nhận, nên không ghi sức chứa hay đổi buổi. Mở lớp đó để kiểm.';
}
