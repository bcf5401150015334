/*
 * Lists certificates as searchable entries and offers the button that opens a certificate's file.
 * The user's role shapes the list: an administrator also gets the create and manage buttons and a
 * status filter, and a parent sees only the selected child's certificates. Each entry takes its
 * status and its wording from the shared certificate rules, so those must be loaded before an
 * entry is drawn.
 */
import { fields } from '../../../common/record';
import type { CertificateRow } from '../../../provider/contract';
import { btn } from '../../ui/blocks';
import { filterSelect } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { loaded, type Visit } from '../editor';
import { card, dotted, filterList, heading, resultCount, searchable } from '../parts/blocks';
import { note } from '../parts/form';

/**
 * The keys are the filter's values and have to match what statusOf returns for an entry.
 */
const states = { draft: 'Bản nháp', published: 'Đã công bố', revoked: 'Đã thu hồi', legacy: 'Bản cũ' };

export async function certificateList({ read, user }: Visit): Promise<Html> {
  const isAdmin = user.role === 'admin';
  const isParent = user.role === 'ph';
  // Narrows the rows for a parent alone; for every other role the list is what the provider
  // returned.
  const shown = (await read('listCertificates', {})).filter(
    ({ studentUid }) => !isParent || studentUid === user.selectedStudentUid,
  );
  return html`${isAdmin ? btn('Tạo chứng nhận', 'certificateEdit', {}, 'full') : ''}
    ${card(
      filterList({
        head: heading(
          isParent ? 'Chứng nhận của con đang chọn' : 'Chứng nhận',
          resultCount(`${shown.length} kết quả`),
        ),
        search: ['Tìm chứng nhận', 'Tìm tên, số chứng nhận hoặc lớp'],
        filters: isAdmin
          ? filterSelect('Trạng thái', 'status', 'Tất cả trạng thái', Object.entries(states))
          : '',
        rows: shown.map((certificate) => certificateEntry(certificate, isAdmin)),
        noMatch: isAdmin ? 'Chưa có chứng nhận phù hợp.' : 'Chưa có chứng nhận phù hợp đã được phát hành.',
      }),
    )}`;
}

/**
 * The rules are fetched here and not on import, so the module can load before them and an empty
 * list does not need them. Without a file the entry says so and leaves out the open button.
 */
function certificateEntry(certificate: CertificateRow, isAdmin: boolean): Html {
  const rules = loaded(globalThis.OECertOps);
  const { id, title, classId, filePath } = certificate;
  // Only older certificates have a number.
  const { certNo } = fields(certificate);
  return searchable(
    [title, certNo, classId],
    rules.statusOf(certificate),
    html`<div class="entry-text">
      <h3>${own(title || certNo, 'Chứng nhận')}</h3>
      ${note(dotted(own(classId), rules.stateLabel(certificate)))}
      ${filePath ? '' : note('Chưa có tệp chứng nhận.')}
      <div class="actions">${filePath ? certificateFileButton(id) : ''}${isAdmin ? btn('Quản lý chứng nhận', 'certificateEdit', { id }, 'line full') : ''}</div>
    </div>`,
  );
}

/**
 * The button carries nothing but the certificate's id. The certificate editor uses it too, so a
 * change of the attribute affects both screens.
 */
export function certificateFileButton(id: string): Html {
  return html`<button type="button" class="btn line full" data-cert-file="${id}">Mở tệp chứng nhận</button>`;
}
