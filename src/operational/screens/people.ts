/*
 * Paints the accounts that the model already holds as a searchable list, reading nothing itself.
 * Each row carries its name and email in `data-search` for the search field above.
 */
import { entryOf } from '../../common/record';
import { text } from '../../common/text';
import { edition } from '../../mobile/edition';
import type { Screen, View } from '../../mobile/screens/screen';
import { empty, personRow, section } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';
import { searchField } from '../../mobile/ui/parts';
import type { UserRow } from '../../provider/contract';

/** Every account of the centre in one list. */
export const people: Screen = { title: edition.peopleTitle, paint };

function paint({ model }: View): Html {
  return html`${searchField('Tìm hồ sơ', 'Tìm tên hoặc email')}
    ${section(edition.peopleTitle, model.people.length > 0 ? model.people.map(entry) : empty('Chưa có hồ sơ.'))}`;
}

/**
 * The line under the name joins the role's label and the email. A missing one is dropped before
 * joining, so "gv" without a known label leaves just the email.
 */
function entry({ uid, name, email, role }: UserRow): Html {
  const sub = [entryOf(globalThis.OEAuth?.roleLabels, role), email].filter(Boolean).join(' · ');
  return html`<div data-search="${name} ${email}">${personRow(text(name), sub, uid)}</div>`;
}
