/** What a lesson teaches. Every save reads its linked materials again, rather than trust the picker. */
import { entryOf } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { LessonTexts, Material, MaterialLink } from '../../records';
import type { FormNumber, Row, SessionStandardInput } from '../contract';
import type { Cloud } from './core/cloud';
import { failure, loaded } from './core/errors';
import { distinctIds } from './core/lists';
import type { Room } from './core/operations';
import type { Database } from './platform/database';

/**
 * Only these five keys are ever copied out of a caller's texts, so any other key in the input is
 * dropped by textsOf.
 */
const textKeys: readonly (keyof LessonTexts)[] = ['sb', 'note', 'hw', 'esl', 'qa'];
const mostLinks = 30;
/**
 * Between 3 and 60 letters, digits, underscores or hyphens. A slash cannot pass, which matters
 * because the id becomes a document id, alone or after `sess_`.
 */
const isLessonId = (id: string) => /^[\w-]{3,60}$/.test(id);
const lessonRules = () => loaded(globalThis.OESessionContent, 'Thiếu thư viện nội dung buổi.');

/**
 * Keyed by the reason that stdRejectReason gives. Each value finishes a sentence that begins with
 * the material's name.
 */
const unfitForStandard = {
  'class-bound': 'là tài liệu của một lớp — nguồn chuẩn chỉ nhận tài liệu cấp khóa dùng chung',
  'other-program': 'thuộc khóa khác',
  'not-internal': 'là học liệu cho học viên, không phải tài liệu nội bộ',
  archived: 'đang lưu trữ',
};

/**
 * A blank number means the lesson has none and gives null, which is stored as such. Otherwise "12"
 * gives 12, while "0", "2.5" and "501" all throw.
 */
function lessonNumber(given: FormNumber | null | undefined): number | null {
  if (trimmed(given) === '') return null;
  const number = Number(given);
  if (!Number.isInteger(number) || number < 1 || number > 500) throw new Error('Số buổi không hợp lệ.');
  return number;
}

/**
 * Each text is cut to 4000 characters. The caller picks the keys: a class plan passes only those
 * that were sent, a course standard passes them all.
 */
const textsOf = (given: Partial<LessonTexts>, keys: typeof textKeys) =>
  Object.fromEntries(keys.map((key) => [key, text(given[key]).slice(0, 4000)]));

/**
 * What differs between a class plan and a course standard. checkedLinks does the rest in the same
 * way for both.
 */
interface LinkRules {
  readonly tooMany: string;
  /** Throws what it has against the material, which it calls by `name`. */
  check(material: Row<Material>, name: string): void;
}

/**
 * Throws at the first link that fails, and both callers await it before they write, so one bad
 * material leaves the stored lesson as it was.
 */
async function checkedLinks(
  db: Database,
  given: SessionStandardInput['staffLinks'],
  { tooMany, check }: LinkRules,
): Promise<MaterialLink[]> {
  // A link may come as a bare id or as an object with a materialId. The limit of 30 is tested on
  // the ids that distinctIds returns, not on the raw list.
  const ids = distinctIds(given?.map((link) => (typeof link === 'string' ? link : link?.materialId)));
  if (ids.length > mostLinks) throw new Error(tooMany);
  // The reads run together, and Promise.all keeps their order, so found[index] belongs to
  // ids[index] below.
  const found = await Promise.all(ids.map((id) => db.materials.doc(id).read()));
  return ids.map((materialId, index) => {
    const material = found[index];
    if (!material) throw failure('missing', `Học liệu ${materialId} không còn trong kho.`);
    check(material, `“${material.title || materialId}”`);
    // Title and kind come from the stored material, not from the caller. They are a copy made at
    // saving time: a material renamed later shows its new title here only after the lesson is
    // saved again.
    return { materialId, title: text(material.title).slice(0, 200), kind: text(material.kind) };
  });
}

export function curriculum(cloud: Cloud) {
  return {
    async getCurriculum(docId) {
      const db = cloud.needDb();
      return docId ? db.curriculum.doc(docId).read() : null;
    },

    async getSessionPlan(classId, sessionId) {
      const db = cloud.needDb();
      return classId && sessionId ? db.sessionPlans(classId).doc(sessionId).read() : null;
    },

    async saveSessionPlan(input) {
      const db = cloud.needAdmin('Chỉ quản trị sửa nội dung đào tạo của buổi.');
      const [classId, sessionId] = [trimmed(input.classId), trimmed(input.sessionId)];
      if (!classId || !isLessonId(sessionId)) throw new Error('Thiếu lớp hoặc mã buổi trong danh mục.');
      // Anything other than "standard" counts as "custom", a missing mode included.
      const mode = input.mode === 'standard' ? 'standard' : 'custom';
      // A text that was not sent stays away, so that the standard's shows in its place.
      const sent = input.custom ?? {};
      // Only undefined counts as not sent. With { sb: '', hw: undefined } the key sb is stored and
      // hw is left out, so an emptied text still takes the place of the standard's.
      const custom = textsOf(
        sent,
        textKeys.filter((key) => sent[key] !== undefined),
      );
      // An explicit boolean wins. Without one, custom mode is always true, and standard mode is
      // true only if some text is more than blanks: { hw: '  ' } gives false, { hw: 'p. 4' } gives
      // true.
      const hasCustom =
        typeof input.hasCustom === 'boolean'
          ? input.hasCustom
          : mode === 'custom' || Object.values(custom).some(trimmed);
      const sessionNo = lessonNumber(input.sessionNo);
      const staffLinks = await checkedLinks(db, input.staffLinks, {
        tooMany: 'Tối đa 30 nguồn riêng mỗi buổi.',
        // A class's own sources must belong to exactly this class, be visible to teachers only and
        // not be archived. A course-level material, which has no class, fails the first test.
        check(material, name) {
          if (material.classId !== classId) throw new Error(`${name} không thuộc lớp ${classId}.`);
          if (material.visibility !== 'teacher') {
            throw new Error(`${name} là học liệu cho học viên — nguồn riêng GV chỉ nhận tài liệu nội bộ.`);
          }
          if (material.archived) throw new Error(`${name} đang lưu trữ.`);
        },
      });
      const plan = {
        classId,
        sessionId,
        sessionNo,
        programId: text(input.programId),
        mode,
        custom,
        hasCustom,
      };
      await db.write((batch) =>
        batch.set(db.sessionPlans(classId).doc(sessionId), { ...plan, staffLinks, ...db.signature() }),
      );
      // Comes after the write, so a save that failed leaves no entry.
      await db.audit('sessionPlanSave', { classId, sessionId, mode, links: staffLinks.length });
      return { mode, links: staffLinks.length };
    },

    readSessionStandard: (classId, sessionId) =>
      cloud.data.callReadOp('sessionStandardRead', { classId: text(classId), sessionId: text(sessionId) }),

    async getSessionStandardAdmin(programId, sessionId) {
      const db = cloud.needDb();
      const standard =
        programId && sessionId ? await db.sessionStandards(programId).doc(sessionId).read() : null;
      // A missing standard stays null. The added `exists` marks one that was really read.
      return standard && { ...standard, exists: true };
    },

    async listSessionStandards(programId) {
      const db = cloud.needDb();
      return programId ? (await db.sessionStandards(programId).rows()).map(({ id }) => id) : [];
    },

    async listProgramStaffMaterials(programId) {
      const db = cloud.needAdmin('Chỉ quản trị chọn nguồn chuẩn khóa.');
      // An empty classId marks a material of the whole course, so those bound to a class are left
      // out by the query itself.
      const rows = await db.materials.equal({ programId: text(programId), classId: '' }).rows();
      return rows.filter((material) => lessonRules().stdPickable(material, programId));
    },

    async saveSessionStandard(input) {
      const db = cloud.needAdmin('Chỉ quản trị sửa nội dung chuẩn của khóa.');
      // Loaded before anything is read, so a missing library stops the save at once.
      const rules = lessonRules();
      const [programId, sessionId] = [trimmed(input.programId), trimmed(input.sessionId)];
      // Lesson ids may have up to 64 characters here, against 60 in the class saves.
      if (!/^[\w-]{1,64}$/.test(programId) || !/^[\w-]{3,64}$/.test(sessionId)) {
        throw new Error('Thiếu khóa hoặc mã buổi trong danh mục.');
      }
      const sessionNo = lessonNumber(input.sessionNo);
      const staffLinks = await checkedLinks(db, input.staffLinks, {
        tooMany: 'Tối đa 30 nguồn chuẩn mỗi buổi.',
        check(material, name) {
          // The reason serves twice: as the failure's code for the caller and as the key to the
          // words. "archived" gives the material's name followed by “đang lưu trữ”.
          const reason = rules.stdRejectReason(material, programId);
          if (reason) throw failure(reason, `${name} ${entryOf(unfitForStandard, reason)}.`);
        },
      });
      // Every text key gets an entry here, sent or not, because no other record stands behind a
      // standard to fill a gap.
      const standard = {
        programId,
        sessionId,
        sessionNo,
        content: textsOf(input.content ?? {}, textKeys),
        staffLinks,
      };
      await db.write((batch) =>
        batch.set(db.sessionStandards(programId).doc(sessionId), { ...standard, ...db.signature() }),
      );
      await db.audit('sessionStandardSave', { programId, sessionId, links: staffLinks.length });
      return { links: staffLinks.length };
    },

    async saveSessionStaff(input) {
      const db = cloud.needAdmin('Chỉ quản trị sửa phần riêng GV của buổi.');
      const [classId, sessionId] = [trimmed(input.classId), trimmed(input.sessionId)];
      if (!isLessonId(sessionId)) throw new Error('Mã buổi trong danh mục không hợp lệ.');
      // The id holds the lesson but not the class, so one lesson has one such record, and it
      // belongs to a single class.
      const record = db.curriculum.doc(`sess_${sessionId}`);
      const stored = await record.read();
      // For a stored record its own class decides, not the caller's. One stored without a class
      // has the owner '', passes the next test and can be edited from any class.
      const owner = stored ? text(stored.classId) : classId;
      // Stored for A1 and saved from B2, this throws. The error carries classId "A1", so the
      // caller can lead the user to the right class.
      if (owner && owner !== classId) {
        const message = `Phần riêng GV của buổi này đang gắn lớp ${owner}. Mở lớp ${owner} để sửa — không sửa từ lớp ${classId || '(chưa chọn)'}.`;
        throw Object.assign(failure('wrong-class', message), { classId: owner });
      }
      if (!stored && !classId) throw new Error('Chọn lớp để gắn phần riêng GV.');
      const changes = {
        esl: trimmed(input.esl).slice(0, 2000),
        qa: trimmed(input.qa).slice(0, 2000),
        ...db.signature(),
      };
      const lesson = { programId: text(input.programId), level: text(input.level), classId, sessionId };
      // An update touches only the two texts and the signature; class, programme, level and
      // staffMaterials stay as stored. Only a new record gets the whole set.
      await db.write((batch) =>
        stored
          ? batch.update(record, changes)
          : batch.set(record, {
              visibility: 'teacher',
              kind: 'sessionStaff',
              ...lesson,
              staffMaterials: [],
              ...changes,
            }),
      );
      await db.audit('sessionStaffSave', { sessionId });
      return { created: !stored, classId: owner };
    },
  } satisfies Room;
}
