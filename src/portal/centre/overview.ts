import type { SignedUser } from '../../provider/contract';
import type { Portal } from '../portal';

export const fields = { _adminOpsReq: 0 };

export function started(page: Portal, { role }: SignedUser): void {
  if (role === 'admin') page.forceUpdate(() => page.lamMoiTongHop());
}
