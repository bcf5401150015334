/** What the lessons ask of one material. */

import { isStaffKind } from '../../../common/centre/material-kinds';
import type { Row } from '../../../provider/contract';
import type { ClassRecord, Material } from '../../../records';
import type { CourseMaterial } from '../../courses/media';

export type LessonMaterial = CourseMaterial & Pick<Material, 'id'>;

export type LessonClass = Pick<Row<ClassRecord>, 'id' | 'code' | 'programId'> & {
  readonly sessionOnly?: boolean;
};

/** The kindergarten course, whose 72 lessons are all meant to have material. */
export const kindergarten = 'P01';

export function classNameOf({ code, id }: LessonClass): string {
  return code || id;
}

/** Shared records may be archived by their status, too. */
export function isArchived({
  archived,
  status,
}: {
  readonly archived?: boolean;
  readonly status?: string;
}): boolean {
  return archived === true || status === 'archived';
}

export function isDraft({ status, published }: LessonMaterial): boolean {
  return status === 'draft' || published === false;
}

export function isReleased(material: LessonMaterial): boolean {
  const isPublished = material.status === 'published' || material.published === true;
  return isPublished && !isArchived(material) && !isDraft(material);
}

export function isForLearners({ visibility, kind }: LessonMaterial): boolean {
  return visibility !== 'teacher' && !isStaffKind(kind);
}

export function isPersonal({ visibility, kind }: LessonMaterial): boolean {
  return visibility === 'personal' || kind === 'progressReport';
}

/** It has a file that can be opened. */
export function isReady({ storagePath, sourceType }: LessonMaterial): boolean {
  return Boolean(storagePath) && sourceType !== 'url';
}

export function isAudio({ contentType, fileName }: LessonMaterial): boolean {
  return /^audio\//i.test(contentType ?? '') || /\.(mp3|wav|ogg|m4a|aac)$/i.test(fileName ?? '');
}

/** A positive whole number, written without a leading zero. */
export function isLessonNumber(lesson: unknown): boolean {
  return /^[1-9]\d*$/.test(String(lesson));
}

/** `personal`, `general` or the lesson's number. */
export function lessonKeyOf(material: LessonMaterial): string {
  if (isPersonal(material)) return 'personal';
  const number = Number(material.sessionNo);
  return isLessonNumber(number) ? String(number) : 'general';
}

export function lessonTitle(lesson: string): string {
  if (lesson === 'personal') return 'Báo cáo cá nhân';
  return lesson === 'general' ? 'Tài liệu chung' : `Buổi ${lesson}`;
}

/** General material first, then the lessons by number, the personal reports last. */
export function lessonOrder(lesson: string): number {
  if (lesson === 'personal') return Number.MAX_SAFE_INTEGER;
  return lesson === 'general' ? 0 : Number(lesson);
}
