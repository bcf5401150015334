import { list } from '../../common/record';
import type { PhoneRuntime } from '../../runtime/phone';
import { notify } from '../ui/notice';

const viewerOnPage = () => document.querySelector<HTMLElement>('dialog.material-viewer-dialog[open]');

/** Passes the opening on, and notes on the viewer which materials it then shows. */
export async function showMaterials<Shown>(ids: readonly string[], opening: Promise<Shown>): Promise<Shown> {
  const shown = await opening;
  const viewer = viewerOnPage();
  if (viewer) viewer.dataset.materials = JSON.stringify(ids);
  return shown;
}

/** After a change of the records: what is open stays, unless it was withdrawn or its class was taken away. */
export async function closeWithdrawn({ read }: Pick<PhoneRuntime, 'read'>): Promise<void> {
  const shown = viewerOnPage()?.dataset.materials;
  if (!shown) return;
  // Without an answer nobody knows better than before.
  const materials = await read('listMaterials', {}).catch(() => undefined);
  const isListed = (id: unknown) => materials?.some((row) => row.id === id);
  if (!materials || list(JSON.parse(shown)).every(isListed) || viewerOnPage()?.dataset.materials !== shown)
    return;
  globalThis.QuiloMaterialViewer?.close();
  notify('Học liệu đang mở vừa được thu hồi hoặc không còn trong quyền xem của bạn.');
}
