/** The materials of a teacher's or an administrator's classes, drafts included. */

import { courseEntry } from '../../courses/entry';
import type { Model } from '../../model';
import type { View } from '../../screens/screen';
import { btn, newBtn } from '../../ui/blocks';
import { filterSelect } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { emptyLine, searchField } from '../../ui/parts';
import { lessons } from '../load-script';
import { isLessonNumber } from '../rules/material';
import { staffAudioCard } from './listening-cards';
import { materialCard, outsideSets } from './material-cards';
import { classChoice, isSelected, type Selection } from './selection';

/**
 * Paints every material and leaves the selection to hide cards, so the filters can work on what is
 * already there. The lesson script must have run before, since `lessons()` throws without it.
 */
export function staffList(view: View, selection: Selection): Html {
  const { model } = view;
  // Used twice below: for the players and for leaving their tracks out of the single cards. Both
  // must get the same sets, or a track could show twice or not at all.
  const sets = lessons().staffAudioSets(model.materials, model.classes);
  // Asked of all materials, those inside sets included, so a selection that holds only audio does
  // not count as empty.
  const hasAny = model.materials.some((material) => isSelected(material, selection));
  return html`<div class="cb-class-tabs">${btn('← Xây dựng khóa học', 'materials', {}, 'link')}</div>
    <div class="material-library compact-library" data-filter-group>
      <div class="heading list-heading"><h2>Học liệu theo buổi</h2>${headingActions(view, selection)}</div>
      <p class="muted library-note">Tài liệu chung luôn đi cùng buổi học đã chọn. Chỉ hiện học liệu trong quyền truy cập của bạn.</p>
      <div class="card filters library-filters">
        ${searchField('Tìm học liệu', 'Tìm tên tài liệu hoặc nội dung')}
        ${classChoice(model, selection.classId)}
        ${lessonChoice(model, selection.lesson)}
      </div>
      ${sets.map((set) => staffAudioCard(model, set, selection))}
      ${outsideSets(model.materials, sets).map((material) => materialCard(model, material, selection, true))}
      ${emptyLine('Chưa có học liệu phù hợp được phép xem.', hasAny)}
    </div>`;
}

function headingActions({ user, model }: View, { classId, lesson }: Selection): Html {
  const ofClass = model.classes.find(({ id }) => id === classId);
  // `Number` turns an empty lesson into 0 and 'general' into NaN, so `courseEntry` gets a real
  // lesson number only when one is chosen. The class may be undefined if the id matches none.
  const library = classId
    ? courseEntry(user.role, ofClass, Number(lesson))
    : html`<button type="button" class="btn teal" data-course-library>Kho theo khóa</button>`;
  // The library entry shows only with shared records. The add button goes away only for a
  // `sessionOnly` class; with no class chosen it stays and passes an empty `classId`.
  return html`${globalThis.QuiloSharedDemo ? library : ''}
    ${ofClass?.sessionOnly ? '' : newBtn('Thêm học liệu', 'materialEdit', { classId })}`;
}

export function lessonChoice({ materials }: Model, chosen: string): Html {
  // The chosen lesson joins the numbers even when no material has it, so the select can still show
  // it. As numbers, 2 and '2' become one entry: a chosen '5' with sessions 10, 2 and '2' gives 2,
  // 5 and 10 once sorted.
  const numbers = new Set(
    [chosen, ...materials.map(({ sessionNo }) => sessionNo)].filter(isLessonNumber).map(Number),
  );
  const numbered = [...numbers]
    .sort((a, b) => a - b)
    .map((no) => [String(no), `Buổi ${no} & tài liệu chung`] as const);
  // These keys must match what `isSelected` tests: 'general' stands for an empty filter key, while
  // 'personal' is itself a filter key.
  const kinds = [
    ['general', 'Chỉ tài liệu chung'],
    ['personal', 'Báo cáo cá nhân'],
  ] as const;
  return filterSelect('Buổi nội dung', 'lesson', 'Tất cả buổi', [...kinds, ...numbered], chosen);
}
