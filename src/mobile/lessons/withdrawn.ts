import type { PhoneRuntime } from '../../runtime/phone';
import { notify } from '../ui/notice';

interface Showing {
  readonly viewer: Element | null;
  readonly ids: readonly string[];
}

let showing: Showing | undefined;

const viewerOnPage = () => document.querySelector('dialog.material-viewer-dialog[open]');

/** Passes the opening on, and notes which materials the viewer then shows. */
export async function showMaterials<Shown>(ids: readonly string[], opening: Promise<Shown>): Promise<Shown> {
  const shown = await opening;
  showing = { viewer: viewerOnPage(), ids };
  return shown;
}

/** After a change of the records: what is open stays, unless it was withdrawn or its class was taken away. */
export async function closeWithdrawn({ read }: Pick<PhoneRuntime, 'read'>): Promise<void> {
  const { viewer, ids = [] } = showing ?? {};
  if (!viewer || viewer !== viewerOnPage()) return;
  // Without an answer nobody knows better than before.
  const materials = await read('listMaterials', {}).catch(() => undefined);
  const isListed = (id: string) => materials?.some((row) => row.id === id);
  if (!materials || ids.every(isListed) || viewer !== viewerOnPage()) return;
  globalThis.QuiloMaterialViewer?.close();
  notify('Học liệu đang mở vừa được thu hồi hoặc không còn trong quyền xem của bạn.');
}
