import type { Shell as PhoneShell } from '../../mobile/shell/shell';
import type { Provider } from '../../provider/contract';

/** The cloud's state says more than who is signed in: whether it is connected, and why an account is refused. */
export interface Shell extends PhoneShell {
  readonly auth: Pick<Provider, 'state'>;
}
