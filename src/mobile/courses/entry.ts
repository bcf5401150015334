import { isStaffRole } from '../../common/centre/staff-role';
import { text } from '../../common/text';
import type { PhoneClass } from '../model';
import { type Html, html, trusted } from '../ui/html';

/** The button into the course library, which opens from these attributes. Staff with shared records have one. */
export function courseEntry(
  role: string,
  ofClass: Pick<PhoneClass, 'programId'> | undefined,
  lesson: unknown,
  label = 'Bài học theo giáo trình',
): Html | '' {
  const staff = isStaffRole(role);
  const program = text(ofClass?.programId);
  if (!globalThis.QuiloSharedDemo || !staff || !/^P\d\d$/.test(program)) return '';
  const session = Number.isInteger(lesson) && Number(lesson) > 0 ? `data-course-session="${lesson}"` : '';
  return html`<button type="button" class="btn teal" data-course-library data-course-program="${program}" ${trusted(session)}>${label}</button>`;
}
