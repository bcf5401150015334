/*
 * Builds the markup around a screen's body and writes it into the app element in one go.
 * `contentOf` makes what stands inside `main`, apart from the frame, so that a quiet refresh in
 * `render` can build the same content while header and navigation stay.
 */
import { backOrLogo, childStrip, navigationBar, roleLabel } from '../../mobile/shell/frame-parts';
import { keepPainted } from '../../mobile/shell/painted';
import { icon, link } from '../../mobile/ui/blocks';
import { type Html, html } from '../../mobile/ui/html';
import type { SignedUser } from '../../provider/contract';
import type { Route } from '../../runtime/phone';
import { screens } from '../screens';
import type { Shell } from './shell';

export function contentOf(shell: Shell, user: SignedUser, route: Route, body: Html): Html {
  return html`<p class="demo" role="status" aria-live="polite">Tài khoản thật · phạm vi dữ liệu theo quyền đăng nhập · chỉ đọc</p>
      ${childStrip(shell, user, route)}${body}`;
}

/**
 * `loading` ends up in `aria-busy`, and `render` looks for `main[aria-busy=false]` to learn
 * whether a finished screen stands.
 */
export function paintFrame(shell: Shell, user: SignedUser, route: Route, body: Html, loading = false): void {
  const screen = screens[route.screen] ?? screens.unknown;
  shell.app.innerHTML = html`<header class="top">
      ${backOrLogo(shell.runtime.snapshot().canBack)}
      <div class="identity"><h1>${screen.heading?.(user) ?? screen.title}</h1><span class="role">Quilo · ${roleLabel(user)}</span></div>
      <button type="button" class="iconbtn" ${link('profile')} aria-label="Tài khoản">${icon('person')}</button>
    </header>
    <main data-screen="${route.screen}" aria-busy="${String(loading)}" class="role-${user.role}">
      ${contentOf(shell, user, route, body)}
    </main>
    ${navigationBar(user, route)}`.toString();
  // A loading frame isn't kept, since its body is only a placeholder.
  const main = shell.app.querySelector('main');
  if (main && !loading) keepPainted(main);
}
