import type { Portal } from '../portal';

export const state = { page: 'home' };

export function shows(page: Portal): boolean {
  return page.state.page === 'home';
}

export function bindings(page: Portal): { isHome: boolean } {
  return { isHome: page.state.page === 'home' };
}

type State = typeof state;
type Bindings = ReturnType<typeof bindings>;
declare module '../portal' {
  interface PortalState extends State {}
  interface PortalBindings extends Bindings {}
}
