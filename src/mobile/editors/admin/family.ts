/** The links that let a parent see a child's records: proposed, checked and approved, revoked. */

import { toldApart } from '../../../common/lists';
import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { Row, UserRow } from '../../../provider/contract';
import type { FamilyLink } from '../../../records';
import { allPages } from '../../model/all-pages';
import { filterSelect } from '../../ui/choices';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { refuse, requireFilled, type Saved, type Saving } from '../editor';
import { card, disclosure, dotted, filterList, heading, rowLink, searchable } from '../parts/blocks';
import { confirmation, fact, form, note } from '../parts/form';
import { activeAs, type OfficeVisit, personPicker } from './office';

/**
 * The keys are the statuses as linkStatus returns them, so there is no entry for ended. The same
 * table supplies the choices of the list's filter.
 */
const statusLabels = { pending: 'Chờ duyệt', active: 'Đã duyệt', revoked: 'Đã thu hồi' };

/**
 * A link made ready for painting: the names are looked up and the status is translated once, so
 * the list and the review show the same.
 */
export interface NamedLink {
  readonly link: Row<FamilyLink>;
  /** Empty for a side without an account. */
  readonly parent: string;
  readonly learner: string;
  /**
   * The translated status, so a record that says ended has revoked here.
   */
  readonly status: string;
  readonly statusLabel: string;
}

/** The providers call a revoked link `ended`. */
function linkStatus({ status }: Row<FamilyLink>): string {
  return status === 'ended' ? 'revoked' : text(status);
}

/** The list of links; with an id, that link in the given layout. */
export async function familyScreen(
  { read, users, params }: OfficeVisit,
  review = reviewTable,
): Promise<Html> {
  // Takes in all users, active or not, so a link to someone who has left still shows a name.
  const people = toldApart(users.map(({ uid, name }) => ({ uid, name: text(name) })));
  const names = new Map(people.map(({ uid, name }) => [uid, name]));
  // Gathers every page first. The link asked for by id is then found wherever it stands, and the
  // search and filter cover the whole list.
  const links = (await allPages((position) => read('listFamilyLinksPage', position))).map(
    (link): NamedLink => ({
      link,
      parent: text(names.get(text(link.parentUid))),
      learner: text(names.get(text(link.studentUid))),
      status: linkStatus(link),
      statusLabel: entryOf(statusLabels, linkStatus(link)) ?? 'Chưa rõ trạng thái',
    }),
  );
  // With an id, the list and the proposal form are left out. An id that matches no link is
  // refused.
  if (params.id)
    return review(links.find(({ link }) => link.id === params.id) ?? refuse('Liên kết không còn tồn tại.'));
  return html`${disclosure('Tạo liên kết phụ huynh mới', proposalForm(users))}
    ${card(
      filterList({
        head: heading('Các liên kết'),
        search: ['Tìm liên kết', 'Tìm phụ huynh hoặc học viên'],
        filters: filterSelect('Trạng thái liên kết', 'status', 'Tất cả', Object.entries(statusLabels)),
        rows: links.map(linkEntry),
        noMatch: 'Không có liên kết phù hợp.',
      }),
    )}`;
}

/**
 * The search gets the names themselves, not the general labels painted in their place, so a side
 * without a name can be seen but not searched for. The status has to be the translated one to
 * match the filter's values.
 */
function linkEntry({ link, parent, learner, status, statusLabel }: NamedLink): Html {
  const sides = html`${own(parent, 'Hồ sơ phụ huynh')} → ${own(learner, 'Hồ sơ học viên')}`;
  return searchable(
    [parent, learner],
    status,
    rowLink(dotted(sides, statusLabel), 'family', { id: link.id }),
  );
}

/**
 * Offers active people only, unlike the list of links, which also names those who have left.
 */
function proposalForm(users: readonly UserRow[]): Html {
  return form(
    'familyPropose',
    {},
    [
      html`<h2>Tạo đề xuất liên kết</h2>`,
      personPicker({
        name: 'parentKey',
        search: 'Tìm phụ huynh',
        label: 'Phụ huynh',
        prompt: 'Chọn phụ huynh',
        people: activeAs('ph', users),
      }),
      personPicker({
        name: 'studentKey',
        search: 'Tìm học viên',
        label: 'Học viên',
        prompt: 'Chọn học viên',
        people: activeAs('hv', users),
      }),
      note('Chưa được xem dữ liệu học viên cho đến khi xác minh và duyệt.'),
    ],
    'Tạo đề xuất chờ duyệt',
  );
}

/**
 * Everything that is not active gets the approval form, so a revoked link can be approved again,
 * as can one whose status is unknown.
 */
function reviewTable({ link, parent, learner, status, statusLabel }: NamedLink): Html {
  return html`<section class="card"><table class="link-review">
      <caption>Kiểm tra liên kết</caption>
      <thead><tr><th scope="col">Phụ huynh</th><th scope="col">Học viên</th><th scope="col">Trạng thái</th></tr></thead>
      <tbody><tr><td>${own(parent, 'Hồ sơ phụ huynh chưa có tên')}</td><td>${own(learner, 'Hồ sơ học viên chưa có tên')}</td><td>${statusLabel}</td></tr></tbody>
    </table></section>
    ${status === 'active' ? revocationForm(link) : approvalForm(link, statusLabel)}`;
}

/**
 * Revoking needs just the id of the link, whereas approving works from the keys of its two sides.
 */
export function revocationForm({ id }: Row<FamilyLink>): Html {
  return form(
    'familyRevoke',
    { id },
    confirmation('Xác nhận thu hồi quyền xem dữ liệu học viên'),
    'Thu hồi liên kết',
  );
}

export function approvalForm(link: Row<FamilyLink>, statusLabel: string): Html {
  // An account goes before a personal record, and an empty uid counts as none. With parentUid
  // empty and parentPersonId pe-me the key is p:pe-me, while a uid of demo-hv-a would give
  // u:demo-hv-a.
  const keyOf = (uid?: string, personId?: string) => (uid ? `u:${uid}` : `p:${text(personId)}`);
  // The names of these two entries are a contract with approveLink, which reads them back from the
  // form's context.
  const sides = {
    parentKey: keyOf(link.parentUid, link.parentPersonId),
    studentKey: keyOf(link.studentUid, link.studentPersonId),
  };
  return form(
    'familyApprove',
    sides,
    [fact('Trạng thái', 'state', statusLabel), confirmation('Đã xác minh đúng phụ huynh và học viên')],
    'Duyệt liên kết',
  );
}

/**
 * Both keys are picked in the form here, so they come from its fields and must be checked for
 * being filled. The link then waits for approval.
 */
export async function proposeLink(saving: Saving): Promise<Saved> {
  requireFilled(saving, ['parentKey', 'studentKey'], 'Chọn phụ huynh và học viên.');
  await saving.write('familyLinkPropose', saving.value('parentKey'), saving.value('studentKey'));
  return 'Đã tạo đề xuất chờ duyệt.';
}

/**
 * The two sides come from the context, not from fields, so the administrator confirms exactly the
 * pair that was painted. Without the tick nothing is written.
 */
export async function approveLink(saving: Saving): Promise<Saved> {
  requireFilled(saving, ['confirmed'], 'Xác minh danh tính trước khi duyệt.');
  await saving.write('familyLinkApprove', text(saving.context.parentKey), text(saving.context.studentKey));
  return 'Đã duyệt liên kết.';
}

/**
 * Asks for the confirmation before anything is sent, since revoking ends the parent's view of the
 * learner's data.
 */
export async function revokeLink(saving: Saving): Promise<Saved> {
  requireFilled(saving, ['confirmed'], 'Xác nhận trước khi thu hồi.');
  await saving.write('familyLinkRevoke', text(saving.context.id));
  return 'Đã thu hồi liên kết.';
}
