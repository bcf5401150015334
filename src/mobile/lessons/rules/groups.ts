/** A class's materials as its learners see them: lesson by lesson. */

import { groupedBy, onlyOne } from '../../../common/lists';
import { filled, type Rows } from '../../../common/record';
import { collation, text } from '../../../common/text';
import type { PracticeSource } from '../../courses/tables';
import {
  classNameOf,
  isAudio,
  isForLearners,
  isLessonNumber,
  isPersonal,
  isReady,
  isReleased,
  kindergarten,
  type LessonClass,
  type LessonMaterial,
  lessonKeyOf,
  lessonOrder,
  lessonTitle,
} from './material';

export interface LessonGroup {
  readonly classId: string;
  readonly className: string;
  /** `general`, `personal` or a number. */
  readonly lesson: string;
  readonly title: string;
  readonly count: number;
  readonly readyCount: number;
  /**
   * Stays 0 for a personal group, whose recordings count as documents.
   */
  readonly audioCount: number;
  readonly contentLabel: string;
  readonly materialSummary: string;
  readonly search: string;
}

/** A lesson without material of its own, which opens a page of the lesson before. */
export interface PracticeGroup extends LessonGroup, PracticeSource {
  readonly isPractice: true;
  /**
   * The row of the earlier lesson whose file is opened.
   */
  readonly materialId: string;
}

const compareNames = collation();

/**
 * The lists and the detail rows all pass through here, so a lesson does not list material that its
 * detail view would hold back.
 */
function shownToLearners(materials: Rows<LessonMaterial>): readonly LessonMaterial[] {
  return filled(materials).filter((material) => isReleased(material) && isForLearners(material));
}

export function groups(
  practiceSources: readonly PracticeSource[],
  materials: Rows<LessonMaterial>,
  classes: Rows<LessonClass>,
): LessonGroup[] {
  // Materials are looked up from the given classes, so rows of a class not among them disappear,
  // and a class without rows gives no group.
  const byClass = groupedBy(shownToLearners(materials), ({ classId }) => classId);
  const own = filled(classes).flatMap((ofClass) =>
    [...groupedBy(byClass.get(ofClass.id) ?? [], lessonKeyOf)].map(([lesson, rows]) =>
      groupOf(ofClass, lesson, rows),
    ),
  );
  // By class name first, then by lesson. Equal names give 0, which lets the lesson order decide.
  return [...own, ...practiceGroups(practiceSources, materials, classes)].sort(
    (a, b) =>
      (a.className === b.className ? 0 : compareNames(a.className, b.className)) ||
      lessonOrder(a.lesson) - lessonOrder(b.lesson),
  );
}

function groupOf(ofClass: LessonClass, lesson: string, rows: readonly LessonMaterial[]): LessonGroup {
  // Five rows with two recordings read "3 tài liệu · 2 đoạn nghe"; the same five as personal
  // material read "5 tài liệu".
  const documents = rows.filter((row) => lesson === 'personal' || !isAudio(row));
  const audioCount = rows.length - documents.length;
  const className = classNameOf(ofClass);
  const title = lessonTitle(lesson);
  // A count of zero leaves false here, which the filter below removes before joining.
  const counts = [
    documents.length > 0 && `${documents.length} tài liệu`,
    audioCount > 0 && `${audioCount} đoạn nghe`,
  ];
  return {
    classId: ofClass.id,
    className,
    lesson,
    title,
    count: rows.length,
    readyCount: rows.filter(isReady).length,
    audioCount,
    contentLabel: topicsOf(documents) || (audioCount > 0 ? 'Luyện nghe' : 'Tài liệu buổi học'),
    materialSummary: counts.filter(Boolean).join(' · '),
    search: [className, title, ...rows.flatMap((row) => [row.title, row.description])]
      .filter(Boolean)
      .join(' '),
  };
}

/** The row already says which lesson it is, so a title's own "Buổi 5 –" goes. */
function topicsOf(documents: readonly LessonMaterial[]): string {
  // "Tiếng Anh Buổi 5 – Màu sắc" becomes "Màu sắc". Without a dash or colon after the number the
  // title stays whole.
  const titles = documents.map(({ title }) =>
    text(title)
      .replace(/^.*?Buổi\s+\d+\s*[—–:-]\s*/i, '')
      .trim(),
  );
  const topics = [...new Set(titles.filter(Boolean))];
  // Repeated and empty titles are already gone. Four topics A, B, C and D give "A · B · +2 nội
  // dung khác"; no topics give an empty text, and groupOf then uses a general label.
  const more = topics.length > 2 ? [`+${topics.length - 2} nội dung khác`] : [];
  return [...topics.slice(0, 2), ...more].join(' · ');
}

export function practiceGroups(
  practiceSources: readonly PracticeSource[],
  materials: Rows<LessonMaterial>,
  classes: Rows<LessonClass>,
): PracticeGroup[] {
  // Stricter than what learners may see: the material must also be ready, open to the enrolled,
  // not personal, and of this programme.
  const eligible = shownToLearners(materials).filter(
    (row) =>
      row.programId === kindergarten && row.visibility === 'enrolled' && !isPersonal(row) && isReady(row),
  );
  return filled(classes)
    .filter(({ programId }) => programId === kindergarten)
    .flatMap((ofClass) => {
      const own = eligible.filter(({ classId }) => classId === ofClass.id);
      return practiceSources.flatMap((source) => {
        // A class with eligible material of its own for the lesson does not borrow a page for it.
        if (own.some(({ sessionNo }) => Number(sessionNo) === source.sessionNo)) return [];
        const reused = onlyOne(own.filter((row) => isSourceOf(source, row)));
        // The same source can thus give a group in one class and none in another, depending on the
        // rows each class holds.
        return reused ? [practiceGroupOf(ofClass, source, reused.id)] : [];
      });
    });
}

/**
 * The size has to agree as well, because startOf refuses a practice page in a file of another
 * size. Lesson numbers are converted before they are compared.
 */
function isSourceOf(source: PracticeSource, row: LessonMaterial): boolean {
  const isSameFile = row.sourceId === source.sourceId && row.fileSize === source.size;
  return (
    isSameFile && Number(row.sessionNo) === source.sourceSessionNo && row.contentType === 'application/pdf'
  );
}

function practiceGroupOf(ofClass: LessonClass, source: PracticeSource, materialId: string): PracticeGroup {
  const lesson = String(source.sessionNo);
  const [className, title] = [classNameOf(ofClass), lessonTitle(lesson)];
  // The source is spread first, so the fields named below win over any of the same name. The one
  // material counts as ready because only ready rows were eligible, and that lets the lesson be
  // bookmarked too.
  return {
    ...source,
    isPractice: true,
    materialId,
    classId: ofClass.id,
    className,
    lesson,
    title,
    count: 1,
    readyCount: 1,
    audioCount: 0,
    contentLabel: source.label,
    materialSummary: `Thực hành từ Buổi ${source.sourceSessionNo}`,
    search: [className, title, source.label, source.note].join(' '),
  };
}

/** A class's general material goes with each of its numbered lessons. */
export function detailRows(
  materials: Rows<LessonMaterial>,
  classes: Rows<LessonClass>,
  classId: string,
  lesson: string | number,
): LessonMaterial[] {
  // An empty classId admits all the given classes, but a row of a class outside them is still left
  // out.
  const allowed = filled(classes).filter(({ id }) => !classId || id === classId);
  // Lesson 5 looks for "5" and "general"; `general` and `personal` look only for themselves. The
  // number becomes text because the keys are compared as text.
  const keys = isLessonNumber(lesson) ? [String(lesson), 'general'] : [lesson];
  return shownToLearners(materials).filter(
    (row) => allowed.some(({ id }) => id === row.classId) && keys.includes(lessonKeyOf(row)),
  );
}
