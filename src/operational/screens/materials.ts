/** One list of materials for every role. They open in the browser or the host: the window has no viewer of its own. */

import { isStaffRole } from '../../common/centre/staff-role';
import { compareText, text } from '../../common/text';
import { openFile } from '../../mobile/files/open-file';
import { cardHead, standing } from '../../mobile/lessons/list/material-cards';
import { classChoice, filterKeyOf, isSelected, type Selection } from '../../mobile/lessons/list/selection';
import { lessonChoice } from '../../mobile/lessons/list/staff-list';
import { lessonKeyOf, lessonTitle } from '../../mobile/lessons/rules/material';
import { hasFile } from '../../mobile/model/material-file';
import type { Click, Screen, View } from '../../mobile/screens/screen';
import { badge, btn, hiddenWhen, icon } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';
import { notify } from '../../mobile/ui/notice';
import { emptyLine, fact, searchField } from '../../mobile/ui/parts';
import type { ListedMaterial } from '../../provider/contract';

/**
 * The keys under `clicks` are the attributes that `opening` puts on its buttons. Their value is
 * the material's id, which the handlers receive as `click.value`.
 */
export const materials: Screen = {
  title: 'Học liệu',
  paint,
  clicks: { 'data-external-material': openLink, 'data-file': openStoredFile },
};

/**
 * Draws a card for each material in the model and hides those outside the selection, so the cards
 * are in the document whatever the filters say.
 */
function paint(view: View): Html {
  const { model, params } = view;
  // A session number of 0 is turned into an empty string first, so it selects no lesson.
  const selection = { classId: text(params.classId), lesson: text(params.sessionNo || '') };
  // Numbers are compared as numbers, which puts lesson 9 before lesson 10. A missing or unreadable
  // one counts as 0 and comes first in its class.
  const number = ({ sessionNo }: ListedMaterial) => Number(sessionNo) || 0;
  // Sorting works in place, so it is done on a copy to leave the model's order alone. The lesson
  // number decides just between materials of the same class.
  const rows = [...model.materials].sort(
    (a, b) => compareText(text(a.classId), text(b.classId)) || number(a) - number(b),
  );
  return html`${mayEdit(view, selection.classId) ? btn('Thêm học liệu', 'materialEdit', { classId: selection.classId }, 'full') : ''}
    <div class="material-library compact-library" data-filter-group>
      <div class="heading list-heading"><h2>Học liệu theo buổi</h2></div>
      <p class="muted library-note">Tài liệu chung luôn đi cùng buổi học đã chọn. Chỉ hiện học liệu trong quyền truy cập của bạn.</p>
      <div class="card filters library-filters">
        ${searchField('Tìm học liệu', 'Tìm tên tài liệu hoặc nội dung')}
        ${classChoice(model, selection.classId)}
        ${lessonChoice(model, selection.lesson)}
      </div>
      ${rows.map((material) => card(view, material, selection))}
      ${emptyLine(
        'Chưa có học liệu phù hợp được phép xem.',
        rows.some((material) => isSelected(material, selection)),
      )}
    </div>`;
}

const isLink = ({ sourceType }: ListedMaterial) => sourceType === 'url';

/**
 * Staff may edit unless the class is found and marked `sessionOnly`. With no class chosen, nothing
 * is found, and staff still get the button to add material.
 */
function mayEdit(view: View, classId: string): boolean {
  return isStaffRole(view.user.role) && !view.model.classes.find(({ id }) => id === classId)?.sessionOnly;
}

function card(view: View, material: ListedMaterial, selection: Selection): Html {
  const { id, title, description, classId = '' } = material;
  // Empty parts are dropped before joining, so a material without a class has no stray dot in its
  // badge.
  const place = [classId, lessonTitle(lessonKeyOf(material))].filter(Boolean).join(' · ');
  // `data-class` is also read back by `authorize` when a button on the card is pressed. Removing
  // it would send the request with an empty class.
  return html`<article class="card material-card" data-search="${title} ${classId} ${description}" data-class="${classId}" data-lesson="${filterKeyOf(material)}" ${hiddenWhen(!isSelected(material, selection))}>
    ${cardHead(isLink(material) ? 'link' : 'description', html`${badge(place)}<h3>${title}</h3>`)}
    ${description ? html`<p class="muted">${description}</p>` : ''}
    <div class="facts">${fact('folder', source(material))}${isStaffRole(view.user.role) ? standing(material) : ''}</div>
    <div class="actions">${opening(material)}${mayEdit(view, classId) ? btn('Sửa & phát hành', 'materialEdit', { id }, 'line full') : ''}</div>
  </article>`;
}

function source(material: ListedMaterial): string {
  if (isLink(material)) return 'Link tải · cần kết nối mạng';
  return hasFile(material) ? 'Tệp trên thiết bị' : 'Chưa có tệp đính kèm';
}

/**
 * Shows a button where there is something to open and otherwise a line saying what is missing. For
 * a link, `opaque` is enough without a `url`, since the button carries the id and not the address.
 */
function opening(material: ListedMaterial): Html {
  const { id, title, opaque, url } = material;
  if (isLink(material)) {
    return opaque || url
      ? html`<button type="button" class="btn teal full" data-external-material="${id}" aria-label="Mở liên kết học liệu: ${title}">${icon('link')}Mở liên kết</button>`
      : html`<p class="muted">Chưa có đường dẫn học liệu.</p>`;
  }
  return hasFile(material)
    ? html`<button type="button" class="btn teal full" data-file="${id}">${icon('download')}Mở / tải tệp</button>`
    : html`<p class="muted">Thông tin học liệu đã có; cần đính kèm tệp trước khi mở hoặc tải.</p>`;
}

/**
 * Asks the runtime for the material at the moment of the click, with the class taken from the
 * surrounding card. Both kinds of button go through here.
 */
function authorize({ runtime, button }: Click, id: string) {
  const classId = button.closest<HTMLElement>('.material-card')?.dataset.class ?? '';
  return runtime.read('openMaterial', { id, classId });
}

async function openStoredFile(click: Click): Promise<void> {
  // The read is awaited first, because `openFile` works on its answer. A falsy result becomes a
  // notice; a failed read rejects and passes to the caller.
  if (!openFile(await authorize(click, click.value))) notify('Tệp chưa có đường dẫn mở.');
}

async function openLink(click: Click): Promise<void> {
  const links = globalThis.QuiloExternalLinks;
  if (!links) throw new Error('Chưa tải được chức năng mở liên kết học liệu.');
  // The link helper gets a callback in place of a finished answer, so it decides when the material
  // is requested.
  await links.openMaterial(click.value, (id) => authorize(click, id), window);
}
