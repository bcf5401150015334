import { conflictKinds, type RoomTest } from '../../../common/centre/conflict';
import type { Loose } from '../../../common/record';
import { trimmed } from '../../../common/text';
import type { Session } from '../../../records';
import type { Target } from './options';

type Place = Loose<Session>;

export function hardKinds(a: Place, b: Place, roomSame: RoomTest<Place> = sameRoom): string[] {
  return conflictKinds(a, b, roomSame);
}

/** Trims rooms typed by hand, which the check of a single session compares as they stand. */
function sameRoom(a: Place, b: Place): boolean {
  if (a.roomId || b.roomId) return a.roomId === b.roomId;
  return trimmed(a.room) !== '' && trimmed(a.room) === trimmed(b.room);
}

interface MoveRow {
  readonly id: Session['id'];
  readonly old: Place;
  readonly target: Target;
}

interface RowAnalysis {
  /** Rows whose new places clash with this row's new place. */
  readonly batch: { readonly id: Session['id']; readonly kinds: readonly string[] }[];
  /** Rows whose old places this row needs: it can move only after them. */
  readonly dependsOn: Session['id'][];
}

interface Analysis {
  readonly byId: Readonly<Record<Session['id'], RowAnalysis>>;
  /** The rows that can move, each after those it waits for. */
  readonly order: readonly Session['id'][];
  /** Rows that wait for each other, and those that wait for them. */
  readonly cycle: Readonly<Record<Session['id'], true>>;
  /** Rows that wait for others that will not move, with these others. */
  readonly blockedDep: Readonly<Record<Session['id'], readonly Session['id'][]>>;
}

/** Each session moves in a write of its own, so a place must be free before the next session can take it. */
export function analyze(rows: readonly MoveRow[], roomSame?: RoomTest<Place>): Analysis {
  const found = new Map(rows.map(({ id }): [string, RowAnalysis] => [id, { batch: [], dependsOn: [] }]));
  for (const a of rows) {
    for (const b of rows) {
      if (a === b) continue;
      const kinds = hardKinds(a.target, b.target, roomSame);
      if (kinds.length > 0) found.get(a.id)?.batch.push({ id: b.id, kinds });
      if (hardKinds(a.target, b.old, roomSame).length > 0) found.get(a.id)?.dependsOn.push(b.id);
    }
  }
  const waits = new Map<string, readonly string[]>();
  for (const [id, { batch, dependsOn }] of found) if (batch.length === 0) waits.set(id, dependsOn);

  const sorted = inOrder(waits);
  const cycle = [...waits.keys()].filter((id) => !sorted.includes(id));
  const blocked = blockedRows(waits, new Set(sorted));
  return {
    byId: Object.fromEntries(found),
    order: sorted.filter((id) => !blocked.has(id)),
    cycle: Object.fromEntries(cycle.map((id) => [id, true])),
    blockedDep: Object.fromEntries(blocked),
  };
}

type Waits = ReadonlyMap<string, readonly string[]>;

/** Sorts rows after those they wait for (Kahn's algorithm). Rows on a cycle, and those behind them, never get their turn. */
function inOrder(waits: Waits): string[] {
  const open = new Map([...waits].map(([id, ids]) => [id, ids.filter((other) => waits.has(other)).length]));
  const order = [...waits.keys()].filter((id) => open.get(id) === 0);
  // The list grows while it is walked.
  for (const moved of order) {
    for (const [id, ids] of waits) {
      if (!ids.includes(moved)) continue;
      const left = (open.get(id) ?? 0) - 1;
      open.set(id, left);
      if (left === 0) order.push(id);
    }
  }
  return order;
}

/** Rows that wait for one that stays where it is, directly or through others. */
function blockedRows(waits: Waits, moving: Set<string>): Map<string, string[]> {
  const blocked = new Map<string, string[]>();
  let before = -1;
  while (before !== blocked.size) {
    before = blocked.size;
    for (const [id, ids] of waits) {
      if (!moving.has(id)) continue;
      const stuck = ids.filter((other) => !moving.has(other));
      if (stuck.length === 0) continue;
      blocked.set(id, stuck);
      moving.delete(id);
    }
  }
  return blocked;
}
