/*
 * Groups the sessions of a day that overlap and gives each a lane, so that they can be drawn side
 * by side. `overlapping` does this in one pass, and the exported functions reshape its groups into
 * placed rows or summaries. The pass needs the order by date and start from `sortSessions`,
 * because it compares each session only with the latest group.
 */
import { finite } from '../../../common/number';
import type { Loose, Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { Session } from '../../../records';
import { sortSessions } from '../order';
import { blockGeom } from './block';

type Placed = Pick<Session, 'id' | 'date' | 'startMin' | 'endMin'>;

/** Where a session stands in the day's column: `lane` of `lanes`, counted from 0. */
interface LanePlacement extends Placed {
  readonly lane: number;
  readonly lanes: number;
}

interface Cluster extends Omit<Placed, 'id'> {
  readonly lanes: number;
  readonly count: number;
  /**
   * Sessions longer than 0 and shorter than 30 minutes, by the rule of `blockGeom`.
   */
  readonly shortCount: number;
  readonly ids: readonly Session['id'][];
}

/** Sets sessions that overlap side by side. */
export function layoutDayLanes(sessions: Rows<Loose<Session>>): LanePlacement[] {
  return overlapping(sessions).flatMap(({ rows, laneOf, lanes }) =>
    rows.map((row, index) => ({ ...row, lane: laneOf[index] ?? 0, lanes })),
  );
}

/** The groups of sessions of one day that overlap, directly or through others. */
export function dayClusters(sessions: Rows<Loose<Session>>): Cluster[] {
  return overlapping(sessions).map(({ rows, date, startMin, endMin, lanes }) => ({
    date,
    startMin,
    endMin,
    lanes,
    count: rows.length,
    shortCount: rows.filter((row) => blockGeom(row.startMin, row.endMin, 0).short).length,
    ids: rows.map(({ id }) => id),
  }));
}

interface Group extends Omit<Placed, 'id'> {
  /**
   * The latest end in the group, which need not be that of its last row.
   */
  endMin: number;
  lanes: number;
  readonly rows: Placed[];
  /**
   * Runs parallel to `rows`: the same index means the same session.
   */
  readonly laneOf: number[];
}

function overlapping(sessions: Rows<Loose<Session>>): Group[] {
  const groups: Group[] = [];
  // For each lane of the current group, the end of its last session.
  let laneEnds: number[] = [];
  for (const session of sortSessions(sessions)) {
    const row = {
      id: text(session.id),
      date: text(session.date),
      startMin: finite(session.startMin) ?? 0,
      endMin: finite(session.endMin) ?? 0,
    };
    if (!row.date) continue;
    let group = groups.at(-1);
    // A start equal to the group's end opens a new group, as touching sessions do not overlap.
    if (!group || group.date !== row.date || row.startMin >= group.endMin) {
      group = { date: row.date, startMin: row.startMin, endMin: row.endMin, lanes: 0, rows: [], laneOf: [] };
      groups.push(group);
      laneEnds = [];
    }
    // The lowest free lane is reused: with ends of 1170 and 1200, a start at 1170 gets lane 0,
    // while one at 1150 opens lane 2.
    const free = laneEnds.findIndex((end) => end <= row.startMin);
    const lane = free < 0 ? laneEnds.length : free;
    laneEnds[lane] = row.endMin;
    // This may still grow with later rows, so the count is kept on the group and copied to the
    // rows afterwards.
    group.lanes = laneEnds.length;
    group.endMin = Math.max(group.endMin, row.endMin);
    group.rows.push(row);
    group.laneOf.push(lane);
  }
  return groups;
}
