/*
 * Puts hand-ins and the open dialog's assignment into words, reading the state or a row and
 * changing neither. The dialog helpers look the assignment up by the id in `modal`, and the title
 * is empty when none matches.
 */
import type { ListedAssignment, Row } from '../../../provider/contract';
import type { Submission } from '../../../records';
import { dialogId } from '../../frame/dialog/kinds';
import type { Portal, PortalState } from '../../portal';

/** The assignment that the open dialog is about. */
export const assignmentInDialog = ({ modal, fbAssignments }: PortalState): ListedAssignment | undefined =>
  fbAssignments?.find(({ id }) => id === dialogId(modal));

export function titleInDialog(page: Portal): string {
  const assignment = assignmentInDialog(page.state);
  return assignment ? page.matTitle({ title: assignment.title }) : '';
}

export const timeOf = ({ submittedAtMs }: Row<Submission>): string =>
  submittedAtMs ? new Date(submittedAtMs).toLocaleString('vi-VN', { timeZone: 'Asia/Ho_Chi_Minh' }) : '';

export const workText = ({ text, fileName }: Row<Submission>): string =>
  text || (fileName ? `Tệp: ${fileName}` : '—');

/** As a field for date and time holds it. */
export function deviceTime(ms: number | null | undefined): string {
  // NaN makes a missing time an invalid date, caught before `toISOString` would throw. Otherwise
  // the clock is shifted to local time: at UTC+7 the offset is -420, so 01:00 UTC reads 08:00.
  const time = new Date(ms ?? Number.NaN);
  if (Number.isNaN(time.getTime())) return '';
  return new Date(time.getTime() - time.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
}
