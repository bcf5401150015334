/*
 * Lists a class's learning materials in its workspace, twenty to a page, with the ways to add one
 * and to open the class's store. `updated` names the class to the paged list, and `bindings` words
 * the rows that it holds; a material without a title goes by its id.
 */
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import { pagedList } from '../../kit/paged-list';
import type { Portal } from '../../portal';
import { leaving, showsTab, tabRead } from './tab';

const materials = pagedList({
  ...tabRead,
  filters: { classId: '' },
  ask: (data, { classId }, cursor) => data.listMaterialsPage({ classId, limit: 20, cursor }),
});

export const shows = showsTab('mat');

export const updated = (page: Portal): void => materials(page).want({ classId: page.state.cw.classId });

export function bindings(page: Portal) {
  const { classId } = page.state.cw;
  const list = materials(page);
  return {
    workspaceMaterials: {
      list,
      rows: list.rows.map(({ id, title, kind, sessionNo, status }) => ({
        id,
        title: title || id,
        line: dotted(
          globalThis.OEMaterials?.kindLabel(kind) ?? kind,
          sessionNo && `buổi ${sessionNo}`,
          status === 'published' ? 'Đã công bố' : 'Nháp',
        ),
      })),
      // The class is looked up at the click and not while the bindings are made, so its programme
      // is the one known at that moment.
      add: () =>
        page.addClassMaterial(classId, text(page.lastKnownClass(classId)?.programId), 'oe-cw-mat-add'),
      openStore: leaving(page, () => page.showClassMaterials(classId)),
    },
  };
}
