/*
 * Paints the account page: the user's name, email and role with a sign-out button, then the
 * language settings if that helper is loaded.
 */
import { edition } from '../edition';
import { section } from '../ui/blocks';
import { type Html, html, trusted } from '../ui/html';
import type { Screen, View } from './screen';

export const profile: Screen = { title: 'Tài khoản', paint };

function paint({ user }: View): Html {
  // `control()` supplies ready-made markup, hence `trusted` below.
  const language = globalThis.QuiloI18n?.control();
  return html`${section(
    'Tài khoản đang sử dụng',
    html`<h3 data-no-translate>${user.name}</h3>
      <p class="muted">${user.email}</p>
      <p>${globalThis.OEAuth?.roleLabels[user.role]}</p>
      <button type="button" class="btn full" data-signout>${edition.signOut}</button>`,
  )}${language ? section('Cài đặt', trusted(language)) : ''}`;
}
