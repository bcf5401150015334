/** Choosing the internal materials that a class's plan or a programme's standard points to. */
import { type Change, isSame } from '../../../common/edits';
import { text } from '../../../common/text';
import type { ListedMaterial } from '../../../provider/contract';
import type { Material } from '../../../records';
import { onValue } from '../../kit/form';
import { pageOf } from '../../kit/held-pages';
import type { Portal } from '../../portal';

export interface Choice {
  /** Null until one is added or removed: the stored ones are chosen then. */
  readonly ids: readonly Material['id'][] | null;
  readonly query: string;
  readonly place: number;
}

export const untouched: Choice = { ids: null, query: '', place: 0 };

/** The stored ones, where they are neither those that the dialog has `shown` nor those that are chosen now. */
export function sourceChanges(
  page: Portal,
  stored: readonly Material['id'][],
  ...known: readonly (readonly Material['id'][])[]
): Change[] {
  if (known.some((ids) => isSame(ids, stored))) return [];
  const titles = stored.map((id) => {
    const material = page.state.fbMaterials?.find((row) => row.id === id);
    return material ? page.matTitle(material) : id;
  });
  return [{ label: 'Nguồn đang gắn', stored: titles.join(', ') }];
}

interface Offer {
  readonly pool: readonly ListedMaterial[];
  readonly chosen: readonly Material['id'][];
  readonly choice: Choice;
  readonly change: (choice: Choice) => void;
  /** Where a material belongs, for its second line. */
  readonly scopeOf: (material: ListedMaterial) => string;
  /** What stands under a chosen one that is no longer on offer. The writer would refuse it, so it must be removable. */
  readonly stray: string;
}

/** For the part `source-choice`. */
export function sourceChoice(page: Portal, { pool, chosen, choice, change, scopeOf, stray }: Offer) {
  const query = choice.query.trim().toLowerCase();
  const hits = pool.filter((row) =>
    `${page.matTitle(row)} ${text(row.fileName)}`.toLowerCase().includes(query),
  );
  const shown = pageOf(hits, 10, choice.place, (place) => change({ ...choice, place }));
  const rowOf = (id: Material['id'], title: string, meta: string) => ({
    id,
    title,
    meta,
    isChosen: chosen.includes(id),
    toggle() {
      page.markEdited();
      change({
        ...choice,
        ids: chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id],
      });
    },
  });
  const metaOf = (row: ListedMaterial) =>
    [
      globalThis.OEMaterials?.kindLabel(row.kind),
      scopeOf(row),
      row.status === 'published' ? 'đã phát hành' : 'nháp',
    ].join(' · ');
  return {
    search: {
      value: choice.query,
      change: onValue((typed) => change({ ...choice, query: typed, place: 0 })),
    },
    shown,
    hits: hits.length,
    count: chosen.length,
    rows: [
      ...chosen.filter((id) => !pool.some((row) => row.id === id)).map((id) => rowOf(id, id, stray)),
      ...shown.rows.map((row) => rowOf(row.id, page.matTitle(row), metaOf(row))),
    ],
  };
}
