/** How a form is told its class and its lesson. */

import { finite } from '../../../common/number';
import type { ClassRow } from '../../../provider/contract';
import { type Choice, ownChoice } from '../../ui/choices';
import type { Html } from '../../ui/html';
import { own } from '../../ui/own';
import { isCount, refuse, type Saving } from '../editor';
import { disclosure, filterList, rowLink, searchable } from '../parts/blocks';
import { select } from '../parts/form';

export function classSelect(
  classes: readonly ClassRow[],
  chosen: unknown,
  others: readonly Choice[] = [],
): Html {
  const choices = [...others, ...classes.map(({ id, code }) => ownChoice(id, code || id))];
  return select('Lớp học', 'classId', choices, chosen);
}

/** For a form that offers the learners of one class: another class opens the form anew. */
export function classChooser(classes: readonly ClassRow[], screen: 'reportEdit' | 'certificateEdit'): Html {
  const entry = ({ id, code, name }: ClassRow) =>
    searchable([code, name, id], '', rowLink(own(code || id), screen, { classId: id }));
  return disclosure(
    `Chọn lớp khác (${classes.length} lớp)`,
    filterList({
      search: ['Tìm lớp cho biểu mẫu', 'Tìm mã hoặc tên lớp'],
      rows: classes.map(entry),
      noMatch: 'Không có lớp phù hợp.',
    }),
  );
}

/** Null when the field is empty. */
export function lessonNumber({ value }: Saving): number | null {
  if (!value('sessionNo')) return null;
  const number = finite(value('sessionNo'));
  return isCount(number) ? number : refuse('Số buổi phải là số nguyên dương.', 'sessionNo');
}
