import { text } from '../../../common/text';
import type { Model } from '../../model';
import { type Choice, filterSelect } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import type { Range } from '../rules';
import { classNameOf, isPersonal, type LessonMaterial } from '../rules/material';

/** The class and lesson of the route; empty for all. */
export interface Selection {
  readonly classId: string;
  readonly lesson: string;
}

/** As the list filter reads it: general material has none, and so stays under every numbered lesson. */
export function filterKeyOf(material: LessonMaterial): string {
  return isPersonal(material) ? 'personal' : text(material.sessionNo || '');
}

/** What the list filter would decide, for the first paint. */
export function isSelected(material: LessonMaterial, { classId, lesson }: Selection): boolean {
  const key = filterKeyOf(material);
  if (classId && material.classId !== classId) return false;
  if (lesson === 'general') return key === '';
  return !lesson || key === lesson || (key === '' && lesson !== 'personal');
}

export function classChoice({ classes }: Pick<Model, 'classes'>, chosen: string): Html {
  const choices = classes.map(
    (ofClass): Choice => [
      ofClass.id,
      classNameOf(ofClass),
      ofClass.sessionOnly ? html`data-session-only` : undefined,
    ],
  );
  return filterSelect('Lớp học', 'class', 'Tất cả lớp', choices, chosen);
}

export function rangeText({ from, to }: Range): string {
  return from === to ? String(from) : `${from}–${to}`;
}
