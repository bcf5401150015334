/** Choosing the internal materials that a class's plan or a programme's standard points to. */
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

/** The sources to save: those that are stored now, with what was added and taken away since they were `shown`. */
export function chosenOver(
  chosen: readonly Material['id'][],
  shown: readonly Material['id'][],
  stored: readonly Material['id'][],
): Material['id'][] {
  const kept = stored.filter((id) => chosen.includes(id) || !shown.includes(id));
  return [...kept, ...chosen.filter((id) => !shown.includes(id) && !stored.includes(id))];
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
