import { trimmed } from '../../../common/text';
import type { ListedAssignment, Row } from '../../../provider/contract';
import type { Submission } from '../../../records';
import { dialogId } from '../../frame/dialog/kinds';
import type { PortalState } from '../../portal';

/** The assignment that the open dialog is about. */
export const assignmentInDialog = ({ modal, fbAssignments }: PortalState): ListedAssignment | undefined =>
  fbAssignments?.find(({ id }) => id === dialogId(modal));

export const titleInDialog = (state: PortalState): string => trimmed(assignmentInDialog(state)?.title);

export const timeOf = ({ submittedAtMs }: Row<Submission>): string =>
  submittedAtMs ? new Date(submittedAtMs).toLocaleString('vi-VN', { timeZone: 'Asia/Ho_Chi_Minh' }) : '';

export const workText = ({ text, fileName }: Row<Submission>): string =>
  text || (fileName ? `Tệp: ${fileName}` : '—');
