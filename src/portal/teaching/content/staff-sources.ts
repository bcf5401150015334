/*
 * Gathers the links to lesson plans and answer keys from the class's plan, the course standard and
 * the old staff record, and turns them into rows for staff. The links are merged first, then each
 * is joined to a loaded material, whose title and status take precedence over the link's own.
 * Nothing is fetched here: the result depends on the materials the page holds at that render. The
 * materials list uses the same merged links to leave out what already stands here.
 */
import { webLink } from '../../../common/file-types';
import { fields, filled } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { ListedMaterial } from '../../../provider/contract';
import type { Portal } from '../../portal';
import type { Layers } from './layers';

/** The lesson plans and answer keys that the lesson's layers point to, each once. */
export function staffLinks(page: Portal, { plan, standard, legacy, classId }: Layers) {
  const materials = filled(page.state.fbMaterials);
  // Old rows know only their source, so the material made from it is looked up here. The first
  // match wins; a row without a source, or without a match, gets an empty id.
  const rows = filled(legacy?.staffMaterials).map((row) => ({
    ...row,
    materialId: materials.find(({ sourceId }) => sourceId && sourceId === row.sourceId)?.id ?? '',
  }));
  return (
    globalThis.OESessionContent?.mergeLinks(
      plan?.staffLinks,
      standard?.staffLinks,
      { ...legacy, rows },
      classId,
    ) ?? []
  );
}

/** A stored address becomes a link only when it leads to a web page. */
export const addressOf = (material: ListedMaterial | undefined): string =>
  material?.sourceType === 'url' ? webLink(material.url) : '';

export function staffSources(page: Portal, layers: Layers) {
  const { classId, programId } = layers;
  const origins = {
    class: `Nguồn riêng lớp ${classId}`,
    standard: `Chuẩn khóa ${programId}`,
    legacy: `Kho cũ lớp ${classId}`,
  };
  return staffLinks(page, layers).map((link) => {
    const material = page.state.fbMaterials?.find(({ id }) => id === link.materialId);
    const { cell, href } = link.src === 'legacy' ? fields(link) : fields(null);
    // While the list of materials is null, one that isn't found may simply not have arrived, so
    // the warning waits until the list is there.
    const isUnreadable = link.src === 'standard' && !material && page.state.fbMaterials !== null;
    const meta = dotted(
      globalThis.OESessions?.kindLabel(link.kind || material?.kind),
      link.src === 'legacy' ? text(cell) : material?.status === 'draft' && 'Nháp',
      origins[link.src],
      isUnreadable && 'Chưa mở được tệp cấp khóa (quyền kho cũ) — nhờ quản trị',
    );
    return {
      title: page.matTitle(material ?? { title: text(link.title) }),
      meta,
      open: material?.storagePath ? page.openPublishedMaterial(material, 'lesson') : null,
      href: material?.storagePath ? '' : addressOf(material) || webLink(href),
      ...page.openChrome('lesson', text(material?.id)),
    };
  });
}
