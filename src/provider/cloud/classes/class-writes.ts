/** A class's audit entry gets its id before the transaction, and so is the receipt by which a rerun knows its work. */
import { text } from '../../../common/text';
import type { ClassInput } from '../../contract';
import type { Cloud } from '../core/cloud';
import { loaded } from '../core/errors';
import type { Room } from '../core/operations';

/**
 * Both writes pass here before they touch the database. The normalized code becomes the document
 * id, so every spelling that normalizes alike reaches the same class.
 */
function checked(input: ClassInput) {
  const rules = loaded(globalThis.OEClassOps, 'Thiếu module lớp.');
  const code = rules.normalizeClassCode(input.code);
  if (!code) throw new Error('Mã lớp không hợp lệ.');
  const prog = rules.findProgram(globalThis.OE_PROGRAMS, input.programId);
  if (!prog) throw new Error('Khóa không nằm trong danh mục 19 khóa.');
  return { rules, form: { ...input, code, prog }, names: { classId: code, programId: prog.id } };
}

export function classWrites(cloud: Cloud) {
  return {
    async _ensureTeacher(staffUid) {
      // A class may be without a teacher, so an empty uid passes.
      if (!staffUid) return;
      const teacher = await cloud.needDb().users.doc(staffUid).read();
      // `active` must be exactly true: an account that lacks the field is refused, as is a uid
      // without an account.
      if (teacher?.role !== 'gv' || teacher.active !== true) throw new Error('Giáo viên không hợp lệ.');
    },

    async createClass(input) {
      const db = cloud.needDb();
      const { rules, form, names } = checked(input);
      await cloud.data._ensureTeacher(input.staffUid);
      const [record, receipt] = [db.classes.doc(form.code), db.auditLog.newDoc()];
      await db.transaction(async (transaction) => {
        // Firestore wants all reads of a transaction before its first write, so both documents are
        // read here.
        const [stored, done] = await Promise.all([transaction.read(record), transaction.read(receipt)]);
        if (done) return;
        // The answer to an earlier try was lost.
        if (stored && input.createKey && stored.createKey === input.createKey) return;
        // Two inputs without a `createKey` never count as the same try, so the second one ends
        // here.
        if (stored) throw new Error('Mã lớp đã tồn tại.');
        transaction.set(record, { ...rules.buildCreateClassData(form), updatedAt: db.now() });
        // Class and receipt are written together or not at all, so a receipt proves that the class
        // was stored.
        transaction.set(receipt, { ...rules.auditFields('classCreate', names, db.uid), at: db.now() });
      });
      return undefined;
    },

    async updateClass(input) {
      // Refuses anyone but an admin at once, and remembers who began the write for the checks
      // inside the transaction.
      const checkActor = cloud.captureWriteActor(['admin'], 'Chỉ quản trị được sửa lớp.');
      const db = cloud.needDb();
      const { rules, form, names } = checked(input);
      const patch = rules.buildUpdateClassPatch(form);
      // The patch is kept as text so that a receipt can be compared with `===`. For the same
      // reason each audit field must be a plain value, and the rules must build equal patches with
      // their keys in the same order. The time of writing stays out, since it differs on every
      // try.
      const entry = { ...rules.auditFields('classUpdate', names, db.uid), patchKey: JSON.stringify(patch) };
      const record = db.classes.doc(form.code);
      // A retry finds it, and must not undo what a colleague has saved since the first try.
      const receipt = input.opId ? db.auditLog.doc(input.opId) : db.auditLog.newDoc();
      await db.transaction(async (transaction) => {
        checkActor();
        const [stored, done] = await Promise.all([transaction.read(record), transaction.read(receipt)]);
        // The account may have changed during the reads, so it is checked again before anything is
        // written.
        checkActor();
        if (done) {
          // The same `opId` with the same patch is a repeat and ends quietly. The same `opId`
          // with, say, another schedule is a different edit, and it throws rather than pass for
          // saved.
          if (Object.entries(entry).every(([field, value]) => done[field] === value)) return;
          throw new Error('Biên nhận sửa lớp không khớp. Tải lại lớp để đối chiếu.');
        }
        // Checked after the receipt, so the repeat of a saved edit succeeds even if the class is
        // gone by now.
        if (!stored) throw new Error('Lớp không tồn tại.');
        transaction.update(record, { ...patch, updatedAt: db.now() });
        transaction.set(receipt, { ...entry, at: db.now() });
      });
      return undefined;
    },

    setClassCapacity: (classId, capacity, extra) =>
      cloud.data.callTrustedOp('setClassCapacity', { classId: text(classId), capacity, ...extra }),
  } satisfies Room;
}
