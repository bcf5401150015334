/*
 * Paints the directory of accounts as one list with three tabs, a search field and a result count.
 * Every person is rendered once, tagged with a group and a search text, and switching tabs is left
 * to the handler that the screen registers for clicks. The first paint has to agree with itself:
 * the staff tab is selected, the filter says staff, and the rows of other groups start hidden.
 */
import { isStaffRole } from '../../common/centre/staff-role';
import { entryOf } from '../../common/record';
import { text } from '../../common/text';
import { edition } from '../edition';
import type { Model } from '../model';
import { hiddenWhen, personRow } from '../ui/blocks';
import { type Html, html } from '../ui/html';
import { switchPeopleTab } from '../ui/lists/tabs';
import { emptyLine, searchField } from '../ui/parts';
import type { Screen, View } from './screen';

const tabs = [
  ['staff', 'Nhân sự'],
  ['student', 'Học viên'],
  ['parent', 'Phụ huynh'],
] as const;

/**
 * Derived from the tabs, so a new tab widens the type as well.
 */
type Group = (typeof tabs)[number][0];

/**
 * The parent group is the fallback: any role that is neither staff nor 'hv', a missing one
 * included, lands there.
 */
function groupOf(role: unknown): Group {
  if (isStaffRole(role)) return 'staff';
  return role === 'hv' ? 'student' : 'parent';
}

/** Every account of the centre; the tabs filter one list. */
export const people: Screen = {
  title: edition.peopleTitle,
  paint,
  clicks: { 'data-people-tab': ({ app, button }) => switchPeopleTab(button, app) },
};

function paint({ model }: View): Html {
  const count = (group: Group) => model.people.filter(({ role }) => groupOf(role) === group).length;
  // Used for the badge and the empty line, since staff is the group shown first.
  const staff = count('staff');
  return html`<div class="people-directory" data-filter-group>
    <div class="ux-tabs" role="tablist" aria-label="Nhóm hồ sơ">${tabs.map(
      ([group, label], index) =>
        html`<button type="button" role="tab" id="people-${group}" data-people-tab="${group}" aria-controls="people-list" aria-selected="${String(index === 0)}" tabindex="${index === 0 ? 0 : -1}">${label} <span>${count(group)}</span></button>`,
    )}</div>
    <input type="hidden" data-role-filter value="staff">
    <div id="people-list" role="tabpanel" aria-labelledby="people-staff">
      <div class="heading"><h2 data-people-heading>Danh sách nhân sự</h2>
        <span class="badge" data-filter-count>${staff} kết quả</span></div>
      ${searchField('Tìm hồ sơ', 'Tìm tên hoặc email')}
      <div class="card">${model.people.map(entry)}</div>
      ${emptyLine('Chưa có hồ sơ phù hợp. Thử đổi từ khóa hoặc bộ lọc.', staff > 0)}
    </div>
  </div>`;
}

function entry({ uid, name, email, phone, role }: Model['people'][number]): Html {
  const group = groupOf(role);
  const label = entryOf(globalThis.OEAuth?.roleLabels, role);
  // Missing parts are dropped before joining, so a person without a phone gets "label · email" and
  // no trailing dot.
  const sub = [label, email, phone].filter(Boolean).join(' · ');
  return html`<div data-search="${[name, email, phone].map(text).join(' ')}" data-role="${group}" ${hiddenWhen(group !== 'staff')}>${personRow(text(name), sub, uid)}</div>`;
}
