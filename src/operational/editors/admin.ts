/** `QuiloMobileAdmin` of the read-only window. The shell opens none of these screens. */

import { adminEditors } from '../../mobile/editors/admin/editors';
import {
  approvalForm,
  familyScreen,
  type NamedLink,
  revocationForm,
} from '../../mobile/editors/admin/family';
import { card, heading } from '../../mobile/editors/parts/blocks';
import { note } from '../../mobile/editors/parts/form';
import { badge } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';
import { own } from '../../mobile/ui/own';

/**
 * The family screen is the one part supplied here; `reviewCard` is called back with each link to
 * draw.
 */
export const { render, save, allPages } = adminEditors({
  family: (visit) => familyScreen(visit, reviewCard),
});

/**
 * The status decides which forms follow the card. An active link gets just the revocation form, a
 * revoked one just the approval form, and a link in any other state gets both.
 */
function reviewCard({ link, parent, learner, status, statusLabel }: NamedLink): Html {
  return html`${card([
    heading('Kiểm tra liên kết', badge(statusLabel)),
    html`<p>${own(parent, 'Hồ sơ phụ huynh chưa có tên')} → ${own(learner, 'Hồ sơ học viên chưa có tên')}</p>`,
    note('Đối chiếu hồ sơ trước khi cấp quyền xem dữ liệu.'),
  ])}${status === 'active' ? '' : approvalForm(link, statusLabel)}${status === 'revoked' ? '' : revocationForm(link)}`;
}
